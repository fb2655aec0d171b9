#include <gmock/gmock.h>

#include "app/Screens.h"
#include "db/models/user/FriendModel.h"
#include "phone/Screen.h"
#include "sample/server/World.h"
#include "sample/server/features/People.h"
#include "scenes/social/FriendListScene.h"
#include "scenes/social/FriendSearchScene.h"
#include "tests/kit/Numbers.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"

using testing::IsEmpty;

namespace {

struct FriendScenesTest : FrameTest {
    FriendScenesTest() {
        registerScreens();
        addSampleRows();
        saveUser({{"max_fellow", 30}});
    }
    template <class Scene>
    Scene* open() {
        Scene* scene = show(new Scene);
        EXPECT_TRUE(phone.runUntil([scene] { return !scene->isBusy(); }, 20));
        phone.run(1);
        return scene;
    }
};

TEST_F(FriendScenesTest, endsAFriendship) {
    sample::Player& me = *server.player();
    auto* list = open<FriendListScene>();
    look("friends");
    EXPECT_THAT(untidyTexts(list), IsEmpty());
    tapText(phone, "シオン");
    phone.run(1);
    look("friends-menu");
    tapText(phone, "削除");
    phone.run(1);
    look("friends-end");
    // Somebody else was faster.
    me.world.answer(me.world.player(101),
                    {"DELETE", "/fellows/" + std::to_string(me.id()), "", {}, "", {}});
    tapText(phone, "はい");
    phone.run(1);
    look("friends-refused");
    EXPECT_TRUE(phone.runUntil([] { return !FriendModel::isExist(101); }, 20));
    phone.run(1);
    EXPECT_FALSE(isShown("シオン"));
}

TEST_F(FriendScenesTest, canBeAskedForOnceMoreAfterAnError) {
    server.answer("/fellows.json", {.status = 500, .body = "{}", .times = 1});
    show(new FriendListScene);
    ASSERT_TRUE(phone.runUntil([] { return isShown("リトライ"); }, 20));
    phone.run(1);
    ASSERT_TRUE(tapText(phone, "リトライ"));
    EXPECT_TRUE(phone.runUntil([] { return isShown("シオン"); }, 20));
}

// He would take a friend's place for ever.
TEST_F(FriendScenesTest, removesWhoHasGivenUpHisAccount) {
    server.player()->world.player(101).notes["user_type"] = FriendModel::FRIEND_USER_TYPE_DELETE;
    open<FriendListScene>();
    ASSERT_TRUE(tapText(phone, "シオン"));
    phone.run(1);
    ASSERT_TRUE(tapText(phone, "削除"));
    phone.run(1);
    tapText(phone, "はい");
    EXPECT_TRUE(phone.runUntil([] { return !FriendModel::isExist(101); }, 20));
}

// The event for two counts what friends bring.
TEST_F(FriendScenesTest, showsTheStonesThatFriendsAreSortedBy) {
    server.player()->world.player(101).notes["great_feast_stone_quantity"] = 321;
    FriendListScene* list = show(new FriendListScene([] { return nullptr; }));
    ASSERT_TRUE(phone.runUntil([list] { return !list->isBusy(); }, 20));
    phone.run(1);
    look("friends-stones");
    EXPECT_TRUE(findNumber(*list, "321"));
    EXPECT_THAT(untidyTexts(list), IsEmpty());
}

TEST_F(FriendScenesTest, findsSomebodyByHisCode) {
    sample::Player& me = *server.player();
    auto* search = open<FriendSearchScene>();
    look("search");
    EXPECT_THAT(untidyTexts(search), IsEmpty());
    const auto enter = [this](const std::string& code) {
        phone.tap(160, 208);
        phone.run(0.5);
        phone.enterText(code);
        phone.run(0.5);
        tapText(phone, "検索");
        phone.run(1.5);
    };
    const std::string code = me.world.player(201).code();
    enter(code.substr(0, 3));
    look("search-nobody");
    EXPECT_TRUE(comesToShow("プレイヤーが見つかりません"));
    phone.backKey();
    phone.run(1);
    // What he has typed stays, so that he can mend it.
    enter(code.substr(3));
    look("search-found");
    EXPECT_TRUE(comesToShow("みなと"));
    tapText(phone, "はい");
    phone.run(2);
    look("search-sent");
    EXPECT_EQ(me.world.player(201).notes.at("mails").size(), 1u);
}

}  // namespace
