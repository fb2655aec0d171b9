/*
 * Checks the figures that bring errands and notices to the player: the mascot, who says something
 * about an errand and leads to the list, and the bird with its balloon. The fixture writes groups
 * of errands with their bonuses and shows a plain screen, and each test lays a figure onto its
 * base layer. Whatever a figure is to tell, be it a friend's state or a notice, is put in place
 * before the figure is created.
 */
#include <gmock/gmock.h>

#include "data/social/Invitations.h"
#include "db/models/master/home/MstErrandBonusModel.h"
#include "db/models/master/home/MstErrandModel.h"
#include "db/models/user/AppInformationModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/errand/ErrandScene.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/errand/ErrandMascot.h"
#include "ui/news/NewsBird.h"
#include "ui/scene/AskServer.h"

namespace {

struct ErrandFiguresTest : FrameTest {
    ErrandFiguresTest() {
        // The two daily groups differ in dayOfWeek, 3 and 4, so only one of them can be today's.
        // The tests count on group 3.
        addRows<MstErrandGroupModel>(
            "serverId, gloupType, startAt, endAt, bannerFileName, panelInitialFileName, "
            "panelCompleteFileName, category, dayOfWeek",
            "(1, 'ErrandGroup::Rookie::Normal', 1, 253402214400, '', '', '', 0, 0),"
            "(3, 'ErrandGroup::Daily', 1, 253402214400, '', '', '', 0, 3),"
            "(4, 'ErrandGroup::Daily', 1, 253402214400, '', '', '', 0, 4),"
            "(8, 'ErrandGroup::Friend', 1, 253402214400, '', '', '', 0, 0)");
        addErrand(10, 1, "冒険に出かけよう");
        addErrand(30, 3, "今日も勝とう");
        addErrand(40, 4, "明日も勝とう");
        addErrand(80, 8, "いっしょに勝とう");
        addErrand(81, 8, "手紙を送ろう");
        screen = show(new Screen);
    }
    // The title goes in twice, as the errand's name and, with an address to the captain added, as
    // the text of the popup. That longer form is what the mascot is expected to say.
    static void addErrand(int id, int group, const std::string& title) {
        addRows<MstErrandModel>(
            "serverId, serverParentErrandId, errandGroupId, title, description, total, targetType, "
            "targetAreaId, targetQuestId, panelPosition, popupText, popupDisplaySeconds",
            formatText("(%d, -1, %d, '%s', 'がんばろう！', 1, 1, 0, 12, 0, '%s、船長！', 5)", id,
                       group, title.c_str(), title.c_str()));
        // Every errand gets one bonus, tied to it by errandId.
        addRows<MstErrandBonusModel>("errandId, contentType, quantity",
                                     formatText("(%d, 'jewel', 1)", id));
    }

    Screen* screen;
};

TEST_F(ErrandFiguresTest, theMascotSpeaksAndLeadsToTheErrands) {
    for (const auto place : {ErrandMascot::Place::WorldMap, ErrandMascot::Place::Island}) {
        ErrandMascot* mascot = ErrandMascot::create(*screen, place);
        screen->getBaseLayer()->addChild(mascot);
        EXPECT_TRUE(comesToShow("今日も勝とう、船長！"));
        EXPECT_EQ(ErrandBook::getInstance().getSayings().size(), 1u) << "only today's";
        phone.run(1);
        lookTidy(place == ErrandMascot::Place::Island ? "mascot-island" : "mascot-map");
        // There he stands below the screen's title.
        tap(20, place == ErrandMascot::Place::Island ? 350 : 410);
        EXPECT_TRUE(RZScene<ErrandScene>::current());
        goBack();
        // Taken away before the next round, so that the next place is tried with one mascot on the
        // screen.
        mascot->removeFromParent();
    }
}

TEST_F(ErrandFiguresTest, friendsHaveErrandsOfTheirOwn) {
    server.answer("/invitations/info", {200, R"({"friend_mission_doing":true})"});
    bool isKnown = false;
    askServer(
        screen, [](RZHttpAgent& agent, auto done) { Invitations::getInstance().sync(agent, done); },
        [&](ASYNC_RESULT) { isKnown = true; });
    // The answer about invitations is awaited, so that the mascot is created with the friend's
    // state known.
    ASSERT_TRUE(phone.runUntil([&] { return isKnown; }, 20));
    // Errand 80 has 1 of 1 done and its bonus received, which leaves 81 of the same group to be
    // tapped in the list.
    UserErrandDataManager::getInstance().takeReply(
        Json("{'user_errands':[{'id':1,'errand_id':80,'counter':1,'total':1,"
             "'bonus_received_at':5}]}"),
        false);
    screen->getBaseLayer()->addChild(ErrandMascot::create(*screen, ErrandMascot::Place::Home));
    phone.run(2);
    lookTidy("mascot-home");
    tap(95, 388);
    lookTidy("errands-friend");
    tap("手紙を送ろう");
    EXPECT_TRUE(comesToShow("がんばろう！"));
}

TEST_F(ErrandFiguresTest, aBirdBringsTheNotices) {
    AppInformationModel notice;
    notice.inforamtionId = 7;
    notice.category = AppInformationModel::CATEGORY_NUMBER_SERIOUS;
    notice.title = "新しい島";
    notice.description = "島が見つかった！";
    notice.areaId = 3;
    // Stored before the bird is created, so that it has a notice to bring.
    notice.update();
    screen->getBaseLayer()->addChild(NewsBird::create(*screen));
    phone.run(3);
    lookTidy("bird");
    tap(282, 234);
    EXPECT_TRUE(comesToShow("島が見つかった！"));
    goBack();
    // The tap before this one went to the balloon and showed the notice at once. This one goes to
    // the bird, which keeps the screen busy until the player has come back from the notices.
    phone.tap(254, 154);
    EXPECT_TRUE(phone.runUntil([this] { return screen->isBusy(); }, 20));
    phone.run(1);
    look("bird-notices");
    goBack(3);
    EXPECT_FALSE(screen->isBusy());
    // The balloon is back, and fades while the bird takes off: it leads nowhere then.
    tap(254, 154, 0.05);
    // Comes a twentieth of a second after the tap on the bird. It may neither open the notice nor
    // hold up the flight, so the screen still has to become busy.
    phone.tap(282, 234);
    EXPECT_TRUE(phone.runUntil([this] { return screen->isBusy(); }, 20));
}

}  // namespace
