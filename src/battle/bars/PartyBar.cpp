#include "battle/bars/PartyBar.h"

#include "battle/flow/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {

PartyBar::PartyBar(BattleRun& run)
    : BaseScreenElement(run),
      m_gauge(
          UtilityForLayout::createProgressTimerFromRZLayout(rzlayout::quest_ui::QUEST_GAUGE_HP)) {
    auto* node = engine::Node::create();
    node->addChild(
        UtilityForLayout::createSpriteFromRZLayout(rzlayout::quest_ui::QUEST_GAUGE_HP_BG));
    node->addChild(m_gauge);
    place(node, ScreenDepth::PartyBar);
}

void PartyBar::tick() {}

}  // namespace Quest
