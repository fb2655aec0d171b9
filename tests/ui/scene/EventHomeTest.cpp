/*
 * Follows an event's home screen from its first requests to the moment the player may act.
 * FairHome fetches from the Fair and then the crews, and shows its greetings one after another;
 * until the last is closed, its button and the back key must do nothing. All steps write to
 * g_events, whose order the tests compare. A test that wants a failure sets Fair::failure before
 * the screen is shown and calls Fair::fail afterwards.
 */
#include "ui/scene/EventHome.h"

#include <gmock/gmock.h>

#include "engine/Actions.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/scene/ScreenEntries.h"

namespace {

using testing::ElementsAre;

std::vector<std::string> g_events;

// What there is only one of.
class Fair {
public:
    // One object serves all tests, so a failure left in it would reach the next test.
    static Fair& getInstance() {
        static Fair fair;
        return fair;
    }
    // A success answers at once. A failure is stored in fail, for the test to release once the
    // screen is shown. It keeps a reference to the agent, so it has to be called while that
    // request is still under way. Taking the failure out with exchange makes the next fetch
    // succeed.
    void fetch(RZHttpAgent& agent, AsyncCallback done) {
        g_events.emplace_back("fair");
        if (failure == ASYNC_RESULT_SUCCESS) {
            done(agent, ASYNC_RESULT_SUCCESS);
            return;
        }
        // Only the server knows of it, and the screen stands by then.
        fail = [&agent, done = std::move(done),
                result = std::exchange(failure, ASYNC_RESULT_SUCCESS)] { done(agent, result); };
    }
    ASYNC_RESULT failure = ASYNC_RESULT_SUCCESS;
    std::function<void()> fail;
};

class FairHome : public EventHome {
public:
    void initAppearance() override {
        open(FOOTER_MENU_ARENA);
        const auto askForCrews = [](RZHttpAgent& agent, const AsyncCallback& done) {
            g_events.emplace_back("crews");
            done(agent, ASYNC_RESULT_SUCCESS);
        };
        fetch({&Fair::fetch, askForCrews}, [this] {
            // Each greeting has to call then, or the chain stops there. The middle one has nothing
            // to show and passes on at once; the prize must still follow.
            greet({[this](const Then& then) { popups().showNotice("a fair", then); },
                   [](const Then& then) { then(); },
                   [this](const Then& then) { popups().showNotice("a prize", then); }});
        });
    }
    void giveUp() override { g_events.emplace_back("gave up"); }
    void backButtonPressed() override { g_events.emplace_back("back"); }

    const std::function<void()> button = whenFree([] { g_events.emplace_back("button"); });
};

struct EventHomeTest : FrameTest {
    EventHomeTest() {
        // The day on which the tests before have ended is over.
        RZCommonMenu::followDay(*show(new Screen));
        // Removes the screen that was needed for followDay, then the log is emptied, so a test
        // begins with neither scenes nor events.
        engine::Director::instance().reset();
        g_events.clear();
    }
};

TEST_F(EventHomeTest, letsThePlayerGoOnlyOnceHeKnowsAll) {
    FairHome* const home = show(new FairHome);
    EXPECT_THAT(g_events, ElementsAre("fair", "crews"));
    // While a notice is up, the button must stay silent and the back key must close the notice
    // without reaching backButtonPressed. The unchanged log after the loop proves both.
    for (const char* const notice : {"a fair", "a prize"}) {
        ASSERT_TRUE(comesToShow(notice));
        home->button();
        phone.run(0.5);
        phone.backKey();
    }
    ASSERT_TRUE(phone.runUntil([home] { return !home->isBusy(); }, 5));
    EXPECT_THAT(g_events, ElementsAre("fair", "crews"));
    // A second quick press would still be meant for the notice.
    phone.run(0.5);
    home->button();
    phone.backKey();
    EXPECT_THAT(g_events, ElementsAre("fair", "crews", "button", "back"));
}

TEST_F(EventHomeTest, givesUpWithoutAnAnswer) {
    Fair::getInstance().failure = ASYNC_RESULT_FAILURE;
    show(new FairHome);
    Fair::getInstance().fail();
    // The crews don't appear: a failed request ends the row, and the ones after it are not sent.
    EXPECT_THAT(g_events, ElementsAre("fair", "gave up"));
}

TEST_F(EventHomeTest, asksAgainOnceImportantNewsAreRead) {
    struct News : RZNormalScene {
        explicit News(const FastDelegate0& read) : m_read(read) {}
        void initAppearance() override {
            // Run as an action, so the scene is popped after it has been set up and not from
            // within initAppearance.
            runAction(engine::Call::create([this] {
                popScene();
                m_read();
            }));
        }
        const FastDelegate0 m_read;
    };
    ScreenEntries::importantNews.leadTo<News>();
    Fair::getInstance().failure = ASYNC_RESULT_IMPORTANT_NEWS;
    show(new FairHome);
    Fair::getInstance().fail();
    EXPECT_TRUE(comesToShow("a fair"));
    // Once the news are read, fetching starts over from the first request. The failure was used up
    // by the first try, so the second goes through to the crews and the greetings.
    EXPECT_THAT(g_events, ElementsAre("fair", "fair", "crews"));
}

}  // namespace
