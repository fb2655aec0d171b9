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

// A slow line is enough for that.
TEST_F(NewPlayer, getsIntoARoomAlsoWhenTheSignInIsAnsweredLate) {
    RealtimeDatabase::signOut();
    phone.set("realtime", "silent");
    LiveRoom& room = LiveRoom::getInstance();
    room.enter(RoomKind::Battle, "", "7");
    bool isAnswered = false;
    room.signIn([&isAnswered](bool) { isAnswered = true; });
    ASSERT_TRUE(phone.runUntil([&isAnswered] { return isAnswered; }, 30));
    EXPECT_FALSE(room.isOpen());
    phone.set("realtime", "well");
    EXPECT_TRUE(phone.runUntil([&room] { return room.isOpen(); }, 10));
    room.leave();
    RealtimeDatabase::signOut();
}

TEST_F(NewPlayer, hearsThatALineIsNotPostedWhenNobodyAnswers) {
    LiveRoom& room = LiveRoom::getInstance();
    room.enter(RoomKind::Battle, server.address() + "/realtime", "7");
    room.signIn({});
    ASSERT_TRUE(phone.runUntil([&room] { return room.isOpen(); }, 10));
    for (const auto& [mood, isPosted] : {std::pair("silent", false), {"well", true}}) {
        SCOPED_TRACE(mood);
        phone.set("realtime", mood);
        std::optional<bool> answer;
        room.post(RoomKind::Battle, {}, [&answer](bool isThere) { answer = isThere; });
        ASSERT_TRUE(phone.runUntil([&answer] { return answer.has_value(); }, 30));
        EXPECT_EQ(answer, isPosted);
    }
    room.leave();
    RealtimeDatabase::signOut();
}

}  // namespace
