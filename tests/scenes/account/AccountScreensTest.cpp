/*
 * Drives the screens for publishing a password, for the voice and for the tutorial's helper and
 * crew by taps on a test phone. Each scene gets back as the maker of the screen that follows it,
 * and isBack recognises the return by that screen's type. Between the two, the tests compare the
 * requests sent, the stored setting or the scene that is current.
 */
#include <gmock/gmock.h>

#include "db/models/user/UserTextToSpeechSettingModel.h"
#include "scenes/account/PublishPasswordScene.h"
#include "scenes/account/TextToSpeechSettingScene.h"
#include "scenes/deck/TutorialHelperScene.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/widgets/TwoButtonRow.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct AccountScreensTest : BoxTest {
    AccountScreensTest() : BoxTest(Kinds::OfTheTryOut) {}
    static RZNormalScene* screen() { return RZScene<RZNormalScene>::current(); }
    static RZSceneBase* back() { return new Screen; }
    // Polls until the current screen is the kind that back makes, so it belongs after the key or
    // tap that leaves.
    bool isBack() {
        return phone.runUntil([] { return dynamic_cast<Screen*>(screen()); }, 20);
    }
};

TEST_F(AccountScreensTest, ThePasswordIsTheServersAndIsToldOnce) {
    // The same address answers both requests.
    const auto answer = [this](const std::string& members) {
        const std::string reply =
            "{" + members +
            R"("user_code":"123","passcode":"abc","password_expire":"2027/01/02 03:04:05"})";
        server.answer("/accounts", {200, reply});
        server.answer("/accounts/update", {200, reply});
    };
    for (const bool exists : {false, true}) {
        answer(exists ? R"("exist_account":true,)" : "");
        // Requests from the earlier pass and from setting up are dropped, since the count of two
        // below covers this pass alone.
        server.takeRequests();
        show(new PublishPasswordScene(back, exists));
        phone.run(1);
        lookTidy(exists ? "publish-password-title" : "publish-password");
        ASSERT_TRUE(tapText(phone, "発行する"));
        ASSERT_TRUE(comesToShow("abc", 0.5));
        lookTidy("publish-password-done");
        const auto requests = server.takeRequests();
        ASSERT_EQ(requests.size(), 2u);
        EXPECT_EQ(requests[1].path, exists ? "/accounts/update" : "/accounts");
        // The password sent is the passcode from the reply, entered twice, and nothing was typed
        // by the player.
        EXPECT_EQ(requests[1].body, R"({"account":{"password":"abc",)"
                                    R"("password_confirmation":"abc","user_code":"123"}})");
    }
    // The record is emptied first, because ElementsAre with one matcher demands that the mail is
    // the single entry.
    phone.takeRecord();
    tap("メール送信", 0.5);
    // The expiry is percent-encoded: a slash becomes %2f, a space %20 and a colon %3a.
    EXPECT_THAT(phone.takeRecord(), ElementsAre(HasSubstr("2027%2f01%2f02%2003%3a04%3a05")));
    phone.backKey();
    EXPECT_TRUE(isBack());
    const PublishPasswordScene::Credentials credentials{"123", "abc", ""};
    EXPECT_EQ(credentials.getClipboardText(), "ID:123; Password:abc;");
}

TEST_F(AccountScreensTest, ARefusedPasswordLeadsBack) {
    server.answer("/accounts", {.status = 400});
    show(new PublishPasswordScene(back, false));
    phone.run(1);
    ASSERT_TRUE(tapText(phone, "発行する"));
    // He is told why first.
    ASSERT_TRUE(press("ＯＫ"));
    EXPECT_TRUE(isBack());
}

TEST_F(AccountScreensTest, TheVoiceIsSwitchedAtOnce) {
    show(new TextToSpeechSettingScene(back));
    phone.run(1);
    lookTidy("voice");
    const TwoButtonRow* row = LessonTargets::findBelow<TwoButtonRow>(*screen());
    ASSERT_TRUE(row);
    // The share is a part of the row's width at half its height: with a width of 200, 0.85 taps
    // 170 from its left edge.
    const auto tapAt = [&](float share) {
        const engine::Size& size = row->getContentSize();
        const engine::Point place = row->convertToWorldSpace({size.width * share, size.height / 2});
        phone.tap(place.x, place.y);
    };
    tapAt(0.5f);
    phone.run(0.3);
    // The setting is read while the screen is still open, so it has to be stored by the tap and
    // not on leaving.
    EXPECT_TRUE(UserTextToSpeechSettingModel::loadSetting());
    tapAt(0.85f);
    phone.run(0.3);
    EXPECT_FALSE(UserTextToSpeechSettingModel::loadSetting());
    phone.backKey();
    EXPECT_TRUE(isBack());
}

TEST_F(AccountScreensTest, ANewPlayerIsLedThroughHelperAndCrew) {
    addCharacters(3);
    synchronise();
    show(new TutorialHelperScene({.questId = 1, .areaId = 1}, back));
    phone.run(1);
    look("tutorial-helper");
    // Neither the back key nor a tap beside the helper may leave the scene, which the cast below
    // confirms for both together.
    phone.backKey();
    tap(160, 150, 0.5);
    ASSERT_TRUE(dynamic_cast<TutorialHelperScene*>(screen())) << "only the helper can be tapped";
    tap(160, 340);
    look("tutorial-helper-menu");
    ASSERT_TRUE(tapText(phone, "選択"));
    ASSERT_TRUE(
        phone.runUntil([] { return dynamic_cast<TutorialCrewSelectionScene*>(screen()); }, 20));
    phone.run(1.5);
    look("tutorial-crew");
    // The same holds for the crew: key and tap are ignored, and its button alone leads back.
    phone.backKey();
    tap(160, 240, 0.5);
    ASSERT_TRUE(dynamic_cast<TutorialCrewSelectionScene*>(screen()));
    ASSERT_TRUE(tapText(phone, "ＯＫ"));
    EXPECT_TRUE(isBack());
}

}  // namespace
