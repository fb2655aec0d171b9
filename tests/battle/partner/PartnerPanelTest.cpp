/*
 * Opens the panel with the partner's crew by a tap on its button, closes it by a tap on the field
 * and checks that our own status chip is hidden in between.
 */
#include "battle/partner/PartnerPanel.h"

#include "battle/bars/StatusChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/PartnerField.h"
#include "tests/battle/BattleScreen.h"

namespace Quest {
namespace {

using PartnerPanelTest = BattleScreen;

TEST_F(PartnerPanelTest, ShowsHisCrewUntilTheFieldIsTapped) {
    open(battleAnswer());
    // The deck has to be there before addPartnersCrew() is called; our own serves for him as well.
    battle().quest.multiBattleData.partnerDeck = battle().quest.allyDeck;
    battle().quest.multiBattleData.partnerNickname = "Anne";
    addPartnersCrew(battle());
    run().elements->add<PartnerButton>();
    const auto isOpen = [this] { return run().elements->find<PartnerPanel>() != nullptr; };
    battle().partner.status.totalMaxHp = 4000;
    battle().partner.status.teamHp = 1800;
    ASSERT_TRUE(phone.runUntil([this] { return run().logic->mayPlayerAct(); }, 10));
    tap(35, 435, 0.5);
    EXPECT_TRUE(isOpen());
    EXPECT_FALSE(StatusChip::at(run(), 0)->isVisible());
    look("partner");
    tap(160, 300, 0.5);
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(StatusChip::at(run(), 0)->isVisible());

    // The panel needs a maximum of health to show, so the tap that opened it before now does
    // nothing.
    battle().partner.status.totalMaxHp = 0;
    tap(35, 435, 0.5);
    EXPECT_FALSE(isOpen()) << "nothing is known of him";
}

}  // namespace
}  // namespace Quest
