#include <gmock/gmock.h>

#include "scenes/character/CollectionScene.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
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
    auto* const book = show(new CollectionScene);
    phone.run(2);
    // Pulled up for the other page.
    phone.touchBegan(0, 160, 120);
    for (int y = 120; y < 320; y += 10) {
        phone.touchMoved(0, 160, static_cast<float>(y));
        phone.frame();
    }
    phone.touchEnded(0, 160, 320);
    phone.run(2);
    look("collection");
    EXPECT_THAT(untidyTexts(book), testing::IsEmpty());
    EXPECT_THAT(server.takePaths(),
                testing::ElementsAre("GET /collections", "GET /collections?last_priority=180"));
    for (const float x : {55.F, 265.F}) {
        phone.tap(x, 300);
        phone.run(3);
        look(x < 100 ? "collection-whole" : "collection-part");
        phone.tap(160, 200);
        phone.run(3);
    }
    phone.tap(225, 412);
    phone.run(1);
    look("collection-help");
    phone.backKey();
    phone.run(1);

    phone.tap(282, 407);
    phone.run(2);
    look("collection-rewards");
    EXPECT_THAT(untidyTexts(book), testing::IsEmpty());
    phone.tap(258, 425);
    phone.run(1);
    look("collection-characters");
    phone.tap(258, 425);
    phone.run(1);
    EXPECT_TRUE(comesToShow("報酬のvazi5個を受け取れます！"));

    // The answer gets lost: the jewels are there all the same, and only once.
    server.answer("/user_collection_rewards/receive",
                  {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
    phone.tap(261, 371);
    phone.run(2);
    tapText(phone, "ＯＫ");
    EXPECT_TRUE(phone.runUntil([] { return isShown("5個の"); }, 20));
    phone.run(3);
    look("collection-taken");
    EXPECT_EQ(UserDataManager::getInstance().createUserData().getMagicStone(), 10);
    EXPECT_EQ(server.userValue("dpoint"), 10);
    tapText(phone, "ＯＫ");
    phone.run(1);
    EXPECT_FALSE(isShown("報酬のvazi5個を受け取れます！"));
    EXPECT_TRUE(comesToShow("あと1体所持でvazi5個獲得！"));
}

}  // namespace
