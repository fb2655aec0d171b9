/*
 * These tests replay the download of a player's tables page by page and compare text dumps of the
 * whole database, to show that a run broken off leaves its tables marked as unclean and that a
 * later full run ends with the same contents. A table gets its sync mark only after its last page,
 * so the mark depends on the number of pages asked for. The last two tests drive the sync state
 * directly, without pages.
 */
#include <gtest/gtest.h>

#include "db/models/PageImport.h"
#include "db/models/user/FriendModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserDeckModel.h"
#include "db/models/user/UserMissionModel.h"
#include "db/models/user/UserModel.h"
#include "db/models/user/UserShipModel.h"
#include "litesql/Statement.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterTest.h"

namespace {

constexpr int kPages = 5;
constexpr int kPerPage = 100;

// The same player at each call.
Json page(int page, const std::string& idName, const std::string& more) {
    // Ids start at 1 and run on across pages: page 0 holds 1 to 100 and page 4 holds 401 to 500.
    // The size check puts a comma before each object but the first.
    std::string json = "[";
    for (int i = page * kPerPage; i < (page + 1) * kPerPage; ++i) {
        json +=
            (json.size() > 1 ? ",{'" : "{'") + idName + "':" + std::to_string(i + 1) + more + "}";
    }
    return Json(json + "]");
}

class SynchronisationTest : public MasterTest {
protected:
    template <class Model>
    static bool download(const std::string& idName, const std::string& more, int pages) {
        for (int i = 0; i < pages; ++i) {
            // Page 0 alone is passed as the first one, which tells the import that a new download
            // begins.
            EXPECT_TRUE(importPage<Model>(page(i, idName, more), i == 0));
        }
        // With fewer pages the caller leaves the sync mark alone, just as when the connection
        // breaks.
        return pages == kPages;
    }

    // The given number of pages of each table; the rest never arrives.
    static void synchronise(int pages) {
        UserModel self = UserModel::getSelf();
        self.setData(Json("{'id':5,'nickname':'Ann','level':70}"));
        self.update();
        const int64_t now = Clock::wallSeconds();
        if (download<UserCharacterModel>("id", ",'character_id':7,'option_skill_1_id':3", pages)) {
            UserCharacterModel::setLastSyncTimestamp(now);
        }
        if (download<UserShipModel>("id", ",'ship_id':2", pages)) {
            UserShipModel::setLastSyncTimestamp(now);
        }
        if (download<UserMissionModel>("mission_id", ",'counter':1,'total':4", pages)) {
            UserMissionModel::setLastSyncTimestamp(now);
        }
        // Friends have a state instead of a timestamp. It is reset before the first page, so a
        // download that breaks off still leaves them in need of a sync.
        FriendModel::setSyncState(FriendModel::SYNC_STATE::NotSynced);
        if (download<FriendModel>("user_id", ",'user_character':{'id':9}", pages)) {
            FriendModel::setSyncState(FriendModel::SYNC_STATE::Synced);
        }
        // Deleting and inserting the decks share one transaction, so the player can't end up with
        // the old decks gone and no new ones.
        litesql::Transaction transaction(korveldb::KorvelDatabase::current.get());
        UserDeckModel::deleteAll();
        const UserDeckModel::Slot slots[] = {{1}, {2}, {3}};
        UserDeckModel::insert(UserDeckModel::Normal, 1, slots, 1, false);
        transaction.commit();
    }

    static bool isClean() {
        return UserCharacterModel::isClean() && UserShipModel::isClean() &&
               UserMissionModel::isClean() && !FriendModel::isNeedSync();
    }

    // Every value of every row.
    static std::string contents() {
        std::string text;
        // The tables come from the schema, so a new table joins the comparison by itself. The
        // queries name no order, so the order in which rows come back is compared too.
        for (const auto& item : korveldb::KorvelDatabase::current->getSchema()) {
            if (item.type == std::string_view("table")) {
                litesql::Statement rows(*korveldb::KorvelDatabase::current,
                                        std::string("SELECT * FROM ") + item.name);
                while (rows.step()) {
                    for (int column = 0; column < rows.row().size(); ++column) {
                        text += rows.row().text(column) + "|";
                    }
                    text += '\n';
                }
            }
        }
        return text;
    }

    PlayerDatabase m_player;
};

TEST_F(SynchronisationTest, endsTheSameHoweverOftenItWasBrokenOff) {
    synchronise(kPages);
    EXPECT_TRUE(isClean());
    const std::string expected = contents();
    EXPECT_EQ(litesql::select<UserCharacterModel>().count(), kPages * kPerPage);
    // A second full run over the same data must replace rows, not add to the 500 that are there.
    synchronise(kPages);
    EXPECT_EQ(contents(), expected);

    // Runs of 1 to 4 pages stop partway. Each is followed by a full run, which has to repair
    // whatever the short one left behind.
    for (int pages = 1; pages < kPages; ++pages) {
        synchronise(pages);
        EXPECT_FALSE(isClean()) << pages;
        EXPECT_FALSE(UserCharacterModel::isClean()) << pages;
        synchronise(kPages);
        EXPECT_TRUE(isClean()) << pages;
        EXPECT_EQ(contents(), expected) << pages;
    }
}

TEST_F(SynchronisationTest, takesAPageWholeOrNotAtAll) {
    synchronise(kPages);
    const std::string expected = contents();
    EXPECT_FALSE(importPage<UserShipModel>(nullptr, true));
    // The trigger refuses mission 50, which sits in the middle of page 0 with its ids 1 to 100.
    // The missions before it have then already been handled, and the unchanged dump shows that
    // their changes were taken back.
    korveldb::KorvelDatabase::current->execute(
        "CREATE TRIGGER refuse BEFORE INSERT ON UserMission_ WHEN NEW.missionId_ = 50 "
        "BEGIN SELECT RAISE(ABORT, 'refused'); END");
    EXPECT_THROW(importPage<UserMissionModel>(page(0, "mission_id", ""), true), litesql::SQLError);
    EXPECT_EQ(contents(), expected);
}

TEST_F(SynchronisationTest, notesOnAFullDiskThatATableIsDirty) {
    const ExpectedErrors errors("SyncState");
    UserShipModel::setLastSyncTimestamp(1);
    // The trigger stands in for a full disk: every update of the state table fails. setDirty must
    // get through this without throwing and remember what it could not write.
    korveldb::KorvelDatabase::current->execute(
        "CREATE TRIGGER full BEFORE UPDATE ON TableSyncState_ BEGIN SELECT RAISE(ABORT, ''); END");
    UserShipModel::setDirty();
    korveldb::KorvelDatabase::current->execute("DROP TRIGGER full");
    // With the trigger gone, the remembered mark is written now. Without this step the table would
    // still look clean from the timestamp set at the start.
    SyncState::takeOverUnnoted();
    EXPECT_FALSE(UserShipModel::isClean());
}

TEST_F(SynchronisationTest, countsOpenUpdatesOfATable) {
    using Model = UserShipModel;
    Model::beginUpdate();
    Model::setDirty();
    EXPECT_FALSE(Model::isClean());
    EXPECT_EQ(Model::getLastSyncTimestamp(), 0);
    // A new timestamp replaces the 0 that setDirty had left.
    Model::setLastSyncTimestamp(77);
    EXPECT_EQ(Model::getLastSyncTimestamp(), 77);

    Model::beginUpdate();
    Model::beginUpdate();
    // The test has called beginUpdate three times so far. One endUpdate isn't enough to make the
    // table clean; after three of them it is.
    Model::endUpdate();
    EXPECT_FALSE(Model::isClean());
    Model::endUpdate();
    Model::endUpdate();
    EXPECT_TRUE(Model::isClean());

    // Ending an update doesn't clear a dirty mark, even when no other update is open. It takes a
    // new timestamp, set below. The state belongs to one table, so the characters, which were not
    // synced, are unclean all along.
    Model::setDirty();
    Model::beginUpdate();
    Model::endUpdate();
    EXPECT_FALSE(Model::isClean());
    EXPECT_FALSE(UserCharacterModel::isClean());
    Model::setLastSyncTimestamp(78);
    EXPECT_TRUE(Model::isClean());
}

}  // namespace
