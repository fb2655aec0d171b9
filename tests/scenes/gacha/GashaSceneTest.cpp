#include "scenes/gacha/GashaScene.h"

#include <gmock/gmock.h>

#include "db/models/Rows.h"
#include "db/models/user/UserCharacterModel.h"
#include "sample/server/Player.h"
#include "tests/scenes/gacha/WatchShow.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/bar.h"

namespace {

struct GashaSceneTest : FrameTest {
    GashaSceneTest() {
        addSampleRows();
        setFigures({{"dpoint", 500},
                    {"current_fellowship_point", 5000},
                    {"current_super_jewel", 30},
                    {"max_character_total", 300},
                    {"allowable_max_character_total_upper_limit", 20}});
        screen = show(new Screen);
    }
    void setFigures(const std::map<std::string, int64_t>& figures) {
        saveUser(figures);
        for (const auto& [name, value] : figures) {
            server.player()->figures[name] = value;
        }
    }
    void open(int64_t gashaId) {
        const auto gasha = GashaOffers::find(gashaId, Clock::wallSeconds());
        ASSERT_TRUE(gasha);
        screen->replaceScene(new GashaScene(*gasha));
        phone.run(1);
    }
    int64_t jewels() { return server.player()->figure("dpoint"); }
    Screen* screen;
};

TEST_F(GashaSceneTest, drawsTenAndShowsThem) {
    open(2);
    look("gacha-question");
    ASSERT_TRUE(tapText(phone, "1回探す"));
    ASSERT_TRUE(watchShow(phone, "1回探す"));
    EXPECT_EQ(findRows<UserCharacterModel>().count(), 1);
    phone.run(1);
    phone.tap(160, 112);
    phone.run(0.5);
    ASSERT_TRUE(tapText(phone, "はい"));
    ASSERT_TRUE(watchShow(phone, "10連 2回目"));
    phone.run(1);
    look("gacha-result");
    EXPECT_EQ(findRows<UserCharacterModel>().count(), 12);
    EXPECT_EQ(jewels(), 500 - 5 - 30);
}

TEST_F(GashaSceneTest, drawsOnceForTwoTaps) {
    open(2);
    for (int i = 0; i < 2; ++i) {
        phone.tap(160, 288);
    }
    phone.run(2);
    EXPECT_EQ(jewels(), 495);
    EXPECT_EQ(server.player()->characters().size(), findRows<UserCharacterModel>().count());
}

TEST_F(GashaSceneTest, tellsOfADrawWhoseReplyWasLost) {
    open(2);
    const auto before = server.player()->characters().size();
    server.answer("/payment_gachas/2/execute.json",
                  {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
    ASSERT_TRUE(tapText(phone, "1回探す"));
    const auto isTold = [] { return isShown("通信が途切れましたが、仲間は見つかっています。"); };
    EXPECT_TRUE(phone.runUntil(isTold, 20));
    look("gacha-lost-reply");
    EXPECT_EQ(server.player()->characters().size(), before + 1);
    EXPECT_EQ(findRows<UserCharacterModel>().count(), before + 1);
    EXPECT_EQ(jewels(), 495);
}

}  // namespace
