/*
 * Checks how replies about errands turn into news for the player: errands that have opened, a
 * grade that is completed and gifts. takeReply compares a reply with the progress already stored,
 * so something finished earlier is not news again. What it finds is kept until
 * clearNewUnlockedErrands says that it has been told. A whole list fetched through UserDataSync
 * goes into the same manager.
 */
#include "data/errand/UserErrandDataManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/quest/QuestDataManager.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserDataSync.h"
#include "db/models/master/home/MstErrandGroupModel.h"
#include "db/models/master/home/MstErrandModel.h"
#include "db/models/user/UserErrandModel.h"
#include "litesql/DataSource.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct UserErrandDataManagerTest : NewPlayer {
    UserErrandDataManagerTest() {
        // Groups 1 to 5 are open and lead from the rookie grade to the challenge. Group 6 ended at
        // second 2, so its errands must not be announced.
        addRows<MstErrandGroupModel>("serverId, gloupType, startAt, endAt",
                                     "(1, 'ErrandGroup::Rookie::Normal', 1, 253402214400),"
                                     "(2, 'ErrandGroup::Rookie::Steady', 1, 253402214400),"
                                     "(3, 'ErrandGroup::Middle', 1, 253402214400),"
                                     "(4, 'ErrandGroup::Master', 1, 253402214400),"
                                     "(5, 'ErrandGroup::Challenge', 1, 253402214400),"
                                     "(6, 'ErrandGroup::Rookie::Normal', 1, 2)");
        // Errand 10 needs a counter of 3 and leads to 21 and 22, which lie in two groups of one
        // grade. Likewise 40 leads to 41, 50 to 59, and 60 to 61 in the group that is over.
        addRows<MstErrandModel>("serverId, serverParentErrandId, errandGroupId, errandType, total",
                                "(10, -1, 1, '', 3), (21, 10, 1, '', 1), (22, 10, 2, '', 1),"
                                "(30, -1, 3, '', 1), (40, -1, 4, '', 1), (41, 40, 4, '', 1),"
                                "(50, -1, 5, '', 1), (59, 50, 5, 'Errand::ClearStatus', 1),"
                                "(60, -1, 6, '', 1), (61, 60, 6, '', 1)");
    }

    void take(const std::string& userErrands) {
        errands.takeReply(Json("{'user_errands':" + userErrands + "}"), false);
    }

    MasterDatabases master;
    UserErrandDataManager& errands = UserErrandDataManager::getInstance();
};

TEST_F(UserErrandDataManagerTest, opensTheErrandsAfterAFinishedOne) {
    // 2 of 3 isn't finished: nothing opens, and the quest below stays shut until the counter
    // reaches 3.
    take("[{'id':1,'errand_id':10,'counter':2,'total':3}]");
    EXPECT_EQ(errands.getNewUnlockedErrands().grade, ERRAND_GRADE_NONE);
    masterdb3::MstQuest quest;
    quest.rookieErrandProgressLimit = 10;
    EXPECT_FALSE(QuestDataManager::isQuestRookieErrandProgressOk(quest));
    const std::string finished =
        "[{'id':1,'errand_id':10,'counter':3,'total':3},"
        "{'id':2,'errand_id':60,'counter':1,'total':1}]";
    take(finished);
    EXPECT_EQ(errands.getNewUnlockedErrands().grade, ERRAND_GRADE_ROOKIE);
    // Errand 60 is finished too, but its group is over, so 61 is missing here and 60 among the
    // parents. Its progress is stored all the same, hence the two rows.
    EXPECT_THAT(errands.getNewUnlockedErrands().errandIds, ElementsAre(21, 22));
    EXPECT_THAT(errands.getFinishedParentErrands(), ElementsAre(10));
    EXPECT_TRUE(QuestDataManager::isQuestRookieErrandProgressOk(quest));
    EXPECT_EQ(litesql::select<UserErrandModel>().count(), 2);

    errands.clearNewUnlockedErrands();
    // The stored rows already have both errands finished, so the same reply opens nothing.
    take(finished);
    EXPECT_THAT(errands.getNewUnlockedErrands().errandIds, IsEmpty());

    // 25 follows 23, 26 follows 24, and 28 follows 27.
    addRows<MstErrandModel>("serverId, serverParentErrandId, errandGroupId, errandType, total",
                            "(25, 23, 1, '', 1), (26, 24, 1, '', 1), (23, -1, 1, '', 1),"
                            "(24, -1, 1, '', 1), (27, -1, 1, '', 1), (28, 27, 1, '', 1)");
    take(
        "[{'id':4,'errand_id':24,'counter':1,'total':1},"
        "{'id':3,'errand_id':23,'counter':1,'total':1}]");
    // Another reply comes before a screen has told of them.
    take("[{'id':5,'errand_id':27,'counter':1,'total':1}]");
    // The order is that of the replies, not of the ids: 24 was named before 23, so 26 precedes 25.
    // 28 joins the end, as nothing cleared the list in between.
    EXPECT_THAT(errands.getNewUnlockedErrands().errandIds, ElementsAre(26, 25, 28));
}

TEST_F(UserErrandDataManagerTest, tellsWhichGradeAReplyCompletes) {
    // The next group tells which grade is completed, namely the one before it, and which one
    // opens. The ids are those of the opened errands that wait for no other.
    struct Case {
        const char* reply;
        ERRAND_GRADE completed;
        ERRAND_GRADE opened;
        std::vector<int64_t> errandIds;
    };
    // Group 4 is the master grade, so the middle one is completed and 40 opens, while 41 waits for
    // it. Group 1 has no grade before it and tells nothing. In the fourth case the finished 59
    // ends the challenge and outweighs the group named beside it. The last reply has no list of
    // errands, so its group is not looked at.
    const Case cases[] = {
        {"{'next_errand_group_id':4,'user_errands':[]}",
         ERRAND_GRADE_MIDDLE,
         ERRAND_GRADE_MASTER,
         {40}},
        {"{'next_errand_group_id':1,'user_errands':[]}", ERRAND_GRADE_NONE, ERRAND_GRADE_NONE, {}},
        {"{'next_errand_group_id':5,'user_errands':[]}",
         ERRAND_GRADE_MASTER,
         ERRAND_GRADE_CHALLENGE,
         {50}},
        {"{'next_errand_group_id':4,'user_errands':[{'errand_id':59,'finished':true}]}",
         ERRAND_GRADE_CHALLENGE,
         ERRAND_GRADE_NONE,
         {}},
        {"{'next_errand_group_id':4}", ERRAND_GRADE_NONE, ERRAND_GRADE_NONE, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.reply);
        // A completed grade is kept until it is cleared, so the case before would show in this
        // one.
        errands.clearNewUnlockedErrands();
        errands.takeReply(Json(c.reply), false);
        EXPECT_EQ(errands.getCompletedErrandGrade(), c.completed);
        EXPECT_EQ(errands.getNewUnlockErrandGrade(), c.opened);
        EXPECT_EQ(errands.getNewUnlockedErrands().errandIds, c.errandIds);
    }
}

TEST_F(UserErrandDataManagerTest, endsTheLastGradeOnce) {
    const Json reply(
        "{'user_errands':[{'id':9,'errand_id':59,'counter':1,'total':1,'finished':true}]}");
    errands.takeReply(reply, false);
    EXPECT_EQ(errands.getCompletedErrandGrade(), ERRAND_GRADE_CHALLENGE);
    errands.takeReply(Json("{'user_errands':[]}"), false);
    EXPECT_EQ(errands.getCompletedErrandGrade(), ERRAND_GRADE_CHALLENGE);  // not told yet
    errands.clearNewUnlockedErrands();
    errands.takeReply(reply, false);
    // 59 is stored as finished since the first reply, so after the clearing it no longer completes
    // the grade.
    EXPECT_EQ(errands.getCompletedErrandGrade(), ERRAND_GRADE_NONE);
}

TEST_F(UserErrandDataManagerTest, takesTheWholeListWithItsGifts) {
    server.answer("/user_errands",
                  {200, R"({"user_errands":[{"id":1,"errand_id":10,"counter":3,"total":3}],)"
                        R"("finished_progress_errand_ids":[40,10,30],)"
                        R"("current_user":{"id":1,"login_term_level":5},)"
                        R"("errand_bonuses":{"10":[{"user_ship":{"ship_id":2}},{"other":{}}]}})"});
    const auto synchronise = [this](const AsyncCallback& done) {
        UserDataSync::syncUserErrands(agent, done);
    };
    EXPECT_EQ(run(synchronise), ASYNC_RESULT_SUCCESS);
    // Only errands that others wait for are kept, in order of their ids: 30 has none after it and
    // drops out of 40, 10, 30.
    EXPECT_THAT(errands.getFinishedParentErrands(), ElementsAre(10, 40));
    EXPECT_EQ(errands.getLoginTermLevel(), 5);
    // The ship is the one gift that can be recognised; the entry named other is left out and
    // doesn't spoil the rest.
    ASSERT_EQ(errands.getBonuses().size(), 1u);
    EXPECT_EQ(errands.getBonuses()[0].kind, QuestResult::REWARD_SHIP);
    errands.finish();
    EXPECT_TRUE(errands.isFinished());
    EXPECT_THAT(errands.getBonuses(), IsEmpty());
}

}  // namespace
