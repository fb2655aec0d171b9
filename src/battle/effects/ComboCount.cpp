/*
 * Shows the turn's combo count as two digits with a cloud. showComboCount adds the element if some
 * state or captain skill makes combos count, and nudges it if it is there already. tick follows
 * the counter, draws the digits anew when it grows and ends the element when it falls. The two
 * clouds share one place, and their visibility decides which of them is played.
 */
#include "battle/effects/ComboCount.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr engine::Point kComboPlace{85, 433};
constexpr int kMostCounted = 99;

// The cloud stays hidden until tick or nudge shows it. It can be null, hence the tests wherever it
// is used.
RZSSPlayer* addCloud(engine::Node& node, const std::string& file) {
    RZSSPlayer* cloud = addAnimation(node, file, 1, kComboPlace, 0);
    if (cloud) {
        cloud->setVisible(false);
    }
    return cloud;
}

bool doesComboCount(const Battle& battle) {
    const auto hasWorth = [&battle](StateKind kind) {
        const AbnormalState& state = battle.field.status.state(kind);
        return state.isInForce() && state.value >= 1;
    };
    // The captain mark alone isn't enough: an ally that is blown away or silenced raises nothing.
    const auto raises = [&battle](const Actor& ally) {
        return ally.hasCaptainMark() && !ally.isBlownAway() && !isSilenced(ally) &&
               ownEffect(battle, ally, CaptainEffect::AttackByCombo);
    };
    return hasWorth(StateKind::AttackUp) || hasWorth(StateKind::SecondAttackUp) ||
           battle.field.allies.find(raises);
}

}  // namespace

ComboCount::ComboCount(BattleRun& run) : BaseScreenElement(run), m_digits(engine::Node::create()) {
    auto* node = engine::Node::create();
    m_appearing = addCloud(*node, "combo_cloud_low_start.ssd");
    m_nudged = addCloud(*node, "combo_cloud_low_end.ssd");
    node->addChild(m_digits, 1);
    place(node, ScreenDepth::Combo);
}

void ComboCount::tick() {
    const int count = std::min(m_run.battle->taps.comboCount, kMostCounted);
    // Once m_shown has left 0, a cloud that nudge has hidden isn't brought back.
    if (count > 0 && m_shown == 0 && m_appearing) {
        m_appearing->setVisible(true);
    }
    for (RZSSPlayer* cloud : {m_appearing, m_nudged}) {
        if (cloud && cloud->isVisible()) {
            cloud->next();
        }
    }
    // From 99 on the capped count stays equal, so nothing is redrawn and two digits are enough.
    if (count == m_shown) {
        return;
    }
    if (count < m_shown) {
        // The turn is over.
        end();
        return;
    }
    m_shown = count;
    m_digits->removeAllChildren();
    float x = 93;
    // Drawn from right to left: 27 puts the 7 at x 93 and the 2 at x 77, and 5 shows as 05.
    for (const int digit : {count % 10, count / 10}) {
        engine::Sprite* picture =
            UtilityForLayout::safeCreateForCCSprite(std::to_string(digit) + "_combo_count.png");
        picture->setPosition({x, 434});
        picture->setScale(1.15f);
        m_digits->addChild(picture);
        x -= 16;
    }
}

void ComboCount::nudge() {
    if (m_nudged) {
        m_nudged->setVisible(true);
        m_nudged->head();
    }
    if (m_appearing && m_nudged) {
        m_appearing->setVisible(false);
    }
}

void showComboCount(BattleRun& run) {
    // The conditions are asked while no count is shown; one that is there stays even if its state
    // runs out.
    if (ComboCount* shown = run.elements->find<ComboCount>()) {
        shown->nudge();
    } else if (doesComboCount(*run.battle)) {
        run.elements->add<ComboCount>();
    }
}

}  // namespace Quest
