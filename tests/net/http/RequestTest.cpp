/*
 * Sends requests through the shared RZHttpAgent to a TestServer and checks how they end. A test
 * scripts an answer, makes the call and then waits, which does the main thread's work; the overlay
 * notes popups and the busy sign, and press() plays the player. replies counts readable replies
 * and results collects the endings, so both a missing and a doubled callback show. BatchTest adds
 * groups of requests under one tag, with a single ending in ends.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "litesql/Errors.h"
#include "net/http/RZMTWorker.h"
#include "net/http/ServerCall.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/ScriptedServer.h"
#include "tests/kit/TestOverlay.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/TestServer.h"

namespace {

using Answer = GameServer::Answer;
using Connection = Answer::Connection;
using Kind = RequestPopup::Kind;
using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* kPath = "/alliance";

struct RequestTest : testing::Test {
    void call(const ServerCall& call) {
        callServer(
            agent, call, [this](yajl_val) { ++replies; },
            [this](RZHttpAgent&, ASYNC_RESULT result) { results.push_back(result); });
    }
    // Until the call has ended, or needs the player.
    void wait() {
        // Returns for any of three reasons, so a test checks afterwards which one it was. A result
        // left from an earlier call would end the wait at once, which is why loops clear results.
        EXPECT_TRUE(
            server.wait([this] { return !results.empty() || overlay.popup || overlay.isAtTitle; }));
    }

    Phone& phone = testPhone();
    TestServer server;
    TestOverlay overlay;
    RZHttpAgent& agent = RZHttpAgent::getInstance();
    int replies = 0;
    std::vector<int> results;
};

TEST_F(RequestTest, showsThatTheGameIsBusyUntilTheAnswerIsThere) {
    call({.path = kPath});
    // The sign is up as soon as the call is made, before any work of the main thread.
    EXPECT_TRUE(overlay.isCommunicating);
    wait();
    EXPECT_EQ(replies, 1);
    EXPECT_THAT(results, ElementsAre(ASYNC_RESULT_SUCCESS));
    EXPECT_FALSE(overlay.isCommunicating);
}

TEST_F(RequestTest, sendsAnEmptyPostWithABody) {
    // An empty body is still a body and makes the request a POST; calls without one are sent as
    // GET.
    call({.path = "/store_infos", .body = ""});
    wait();
    const auto requests = server.takeRequests();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].method, "POST");
    EXPECT_EQ(requests[0].body, R"({"_dummy":"1"})");
}

TEST_F(RequestTest, endsOnceWhateverTheServerAnswers) {
    struct Case {
        const char* name;
        Answer answer;
        std::optional<Kind> popup;
        int buttons = 0;
        // After the last button.
        std::vector<int> results;
    };
    // The two errors differ only in their code, and with 65 the popup offers the support button as
    // well.
    const std::string error = R"({"error":{"code":60,"message":"text"}})";
    const std::string unsolved = R"({"error":{"code":65,"message":"text"}})";
    // Where the button repeats the request the result is 0, as the second answer is good;
    // elsewhere it is 2. Broken JSON ends the call without a popup, since it doesn't offer a
    // retry.
    const Case cases[] = {
        {"refused", {500, error}, Kind::ResponseError, POPUP_BUTTON_OK, {2}},
        {"important news", {450, error}, Kind::ResponseError, POPUP_BUTTON_OK, {2}},
        {"for the support",
         {500, unsolved},
         Kind::ResponseError,
         POPUP_BUTTON_OK | POPUP_BUTTON_SUPPORT,
         {2}},
        {"maintenance", {503, error}, Kind::ResponseError, POPUP_BUTTON_RETRY, {0}},
        {"closed connection",
         {.connection = Connection::BreaksAtOnce},
         Kind::CommunicationError,
         POPUP_BUTTON_RETRY,
         {0}},
        {"half a reply",
         {.connection = Connection::BreaksHalfway},
         Kind::CommunicationError,
         POPUP_BUTTON_RETRY,
         {0}},
        {"no JSON", {200, "<html>"}, std::nullopt, 0, {2}},
    };
    for (Case c : cases) {
        SCOPED_TRACE(c.name);
        // The scripted answer holds for one request, so a repetition gets the server's usual one.
        // The case is copied for this change.
        c.answer.times = 1;
        server.answer(kPath, c.answer);
        call({.path = kPath});
        wait();
        ASSERT_EQ(overlay.popup.has_value(), c.popup.has_value());
        if (c.popup) {
            EXPECT_EQ(overlay.popup->kind, *c.popup);
            EXPECT_EQ(overlay.popup->buttons, c.buttons);
            // As long as the popup is open, the caller must not have heard of an end.
            EXPECT_THAT(results, IsEmpty());
            const bool offersSupport = c.buttons & POPUP_BUTTON_SUPPORT;
            // Without the support button the mask holds a single button and can be pressed as it
            // is.
            overlay.press(offersSupport ? POPUP_BUTTON_SUPPORT : POPUP_BUTTON_TYPE{c.buttons});
            // The exchange also resets the flag for the next case.
            EXPECT_EQ(std::exchange(overlay.isSupportOpen, false), offersSupport);
            wait();
        }
        EXPECT_EQ(results, c.results);
        EXPECT_FALSE(overlay.isCommunicating);
        EXPECT_FALSE(overlay.popup);
        results.clear();
    }
}

TEST_F(RequestTest, isNotHeldUpByDownloadsThatNobodyWants) {
    // Counted on the server's side and read by the test, hence atomic. It is declared before the
    // server so that it outlives the handler that uses it.
    std::atomic<int> stalled = 0;
    const ScriptedServer silent([&](ScriptedServer::Connection& connection) {
        ++stalled;
        connection.stall();
        --stalled;
    });
    for (size_t i = 1; i <= 5; ++i) {  // more than there are threads for downloads
        const auto download = RZHttpConnector::create(silent.url());
        download->setDownload();
        download->connect();
        EXPECT_TRUE(server.wait([&] { return stalled == 1; }));
        call({.path = kPath});
        // In round i exactly i calls must have ended, although a download is hanging.
        EXPECT_TRUE(server.wait([&] { return results.size() == i; }));
        download->drop();
        // The dropped download must let go of its connection, so that the next round again starts
        // with none stalled.
        EXPECT_TRUE(server.wait([&] { return stalled == 0; }));
    }
}

TEST_F(RequestTest, deletes) {
    call({.path = "/fellows/3", .isDeletion = true});
    wait();
    EXPECT_THAT(server.takePaths(), ElementsAre("DELETE /fellows/3"));
}

TEST_F(RequestTest, goesBackToTheTitleWithoutASession) {
    server.answer(kPath, {401});
    call({.path = kPath});
    wait();
    EXPECT_TRUE(overlay.isAtTitle);
    // The title takes over, and the caller gets no result.
    EXPECT_THAT(results, IsEmpty());
}

TEST_F(RequestTest, goesOnWithTheOtherAnswersWhenSomebodyCannotReadATable) {
    callServer(
        agent, {.path = kPath}, [](yajl_val) {},
        [](RZHttpAgent&, ASYNC_RESULT) {
            // The first call's ending throws inside the work done by wait(). The second call must
            // still get its answer, and the busy sign must go.
            throw litesql::SQLError("unreadable", litesql::Fault::Passing);
        });
    call({.path = kPath});
    const ExpectedErrors errors("unreadable");
    wait();
    EXPECT_THAT(results, ElementsAre(ASYNC_RESULT_SUCCESS));
    EXPECT_FALSE(overlay.isCommunicating);
}

TEST_F(RequestTest, triesALostConnectionAgainBeforeThePlayerHearsOfIt) {
    // The first attempt and two retries use up the three broken connections. Only then does the
    // popup come, and the player's retry is the fourth request.
    server.answer(kPath, {.connection = Connection::BreaksAtOnce, .times = 3});
    call({.path = kPath, .retries = 2});
    wait();
    EXPECT_EQ(server.takePaths().size(), 3u);
    ASSERT_TRUE(overlay.popup);
    overlay.press(POPUP_BUTTON_RETRY);
    wait();
    EXPECT_THAT(results, ElementsAre(0));
}

// On a full disk a reply would be unreadable for ever.
TEST_F(RequestTest, letsThePlayerRepeatOrGiveUpAnUnreadableReply) {
    for (const auto& [button, result] : {std::pair{POPUP_BUTTON_RETRY, ASYNC_RESULT_SUCCESS},
                                         std::pair{POPUP_BUTTON_ABORT, ASYNC_RESULT_FAILURE}}) {
        server.answer(kPath, {200, "<html>", Connection::Whole, {}, 1});
        // Because of offersRetry, an unreadable reply now asks the player instead of failing
        // directly.
        call({.path = kPath, .offersRetry = true});
        wait();
        ASSERT_TRUE(overlay.popup);
        EXPECT_EQ(overlay.popup->kind, Kind::UnexpectedError);
        EXPECT_EQ(overlay.popup->buttons, POPUP_BUTTON_ABORT | POPUP_BUTTON_RETRY);
        overlay.press(button);
        wait();
        EXPECT_THAT(std::exchange(results, {}), ElementsAre(result));
        // replies isn't reset: the first round reads one reply after the retry, and giving up in
        // the second adds none.
        EXPECT_EQ(replies, 1);
    }
}

TEST_F(RequestTest, endsWithAFailureWhereNobodyCanBeAsked) {
    // With no overlay there is nobody to press a button, so even an offered retry or a lost
    // session must end in a failure instead of waiting for ever.
    agent.unsetCommunicationLayer(&overlay);
    for (const Answer& answer : {Answer{401}, Answer{500}, Answer{503}, Answer{200, "<html>"}}) {
        SCOPED_TRACE(answer.status);
        server.answer(kPath, answer);
        call({.path = kPath, .offersRetry = true});
        wait();
        EXPECT_THAT(results, ElementsAre(ASYNC_RESULT_FAILURE));
        results.clear();
    }
}

TEST_F(RequestTest, showsOnePopupAfterTheOther) {
    server.answer(kPath, {500});
    server.answer("/store_infos", {503});
    call({.path = kPath});
    call({.path = "/store_infos", .body = ""});
    call({.path = "/alliances"});  // answered last
    // Waits for a result only, since wait() would stop at the first popup. When the third call has
    // ended, both failures are in and the second one is queued.
    EXPECT_TRUE(server.wait([this] { return !results.empty(); }));
    EXPECT_EQ(overlay.popup->statusCode, 500);
    overlay.press(POPUP_BUTTON_OK);
    // Closing the first popup opens the next at once, with no frame in between.
    ASSERT_TRUE(overlay.popup);
    EXPECT_EQ(overlay.popup->statusCode, 503);
}

TEST_F(RequestTest, forgetsWhatAScreenWaitedForWhenItIsGone) {
    // The delay keeps the first request under way while its overlay is taken away.
    server.answer(kPath, {.delay = std::chrono::milliseconds(20)});
    call({.path = kPath});
    agent.unsetCommunicationLayer(&overlay);
    // The worker takes one request after the other.
    call({.path = "/alliances"});
    wait();
    // Both requests reached the server, but only the second, made afterwards, reports back.
    EXPECT_EQ(replies, 1);
    EXPECT_THAT(server.takePaths(), ElementsAre("GET /alliance", "GET /alliances"));
}

TEST_F(RequestTest, goesOnUnderTheOverlayOfAnother) {
    server.answer(kPath, {.status = 503, .times = 1});
    call({.path = kPath});
    {
        TestOverlay second;
        call({.path = "/alliances"});
        // The first call's 503 arrives while the second overlay lies on top, and the popup opens
        // there. The busy sign, however, stays with the overlay under which each call was made.
        EXPECT_TRUE(server.wait([&] { return second.popup && results.size() == 1; }));
        EXPECT_EQ(second.popup->statusCode, 503) << "only what lies above can be answered";
        EXPECT_FALSE(second.isCommunicating);
        EXPECT_TRUE(overlay.isCommunicating);
    }
    // When the upper overlay goes with its popup unanswered, the question returns to the lower
    // one, where a retry completes the first call.
    EXPECT_TRUE(server.wait([this] { return overlay.popup.has_value(); }));
    overlay.press(POPUP_BUTTON_RETRY);
    EXPECT_TRUE(server.wait([this] { return results.size() == 2; }));
    EXPECT_THAT(results, Each(ASYNC_RESULT_SUCCESS));
    EXPECT_FALSE(overlay.isCommunicating);
}

struct BatchTest : RequestTest {
    void start(const std::vector<std::string>& paths) {
        // The tag comes first, then the parts that carry it; startMultiThreadRequest() sets them
        // off and takes the callback for their common end.
        const int batch = agent.createBatchTag();
        for (const std::string& path : paths) {
            call({.path = path, .batchTag = batch});
        }
        agent.startMultiThreadRequest(batch,
                                      [this](ASYNC_RESULT result) { ends.push_back(result); });
    }
    void waitForEnd() {
        // A popup stops this wait too, so a test that expects one calls it again after pressing a
        // button.
        EXPECT_TRUE(server.wait([this] { return !ends.empty() || overlay.popup; }));
    }

    std::vector<int> ends;
};

TEST_F(BatchTest, endsOnceWithTheWorstResult) {
    struct Case {
        const char* name;
        Answer answer;
        std::vector<int> ends;
    };
    const Case cases[] = {
        {"all well", {200}, {0}},
        {"no JSON", {200, "x"}, {2}},
        {"without a session", {401}, {2}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        server.answer(kPath, c.answer);
        // Only kPath gets the case's answer. The five other parts succeed and mustn't hide its
        // failure.
        start({"/alliances", kPath, "/fellows.json", "/user_errands", "/user_missions",
               "/user_achievements"});
        waitForEnd();
        EXPECT_EQ(ends, c.ends);
        EXPECT_FALSE(agent.isExistMultiRequest());
        // A lost session within a batch is a failure for its caller and doesn't lead to the title.
        EXPECT_FALSE(overlay.isAtTitle);
        ends.clear();
    }
    start({});
    // A batch without parts ends at once, so there is no waiting here.
    EXPECT_THAT(ends, ElementsAre(0));
}

TEST_F(BatchTest, asksThePlayerAlsoWhileADownloadStalls) {
    std::atomic<int> stalled = 0;
    const ScriptedServer silent([&](ScriptedServer::Connection& connection) {
        ++stalled;
        connection.stall();
    });
    const auto download = RZHttpConnector::create(silent.url());
    download->setDownload();
    download->connect();
    EXPECT_TRUE(server.wait([&] { return stalled == 1; }));
    // Fails once with 503, so the batch needs the player while the download still holds its
    // connection.
    server.answer(kPath, {503, {}, Connection::Whole, {}, 1});
    start({kPath});
    EXPECT_TRUE(server.wait([this] { return overlay.popup.has_value(); }));
    overlay.press(POPUP_BUTTON_RETRY);
    waitForEnd();
    EXPECT_THAT(ends, ElementsAre(0));
    download->drop();
}

TEST_F(BatchTest, reportsTheWorstOfSeveralFailures) {
    const int batch = agent.createBatchTag();
    for (const ASYNC_RESULT result : {ASYNC_RESULT_DATABASE_BROKEN, ASYNC_RESULT_FAILURE}) {
        // Both requests succeed; the results come from the functions that read the replies.
        // Whichever is finished last, the broken database must outweigh the plain failure.
        callServer(agent, {.path = kPath, .batchTag = batch},
                   [result](const JsonTree&) { return result; }, {});
    }
    agent.startMultiThreadRequest(batch, [this](ASYNC_RESULT result) { ends.push_back(result); });
    waitForEnd();
    EXPECT_THAT(ends, ElementsAre(ASYNC_RESULT_DATABASE_BROKEN));
}

TEST_F(BatchTest, goesBackToTheTitleWhenAPartAsksForIt) {
    const int batch = agent.createBatchTag();
    server.answer(kPath, {.connection = Connection::BreaksAtOnce});
    const int tag = agent.createGetRequest(server.address() + kPath, batch);
    // The handling is set by tag, so it has to come between creating the request and starting it.
    agent.setCommunicationErrorHandlingType(tag, HTTPERROR_HANDLING_TERMINATE);
    agent.startRequest(tag, {}, {});
    agent.startMultiThreadRequest(batch, [this](ASYNC_RESULT result) { ends.push_back(result); });
    EXPECT_TRUE(server.wait([this] { return overlay.isAtTitle; }));
    // The batch is gone without its callback having run, as the title has taken over.
    EXPECT_THAT(ends, IsEmpty());
    EXPECT_FALSE(agent.isExistMultiRequest());
}

TEST_F(BatchTest, repeatsAllItsFailedPartsAtOnce) {
    server.answer(kPath, {503, {}, Connection::Whole, {}, 1});
    server.answer("/alliances", {503, {}, Connection::Whole, {}, 1});
    start({kPath, "/alliances", "/fellows.json"});
    waitForEnd();
    ASSERT_TRUE(overlay.popup);
    // One press answers for both failed parts.
    overlay.press(POPUP_BUTTON_RETRY);
    waitForEnd();
    EXPECT_FALSE(overlay.popup);
    EXPECT_THAT(ends, ElementsAre(0));
    // Three requests at first and two repeated; the part that succeeded isn't sent again.
    EXPECT_EQ(server.takePaths().size(), 5u);
}

TEST_F(BatchTest, goesOnWhileTheNextPopupIsForAnotherRequest) {
    server.answer(kPath, {503, {}, Connection::Whole, {}, 1});
    server.answer("/store_infos", {500});
    start({kPath});
    waitForEnd();
    call({.path = "/store_infos", .body = ""});
    call({.path = "/alliances"});  // answered last
    EXPECT_TRUE(server.wait([this] { return !results.empty(); }));
    // The batch's popup came first and the 500 waits behind it. The retry starts the batch again
    // while the next popup already stands open, and that mustn't stop it.
    overlay.press(POPUP_BUTTON_RETRY);
    ASSERT_TRUE(overlay.popup);
    EXPECT_EQ(overlay.popup->statusCode, 500);
    overlay.press(POPUP_BUTTON_OK);
    waitForEnd();
    EXPECT_THAT(ends, ElementsAre(0));
}

TEST_F(BatchTest, letsOthersGoOnWhenItIsGivenUpBeforeItsPopup) {
    server.answer("/store_infos", {500});
    call({.path = "/store_infos", .body = ""});
    // This popup stays open, so that the batch's own failure has to queue behind it.
    wait();
    server.answer(kPath, {503});
    const int batch = agent.createBatchTag();
    call({.path = kPath, .batchTag = batch});
    agent.startMultiThreadRequest(batch, {});
    // The worker becoming busy and then idle shows that the 503 has arrived, though no popup can
    // tell of it yet.
    EXPECT_TRUE(server.wait([] { return !RZMTWorker::instance().isIdle(); }));
    EXPECT_TRUE(server.wait([] { return RZMTWorker::instance().isIdle(); }));
    EXPECT_TRUE(agent.clearMultiRequest(batch));
    overlay.press(POPUP_BUTTON_OK);
    // The batch given up must neither show its popup now nor keep a new batch from running.
    start({"/alliances"});
    waitForEnd();
    EXPECT_THAT(ends, ElementsAre(0));
}

// The popup keeps the pool from all other batches.
TEST_F(BatchTest, goesOnWhenAnotherIsGoneUnderItsPopup) {
    // The batch with the popup goes in two ways: it is given up while the new one waits under the
    // same overlay, or its overlay is removed while the new one belongs to the overlay above.
    for (const bool isGivenUp : {true, false}) {
        SCOPED_TRACE(isGivenUp);
        server.answer(kPath, {503});
        const int other = agent.createBatchTag();
        call({.path = kPath, .batchTag = other});
        agent.startMultiThreadRequest(other, {});
        EXPECT_TRUE(server.wait([this] { return overlay.popup.has_value(); }));
        if (isGivenUp) {
            start({"/alliances"});
            EXPECT_TRUE(agent.clearMultiRequest(other));
        }
        TestOverlay above;
        if (!isGivenUp) {
            start({"/alliances"});
            agent.unsetCommunicationLayer(&overlay);
        }
        EXPECT_TRUE(phone.runUntil([this] { return !ends.empty(); }, 10));
        EXPECT_THAT(std::exchange(ends, {}), ElementsAre(0));
        // The popup of this round would otherwise be taken for that of the next.
        overlay.popup.reset();
    }
}

TEST_F(BatchTest, keepsAPartThatIsMadeUnderTheOverlayOfAnother) {
    // The delay keeps the second part under way until the upper overlay is gone.
    server.answer("/alliances", {.delay = std::chrono::milliseconds(300)});
    const int batch = agent.createBatchTag();
    // The first reply adds another part to its own batch. That happens inside the wait below, with
    // the other overlay on top, yet the part must stay with the batch and not vanish with that
    // overlay.
    callServer(agent, {.path = kPath, .batchTag = batch},
               [&, batch](const JsonTree&) { call({.path = "/alliances", .batchTag = batch}); },
               {});
    agent.startMultiThreadRequest(batch, [this](ASYNC_RESULT result) { ends.push_back(result); });
    {
        TestOverlay above;
        EXPECT_TRUE(server.wait(
            [this] { return std::ranges::count(server.takePaths(), "GET /alliances") > 0; }));
    }
    EXPECT_TRUE(phone.runUntil([this] { return !ends.empty(); }, 10));
    // The end comes once, after the added part as well.
    EXPECT_THAT(ends, ElementsAre(0));
}

TEST_F(BatchTest, saysNothingToAScreenThatIsGone) {
    start({kPath, "/alliances"});
    // Removing the overlay drops the batch before any answer has been handled, and its callback
    // with it.
    agent.unsetCommunicationLayer(&overlay);
    EXPECT_FALSE(agent.isExistMultiRequest());
    start({"/fellows.json"});
    waitForEnd();
    EXPECT_THAT(ends, ElementsAre(0));
    // The single result is that of the new batch's part; the two dropped ones stay silent.
    EXPECT_THAT(results, ElementsAre(0));
}

}  // namespace
