/*
 * Checks two things that depend on time: which gachas are offered to a player, and which
 * milestones are reported as attribution events. The first test fills the master table and the
 * player's appearance conditions, then asks about chosen seconds. The second signs in to an
 * account of a given age and counts the events in the phone's record.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/tutorial/TutorialProgress.h"
#include "data/user/RZAdTrackingCountManager.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserUniqueGashaDataManager.h"
#include "framework/core/Clock.h"
#include "framework/core/UtilityForDateTime.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using testing::Contains;
using testing::ElementsAre;

TEST(UserUniqueGashaTest, offersGachasForAWhile) {
    testPhone();  // its clock stands
    const MasterDatabases master;
    addRows<MstGashaModel>("uniqueId, pointName, conditionExists, enable, startAt, endAt",
                           "(5, 'DPOINT', 1, 1, 1, 253402214400),"
                           "(6, 'DPOINT', 1, 1, 1, 253402214400),"
                           "(7, 'SUPERJEWEL', 0, 1, 1, 253402214400),"
                           "(8, 'FELLOWSHIP', 0, 1, 1, 253402214400)");
    auto& offers = UserUniqueGashaDataManager::getInstance();
    // Gacha 5 has one entry that is long over and one that still runs, which shows by which of
    // them each getter goes.
    offers.setData(
        Json("{'user_gacha_appearance_conditions':["
             "{'gacha_id':5,'end_at':'2001/01/01 00:00:00','type':'old'},"
             "{'gacha_id':5,'end_at':'2101/01/01 00:00:00',"
             "'type':'GachaAppearanceCondition::Comeback'},{'gacha_id':6}]}"));
    const int64_t now = Clock::wallSeconds();
    const int64_t end = UtilityForDateTime::timeStrToSecond("2101/01/01 00:00:00");
    // The end itself still belongs to the period; one second later there is no such gacha, told as
    // 0.
    EXPECT_EQ(offers.getCurrentComebackGashaId(end), 5);
    EXPECT_EQ(offers.getCurrentComebackGashaId(end + 1), 0);
    EXPECT_EQ(offers.getUserUniqueGashaTypeWithinPeriod(5, now), offers.GASHA_TYPE_COMEBACK);
    // For one gacha the first entry counts, even if it is over, while the most recent end is the
    // latest among the entries.
    EXPECT_EQ(offers.getEndTimeSeconds(5),
              UtilityForDateTime::timeStrToSecond("2001/01/01 00:00:00"));
    EXPECT_EQ(offers.getMostRecentEndTimeSeconds(), end);
    std::vector<int64_t> ids;
    for (const MstGashaModel& gasha : offers.getAvailableRareGashaModels(now)) {
        ids.push_back(gasha.uniqueId);
    }
    // Gacha 5 needs a condition and has a running one, and 7 needs none. Gacha 6 drops out as its
    // condition has no end, and 8 because of its point.
    EXPECT_THAT(ids, ElementsAre(5, 7));
    offers.setData(nullptr);
    EXPECT_EQ(offers.getEndTimeSeconds(5), 0);
}

struct MilestoneTest : NewPlayer {
    MilestoneTest() { TutorialProgress::set(TutorialProgress::kAllDone); }

    // Signs in to an account of that age.
    void signIn(int64_t age) {
        server.answer("/users/mydata.json",
                      {200, R"({"current_user":{"id":1,"level":20},"user_created_at":)" +
                                std::to_string(Clock::wallSeconds() - age) + "}"});
        syncUserData();
        // Drops what the sign-in recorded, so that countEvents sees only what comes after it.
        phone.takeRecord();
    }
    int countEvents(const std::string& token) {
        return static_cast<int>(
            std::ranges::count(phone.takeRecord(), "attribution event: " + token));
    }
};

TEST_F(MilestoneTest, tellsEachMilestoneOnceInTheFirstWeek) {
    using Counts = RZAdTrackingCountManager;
    signIn(86400);
    Counts::addCountAndCheckAchievement(AD_TRACKING_RARE_GACHA, 55);
    EXPECT_EQ(countEvents("gasha1"), 0);
    // The total goes from 55 to 65 and then 66, yet the two calls send one event between them.
    Counts::addCountAndCheckAchievement(AD_TRACKING_RARE_GACHA, 10);
    Counts::addCountAndCheckAchievement(AD_TRACKING_RARE_GACHA, 1);
    EXPECT_EQ(countEvents("gasha1"), 1);
    Counts::checkAchievement(AD_TRACKING_LEVEL, 12);
    Counts::checkAchievement(AD_TRACKING_LEVEL, 11);
    Counts::checkAchievement(AD_TRACKING_LEVEL, 13);
    EXPECT_EQ(countEvents("level1"), 1);

    TutorialProgress::set(1);
    Counts::addCountAndCheckAchievement(AD_TRACKING_PLAY_QUEST, 4);
    TutorialProgress::set(TutorialProgress::kAllDone);
    // At 8 days the first week is over, so the quests added next report nothing.
    signIn(8 * 86400);
    Counts::addCountAndCheckAchievement(AD_TRACKING_PLAY_QUEST, 4);
    EXPECT_EQ(countEvents("quest1"), 0);
}

}  // namespace
