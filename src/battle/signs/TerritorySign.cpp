/*
 * Keeps an emblem, the targets beside it and the animations on the ground in step with the
 * territories in force. Each tick compares the current list with the copy in m_shown; on a
 * difference show() replaces the parts that are out of date and calls claim() if a territory is
 * new or renewed. After that moveOn() drives the players by hand. A press on the emblem opens a
 * TerritoryMenu; for this the element passes its ticks and messages on to m_press.
 */
#include "battle/signs/TerritorySign.h"

#include <algorithm>
#include <utility>

#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/PartnerField.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/HelpWindow.h"
#include "battle/signs/SideStates.h"
#include "battle/signs/StateLook.h"
#include "battle/signs/TerritoryMenu.h"
#include "framework/core/TextFormat.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

constexpr engine::Point kEmblem{227, 265};
constexpr engine::Point kTargets{233, 259};
constexpr engine::Point kGround{158, 320};
constexpr float kTouched = 24;

// Types as the pictures count them.
std::string wordOf(CharacterType type) {
    const int index = typeIndex(type);
    return index >= 1 && index <= 8 ? formatText("%02d", index) : "other";
}

// Turns don't count here, so a renewed territory is still found as the same one; callers compare
// turns themselves.
bool isSame(const Territory& one, const Territory& other) {
    return one.type == other.type && one.attribute == other.attribute &&
           one.characterType == other.characterType;
}

}  // namespace

std::string pictureOf(const Territory& territory) {
    switch (territory.type) {
    case Territory::Kind::Attribute:
        return formatText("type_nawabari_icon_%s.png", wordOf(territory.attribute));
    case Territory::Kind::CharacterType:
        return "quest_effect_attribute_" + wordOf(territory.characterType) + ".png";
    case Territory::Kind::AllAllies: return "type_nawabari_icon_all.png";
    default: return "type_nawabari_icon_enemyall.png";
    }
}

SignFile targetsOf(const std::vector<Territory>& ground) {
    // A single territory for a whole side has an animation of its own; several, or one for an
    // attribute or a character type, use the numbered files below.
    if (ground.size() == 1 && ground[0].type == Territory::Kind::AllAllies) {
        return {"sub_icon_nawabari_ally.ssd"};
    }
    if (ground.size() == 1 && ground[0].type == Territory::Kind::Enemy) {
        return {"sub_icon_nawabari_enemy.ssd"};
    }
    SignFile sign{formatText("state_icon_cycle_nawabari_sub_%d.ssd", ground.size())};
    for (size_t i = 0; i < ground.size(); ++i) {
        const bool hasColour = ground[i].type == Territory::Kind::Attribute;
        // The placeholders count from 1: with two territories, the file ending in _2 gets its
        // dummies 1 and 2 replaced.
        sign.changes.emplace_back(formatText("nawabari_icon_dummy_%d.png", i + 1),
                                  pictureOf(ground[i]));
        sign.changes.emplace_back(
            formatText("sub_particle_dummy_%d.png", i + 1),
            formatText("quest_effect_particle_%s.png",
                       wordOf(hasColour ? ground[i].attribute : Attribute::None)));
    }
    return sign;
}

TerritorySign::TerritorySign(BattleRun& run)
    : BaseScreenElement(run),
      m_touched(engine::Node::create()),
      m_press(m_touched.get(), {.mayOpen =
                                    [this] {
                                        // Asked at the press, not at construction: without
                                        // territories there is no emblem, and so no menu to open.
                                        return m_emblem && mayExplain(m_run) &&
                                               !m_run.battle->marks.firstAttackRequested;
                                    },
                                .open = [this] { m_run.elements->add<TerritoryMenu>(); },
                                // The menu has a button that closes it.
                                .close = [] {},
                                .takesSliding = true}) {
    m_touched->setContentSize({kTouched, kTouched});
    m_touched->setAnchorPoint({0.5f, 0.5f});
    m_touched->setPosition(kEmblem);
    auto* node = engine::Node::create();
    node->addChild(m_touched.get());
    place(node, ScreenDepth::AutoPlayButton);
}

const std::vector<Territory>& TerritorySign::ground() const {
    return shownField(m_run).territories;
}

// The claims hang in the layers of the element manager and not under m_node, so they have to be
// taken out by hand.
TerritorySign::~TerritorySign() {
    clear();
}

void TerritorySign::clear() {
    for (auto* part : {&m_emblem, &m_targets}) {
        removePart(*part);
    }
    for (engine::Ref<RZSSPlayer>& part : m_claims) {
        removePart(part);
    }
    m_claims.clear();
}

// Needs at least one territory, as the first decides the colour; show() returns before this when
// there are none.
void TerritorySign::claim(bool isNew) {
    const bool isEnemys = ground().front().type == Territory::Kind::Enemy;
    const std::string name = std::string("state_eff_nawabari_") + (isEnemys ? "blue" : "red");
    ScreenElementManager& elements = *m_run.elements;
    for (engine::Ref<RZSSPlayer>& part : m_claims) {
        removePart(part);
    }
    m_claims.clear();
    const auto add = [&](engine::Node& layer, const char* part, int depth) {
        if (RZSSPlayer* player = addAnimation(layer, name + part, 1, kGround, depth)) {
            m_claims.emplace_back(player);
        }
    };
    if (isNew) {
        add(elements.fieldLayer(), "frag.ssd", static_cast<int>(FieldDepth::CharacterAura) + 809);
        add(elements.fieldLayer(), "ground.ssd", static_cast<int>(FieldDepth::Characters) - 1);
    }
    // Set before the area joins the list, so it is true only if a part of the burst was made. The
    // area goes in last because moveClaims() takes the last entry for it.
    m_isBurst = !m_claims.empty();
    add(elements.screenLayer(), "area.ssd", static_cast<int>(ScreenDepth::MapLoop) - 100);
}

void TerritorySign::show() {
    const std::vector<Territory> before = std::exchange(m_shown, ground());
    if (m_shown.empty()) {
        clear();
        return;
    }
    const bool isEnemys = m_shown.front().type == Territory::Kind::Enemy;
    const bool hasChangedSides =
        before.empty() || (before.front().type == Territory::Kind::Enemy) != isEnemys;
    if (hasChangedSides) {
        removePart(m_emblem);
        m_emblem = addAnimation(
            *m_node, isEnemys ? "state_icon_nawabari_blue.ssd" : "state_icon_nawabari_red.ssd", 1,
            kEmblem, 10);
    }
    // A territory that was renewed has more turns than before.
    const bool hasGrown = std::ranges::any_of(m_shown, [&before](const Territory& one) {
        const auto old = std::ranges::find_if(
            before, [&one](const Territory& other) { return isSame(one, other); });
        // From 3 turns to 2 nothing has grown; from 2 to 3, or with no match in the old list, it
        // has.
        return old == before.end() || old->turn < one.turn;
    });
    // When one of several ends, the targets are made anew, but nothing is claimed.
    const bool isOther = hasGrown || before.size() != m_shown.size();
    if (isOther) {
        removePart(m_targets);
        const SignFile sign = targetsOf(m_shown);
        m_targets = addAnimation(*m_node, sign.file, 1, kTargets, 12, sign.changes);
    }
    if (hasGrown) {
        // In a battle that goes on the ground was claimed before: nobody claims it now.
        claim(m_hasBegun);
    }
}

void TerritorySign::moveOn() {
    if (m_emblem) {
        if (!m_emblem->isEndOfAnimation()) {
            m_emblem->next();
        } else if (const std::string& file = m_emblem->getFileName();
                   file.find("_wait") == std::string::npos) {
            // state_icon_nawabari_red.ssd becomes state_icon_nawabari_red_wait.ssd; the test for
            // "_wait" keeps the suffix from being added twice.
            m_emblem->setAnimation(file.substr(0, file.rfind('.')) + "_wait.ssd", 1);
            m_emblem->stop();
        }
    }
    if (m_targets) {
        // Only hidden at its end: the player stays until show() replaces it or clear() removes it.
        m_targets->isEndOfAnimation() ? m_targets->setVisible(false)
                                      : static_cast<void>(m_targets->next());
    }
    moveClaims();
}

// The ground is taken while the burst plays; when both are over, what is left stays.
void TerritorySign::moveClaims() {
    if (m_claims.empty()) {
        return;
    }
    RZSSPlayer& area = *m_claims.back();
    if (m_isBurst) {
        // Worked out anew each tick: one burst part still playing sets it again. The tick that
        // finds them all over makes the area visible, and from the next tick on it runs and starts
        // over at its end.
        m_isBurst = false;
        for (size_t i = 0; i + 1 < m_claims.size(); ++i) {
            const bool isOver = m_claims[i]->isEndOfAnimation();
            m_claims[i]->setVisible(!isOver);
            m_isBurst |= !isOver;
            if (!isOver) {
                m_claims[i]->next();
            }
        }
    } else {
        area.isEndOfAnimation() ? area.head() : area.next();
    }
    area.setVisible(!m_isBurst);
}

void TerritorySign::tick() {
    const auto isUnchanged = [](const Territory& one, const Territory& other) {
        return isSame(one, other) && one.turn == other.turn;
    };
    // A skill that takes states away and claims the ground is seen to do one after the other.
    const bool isEnding = std::ranges::any_of(m_run.elements->all<SideStates>(),
                                              [](const SideStates* s) { return s->showsEnd(); });
    // Turns are compared too, so m_shown follows the countdown; otherwise a territory down from 3
    // to 1 and renewed to 3 would not look grown. A state that is just ending delays the change,
    // but an emptied list is cleared at once.
    if (!std::ranges::equal(ground(), m_shown, isUnchanged) && (!isEnding || ground().empty())) {
        show();
    }
    // Set after the first chance to call show(), so territories found on the first tick get no
    // burst.
    m_hasBegun = true;
    moveOn();
    m_press.tick();
}

bool TerritorySign::message(const Message& message) {
    m_press.message(message);
    return false;
}

}  // namespace Quest
