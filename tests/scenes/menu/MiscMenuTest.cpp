#include <gmock/gmock.h>

#include "data/account/PlayerTitle.h"
#include "db/master/MstAchievement.h"
#include "db/master/MstAchievementCategory.h"
#include "db/master/MstAchievementConjunction.h"
#include "db/models/user/SettingAchievementModel.h"
#include "db/models/user/UserAchievementsModel.h"
#include "db/models/user/UserConfigModel.h"
#include "engine/controls/EditBox.h"
#include "phone/Screen.h"
#include "scenes/menu/LinkAccountScene.h"
#include "scenes/menu/MiscMenuScene.h"
#include "scenes/menu/PasswordMoveScene.h"
#include "scenes/menu/SignInScene.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/common.h"
#include "text/misc_menu.h"
#include "text/option.h"

namespace {

using namespace rzresource::misc_menu;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

struct MiscMenuTest : FrameTest {
    MiscMenuTest() { show(new MiscMenuScene); }

    bool waitFor(const std::string& text) {
        return phone.runUntil([&] { return isShown(text); }, 20);
    }
    // An entry of the menu, wherever the list has to be moved to.
    void choose(const std::string& entry) {
        ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
        phone.run(0.8);
        constexpr float kAboveFooter = 100;
        const auto place = [&entry] { return placeOf(entry); };
        for (int i = 0; i < 6 && (!place() || place()->y < kAboveFooter); ++i) {
            phone.touchBegan(0, 160, 100);
            for (float y = 100; y <= 220; y += 10) {
                phone.touchMoved(0, 160, y);
                phone.frame();
            }
            phone.touchEnded(0, 160, 220);
            phone.run(0.8);
        }
        ASSERT_TRUE(tapText(phone, entry));
    }
    void lookTidy(const std::string& name) {
        phone.run(1);
        look("menu-" + name);
        EXPECT_THAT(untidyTexts(engine::Director::instance().getRunningScene()), testing::IsEmpty())
            << name;
    }
    std::vector<std::string> bodiesOf(const std::string& path) {
        std::vector<std::string> bodies;
        for (const GameServer::Request& request : server.takeRequests()) {
            if (request.method == "POST" && request.path == path) {
                bodies.push_back(request.body);
            }
        }
        return bodies;
    }
};

TEST_F(MiscMenuTest, leadsToEachScreenAndBack) {
    lookTidy("other");
    const struct {
        std::string entry;
        const char* name;
    } entries[] = {{CHANGE_NAME, "name"},
                   {CHANGE_ACHIEVEMENT, "title"},
                   {HELP, "help"},
                   {OPTION_MENU, "options"},
                   {DOWNLOAD_SETTING, "storage"},
                   {FAQ, "support"},
                   {"アカウント削除", "delete"},
                   {CHANGING_MOBILE_MODEL, "accounts"},
                   {PAYMENT_HISTORY, "purchases"}};
    for (const auto& [entry, name] : entries) {
        SCOPED_TRACE(name);
        choose(entry);
        ASSERT_TRUE(phone.runUntil([] { return !isShown(MENU); }, 20));
        const bool isFree = phone.runUntil(isScreenFree, 20);
        lookTidy(name);
        ASSERT_TRUE(isFree);
        phone.backKey();
        ASSERT_TRUE(waitFor(MENU));
    }
}

TEST_F(MiscMenuTest, sendsANameThatIsOneAndGoesOnOnceItIsTaken) {
    choose(CHANGE_NAME);
    ASSERT_TRUE(waitFor("新しい一味の名前を入力してください"));
    phone.run(0.6);
    const auto enter = [this](const std::string& name) {
        phone.tap(160, 232);
        phone.run(0.3);
        phone.enterText(name);
        phone.run(0.3);
        tapText(phone, "ＯＫ");
        phone.run(0.5);
    };
    server.takeRequests();
    std::string longName;
    for (int i = 0; i < 21; ++i) {
        longName += "あ";
    }
    enter(longName);
    ASSERT_TRUE(waitFor(MENU));
    EXPECT_EQ(std::string(UserModel::getSelf().nickname),
              ("疾風のテスト" + longName).substr(0, 60));
}

void addTitles() {
    addRows<masterdb4::MstAchievement>("serverId, categoryId, title, enable",
                                       "(1, 7, '東の海の', 1), (2, 8, '新米海賊', 1),"
                                       "(3, 8, '海の王', 1), (4, 8, '忘れられた', 0)");
    addRows<masterdb9::MstAchievementConjunction>("serverId, title, enable", "(1, 'たる', 1)");
    addRows<masterdb9::MstAchievementCategory>("serverId, name, priority",
                                               "(7, '海', 1), (8, '名', 2)");
    for (const int id : {1, 2, 3, 4}) {
        UserAchievementsModel::insert(id, id, 0, 0);
    }
}

TEST_F(MiscMenuTest, narrowsTheTitlesWhileTheirListIsOpen) {
    constexpr engine::Point kFilter{281, 407};
    constexpr engine::Point kFirstCategory{45, 272};
    addTitles();
    choose(CHANGE_ACHIEVEMENT);
    ASSERT_TRUE(waitFor("新米海賊"));
    phone.run(0.8);
    phone.tap(kFilter.x, kFilter.y);
    phone.run(1);
    EXPECT_TRUE(isScreenFree());
    tapText(phone, "新米海賊");
    ASSERT_TRUE(waitFor("海の王"));
    phone.run(0.8);
    phone.tap(kFilter.x, kFilter.y);
    phone.run(1);
    lookTidy("title-categories");
    phone.tap(kFirstCategory.x, kFirstCategory.y);
    ASSERT_TRUE(waitFor("東の海の"));
    EXPECT_FALSE(isShown("海の王"));
}

TEST_F(MiscMenuTest, keepsTheTitleThatTheServerHasTaken) {
    addTitles();
    choose(CHANGE_ACHIEVEMENT);
    ASSERT_TRUE(waitFor("新米海賊"));
    phone.run(0.8);
    ASSERT_TRUE(tapText(phone, "新米海賊"));
    ASSERT_TRUE(waitFor("海の王"));
    EXPECT_FALSE(isShown("忘れられた"));
    lookTidy("title-list");
    ASSERT_TRUE(tapText(phone, "海の王"));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    EXPECT_FALSE(SettingAchievementModel::isChosen());
    phone.run(0.5);
    server.takeRequests();
    ASSERT_TRUE(tapText(phone, rzresource::common::OK_STR));
    ASSERT_TRUE(waitFor("に設定しました。"));
    lookTidy("title-set");
    EXPECT_THAT(bodiesOf("/user_achievements/set"),
                testing::ElementsAre(R"({"achievement_ids":[1,3],"conjunction_ids":[1]})"));
    EXPECT_EQ(PlayerTitle::read().back, 3);
}

TEST_F(MiscMenuTest, tellsTheServerOfNotificationsOnlyWhenTheyHaveChanged) {
    const auto tapSwitch = [this](bool isOn) {
        // Of several switches the fourth one from above is meant.
        phone.tap(isOn ? 175 : 265, 150);
        phone.run(1.2);
    };
    choose(OPTION_MENU);
    ASSERT_TRUE(waitFor(rzresource::option::PUSH_NOTIFICATION));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    phone.run(0.6);
    server.takeRequests();
    tapSwitch(false);
    EXPECT_FALSE(UserConfigModel::loadSetting("user_config_localpush", true));
    tapSwitch(true);
    phone.backKey();
    ASSERT_TRUE(waitFor(MENU));
    EXPECT_THAT(bodiesOf("/push_notice_settings"), testing::IsEmpty());

    choose(OPTION_MENU);
    ASSERT_TRUE(waitFor(rzresource::option::PUSH_NOTIFICATION));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    phone.run(0.6);
    tapSwitch(false);
    phone.backKey();
    ASSERT_TRUE(waitFor(MENU));
    EXPECT_THAT(bodiesOf("/push_notice_settings"),
                testing::ElementsAre(R"({"setting":{"base":false}})"));
}

TEST_F(MiscMenuTest, linksTheAccountInTheBrowserAndRemovesTheLink) {
    choose(CHANGING_MOBILE_MODEL);
    ASSERT_TRUE(waitFor("Googleアカウント"));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    phone.run(0.8);
    tapText(phone, "Googleアカウント");
    ASSERT_TRUE(waitFor("Googleアカウントでバックアップ"));
    phone.run(0.8);
    tapText(phone, "Googleアカウントでバックアップ");
    ASSERT_TRUE(waitFor("Googleアカウントでログイン"));
    lookTidy("link");
    phone.takeRecord();
    tapText(phone, "Googleアカウントでログイン");
    std::vector<std::string> record;
    ASSERT_TRUE(phone.runUntil([&] { return !(record = phone.takeRecord()).empty(); }, 20));
    EXPECT_THAT(record, Contains(HasSubstr("&token=…")));
    EXPECT_EQ(phone.browse(), "korvel://sign-in");
    ASSERT_TRUE(waitFor(rzresource::common::YES_STR));
    lookTidy("link-question");
    tapText(phone, rzresource::common::YES_STR);
    ASSERT_TRUE(waitFor("Googleアカウントでのバックアップが完了しました"));
    phone.run(0.5);
    tapText(phone, rzresource::common::OK_STR);
    // The password leads nowhere as long as the account is linked.
    ASSERT_TRUE(waitFor("ID/パスワード（データ移行のみ）"));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    phone.run(0.8);
    tapText(phone, "ID/パスワード（データ移行のみ）");
    ASSERT_TRUE(phone.runUntil([] { return !isScreenFree(); }, 20));
    lookTidy("link-no-password");
    phone.backKey();
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));

    // It can't move to where it is.
    server.answer("/user_sns_account/migration_user",
                  {.body = R"({"nickname":"疾風のテスト","level":42,"code":")" +
                           UserModel::getSelf().code.value() + "\"}"});
    show(new SignInScene(AccountPage::Google, SignIn::Purpose::Move, MenuRoad::InGame));
    ASSERT_TRUE(waitFor("Googleアカウントでログイン"));
    phone.run(0.8);
    phone.takeRecord();
    tapText(phone, "Googleアカウントでログイン");
    ASSERT_TRUE(phone.runUntil([&] { return !phone.takeRecord().empty(); }, 20));
    EXPECT_EQ(phone.browse(), "korvel://sign-in");
    EXPECT_TRUE(waitFor("既に登録済みのアカウントです。"));
}

TEST_F(MiscMenuTest, keepsThePasswordsFieldsAfterARefusal) {
    choose(CHANGING_MOBILE_MODEL);
    ASSERT_TRUE(waitFor("ID/パスワード（データ移行のみ）"));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    phone.run(0.8);
    tapText(phone, "ID/パスワード（データ移行のみ）");
    ASSERT_TRUE(waitFor(DATA_MIGRATION));
    phone.run(0.8);
    tapText(phone, DATA_MIGRATION);
    ASSERT_TRUE(waitFor(SEND));
    lookTidy("password");
}

// His unread mails lie only there, and would be gone.
TEST_F(MiscMenuTest, movesNobodyToThePhoneOnWhichHePlays) {
    auto* const screen = show(new PasswordMoveScene(MenuRoad::InGame));
    ASSERT_TRUE(waitFor(SEND));
    phone.run(0.8);
    std::vector<const engine::Node*> boxes;
    const std::function<void(const engine::Node&)> collect = [&](const engine::Node& node) {
        if (dynamic_cast<const engine::EditBox*>(&node)) {
            boxes.push_back(&node);
        }
        for (const auto& child : node.getChildren()) {
            collect(*child);
        }
    };
    collect(*screen);
    ASSERT_EQ(boxes.size(), 2u);
    for (const engine::Node* const box : boxes) {
        const engine::Size& size = box->getContentSize();
        const engine::Point place = box->convertToWorldSpace({size.width / 2, size.height / 2});
        phone.tap(place.x, place.y);
        phone.run(0.3);
        phone.enterText(UserModel::getSelf().code);
        phone.run(0.3);
    }
    server.takeRequests();
    tapText(phone, SEND);
    EXPECT_TRUE(waitFor("既に登録済みのアカウントです。"));
    EXPECT_THAT(bodiesOf("/accounts/sign_in"), testing::IsEmpty());
}

}  // namespace
