/*
 * Checks the lookups behind quests, the colosseum, voyages, the run game, trails and lent teams
 * against small hand-written tables. Each test adds rows and then asks the models, mostly through
 * static functions that take no database: rows and questions meet in the databases open for the
 * test. Several answers are joined from more than one table, so all of those rows have to be in
 * place before the question. Many checks are about misses, which give empty results, 0, -1 or a
 * default object.
 */
#include "db/master/MstColosseumScheduleBoss.h"
#include "db/master/MstRunGame.h"
#include "db/master/MstRunGameEnemy.h"
#include "db/master/MstRunGamePart.h"
#include "db/models/master/colosseum/MstColosseumGroupBossModel.h"
#include "db/models/master/colosseum/MstColosseumGroupModel.h"
#include "db/models/master/colosseum/MstColosseumQuestBonusModel.h"
#include "db/models/master/colosseum/MstColosseumScheduleModel.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/master/quest/MstQuestGimmickInformationModel.h"
#include "db/models/master/quest/MstQuestInformationModel.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/master/quest/MstTrialCharacterModel.h"
#include "db/models/master/quest/MstTrialDeckModel.h"
#include "db/models/master/rungame/MstRunGameEventModel.h"
#include "db/models/master/rungame/MstRunGameEventRankRewardModel.h"
#include "db/models/master/rungame/MstRunGamePlacementModel.h"
#include "db/models/master/rungame/MstRunGameRankModel.h"
#include "db/models/master/rungame/MstRunGameScheduleModel.h"
#include "db/models/master/trail/MstTrailCharacterLevelModel.h"
#include "db/models/master/trail/MstTrailCharacterSpeechModel.h"
#include "db/models/master/trail/MstTrailEventBossRewardModel.h"
#include "db/models/master/trail/MstTrailEventModel.h"
#include "db/models/master/trail/MstTrailGridEventModel.h"
#include "db/models/master/voyage/MstVoyagePointRewardModel.h"
#include "db/models/master/voyage/MstVoyageQuestMissionLevelModel.h"
#include "db/models/master/voyage/MstVoyageQuestMissionModel.h"
#include "db/models/master/voyage/MstVoyageQuestMissionRewardModel.h"
#include "db/user/UserQuest.h"
#include "framework/core/PackedDate.h"
#include "tests/kit/MasterTest.h"

namespace {

using Ids = std::vector<int64_t>;

class MasterQuestTest : public MasterTest {};

TEST_F(MasterQuestTest, findsQuests) {
    using Quest = MstQuestModel;
    addRows<Quest>("questId, areaId, enable, colosseumGroupBossId",
                   "(1, 5, 1, 50), (2, 5, 0, 50), (3, 5, 1, 50), (4, 6, 1, 51)");
    // The count includes quest 2, which is disabled, while the list of models leaves it out.
    // Looking it up directly by id still finds it.
    EXPECT_EQ(Quest::getQuestCountInArea(5), 3);
    EXPECT_EQ(column(Quest::getQuestModels(5), &Quest::questId), (std::vector<int>{1, 3}));
    EXPECT_TRUE(Quest::getQuestModel(2));
    EXPECT_FALSE(Quest::getQuestModel(9));
    // Quest 2 is missing under boss 50 because it is disabled, and boss 52, which has no quest,
    // gets no key at all rather than an empty list.
    EXPECT_EQ(Quest::getBossQuestIds({50, 52}), (std::map<int64_t, Ids>{{50, {1, 3}}}));
    EXPECT_TRUE(Quest::getBossQuestIds({}).empty());
}

TEST_F(MasterQuestTest, readsConditions) {
    using Condition = MstQuestConditionModel;
    addRows<Condition>("questId, conditionType, effectsJson",
                       R"((1, 14, '{}'), (1, 14, '{"value":3}'), (2, 14, '{"value":0}'),)"
                       R"((2, 23, ''), (3, 20, ''))");
    // Quest 1 has two rows of type 14; the one without a value must not hide the 3 of the other. A
    // stored 0 differs from having no such row, which gives -1, as quest 3 shows.
    EXPECT_EQ(Condition::getNumberOfAdventureKey(1), 3);
    EXPECT_EQ(Condition::getNumberOfAdventureKey(2), 0);
    EXPECT_EQ(Condition::getNumberOfAdventureKey(3), -1);
    EXPECT_TRUE(Condition::isExistReduceStaminaFirstClearModel(2));
    EXPECT_FALSE(Condition::isExistReduceStaminaFirstClearModel(1));
    EXPECT_TRUE(Condition::isStartPopupConditionQuest(3));
    EXPECT_TRUE(Condition::isConditionQuest(3));
    EXPECT_FALSE(Condition::isConditionQuest(4));
    EXPECT_EQ(Condition::getConditionData(1).size(), 2);

    // Matching is exact, so the lower-case spelling gives -1. The miss cannot be 0, since that is
    // the type of ClearLimit.
    const std::map<std::string, int> types{{"QuestCondition::ClearLimit", 0},
                                           {"QuestCondition::CharacterTypeLimit", 7},
                                           {"QuestCondition::StartPopup", 20},
                                           {"QuestCondition::DisableCharacter", 21},
                                           {"QuestCondition::ReduceStaminaFirstClear", 23},
                                           {"questcondition::clearlimit", -1},
                                           {"SlotLimit", -1}};
    for (const auto& [name, type] : types) {
        EXPECT_EQ(Condition::getConditinTypeWithString(name), type) << name;
    }
}

TEST_F(MasterQuestTest, tellsOfBattles) {
    using Model = MstQuestGimmickInformationModel;
    // Several waves under one key are numbered from 1, while a lone wave gets 0. The 5 in the
    // first case is no object but still takes its place, so B runs to 3. Waves with
    // min_trail_level get pattern 0, and those of B need not stay together. For coop, 1_First_x is
    // split into number 1 and name First, waves go by number, and boss, which has no number,
    // becomes an empty name with 0.
    const struct {
        const char* json;
        bool isCoop;
        std::vector<std::string> waves;  // name and pattern, or number
    } cases[] = {
        {R"({"A":[{}],"B":[{},5,{}]})", false, {"A 0", "B 1", "B 2", "B 3"}},
        {R"({"B":[{"min_trail_level":5},{"min_trail_level":2}],"A":[{"min_trail_level":5}]})",
         false,
         {"B 0", "A 0", "B 0"}},
        {R"({"2_Second":[{}],"1_First_x":[{}],"boss":[{}]})", true, {" 0", "First 1", "Second 2"}},
        {"[]", false, {}},
    };
    for (const auto& [json, isCoop, expected] : cases) {
        // Each case reuses quest 1, so the row of the case before has to go first.
        Model::Database::current->execute("DELETE FROM MstQuestGimmickInformation_");
        addRows<Model>("questId, gimmickJson", "(1, '" + std::string(json) + "')");
        std::vector<std::string> waves;
        for (const auto& wave : Model::getGimmickInformationFromQuestId(1, isCoop).waves) {
            waves.push_back(wave.name + " " + std::to_string(isCoop ? wave.number : wave.pattern));
        }
        EXPECT_EQ(waves, expected) << json;
    }
    // Entries of the wrong type are dropped one by one, not the whole list: "x" from the
    // characters, 2.5 and "7" from the icons, 4 from the texts. A string of digits is not turned
    // into a number.
    addRows<Model>("questId, recommendCharacterIdsJson, gimmickJson",
                   R"((2, '[5,"x",7]', '{"A":[{"layout":"wide","enemy_statuses":["slow"],)"
                   R"("1":{"icon":[3,2.5,"7"],"texts":["hits first",4]},"1_b":{},"8":{}}]}'))");
    const auto information = Model::getGimmickInformationFromQuestId(2, false);
    EXPECT_EQ(information.recommendCharacterIds, (Ids{5, 7}));
    const auto& wave = information.waves.at(0);
    EXPECT_EQ(wave.layout, "wide");
    EXPECT_EQ(wave.enemyStatuses, std::vector<std::string>{"slow"});
    // Keys 1 and 1_b both count as this trigger, and 8 does not. The assertion stops the test
    // before the lines below index into a list that is too short.
    ASSERT_EQ(wave.gimmicksOf(Model::TRIGGER_PREEMPTIVE).size(), 2);
    EXPECT_EQ(wave.gimmicksOf(Model::TRIGGER_PREEMPTIVE)[0].iconIds, Ids{3});
    EXPECT_EQ(wave.gimmicksOf(Model::TRIGGER_PREEMPTIVE)[0].texts.size(), 1);
    EXPECT_EQ(Model::getGimmickInformationFromQuestId(9, false).questId, 0);
    EXPECT_EQ(Model::getRecommendCharacterIdsFromQuestId(2), (Ids{5, 7}));
    EXPECT_TRUE(Model::getRecommendCharacterIdsFromQuestId(9).empty());
}

TEST_F(MasterQuestTest, tellsOfDrops) {
    using Model = MstQuestInformationModel;
    // The empty objects in drops and items are kept as entries with default fields, -1 and
    // ITEM_TYPE_NONE, so the list does not shrink. The enemy ids lose the string "12" and keep the
    // number 7.
    addRows<Model>(
        "questId, recommendLevel, questInformationBosses, questInformationDrops, "
        "questInformationItems, questInformationEnemyCharacterIds",
        R"((1, 30, 'x', '[{"content_id":5,"display_type":2},{}]',)"
        R"('[{"content_type":"Item::LimitBreak","content_id":7},{}]', '["12", 7]'),)"
        R"((2, 1, '', '[]', '', ''))");
    const auto information = Model::getInformationFromQuestId(1);
    EXPECT_EQ(information.recommendLevel, 30) << "a quest without bosses has a level too";
    ASSERT_EQ(information.drops.size(), 2);
    EXPECT_EQ(information.drops[0].displayType, 2);
    EXPECT_EQ(information.drops[1].contentId, -1);
    EXPECT_EQ(information.items[0].type, Model::ITEM_TYPE_LIMIT_BREAK);
    EXPECT_EQ(information.items[1].type, Model::ITEM_TYPE_NONE);
    EXPECT_EQ(Model::getEnemyCharacterIdsFromQuestId(1), Ids{7});
    EXPECT_EQ(Model::getQuestMainDropCharacterId(1), 5);
    EXPECT_EQ(Model::getQuestMainDropCharacterId(2), -1);
    EXPECT_EQ(Model::getInformationFromQuestId(9).questId, 0);
}

TEST_F(MasterQuestTest, opensTheColosseumForSomeHours) {
    using Schedule = MstColosseumScheduleModel;
    // From a Friday to the next Sunday, at noon; closed on Saturdays.
    addRows<Schedule>(
        "uniqueId, startDate, finishDate, openTime, wdaySunLimitTimestamp, "
        "wdayFriLimitTimestamp, wdaySatLimitTimestamp",
        "(1, 20240510, 20240512, 120000, 0, 3600, -1),"
        "(2, 20240510, 20240512, 113000, -1, 7200, -1),"
        "(3, 20240519, 20240519, 220000, 14400, -1, -1)");
    // Times are hhmmss without leading zeros, as a leading 0 would make the literal octal, so
    // 15959 is 01:59:59. Limits are seconds after openTime, the last one included: on Friday,
    // schedule 1 runs from 12:00:00 to 13:00:00. A limit of 0 leaves the single second 12:00:00 on
    // Sunday, and -1 means closed. Schedule 3 opens on a Sunday at 22:00 for four hours, so it is
    // still found on Monday at 01:59:59, past its finishDate.
    const struct {
        int date, time;
        Ids allowed;
        int64_t opened;  // 0 for none
    } cases[] = {
        {20240510, 115959, {1}, 0}, {20240510, 120000, {1}, 1},    {20240510, 130000, {1}, 1},
        {20240510, 130001, {1}, 0}, {20240510, 123000, {1, 2}, 2}, {20240510, 123000, {}, 0},
        {20240511, 120000, {1}, 0}, {20240512, 120000, {1}, 1},    {20240512, 120001, {1}, 0},
        {20240513, 120000, {1}, 0}, {20240520, 15959, {3}, 3},     {20240520, 20001, {3}, 0},
    };
    for (const auto& row : cases) {
        const auto opened =
            Schedule::createNowSchedule(row.allowed, packedMoment(row.date, row.time));
        EXPECT_EQ(opened ? opened->id : 0, row.opened) << row.date << " " << row.time;
    }
    const auto periods = Schedule::createWithinPeriodSchedule(packedMoment(20240510, 120000));
    ASSERT_EQ(periods.size(), 2);
    EXPECT_EQ(periods[0].endTime, packedMoment(20240512, 235959));
    EXPECT_EQ(Schedule().getLimitTimestampInDay(7), -1);
}

TEST_F(MasterQuestTest, putsBossesOnTheirFloors) {
    using Group = MstColosseumGroupModel;
    addRows<Group>("id, uniqueId, areaId, sequence",
                   "(7, 70, 6001, 2), (8, 71, 6000, 1), "
                   "(9, 72, 6002, 3)");
    addRows<MstColosseumGroupBossModel>("uniqueId, colosseumGroupId, title",
                                        "(1, 70, 'a'), (2, 70, 'b'), (3, 71, 'c'), (4, 99, 'd')");
    // Boss 4 belongs to group 99, which has no row, and so it is dropped; group 72 has no boss and
    // does not appear. Groups follow their own sequence, so 71 comes before 70, and bosses follow
    // the sequence of the schedule, so 2 comes before 1.
    addRows<masterdb8::MstColosseumScheduleBoss>(
        "colosseumScheduleId, colosseumGroupBossId, sequence, x",
        "(5, 1, 2, 10), (5, 2, 1, 20), (5, 3, 1, 30), (5, 4, 1, 40), (6, 1, 1, 50)");
    addRows<MstQuestModel>("questId, areaId, enable, colosseumGroupBossId",
                           "(100, 6001, 1, 1), (101, 6001, 1, 1)");
    addRows<korveldb::UserQuest>("areaId, questId, tryCount, clearCount", "(6001, 100, 2, 1)");
    const auto groups = Group::getBossGroups(5);
    ASSERT_EQ(groups.size(), 2);
    EXPECT_EQ(groups[0].id, 71);
    ASSERT_EQ(groups[1].bosses.size(), 2);
    EXPECT_EQ(groups[1].bosses[0].title, "b");
    // Boss 1 is on two schedules; 10 is its x on schedule 5, and 50 would be that of schedule 6.
    EXPECT_EQ(groups[1].bosses[1].x, 10);
    // Quests 100 and 101 belong to this boss, but the user has a row for 100 alone: two quests,
    // one cleared. One tried quest is enough for the boss not to be untried.
    EXPECT_EQ(groups[1].bosses[1].questCount, 2);
    EXPECT_EQ(groups[1].bosses[1].clearedCount, 1);
    EXPECT_FALSE(groups[1].bosses[1].isUntried);
    EXPECT_TRUE(Group::getBossGroups(9).empty());

    const auto opened = Group::getBossGroups(std::map<int64_t, int64_t>{{1, 500}, {2, 900}});
    ASSERT_EQ(opened.size(), 1);
    EXPECT_EQ(opened[0].bosses[0].openFinishTime, 900);
    EXPECT_EQ(Group::getGroupIdFromAreaId(6001), 70);
    EXPECT_EQ(Group::getGroupIdFromAreaId(1), -1);

    using Bonus = MstColosseumQuestBonusModel;
    addRows<Bonus>("questId, contentType", "(1, 'jewel'), (2, 'gold')");
    EXPECT_EQ(Bonus::getQuestBonusInfoFromQuestId(1)->getKind(), Bonus::KIND_JEWEL);
    EXPECT_EQ(Bonus::getQuestBonusInfoFromQuestId(2)->getKind(), Bonus::KIND_OTHER);
    EXPECT_FALSE(Bonus::getQuestBonusInfoFromQuestId(3));
}

TEST_F(MasterQuestTest, knowsVoyageMissions) {
    using Level = MstVoyageQuestMissionLevelModel;
    addRows<Level>("questId, level", "(1, 2), (1, 1)");
    EXPECT_EQ(column(Level::getVoyageQuestMissionLevelModels(1), &Level::level),
              (std::vector<int>{1, 2}));
    EXPECT_EQ(Level::getClearedMissionLevelCount(1, 0), 0);
    EXPECT_EQ(Level::getClearedMissionLevelCount(1, 9), 2);
    addRows<MstVoyageQuestMissionModel>("questId, level", "(1, 1), (1, 1)");
    EXPECT_EQ(MstVoyageQuestMissionModel::getVoyageQuestMissionModels(1, 1).size(), 2);
    using Reward = MstVoyageQuestMissionRewardModel;
    addRows<Reward>("serverId, questId, level", "(3, 1, 1), (5, 1, 2), (6, 2, 1)");
    // The answer comes in ascending serverId, not in the order asked for: 5, 3 becomes 3, 5.
    EXPECT_EQ(column(Reward::getVoyageQuestMissionRewardModels(Ids{5, 3}), &Reward::serverId),
              (Ids{3, 5}));
    EXPECT_EQ(Reward::getVoyageQuestMissionRewardModels(1).size(), 2);
    EXPECT_EQ(Reward::getVoyageQuestMissionRewardModels(1, 2).size(), 1);
    addRows<MstVoyagePointRewardModel>("serverId", "(1), (2)");
    EXPECT_EQ(MstVoyagePointRewardModel::getVoyagePointRewardModels().size(), 2);
    // An empty list means no rewards, whereas leaving the argument out means all of them, so the
    // two calls are not interchangeable.
    EXPECT_TRUE(MstVoyagePointRewardModel::getVoyagePointRewardModels({}).empty());
}

TEST_F(MasterQuestTest, runsStagesByTheWeek) {
    using Event = MstRunGameEventModel;
    addRows<Event>(
        "serverId, startAt, runGameScheduleId, runGameId, runGamePlacementPatternIdsJson,"
        "runGameShareMessageGroup, runGameRankConditionGroup",
        "(1, " + std::to_string(kNow - 2 * 604800) + ", 5, 6, '[30, 31]', 7, 8)");
    addRows<MstRunGameScheduleModel>("serverId, playableHours", "(5, 48)");
    // Weeks count from 0 at startAt. The event began two weeks (2 * 604800 seconds) before kNow,
    // so week 2 starts at kNow exactly, and 48 playable hours of 3600 seconds put its end 172800
    // later. Week 1 started 604800 seconds earlier and is over.
    EXPECT_EQ(Event::getStartDate(1, 2), kNow);
    EXPECT_EQ(Event::getEndDate(1, 2), kNow + 172800);
    EXPECT_TRUE(Event::isPeriodHolding(1, 2, kNow));
    EXPECT_FALSE(Event::isPeriodHolding(1, 1, kNow));
    EXPECT_FALSE(Event::isPeriodHolding(9, 2, kNow));
    EXPECT_EQ(Event::getEndDate(9, 2), 0);
    EXPECT_EQ(Event::getShareMessageGroup(1), 7);
    EXPECT_EQ(Event::getRankConditionGroup(9), -1);

    addRows<masterdb9::MstRunGame>("serverId, backgroundPrefixsJson", R"((6, '["sea", 3]'))");
    EXPECT_EQ(Event::getBackgroundPrefixes(1), std::vector<std::string>{"sea"});
    EXPECT_TRUE(Event::getBackgroundPrefixes(9).empty());
    addRows<MstRunGamePlacementModel>("serverId, runGamePartGroupIdsJson",
                                      "(30, '[1, 2]'), (31, '[2]'), (32, '[3]')");
    addRows<masterdb9::MstRunGamePart>("groupId, objectType",
                                       "(1, 999), (1, 1000), (2, 1001), (2, 1000), (2, 1002),"
                                       "(3, 1001)");
    addRows<masterdb9::MstRunGameEnemy>("serverId, characterId", "(1000, 50), (1001, 51)");
    // Event 1 uses patterns 30 and 31, which name groups 1 and 2, so group 3 plays no part. Group
    // 1 gives 50; group 2 gives 51, then 50. Both patterns name group 2, yet it is read once,
    // while character 50 may repeat. Parts 999 and 1002 have no enemy row and are skipped.
    EXPECT_EQ(Event::getNeedCharacterIds(1), (Ids{50, 51, 50}));
    EXPECT_TRUE(Event::getNeedCharacterIds(9).empty());

    addRows<MstRunGameRankModel>("id, serverId, name", "(1, 20, 'gold'), (2, 10, 'silver')");
    EXPECT_EQ(MstRunGameRankModel::getRankName(10), "silver");
    // Names are found by serverId. There is a rank with id 1, yet 1 finds nothing and gives an
    // empty string.
    EXPECT_EQ(MstRunGameRankModel::getRankName(1), "");
    EXPECT_EQ(MstRunGameRankModel::getRanks().front().name, "gold");
    using Reward = MstRunGameEventRankRewardModel;
    addRows<Reward>("runGameEventId, runGameRankId", "(1, 10), (1, 20)");
    EXPECT_EQ(Reward::getRewards(1).size(), 2);
    EXPECT_EQ(Reward::getRankRewards(1, 20).size(), 1);
    EXPECT_FALSE(Reward::isExist(2));
}

TEST_F(MasterQuestTest, makesFriendsOnATrail) {
    using Event = MstTrailEventModel;
    addRows<Event>("serverId, trailEventType, startAt, endAt",
                   "(1, 'TrailEvent::Tutorial', " + kAlways + "), (2, 'TrailEvent::Normal', " +
                       std::to_string(kNow) + ", 915116400)");
    EXPECT_EQ(Event::getTrailEventId(kNow, true), 1);
    EXPECT_EQ(Event::getTrailEventId(kNow, false), 2);
    // Event 2 starts at kNow, with that second included; one second earlier there is no normal
    // event, which gives 0.
    EXPECT_EQ(Event::getTrailEventId(kNow - 1, false), 0);
    EXPECT_EQ(Event::createNormalModelByTime(kNow)->serverId, 2);
    EXPECT_FALSE(Event::createModelById(3));

    using Level = MstTrailCharacterLevelModel;
    addRows<Level>("trailGridEventId, level, minExp, trademarkBuffStr, trademarkBuffInt",
                   "(5, 1, 0, 1, 0), (5, 2, 100, 3, 0), (5, 3, 300, 7, 2)");
    // The levels begin at 0, 100 and 300. Only crossing a threshold upwards counts as a level up:
    // 99 to 100 does, 300 to 300 does not, and neither does a fall to 0, though that lowers the
    // level to 1.
    const struct {
        int before, after;
        bool isLevelup;
        int level;  // afterwards
    } cases[] = {
        {99, 100, true, 2}, {100, 299, false, 2}, {300, 300, false, 3}, {300, 0, false, 1}};
    for (const auto& [before, after, isLevelup, level] : cases) {
        EXPECT_EQ(Level::isLevelup(5, before, after), isLevelup) << before;
        EXPECT_EQ(Level::getLevel(5, after), level) << after;
    }
    // Experience 0 is level 1 and 300 is level 3, so the first buff grows by 7 - 1 = 6 and the
    // last by 2 - 0 = 2. Event 6 has no levels and so no difference, but it still answers level 1.
    EXPECT_EQ(Level::getTrademarksBuffDiff(5, 0, 300), (Level::Buffs{6, 0, 0, 0, 2}));
    EXPECT_FALSE(Level::getTrademarksBuffDiff(6, 0, 300));
    EXPECT_EQ(Level::getLevel(6, 300), 1);

    using Speech = MstTrailCharacterSpeechModel;
    addRows<Speech>("trailGridEventId, level, speech", "(5, 2, 'hello'), (5, 3, 'friend')");
    EXPECT_EQ(Speech::getSpeech(5, 2).speech, "hello");
    EXPECT_EQ(Speech::getSpeech(5, 1).speech, "");
    addRows<MstTrailGridEventModel>("serverId, trailFavoriteId", "(5, 9)");
    EXPECT_EQ(MstTrailGridEventModel::getEventIdByFavoriteId(9), 5);
    EXPECT_EQ(MstTrailGridEventModel::getEventIdByFavoriteId(8), 0);
    addRows<MstTrailEventBossRewardModel>("serverId, trailEventId", "(1, 2), (2, 2)");
    EXPECT_EQ(MstTrailEventBossRewardModel::getDefeatRewards(2).size(), 2);
    EXPECT_TRUE(MstTrailEventBossRewardModel::getDefeatRewards(Ids()).empty());
}

TEST_F(MasterQuestTest, lendsTeams) {
    addRows<MstTrialDeckModel>("serverId, questId, position", "(1, 10, 2), (2, 10, 1)");
    addRows<MstTrialCharacterModel>("trialDeckId, position, characterId", "(1, 6, 60)");
    EXPECT_TRUE(MstTrialDeckModel::isTrialQuest(10));
    EXPECT_FALSE(MstTrialDeckModel::isTrialQuest(-1));
    // Deck 2 was added last but has position 1, so it comes ahead of deck 1.
    EXPECT_EQ(MstTrialDeckModel::getTrialDecks(10).front().serverId, 2);
    EXPECT_EQ(MstTrialCharacterModel::getTrialCharacterModel(1, 6)->characterId, 60);
    EXPECT_FALSE(MstTrialCharacterModel::getTrialCharacterModel(1, 5));
}

}  // namespace
