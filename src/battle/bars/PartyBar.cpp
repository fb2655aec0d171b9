/*
 * Draws the party's health as a bar with a trail, and lays a second pair over it for health beyond
 * the whole. Each tick turns the battle's status into a share of the whole, sends it to the main
 * gauge and the share less 1 to the extra one, and then sets the blinking forecast against what
 * both gauges show. While either gauge moves, a wait is held so that others can tell. Damage
 * events bring up numbers but leave the bars alone, which follow the status.
 */
#include "battle/bars/PartyBar.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/effects/DamageNumber.h"
#include "battle/effects/RecoveryItem.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/rules/Health.h"
#include "battle/run/BattleRun.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {

using namespace rzlayout::quest_ui;
using UtilityForLayout::createProgressTimerFromRZLayout;

namespace {

// Of the whole health; more than 1 after too much healing.
float fillOf(const BattleRun& run) {
    const TeamStatus& party = run.battle->field.status;
    // What an item brings shows when it has arrived.
    const int64_t health = party.teamHp - healingOnItsWay(run);
    // With 1200 health, 300 of it still flying in and a whole of 1000, this gives 0.9. A whole of
    // 0 gives an empty bar instead of a division by zero.
    return party.totalMaxHp > 0 ? static_cast<float>(health) / party.totalMaxHp : 0;
}

// Takes over just the sprite of a newly made timer. The bar stays the same object, which matters
// because the gauges were given plain pointers to it.
void dress(engine::ProgressTimer& bar, const rzlayout::Layout& layout) {
    bar.setSprite(createProgressTimerFromRZLayout(layout)->getSprite());
}

}  // namespace

// The gauges are built from the pointers of the bars, so the bars must stay declared before them
// in the class.
PartyBar::PartyBar(BattleRun& run)
    : BaseScreenElement(run),
      m_bars{createProgressTimerFromRZLayout(QUEST_GAUGE_HP),
             createProgressTimerFromRZLayout(QUEST_GAUGE_HP_DAMAGE)},
      m_extraBars{createProgressTimerFromRZLayout(QUEST_GAUGE_HP_HEAL),
                  createProgressTimerFromRZLayout(QUEST_GAUGE_HP_DAMAGE)},
      m_expected(createProgressTimerFromRZLayout(QUEST_GAUGE_HP_HEAL)),
      m_expectedExtra(createProgressTimerFromRZLayout(QUEST_GAUGE_HP_HEAL)),
      m_gauge(m_bars.bar.get(), m_bars.trail.get()),
      m_extra(m_extraBars.bar.get(), m_extraBars.trail.get()) {
    auto* node = engine::Node::create();
    node->addChild(UtilityForLayout::createSpriteFromRZLayout(QUEST_GAUGE_HP_BG));
    // Each forecast goes in before its gauge and lies beneath it, so that the part ahead of the
    // bar is what can be seen.
    node->addChild(m_expected);
    m_gauge.addTo(*node);
    node->addChild(m_expectedExtra);
    m_extra.addTo(*node);
    for (engine::ProgressTimer* const bar : {m_expected.get(), m_expectedExtra.get()}) {
        // The blinking runs on from here for good; showExpected merely shows or hides the bars.
        bar->runAction(engine::RepeatForever::create(engine::Sequence::create(
            {engine::FadeTo::create(0.25f, 159), engine::FadeTo::create(0.25f, 32)})));
        bar->setVisible(false);
    }
    m_gauge.startAt(fillOf(run));
    m_extra.startAt(fillOf(run) - 1);
    place(node, ScreenDepth::PartyBar);
    run.events->addListener<CommitDamage>(this);
}

// Health beyond the whole is drawn from the left again.
engine::Point PartyBar::tip() const {
    const engine::Rect bar = QUEST_GAUGE_HP.getRect();
    // At 1.3 of the whole the extra gauge shows 0.3, so the tip lies at 30% of the width and not
    // beyond the right end.
    const float fill = m_extra.shown() > 0 ? m_extra.shown() : m_gauge.shown();
    return {bar.x + bar.width * fill, bar.center().y};
}

engine::Point endOfPartyBar(const BattleRun& run) {
    const auto* const bar = run.elements->find<PartyBar>();
    // While there is no bar on the screen, the middle of its place serves as the goal.
    return bar ? bar->tip() : QUEST_GAUGE_HP.getCenterPoint();
}

void PartyBar::showNoHealing(bool isWithout) {
    // This is called each tick, so the sprites are made anew only when the state has changed.
    if (std::exchange(m_isWithoutHealing, isWithout) == isWithout) {
        return;
    }
    dress(*m_bars.bar, isWithout ? QUEST_GAUGE_HP_DISABLE_HEAL : QUEST_GAUGE_HP);
    dress(*m_extraBars.bar, isWithout ? QUEST_GAUGE_EXTRA_HP_DISABLE_HEAL : QUEST_GAUGE_HP_HEAL);
    for (engine::ProgressTimer* const trail : {m_bars.trail.get(), m_extraBars.trail.get()}) {
        dress(*trail, isWithout ? QUEST_GAUGE_HP_DAMAGE_DISABLE_HEAL : QUEST_GAUGE_HP_DAMAGE);
    }
}

void PartyBar::showExpected(float fill) {
    // At least 1, since it is divided by below.
    const auto whole =
        static_cast<float>(std::max<int64_t>(1, m_run.battle->field.status.totalMaxHp));
    const float ahead = fill + static_cast<float>(expectedHealing(m_run)) / whole;
    const auto show = [](engine::ProgressTimer& bar, float share, const Gauge& above) {
        bar.setVisible(share > above.shown());
        bar.setPercentage(100 * std::clamp(share, 0.0f, 1.0f));
    };
    // With a fill of 0.9 and 300 expected of 1000, ahead is 1.2: the main forecast is cut to 1,
    // and the extra one gets 0.2 if the party may be overhealed, otherwise 0. Both are compared
    // with what the gauges show now, so a forecast vanishes once its bar has caught up.
    show(*m_expected, std::min(1.0f, ahead), m_gauge);
    show(*m_expectedExtra, mayOverHeal(*m_run.battle) ? ahead - 1 : 0, m_extra);
}

void PartyBar::tick() {
    const float fill = fillOf(m_run);
    m_gauge.moveTo(fill);
    m_extra.moveTo(fill - 1);
    m_gauge.tick();
    m_extra.tick();
    showExpected(fill);
    showNoHealing(m_run.battle->field.status.isInForce(StateKind::NoHealing));
    // Dim while the player chooses among the chips.
    const uint8_t light = m_run.waits->any({Wait::Choice}) ? 128 : 255;
    for (engine::ProgressTimer* const bar : {m_bars.bar.get(), m_extraBars.bar.get()}) {
        bar->setColor({light, light, light});
    }
    // The wait is taken once when movement starts and kept until both gauges rest.
    if (!m_gauge.isMoving() && !m_extra.isMoving()) {
        m_wait.reset();
    } else if (!m_wait) {
        m_wait = m_run.waits->hold(Wait::PartyBar);
    }
}

void PartyBar::hear(const CommitDamage& event) {
    if (event.showsNumber && event.target && event.target->team == Team::Allies) {
        showDamage(m_run, event);
    }
}

}  // namespace Quest
