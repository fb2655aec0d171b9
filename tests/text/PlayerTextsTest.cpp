/*
 * Checks the words for a message's age and for a sign-in service's number, with the clock held so
 * that the ages come out exact.
 */
#include "text/PlayerTexts.h"

#include <gtest/gtest.h>

#include "db/models/user/MessageModel.h"
#include "framework/core/Clock.h"

TEST(PlayerTextsTest, nameTheAgeAndTheSignIn) {
    const int64_t now = Clock::wallSeconds();
    MessageModel message;
    const std::pair<int, const char*> cases[] = {
        {300, "5分前"}, {2 * 3600, "2時間前"}, {3 * 86400, "3日前"}};
    // Held in microseconds, while the message's stamp counts seconds.
    Clock::hold(now * 1'000'000);
    for (const auto& [seconds, text] : cases) {
        message.insertTimestamp = now - seconds;
        EXPECT_EQ(receiveTimeText(message), text);
    }
    Clock::release();
    EXPECT_EQ(signInServiceName(2), "SNS");
    EXPECT_EQ(signInServiceName(3), "Apple");
    EXPECT_EQ(signInServiceName(0), "");
}
