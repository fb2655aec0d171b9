// Models that only look up rows by one or two columns.

#include <functional>

#include "db/models/master/arena/MstAssaultRumbleAllianceRankConditionModel.h"
#include "db/models/master/arena/MstAssaultRumbleAllianceRankModel.h"
#include "db/models/master/arena/MstAssaultRumbleEnemyDeckModel.h"
#include "db/models/master/arena/MstAssaultRumbleEventAllianceRankMapModel.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/arena/MstPiratesAbilityModel.h"
#include "db/models/master/arena/MstPiratesActiveSkillModel.h"
#include "db/models/master/arena/MstPiratesGpAbilityEffectModel.h"
#include "db/models/master/arena/MstPiratesGpAbilityModel.h"
#include "db/models/master/arena/MstPiratesNpcUserModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillEffectModel.h"
#include "db/models/master/arena/MstPiratesSuperActiveSkillModel.h"
#include "db/models/master/arena/MstZurovezEraroChallengeRewardModel.h"
#include "db/models/master/arena/MstZurovezEraroStageRankingRewardModel.h"
#include "db/models/master/boardgame/MstMapGameLeagueRankRateRewardsModel.h"
#include "db/models/master/boardgame/MstMapGameSquareGrowthGroupModel.h"
#include "db/models/master/boardgame/MstMapGameSquareGrowthModel.h"
#include "db/models/master/colosseum/MstColosseumGroupBossModel.h"
#include "db/models/master/coop/MstCoopAdventureCampaignModel.h"
#include "db/models/master/coop/MstCoopQuestModel.h"
#include "db/models/master/coop/MstCoopSkillModel.h"
#include "db/models/master/coop/MstCoopStatusModel.h"
#include "db/models/master/home/MstFacilityRewardModel.h"
#include "db/models/master/home/MstFellowRankScoreModel.h"
#include "db/models/master/home/MstLoginStampCampaignModel.h"
#include "db/models/master/raid/MstVinclaAllianceRankConditionModel.h"
#include "db/models/master/raid/MstVinclaAllianceRankModel.h"
#include "db/models/master/raid/MstVinclaBattleEventAllianceMissionRewardModel.h"
#include "db/models/master/raid/MstVinclaBattleEventAllianceRankRateRewardModel.h"
#include "db/models/master/raid/MstVinclaBattleEventAllianceRankRewardModel.h"
#include "db/models/master/raid/MstVinclaBattleEventModel.h"
#include "db/models/master/rungame/MstRunGameRankConditionModel.h"
#include "db/models/master/rungame/MstRunGameShareMessageModel.h"
#include "db/models/master/trail/MstTrailStatueModel.h"
#include "db/models/master/world/MstScenarioModel.h"
#include "tests/kit/MasterTest.h"

namespace {

// Adds nothing to MasterTest; the subclass gives these tests a suite name of their own.
class MasterLookupTest : public MasterTest {};

// Holds one row whose first column is 5 and whose second, if it has one, is 2.
template <class Model>
void expectFinds(const std::string& columns, const std::function<bool(int, int)>& finds) {
    // The checks below run for many models, so a failing line number alone would not tell which
    // one. The trace adds the table's type to the message.
    SCOPED_TRACE(Model::table__.type);
    // The comma decides the shape of the row: "serverId" gives (5), while "piratesStyle, level"
    // gives (5, 2). A column list must therefore name one or two columns, in the order in which
    // finds passes its arguments on.
    const bool hasTwo = columns.find(',') != std::string::npos;
    addRows<Model>(columns, hasTwo ? "(5, 2)" : "(5)");
    EXPECT_TRUE(finds(5, 2));
    // Swapped values must find nothing. This catches a two-column lookup that compares its
    // arguments with the wrong columns; with one column, it checks that an unknown id, 2, is not
    // found.
    EXPECT_FALSE(finds(2, 5));
    // The answer must be the opposite of hasTwo. With two columns, (5, 3) misses because the
    // second value differs; with one column, the row must still be found, since the second
    // argument is ignored.
    EXPECT_NE(finds(5, 3), hasTwo);
}

// Takes lookups that are plain functions of one int64_t and return something with has_value. It
// wraps the pointer in a closure that ignores the second number. The inner call reaches the
// std::function overload, not this one again, because a closure is no match for Answer
// (*)(int64_t) in template deduction.
template <class Model, class Answer>
void expectFinds(const std::string& columns, Answer (*find)(int64_t)) {
    expectFinds<Model>(columns, [=](int id, int) { return find(id).has_value(); });
}

TEST_F(MasterLookupTest, findsSingleRows) {
    // Only the function is handed over here, so it must have the signature the pointer overload
    // expects: one int64_t in, an optional-like value out.
    expectFinds<MstAssaultRumbleEventModel>("serverId",
                                            MstAssaultRumbleEventModel::loadAssaultRumbleEvent);
    expectFinds<MstAssaultRumbleAllianceRankModel>(
        "serverId", MstAssaultRumbleAllianceRankModel::createAllianceRankModel);
    // This model is looked up by uniqueId rather than serverId, so the 5 goes into that column.
    expectFinds<MstColosseumGroupBossModel>(
        "uniqueId", MstColosseumGroupBossModel::getColosseumGroupBossModelWithUniqueId);
    expectFinds<MstCoopAdventureCampaignModel>("serverId",
                                               MstCoopAdventureCampaignModel::createModel);
    expectFinds<MstFacilityRewardModel>("serverId", MstFacilityRewardModel::getFacilityRewardModel);
    expectFinds<MstFellowRankScoreModel>("serverId", MstFellowRankScoreModel::queryById);
    expectFinds<MstLoginStampCampaignModel>("serverId",
                                            MstLoginStampCampaignModel::getModelFromCampaignId);
    expectFinds<MstMapGameSquareGrowthGroupModel>("serverId",
                                                  MstMapGameSquareGrowthGroupModel::createModel);
    expectFinds<MstPiratesAbilityModel>("serverId", MstPiratesAbilityModel::getModel);
    expectFinds<MstPiratesActiveSkillModel>("serverId", MstPiratesActiveSkillModel::getModel);
    expectFinds<MstPiratesGpAbilityModel>("serverId", MstPiratesGpAbilityModel::getModel);
    expectFinds<MstPiratesSuperActiveSkillModel>("serverId",
                                                 MstPiratesSuperActiveSkillModel::getModel);
    expectFinds<MstVinclaAllianceRankModel>(
        "serverId", MstVinclaAllianceRankModel::createVinclaAllianceRankModel);
    // A lambda picks the std::function overload directly. It drops the second number, so (5, 3)
    // still finds the row, as the one-column case demands.
    expectFinds<MstTrailStatueModel>("serverId", [](int id, int) {
        return MstTrailStatueModel::getStatueDataById(id).has_value();
    });
    expectFinds<MstVinclaBattleEventModel>("serverId", [](int id, int) {
        return MstVinclaBattleEventModel::FindById(id).has_value();
    });
}

// Each model here must respect both columns: the row (5, 2) is found with (5, 2), but not with (2,
// 5) or (5, 3). A lookup that used only the first column would fail on (5, 3).
TEST_F(MasterLookupTest, findsRowsByTwoColumns) {
    // conditionGroup comes first in both the column list and the call. If only one of them were
    // turned round, the question with (5, 2) would miss the row.
    expectFinds<MstAssaultRumbleAllianceRankConditionModel>(
        "conditionGroup, assaultRumbleAllianceRankId", [](int group, int rank) {
            return MstAssaultRumbleAllianceRankConditionModel::createConditionModel(group, rank)
                .has_value();
        });
    expectFinds<MstAssaultRumbleEnemyDeckModel>("serverId, assaultRumbleBossId", [](int deck,
                                                                                    int boss) {
        return MstAssaultRumbleEnemyDeckModel::loadAssaultRumbleEnemyDeck(deck, boss).has_value();
    });
    expectFinds<MstCoopSkillModel>("piratesStyle, level", [](int style, int level) {
        return MstCoopSkillModel::createCoopSkill(style, level).has_value();
    });
    expectFinds<MstCoopStatusModel>("piratesStyle, level", [](int style, int level) {
        return MstCoopStatusModel::loadCoopStatus(style, level).has_value();
    });
    expectFinds<MstMapGameSquareGrowthModel>(
        "mapGameSquareGrowthGroupId, level", [](int group, int level) {
            return MstMapGameSquareGrowthModel::createModel(group, level).has_value();
        });
    expectFinds<MstPiratesGpAbilityEffectModel>(
        "piratesGpAbilityId, level", [](int skill, int level) {
            return MstPiratesGpAbilityEffectModel::getModel(skill, level).has_value();
        });
    expectFinds<MstPiratesPassiveSkillEffectModel>(
        "piratesPassiveSkillId, level", [](int skill, int level) {
            return MstPiratesPassiveSkillEffectModel::getModel(skill, level).has_value();
        });
    expectFinds<MstRunGameShareMessageModel>("shareMessageGroup, difficulty", [](int group,
                                                                                 int difficulty) {
        return MstRunGameShareMessageModel::loadShareMessageModel(group, difficulty).has_value();
    });
    expectFinds<MstVinclaAllianceRankConditionModel>(
        "conditionGroup, vinclaAllianceRankId", [](int group, int rank) {
            return MstVinclaAllianceRankConditionModel::createConditionModel(group, rank)
                .has_value();
        });
    // This lookup returns a list, so a match shows as a list that is not empty rather than as
    // has_value.
    expectFinds<MstVinclaBattleEventAllianceMissionRewardModel>(
        "vinclaBattleEventId, conditionType", [](int event, int type) {
            return !MstVinclaBattleEventAllianceMissionRewardModel::getRewards(event, type).empty();
        });
    expectFinds<MstZurovezEraroStageRankingRewardModel>(
        "zurovezEraroId, zurovezEraroStageType", [](int season, int type) {
            // The stage type goes in as text: the row is written with the number 2 and must be
            // found by the string "2".
            return !MstZurovezEraroStageRankingRewardModel::getStageRankingRewards(
                        season, std::to_string(type))
                        .empty();
        });
}

// These lists are asked for by the parent's id alone. One child row under parent 5 is enough: the
// list for 5 must hold something and the list for 2 must be empty.
TEST_F(MasterLookupTest, listsRowsOfAParent) {
    expectFinds<MstMapGameLeagueRankRateRewardsModel>("leagueId", [](int league, int) {
        return !MstMapGameLeagueRankRateRewardsModel::getLeagueRankRewards(league).empty();
    });
    expectFinds<MstRunGameRankConditionModel>("conditionGroup", [](int group, int) {
        return !MstRunGameRankConditionModel::getRankCondition(group).empty();
    });
    expectFinds<MstVinclaBattleEventAllianceRankRewardModel>(
        "vinclaBattleEventId", [](int event, int) {
            return !MstVinclaBattleEventAllianceRankRewardModel::getRewards(event).empty();
        });
    expectFinds<MstVinclaBattleEventAllianceRankRateRewardModel>(
        "vinclaBattleEventId", [](int event, int) {
            return !MstVinclaBattleEventAllianceRankRateRewardModel::getRewards(event).empty();
        });
    expectFinds<MstZurovezEraroChallengeRewardModel>("zurovezEraroId", [](int season, int) {
        return !MstZurovezEraroChallengeRewardModel::getChallengeRewards(season).empty();
    });
}

TEST_F(MasterLookupTest, readsSingleValues) {
    // The two columns get different values, so returning the event id instead of the group would
    // show up as 5 instead of 2.
    addRows<MstAssaultRumbleEventAllianceRankMapModel>("assaultRumbleEventId, conditionGroup",
                                                       "(5, 2)");
    EXPECT_EQ(MstAssaultRumbleEventAllianceRankMapModel::getConditionGroupId(5), 2);
    addRows<MstCoopQuestModel>("questId, trailBossLevel", "(5, 2)");
    EXPECT_EQ(MstCoopQuestModel::getTrailSelectLevel(5), 2);
    addRows<MstPiratesNpcUserModel>("serverId, nickname", "(5, 'Dummy')");
    EXPECT_EQ(MstPiratesNpcUserModel::loadNpcUserName(5), "Dummy");
    addRows<MstScenarioModel>("scenarioId, scenarioName, isTransparentBackground",
                              "(5, 'harbour', 1)");
    EXPECT_EQ(MstScenarioModel::getMypageScenarioData(5).scenarioName, "harbour");
    EXPECT_TRUE(MstScenarioModel::getMypageScenarioData(5).isTransparentBackground);
    // No scenario 2 exists. The answer is a plain value and not an optional, so the miss is told
    // by a scenarioId of -1, which a caller has to test before using the rest.
    EXPECT_EQ(MstScenarioModel::getMypageScenarioData(2).scenarioId, -1);
}

}  // namespace
