#include "app/boot/InitializeScene.h"
#include "db/models/user/SettingAchievementModel.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/animation/After.h"
#include "ui/scene/AskServer.h"

namespace {

struct UnreadableTablesTest : FrameTest {
    struct OpeningReader : Screen {
        void initAppearance() override {
            Screen::initAppearance();
            SettingAchievementModel::getSetting();
        }
    };
    struct EnteringReader : Screen {
        void onEnter() override {
            SettingAchievementModel::getSetting();
            Screen::onEnter();
        }
    };

    bool asksForTheStart(double seconds) {
        server.takePaths();
        const auto begins = [this] {
            return std::ranges::count(server.takePaths(), "GET /client_requirements/need_update");
        };
        return phone.runUntil(begins, seconds);
    }
};

TEST_F(UnreadableTablesTest, LeadToTheTitleInPlaceOfEndingTheGame) {
    struct Case {
        const char* name;
        void (*read)(Screen* screen);
    };
    const Case cases[] = {
        {"as a screen is made", [](Screen* screen) { screen->pushScene(new OpeningReader); }},
        {"as a screen slides in",
         [](Screen* screen) { screen->pushSceneFromRight(new EnteringReader); }},
        {"after an answer of the server",
         [](Screen* screen) {
             askServer(
                 screen,
                 [](RZHttpAgent& agent, auto done) {
                     callServer(
                         agent, {.path = "/users/mydata.json"}, [](const JsonTree&) {}, done);
                 },
                 [](ASYNC_RESULT) { SettingAchievementModel::getSetting(); });
         }},
    };
    const ExpectedErrors errors("SettingAchievement_");
    for (const auto& [name, read] : cases) {
        SCOPED_TRACE(name);
        Screen* const screen = show(new Screen);
        auto& database = *korveldb::KorvelDatabase::current;
        database.execute("ALTER TABLE SettingAchievement_ RENAME TO away");
        after(screen, 0, [screen, read] { read(screen); });
        ASSERT_TRUE(phone.runUntil([] { return InitializeScene::current(); }, 5));
        // What fails on the home screen each time would lead there and back for ever.
        EXPECT_FALSE(asksForTheStart(2));
        phone.tap(160, 200);
        EXPECT_TRUE(asksForTheStart(5));
        database.execute("ALTER TABLE away RENAME TO SettingAchievement_");
    }
}

}  // namespace
