/*
 * These tests put a few rows into the master tables of the arena modes and check what the models
 * answer. Questions about time get the moment as an argument, so the answers don't hang on the
 * clock, and the rows are placed around kNow to try the edges of periods. Rows stay until the end
 * of a test, so later checks may build on them. What a model returns for a row that doesn't exist,
 * be it 0, -1, empty text or nothing, is checked along with the hits.
 */
#include "db/master/MstPiratesNpcUserCharacter.h"
#include "db/models/master/arena/MstAssaultRumbleEnemyDeckModel.h"
#include "db/models/master/arena/MstAssaultRumbleEventAllianceRankMapModel.h"
#include "db/models/master/arena/MstAssaultRumbleEventEnemyLevelModel.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/arena/MstPiratesActionTargetModel.h"
#include "db/models/master/arena/MstPiratesActiveSkillEffectModel.h"
#include "db/models/master/arena/MstPiratesBehaviorModel.h"
#include "db/models/master/arena/MstPiratesCpuModel.h"
#include "db/models/master/arena/MstPiratesGradeModel.h"
#include "db/models/master/arena/MstPiratesLimitBreakAbilityModel.h"
#include "db/models/master/arena/MstPiratesLimitBreakModel.h"
#include "db/models/master/arena/MstPiratesLimitBreakRecipeModel.h"
#include "db/models/master/arena/MstPiratesNpcUserModel.h"
#include "db/models/master/arena/MstPiratesNpcUserPiratesDeckCharacterModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillEffectModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillModel.h"
#include "db/models/master/arena/MstPiratesSkillLevelModel.h"
#include "db/models/master/arena/MstZurovezEraroGpConditionModel.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "db/models/master/arena/MstZurovezEraroGpWinBonusModel.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "db/models/master/arena/MstZurovezEraroStageModel.h"
#include "tests/kit/MasterTest.h"

namespace {

using Ids = std::vector<int64_t>;

class MasterArenaTest : public MasterTest {};

TEST_F(MasterArenaTest, knowsSeasons) {
    using Season = MstZurovezEraroModel;
    // Each case lists rows and the expected ids, with 0 for none. Both ends of a period count, so
    // at kNow both rows of the second case are running and the first one wins. The next season is
    // the one that starts soonest: of the starts 20, 10 and 10 it is season 2. The season before
    // is the one that ended last: of the ends -5, -1 and -1 it is again season 2.
    const struct {
        std::string rows;
        int64_t current, next, before;
    } cases[] = {
        {"", 0, 0, 0},
        {"(1, " + period(0, 5) + "), (2, " + period(-5, 0) + ")", 1, 0, 0},
        {"(1, " + period(20, 30) + "), (2, " + period(10, 15) + "), (3, " + period(10, 30) + ")", 0,
         2, 0},
        {"(1, " + period(-9, -5) + "), (2, " + period(-9, -1) + "), (3, " + period(-9, -1) + ")", 0,
         0, 2},
        {"(1, " + kAlways + ")", 1, 0, 0},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.rows);
        // This statement goes past the models, so what they have cached must be emptied as well,
        // or the answers of the previous case would live on.
        Season::Database::current->execute("DELETE FROM MstZurovezEraro_");
        MasterCache::emptyAll();
        // The case without rows has nothing to put into an INSERT.
        if (!row.rows.empty()) {
            addRows<Season>("serverId, startAt, endAt", row.rows);
        }
        EXPECT_EQ(Season::findCurrentId(kNow), row.current);
        EXPECT_EQ(Season::findNextId(kNow), row.next);
        EXPECT_EQ(Season::findBeforeId(kNow), row.before);
    }
    // The row of the last case is still in the table, so id 1 is found.
    EXPECT_TRUE(Season::loadZurovezEraro(1));
    EXPECT_FALSE(Season::loadZurovezEraro(0));
}

TEST_F(MasterArenaTest, knowsTheTimesOfAStage) {
    using Stage = MstZurovezEraroStageModel;
    const auto moment = [](int fromNow) { return std::to_string(kNow + fromNow); };
    // Stage 2 runs from 0 to 30 after kNow, with matches until 10 and results gathered until 20;
    // stage 4 does the same from 31 to 60, with limits at 40 and 50.
    addRows<Stage>(
        "serverId, zurovezEraroId, stageNum, startAt, rivalMatchEndAt, aggregationEndAt, "
        "endAt",
        "(10, 1, 2, " + moment(0) + "," + moment(10) + "," + moment(20) + "," + moment(30) +
            "), (11, 1, 4, " + moment(31) + "," + moment(40) + "," + moment(50) + "," + moment(60) +
            ")");
    // Collecting starts at the very moment the matches end: not at 9, but at 10. The moment 25
    // lies after stage 2's results and before stage 4, so it is between phases. The moment 55 lies
    // after the results of stage 4, so it is between seasons.
    const struct {
        int fromNow;
        bool isCollecting, isBetweenPhases, isBetweenSeasons;
    } cases[] = {{9, false, false, false},
                 {10, true, false, false},
                 {25, false, true, false},
                 {45, true, false, false},
                 {55, false, false, true}};
    for (const auto& row : cases) {
        const int64_t now = kNow + row.fromNow;
        SCOPED_TRACE(row.fromNow);
        EXPECT_EQ(Stage::confirmDataCollectionPeriod(1, now), row.isCollecting);
        EXPECT_EQ(Stage::confirmDataNonHoldingPeriodBetweenPhases(1, now), row.isBetweenPhases);
        EXPECT_EQ(Stage::confirmDataNonHoldingPeriodBetweenSeasons(1, now), row.isBetweenSeasons);
    }
    EXPECT_EQ(Stage::findCurrentStage(1, kNow)->stageNum, 2);
    EXPECT_EQ(Stage::findNextStage(1, kNow)->stageNum, 4);
    EXPECT_FALSE(Stage::findCurrentStage(2, kNow));
    EXPECT_EQ(Stage::findIdByStageNum(1, 2, kNow), 10);
    // Stage 4 exists, but it starts 31 after kNow, so its number leads to no id yet.
    EXPECT_EQ(Stage::findIdByStageNum(1, 4, kNow), 0);
}

TEST_F(MasterArenaTest, hidesRivalsOfTheGrandParty) {
    using Event = MstZurovezEraroGpModel;
    // The event ends exactly at kNow and still counts as held then, but not one later. Seen from
    // kNow - 2 it is still to come, and at kNow it isn't over, so there is no event before.
    addRows<Event>("serverId, startAt, endAt", "(5, " + period(-1, 0) + ")");
    EXPECT_TRUE(Event::isAnyHeld(kNow));
    EXPECT_FALSE(Event::isBeingHeld(5, kNow + 1));
    EXPECT_FALSE(Event::isBeingHeld(6, kNow));
    EXPECT_TRUE(Event::createBeingHeldZurovezEraroGpModel(kNow)->isBeingHeld(kNow));
    EXPECT_EQ(Event::findNextId(kNow - 2), 5);
    EXPECT_EQ(Event::findBeforeId(kNow), 0);
    EXPECT_FALSE(Event::createZurovezEraroGpModel(0));

    using Condition = MstZurovezEraroGpConditionModel;
    // Builds the whole expected map with its four entries, so a missing key fails the comparison
    // just like a wrong value.
    const auto info = [](bool leader, bool deck1, bool deck2, bool deck3) {
        return Condition::PublicInfo{{ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_LEADER, leader},
                                     {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK1, deck1},
                                     {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK2, deck2},
                                     {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK3, deck3}};
    };
    // The column is a list of names: 'deck1,deck3' shows those two, 'all' shows everything
    // whatever else is listed, and an empty text hides everything. A win count without a row, 3
    // here, shows everything too.
    addRows<Condition>(
        "zurovezEraroGpId, winCount, publicOpponentInformation, "
        "rechallengeLimitCount",
        "(5, 0, 'deck1,deck3', 3), (5, 1, 'all,deck1', 0), (5, 2, '', 0)");
    EXPECT_EQ(Condition::getRivalPublicInfoMap(5, 0), info(false, true, false, true));
    EXPECT_EQ(Condition::getRivalPublicInfoMap(5, 1), info(true, true, true, true));
    EXPECT_EQ(Condition::getRivalPublicInfoMap(5, 2), info(false, false, false, false));
    EXPECT_EQ(Condition::getRivalPublicInfoMap(5, 3), info(true, true, true, true));
    EXPECT_EQ(Condition::getRechallengeLimitCount(5, 0), 3);
    EXPECT_EQ(Condition::getRechallengeLimitCount(5, 3), 0);
    using Bonus = MstZurovezEraroGpWinBonusModel;
    addRows<Bonus>("serverId, zurovezEraroGpId", "(3, 5), (12, 5)");
    // The result doesn't follow the order of the ids asked for: 12 and 3 come back as 3 and 12.
    EXPECT_EQ(column(Bonus::getGpWinBonuses(Ids{12, 3}), &Bonus::serverId), (Ids{3, 12}));
    EXPECT_EQ(Bonus::getGpWinBonuses(5).size(), 2);
}

TEST_F(MasterArenaTest, describesSkills) {
    using Level = MstPiratesSkillLevelModel;
    // Both limits belong to a level: 99 points are still level 1, 100 are level 2, and 300 lie
    // beyond the last level and find nothing. getLimitPoint returns the lower limit, 100 for level
    // 2, and 0 for a level that doesn't exist.
    addRows<Level>("pattern, level, minRequiredZurovezEraroPoint, maxRequiredZurovezEraroPoint",
                   "(1, 1, 0, 99), (1, 2, 100, 299)");
    EXPECT_EQ(Level::getModelFromCurrentExp(1, 99)->level, 1);
    EXPECT_EQ(Level::getModelFromCurrentExp(1, 100)->level, 2);
    EXPECT_FALSE(Level::getModelFromCurrentExp(1, 300));
    EXPECT_EQ(Level::getLimitPoint(1, 2), 100);
    EXPECT_EQ(Level::getLimitPoint(1, 3), 0);
    EXPECT_EQ(Level::getModels(1).size(), 2);

    using Passive = MstPiratesPassiveSkillModel;
    // The conditions are JSON texts of mixed quality. For trademark 3, id 7 matches in two rows
    // but is returned once, while row 5 is passed over because its 3 isn't in an array. The "4"
    // given as text doesn't match the number 4, and the text that isn't JSON is skipped without an
    // exception.
    addRows<Passive>("serverId, deckCharacterConditionsJson",
                     R"((7, '{"trademark":[3,"4"]}'), (7, '{"trademark":[3]}'),)"
                     R"((5, '{"trademark":3,"character_type":[2]}'), (6, 'x'))");
    EXPECT_EQ(Passive::getSelectAttribute(3), Ids{7});
    // Row 5 is still found by its character type: an unusable trademark entry doesn't spoil the
    // other condition.
    EXPECT_EQ(Passive::getSelectCharacterType(2), Ids{5});
    EXPECT_TRUE(Passive::getSelectAttribute(4).empty());
    EXPECT_FALSE(Passive::getModel(0));

    using Effect = MstPiratesActiveSkillEffectModel;
    // The levels go in as 3, 1, 2 and must come out in rising order.
    addRows<Effect>("piratesActiveSkillId, level", "(1, 3), (1, 1), (1, 2)");
    EXPECT_EQ(column(Effect::getModels(1), &Effect::level), (std::vector<int>{1, 2, 3}));
    EXPECT_FALSE(Effect::getModel(1, 4));
    EXPECT_TRUE(MstPiratesPassiveSkillEffectModel::getModels(1).empty());

    using Behavior = MstPiratesBehaviorModel;
    addRows<Behavior>("serverId", "(3), (7)");
    // Here the result follows the request: the order is kept, a repeated id gives its row again,
    // and the unknown 99 is left out, so the result can be shorter than the request.
    EXPECT_EQ(column(Behavior::getModels({7, 3, 7, 99}), &Behavior::serverId), (Ids{7, 3, 7}));
    EXPECT_FALSE(Behavior::getModel(99));
    addRows<MstPiratesActionTargetModel>("targetType, description", "(1, 'weakest')");
    EXPECT_EQ(MstPiratesActionTargetModel::getDescription(1), "weakest");
    EXPECT_EQ(MstPiratesActionTargetModel::getDescription(2), "");
}

TEST_F(MasterArenaTest, followsLimitBreaksAndFindsOpponents) {
    addRows<MstPiratesLimitBreakAbilityModel>("serverId, piratesLimitBreakId", "(1, 10), (2, 11)");
    addRows<MstPiratesLimitBreakModel>("serverId, priority", "(10, 4)");
    // The lookup takes two steps, from the ability to its limit break id and from there to the
    // row. Ability 2 leads to id 11, which has no row, so the result is empty.
    EXPECT_EQ(MstPiratesLimitBreakModel::loadByPiratesLimitBreakAbilityId(1)->priority, 4);
    EXPECT_FALSE(MstPiratesLimitBreakModel::loadByPiratesLimitBreakAbilityId(2));
    EXPECT_FALSE(MstPiratesLimitBreakRecipeModel::loadByPiratesLimitBreakAbilityId(3));
    EXPECT_TRUE(MstPiratesGradeModel::getAllPiratesGradeModel().empty());

    addRows<MstPiratesCpuModel>("startAt, endAt", "(5, 915116400), (" + period(-9, -1) + ")");
    // A period that ended just before kNow doesn't count. The row added next ends exactly at kNow
    // and does.
    EXPECT_FALSE(MstPiratesCpuModel::isLimitedTimeBoss(kNow));
    addRows<MstPiratesCpuModel>("startAt, endAt", "(915116400, " + std::to_string(kNow) + ")");
    EXPECT_TRUE(MstPiratesCpuModel::isLimitedTimeBoss(kNow));

    using Place = MstPiratesNpcUserPiratesDeckCharacterModel;
    // Character 99 has no row of its own, so its place is dropped and two of three remain. The
    // places aren't sorted by position: position 2 comes first. Each is joined to its character by
    // id, although the characters are added in another order.
    addRows<Place>("piratesNpcUserPiratesDeckId, piratesNpcUserCharacterId, position",
                   "(1, 5, 2), (1, 99, 3), (1, 6, 1)");
    addRows<masterdb10::MstPiratesNpcUserCharacter>("serverId, characterId", "(6, 60), (5, 50)");
    const auto deck = Place::loadEnemyDeckCharacters(1);
    ASSERT_EQ(deck.size(), 2);
    EXPECT_EQ(deck[0].deckCharacter.position, 2);
    EXPECT_EQ(deck[0].character.characterId, 50);
    EXPECT_EQ(MstPiratesNpcUserModel::loadNpcUserName(1), "");
}

TEST_F(MasterArenaTest, knowsTheAllianceEvent) {
    using Event = MstAssaultRumbleEventModel;
    // Event 4 lasts for the single moment kNow and is found as the current one. Event 3 is next
    // although event 2 stands before it, because it starts at 5 and not at 9.
    addRows<Event>("serverId, startAt, endAt", "(1, 1000, 2000), (2, " + period(9, 20) + "), (3, " +
                                                   period(5, 20) + "), (4, " + period(0, 0) + ")");
    EXPECT_EQ(Event::getAssaultRumbleEventId(1000), 1);
    EXPECT_EQ(Event::getAssaultRumbleEventId(2001), 0);
    EXPECT_EQ(Event::findCurrentId(kNow), 4);
    EXPECT_EQ(Event::findNextId(kNow), 3);

    using Level = MstAssaultRumbleEventEnemyLevelModel;
    addRows<Level>(
        "assaultRumbleEventId, assaultRumbleBossId, assaultRumbleEnemyDeckId, level, "
        "staminaCoefficient, attackCoefficient, healingCoefficient",
        "(1, 5, 50, 1, 2, 3, 4), (1, 5, 51, 5, 1, 1, 1), (1, 5, 52, 3, 1, 1, 1)");
    EXPECT_EQ(Level::loadAssaultRumbleEventEnemyDeckId(1, 5, 3), 52);
    // The level has to match exactly. Level 4 lies between the existing 3 and 5 and gives -1, not
    // the nearest deck.
    EXPECT_EQ(Level::loadAssaultRumbleEventEnemyDeckId(1, 5, 4), -1);
    // The highest level is 5 although its row isn't the last. An event without rows gives 0.
    EXPECT_EQ(Level::loadAssaultRumbleEventMaxLevel(1), 5);
    EXPECT_EQ(Level::loadAssaultRumbleEventMaxLevel(2), 0);
    EXPECT_EQ(Level::loadAssaultRumbleEventCoefficient(50, 1).attack, 3);
    // Deck 50 has no row for level 2, so the factor is 1, which leaves a value unchanged when
    // multiplied; 0 would wipe it out.
    EXPECT_EQ(Level::loadAssaultRumbleEventCoefficient(50, 2).attack, 1);
    // The tables asked here and in the next line got no rows in this test, and both answer with 0.
    EXPECT_EQ(MstAssaultRumbleEnemyDeckModel::loadAssaultRumbleAdditionalBehaviorCount(50, 5), 0);
    EXPECT_EQ(MstAssaultRumbleEventAllianceRankMapModel::getConditionGroupId(1), 0);
}

}  // namespace
