/*
 * Goes through the friend list and the search for a player by his code, including answers the
 * phone does not expect. The fixture gives the phone its sample rows and room for 30 friends.
 * Tests prepare the other players directly in the server's world before a screen opens, then check
 * the screen, the phone's FriendModel table or the other player's mails.
 */
#include <gmock/gmock.h>

#include "db/models/user/FriendModel.h"
#include "phone/Screen.h"
#include "sample/server/World.h"
#include "sample/server/features/People.h"
#include "scenes/social/FriendListScene.h"
#include "scenes/social/FriendSearchScene.h"
#include "tests/kit/Numbers.h"
#include "tests/kit/TestPhone.h"
#include "tests/ui/frame/FrameTest.h"

using testing::IsEmpty;

namespace {

struct FriendScenesTest : FrameTest {
    FriendScenesTest() {
        addSampleRows();
        saveUser({{"max_fellow", 30}});
    }
};

TEST_F(FriendScenesTest, endsAFriendship) {
    sample::Player& me = *server.player();
    open(new FriendListScene);
    lookTidy("friends");
    tap("シオン");
    look("friends-menu");
    tap("削除");
    look("friends-end");
    // Somebody else was faster.
    me.world.answer(me.world.player(101),
                    {"DELETE", "/fellows/" + std::to_string(me.id()), "", {}, "", {}});
    // The phone still lists a friendship that the server has just ended at the other's wish. The
    // refusal must therefore also remove friend 101 from the phone's table, or he would stay in
    // the list.
    tap("はい");
    look("friends-refused");
    EXPECT_TRUE(phone.runUntil([] { return !FriendModel::isExist(101); }, 20));
    phone.run(1);
    EXPECT_FALSE(isShown("シオン"));
}

TEST_F(FriendScenesTest, canBeAskedForOnceMoreAfterAnError) {
    // Only the first request fails; the one that the retry button sends gets the server's usual
    // answer.
    server.answer("/fellows.json", {.status = 500, .body = "{}", .times = 1});
    show(new FriendListScene);
    ASSERT_TRUE(press("リトライ"));
    EXPECT_TRUE(comesToShow("シオン"));
}

// He would take a friend's place for ever.
TEST_F(FriendScenesTest, removesWhoHasGivenUpHisAccount) {
    server.player()->world.player(101).notes["user_type"] = FriendModel::FRIEND_USER_TYPE_DELETE;
    open(new FriendListScene);
    tap("シオン");
    tap("削除");
    tapText(phone, "はい");
    EXPECT_TRUE(phone.runUntil([] { return !FriendModel::isExist(101); }, 20));
}

// The event for two counts what friends bring.
TEST_F(FriendScenesTest, showsTheStonesThatFriendsAreSortedBy) {
    server.player()->world.player(101).notes["great_feast_stone_quantity"] = 321;
    // The list for the event is the one opened with a function for the way back; this test never
    // goes back, so the function may return null.
    FriendListScene* list = open(new FriendListScene([] { return nullptr; }));
    lookTidy("friends-stones");
    EXPECT_TRUE(findNumber(*list, "321"));
}

TEST_F(FriendScenesTest, findsSomebodyByHisCode) {
    sample::Player& me = *server.player();
    open(new FriendSearchScene);
    lookTidy("search");
    const auto enter = [this](const std::string& code) {
        tap(160, 208, 0.5);
        phone.enterText(code);
        phone.run(0.5);
        tap("検索", 1.5);
    };
    // The code is typed in two parts. If it were 123456789, the search for 123 would find nobody,
    // and adding 456789 to what is still in the field would complete it.
    const std::string code = me.world.player(201).code();
    enter(code.substr(0, 3));
    look("search-nobody");
    EXPECT_TRUE(comesToShow("プレイヤーが見つかりません"));
    goBack();
    // What he has typed stays, so that he can mend it.
    enter(code.substr(3));
    look("search-found");
    EXPECT_TRUE(comesToShow("みなと"));
    tap("はい", 2);
    look("search-sent");
    // The request reaches the other player as a mail.
    EXPECT_EQ(me.world.player(201).notes.at("mails").size(), 1u);
}

}  // namespace
