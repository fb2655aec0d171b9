/*
 * Puts something to tell into the login data, the master rows or the player's records, starts the
 * greetings on an empty screen and checks which popups come, in what order and how often. A
 * greeting runs through its popups as the test taps or goes back, and calls back when nothing is
 * left; the fixture counts these calls. A count that rises without a tap therefore means that
 * nothing was shown. Much of the state lies in singletons, so the fixture clears the login news
 * before a test, and some tests put back what they have set.
 */
#include "scenes/greetings/Greetings.h"

#include <gmock/gmock.h>

#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/news/AppInformationDataManager.h"
#include "data/start/LoginStamps.h"
#include "data/trail/TrailGuides.h"
#include "db/master/MstLoginStampCampaign.h"
#include "db/master/MstLoginStampSquare.h"
#include "db/master/MstZurovezEraroGp.h"
#include "db/master/MstZurovezEraroStage.h"
#include "db/models/RZAppConfig.h"
#include "db/models/user/AppInformationModel.h"
#include "db/models/user/CampaignInformationModel.h"
#include "db/models/user/EventPopups.h"
#include "db/models/user/MessageModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "framework/core/TextFormat.h"
#include "phone/Screen.h"
#include "tests/kit/ShownPictures.h"
#include "tests/kit/TestPhone.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/popup/LoginStampLayer.h"
#include "ui/scene/RZScene.h"
#include "ui/scene/WaysOut.h"

namespace {

// Starts with no login news, so that a popup in a test comes from what that test has set up.
struct GreetingsTest : FrameTest {
    GreetingsTest() {
        AppInformationDataManager& login = AppInformationDataManager::getInstance();
        login.appInformationPending = login.campaignPending = login.errandPopupPending =
            login.unreadMailPending = false;
        login.loginBonus.reset();
        login.questSupportInfo.reset();
        screen = show(new Screen);
    }
    // The second that runs afterwards lets a greeting with nothing to show reach its callback, so
    // a test can check the count right after this.
    void greet(GreetingPlace place = GREET_HOME) {
        Greetings::start(*screen, place, [this] { ++ended; });
        phone.run(1);
    }
    // The id is 100 plus the category, so notices of different categories have different ids.
    static void addNotice(int category, const std::string& title, const std::string& text) {
        AppInformationModel notice;
        notice.inforamtionId = 100 + category;
        notice.category = category;
        notice.title = title;
        notice.description = text;
        notice.update();
    }

    // Where greet() shows its popups. A test that shows another screen has to store it here before
    // it greets again.
    Screen* screen;
    // Adds up over all greetings of a test, unless the test sets it back to 0.
    int ended = 0;
};

TEST_F(GreetingsTest, endsAtOnceWithoutAnythingToTell) {
    greet();
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(screen->isBusy());
}

// The end of the tutorial has it stamped.
TEST_F(GreetingsTest, showsANewPlayerHisFirstStampOnce) {
    // One campaign with a single square. The server's answer below names the same campaign, step
    // and day, so there is a card to stamp.
    addRows<masterdb8::MstLoginStampCampaign>("serverId, titleImageFile, totalStep", "(1, '', 1)");
    addRows<masterdb8::MstLoginStampSquare>("serverId, loginStampCampaignId, day, step, bonusName",
                                            "(1, 1, 1, 1, 'Candy')");
    server.answer("/user_login_stamp_campaigns/execute",
                  {.body = R"({"user_login_stamp_campaigns":[{"id":1,"step":1,"day":1}]})"});
    ASSERT_EQ(
        run([this](const AsyncCallback& done) { LoginStamps::getInstance().execute(agent, done); }),
        ASYNC_RESULT_SUCCESS);
    ASSERT_FALSE(LoginStamps::getInstance().getCards().empty());
    // The stamp layer hangs directly below the common menu, so its children are searched by type
    // instead of looking for a text.
    const auto isThere = [this] {
        return std::ranges::any_of(screen->getCommonMenu()->getChildren(), [](const auto& child) {
            return dynamic_cast<const LoginStampLayer*>(child.get());
        });
    };
    greet(GREET_AFTER_TUTORIAL);
    phone.run(2);
    look("greeting-stamp");
    EXPECT_TRUE(isThere());
    // How many taps the layer takes is left open. After 40 it gives up, so a layer that stays
    // fails the test instead of hanging it.
    for (int taps = 0; taps < 40 && isThere(); ++taps) {
        phone.run(0.5);
        phone.tap(160, 240);
    }
    EXPECT_FALSE(isThere());
    EXPECT_TRUE(LoginStamps::getInstance().getCards().empty());
}

TEST_F(GreetingsTest, tellsWhatTheLoginBroughtInItsOrderAndOnce) {
    AppInformationDataManager& login = AppInformationDataManager::getInstance();
    addNotice(AppInformationModel::CATEGORY_NUMBER_SERIOUS, "大切", "嵐に気をつけよう。");
    login.appInformationPending = true;
    login.loginBonus = {.totalLogin = 7, .increaseMoney = 100, .increaseJewel = 1};
    login.questSupportInfo = {.supportFellowCount = 2, .increaseFellowshipPoint = 20};
    greet();
    look("greeting-important");
    EXPECT_TRUE(comesToShow("嵐に気をつけよう。"));
    // The bonus is pending too, but has to wait until the important notice is closed.
    EXPECT_FALSE(isShown("ログインボーナス!"));
    goBack();
    look("greeting-notices");
    goBack();
    lookTidy("greeting-login-bonus");
    EXPECT_TRUE(comesToShow("ログインボーナス!"));
    EXPECT_TRUE(comesToShow("助っ人履歴"));
    EXPECT_EQ(ended, 0);
    EXPECT_TRUE(tapText(phone, "ＯＫ"));
    tap("ＯＫ");
    EXPECT_EQ(ended, 1);
    // Nothing was set anew, so this greeting ends without a tap and the count goes from 1 to 2.
    greet();
    EXPECT_EQ(ended, 2);
}

TEST_F(GreetingsTest, showsACampaignUntilThePlayerHasEnoughOfIt) {
    addNotice(AppInformationModel::CATEGORY_NUMBER_NORMAL, "祭り", "祭りだ！");
    CampaignInformationModel::syncCampaignInformaiton(
        Json("[{'id':100,'image':'grandvoyage_help.png'}]"), Clock::wallSeconds());
    // The shop button needs somewhere to lead; an empty screen is enough here.
    WaysOut::entry(WayOut::Shop).leadTo<Screen>();
    // Going to the shop must not use the campaign up: the second round has to show it again. Only
    // the answer of that round, not to be shown any more, leaves no active campaign at the end.
    for (const std::string answer : {"ショップへ", "以降表示しない"}) {
        AppInformationDataManager::getInstance().campaignPending = true;
        screen = show(new Screen);
        greet();
        look("greeting-campaign");
        tap(answer, 2);
        EXPECT_FALSE(isShown(answer));
        // A day in microseconds, 86,400,000,000. That is too much for an int, so the product
        // starts as int64_t.
        Clock::advance(int64_t{24 * 3600} * 1'000'000);
    }
    EXPECT_TRUE(CampaignInformationModel::getActiveCampaigns(Clock::wallSeconds()).empty());
}

TEST_F(GreetingsTest, warnsOnceADayOfGiftsThatExpire) {
    const auto addGift = [](const char* type, int64_t secondsLeft) {
        MessageModel gift;
        gift.messageType = MessageModel::MESSAGE_TYPE_GIFT;
        gift.giftType = type;
        gift.giftExpireAt = Clock::wallSeconds() + secondsLeft;
        gift.update();
    };
    constexpr const char* kMedal = "limited_gacha_medal";
    // Neither gift is worth a warning: the money runs out in a minute but is of another type, and
    // the medal still has 90,000 seconds, which is 25 hours. The medal with 60 seconds added
    // further down is the one that counts.
    addGift("money", 60);
    addGift(kMedal, 90'000);
    greet();
    EXPECT_EQ(ended, 1);
    addGift(kMedal, 60);
    greet();
    look("greeting-expiring");
    EXPECT_TRUE(comesToShow("受取期限が近いメールがあります"));
    goBack();
    greet();
    // The third greeting ends by itself, although the medal is still there: 1 without a warning, 2
    // after going back, 3 on the same day.
    EXPECT_EQ(ended, 3);
}

TEST_F(GreetingsTest, leadsToTheTrailsLessonOnce) {
    // Stands in for the real scene, so that arriving there can be seen from its current().
    struct Trail : RZScene<Trail> {};
    WaysOut::entry(WayOut::Trail).leadTo<Trail>();
    TrailGuides::getInstance().isInLesson = true;
    greet();
    look("greeting-trail");
    ASSERT_TRUE(tapText(phone, "海賊の軌跡へ"));
    EXPECT_TRUE(phone.runUntil([] { return RZScene<Trail>::current() != nullptr; }, 5));
    // The lesson is still on, yet a new screen is greeted without the popup.
    screen = show(new Screen);
    ended = 0;
    greet();
    EXPECT_EQ(ended, 1);
    // The singleton outlives the test and would lead later ones to the trail.
    TrailGuides::getInstance().isInLesson = false;
}

// Told yesterday or before it changed, never when it is turned off.
TEST_F(GreetingsTest, announcesAnEventOnceADay) {
    TutorialContentLockUtility::setUnlockContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_ZUROVEZ_ERARO_GP);
    addRows<masterdb10::MstZurovezEraroGp>("serverId, startAt, endAt", "(5, 1, 253402214400)");
    const int64_t now = Clock::wallSeconds();
    constexpr int64_t kDay = 86'400;
    struct Case {
        int shownId;
        int64_t shownAt;
        int turnedOff;
        bool isDue;
    };
    // The running event is 5. It is due if nothing or another event was shown last, or if 5 was
    // shown a day ago. Turning off 5 silences it, while turning off 4 does not: the last case is
    // due for that reason.
    for (const Case& c :
         {Case{-1, -1, -1, true}, Case{5, now, -1, false}, Case{5, now - kDay, -1, true},
          Case{4, now, -1, true}, Case{5, now - kDay, 5, false}, Case{5, now - kDay, 4, true}}) {
        EventPopups::setZurovezEraroGpOpenedPopupEventId(c.shownId);
        EventPopups::setZurovezEraroGpOpenedPopupTime(c.shownAt);
        EventPopups::setZurovezEraroGpOpenedPopupNoDispEventId(c.turnedOff);
        ended = 0;
        greet();
        EXPECT_EQ(isShown("グランドパーティを勝ち抜いて"), c.isDue)
            << c.shownId << " " << c.turnedOff;
        if (c.isDue) {
            look("greeting-grand-party");
            tap("以降表示しない");
            // The event's own id is stored, not a general switch, so a later event can still be
            // announced.
            EXPECT_EQ(EventPopups::getZurovezEraroGpOpenedPopupNoDispEventId(), 5);
        }
        // Holds for both kinds of case: at once when nothing is due, after the tap when the popup
        // was there.
        EXPECT_EQ(ended, 1);
    }
}

TEST_F(GreetingsTest, announcesTheArenaOnlyWhileItHasMatches) {
    TutorialContentLockUtility::setUnlockContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_ZUROVEZ_ERARO);
    constexpr int kCounted = 1;
    constexpr int kFought = 2;
    const int64_t now = Clock::wallSeconds();
    // Both seasons are still open and differ in when their matches end: 60 seconds ago for the
    // counted one, in 3000 seconds for the other. The ids are 10 times the season plus the stage,
    // so no two rows share one.
    for (const int season : {kCounted, kFought}) {
        for (const int stage : {ArenaSeason::EXHIBITION, ArenaSeason::FINAL}) {
            addRows<masterdb10::MstZurovezEraroStage>(
                "serverId, zurovezEraroId, stageNum, startAt, endAt, rivalMatchEndAt, "
                "aggregationEndAt",
                formatText("(%d, %d, %d, 1, %d, %d, %d)", 10 * season + stage, season, stage,
                           now + 9000, season == kFought ? now + 3000 : now - 60, now + 6000));
        }
    }
    // The season with matches comes last, so its popup is the one that is still there for the
    // picture count below.
    for (const int season : {kCounted, kFought}) {
        ArenaSeason::getInstance().set(season, true);
        greet();
        EXPECT_EQ(isShown("豪華な報酬の獲得を目指して"), season == kFought);
    }
    look("greeting-arena");
    EXPECT_EQ(countPictures("zurovezeraro_appeal_header_final.png"), 1);
}

TEST_F(GreetingsTest, tellsWhereABrokenVoyageGoesOn) {
    addSampleRows();
    TutorialContentLockUtility::setUnlockContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_MAP_GAME);
    MapGameEventDataManager::getInstance().displayableEvents.setIds({903});
    // A play that has an id counts as a voyage broken off. It is emptied again at the end, since
    // the record is shared with later tests.
    BoardRecord::getInstance().play() = {.userMapGameId = 7, .mapGameId = 31};
    greet();
    look("greeting-voyage");
    EXPECT_TRUE(comesToShow("入り江の海域"));
    EXPECT_TRUE(comesToShow("※航海の中断データから再開されます"));
    BoardRecord::getInstance().play() = {};
}

}  // namespace
