/*
 * Checks that a live room gives its callers an answer even when the realtime database doesn't. The
 * phone's "realtime" setting decides whether the database answers, and the tests run the phone
 * until a callback is heard or the time is up. The sign-in is shared by all rooms, so the tests
 * sign out when they are done.
 */
#include "data/social/LiveRoom.h"

#include "framework/platform/RealtimeDatabase.h"
#include "tests/kit/NewPlayer.h"

namespace {

TEST_F(NewPlayer, waitsNotForEverToBeSignedIntoTheRealtimeDatabase) {
    RealtimeDatabase::signOut();
    // The order matters: the good sign-in follows one that failed, and mustn't be held up by it.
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
    // Nobody enters the room or signs in again here; it has to open by itself once the database
    // answers.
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
    std::optional<bool> answer;
    const auto hear = [&answer](bool isPosted) { answer = isPosted; };
    // Returns at once if an answer is already there, so the old one has to be cleared before the
    // next post.
    const auto wait = [&] { return phone.runUntil([&] { return answer.has_value(); }, 30); };
    phone.set("realtime", "silent");
    room.post(RoomKind::Battle, {}, hear);
    ASSERT_TRUE(wait());
    EXPECT_FALSE(*answer);

    // The first line gets there now, but a second one can't without a room.
    answer.reset();
    RealtimeDatabase::removeObserver();
    phone.set("realtime", "well");
    RealtimeDatabase::post("{}", hear);
    ASSERT_TRUE(wait());
    EXPECT_FALSE(*answer);
    room.leave();
    RealtimeDatabase::signOut();
}

}  // namespace
