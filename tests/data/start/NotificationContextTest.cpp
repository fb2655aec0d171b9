#include "data/start/RZNotificationContext.h"

#include "framework/core/KorvelCommon.h"
#include "tests/kit/NewPlayer.h"

namespace {

class NotificationContextTest : public NewPlayer {};

TEST_F(NotificationContextTest, SendsThePhonesTokenAfterAFailureToo) {
    RZNotificationContext& context = RZNotificationContext::getInstance();
    KorvelCommon::m_host_app = "http://127.0.0.1:1";
    context.startRegistNotification();
    phone.run(0.1);
    KorvelCommon::m_host_app = server.address();
    std::vector<GameServer::Request> requests;
    ASSERT_TRUE(phone.runUntil(
        [&] {
            context.startRegistNotification();
            requests = server.takeRequests();
            return !requests.empty();
        },
        10));
    phone.run(0.1);  // the phone still answers the last question
    EXPECT_EQ(requests[0].path, "/users/token");
    EXPECT_EQ(requests[0].body, R"({"push_notification_token":"sample-push-token"})");
    // The phone's other answers belong to this test too.
    phone.runUntil([] { return false; }, 0.1);
}

}  // namespace
