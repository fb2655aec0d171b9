#include "scenes/gacha/GashaScene.h"

#include <gmock/gmock.h>

#include "db/models/Rows.h"
#include "db/models/user/UserCharacterModel.h"
#include "phone/Screen.h"
#include "sample/server/Player.h"
#include "scenes/gacha/SelectableBarScene.h"
#include "tests/ui/frame/FrameTest.h"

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
    // The player pulls the cannon back and lets go, then taps on until "text" is there.
    void watchUntil(const std::string& text) {
        ASSERT_TRUE(phone.runUntil([] { return !isShown("レア仲間探し"); }, 20));
        phone.run(0.3);
        phone.touchBegan(1, 160, 200);
        for (float y = 190; y >= 10; y -= 10) {
            phone.touchMoved(1, 160, y);
            phone.run(0.02);
        }
        phone.run(0.2);
        look("gacha-pulled");
        phone.touchEnded(1, 160, 10);
        const bool isThere = phone.runUntil(
            [&] {
                phone.tap(160, 200);
                return isShown(text);
            },
            20);
        EXPECT_TRUE(isThere) << text;
    }
    Screen* screen;
};

TEST_F(GashaSceneTest, drawsTenAndShowsThem) {
    open(2);
    look("gacha-question");
    ASSERT_TRUE(tapText(phone, "1回探す"));
    watchUntil("1回探す");
    EXPECT_EQ(findRows<UserCharacterModel>().count(), 1);
    look("gacha-question-again");
    phone.tap(160, 170);
    phone.run(0.5);
    look("gacha-really");
    ASSERT_TRUE(tapText(phone, "はい"));
    watchUntil("10連 2回目<col=6>(1回挑戦済み)");
    look("gacha-result");
    EXPECT_EQ(findRows<UserCharacterModel>().count(), 12);
}

}  // namespace
