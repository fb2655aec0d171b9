/*
 * Shows a sign with a number for two counters of an enemy, where the lock covers the charm for as
 * long as it runs. update compares the face the counters ask for with the one on display, leads it
 * through coming, staying and breaking, and then moves the animations on by one step, so it is to
 * be called once a frame. show exchanges the animation, write the number, and showGrowth plays an
 * extra one for turns of charm gained behind the lock. The parts all hang on m_node.
 */
#include "battle/signs/CharmSign.h"

#include <algorithm>
#include <string>

#include "battle/actors/Actor.h"
#include "engine/AtlasLabel.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

constexpr float kTouchedCharm = 34;
constexpr int kMostCharms = 99;
// Half the size of the node, so that parts placed here sit in its centre.
constexpr engine::Point kMiddle{kTouchedCharm / 2, kTouchedCharm / 2};

engine::AtlasLabel* addDigits(engine::Node& parent, bool isOfLock, const engine::Point& place) {
    auto* label = isOfLock
                      ? engine::AtlasLabel::create("", "font_number_223_skill.png", 10, 13, '0')
                      : engine::AtlasLabel::create("", "font_number_pavo-pavo.png", 9, 12, '0');
    if (label) {
        label->setAnchorPoint({0.5f, 0.5f});
        label->setPosition(kMiddle + place);
        parent.addChild(label, 12);
    }
    // Null if no label could be made; the callers then go on without digits.
    return label;
}

}  // namespace

CharmSign::CharmSign(engine::Node& parent) : m_node(engine::Node::create()) {
    m_node->setContentSize({kTouchedCharm, kTouchedCharm});
    m_node->setAnchorPoint({0.5f, 0.5f});
    m_node->setPosition({9, 1});
    parent.addChild(m_node);
}

void CharmSign::show(Face face, Stage stage) {
    const bool isOther = face != m_face;
    m_face = face;
    m_stage = stage;
    removePart(m_player);
    // The number outlives a mere change of stage. A new face needs other digits, and m_turns
    // returns to 0 so that write fills the new, empty label.
    if (isOther) {
        removePart(m_number);
        m_turns = 0;
    }
    if (face == Face::None) {
        return;
    }
    if (!m_number) {
        m_number = addDigits(*m_node, face == Face::Lock, {0, -5});
    }
    const std::string name = face == Face::Lock ? "state_icon_223_skill" : "state_icon_pavopavo";
    const char* const part = stage == Stage::Coming    ? ".ssd"
                             : stage == Stage::Staying ? "_wait.ssd"
                                                       : "_break.ssd";
    m_player = addAnimation(*m_node, name + part, stage == Stage::Staying ? 0 : 1, kMiddle, 11);
}

void CharmSign::write(int turns) {
    // 120 is written as 99, and 0 leaves the label empty.
    turns = std::clamp(turns, 0, kMostCharms);
    if (turns != m_turns) {
        m_turns = turns;
        if (m_number) {
            m_number->setString(turns > 0 ? std::to_string(turns) : "");
        }
    }
}

// The charm itself grows behind the lock.
void CharmSign::showGrowth(int turns) {
    // Compared with the turns of the last call: from 3 to 5 behind the lock shows 2. While one
    // growth is still playing, a further gain starts no other.
    if (turns > m_charm && m_face == Face::Lock && !m_growth) {
        m_growth = addAnimation(*m_node, "state_icon_223_skill_flytext.ssd", 1,
                                kMiddle + engine::Point{-5, 9}, 12);
        m_grown = m_growth ? addDigits(*m_node, false, {0, 9}) : nullptr;
        if (m_grown) {
            m_grown->setAnchorPoint({0, 0.5f});
            m_grown->setString(std::to_string(turns - m_charm));
        }
    }
    // Kept up to date without a lock too, or turns gained in the open would later appear as growth
    // behind it.
    m_charm = turns;
    if (!m_growth) {
        return;
    }
    m_growth->next();
    if (m_grown) {
        // The digits are seen from the frame tagged "textstart" up to the one before "textend".
        const int frame = m_growth->getCurrentFrame();
        m_grown->setVisible(frame >= m_growth->getFrameNoOfTag("textstart") &&
                            frame < m_growth->getFrameNoOfTag("textend"));
    }
    if (m_growth->isEndOfAnimation()) {
        removePart(m_growth);
        removePart(m_grown);
    }
}

void CharmSign::update(const Actor& enemy) {
    const int charm = std::max(0, enemy.abnormalState.amoramTurns);
    const int lock = std::max(0, enemy.abnormalState.amoramLockedTurns);
    const Face wanted = lock > 0 ? Face::Lock : charm > 0 ? Face::Charm : Face::None;
    // A missing animation counts as played, so it cannot hold up the stages.
    const bool hasPlayed = !m_player || m_player->isEndOfAnimation();
    if (wanted == m_face) {
        if (m_face != Face::None && hasPlayed && m_stage != Stage::Staying) {
            // A face that is wanted again while it breaks finishes breaking and then comes anew.
            show(m_face, m_stage == Stage::Breaking ? Stage::Coming : Stage::Staying);
        }
    } else if (wanted == Face::Lock || m_face == Face::None) {
        // The lock appears at once, even over a charm that is shown. Other changes first let the
        // old face break and wait for the end of that.
        show(wanted, Stage::Coming);
    } else if (m_stage != Stage::Breaking) {
        show(m_face, Stage::Breaking);
    } else if (hasPlayed) {
        show(wanted, Stage::Coming);
    }
    // Follows the face on display, not the wanted one: when the lock runs out with 4 turns of
    // charm left, the number stays empty while the lock breaks, and 4 appears with the charm.
    write(m_face == Face::Lock ? lock : charm);
    showGrowth(charm);
    if (m_player) {
        m_player->next();
    }
}

}  // namespace Quest
