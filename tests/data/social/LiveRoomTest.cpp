#include "data/social/LiveRoom.h"

#include "framework/platform/RealtimeDatabase.h"
#include "tests/kit/NewPlayer.h"

namespace {

TEST_F(NewPlayer, waitsNotForEverToBeSignedIntoTheRealtimeDatabase) {
    RealtimeDatabase::signOut();
    for (const auto& [mood, isSignedIn] : {std::pair("silent", false), {"well", true}}) {
        SCOPED_TRACE(mood);
        phone.set("realtime", mood);
        std::optional<bool> answer;
        LiveRoom::getInstance().signIn([&answer](bool isIn) { answer = isIn; });
        ASSERT_TRUE(phone.runUntil([&answer] { return answer.has_value(); }, 30));
        EXPECT_EQ(answer, isSignedIn);
    }
    RealtimeDatabase::signOut();
}

}  // namespace
