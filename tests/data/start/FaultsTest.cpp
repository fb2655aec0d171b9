/*
 * Crosses five requests with seven kinds of fault and checks that the callback of each request
 * comes once, or not at all where a 401 leads to the title. The test itself walks through both
 * tables and prepares the key on the device before each pair. check() then scripts the server,
 * starts the request, runs the phone until something happens and answers the popup if there is
 * one. What has to come out stands in the table of faults, save for the 401, whose end depends on
 * the request too.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/start/StartSync.h"
#include "net/session/DeviceUniqueKey.h"
#include "tests/kit/NewPlayer.h"

namespace {

using Answer = GameServer::Answer;
using Connection = Answer::Connection;
using Kind = RequestPopup::Kind;

// What the player sees of a fault, and how the request ends once he has answered.
struct Fault {
    const char* name;
    Answer answer;
    std::optional<Kind> popup;
    // The defaults fit a fault that ends the request: the player can press OK, and the callback
    // hears of a failure. The rows with RETRY end in success, as the server breaks down a limited
    // number of times and answers the repeated request properly.
    POPUP_BUTTON_TYPE button = POPUP_BUTTON_OK;
    int result = ASYNC_RESULT_FAILURE;
};

const Fault kFaults[] = {
    {"401", {401}, std::nullopt},
    {"450", {450, R"({"error":{"code":1,"message":"news"}})"}, Kind::ResponseError},
    {"500", {500, "{}"}, Kind::ResponseError},
    {"503", {503, "{}"}, Kind::ResponseError, POPUP_BUTTON_RETRY, ASYNC_RESULT_SUCCESS},
    {"closed connection",
     {.connection = Connection::BreaksAtOnce},
     Kind::CommunicationError,
     POPUP_BUTTON_RETRY,
     ASYNC_RESULT_SUCCESS},
    {"half a reply",
     {.connection = Connection::BreaksHalfway},
     Kind::CommunicationError,
     POPUP_BUTTON_RETRY,
     ASYNC_RESULT_SUCCESS},
    {"no JSON", {200, "<html>"}, std::nullopt},
};

struct FaultsTest : NewPlayer {
    struct Request {
        const char* name;
        const char* path;
        std::function<void(const AsyncCallback&)> start;
        // How often the request is repeated after a broken connection before the player is asked.
        // It doesn't count for a bad status, which shows at the first answer.
        int silentRetries = 0;
        // Such a request reports a 401 to its callback as a failure, while one that stands alone
        // leads to the title without a callback.
        bool isInBatch = false;
    };

    void check(const Request& request, const Fault& fault) {
        SCOPED_TRACE(std::string(request.name) + ", " + fault.name);
        Answer answer = fault.answer;
        const bool isConnection = answer.connection != Connection::Whole;
        // With three silent retries the connection has to break 1 + 3 = 4 times. With fewer the
        // request would succeed before the popup, with more the player's retry would fail again.
        answer.times = 1 + (isConnection ? request.silentRetries : 0);
        server.answer(request.path, answer);

        // A list instead of a single value, so that a callback that comes twice fails the
        // comparison at the end.
        std::vector<int> ends;
        overlay.isAtTitle = false;
        agent.setCommunicationLayer(&overlay);
        request.start([&ends](RZHttpAgent&, ASYNC_RESULT result) { ends.push_back(result); });
        // Returns at whichever comes first: the end, a popup or the title. It is used a second
        // time after the button was pressed, to wait for the end.
        const auto wait = [&] {
            return phone.runUntil(
                [&] { return !ends.empty() || overlay.popup || overlay.isAtTitle; }, 20);
        };
        ASSERT_TRUE(wait());
        if (fault.answer.status == 401 && !request.isInBatch) {
            EXPECT_TRUE(overlay.isAtTitle);
            EXPECT_TRUE(ends.empty());
            return;
        }
        EXPECT_FALSE(overlay.isAtTitle);
        // This one has to stop the test, since the popup is dereferenced below.
        ASSERT_EQ(overlay.popup.has_value(), fault.popup.has_value());
        if (fault.popup) {
            EXPECT_EQ(overlay.popup->kind, *fault.popup);
            EXPECT_EQ(overlay.popup->buttons, fault.button);
            overlay.press(fault.button);
            ASSERT_TRUE(wait());
        }
        EXPECT_THAT(ends, testing::ElementsAre(fault.result));
        EXPECT_FALSE(overlay.popup);
        EXPECT_FALSE(overlay.isCommunicating);
    }
};

TEST_F(FaultsTest, endEveryRequestOnce) {
    const auto login = [this](const AsyncCallback& done) {
        Login::login(agent, withoutAnswer(done));
    };
    const auto synchronise = [this](const AsyncCallback& done) {
        StartSync::syncUserData(agent, done, false);
    };
    const Request requests[] = {
        {"registration", "/users/register", login, 3},
        {"login", "/users/sessions", login, 3},
        {"player's data", "/users/mydata.json", login},
        {"part of the start", "/adventurers.json", synchronise, 0, true},
        {"first page", "/user_errands", synchronise, 0, true},
    };
    for (const Request& request : requests) {
        for (const Fault& fault : kFaults) {
            // Registration takes place only while the device has no key, and a successful retry
            // stores one. So both databases are made anew for each fault, while the other requests
            // need some key to get past registration.
            if (request.path == std::string("/users/register")) {
                EXPECT_TRUE(LocalDatabases::reCreateDeviceDatabase());
                EXPECT_TRUE(LocalDatabases::reCreateDatabase());
            } else if (DeviceUniqueKey::get()->empty()) {
                EXPECT_TRUE(DeviceUniqueKey::store("key"));
            }
            check(request, fault);
        }
    }
}

}  // namespace
