/*
 * Plays purchases through on a simulated phone against a sample server in the same process, and
 * compares what the screen shows with the jewels the player then has. A test starts from a plain
 * home screen and reaches the shop through the age question, or straight away if the server
 * already knows his birthday. The phone's "store" setting decides how the store behaves, so it is
 * set before the tap that buys.
 */
#include <gmock/gmock.h>

#include "phone/Screen.h"
#include "sample/server/Player.h"
#include "scenes/greetings/Greetings.h"
#include "scenes/greetings/ShopGreetings.h"
#include "scenes/shop/ConfirmAgeScene.h"
#include "scenes/shop/ShopScene.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

struct ShopSceneTest : FrameTest {
    ShopSceneTest() {
        addSampleRows();
        // The phone's user data starts from the figures of the server's player; jewels() reads
        // this copy on the phone, not the server's.
        UserDataManager::getInstance().saveUserJSON(JsonTree(server.player()->figures.dump()));
        home = show(new Screen);
    }
    // Tests switch the store to "silent", "defer" or "vanish"; this puts it back for whichever
    // test comes next.
    ~ShopSceneTest() override { phone.set("store", "sell"); }

    void enter(const std::string& birthdate) {
        tap(160, 266, 0.5);
        phone.enterText(birthdate);
        phone.run(0.5);
    }
    void open() { home->pushScene(new ConfirmAgeScene(FastDelegate0())); }
    void openAsAdult() {
        // Has to be set before open(), as the age scene then passes on to the shop without asking.
        server.player()->figures["has_birthday"] = true;
        open();
        ASSERT_TRUE(comesToShow("出港パック", 1));
    }
    int jewels() {
        return static_cast<int>(UserDataManager::getInstance().createUserData().getMagicStone());
    }

    Screen* home;
};

TEST_F(ShopSceneTest, asksForTheBirthDateAndHoldsTheLimitOfTheYoung) {
    open();
    ASSERT_TRUE(comesToShow("18歳以上：", 1));
    lookTidy("shop-age");
    // The 30th of February does not exist, so OK must leave him at the question, while 20070801 is
    // read as 1 August 2007.
    enter("20230230");
    tap("ＯＫ", 0.5);
    EXPECT_TRUE(comesToShow("18歳以上："));
    enter("20070801");
    ASSERT_TRUE(tapText(phone, "ＯＫ"));
    look("shop-age-entered");
    ASSERT_TRUE(comesToShow("2007年8月1日", 1));
    lookTidy("shop-age-confirm");
    ASSERT_TRUE(tapText(phone, "はい"));
    ASSERT_TRUE(comesToShow("同意を得て購入", 1));
    lookTidy("shop-age-consent");
    ASSERT_TRUE(tapText(phone, "同意を得て購入"));
    ASSERT_TRUE(comesToShow("出港パック", 1));

    // With 19,900 already spent, even the small bag goes over the limit. The server refuses it,
    // and the jewels stay at 5.
    server.player()->notes["shop"]["spent"] = 19'900;
    goBack();
    open();
    ASSERT_TRUE(press("同意を得て購入"));
    ASSERT_TRUE(press("小さなvazi袋"));
    ASSERT_TRUE(tapText(phone, "購入する"));
    ASSERT_TRUE(comesToShow("エラー", 1));
    lookTidy("shop-limit");
    EXPECT_EQ(jewels(), 5);
}

TEST_F(ShopSceneTest, sellsAPackOnce) {
    openAsAdult();
    lookTidy("shop");
    tap("出港パック");
    lookTidy("shop-pack");
    ASSERT_TRUE(tapText(phone, "購入する"));
    ASSERT_TRUE(comesToShow("注意", 1));
    lookTidy("shop-caution");
    ASSERT_TRUE(tapText(phone, "購入する"));
    ASSERT_TRUE(comesToShow("購入完了", 1));
    lookTidy("shop-bought");
    // He had 5 jewels, and the pack brings 300.
    EXPECT_EQ(jewels(), 305);
    // The phone hears of no character that a purchase brings: he comes by a letter.
    EXPECT_EQ(server.player()->notes["mails"].back().at("gives").size(), 2);
    ASSERT_TRUE(tapText(phone, "ＯＫ"));
    ASSERT_TRUE(comesToShow("1回", 1));
}

TEST_F(ShopSceneTest, canBeLeftWhileTheStoreIsSilent) {
    phone.set("store", "silent");
    server.player()->figures["has_birthday"] = true;
    open();
    // Waits for the scene itself and not for a text, since a silent store may leave no goods to
    // look for.
    ASSERT_TRUE(phone.runUntil(
        [] { return dynamic_cast<ShopScene*>(RZScene<RZNormalScene>::current()) != nullptr; }, 20));
    phone.run(2);
    look("shop-silent");
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([&] { return RZScene<RZNormalScene>::current() == home; }, 20));
}

TEST_F(ShopSceneTest, tellsWhatParentsStillHaveToAllow) {
    openAsAdult();
    phone.set("store", "defer");
    tap("小さなvazi袋");
    ASSERT_TRUE(tapText(phone, "購入する"));
    ASSERT_TRUE(comesToShow("購入手続き中", 1));
    // A purchase that waits for permission is announced but must not be credited yet.
    EXPECT_EQ(jewels(), 5);
}

// As when the phone has closed the store's window while he looked at something else.
TEST_F(ShopSceneTest, goesOnAfterAPurchaseThatTheStoreHasForgotten) {
    openAsAdult();
    phone.set("store", "vanish");
    tap("小さなvazi袋");
    tap("購入する", 3);
    // The vanished purchase gives no answer by itself; the notice is expected once the phone has
    // been left and entered again.
    phone.pause();
    phone.resume();
    ASSERT_TRUE(comesToShow("購入手続き中", 1));
    tap("ＯＫ", 3);
    ASSERT_TRUE(comesToShow("小さなvazi袋", 1));

    // Buying the same bag again shows that the forgotten purchase does not block the next one.
    phone.set("store", "sell");
    tap("小さなvazi袋");
    ASSERT_TRUE(tapText(phone, "購入する"));
    EXPECT_TRUE(comesToShow("購入完了", 1));
}

TEST_F(ShopSceneTest, recommendsGoodsOnceAfterTheLogin) {
    server.player()->notes["shop"] = {
        {"spent", 0}, {"bought", sample::Json::object()}, {"recommends", true}};
    server.player()->figures["has_birthday"] = true;
    // The order matters: the first pass finds recommendations after a login, and the second, an
    // ordinary sync, must leave none behind.
    for (const bool isAfterLogin : {true, false}) {
        EXPECT_EQ(syncUserData(isAfterLogin), ASYNC_RESULT_SUCCESS);
        ASSERT_EQ(hasRecommendedGoods(), isAfterLogin);
        if (isAfterLogin) {
            Greetings::start(*home, GREET_HOME, [] {});
            ASSERT_TRUE(comesToShow("ショップへ", 1));
            lookTidy("shop-recommended");
            ASSERT_TRUE(tapText(phone, "ショップへ"));
            // The shop opens at them.
            ASSERT_TRUE(comesToShow("購入する", 1));
            look("shop-recommended-goods");
        }
    }
}

}  // namespace
