/*
 * Drives the header menu of a screen on a simulated phone and checks what it draws and which taps
 * it takes. A test shows a screen, takes the header from its common menu and, where numbers
 * matter, changes the stored user with saveUser and lets the phone run before it looks. Amounts
 * held back by a HeldBack object are left out of the header until they are shown or the object
 * goes out of scope. Taps on the stamina button come back through the listener that the shown
 * screen implements.
 */
#include "tests/kit/Numbers.h"
#include "tests/kit/TestPhone.h"
#include "ui/frame/HeaderMenu.h"

#include <gmock/gmock.h>

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/social/AllianceData.h"
#include "phone/Screen.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/frame/HeaderMenuStamina.h"
#include "ui/frame/StaminaEventListener.h"

namespace {

using testing::IsEmpty;

class Harbour : public RZNormalScene, public StaminaEventListener {
public:
    void initAppearance() override { setCommonMenu(HEADER_NORMAL); }
    bool beforeRecoveryCallback() override {
        ++taps;
        return true;
    }
    int taps = 0;
};

using HeaderMenuTest = FrameTest;

TEST_F(HeaderMenuTest, HasALookForEachKindOfScreen) {
    addRows<MstMapGameLeagueModel>("serverId, leagueNumber, promotionRankRate, relegationRankRate",
                                   "(7, 3, '12.5', '10')");
    // League id 7 is the serverId of the row added above, which ties the player to that league.
    MapGameEventDataManager::getInstance().parseEventUserData(
        Json("{'current_map_game_league_id': 7, 'current_map_game_league_rank': 15,"
             "'current_map_game_league_rank_rate': '12.505', 'current_treasure_point': 98765}"));
    // 15 of at most 10 is a value above its maximum and 3 of 5 is one below it, so the pictures
    // cover both.
    saveUser({{"max_map_game_stamina", 10},
              {"map_game_stamina", 15},
              {"max_vincla_battle_stamina", 5},
              {"vincla_battle_stamina", 3},
              {"limited_gacha_medal", 12}});
    for (const int type : {0, 1, 2, 3, 4}) {
        SCOPED_TRACE(type);
        Screen* const screen = show(new Screen(HEADER_TYPE(type)));
        screen->getCommonMenu()->getHeader().setAllianceData(
            {.name = "黒潮海賊同盟", .level = 12, .totalBounty = "34億5600万", .rankId = 2});
        lookTidy("header-" + std::to_string(type));
    }
}

TEST_F(HeaderMenuTest, ShowsThePlayerAsHeIsLessWhatHeHasNotSeen) {
    HeaderMenu& header = show(new Screen())->getCommonMenu()->getHeader();
    saveUser({{"current_money", 1'000'000'000}, {"level", 1000}});
    // The money is already 1'000'000'000 in the data, but no frame has run since, so the old
    // number still stands.
    EXPECT_TRUE(findNumber(header, "123456"));
    phone.run(0.1);
    // One more than nine digits can hold is drawn as the largest nine digit number with a plus.
    EXPECT_TRUE(findNumber(header, "999999999+"));
    EXPECT_TRUE(findNumber(header, "1000"));
    EXPECT_TRUE(findNumber(header, "20"));
    // Nothing is saved here, so the step from 20 to 21 comes from the clock alone.
    Clock::advance(180'000'000);
    phone.run(0.1);
    EXPECT_TRUE(findNumber(header, "21"));
    {
        HeldBack gift({.coins = 500, .jewels = 3});
        saveUser({{"current_money", 1500}, {"dpoint", 8}});
        phone.run(0.1);
        // Held back amounts are subtracted: 1500 - 500 = 1000 coins and 8 - 3 = 5 jewels.
        EXPECT_TRUE(findNumber(header, "1000"));
        EXPECT_TRUE(findNumber(header, "5"));
        // Releases the jewels alone, so 5 becomes 8 while the 500 coins stay hidden until gift is
        // destroyed at the brace.
        header.showReward(gift, {.jewels = 3});
        phone.run(0.1);
        EXPECT_TRUE(findNumber(header, "8"));
        EXPECT_TRUE(findNumber(header, "1000"));
    }
    phone.run(0.1);
    EXPECT_TRUE(findNumber(header, "1500")) << "also what he was never shown";
}

TEST_F(HeaderMenuTest, OffersTheScreenToRecoverStamina) {
    Harbour* const harbour = show(new Harbour());
    HeaderMenu& header = harbour->getCommonMenu()->getHeader();
    // The same place is tapped again below; until the button is enabled, the tap must not reach
    // Harbour.
    phone.tap(308, 449);
    EXPECT_EQ(harbour->taps, 0);
    header.setEnableStaminaHealButton(true);
    phone.tap(308, 449);
    EXPECT_EQ(harbour->taps, 1);
    // The rest of the bar tells more about the player.
    phone.touchBegan(0, 100, 460);
    phone.run(0.1);
    look("experience");
    EXPECT_TRUE(comesToShow("海賊Lv.42"));
    phone.touchEnded(0, 100, 460);
    EXPECT_FALSE(isShown("海賊Lv.42"));
    // A finger may rest there while the screen is left.
    phone.touchBegan(0, 308, 449);
    RZSceneBase* const next = harbour->pushScene(new Screen());
    phone.run(0.6);
    phone.touchEnded(0, 308, 449);
    next->popScene();
    phone.run(0.6);
    phone.tap(308, 449);
    // The finger that was lifted over the other screen does not count, and it does not block the
    // button either: only the last tap takes the count from 1 to 2.
    EXPECT_EQ(harbour->taps, 2);
}

}  // namespace
