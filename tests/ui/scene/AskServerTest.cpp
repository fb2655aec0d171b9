/*
 * Drives askServer against a scripted server and checks what the asker is told, what the player
 * sees and which requests go out. Most tests use buy, which sends a POST to kPath through
 * callServerMarking and records the result when the asker hears of it; waitForEnd then runs the
 * phone until a result is there. Replies are set with server.answer before the request or the
 * retry that is to receive them. Other tests pass askServer a request of their own, to let it
 * throw or to ask from another node.
 */
#include "ui/scene/AskServer.h"

#include <gmock/gmock.h>

#include "db/models/user/UserCharacterModel.h"
#include "litesql/Errors.h"
#include "net/http/MarkedCall.h"
#include "phone/Screen.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/initialize.h"

namespace {

using Answer = GameServer::Answer;
using testing::Contains;
using testing::ElementsAre;

// A shop that sells by a request without a transaction id.
class AskServerTest : public FrameTest {
protected:
    static constexpr const char* kPath = "/stamina_recoveries/execute";

    AskServerTest() { UserModel::setLastSyncTimestamp(1); }

    // Models are the tables that callServerMarking marks for this request. Without any, no table
    // is named beside the request itself.
    template <class... Models>
    void buy(const ServerCall& call) {
        const auto request = [&call](RZHttpAgent& same, auto done) {
            callServerMarking<Models...>(
                same, call, [](const JsonTree&) { return ASYNC_RESULT_SUCCESS; }, done);
        };
        // The paths and the busy state are read inside the callback, because they are to show how
        // things stood at the moment the asker was told. Read after waitForEnd, they could include
        // what happened later.
        askServer(screen, request, [this](ASYNC_RESULT result) {
            results.push_back(result);
            pathsBeforeEnd = server.takePaths();
            wasBusy = screen->isBusy();
        });
    }
    // Returns at once when results already holds something, so a test that asks twice has to clear
    // it in between.
    void waitForEnd() {
        EXPECT_TRUE(phone.runUntil([this] { return !results.empty(); }, 60));
    }

    Screen* const screen = show(new Screen);
    std::vector<int> results;
    std::vector<std::string> pathsBeforeEnd;
    bool wasBusy = false;
};

TEST_F(AskServerTest, knowsWhatThePlayerHasAfterALostReply) {
    struct Loss {
        const char* name;
        Answer answer;
        // Whether a notice with OK comes up before the end. The unreadable reply is expected to
        // end without one.
        bool isTold = true;
    };
    const Loss losses[] = {
        {"no answer", {.connection = Answer::Connection::BreaksAtOnce}},
        {"maintenance", {.status = 503}},
        {"unreadable", {.body = "<html>"}, false},
    };
    for (const auto& [name, answer, isTold] : losses) {
        SCOPED_TRACE(name);
        // What the round before left behind would end waitForEnd too early and spoil the count of
        // requests.
        results.clear();
        server.takePaths();
        server.answer(kPath, answer);
        // The call asks for three retries and a retry button, but isOnce has to win over both: one
        // POST goes out and RETRY isn't shown. The first request may have been carried out
        // although its reply was lost, and a second one could charge again.
        buy({.path = kPath, .body = "", .isOnce = true, .retries = 3, .offersRetry = true});
        EXPECT_TRUE(screen->isBusy());
        if (isTold) {
            EXPECT_TRUE(comesToShow(rzresource::initialize::OK));
            EXPECT_FALSE(isShown(rzresource::initialize::RETRY)) << "he would pay again";
            tapText(phone, rzresource::initialize::OK);
        }
        waitForEnd();
        EXPECT_THAT(results, ElementsAre(ASYNC_RESULT_FAILURE));
        EXPECT_EQ(std::ranges::count(pathsBeforeEnd, std::string("POST ") + kPath), 1);
        // A lost reply leaves open whether the purchase took place, so the player's data is
        // fetched before the asker hears of the failure.
        EXPECT_THAT(pathsBeforeEnd, Contains("POST /users/mydata.json"));
        EXPECT_FALSE(wasBusy);
    }
}

TEST_F(AskServerTest, goesOnWhenARefusalCannotBeNotedOnAFullDisk) {
    const ExpectedErrors errors("full");
    server.answer(kPath, {.status = 404, .body = "{}"});
    // The judge is asked about the 404 and throws while doing so. The exception must not keep the
    // request from ending: the asker still gets a failure and the screen is free again.
    const ServerCall call{.path = kPath,
                          .body = "",
                          .errorHandling = HTTPERROR_HANDLING_CALLBACK,
                          .judge = [](const RZHttpError&) -> std::optional<ASYNC_RESULT> {
                              throw litesql::SQLError("full", litesql::Fault::Passing);
                          }};
    askServer(
        screen,
        [call](RZHttpAgent& same, AsyncCallback done) {
            callServer(
                same, call, [](const JsonTree&) {}, std::move(done));
        },
        [this](ASYNC_RESULT result) { results.push_back(result); });
    waitForEnd();
    EXPECT_THAT(results, ElementsAre(ASYNC_RESULT_FAILURE));
    EXPECT_FALSE(screen->isBusy());
}

TEST_F(AskServerTest, tellsThatNothingIsBoughtOnAFullDisk) {
    const ExpectedErrors errors("SyncState");
    const auto hasAsked = Contains(std::string("POST ") + kPath);
    {
        // The limit holds to the end of this block, so the second purchase below finds room to
        // write.
        const FileSizeLimit full(1000);
        buy({.path = kPath, .body = "", .isOnce = true});
        EXPECT_TRUE(press(rzresource::initialize::OK));
        waitForEnd();
        EXPECT_THAT(results, ElementsAre(ASYNC_RESULT_FAILURE));
        // A purchase that can't be noted first must not be sent at all. The failure the player
        // confirms is therefore a certain one, with nothing bought.
        EXPECT_THAT(pathsBeforeEnd, testing::Not(hasAsked));
    }
    // Without this the failure from the full disk would satisfy the second waitForEnd.
    results.clear();
    server.answer(kPath, {.body = "{}"});
    buy({.path = kPath, .body = "", .isOnce = true});
    waitForEnd();
    EXPECT_THAT(results, ElementsAre(ASYNC_RESULT_SUCCESS));
    EXPECT_THAT(pathsBeforeEnd, hasAsked);
}

TEST_F(AskServerTest, asksForNothingElseWhenTheServerHasRefused) {
    server.answer(kPath, {.status = 400, .body = "{}"});
    // A table is marked here, and still the list must hold nothing but the POST. A refusal of the
    // very first try means that nothing has changed, so neither the player's data nor the
    // characters are fetched.
    buy<UserCharacterModel>({.path = kPath, .body = "", .isOnce = true});
    EXPECT_TRUE(comesToShow(rzresource::initialize::OK));
    // The back key closes the notice just as its button would.
    phone.backKey();
    waitForEnd();
    EXPECT_THAT(pathsBeforeEnd, ElementsAre(std::string("POST ") + kPath));
}

// The first try may have done it, whatever the second is told.
TEST_F(AskServerTest, fetchesMarkedTablesWhenARefusalFollowsALostTry) {
    UserCharacterModel::setLastSyncTimestamp(1);
    // The break applies to a single request. The refusal for the second try is set below before
    // RETRY is tapped, so the retry is sure to meet it.
    server.answer(kPath, {.connection = Answer::Connection::BreaksAtOnce, .times = 1});
    buy<UserCharacterModel>({.path = kPath, .body = ""});
    EXPECT_TRUE(comesToShow(rzresource::initialize::RETRY));
    server.answer(kPath, {.status = 400, .body = "{}"});
    tapText(phone, rzresource::initialize::RETRY);
    EXPECT_TRUE(press(rzresource::initialize::OK));
    waitForEnd();
    // The table is fetched before the asker is told, and it counts as clean afterwards. Compare
    // the refusal without a lost try, where no table is fetched.
    EXPECT_THAT(pathsBeforeEnd, Contains("GET /user_characters.json?page=1"));
    EXPECT_TRUE(UserCharacterModel::isClean());
}

// He decides whether the answer is still wanted, not where the questions on the way are shown.
TEST_F(AskServerTest, canBeAnsweredWhereverTheAskerLies) {
    engine::Node* const hidden = engine::Node::create();
    hidden->setVisible(false);
    screen->getBaseLayer()->addChild(hidden);
    engine::Node* const belowPopup = engine::Node::create();
    screen->getBaseLayer()->addChild(belowPopup);
    for (engine::Node* const asker : {hidden, belowPopup}) {
        SCOPED_TRACE(asker == hidden ? "hidden" : "below a popup");
        // The popup comes up in the second round, so the first one tests the hidden node with
        // nothing lying above it.
        if (asker == belowPopup) {
            screen->popups().showNotice("Caught!");
            phone.run(1);
        }
        results.clear();
        server.answer(kPath, {.connection = Answer::Connection::BreaksAtOnce});
        askServer(
            asker,
            [](RZHttpAgent& agent, auto done) {
                callServer(
                    agent, {.path = kPath, .body = ""}, [](const JsonTree&) {}, done);
            },
            [this](ASYNC_RESULT result) { results.push_back(result); });
        ASSERT_TRUE(comesToShow(rzresource::initialize::RETRY));
        // The server recovers before the button is tapped, so the retry ends in success. A result
        // in the list shows that the asker was still found, hidden or covered.
        server.answer(kPath, {.body = "{}"});
        phone.run(0.5);
        tapText(phone, rzresource::initialize::RETRY);
        waitForEnd();
        EXPECT_THAT(results, ElementsAre(ASYNC_RESULT_SUCCESS));
    }
}

TEST_F(AskServerTest, tellsNobodyWhoIsGone) {
    // The delay keeps the reply back until the screen has been replaced. The full second that
    // follows is ample for it to arrive, so an empty list means that the callback was dropped and
    // not just late.
    server.answer(kPath, {.body = "{}", .delay = std::chrono::milliseconds(50)});
    buy({.path = kPath, .body = ""});
    screen->replaceScene(new Screen);
    phone.run(1);
    EXPECT_THAT(results, ElementsAre());
}

TEST_F(AskServerTest, endsWhenTheDiskFailsBeforeItHasAsked) {
    const ExpectedErrors errors("disk I/O error");
    askServer(
        screen,
        [](RZHttpAgent&, const AsyncCallback&) {
            // Thrown before anything is sent and before done is passed on, so nobody but askServer
            // can end the wait. It reports the exception as a failure, which ASYNC_RESULT can
            // express.
            throw litesql::SQLError("disk I/O error", litesql::Fault::Passing);
        },
        [this](ASYNC_RESULT result) { results.push_back(result); });
    waitForEnd();
    EXPECT_THAT(results, ElementsAre(ASYNC_RESULT_FAILURE));
    EXPECT_FALSE(screen->isBusy());
}

// Where the answer couldn't tell.
TEST_F(AskServerTest, tellsThePlayerWhenTheDiskFailsBeforeItHasAsked) {
    const ExpectedErrors errors("disk I/O error");
    askServer(
        screen,
        [](RZHttpAgent&, const std::function<void(RZHttpAgent&, int)>&) {
            // The same fault as above, but done takes a plain int here, which has no value that
            // stands for a failure. The player gets a notice, and the screen stays busy until he
            // confirms it.
            throw litesql::SQLError("disk I/O error", litesql::Fault::Passing);
        },
        [this](int result) { results.push_back(result); });
    ASSERT_TRUE(comesToShow(rzresource::initialize::OK));
    EXPECT_TRUE(screen->isBusy());
    phone.run(0.5);
    tap(rzresource::initialize::OK, 0.5);
    EXPECT_FALSE(screen->isBusy());
    // The asker is not called at all, not even after the notice is closed.
    EXPECT_THAT(results, ElementsAre());
}

}  // namespace
