/*
 * Opens notice pages on the test phone against prepared server answers and checks what they show
 * and how they are left. A test sets its answer first and then calls open(), which pushes the page
 * over a plain screen and runs the phone, so an answer set later could miss the request. Touches,
 * the back key and waits for a condition drive the rest.
 */
#include "scenes/news/NoticePageScene.h"

#include <gmock/gmock.h>

#include "db/models/user/TutorialContentLockUtility.h"
#include "phone/Screen.h"
#include "tests/kit/TestPhone.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/scene/RZScene.h"
#include "ui/scene/WaysOut.h"

namespace {

struct NoticePageTest : FrameTest {
    NoticePageScene* open(NoticePage page) {
        Screen* below = show(new Screen);
        auto* news = new NoticePageScene(page);
        below->pushScene(news);
        phone.run(2);
        return news;
    }
};

TEST_F(NoticePageTest, showsTitlesPicturesAndTexts) {
    server.answer("/steering_informations", {200, R"({"steering_information_data":[
        {"title":"港からのお知らせ","description":"新しい島が見つかった！"},
        {"category":1,"description":"冒険のあとは休もう。","steering_information_campaign":[
            {"sequence":1,"title":"はじめの一週間","description":"毎日vaziがもらえる。"}]}]})"});
    open(NoticePage::Operators);
    EXPECT_TRUE(comesToShow("港からのお知らせ", 1));
    lookTidy("notice-page");
    EXPECT_TRUE(comesToShow("毎日vaziがもらえる。"));
    goBack();
    EXPECT_FALSE(isShown("港からのお知らせ"));
}

TEST_F(NoticePageTest, leadsFromTheBoardGameToItsStore) {
    struct Store : RZScene<Store> {};
    // The way out is bound to a local scene before the page opens, so a Store::current() that is
    // no longer null after the tap shows that the tap led there.
    WaysOut::entry(WayOut::TreasureStore).leadTo<Store>();
    TutorialContentLockUtility::setUnlockContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_MAP_GAME);
    addSampleRows();
    server.answer("/map_game_event_informations",
                  {200, R"({"map_game_event_informations":[{"title":"宝の海"}]})"});
    open(NoticePage::BoardGame);
    EXPECT_TRUE(comesToShow("宝の海", 1));
    look("notice-board");
    phone.tap(280, 400);
    EXPECT_TRUE(phone.runUntil([] { return RZScene<Store>::current() != nullptr; }, 5));
}

TEST_F(NoticePageTest, leavesWithoutAReply) {
    // Leaving must work after a refused request too.
    server.answer("/reprint_event_informations", {404, "{}"});
    open(NoticePage::OldEvents);
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([] { return !isShown("復刻スペシャル冒険"); }, 20));
}

}  // namespace
