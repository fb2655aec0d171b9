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
        UserDataManager::getInstance().saveUserJSON(JsonTree(server.player()->figures.dump()));
        home = show(new Screen);
    }
    ~ShopSceneTest() override { phone.set("store", "sell"); }

    bool waitFor(const std::string& text) {
        const bool isThere = phone.runUntil([&] { return isShown(text); }, 20);
        phone.run(0.8);
        return isThere;
    }
    void lookTidy(const std::string& name) {
        look(name);
        EXPECT_THAT(untidyTexts(RZScene<RZNormalScene>::current()), testing::IsEmpty()) << name;
    }
    void enter(const std::string& birthdate) {
        phone.tap(160, 266);
        phone.run(0.5);
        phone.enterText(birthdate);
        phone.run(0.5);
    }
    void open() { home->pushScene(new ConfirmAgeScene(FastDelegate0())); }
    void openAsAdult() {
        server.player()->figures["has_birthday"] = true;
        open();
        ASSERT_TRUE(waitFor("出港パック"));
    }
    int jewels() {
        return static_cast<int>(UserDataManager::getInstance().createUserData().getMagicStone());
    }

    Screen* home;
};

TEST_F(ShopSceneTest, asksForTheBirthDateAndHoldsTheLimitOfTheYoung) {
    open();
    ASSERT_TRUE(waitFor("18歳以上："));
    lookTidy("shop-age");
    enter("20230230");
    ASSERT_TRUE(tapText(phone, "ＯＫ"));
    phone.run(0.5);
    EXPECT_TRUE(comesToShow("18歳以上："));
    enter("20070801");
    ASSERT_TRUE(tapText(phone, "ＯＫ"));
    look("shop-age-entered");
    ASSERT_TRUE(waitFor("2007年8月1日"));
    lookTidy("shop-age-confirm");
    ASSERT_TRUE(tapText(phone, "はい"));
    ASSERT_TRUE(waitFor("同意を得て購入"));
    lookTidy("shop-age-consent");
    ASSERT_TRUE(tapText(phone, "同意を得て購入"));
    ASSERT_TRUE(waitFor("出港パック"));

    server.player()->notes["shop"]["spent"] = 19'900;
    phone.backKey();
    phone.run(1);
    open();
    ASSERT_TRUE(waitFor("同意を得て購入"));
    tapText(phone, "同意を得て購入");
    ASSERT_TRUE(waitFor("小さなvazi袋"));
    ASSERT_TRUE(tapText(phone, "小さなvazi袋"));
    phone.run(1);
    ASSERT_TRUE(tapText(phone, "購入する"));
    ASSERT_TRUE(waitFor("エラー"));
    lookTidy("shop-limit");
    EXPECT_EQ(jewels(), 5);
}

TEST_F(ShopSceneTest, sellsAPackOnce) {
    openAsAdult();
    lookTidy("shop");
    ASSERT_TRUE(tapText(phone, "出港パック"));
    phone.run(1);
    lookTidy("shop-pack");
    ASSERT_TRUE(tapText(phone, "購入する"));
    ASSERT_TRUE(waitFor("注意"));
    lookTidy("shop-caution");
    ASSERT_TRUE(tapText(phone, "購入する"));
    ASSERT_TRUE(waitFor("購入完了"));
    lookTidy("shop-bought");
    EXPECT_EQ(jewels(), 305);
    // The phone hears of no character that a purchase brings: he comes by a letter.
    EXPECT_EQ(server.player()->notes["mails"].back().at("gives").size(), 2);
    ASSERT_TRUE(tapText(phone, "ＯＫ"));
    ASSERT_TRUE(waitFor("1回"));
}

TEST_F(ShopSceneTest, canBeLeftWhileTheStoreIsSilent) {
    phone.set("store", "silent");
    server.player()->figures["has_birthday"] = true;
    open();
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
    ASSERT_TRUE(tapText(phone, "小さなvazi袋"));
    phone.run(1);
    ASSERT_TRUE(tapText(phone, "購入する"));
    ASSERT_TRUE(waitFor("購入手続き中"));
    EXPECT_EQ(jewels(), 5);
}

// As when the phone has closed the store's window while he looked at something else.
TEST_F(ShopSceneTest, goesOnAfterAPurchaseThatTheStoreHasForgotten) {
    openAsAdult();
    phone.set("store", "vanish");
    ASSERT_TRUE(tapText(phone, "小さなvazi袋"));
    phone.run(1);
    ASSERT_TRUE(tapText(phone, "購入する"));
    phone.run(3);
    phone.pause();
    phone.resume();
    ASSERT_TRUE(waitFor("購入手続き中"));
    ASSERT_TRUE(tapText(phone, "ＯＫ"));
    phone.run(3);
    ASSERT_TRUE(waitFor("小さなvazi袋"));

    phone.set("store", "sell");
    ASSERT_TRUE(tapText(phone, "小さなvazi袋"));
    phone.run(1);
    ASSERT_TRUE(tapText(phone, "購入する"));
    EXPECT_TRUE(waitFor("購入完了"));
}

TEST_F(ShopSceneTest, recommendsGoodsOnceAfterTheLogin) {
    server.player()->notes["shop"] = {
        {"spent", 0}, {"bought", sample::Json::object()}, {"recommends", true}};
    server.player()->figures["has_birthday"] = true;
    for (const bool isAfterLogin : {true, false}) {
        EXPECT_EQ(runToEnd([&](const AsyncCallback& done) {
                      UserDataManager::getInstance().syncUserData(
                          agent,
                          [done](RZHttpAgent& same, ASYNC_RESULT result, const UserDataObject*) {
                              done(same, result);
                          },
                          isAfterLogin);
                  }),
                  ASYNC_RESULT_SUCCESS);
        ASSERT_EQ(hasRecommendedGoods(), isAfterLogin);
        if (isAfterLogin) {
            Greetings::start(*home, GREET_HOME, [] {});
            ASSERT_TRUE(waitFor("ショップへ"));
            lookTidy("shop-recommended");
            ASSERT_TRUE(tapText(phone, "ショップへ"));
            // The shop opens at them.
            ASSERT_TRUE(waitFor("購入する"));
            look("shop-recommended-goods");
        }
    }
}

}  // namespace
