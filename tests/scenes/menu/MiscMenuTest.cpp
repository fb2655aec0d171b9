/*
 * Walks through the menu of other things: its entries, the purchases, the player's name and title,
 * notifications, and the linking and moving of accounts. The fixture opens the menu; choose()
 * brings an entry into reach and taps it, and the text MENU tells that the player is back. Where a
 * request matters, the server's record is read after the step that should send it or must not.
 * Many taps wait for isScreenFree first, so that they don't fall on a screen which is still busy.
 */
#include <gmock/gmock.h>

#include "data/account/PlayerTitle.h"
#include "db/master/MstAchievement.h"
#include "db/master/MstAchievementCategory.h"
#include "db/master/MstAchievementConjunction.h"
#include "db/models/user/SettingAchievementModel.h"
#include "db/models/user/UserAchievementsModel.h"
#include "db/models/user/UserConfigModel.h"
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
    MiscMenuTest() { open(new MiscMenuScene); }

    // An entry of the menu, wherever the list has to be moved to.
    void choose(const std::string& entry) {
        ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
        phone.run(0.8);
        constexpr float kAboveFooter = 100;
        const auto place = [&entry] { return placeOf(entry); };
        // y grows upwards: an entry below 100 lies under the footer, where a tap would miss it.
        // Each drag pulls the list up by some 120, and after six of them the ASSERT below reports
        // an entry that never came.
        for (int i = 0; i < 6 && (!place() || place()->y < kAboveFooter); ++i) {
            drag({160, 100}, {160, 220});
            phone.run(0.8);
        }
        ASSERT_TRUE(tapText(phone, entry));
    }
    // Into the fields of the account that is to move here.
    void enterAccount(const std::string& code, const std::string& password) {
        // The code goes into the upper field at 217, the password into the lower one at 165. The
        // pauses give each field time to open and to take its text before the next tap.
        for (const auto& [y, text] : {std::pair(217.F, code), std::pair(165.F, password)}) {
            tap(160, y, 0.3);
            phone.enterText(text);
            phone.run(0.3);
        }
    }
};

TEST_F(MiscMenuTest, leadsToEachScreenAndBack) {
    lookTidy("menu-other");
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
        // MENU has to vanish first, or the wait for a free screen could be met by the menu itself.
        ASSERT_TRUE(phone.runUntil([] { return !isShown(MENU); }, 20));
        // Judged only after the look, so that a screen which hangs still leaves its picture.
        const bool isFree = phone.runUntil(isScreenFree, 20);
        phone.run(1);
        lookTidy(std::string("menu-") + name);
        ASSERT_TRUE(isFree);
        phone.backKey();
        ASSERT_TRUE(comesToShow(MENU));
    }
}

TEST_F(MiscMenuTest, fitsLongNamesOfProductsBesideTheirPrices) {
    // Besides a long name there are two purchases of one day and one without a name, which must
    // fit in as well.
    server.answer("/dpoint/user_currencies/monthly.json", {.body = R"({"user_currencies":[
        {"created_date":"12-30","name":"新米船長の航海応援特別パック","initial":60,"price":1220},
        {"created_date":"12-31","name":"航海パック","initial":60,"price":1220},
        {"created_date":"12-31","initial":60,"price":1220}]})"});
    choose(PAYMENT_HISTORY);
    ASSERT_TRUE(comesToShow("12-30", 1));
    lookTidy("menu-purchases-made");
}

TEST_F(MiscMenuTest, sendsANameThatIsOneAndGoesOnOnceItIsTaken) {
    choose(CHANGE_NAME);
    ASSERT_TRUE(comesToShow("新しい一味の名前を入力してください", 0.6));
    const auto enter = [this](const std::string& name) {
        tap(160, 232, 0.3);
        phone.enterText(name);
        phone.run(0.3);
        tap("ＯＫ", 0.5);
    };
    server.takeRequests();
    std::string longName;
    // 21 characters of 3 bytes follow the 6 of the old name, 81 bytes in all; 60 bytes, or 20
    // characters, are kept. The cut falls between two characters, so the expected text stays valid
    // UTF-8.
    for (int i = 0; i < 21; ++i) {
        longName += "あ";
    }
    enter(longName);
    ASSERT_TRUE(comesToShow(MENU));
    EXPECT_EQ(std::string(UserModel::getSelf().nickname),
              ("疾風のテスト" + longName).substr(0, 60));
}

// The player owns all four titles, but the fourth is not enabled, so the list must leave it out.
// Title 1 is alone in category 7, which lets a choice of category be seen by what vanishes.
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
    ASSERT_TRUE(comesToShow("新米海賊", 0.8));
    // With no list open the filter has nothing to narrow, so this tap must bring up no dialog.
    tap(kFilter);
    EXPECT_TRUE(isScreenFree());
    tapText(phone, "新米海賊");
    ASSERT_TRUE(comesToShow("海の王", 0.8));
    tap(kFilter);
    lookTidy("menu-title-categories");
    // The first category is 海, with priority 1, and holds title 1 alone; 海の王 belongs to the other
    // and goes.
    phone.tap(kFirstCategory.x, kFirstCategory.y);
    ASSERT_TRUE(comesToShow("東の海の"));
    EXPECT_FALSE(isShown("海の王"));
}

TEST_F(MiscMenuTest, keepsTheTitleThatTheServerHasTaken) {
    addTitles();
    choose(CHANGE_ACHIEVEMENT);
    ASSERT_TRUE(press("新米海賊"));
    ASSERT_TRUE(comesToShow("海の王", 1));
    EXPECT_FALSE(isShown("忘れられた"));
    lookTidy("menu-title-list");
    ASSERT_TRUE(tapText(phone, "海の王"));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    // Picking from the list doesn't count as a choice yet; OK is still to come.
    EXPECT_FALSE(SettingAchievementModel::isChosen());
    phone.run(0.5);
    server.takeRequests();
    ASSERT_TRUE(tapText(phone, rzresource::common::OK_STR));
    ASSERT_TRUE(comesToShow("に設定しました。", 1));
    lookTidy("menu-title-set");
    // Only the back title changes, from 2 to 3; the front one and the conjunction go along
    // unchanged, as the request holds the whole set.
    EXPECT_THAT(server.takeBodies("/user_achievements/set"),
                testing::ElementsAre(R"({"achievement_ids":[1,3],"conjunction_ids":[1]})"));
    EXPECT_EQ(PlayerTitle::read().back, 3);
}

TEST_F(MiscMenuTest, tellsTheServerOfNotificationsOnlyWhenTheyHaveChanged) {
    const auto tapSwitch = [this](bool isOn) {
        // Of several switches the fourth one from above is meant.
        tap(isOn ? 175 : 265, 150, 1.2);
    };
    choose(OPTION_MENU);
    ASSERT_TRUE(comesToShow(rzresource::option::PUSH_NOTIFICATION));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    phone.run(0.6);
    server.takeRequests();
    // Off and on again within one visit comes to no change, so leaving must send nothing; on the
    // second visit the switch stays off and one request goes.
    tapSwitch(false);
    // The default is true, so false shows that the tap has been stored before the screen is left.
    EXPECT_FALSE(UserConfigModel::loadSetting("user_config_localpush", true));
    tapSwitch(true);
    phone.backKey();
    ASSERT_TRUE(comesToShow(MENU));
    EXPECT_THAT(server.takeBodies("/push_notice_settings"), testing::IsEmpty());

    choose(OPTION_MENU);
    ASSERT_TRUE(comesToShow(rzresource::option::PUSH_NOTIFICATION));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    phone.run(0.6);
    tapSwitch(false);
    phone.backKey();
    ASSERT_TRUE(comesToShow(MENU));
    EXPECT_THAT(server.takeBodies("/push_notice_settings"),
                testing::ElementsAre(R"({"setting":{"base":false}})"));
}

TEST_F(MiscMenuTest, linksTheAccountInTheBrowserAndRemovesTheLink) {
    choose(CHANGING_MOBILE_MODEL);
    ASSERT_TRUE(comesToShow("Googleアカウント"));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    phone.run(0.8);
    tapText(phone, "Googleアカウント");
    ASSERT_TRUE(press("Googleアカウントでバックアップ"));
    ASSERT_TRUE(comesToShow("Googleアカウントでログイン", 1));
    lookTidy("menu-link");
    phone.takeRecord();
    tapText(phone, "Googleアカウントでログイン");
    std::vector<std::string> record;
    // Taking empties the record, so what ended the wait is kept in a variable for the check.
    ASSERT_TRUE(phone.runUntil([&] { return !(record = phone.takeRecord()).empty(); }, 20));
    EXPECT_THAT(record, Contains(HasSubstr("&token=…")));
    EXPECT_EQ(phone.browse(), "korvel://sign-in");
    ASSERT_TRUE(comesToShow(rzresource::common::YES_STR, 1));
    lookTidy("menu-link-question");
    tapText(phone, rzresource::common::YES_STR);
    ASSERT_TRUE(comesToShow("Googleアカウントでのバックアップが完了しました", 0.5));
    tapText(phone, rzresource::common::OK_STR);
    // The password leads nowhere as long as the account is linked.
    ASSERT_TRUE(comesToShow("ID/パスワード（データ移行のみ）"));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    phone.run(0.8);
    tapText(phone, "ID/パスワード（データ移行のみ）");
    ASSERT_TRUE(phone.runUntil([] { return !isScreenFree(); }, 20));
    phone.run(1);
    lookTidy("menu-link-no-password");
    phone.backKey();
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));

    // It can't move to where it is.
    server.answer("/user_sns_account/migration_user",
                  {.body = R"({"nickname":"疾風のテスト","level":42,"code":")" +
                           UserModel::getSelf().code.value() + "\"}"});
    // The answer above gives the player's own code as that of the linked account, so the sign-in
    // goes through and the move is refused.
    show(new SignInScene(AccountPage::Google, SignIn::Purpose::Move, MenuRoad::InGame));
    ASSERT_TRUE(comesToShow("Googleアカウントでログイン", 0.8));
    phone.takeRecord();
    tapText(phone, "Googleアカウントでログイン");
    ASSERT_TRUE(phone.runUntil([&] { return !phone.takeRecord().empty(); }, 20));
    EXPECT_EQ(phone.browse(), "korvel://sign-in");
    EXPECT_TRUE(comesToShow("既に登録済みのアカウントです。"));
}

TEST_F(MiscMenuTest, keepsThePasswordsFieldsAfterARefusal) {
    choose(CHANGING_MOBILE_MODEL);
    ASSERT_TRUE(comesToShow("ID/パスワード（データ移行のみ）"));
    ASSERT_TRUE(phone.runUntil(isScreenFree, 20));
    phone.run(0.8);
    tapText(phone, "ID/パスワード（データ移行のみ）");
    ASSERT_TRUE(press(DATA_MIGRATION));
    ASSERT_TRUE(comesToShow(SEND, 1));
    lookTidy("menu-password");
    enterAccount("987654321", "secret");
    tap(SEND);
    ASSERT_TRUE(press(rzresource::common::OK_STR));
    // The fields aren't filled again after the refusal, so the second request can come only from
    // what they kept.
    tap(SEND);
    // An empty field would send none.
    EXPECT_THAT(server.takeBodies("/accounts/sign_in"), testing::SizeIs(2));
}

// His unread mails lie only there, and would be gone.
TEST_F(MiscMenuTest, movesNobodyToThePhoneOnWhichHePlays) {
    show(new PasswordMoveScene(MenuRoad::InGame));
    ASSERT_TRUE(comesToShow(SEND, 0.8));
    enterAccount(UserModel::getSelf().code, "secret");
    // Emptied after the typing, so that the check below sees only what SEND causes.
    server.takeRequests();
    tapText(phone, SEND);
    // The player's own code is enough for the refusal, without asking the server.
    EXPECT_TRUE(comesToShow("既に登録済みのアカウントです。"));
    EXPECT_THAT(server.takeBodies("/accounts/sign_in"), testing::IsEmpty());
}

}  // namespace
