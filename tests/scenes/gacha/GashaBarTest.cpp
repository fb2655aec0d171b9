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
    }
    Screen* screen;
};

TEST_F(GashaBarTest, showsPageByPage) {
    screen->replaceScene(new SelectableBarScene);
    phone.run(1);
    look("gacha-opening");
    phone.run(3);
    look("gacha-bar-1");
    for (int page = 2; page <= 4; ++page) {
        phone.tap(300, 300);
        phone.run(1.5f);
        look("gacha-bar-" + std::to_string(page));
    }
}

}  // namespace
