#include "db/master/MstPiratesNpcUserCharacter.h"
#include "db/models/master/arena/MstAssaultRumbleAllianceRankConditionModel.h"
#include "db/models/master/arena/MstAssaultRumbleAllianceRankModel.h"
#include "db/models/master/arena/MstAssaultRumbleEnemyDeckModel.h"
#include "db/models/master/arena/MstAssaultRumbleEventAllianceRankMapModel.h"
#include "db/models/master/arena/MstAssaultRumbleEventEnemyLevelModel.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/arena/MstPiratesAbilityModel.h"
#include "db/models/master/arena/MstPiratesActionTargetModel.h"
#include "db/models/master/arena/MstPiratesActiveSkillEffectModel.h"
#include "db/models/master/arena/MstPiratesActiveSkillModel.h"
#include "db/models/master/arena/MstPiratesBehaviorModel.h"
#include "db/models/master/arena/MstPiratesCpuModel.h"
#include "db/models/master/arena/MstPiratesGpAbilityEffectModel.h"
#include "db/models/master/arena/MstPiratesGpAbilityModel.h"
#include "db/models/master/arena/MstPiratesGradeModel.h"
#include "db/models/master/arena/MstPiratesLimitBreakAbilityModel.h"
#include "db/models/master/arena/MstPiratesLimitBreakModel.h"
#include "db/models/master/arena/MstPiratesLimitBreakRecipeModel.h"
#include "db/models/master/arena/MstPiratesNpcUserModel.h"
#include "db/models/master/arena/MstPiratesNpcUserPiratesDeckCharacterModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillEffectModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillModel.h"
#include "db/models/master/arena/MstPiratesSkillLevelModel.h"
#include "db/models/master/arena/MstPiratesSuperActiveSkillModel.h"
#include "db/models/master/arena/MstZurovezEraroChallengeRewardModel.h"
#include "db/models/master/arena/MstZurovezEraroGpConditionModel.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "db/models/master/arena/MstZurovezEraroGpWinBonusModel.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "db/models/master/arena/MstZurovezEraroStageModel.h"
#include "db/models/master/arena/MstZurovezEraroStageRankingRewardModel.h"
#include "db/models/master/boardgame/MstMapGameBadgeModel.h"
#include "db/models/master/boardgame/MstMapGameCardBoostModel.h"
#include "db/models/master/boardgame/MstMapGameCardModel.h"
#include "db/models/master/boardgame/MstMapGameEventModel.h"
#include "db/models/master/boardgame/MstMapGameInformationModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueRankRateRewardsModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueRankRewardsModel.h"
#include "db/models/master/boardgame/MstMapGamePointBonusModel.h"
#include "db/models/master/boardgame/MstMapGamePointModel.h"
#include "db/models/master/boardgame/MstMapGameSquareGrowthGroupModel.h"
#include "db/models/master/boardgame/MstMapGameSquareGrowthModel.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/coop/MstCoopActionModel.h"
#include "db/models/master/coop/MstCoopAdventureCampaignModel.h"
#include "db/models/master/coop/MstCoopAdventureModel.h"
#include "db/models/master/coop/MstCoopBanCharacterModel.h"
#include "db/models/master/coop/MstCoopLeaderSkillModel.h"
#include "db/models/master/coop/MstCoopQuestGroupModel.h"
#include "db/models/master/coop/MstCoopQuestModel.h"
#include "db/models/master/coop/MstCoopSkillModel.h"
#include "db/models/master/coop/MstCoopStatusModel.h"
#include "db/models/master/raid/MstVinclaAllianceRankConditionModel.h"
#include "db/models/master/raid/MstVinclaAllianceRankMapModel.h"
#include "db/models/master/raid/MstVinclaAllianceRankModel.h"
#include "db/models/master/raid/MstVinclaBattleEventAllianceMissionRewardModel.h"
#include "db/models/master/raid/MstVinclaBattleEventAllianceRankRateRewardModel.h"
#include "db/models/master/raid/MstVinclaBattleEventAllianceRankRewardModel.h"
#include "db/models/master/raid/MstVinclaBattleEventModel.h"
#include "db/models/master/raid/MstVinclaBattleEventQuestModel.h"
#include "db/models/master/raid/MstVinclaBattleEventRankRewardModel.h"
#include "db/models/master/raid/MstVinclaRankModel.h"
#include "db/models/master/shop/MstVinclaGashaBoxModel.h"
#include "db/models/master/shop/MstVinclaGashaContentModel.h"
#include "db/models/master/shop/MstVinclaGashaModel.h"
#include "tests/kit/MasterTest.h"

namespace {

using Ids = std::vector<int64_t>;

class MasterArenaTest : public MasterTest {};

TEST_F(MasterArenaTest, knowsSeasons) {
    using Season = MstZurovezEraroModel;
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
        Season::Database::current->execute("DELETE FROM MstZurovezEraro_");
        MasterCache::emptyAll();
        if (!row.rows.empty()) {
            addRows<Season>("serverId, startAt, endAt", row.rows);
        }
        EXPECT_EQ(Season::findCurrentId(kNow), row.current);
        EXPECT_EQ(Season::findNextId(kNow), row.next);
        EXPECT_EQ(Season::findBeforeId(kNow), row.before);
    }
    EXPECT_TRUE(Season::loadZurovezEraro(1));
    EXPECT_FALSE(Season::loadZurovezEraro(0));
}

TEST_F(MasterArenaTest, knowsTheTimesOfAStage) {
    using Stage = MstZurovezEraroStageModel;
    const auto moment = [](int fromNow) { return std::to_string(kNow + fromNow); };
    addRows<Stage>(
        "serverId, zurovezEraroId, stageNum, startAt, rivalMatchEndAt, aggregationEndAt, "
        "endAt",
        "(10, 1, 2, " + moment(0) + "," + moment(10) + "," + moment(20) + "," + moment(30) +
            "), (11, 1, 4, " + moment(31) + "," + moment(40) + "," + moment(50) + "," + moment(60) +
            ")");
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
    EXPECT_EQ(Stage::findIdByStageNum(1, 4, kNow), 0);
    EXPECT_TRUE(MstZurovezEraroStageRankingRewardModel::getStageRankingRewards(1, "x").empty());
    EXPECT_TRUE(MstZurovezEraroChallengeRewardModel::getChallengeRewards(1).empty());
}

TEST_F(MasterArenaTest, hidesRivalsOfTheGrandParty) {
    using Event = MstZurovezEraroGpModel;
    addRows<Event>("serverId, startAt, endAt", "(5, " + period(-1, 0) + ")");
    EXPECT_TRUE(Event::isAnyHeld(kNow));
    EXPECT_FALSE(Event::isBeingHeld(5, kNow + 1));
    EXPECT_FALSE(Event::isBeingHeld(6, kNow));
    EXPECT_TRUE(Event::createBeingHeldZurovezEraroGpModel(kNow)->isBeingHeld(kNow));
    EXPECT_EQ(Event::findNextId(kNow - 2), 5);
    EXPECT_EQ(Event::findBeforeId(kNow), 0);
    EXPECT_FALSE(Event::createZurovezEraroGpModel(0));

    using Condition = MstZurovezEraroGpConditionModel;
    const auto info = [](bool leader, bool deck1, bool deck2, bool deck3) {
        return Condition::PublicInfo{{ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_LEADER, leader},
                                     {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK1, deck1},
                                     {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK2, deck2},
                                     {ZUROVEZ_ERARO_GP_RIVAL_PUBLIC_INFO_DECK3, deck3}};
    };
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
    EXPECT_EQ(column(Bonus::getGpWinBonuses(Ids{12, 3}), &Bonus::serverId), (Ids{3, 12}));
    EXPECT_EQ(Bonus::getGpWinBonuses(5).size(), 2);
}

TEST_F(MasterArenaTest, describesSkills) {
    using Level = MstPiratesSkillLevelModel;
    addRows<Level>("pattern, level, minRequiredZurovezEraroPoint, maxRequiredZurovezEraroPoint",
                   "(1, 1, 0, 99), (1, 2, 100, 299)");
    EXPECT_EQ(Level::getModelFromCurrentExp(1, 99)->level, 1);
    EXPECT_EQ(Level::getModelFromCurrentExp(1, 100)->level, 2);
    EXPECT_FALSE(Level::getModelFromCurrentExp(1, 300));
    EXPECT_EQ(Level::getLimitPoint(1, 2), 100);
    EXPECT_EQ(Level::getLimitPoint(1, 3), 0);
    EXPECT_EQ(Level::getModels(1).size(), 2);

    using Passive = MstPiratesPassiveSkillModel;
    addRows<Passive>("serverId, deckCharacterConditionsJson",
                     R"((7, '{"trademark":[3,"4"]}'), (7, '{"trademark":[3]}'),)"
                     R"((5, '{"trademark":3,"character_type":[2]}'), (6, 'x'))");
    EXPECT_EQ(Passive::getSelectAttribute(3), Ids{7});
    EXPECT_EQ(Passive::getSelectCharacterType(2), Ids{5});
    EXPECT_TRUE(Passive::getSelectAttribute(4).empty());
    EXPECT_FALSE(Passive::getModel(0));

    using Effect = MstPiratesActiveSkillEffectModel;
    addRows<Effect>("piratesActiveSkillId, level", "(1, 3), (1, 1), (1, 2)");
    EXPECT_EQ(column(Effect::getModels(1), &Effect::level), (std::vector<int>{1, 2, 3}));
    EXPECT_FALSE(Effect::getModel(1, 4));
    EXPECT_TRUE(MstPiratesPassiveSkillEffectModel::getModels(1).empty());
    EXPECT_FALSE(MstPiratesGpAbilityEffectModel::getModel(1, 1));
    EXPECT_FALSE(MstPiratesAbilityModel::getModel(1));
    EXPECT_FALSE(MstPiratesActiveSkillModel::getModel(1));
    EXPECT_FALSE(MstPiratesGpAbilityModel::getModel(1));
    EXPECT_FALSE(MstPiratesSuperActiveSkillModel::getModel(1));

    using Behavior = MstPiratesBehaviorModel;
    addRows<Behavior>("serverId", "(3), (7)");
    EXPECT_EQ(column(Behavior::getModels({7, 3, 7, 99}), &Behavior::serverId), (Ids{7, 3, 7}));
    EXPECT_FALSE(Behavior::getModel(99));
    addRows<MstPiratesActionTargetModel>("targetType, description", "(1, 'weakest')");
    EXPECT_EQ(MstPiratesActionTargetModel::getDescription(1), "weakest");
    EXPECT_EQ(MstPiratesActionTargetModel::getDescription(2), "");
}

TEST_F(MasterArenaTest, followsLimitBreaksAndFindsOpponents) {
    addRows<MstPiratesLimitBreakAbilityModel>("serverId, piratesLimitBreakId", "(1, 10), (2, 11)");
    addRows<MstPiratesLimitBreakModel>("serverId, priority", "(10, 4)");
    EXPECT_EQ(MstPiratesLimitBreakModel::loadByPiratesLimitBreakAbilityId(1)->priority, 4);
    EXPECT_FALSE(MstPiratesLimitBreakModel::loadByPiratesLimitBreakAbilityId(2));
    EXPECT_FALSE(MstPiratesLimitBreakRecipeModel::loadByPiratesLimitBreakAbilityId(3));
    EXPECT_TRUE(MstPiratesGradeModel::getAllPiratesGradeModel().empty());

    addRows<MstPiratesCpuModel>("startAt, endAt", "(5, 915116400), (" + period(-9, -1) + ")");
    EXPECT_FALSE(MstPiratesCpuModel::isLimitedTimeBoss(kNow));
    addRows<MstPiratesCpuModel>("startAt, endAt", "(915116400, " + std::to_string(kNow) + ")");
    EXPECT_TRUE(MstPiratesCpuModel::isLimitedTimeBoss(kNow));

    using Place = MstPiratesNpcUserPiratesDeckCharacterModel;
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
    addRows<Event>("serverId, startAt, endAt", "(1, 1000, 2000), (2, " + period(9, 20) + "), (3, " +
                                                   period(5, 20) + "), (4, " + period(0, 0) + ")");
    EXPECT_EQ(Event::getAssaultRumbleEventId(1000), 1);
    EXPECT_EQ(Event::getAssaultRumbleEventId(2001), 0);
    EXPECT_EQ(Event::findCurrentId(kNow), 4);
    EXPECT_EQ(Event::findNextId(kNow), 3);
    EXPECT_FALSE(Event::loadAssaultRumbleEvent(0));

    using Level = MstAssaultRumbleEventEnemyLevelModel;
    addRows<Level>(
        "assaultRumbleEventId, assaultRumbleBossId, assaultRumbleEnemyDeckId, level, "
        "staminaCoefficient, attackCoefficient, healingCoefficient",
        "(1, 5, 50, 1, 2, 3, 4), (1, 5, 51, 5, 1, 1, 1), (1, 5, 52, 3, 1, 1, 1)");
    EXPECT_EQ(Level::loadAssaultRumbleEventEnemyDeckId(1, 5, 3), 52);
    EXPECT_EQ(Level::loadAssaultRumbleEventEnemyDeckId(1, 5, 4), -1);
    EXPECT_EQ(Level::loadAssaultRumbleEventMaxLevel(1), 5);
    EXPECT_EQ(Level::loadAssaultRumbleEventMaxLevel(2), 0);
    EXPECT_EQ(Level::loadAssaultRumbleEventCoefficient(50, 1).attack, 3);
    EXPECT_EQ(Level::loadAssaultRumbleEventCoefficient(50, 2).attack, 1);
    EXPECT_EQ(MstAssaultRumbleEnemyDeckModel::loadAssaultRumbleAdditionalBehaviorCount(50, 5), 0);
    EXPECT_FALSE(MstAssaultRumbleAllianceRankModel::createAllianceRankModel(1));
    EXPECT_EQ(MstAssaultRumbleEventAllianceRankMapModel::getConditionGroupId(1), 0);
    EXPECT_FALSE(MstAssaultRumbleAllianceRankConditionModel::createConditionModel(1, 1));
}

TEST_F(MasterArenaTest, knowsCoopSeasons) {
    using Season = MstCoopAdventureModel;
    const int week = 7 * 86400;
    const struct {
        std::string name;
        int start, end, displayEnd;  // from now
        bool isPlayed, isDisplayed, isNext;
        int startMinutes, leftMinutes;
    } cases[] = {
        {"starts now", 0, 90, 99, true, true, true, 0, 1},
        {"ends now", -9, 0, 9, true, true, false, 0, 0},
        {"on display", -9, -1, 0, false, true, false, 0, 0},
        {"over", -9, -2, -1, false, false, false, 0, 0},
        {"in a week", week, week + 9, week + 9, false, false, true, week / 60, 0},
        {"later", week + 1, week + 9, week + 9, false, false, false, week / 60, 0},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        Season::Database::current->execute("DELETE FROM MstCoopAdventure_");
        addRows<Season>("serverId, seasonCode, eventCategory, startAt, endAt, displayEndAt",
                        "(1, 7, 3, " + period(row.start, row.end) + "," +
                            std::to_string(kNow + row.displayEnd) + ")");
        const auto season = Season::createModel(1);
        EXPECT_EQ(Season::hasAvailableModel(kNow), row.isPlayed);
        EXPECT_EQ(season->isPeriodHolding(kNow), row.isPlayed);
        EXPECT_EQ(Season::hasAvailableModelWithDisplayPeriod(kNow), row.isDisplayed);
        EXPECT_EQ(season->isPeriodDisplaying(kNow), row.isDisplayed);
        EXPECT_EQ(Season::hasAvailableModelWithDisplay(kNow), row.isDisplayed || row.start > 0);
        EXPECT_EQ(season->isNextDisplaying(kNow), row.start > 0);
        EXPECT_EQ(Season::getNextAvailableModel(kNow).has_value(), row.isNext);
        EXPECT_EQ(Season::getCurrentSeasonCode(kNow), row.isDisplayed ? 7 : 1);
        EXPECT_EQ(Season::isMainCategoryOpen(Season::getCurrentEventCategory(kNow)),
                  row.isDisplayed);
        EXPECT_EQ(season->getStartingTimeMinute(kNow), row.startMinutes);
        EXPECT_EQ(season->getLimitTimeMinute(kNow), row.leftMinutes);
    }
    EXPECT_FALSE(Season::createModel(2));
    EXPECT_FALSE(Season::isEventCategoryOpen(Season::EVENT_CATEGORY_NONE));
    EXPECT_FALSE(MstCoopAdventureCampaignModel::createModel(1));
    MstCoopAdventureCampaignModel campaign;
    campaign.campaignType = "CoopAdventureCampaign::Daily ";
    EXPECT_FALSE(campaign.isDailyCampaign());
}

TEST_F(MasterArenaTest, ordersTheRulesOfACoopSeason) {
    MstCoopAdventureModel season;
    season.currentRulesJson =
        R"([{"type":"CoopAdventure::Rule::Type","targets":[3],"effects":[{"lottery_rate":"x2"}]},
            {"type":"CoopAdventure::Rule::PiratesStyle"},
            {"type":"unknown","targets":[1]},
            {"type":"CoopAdventure::Rule::Trademark","targets":[3]},
            {"type":"CoopAdventure::Rule::Trademark","targets":[3,4],
             "effects":[{"attack":"1"},{"attack":"2","boss_category":5}]}])";
    const auto rules = season.getCurrentRules();
    ASSERT_EQ(rules.size(), 4);
    EXPECT_EQ(rules[0].targets, (Ids{3, 4}));
    EXPECT_EQ(rules[0].attack, "2");
    EXPECT_EQ(rules[0].bossCategory, 5);
    EXPECT_EQ(rules[1].targets, Ids{3});
    EXPECT_EQ(rules[1].bossCategory, -1);
    EXPECT_TRUE(rules[2].targets.empty());
    EXPECT_EQ(rules[3].lotteryRate, "x2");
    EXPECT_TRUE(season.getNextRules().empty());
}

TEST_F(MasterArenaTest, knowsCoopQuestsAndSkills) {
    using Ban = MstCoopBanCharacterModel;
    addRows<Ban>("characterId", "(5), (9)");
    addRows<MstCharacterModel>("serverId, versusChildCharacterIds, versusSkillId",
                               "(9, '[10, 11]', 0), (10, '', 3), (11, '', 0)");
    const Ids banned = Ban::getBanCharacterIds();
    EXPECT_EQ(banned, (Ids{5, 9}));
    const struct {
        int character, position;
        bool isBanned;
    } cases[] = {{5, 0, true},  {5, 1, false}, {5, 2, true},
                 {6, 0, false}, {10, 0, true}, {11, 0, false}};
    for (const auto& [character, position, isBanned] : cases) {
        EXPECT_EQ(Ban::isBannedCharacter(character, position, banned), isBanned) << character;
    }
    addRows<MstCoopQuestGroupModel>(
        "serverId, priority, startAt, endAt",
        "(1, 5, " + period(-1, 0) + "), (2, 2, " + kAlways + "), (3, 1, " + period(1, 9) + ")");
    EXPECT_EQ(
        column(MstCoopQuestGroupModel::getAvailableModels(kNow), &MstCoopQuestGroupModel::serverId),
        (Ids{2, 1}));
    EXPECT_EQ(MstCoopQuestModel::getTrailSelectLevel(1), 0);

    using Leader = MstCoopLeaderSkillModel;
    addRows<Leader>(
        "serverId, trademarkId, level, description, consumption, "
        "versusCharacterConsumption",
        "(1, 2, 3, 'last', 30, 60), (2, 2, 1, 'first', 10, 20)");
    EXPECT_EQ(Leader::loadCoopLeaderSkillMaxMaterialCount(2, false), 30);
    EXPECT_EQ(Leader::loadCoopLeaderSkillMaxMaterialCount(2, true), 60);
    EXPECT_EQ(Leader::loadCoopLeaderSkillMaxMaterialCount(3, true), 0);
    EXPECT_EQ(Leader::loadCoopLeaderSkillDescription(2, 1), "first");
    EXPECT_EQ(Leader::loadCoopLeaderSkillDescription(9), "");
    using Skill = MstCoopSkillModel;
    EXPECT_FALSE(Skill::createCoopSkill(1, 1));
    EXPECT_EQ(Skill::loadCoopSkillDescription(1, 1), "");
    EXPECT_EQ(Skill::loadCoopSkillMaxMaterialCount(1, false), 0);
    EXPECT_EQ(Skill::getUseSkillBookId(false, 3), 9217);
    EXPECT_EQ(Skill::getUseSkillBookId(true, 3), 9207);
    EXPECT_FALSE(MstCoopStatusModel::loadCoopStatus(1, 1));
    addRows<MstCoopActionModel>("serverId, characterTypeId, subCharacterTypeId, name",
                                "(1, 2, 3, 'charge')");
    EXPECT_EQ(MstCoopActionModel::loadCoopActionDescription(2, 3)->name, "charge");
    EXPECT_FALSE(MstCoopActionModel::loadCoopActionDescription(2));
}

TEST_F(MasterArenaTest, knowsRaids) {
    using Event = MstVinclaBattleEventModel;
    EXPECT_FALSE(Event::getAvailableModel(kNow));
    addRows<Event>("serverId, startAt, endAt",
                   "(1, " + period(1, 9) + "), (2, " + period(-9, 0) + "), (3, " + kAlways + ")");
    EXPECT_EQ(Event::getAvailableModel(kNow)->serverId, 2);
    EXPECT_FALSE(Event::FindById(4));
    addRows<MstVinclaBattleEventQuestModel>("serverId, questId, vinclaBattleEventId", "(1, 10, 2)");
    EXPECT_EQ(MstVinclaBattleEventQuestModel::getQuestId(1), 10);
    EXPECT_EQ(MstVinclaBattleEventQuestModel::getVinclaBattleEventId(2), -1);
    addRows<MstVinclaBattleEventRankRewardModel>("vinclaBattleEventId", "(2), (2)");
    EXPECT_TRUE(MstVinclaBattleEventRankRewardModel::isExist(2));
    EXPECT_EQ(MstVinclaBattleEventRankRewardModel::getRewards(2).size(), 2);
    EXPECT_FALSE(MstVinclaBattleEventAllianceRankRewardModel::isExist(2));
    EXPECT_TRUE(MstVinclaBattleEventAllianceRankRateRewardModel::getRewards(2).empty());
    EXPECT_TRUE(MstVinclaBattleEventAllianceMissionRewardModel::getRewards(2, 1).empty());
    EXPECT_FALSE(MstVinclaAllianceRankModel::createVinclaAllianceRankModel(1));
    addRows<MstVinclaAllianceRankMapModel>("vinclaBattleEventId, conditionGroup", "(2, 7)");
    EXPECT_EQ(MstVinclaAllianceRankMapModel::getConditionGroupId(2), 7);
    EXPECT_EQ(MstVinclaAllianceRankMapModel::getConditionGroupId(3), 0);
    EXPECT_FALSE(MstVinclaAllianceRankConditionModel::createConditionModel(7, 1));
    EXPECT_TRUE(MstVinclaAllianceRankConditionModel::getConditionModels(7).empty());
    addRows<MstVinclaRankModel>("rank, minVinclaPoint, buffDescriptionForList", "(3, 300, 'more')");
    EXPECT_EQ(MstVinclaRankModel::getVinclaRankBuffDescription(3), "more");
    EXPECT_EQ(MstVinclaRankModel::getVinclaRankBuffEffectsJson(4), "");
    EXPECT_EQ(MstVinclaRankModel::getVinclaRankMinPoint(4), 0);

    using Gasha = MstVinclaGashaModel;
    addRows<Gasha>(
        "serverId, vinclaBattleEventId, startAt, endAt",
        "(1, 5, " + kAlways + "), (2, 7, " + period(-1, 0) + "), (3, 7, " + period(-9, -1) + ")");
    EXPECT_EQ(column(Gasha::getAvailableModels(kNow), &Gasha::serverId), (std::vector<int>{2, 1}));
    EXPECT_EQ(Gasha::getModelFromEventId(7, kNow).size(), 1);
    EXPECT_TRUE(Gasha::getModelFromGashaId(2, kNow));
    EXPECT_FALSE(Gasha::getModelFromGashaId(3, kNow));
    using Box = MstVinclaGashaBoxModel;
    addRows<Box>("serverId, vinclaGachaId, sequence", "(1, 1, 2), (2, 1, 1)");
    EXPECT_EQ(Box::getModelsFromGashaId(1).front().serverId, 2);
    EXPECT_EQ(Box::getModelFromGashaIdAndSequence(1, 2)->serverId, 1);
    EXPECT_FALSE(Box::getModelFromGashaIdAndSequence(1, 3));
    EXPECT_FALSE(Box::getModelFromBoxId(3));
    using Content = MstVinclaGashaContentModel;
    addRows<Content>(
        "serverId, vinclaGachaBoxId, effectLevel, plusStamina, plusAttack, plusHealing",
        "(1, 1, 1, 3, -2, 5), (2, 1, 3, 0, 0, 0), (3, 1, 2, 0, 0, 0)");
    EXPECT_EQ(column(Content::getContentsFromBoxId(1, true), &Content::effectLevel),
              (std::vector<int>{3, 2, 1}));
    EXPECT_EQ(Content::getContentsFromBoxId(1, false).front().effectLevel, 1);
    EXPECT_EQ(Content::getContentFromId(1)->getPlusValue(), 8);
}

TEST_F(MasterArenaTest, knowsTheBoardGame) {
    using Badge = MstMapGameBadgeModel;
    addRows<Badge>("lowestRank, fileName", "(100, 'c'), (1, 'a'), (10, 'b')");
    const std::map<int, std::string> badges{{-5, ""},  {0, ""},   {1, "a"},   {2, "b"},
                                            {10, "b"}, {11, "c"}, {100, "c"}, {101, ""}};
    for (const auto& [ranking, fileName] : badges) {
        EXPECT_EQ(Badge::getBadgeFileName(ranking), fileName) << ranking;
    }
    EXPECT_EQ(Badge::getLeagueType(7), 1);
    EXPECT_TRUE(Badge::isTopLeague(3));

    using Card = MstMapGameCardModel;
    addRows<Card>("serverId, name", "(3, 'net'), (5, 'map')");
    EXPECT_EQ(column(Card::getMapGameCardModels({5, 9, 3, 5}), &Card::serverId), (Ids{5, 3, 5}));
    EXPECT_FALSE(Card::getMapGameCardModel(9));
    addRows<MstMapGameCardBoostModel>("serverId, mapGameEventId, cardType",
                                      "(1, 7, 'A'), (2, 7, 'A'), (3, 7, 'B')");
    EXPECT_EQ(MstMapGameCardBoostModel::getMapGameCardBoosts(7, {2, 3}, "A").size(), 1);

    using Information = MstMapGameInformationModel;
    addRows<Information>("mapGameId, questDrops, mapDrops",
                         R"((1, 'x', '[{"content_type":"Jewel","content_id":2.5},)"
                         R"({"content_type":"jewel","content_id":4,"display":false}]'))");
    const auto information = Information::getInformationFromMapGameId(1);
    EXPECT_TRUE(information->getQuestDrops().empty());
    EXPECT_TRUE(information->getQuestDropCharacters().empty());
    const auto drops = information->getMapDrops();
    ASSERT_EQ(drops.size(), 2);
    EXPECT_EQ(drops[0].contentType, Information::CONTENT_TYPE_JEWEL);
    EXPECT_EQ(drops[0].contentId, -1);
    EXPECT_TRUE(drops[0].isDisplayed);
    EXPECT_EQ(drops[1].contentType, Information::CONTENT_TYPE_UNKNOWN);
    EXPECT_FALSE(Information::getInformationFromMapGameId(2));

    addRows<MstMapGameLeagueRankRewardsModel>("leagueId, rankTop", "(1, 4), (1, 1)");
    EXPECT_EQ(MstMapGameLeagueRankRewardsModel::getLeagueRankRewards(1).front().rankTop, 1);
    EXPECT_TRUE(MstMapGameLeagueRankRateRewardsModel::getLeagueRankRewards(1).empty());
    addRows<MstMapGamePointModel>("mapGameLeagueId, targetPoint", "(1, 100), (1, 300)");
    EXPECT_EQ(MstMapGamePointModel::getTotalPoints(1).front().targetPoint, 300);
    using Bonus = MstMapGamePointBonusModel;
    addRows<Bonus>("serverId, mapGameTotalPointId, pickup", "(1, 11, 0), (2, 11, 1), (3, 12, 0)");
    EXPECT_EQ(Bonus::getTotalPointBonuses(11).front().serverId, 2);
    EXPECT_EQ(Bonus::createTotalPointMainBonusModel(11)->serverId, 2);
    EXPECT_FALSE(Bonus::createTotalPointMainBonusModel(12));
    EXPECT_FALSE(MstMapGameSquareGrowthGroupModel::createModel(1));
    EXPECT_FALSE(MstMapGameSquareGrowthModel::createModel(1, 1));
    EXPECT_FALSE(MstMapGameEventModel::getAvailableModel(kNow));
}

}  // namespace
