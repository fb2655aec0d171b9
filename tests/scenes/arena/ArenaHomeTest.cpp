#include "scenes/arena/ArenaHomeScene.h"

#include <gmock/gmock.h>

#include "data/arena/ArenaPlayer.h"
#include "framework/core/UtilityForDateTime.h"
#include "sample/server/World.h"
#include "tests/scenes/deck/CrewTest.h"
#include "text/common.h"
#include "text/initialize.h"
#include "text/zurovez_eraro_top.h"

namespace {

namespace text = rzresource::zurovez_eraro_top;
using sample::Json;

struct ArenaHomeTest : CrewTest {
    ArenaHomeTest() {
        server.player()->notes["arena"] = {
            {"tickets", 12}, {"points", 120}, {"ranking", 345}, {"wins", 4},
            {"grade", 6},    {"used", 0},     {"day", 0},       {"crews", Json::object()}};
    }
    ~ArenaHomeTest() override { AccountCache::emptyAll(); }

    void open() {
        show(new Screen)->pushScene(new ArenaHomeScene);
    }
    bool press(const std::string& button) {
        const bool isPressed = phone.runUntil([&] { return tapText(phone, button); }, 20);
        phone.run(2);
        return isPressed;
    }
    int getTickets() { return server.player()->notes["arena"].at("tickets").get<int>(); }
};

TEST_F(ArenaHomeTest, creditsDefencesOnceWhenAReplyIsLost) {
    server.answer("/zurovez_eraro/add_defense_battle_win_pirates_ticket",
                  {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
    open();
    ASSERT_TRUE(press(text::DEFENSE_SUCCESS_POPUP_BUTTON));
    look("arena-home-offline");
    EXPECT_TRUE(press(rzresource::initialize::RETRY));
    EXPECT_TRUE(press(rzresource::common::OK_STR));
    look("arena-home-after");
    EXPECT_EQ(getTickets(), 14);
    EXPECT_EQ(ArenaPlayer::getInstance().getTickets(), 14);
}

TEST_F(ArenaHomeTest, sellsBattlesForAJewelOnce) {
    server.player()->notes["arena"]["used"] = 3;
    server.player()->notes["arena"]["day"] =
        UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    const double jewels = server.userValue("dpoint");
    ASSERT_GT(jewels, 0);
    open();
    for (int i = 0; i < 20 && !isShown(text::RECOVER_STAMINA_LINE_1); ++i) {
        phone.tap(211, 183);
        phone.runUntil([] { return isShown(text::RECOVER_STAMINA_LINE_1); }, 1);
    }
    look("arena-home-offer");
    ASSERT_TRUE(press(rzresource::common::YES_STR));
    EXPECT_TRUE(phone.runUntil([] { return isShown(text::COMPLETE_RECOVERY_LINE_1); }, 20));
    look("arena-home-bought");
    EXPECT_EQ(server.userValue("dpoint"), jewels - 1);
    EXPECT_EQ(ArenaPlayer::getInstance().get().battlesToday, 0);
}

}  // namespace
