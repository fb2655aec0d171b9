/*
 * Checks that the phone's push token still reaches the server when the first try to send it found
 * no server.
 */
#include "data/start/RZNotificationContext.h"

#include "framework/core/KorvelCommon.h"
#include "tests/kit/NewPlayer.h"

namespace {

class NotificationContextTest : public NewPlayer {};

TEST_F(NotificationContextTest, SendsThePhonesTokenAfterAFailureToo) {
    RZNotificationContext& context = RZNotificationContext::getInstance();
    // Port 1 of this machine, where normally nobody listens, so the first try fails.
    KorvelCommon::m_host_app = "http://127.0.0.1:1";
    context.startRegistNotification();
    phone.run(0.1);
    KorvelCommon::m_host_app = server.address();
    std::vector<GameServer::Request> requests;
    ASSERT_TRUE(phone.runUntil(
        [&] {
            // Asked again in each round until a request arrives, so the test doesn't depend on
            // when the failed try is over.
            context.startRegistNotification();
            requests = server.takeRequests();
            return !requests.empty();
        },
        10));
    EXPECT_EQ(requests[0].path, "/users/token");
    EXPECT_EQ(requests[0].body, R"({"push_notification_token":"sample-push-token"})");
    // The phone still answers the last question, which may lead to one more request.
    phone.run(0.5);
}

}  // namespace
