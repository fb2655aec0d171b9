/*
 * Covers the records of how far a player has got, from the player's own row over quests, decks and
 * rankings to small state rows. Tests write master data into its tables, import the player's rows
 * as JSON and check the answers that join the two. Models differ in whether a missing field keeps
 * its value or falls back. Two tests make a table unreadable for one scope, to check that a failed
 * read isn't taken for an empty table or remembered.
 */
#include <gtest/gtest.h>

#include "db/device/DeviceDatabase.h"
#include "db/master/MstEvent.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/master/MstFellowRank.h"
#include "db/master/MstMapGameOpen.h"
#include "db/master/MstQuest.h"
#include "db/master/MstTrialDeck.h"
#include "db/models/AccountCache.h"
#include "db/models/user/InitialDownloadModel.h"
#include "db/models/user/MigrationStateModel.h"
#include "db/models/user/SettingAchievementModel.h"
#include "db/models/user/TutorialModel.h"
#include "db/models/user/UserAchievementsModel.h"
#include "db/models/user/UserDeckModel.h"
#include "db/models/user/UserErrandModel.h"
#include "db/models/user/UserFellowRankModel.h"
#include "db/models/user/UserMapGameLibraryModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "db/models/user/UserMissionModel.h"
#include "db/models/user/UserModel.h"
#include "db/models/user/UserQuestModel.h"
#include "db/models/user/UserScenarioModel.h"
#include "db/models/user/UserTimeLimitEventModel.h"
#include "db/models/user/UserZurovezEraroDeckModel.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/UtilityForDateTime.h"
#include "litesql/DataSource.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterTest.h"
#include "tests/kit/UnreadableTable.h"

namespace {

using litesql::select;

class ProgressTest : public MasterTest {};

TEST_F(ProgressTest, keepsOneRecordOfThePlayer) {
    // Without a row the answers are those for a new player: deck 1 and a full synchronisation.
    EXPECT_EQ(UserModel::getActiveDeckNo(), 1);
    EXPECT_TRUE(UserModel::isFullSync());
    UserModel self = UserModel::getSelf();
    self.vinclaStaminaRecoveryItemNum = 4;
    self.setData(
        Json("{'id':5,'code':'abc','nickname':'Ann','full_sync_enabled':1,"
             "'stamina_recovered_at_sec':1700000000,"
             "'sns_campaign_daily_finished_position_ids_json':'[3,1,null,3]'}"));
    self.update();
    UserModel::setActiveDeckNo(3);
    // Reads the row again, because setActiveDeckNo() wrote to the table and not to this copy.
    self = UserModel::getSelf();
    // What this object leaves out goes two ways: the code stays, while the recovery time and the
    // full-sync setting fall back. The new id changes the one row and adds no second.
    self.setData(Json("{'id':6}"));
    self.update();

    self = UserModel::getSelf();
    EXPECT_EQ(select<UserModel>().count(), 1);
    EXPECT_EQ(self.userId, 6);
    EXPECT_EQ(self.code, "abc");
    EXPECT_EQ(self.activeDeckNo, 3);
    EXPECT_EQ(self.vinclaStaminaRecoveryItemNum, 4);
    EXPECT_EQ(self.staminaRecoveredAt->timeStamp(), UtilityForDateTime::getUnsetTime());
    EXPECT_FALSE(UserModel::isFullSync());
}

TEST_F(ProgressTest, takesNobodyForANewPlayerSinceHisRowCannotBeRead) {
    UserModel::change(&UserModel::code, "123");
    {
        const ExpectedErrors errors("UserModel");
        const UnreadableTable table("User_");
        // While the table can't be read, asking for the deck throws, setting it gives up without
        // throwing, and the code comes out empty. None of this may reach the row: afterwards the
        // deck is still 1 and the code 123.
        EXPECT_THROW(UserModel::getActiveDeckNo(), litesql::Except);
        UserModel::setActiveDeckNo(2);
        EXPECT_EQ(UserModel::getCode(), "");
    }
    EXPECT_EQ(UserModel::getActiveDeckNo(), 1);
    EXPECT_EQ(UserModel::getCode(), "123");
}

class QuestProgressTest : public ProgressTest {
protected:
    QuestProgressTest() {
        Clock::hold(lussetBase::util::LTDateTime(2024, 5, 10, 9, 0, 0).timeStamp() * 1'000'000);
    }

    static void addQuest(int area, int quest, int clearLimit = -1, bool isRepeatable = false) {
        masterdb3::MstQuest master;
        master.areaId = area;
        master.questId = quest;
        master.clearLimit = clearLimit;
        master.repeatable = isRepeatable;
        master.update();
    }
    static void play(int quest, int tries, int clears, const std::string& more = "") {
        UserQuestModel::insertFromJson(
            Json("{'quest_id':" + std::to_string(quest) + ",'counter':" + std::to_string(tries) +
                 ",'clear_counter':" + std::to_string(clears) + more + "}"));
    }
};

TEST_F(QuestProgressTest, countsTriesAndClears) {
    addQuest(3, 30);
    addQuest(10, 101, -1, true);
    addQuest(10, 105, -1, true);
    addQuest(10, 106, -1, true);
    addQuest(12, 120);
    play(30, 2, 0);
    // The last clears of 101 and 105 lie one second apart around midnight. Today is 10 May, so the
    // 2 clears of 101 belong to yesterday and count as 0, while 105 keeps its 2.
    play(101, 5, 5, ",'clear_counter_per_day':2,'last_cleared_started_at':'2024/05/09 23:59:59'");
    play(105, 5, 5, ",'clear_counter_per_day':2,'last_cleared_started_at':'2024/05/10 00:00:00'");
    play(106, 1, 0, ",'clear_counter_per_day':2,'last_cleared_started_at':'2024/05/10 00:00:00'");
    play(120, 1, 1);
    // The object names no area and no master row gives one yet, so the quest isn't found under
    // area 13 until findAreas() has run.
    play(999, 1, 1);
    EXPECT_FALSE(UserQuestModel::isClearQuest({13, 999}));
    addQuest(13, 999);  // came with newer master data
    UserQuestModel::findAreas();
    EXPECT_TRUE(UserQuestModel::isClearQuest({13, 999}));
    EXPECT_TRUE(UserQuestModel::isTriedAndNotCleared({3, 30}));
    EXPECT_FALSE(UserQuestModel::isTriedAndNotCleared({12, 120}));
    EXPECT_FALSE(UserQuestModel::isClearQuest({3, 30}));
    EXPECT_TRUE(UserQuestModel::isClearQuest({12, 120}));
    EXPECT_EQ(UserQuestModel::getClearCountQuest({10, 101}, Clock::wallSeconds()), 0);
    EXPECT_EQ(UserQuestModel::getClearCountQuest({10, 105}, Clock::wallSeconds()), 2);
    // 106 has a daily count for today but no clear in total, which gives 0. 120 isn't repeatable
    // and gives its total.
    EXPECT_EQ(UserQuestModel::getClearCountQuest({10, 106}, Clock::wallSeconds()), 0);
    EXPECT_EQ(UserQuestModel::getClearCountQuest({12, 120}, Clock::wallSeconds()), 1);
    // Of the cleared quests not past area 11, the last is 105: 106 has no clear and 120 lies in
    // area 12. Up to area 9 there is only quest 30, which wasn't cleared, so nothing comes back.
    EXPECT_EQ(UserQuestModel::createAdvanceClearedUserQuest(11)->questId, 105);
    EXPECT_FALSE(UserQuestModel::createAdvanceClearedUserQuest(9));

    // Of the three quests of boss 1, 101 and 105 are cleared. Boss 2 stays untried although 120 is
    // cleared, because area 12 isn't among those asked for, and 7 has no row.
    const auto bosses =
        UserQuestModel::getBossClearInfos({3, 10}, {{1, {30, 101, 105}}, {2, {120, 7}}});
    EXPECT_EQ(bosses.at(1).questCount, 3);
    EXPECT_EQ(bosses.at(1).clearedCount, 2);
    EXPECT_FALSE(bosses.at(1).isUntried);
    EXPECT_TRUE(bosses.at(2).isUntried);
}

TEST_F(QuestProgressTest, remembersTheDeckOfTheLastClear) {
    UserQuestModel::setClearedDeck({3, 30}, "");
    EXPECT_FALSE(UserQuestModel::isExistClearedDeck({3, 30}));
    UserQuestModel::setClearedDeck({3, 30}, "{}");
    EXPECT_TRUE(UserQuestModel::isExistClearedDeck(30));
    EXPECT_EQ(select<UserQuestModel>().count(), 1);

    addQuest(6000, 1, 5);
    addQuest(6000, 2, 3);
    addQuest(6000, 3);
    addQuest(6000, 4);
    masterdb8::MstTrialDeck trial;
    trial.questId = 3;
    trial.update();
    masterdb3::MstEventQuestRelation relation;
    relation.questId = 4;
    relation.eventId = 9;
    relation.update();
    masterdb3::MstEvent event;
    event.eventId = 9;
    event.clearLimit = 1;
    event.update();
    // Area 5000 needs no master row, while quest 8 of area 6000 is refused without one. In area
    // 6000 a clear limit of 5 is enough and 3 is not. Quest 3 has a trial deck and quest 4 an
    // event with a limit of 1, and both are refused.
    const std::pair<std::pair<int, int>, bool> cases[] = {
        {{6000, 1}, true},  {{5000, 1}, true},  {{6003, 1}, false}, {{6000, 2}, false},
        {{6000, 3}, false}, {{6000, 4}, false}, {{6000, 8}, false}};
    for (const auto& [quest, isEnabled] : cases) {
        EXPECT_EQ(UserQuestModel::isEnabledLastClearedDeck({quest.first, quest.second}), isEnabled)
            << quest.first << " " << quest.second;
    }
}

TEST_F(ProgressTest, mergesMissionsAndErrands) {
    UserMissionModel::updateOrInsertFromJson(Json("{'counter':5}"));
    UserMissionModel::updateOrInsertFromJson(Json("{'mission_id':3,'counter':5,'total':9}"));
    // This object doesn't give the counter, and the row falls back to -1 instead of keeping 5. The
    // first object has no mission_id and leaves no row.
    UserMissionModel::updateOrInsertFromJson(Json("{'mission_id':3,'total':9}"));
    EXPECT_EQ(select<UserMissionModel>().one().counter, -1);

    // A missing bonus_received_at means that the bonus was received, an explicit null that it
    // wasn't.
    UserErrandModel::insertFromJson(Json("{'id':18446744073709551615}"));
    UserErrandModel errand = select<UserErrandModel>().one();
    EXPECT_TRUE(errand.bonusReceived);
    errand.updateValue(Json("{'id':18446744073709551615,'bonus_received_at':null}"));
    errand.update();
    EXPECT_FALSE(select<UserErrandModel>().one().bonusReceived);

    EXPECT_FALSE(UserTimeLimitEventModel::isAlreadyStarted(12));
    UserTimeLimitEventModel::saveFromJSON(Json("null"));
    // Both starts belong to schedule 12, so the second replaces the first in the same row.
    for (const char* start : {"2024/05/10 00:00:00", "2024/05/10 00:00:01"}) {
        UserTimeLimitEventModel::saveFromJSON(
            Json("{'event_schedule_id':12,'start_at':'" + std::string(start) + "'}"));
    }
    EXPECT_EQ(UserTimeLimitEventModel::getStartedTime(12),
              UtilityForDateTime::timeStrToSecond("2024/05/10 00:00:01"));
    EXPECT_EQ(select<UserTimeLimitEventModel>().count(), 1);

    UserScenarioModel::insertFromJson(Json("{'scenario_id':8}"));
    for (const int id : {8, 3, 8}) {
        UserScenarioModel::readScenario(id);
    }
    UserScenarioModel::insertFromJson(Json("{'scenario_id':8}"));
    // Importing or reading scenario 8 again adds no second entry. The ids come in the order they
    // were first stored and aren't sorted.
    EXPECT_EQ(UserScenarioModel::getAllReadScenarioId(), (std::vector<int64_t>{8, 3}));
}

TEST_F(ProgressTest, storesOnlyOccupiedSlotsOfDecks) {
    // The id 0 stands for an empty slot. It gets no row but keeps its number, so the third slot is
    // stored as seqNo 3. Both decks have number 1, and only their type keeps the second from being
    // deleted with the first.
    const UserDeckModel::Slot slots[] = {{11}, {0}, {13, 14, 2}};
    UserDeckModel::insert(UserDeckModel::Normal, 1, slots, 70, true);
    UserDeckModel::insert(UserDeckModel::Vincla, 1, slots, 70, true);
    UserDeckModel::deleteAll(UserDeckModel::Normal);
    const auto rows = select<UserDeckModel>().all();
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[1].seqNo, 3);
    EXPECT_EQ(rows[1].uniqueSupportId, 14u);
    EXPECT_EQ(select<korveldb::UserDeckShip>().one().uniqueId, 70u);

    // Indexes 4 and 5 are filled and become positions 5 and 6. The last argument of insert() is an
    // index too: 5 makes the character at position 6 the leader, and -1 leaves the deck without
    // one.
    const UserZurovezEraroDeckModel::Slot arena[8] = {{}, {}, {}, {}, {5}, {6}, {}, {}};
    UserZurovezEraroDeckModel::insert(19, arena, 5);
    UserZurovezEraroDeckModel::insert(43, arena, -1);
    std::string found;
    for (const auto& row : select<UserZurovezEraroDeckModel>().all()) {
        found += std::to_string(row.deckNo) + "/" + std::to_string(row.charaPos) + "/" +
                 std::to_string(row.charaType) + (row.isGpLeader ? "* " : " ");
    }
    EXPECT_EQ(found, "19/5/1 19/6/2* 43/5/1 43/6/2 ");
}

TEST_F(ProgressTest, ranksFriendsByScore) {
    masterdb9::MstFellowRank master;
    // Only ranking 2 gets a master row, which puts the lowest score first. Ranking 1 has none and
    // puts the highest first.
    master.serverId = 2;
    master.ascSort = true;
    master.update();
    UserModel self;
    self.userId = 4;
    self.update();

    const auto enter = [](int id, int ranking, int score) {
        UserFellowRankModel::updateOrInsertFromJson(Json(
            "{'id':" + std::to_string(10 * ranking + id) + ",'user_id':" + std::to_string(id) +
            ",'fellow_rank_id':" + std::to_string(ranking) + ",'score':" + std::to_string(score) +
            ",'daily_scores':{'20240103':30,'20240101':50}}"));
    };
    for (const int ranking : {1, 2}) {
        // Equal scores share a rank and leave no gap after it: 900, 900, 700, 500 give 1, 1, 2, 3.
        // User 2 enters before user 1, yet among equals the lower user id is listed first.
        enter(2, ranking, 900);
        enter(1, ranking, 900);
        enter(3, ranking, 700);
        enter(4, ranking, 500);
    }
    EXPECT_EQ(UserFellowRankModel::getSelfFellowRank(1)->rank, 3);
    enter(4, 1, 800);
    EXPECT_EQ(UserFellowRankModel::getSelfFellowRank(1)->rank, 2);
    EXPECT_EQ(UserFellowRankModel::getSelfFellowRank(2)->rank, 1);
    EXPECT_EQ(UserFellowRankModel::getFellowRanks(1).ranks()[0].userId, 1);
    EXPECT_FALSE(UserFellowRankModel::getSelfFellowRank(3));

    // The player's own stored 800 is left out. Against 900, 900 and 700, a score of 700 ties for
    // rank 2 and 600 gets 3; counting the 800 would push both down by one.
    const std::pair<int, int> cases[] = {{950, 1}, {900, 1}, {850, 2}, {700, 2}, {600, 3}};
    for (const auto& [score, rank] : cases) {
        EXPECT_EQ(UserFellowRankModel::getSelfRankByScore(1, score), rank) << score;
    }

    const FellowRank entry = *UserFellowRankModel::getSelfFellowRank(1);
    // The best day gives 50, and the latest day gives 30 although it's listed first. That 30 is
    // today's score up to the last second of 3 January and 0 from midnight on.
    EXPECT_EQ(entry.totalHighScore, 50);
    EXPECT_EQ(entry.latestHighScore, 30);
    const int64_t night = UtilityForDateTime::timeStrToSecond("2024/01/03 23:59:59");
    EXPECT_EQ(entry.getTodayHighScore(night), 30);
    EXPECT_EQ(entry.getTodayHighScore(night + 1), 0);

    UserFellowRankModel::setSyncState(UserFellowRankModel::SYNC_STATE_SYNCED);
    {
        const UnreadableTable table("UserFellowRank_");
        // An entry was found above, so an empty answer here would wrongly say that the player
        // isn't ranked. The failure isn't remembered, and the next call finds the entry again.
        EXPECT_THROW(UserFellowRankModel::getSelfFellowRank(1), litesql::Except);
    }
    EXPECT_TRUE(UserFellowRankModel::getSelfFellowRank(1));
}

TEST_F(ProgressTest, opensBoardsAfterThoseTheyRequire) {
    masterdb5::MstMapGameOpen open;
    open.mapGameEventId = 7;
    open.mapGameId = 3;
    open.requiredMapGameIdsJson = "[1,2]";
    open.update();
    // Board 4 has no opening rule and is open. Board 3 requires 1 and 2, and the loop asks before
    // each insert, so clearing board 1 alone is seen not to be enough.
    EXPECT_TRUE(UserMapGameLibraryModel::isOpenMapGame(7, 4));
    for (const char* board : {"1", "2"}) {
        EXPECT_FALSE(UserMapGameLibraryModel::isOpenMapGame(7, 3));
        UserMapGameLibraryModel::insertFromJson(Json(
            "{'map_game_event_id':7,'clear_counter':1,'map_game_id':" + std::string(board) + "}"));
    }
    EXPECT_TRUE(UserMapGameLibraryModel::isOpenMapGame(7, 3));
    EXPECT_TRUE(UserMapGameLibraryModel::isNewMapGame(7, 1));
    EXPECT_TRUE(UserMapGameLibraryModel::hasUserMapGameClearHistory(7));
    EXPECT_FALSE(UserMapGameLibraryModel::hasUserMapGameClearHistory(8));

    UserMapGameModel self = UserMapGameModel::getSelf();
    // The doubled 5 is kept once. The text is compared exactly, because the column holds the list
    // wrapped in an object and not as a bare array.
    self.addUsedCharacterIds({5, 5, 7});
    self.addKnockoutBossId(3);
    self.update();
    self = UserMapGameModel::getSelf();
    EXPECT_EQ(self.usedCharacterIdsJson, "{\"dummy_key\":[5,7]}");
    EXPECT_EQ(self.getUsedCharacterIds(), (UserMapGameModel::Ids{5, 7}));
    EXPECT_TRUE(self.getKnockoutBossOnTheWayIds().empty());
}

TEST_F(ProgressTest, makesSingleRowsAtFirstUse) {
    EXPECT_EQ(InitialDownloadModel::getFirstDownloadState(), 0);
    // Counting taps also moves the state from 0 to 1. Setting the state later must not lose the 7
    // taps, as both share one row.
    InitialDownloadModel::updateTapCount(7);
    EXPECT_EQ(InitialDownloadModel::getFirstDownloadState(), 1);
    InitialDownloadModel::updateFirstDownloadState(InitialDownloadModel::FIRST_DOWNLOAD_FINISHED);
    EXPECT_EQ(InitialDownloadModel::getTapCount(), 7);

    EXPECT_FALSE(TutorialModel::getRow().isShipTutorialEnd);
    EXPECT_EQ(TutorialModel::getRow().gashaId, 2);
    EXPECT_EQ(select<TutorialModel>().count(), 1);

    auto title = SettingAchievementModel::getSetting();
    title.achievementFront = 9;
    title.update();
    EXPECT_EQ(SettingAchievementModel::getSetting().achievementFront, 9);
    SettingAchievementModel::resetSetting();
    EXPECT_EQ(SettingAchievementModel::getSetting().achievementFront, 1);
    EXPECT_EQ(select<SettingAchievementModel>().count(), 1);

    // The migration state is kept in the device database and not in the player's, so that one has
    // to be open before the first question.
    m_player.open<devicedb::DeviceDatabase>("device.db");
    EXPECT_FALSE(MigrationStateModel::getState());
    MigrationStateModel::setState(MigrationStateModel::MIGRATION_STATE_MIGRATING);
    EXPECT_TRUE(MigrationStateModel::getState());
    MigrationStateModel::setState(MigrationStateModel::MIGRATION_STATE_NORMAL);
    EXPECT_FALSE(MigrationStateModel::getState());
    EXPECT_EQ(select<MigrationStateModel>().count(), 1);
}

}  // namespace
