/*
 * Checks the book of errands that is built from master tables and the player's progress. Tests add
 * groups and errands as rows, call outdate so that the book is made from them, and report progress
 * through UserErrandDataManager as a server reply would. The book notices that progress without
 * another outdate. The clock is held on a Monday, because daily groups depend on the weekday.
 */
#include "data/errand/ErrandBook.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "db/master/MstErrandPriority.h"
#include "db/models/master/home/MstErrandBonusModel.h"
#include "db/models/master/home/MstErrandModel.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/UnreadableTable.h"

namespace {

using testing::ElementsAre;
using Group = MstErrandGroupModel;

constexpr int64_t kMondayNoonInJapan = 1'722'222'000;  // 2024-07-29 12:00

struct ErrandBookTest : NewPlayer {
    // The clock counts in microseconds, hence the factor. With Monday held, dayOfWeek 1 is today
    // and 2 is tomorrow.
    ErrandBookTest() { Clock::hold(kMondayNoonInJapan * 1'000'000); }

    void addGroup(int id, const char* type, int dayOfWeek = 0) {
        addRows<Group>("serverId, gloupType, startAt, endAt, dayOfWeek",
                       formatText("(%d, '%s', 1, 253402214400, %d)", id, type, dayOfWeek));
    }
    // With a gift, as each needs one.
    void addErrand(int id, int group, int parent = -1, int priority = 0,
                   const char* more = "0, 0, 0") {
        // A parent of -1 means that no other errand has to be finished first. The last three
        // columns come from one piece of text, so a test can set them together.
        addRows<MstErrandModel>(
            "serverId, errandGroupId, serverParentErrandId, total, popupPriority, minUserLevel, "
            "maxUserLevel",
            formatText("(%d, %d, %d, 1, %s)", id, group, parent, more));
        addRows<MstErrandBonusModel>("errandId, contentType, quantity",
                                     formatText("(%d, 'jewel', 1)", id));
        // Without a priority there is no row in that table at all, rather than a row with 0.
        if (priority > 0) {
            addRows<masterdb7::MstErrandPriority>("errandId, priority",
                                                  formatText("(%d, %d)", id, priority));
        }
    }
    void finish(const std::vector<int>& ids) {
        std::string rows;
        for (const int id : ids) {
            // A counter equal to the total is what finishes an errand. The errand's id serves as
            // the row's id too, so finishing it again meets the same row.
            rows += formatText("%s{'id':%d,'errand_id':%d,'counter':1,'total':1}",
                               rows.empty() ? "" : ",", id, id);
        }
        UserErrandDataManager::getInstance().takeReply(Json("{'user_errands':[" + rows + "]}"),
                                                       false);
    }
    std::vector<int64_t> picks() {
        std::vector<int64_t> ids;
        for (const Errand& errand : book.getPicks()) {
            ids.push_back(errand.id);
        }
        return ids;
    }

    MasterDatabases master;
    ErrandBook& book = ErrandBook::getInstance();
};

TEST_F(ErrandBookTest, canBeReadOnWhileItIsMadeAnew) {
    addGroup(1, Group::TYPE_ROOKIE_NORMAL);
    addErrand(10, 1);
    book.outdate();
    const Errand& errand = book.getGroups(Group::TYPE_ROOKIE_NORMAL).front().errands.front();
    // 25 hours lead into Tuesday, so the next call has to make the book anew. The reference taken
    // before must still be readable after that.
    Clock::advance(25 * 3600 * int64_t{1'000'000});
    EXPECT_FALSE(book.getGroups(Group::TYPE_ROOKIE_NORMAL).empty());
    EXPECT_EQ(errand.id, 10);
}

TEST_F(ErrandBookTest, leadsThroughTheGrades) {
    // With no errands at all the grade is the first one and the rate 0, so nothing is divided by
    // zero.
    EXPECT_EQ(book.getGrade(), ERRAND_GRADE_ROOKIE);
    EXPECT_EQ(book.getRate(ERRAND_GRADE_ROOKIE), 0);
    addGroup(1, Group::TYPE_ROOKIE_NORMAL);
    addGroup(2, Group::TYPE_ROOKIE_STEADY);
    addGroup(4, Group::TYPE_MASTER);
    for (const int id : {10, 11, 12}) {
        addErrand(id, id == 12 ? 2 : 1);
    }
    addErrand(40, 4);
    addErrand(41, 4);
    book.outdate();
    finish({10, 11});
    // Both rookie groups count together: 2 of 3 finished is 66, rounded down.
    EXPECT_EQ(book.getRate(ERRAND_GRADE_ROOKIE), 66);
    EXPECT_EQ(book.getGrade(), ERRAND_GRADE_ROOKIE);
    finish({12, 40});
    EXPECT_EQ(book.getGrade(), ERRAND_GRADE_MASTER);  // no middle ones
    EXPECT_EQ(book.getRate(ERRAND_GRADE_MASTER), 50);
}

TEST_F(ErrandBookTest, staysAsItWasWhileTheTableCannotBeRead) {
    addGroup(1, Group::TYPE_ROOKIE_NORMAL);
    addErrand(10, 1);
    book.outdate();
    finish({10});
    ASSERT_TRUE(book.find(10)->isFinished);
    // Makes the next find read the tables again instead of answering from the book it has.
    book.outdate();
    for (const char* const name : {"UserErrand_", "User_"}) {
        const UnreadableTable table(name);
        // The failure reaches the caller and doesn't pass for an empty book. Nor may it leave a
        // half-made one behind, which the check after the loop would find.
        EXPECT_THROW(book.find(10), litesql::Except) << name;
    }
    EXPECT_TRUE(book.find(10)->isFinished);
}

TEST_F(ErrandBookTest, picksTheMostUrgentOrOneOfEachKind) {
    addGroup(1, Group::TYPE_ROOKIE_NORMAL);
    addGroup(3, Group::TYPE_PANEL);
    addErrand(8, 1, -1, 10);
    addErrand(6, 1, -1, 10);
    addErrand(5, 1, -1, 20);
    addErrand(4, 1, 8, 1);  // opens after 8
    addErrand(30, 3, -1, 10);
    book.outdate();
    // The smallest priority goes first, and among equals the smallest id: 6 and 8 both have 10,
    // ahead of 5 with 20. Errand 4 has 1 but still waits for 8.
    EXPECT_THAT(picks(), ElementsAre(6));
    finish({8});
    EXPECT_THAT(picks(), ElementsAre(4));
    // Nothing with a priority is left open now, so the picks go by kind.
    finish({4, 5, 6, 30});

    addGroup(7, Group::TYPE_DAILY, 1);
    addGroup(9, Group::TYPE_DAILY, 2);
    addErrand(71, 7, -1, 0, "-1, 0, 0");
    addErrand(72, 7, -1, 0, "2, 0, 0");
    addErrand(91, 9, -1, 0, "9, 0, 0");  // tomorrow's
    book.outdate();
    // Both 71 and 72 are today's, and the popupPriority of 2 is taken over -1. The 9 of 91 doesn't
    // help it on a Monday.
    EXPECT_THAT(picks(), ElementsAre(72));
}

TEST_F(ErrandBookTest, leavesOutWhatIsntForThePlayer) {
    addGroup(1, Group::TYPE_DAILY, 1);
    addGroup(2, Group::TYPE_DAILY, 1);
    addErrand(10, 1, -1, 0, "0, 0, 5");
    addErrand(11, 1);
    addErrand(20, 2, -1, 0, "0, 3, 0");
    addRows<MstErrandModel>("serverId, errandGroupId, serverParentErrandId, total",
                            "(12, 1, -1, 1)");  // gives nothing
    book.outdate();
    // Errand 20 was the only one in group 2, and its level limits keep this player out. A group
    // left without errands is dropped as a whole.
    ASSERT_EQ(book.getGroups(Group::TYPE_DAILY).size(), 1u);
    EXPECT_EQ(book.getGroups(Group::TYPE_DAILY)[0].errands.size(), 1u);
    EXPECT_TRUE(book.find(11));
    EXPECT_FALSE(book.find(12));
}

}  // namespace
