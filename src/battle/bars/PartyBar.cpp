#include "battle/bars/PartyBar.h"

#include "battle/actors/Battle.h"
#include "battle/effects/DamageNumber.h"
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

void PartyBar::tick() {
    const TeamStatus& party = m_run.battle->field.status;
    m_gauge.moveTo(party.totalMaxHp > 0 ? static_cast<float>(party.teamHp) / party.totalMaxHp : 0);
    m_gauge.tick();
    if (!m_gauge.isMoving()) {
        m_wait.reset();
    } else if (!m_wait) {
        m_wait = m_run.waits->hold(Wait::PartyBar);
    }
}

void PartyBar::hear(const CommitDamage& event) {
    if (event.showsNumber && event.target && event.target->team == Team::Allies) {
        m_run.elements->add<DamageNumber>(event);
    }
}

}  // namespace Quest
