/*
 * Drives the errand scene on a simulated phone and checks which lists, details, notices and gifts
 * it shows, where its buttons lead and what it asks of the server. The fixture fills the master
 * tables with four groups of errands and shows a bare Screen; open() then pushes the errand scene
 * over it, so going back ends at that Screen. Tests that need more rows, a user level, a clock or
 * prepared server replies set these up before open(), and then tap by text or by position.
 */
#include "scenes/errand/ErrandScene.h"

#include <gmock/gmock.h>

#include "data/world/WorldMapCondition.h"
#include "db/models/RZAppConfig.h"
#include "db/models/master/home/MstErrandBonusModel.h"
#include "db/models/master/home/MstErrandModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/ShownFlags.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/Director.h"
#include "framework/core/TextFormat.h"
#include "phone/Screen.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/scene/WaysOut.h"

namespace {

// The tens of an errand's id tell its group: 10 and 11 belong to group 1, 20 to group 2, 50 to 59
// to group 5, and 60 to group 6. Tests rely on these ids, so new rows must keep clear of them.
struct ErrandSceneTest : FrameTest {
    ErrandSceneTest() {
        // With a start of 1 and an end in the far future the groups are open whatever the clock
        // says, even when a test holds it on another day.
        addRows<MstErrandGroupModel>(
            "serverId, gloupType, startAt, endAt, bannerFileName, panelInitialFileName, "
            "panelCompleteFileName, category",
            "(1, 'ErrandGroup::Rookie::Normal', 1, 253402214400, '', '', '', 0),"
            "(2, 'ErrandGroup::Rookie::Steady', 1, 253402214400, '', '', '', 0),"
            "(5, 'ErrandGroup::Panel', 1, 253402214400, 'tobbleman_banner_panel.png',"
            " 'tobbleman_panel_12164.png', 'tobbleman_panel_12164_complete.png', 0),"
            "(6, 'ErrandGroup::Premium', 1, 253402214400, '', '', '', 1)");
        addErrand(10, 1, "冒険に3回出かけよう", 1);
        addErrand(11, 1, "仲間を強化しよう", 3);
        addErrand(20, 2, "毎日ログインしよう", 2);
        addErrand(60, 6, "特別な冒険に出かけよう", 1);
        // One errand for each position from 0 to 9 fills the whole panel. The test of the panel's
        // gift reports these same ids, 50 to 59, as done.
        for (int place = 0; place < 10; ++place) {
            addErrand(50 + place, 5, "パネル" + std::to_string(place), 1, place);
        }
        screen = show(new Screen);
    }
    // Writes an errand together with its bonus of one jewel. The total is fixed at 1, the area at
    // 0 and the quest at 12, so an errand that needs another area has to be written as rows of its
    // own.
    static void addErrand(int id, int group, const std::string& title, int target, int place = 0) {
        addRows<MstErrandModel>(
            "serverId, serverParentErrandId, errandGroupId, title, description, total, targetType, "
            "targetAreaId, targetQuestId, panelPosition",
            formatText("(%d, -1, %d, '%s', 'がんばろう！', 1, %d, 0, 12, %d)", id, group, title,
                       target, place));
        addRows<MstErrandBonusModel>("errandId, contentType, quantity",
                                     formatText("(%d, 'jewel', 1)", id));
    }
    ErrandScene* open(ErrandEntrance entrance = ErrandEntrance::Anywhere, bool isForced = false) {
        auto* errands = new ErrandScene(entrance, isForced);
        screen->pushScene(errands);
        phone.run(1);
        return errands;
    }

    Screen* screen;
};

// The forced opening shows its notice before the list. The first step back closes the detail and
// the second leaves the list, after which its titles must be gone.
TEST_F(ErrandSceneTest, showsListsAndDetails) {
    open(ErrandEntrance::Anywhere, true);
    EXPECT_TRUE(comesToShow("ルーキーのおねがいが届いたぞ！"));
    look("errands-forced");
    phone.run(3);
    lookTidy("errands-grade");
    EXPECT_TRUE(comesToShow("毎日ログインしよう"));
    tap("冒険に3回出かけよう");
    look("errands-detail");
    EXPECT_TRUE(comesToShow("がんばろう！"));
    goBack();
    goBack();
    EXPECT_FALSE(isShown("毎日ログインしよう"));
}

TEST_F(ErrandSceneTest, saysWhereThereAreNone) {
    // The fixture has no group of the type 'ErrandGroup::Special', so this entrance finds nothing
    // to list.
    open(ErrandEntrance::Trail);  // on the special ones
    EXPECT_TRUE(comesToShow("新しいおねがいを準備中だ！"));
    lookTidy("errands-none");
}

// They go by the phone's clock, which may be a day ahead of the server's.
TEST_F(ErrandSceneTest, saysWhereThoseOfTheDayAreStillToCome) {
    // The login is done once, before the clock is held, so both rounds start from the same fetched
    // state and differ only by the day on the phone.
    ASSERT_EQ(
        runToEnd([this](const AsyncCallback& done) { Login::login(agent, withoutAnswer(done)); }),
        ASYNC_RESULT_SUCCESS);
    for (const int days : {0, 1}) {
        // The clock takes microseconds, hence the factor of a million. The second round is 86,400
        // seconds later, and noon keeps both rounds well away from a change of day.
        Clock::hold((kNoonInJapan + days * 24 * 3600) * 1'000'000);
        open();
        look("errands-day-" + std::to_string(days));
        EXPECT_TRUE(isShown("毎日ログインしよう"));
        // The daily errand is listed in both rounds, but the notice that more are being prepared
        // appears only in the one that is a day ahead.
        EXPECT_EQ(isShown("新しいおねがいを準備中だ！"), days > 0);
        goBack();
    }
}

TEST_F(ErrandSceneTest, leadsToWhatIsAskedFor) {
    using Area = MstAreaModel;
    saveUser({{"level", RZAppConfig::getInstance().userRankForSpecialErrand}});
    TutorialContentLockUtility::setUnlockContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_VOYAGE);
    // Both areas lie on map 102. Area 2002 is second by sortNo, so its index, counted from zero,
    // is the 1 expected at the end.
    addRows<Area>("areaId, mapTypeId, areaType, sortNo, enable, startAt, endAt",
                  "(2001, 102, 'Area::Voyage', 1, 1, 1, 253402214400),"
                  "(2002, 102, 'Area::Voyage', 2, 1, 1, 253402214400)");
    // Priorities fall from 30 for group 70 to 25 for group 75, which puts group 75 on the last
    // banner, the one tapped below.
    for (int group = 70; group < 76; ++group) {
        addRows<MstErrandGroupModel>(
            "serverId, gloupType, startAt, endAt, bannerFileName, priority",
            formatText("(%d, 'ErrandGroup::Special', 1, 253402214400, 'tobbleman_banner_panel.png',"
                       " %d)",
                       group, 100 - group));
        addErrand(group, group, "特別" + std::to_string(group), group == 75 ? 12 : 1);
    }
    // Written without addErrand, because it has to name area 2002 as its target.
    addRows<MstErrandModel>(
        "serverId, serverParentErrandId, errandGroupId, title, total, "
        "targetType, targetAreaId",
        "(79, -1, 75, '航海に出よう', 1, 1, 2002)");
    addRows<MstErrandBonusModel>("errandId, contentType, quantity", "(79, 'jewel', 1)");
    open(ErrandEntrance::Trail);
    look("errands-trail");
    tap(160, 120);  // the last banner
    look("errands-trail-group");
    tap("航海に出よう");
    tap("挑戦する");
    EXPECT_EQ(WorldMapCondition::getMapId(WorldMap::VOYAGE), 102);
    EXPECT_EQ(WorldMapCondition::getAreaIndex(WorldMap::VOYAGE), 1);
}

// He would land there again later.
TEST_F(ErrandSceneTest, leavesNothingBelowWhereItLeads) {
    // The way to the crew is led to a bare Screen, so the errand's button can be followed without
    // building the real scene.
    WaysOut::entry(WayOut::CrewEdit).leadTo<Screen>();
    open(ErrandEntrance::Anywhere, true);
    phone.run(4);
    tap("毎日ログインしよう");
    look("errands-leave");
    tap("挑戦する");
    EXPECT_TRUE(RZScene<Screen>::current());
    // A single scene in all means that neither the errands nor the Screen they were pushed on is
    // kept beneath the new one.
    EXPECT_EQ(engine::Director::instance().getSceneCount(), 1u);
}

// Once, when the first one has brought something.
TEST_F(ErrandSceneTest, explainsItself) {
    // Marks the lesson as due. Four taps go through it, and the scene stays busy until the last;
    // opening it again must not bring the lesson back.
    ShownFlags::updateShowTobbleErrandTutorialFlag(true);
    ErrandScene* errands = open();
    for (int step = 1; step <= 4; ++step) {
        phone.run(1);
        look("errands-lesson-" + std::to_string(step));
        EXPECT_TRUE(errands->isBusy()) << step;
        phone.tap(160, 240);
    }
    phone.run(1);
    EXPECT_FALSE(errands->isBusy());
    goBack();
    EXPECT_FALSE(open()->isBusy());
}

TEST_F(ErrandSceneTest, givesWhatAWholePanelIsWorthOnce) {
    std::string done;
    for (int place = 0; place < 10; ++place) {
        // A comma goes before each entry but the first. A counter of 1 out of 1 makes the errand
        // fulfilled, and the null says that its bonus hasn't been received.
        done += formatText(
            "%s{'id':%d,'errand_id':%d,'counter':1,'total':1,"
            "'bonus_received_at':null}",
            place ? "," : "", 50 + place, 50 + place);
    }
    UserErrandDataManager::getInstance().takeReply(Json("{'user_errands':[" + done + "]}"), false);
    // The quantity of 3 in this reply is what the gift's text must show as "3個の".
    server.answer("/errands/receive_panel_complete_bonuses",
                  {200, R"({"errand_bonuses":{"50":[{"dpoint/present":{"quantity":3}}]}})"});
    open();
    tap(80, 372);  // the panels
    lookTidy("errands-panels");
    tap(160, 300);
    lookTidy("errands-panel");
    phone.tap(160, 250);
    EXPECT_TRUE(comesToShow("3個の", 3));
    look("errands-panel-gift");
    goBack(2);
    tap(160, 250, 3);
    // The panel was tapped again after going back. One request among all the paths taken shows
    // that the second tap asked for nothing more.
    EXPECT_EQ(
        std::ranges::count(server.takePaths(), "POST /errands/receive_panel_complete_bonuses"), 1);
}

}  // namespace
