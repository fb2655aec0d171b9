#include <gmock/gmock.h>

#include "scenes/character/CollectionScene.h"
#include "tests/kit/TestPhone.h"
#include "tests/scenes/character/BoxTest.h"

namespace {

struct CollectionTest : BoxTest {
    CollectionTest() : BoxTest(Kinds::OfTheTryOut) {
        // The first picture is whole, and one of the special class is there.
        for (const int kind : {1, 2, 3, 42}) {
            addCharacter(kind);
        }
        synchronise();
    }
};

TEST_F(CollectionTest, ShowsPicturesAndGivesTheirRewardsOnce) {
    show(new CollectionScene);
    phone.run(2);
    // Pulled up for the other page.
    drag({160, 120}, {160, 320});
    phone.run(2);
    lookTidy("collection");
    EXPECT_THAT(server.takePaths(),
                testing::ElementsAre("GET /collections", "GET /collections?last_priority=180"));
    for (const float x : {55.F, 265.F}) {
        tap(x, 300, 3);
        look(x < 100 ? "collection-whole" : "collection-part");
        tap(160, 200, 3);
    }
    tap(225, 412);
    look("collection-help");
    goBack();

    tap(282, 407, 2);
    lookTidy("collection-rewards");
    tap(258, 425);
    look("collection-characters");
    tap(258, 425);
    EXPECT_TRUE(comesToShow("報酬のvazi5個を受け取れます！"));

    // The answer gets lost: the jewels are there all the same, and only once.
    server.answer("/user_collection_rewards/receive",
                  {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
    tap(261, 371, 2);
    tapText(phone, "ＯＫ");
    EXPECT_TRUE(comesToShow("5個の", 3));
    look("collection-taken");
    EXPECT_EQ(UserDataManager::getInstance().createUserData().getMagicStone(), 10);
    EXPECT_EQ(server.userValue("dpoint"), 10);
    tap("ＯＫ");
    EXPECT_FALSE(isShown("報酬のvazi5個を受け取れます！"));
    EXPECT_TRUE(comesToShow("あと1体所持でvazi5個獲得！"));
}

}  // namespace
