/*
 * Sends calls through the client's own HTTP code to a TestServer and looks at what arrives, at the
 * server's stored values and at where the overlay ends up. Calls run asynchronously, so each
 * helper waits until its outcome shows: ask() for an end or a popup, expectRefusal() for the
 * return to the title. Sessions are opened and closed by the tests themselves.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "framework/json/ServerObject.h"
#include "net/http/ServerCall.h"
#include "net/session/Session.h"
#include "sample/server/FixedAnswers.h"
#include "tests/kit/TestOverlay.h"
#include "tests/kit/TestServer.h"

namespace {

struct GameServerTest : testing::Test {
    // The reply, and nothing when it isn't JSON.
    JsonTree ask(const std::string& method, const std::string& path) {
        // The presence of a body, even an empty one, makes the call a POST, so a GET leaves it
        // unset.
        ServerCall call{.path = path};
        if (method == "POST") {
            call.body = "";
        }
        JsonTree answer;
        bool hasEnded = false;
        callServer(
            RZHttpAgent::getInstance(), call, [&](const JsonTree& reply) { answer = reply; },
            [&](RZHttpAgent&, ASYNC_RESULT) { hasEnded = true; });
        EXPECT_TRUE(server.wait([&] { return hasEnded || overlay.popup; }));
        return answer;
    }

    // Both callbacks are empty because a refused session shows in the return to the title, which
    // ask() doesn't wait for.
    void expectRefusal() {
        callServer(
            RZHttpAgent::getInstance(), {.path = "/alliance"}, [](const JsonTree&) {},
            [](RZHttpAgent&, ASYNC_RESULT) {});
        EXPECT_TRUE(server.wait([&] { return overlay.isAtTitle; }));
    }

    TestServer server;
    TestOverlay overlay;
};

TEST_F(GameServerTest, answersAllItsEndpointsInJson) {
    for (const sample::FixedAnswer& answer : sample::fixedAnswers()) {
        std::string path = answer.head.substr(answer.head.find('/'));
        std::ranges::replace(path, '*', '1');
        const bool isPost = answer.head.find("POST") != std::string::npos;
        const bool isDocument = path.ends_with(".txt");
        if (!answer.head.starts_with("DELETE") && answer.reply != "-" && !isDocument) {
            EXPECT_TRUE(ask(isPost ? "POST" : "GET", path) != nullptr) << path;
        }
    }
}

TEST(FixedAnswersTest, areOneForEachRequest) {
    std::set<std::string> heads;
    for (const sample::FixedAnswer& answer : sample::fixedAnswers()) {
        // insert() reports false for a head that is already in the set.
        EXPECT_TRUE(heads.insert(answer.head).second) << answer.head;
    }
}

TEST_F(GameServerTest, paysEachTransactionOnce) {
    const std::string path = "/dpoint/points/5/android/purchase_transactions/9/completion";
    for (int i = 0; i < 2; ++i) {
        ask("POST", path);
        // The second round posts the same transaction 9 and must leave the sum at 15.
        EXPECT_EQ(server.userValue("dpoint"), 15);
    }
}

TEST_F(GameServerTest, refusesSessionsThatHaveEnded) {
    ask("POST", "/users/register");
    Session::instance().open("s1", "");
    ask("GET", "/alliance");
    EXPECT_FALSE(overlay.isAtTitle);
    Session::instance().close();
    // Starts another session on the server, after which "s1" is out of date although it was
    // accepted above.
    ask("POST", "/users/sessions");
    Session::instance().open("s1", "");
    expectRefusal();
    Session::instance().close();
}

TEST_F(GameServerTest, refusesRequestsWithoutASession) {
    ask("POST", "/users/register");
    expectRefusal();
}

// A jewel brings as much stamina as the player has when he is rested.
TEST_F(GameServerTest, keepsWhatThePlayerSpendsAndGains) {
    // A jewel brings 50 here: 20 becomes 70, and 60, already above the rested 50, still becomes
    // 110. 9,990 stops at the limit of 9,999.
    for (const auto& [before, after] : {std::pair{20, 70}, {60, 110}, {9'990, 9'999}}) {
        server.setUserValue("stamina", before);
        const double jewels = server.userValue("dpoint");
        ask("POST", "/stamina_recoveries/execute");
        const JsonTree reply = ask("POST", "/users/mydata.json");
        const ServerObject user = ServerObject(reply).object("current_user");
        EXPECT_EQ(user.integer("stamina"), after);
        EXPECT_EQ(user.integer("dpoint"), jewels - 1);
    }
}

TEST_F(GameServerTest, reportsWhatItDoesNotKnow) {
    ask("GET", "/unheard/of");
    // Requests are noted as method and path, and taking them hands over the list.
    EXPECT_THAT(server.takeUnknown(), testing::ElementsAre("GET /unheard/of"));
}

}  // namespace
