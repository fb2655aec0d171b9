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
    battle().quest.multiBattleData.partnerDeck = battle().quest.allyDeck;
    battle().quest.multiBattleData.partnerNickname = "Anne";
    addPartnersCrew(battle());
    run().elements->add<PartnerButton>();
    const auto tap = [this](float x, float y) {
        phone.runUntil([this] { return run().logic->mayPlayerAct(); }, 2);
        phone.tap(x, y);
        phone.runUntil([] { return false; }, 0.5);
    };
    const auto isOpen = [this] { return run().elements->find<PartnerPanel>() != nullptr; };
    tap(35, 435);
    EXPECT_FALSE(isOpen()) << "nothing is known of him yet";

    battle().partner.status.totalMaxHp = 4000;
    battle().partner.status.teamHp = 1800;
    tap(35, 435);
    EXPECT_TRUE(isOpen());
    EXPECT_FALSE(StatusChip::at(run(), 0)->isVisible());
    look("partner");
    tap(160, 300);
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(StatusChip::at(run(), 0)->isVisible());
}

}  // namespace
}  // namespace Quest
