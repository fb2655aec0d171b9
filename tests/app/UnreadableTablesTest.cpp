#include "app/Screens.h"
#include "app/boot/InitializeScene.h"
#include "db/models/user/SettingAchievementModel.h"
#include "engine/Actions.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

struct UnreadableTablesTest : FrameTest {
    // Asks a table as it opens.
    struct TitleScreen : Screen {
        void initAppearance() override {
            Screen::initAppearance();
            SettingAchievementModel::getSetting();
        }
    };
};

TEST_F(UnreadableTablesTest, LeadToTheTitleInPlaceOfEndingTheGame) {
    const ExpectedErrors errors;
    registerScreens();
    Screen* const screen = show(new Screen);
    korveldb::KorvelDatabase::current->execute("ALTER TABLE SettingAchievement_ RENAME TO away");
    screen->runAction(engine::Call::create([screen] { screen->pushScene(new TitleScreen); }));
    EXPECT_TRUE(phone.runUntil([] { return InitializeScene::current(); }, 5));
}

}  // namespace
