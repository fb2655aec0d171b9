#include "battle/bars/PartyBar.h"

#include "battle/actors/Battle.h"
#include "battle/effects/DamageNumber.h"
#include "battle/effects/RecoveryItem.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {

using namespace rzlayout::quest_ui;
using UtilityForLayout::createProgressTimerFromRZLayout;

PartyBar::PartyBar(BattleRun& run)
    : BaseScreenElement(run),
      m_gauge(createProgressTimerFromRZLayout(QUEST_GAUGE_HP),
              createProgressTimerFromRZLayout(QUEST_GAUGE_HP_DAMAGE)) {
    auto* node = engine::Node::create();
    node->addChild(UtilityForLayout::createSpriteFromRZLayout(QUEST_GAUGE_HP_BG));
    m_gauge.addTo(*node);
    place(node, ScreenDepth::PartyBar);
    run.events->addListener<CommitDamage>(this);
}

namespace {

float fillOf(const BattleRun& run) {
    const TeamStatus& party = run.battle->field.status;
    // What an item brings shows when it has arrived.
    const int64_t health = party.teamHp - healingOnItsWay(run);
    return party.totalMaxHp > 0 ? static_cast<float>(health) / party.totalMaxHp : 0;
}

}  // namespace

engine::Point endOfPartyBar(const BattleRun& run) {
    const engine::Rect bar = QUEST_GAUGE_HP.getRect();
    return {bar.x + bar.width * std::clamp(fillOf(run), 0.0f, 1.0f), bar.center().y};
}

void PartyBar::tick() {
    m_gauge.moveTo(fillOf(m_run));
    m_gauge.tick();
    if (!m_gauge.isMoving()) {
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
