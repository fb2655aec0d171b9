/*
 * Dims the screen and shows how many of the toys that strike along have been tapped, out of how
 * many there are. tick() counts them anew from the allies each time. The node is built by build()
 * the first time it is needed, and afterwards only shown or hidden.
 */
#include "battle/effects/ToyStrikes.h"

#include "battle/actors/Battle.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Toys.h"
#include "engine/AtlasLabel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "ui/elements/Parts.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {

void ToyStrikes::build() {
    using namespace rzlayout::quest_ui;
    constexpr uint8_t kDim = 102;
    auto* const node = engine::Node::create();
    engine::Sprite* const mask =
        addPicture(*node, "quest_mask_auto.png", UtilityForKorvel::getGameWindowCenter(), 0);
    mask->setOpacity(kDim);
    m_window = addAnimation(*mask, "quest_effect_vimvim_window.ssd", 0,
                            QUEST_VIMVIM_MASK_IMAGE.getPoint(), 1);
    m_count = engine::AtlasLabel::create("", "font_number_chasecount.png", 20, 27, '/');
    m_count->setPosition(QUEST_VIMVIM_ATTACKED_NUM_LABEL.getPoint());
    node->addChild(m_count, 1);
    // m_node is set from here on, which keeps tick() from building a second time.
    place(node, ScreenDepth::AutoPlayButton);
}

void ToyStrikes::tick() {
    Battle& battle = *m_run.battle;
    int all = 0;
    int done = 0;
    bool isAnyStriking = false;
    battle.field.allies.each([&](const Actor& ally) {
        if (strikesAlong(battle, ally)) {
            const bool isTapped = ally.status.tapOrder >= 0;
            ++all;
            // Those already tapped stay in both counts: with three toys, one of them tapped, the
            // label is given 1 and 3.
            done += isTapped;
            // This keeps the display up while the last toy is still attacking, when nextToy() has
            // nobody left to offer.
            isAnyStriking |= isTapped && ally.status.actionState == ActionState::Attacking;
        }
    });
    // Those who are left strike only while somebody is there to be struck.
    const bool isAnyLeft = nextToy(battle) && battle.field.enemies.find(&Actor::isStanding);
    const bool isShown = (isAnyStriking || isAnyLeft) && !m_run.autoTap->isAutoPlay();
    if (isShown && !m_node) {
        build();
    }
    if (m_node) {
        m_node->setVisible(isShown);
    }
    if (!isShown) {
        return;
    }
    // Past the return above the node exists, but either of its parts may still be null.
    if (m_window) {
        m_window->next();
    }
    if (m_count) {
        m_count->setString(
            formatText(rzresource::quest::VIMVIM_ATTACKED_CHARA_NUM.get(), done, all));
    }
}

}  // namespace Quest
