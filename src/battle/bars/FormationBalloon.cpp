/*
 * Builds a balloon with a mark for each ally when isOpen() turns true, fades it towards the
 * opacity the moment asks for, and drops it when it has closed and faded out. tick() drives all of
 * this, and m_node being null is the sign that nothing is built. memberAt() answers touches from
 * the areas that open() noted down.
 */
#include "battle/bars/FormationBalloon.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerField.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

constexpr int kStep = 13;
// How much of the balloon is seen while the party strikes.
constexpr int kDim = 64;
constexpr int kMarksFrame = 20;

// Never goes past the goal, so the last step may be shorter: from 0 to 255 it takes 20 ticks, the
// last of them by 8.
int stepTowards(int value, int goal) {
    return value < goal ? std::min(goal, value + kStep) : std::max(goal, value - kStep);
}

}  // namespace

bool FormationBalloon::isOpen() const {
    const BattleField& field = m_run.battle->field;
    // It would lie over the partner's characters.
    if (&shownField(m_run) != &field) {
        return false;
    }
    return m_kind == Of::Fortress ? field.status.fortressActive : field.isCombined();
}

void FormationBalloon::open() {
    auto* node = engine::Node::create();
    m_balloon = addAnimation(*node, "special_attack_dorritgeneral_balloon_1_anim.ssd",
                             m_kind == Of::Fortress ? 1 : 0, {26, 272}, 10);
    if (m_balloon) {
        m_balloon->setScaleY(1.08f);
    }
    m_marks = {};
    m_run.battle->field.allies.each([&](const Actor& ally) {
        const engine::Point step(21 * static_cast<float>(ally.transform.column),
                                 23 * static_cast<float>(ally.transform.row));
        // Filed by the ally's original slot, because memberAt() hands the same index to
        // allies.at(). Places without an ally keep an empty mark.
        Mark& mark = m_marks[static_cast<size_t>(ally.originalSlotIndex)];
        if (m_kind == Of::Fortress) {
            mark.picture = addPicture(*node, "ui_special_attack_bulwark_s.png",
                                      engine::Point(55, 319) - step, 20);
            // The marks do not move inside the node, so their areas are taken once, in the node's
            // own coordinates.
            mark.area = mark.picture->getBoundingBox();
        } else {
            constexpr float kSize = 20;
            const engine::Point place = engine::Point(55, 310) - step;
            mark.light =
                addAnimation(*node, "special_attack_dorritgeneral_flash_2_anim.ssd", 0, place, 20);
            // The animation is placed by its middle, so the area is laid around that point. An
            // ally in column 1 and row 2 has its light at 34, 264 and an area from 24, 254 to 44,
            // 274.
            mark.area = {place.x - kSize / 2, place.y - kSize / 2, kSize, kSize};
        }
    });
    place(node, FieldDepth::Fortress);
    m_opacity = 0;
}

void FormationBalloon::tick() {
    const bool isOpen = this->isOpen();
    // If it opens again while it still fades out, the node is still there and only the opacity
    // turns round.
    if (isOpen && !m_node) {
        open();
    }
    if (!m_node) {
        return;
    }
    const bool isStriking = m_kind == Of::Fortress && m_run.logic->mayPlayerAct() &&
                            !m_run.battle->allStopped(Team::Allies);
    setOpacity(stepTowards(m_opacity, !isOpen ? 0 : isStriking ? kDim : 255));
    if (m_balloon) {
        m_balloon->next();
    }
    for (const Mark& mark : m_marks) {
        if (mark.light) {
            mark.light->next();
        }
    }
    // The balloon and the marks are children of the node, so the pointers to them must be cleared
    // together with it. Otherwise the next tick would step animations that are gone.
    if (!isOpen && m_opacity == 0) {
        place(nullptr, FieldDepth::Fortress);
        m_balloon = nullptr;
        m_marks = {};
    }
}

void FormationBalloon::setOpacity(int opacity) {
    m_opacity = opacity;
    const auto level = static_cast<uint8_t>(opacity);
    if (m_balloon) {
        m_balloon->setOpacity(level);
    }
    // The pictures stay hidden until the balloon's animation has come to frame 20. Without a
    // balloon there is nothing to wait for, and they show at once.
    const bool areMarksOut = !m_balloon || m_balloon->getCurrentFrame() >= kMarksFrame;
    for (const Mark& mark : m_marks) {
        if (mark.picture) {
            mark.picture->setOpacity(level);
            mark.picture->setVisible(areMarksOut);
        }
        if (mark.light) {
            mark.light->setOpacity(level);
        }
    }
}

Actor* FormationBalloon::memberAt(const engine::Point& position) const {
    if (!m_node) {
        return nullptr;
    }
    // The areas lie in the node's coordinates, so the touch is brought there first. Where areas
    // overlap, the lower place wins.
    const engine::Point point = m_node->convertToNodeSpace(position);
    for (size_t place = 0; place < m_marks.size(); ++place) {
        if (m_marks[place].area.contains(point)) {
            return m_run.battle->field.allies.at(static_cast<int>(place));
        }
    }
    return nullptr;
}

}  // namespace Quest
