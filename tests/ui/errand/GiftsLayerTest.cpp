/*
 * Checks how a player is told of gifts for finished errands, of a new grade and of the errands
 * that have opened. Answers of the server go through takeGifts(), whose result is shown one by one
 * or as a list; the fixture counts each end in ends. Single rewards can also be announced
 * directly. Going back leads from one page to the next and finally to the callback.
 */
#include "tests/kit/TestPhone.h"
#include "ui/reward/GiftsLayer.h"

#include <gmock/gmock.h>

#include "data/errand/Gifts.h"
#include "data/errand/UserErrandDataManager.h"
#include "db/master/MstCharacter.h"
#include "db/models/master/home/MstErrandBonusModel.h"
#include "db/models/master/home/MstErrandGroupModel.h"
#include "db/models/master/home/MstErrandModel.h"
#include "phone/Screen.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/reward/Reward.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/widgets/CCMask.h"

namespace {

struct GiftsLayerTest : FrameTest {
    GiftsLayerTest() {
        addRows<MstErrandGroupModel>("serverId, gloupType, startAt, endAt",
                                     "(1, 'ErrandGroup::Rookie::Normal', 1, 253402214400),"
                                     "(3, 'ErrandGroup::Middle', 1, 253402214400),"
                                     "(4, 'ErrandGroup::Middle', 1, 253402214400)");
        // Errand 31 is the parent of 32. So 32 stays out of the new errands while 31 is open, and
        // 31 is listed before 30 in spite of its higher id.
        addRows<MstErrandModel>(
            "serverId, serverParentErrandId, errandGroupId, title, description, total",
            "(10, -1, 1, '冒険に3回出かけよう', '', 1),"
            "(30, -1, 3, 'レベル10の仲間をそだてよう', '仲間を強化しよう。', 4),"
            "(31, -1, 3, 'ガシャを1回まわそう', 'ガシャで仲間をふやそう。', 1),"
            "(32, 31, 4, 'あとで', '', 1)");
        addRows<MstErrandBonusModel>("errandId, contentType, quantity",
                                     "(10, 'jewel', 3), (30, 'gift_item_money', 500),"
                                     "(31, 'jewel', 1), (32, 'jewel', 1)");
        screen = show(new Screen);
    }
    void tell(const GiftsLayer::Gifts& gifts, GiftsLayer::Form form = GiftsLayer::Form::OneByOne) {
        GiftsLayer::show(
            *screen, gifts, [this] { ++ends; }, form);
    }

    Screen* screen;
    int ends = 0;
};

TEST_F(GiftsLayerTest, tellsOfGiftsThenOfWhatHasOpened) {
    // With nothing to tell the callback comes within the call, without a frame.
    tell({});
    EXPECT_EQ(ends, 1);

    // Errand 10 is finished and group 3, a Middle one, comes next. That makes three pages to go
    // back through: the gift, the grade and the new errands.
    tell(
        takeGifts(Json("{'errand_bonuses':{'10':[{'dpoint/present':{'quantity':3}},"
                       "{'errand_bonus':{'content_type':'gift_item_money','quantity':0}}]},"
                       "'user_errands':[{'id':1,'errand_id':10,'counter':1,'total':1}],"
                       "'next_errand_group_id':3}")));
    // takeGifts() has also left the opened errands with the manager, from where their grade can be
    // read.
    EXPECT_EQ(UserErrandDataManager::getInstance().getNewUnlockedErrands().grade,
              ERRAND_GRADE_MIDDLE);
    phone.run(4);
    lookTidy("gifts-one");
    goBack(4);
    lookTidy("gifts-grade");
    goBack(1.5);
    lookTidy("gifts-new-errands");
    ASSERT_TRUE(isShown("ガシャを1回まわそう"));
    EXPECT_FALSE(isShown("あとで"));
    // y grows upwards, so the greater one stands higher in the list.
    EXPECT_GT(placeOf("ガシャを1回まわそう")->y, placeOf("レベル10の仲間をそだてよう")->y)
        << "what leads on comes first";
    tap("ガシャを1回まわそう");
    look("gifts-errand");
    EXPECT_TRUE(comesToShow("ガシャで仲間をふやそう。"));
    // The first step back closes only the errand's details, so ends stays 1; the second leaves the
    // list and makes it 2.
    goBack();
    EXPECT_EQ(ends, 1);
    goBack();
    EXPECT_EQ(ends, 2);
    tell({});  // each is told once
    EXPECT_EQ(ends, 3);
}

TEST_F(GiftsLayerTest, fetchesWhomItAnnounces) {
    addRows<masterdb::MstCharacter>("serverId, name, rarity", "(1, 'Ann', 3)");
    // No answer of the server is needed here: one reward is handed over directly, and one step
    // back ends it.
    GiftsLayer::announce(*screen, RewardPopupContent::of({QuestResult::REWARD_CHARACTER, 1, 1}),
                         [this] { ++ends; });
    phone.run(4);
    lookTidy("gifts-character");
    EXPECT_TRUE(LessonTargets::findBelow<CCMask>(*screen));
    goBack();
    EXPECT_EQ(ends, 1);
}

TEST_F(GiftsLayerTest, listsMany) {
    // Errand 30 has one gift and errand 10 has two. The number on the page is that of the errands,
    // 2, not of the three gifts, and one step back closes them all.
    tell(takeGifts(Json("{'errand_bonuses':{'30':[{'dpoint/present':{'quantity':3}}],"
                        "'10':[{'dpoint/present':{'quantity':1}},{'errand_bonus':"
                        "{'content_type':'gift_item_money','quantity':500}}]}}")),
         GiftsLayer::Form::List);
    phone.run(4);
    lookTidy("gifts-list");
    EXPECT_TRUE(comesToShow("達成したおねがい数：2"));
    goBack();
    EXPECT_EQ(ends, 1);
}

}  // namespace
