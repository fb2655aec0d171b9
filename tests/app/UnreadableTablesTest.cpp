/*
 * Makes a database table unreadable and checks that the game falls back to the title, from
 * wherever the table was read. Each round shows a screen, does the damage, triggers a read from
 * within a frame and waits for InitializeScene. It then taps the title and looks at the server's
 * paths to see whether a new start was asked for. The second test goes on to the offer to recover,
 * and reads the table again afterwards.
 */
#include <functional>
#include <optional>

#include "app/boot/InitializeScene.h"
#include "data/SlicedWork.h"
#include "db/models/user/SettingAchievementModel.h"
#include "engine/controls/TextDialog.h"
#include "framework/core/Clock.h"
#include "net/stores/LocalDatabases.h"
#include "phone/Screen.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/LostPage.h"
#include "tests/kit/UnreadableTable.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/initialize.h"
#include "ui/animation/After.h"
#include "ui/scene/AskServer.h"

namespace {

struct UnreadableTablesTest : FrameTest {
    // Reads while the screen is being built.
    struct OpeningReader : Screen {
        void initAppearance() override {
            Screen::initAppearance();
            SettingAchievementModel::getSetting();
        }
    };
    // Reads before the base class has entered, so a failure leaves the screen half entered.
    struct EnteringReader : Screen {
        void onEnter() override {
            SettingAchievementModel::getSetting();
            Screen::onEnter();
        }
    };

    // The dialog reports to a member function, so this reader has to be an object.
    struct TextReader {
        void take(const std::string&) { SettingAchievementModel::getSetting(); }
    };

    // Whether it has done so since the last question.
    bool asksForTheStart() {
        // takePaths also empties the list, so a request counts for one question only.
        return std::ranges::count(server.takePaths(), "GET /client_requirements/need_update") > 0;
    }
    // The title isn't there at once.
    bool tapsUntil(const std::function<bool()>& isAnswered) {
        // Taps again and again until the answer is yes, since a tap that comes too early does
        // nothing.
        return repeatUntil(phone, isAnswered, [this] { phone.tap(160, 200); });
    }
};

TEST_F(UnreadableTablesTest, LeadToTheTitleInPlaceOfEndingTheGame) {
    struct Case {
        const char* name;
        void (*read)(Screen* screen);
    };
    // Each case reads the table from a different kind of callback, as a failure has to be caught
    // in each of them.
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
        {"after the player has written something",
         [](Screen*) {
             // Static, because the text may arrive after this function has returned.
             static TextReader reader;
             engine::TextDialog::open({}, {&reader, &TextReader::take});
             testPhone().enterText("name");
         }},
        {"in work that goes on over several frames",
         [](Screen*) {
             // Static for the same reason: the work goes on in later frames.
             static SlicedWork work([] {
                 SettingAchievementModel::getSetting();
                 return true;
             });
             work.start();
         }},
    };
    const ExpectedErrors errors("SettingAchievement_");
    for (const auto& [name, read] : cases) {
        SCOPED_TRACE(name);
        Screen* const screen = show(new Screen);
        // Made anew for each case and undone at the end of its round, after the screen has been
        // shown with the table intact.
        const UnreadableTable table("SettingAchievement_");
        // The delay of 0 moves the read out of the test body and into the phone's frames.
        after(screen, 0, [screen, read] { read(screen); });
        ASSERT_TRUE(phone.runUntil([] { return InitializeScene::current(); }, 5));
        // Forgets the requests made so far, so that the check below sees only those of the title.
        server.takePaths();
        // What fails on the home screen each time would lead there and back for ever.
        phone.run(2);
        // Without a tap the title must stay as it is and not start by itself.
        EXPECT_FALSE(asksForTheStart());
        EXPECT_TRUE(tapsUntil([this] { return asksForTheStart(); }));
    }
}

// Some screen would lead to the title for ever.
TEST_F(UnreadableTablesTest, AreFetchedAnewOnceTheyAreDamaged) {
    using namespace rzresource::initialize;
    const ExpectedErrors errors;
    // Lives outside the loop, so the page stays lost until the test ends, also while the game
    // recovers.
    std::optional<LostPage> lost;
    const std::function<void()> damages[] = {
        [] { damageTable("SettingAchievement_"); },
        [&lost] {
            lost.emplace("SettingAchievement_");
            // What fails for the first time may go well the next time.
            EXPECT_FALSE(LocalDatabases::isDatabaseLost());
            // Time has to pass before another failure counts as a lost database and not as a
            // passing one.
            Clock::advance(3'000'000);
        },
    };
    for (const auto& damage : damages) {
        Screen* const screen = show(new Screen);
        damage();
        // Only the second damage fills the optional, which tells the two rounds apart.
        SCOPED_TRACE(lost ? "lost" : "damaged");
        server.takePaths();
        after(screen, 0, [screen] { screen->pushScene(new OpeningReader); });
        ASSERT_TRUE(phone.runUntil([] { return InitializeScene::current(); }, 5));
        const auto isOffered = [] { return isShown(BUTTON_CAPTION_RECOVER); };
        // Here the taps on the title must bring up the button to recover, in place of a start.
        ASSERT_TRUE(tapsUntil(isOffered));
        EXPECT_FALSE(asksForTheStart()) << "no start would get further";
        ASSERT_TRUE(tapText(phone, BUTTON_CAPTION_RECOVER));
        EXPECT_TRUE(phone.runUntil([this] { return asksForTheStart(); }, 5));
        // The same read that led to the title has to go through now.
        SettingAchievementModel::getSetting();
    }
}

}  // namespace
