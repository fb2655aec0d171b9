#include <gmock/gmock.h>

#include "phone/Screen.h"
#include "scenes/gacha/SelectableBarScene.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

struct GashaBarTest : FrameTest {
    GashaBarTest() {
        addSampleRows();
        saveUser({{"dpoint", 500},
                  {"limited_gacha_medal", 12},
                  {"current_fellowship_point", 5000},
                  {"current_super_jewel", 30},
                  {"max_character_total", 300},
                  {"allowable_max_character_total_upper_limit", 20}});
        screen = show(new Screen);
        GashaOffers::setLastSeen(2);
    }
    void swipeLeft() {
        phone.touchBegan(0, 260, 200);
        for (float x = 250; x >= 60; x -= 10) {
            phone.frame();
            phone.touchMoved(0, x, 200);
        }
        phone.touchEnded(0, 60, 200);
        phone.run(1.5f);
    }
    Screen* screen;
};

TEST_F(GashaBarTest, isSwipedRoundAllGachas) {
    screen->replaceScene(new SelectableBarScene);
    phone.run(4);
    std::vector<int64_t> seen;
    for (int page = 0; page < 5; ++page) {
        look("gacha-bar-" + std::to_string(page));
        seen.push_back(GashaOffers::getLastSeen());
        swipeLeft();
    }
    EXPECT_EQ(seen.front(), seen.back());
    EXPECT_EQ(std::set(seen.begin(), seen.end()).size(), 4U);
}

TEST_F(GashaBarTest, tellsAllOfAGacha) {
    screen->replaceScene(new SelectableBarScene);
    phone.run(4);
    const struct {
        const char* name;
        float x;
        float y;
    } buttons[] = {{"steps", 292, 408}, {"recommended", 66, 146}, {"information", 66, 118}};
    for (const auto& [name, x, y] : buttons) {
        phone.tap(x, y);
        phone.run(1.5f);
        look(std::string("gacha-") + name);
        phone.backKey();
        phone.run(1);
    }
    phone.tap(245, 118);
    phone.run(1.5f);
    look("gacha-rates");
    phone.tap(160, 330);
    phone.run(2);
    look("gacha-rates-of-draw");
}

}  // namespace
