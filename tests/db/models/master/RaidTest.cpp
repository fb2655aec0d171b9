/*
 * Checks the lookups of raid events and vincla gashas against rows that the test adds to the
 * master tables as it goes. The raid half follows an event to its quest, its rewards and its
 * alliance condition group, and the gasha half goes from gashas to boxes to contents. Rows stay
 * for the rest of the test, so an expectation depends on the inserts above it and their order
 * matters. A lookup that finds nothing answers with an empty result, 0, -1 or an empty string,
 * depending on the method.
 */
#include "db/models/master/raid/MstVinclaAllianceRankConditionModel.h"
#include "db/models/master/raid/MstVinclaAllianceRankMapModel.h"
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

class MasterRaidTest : public MasterTest {};

TEST_F(MasterRaidTest, knowsRaids) {
    using Event = MstVinclaBattleEventModel;
    EXPECT_FALSE(Event::getAvailableModel(kNow));
    // Event 1 starts one after kNow and event 2 ends exactly at kNow. Getting 2 shows that the
    // last moment still counts as open.
    addRows<Event>("serverId, startAt, endAt",
                   "(1, " + period(1, 9) + "), (2, " + period(-9, 0) + "), (3, " + kAlways + ")");
    EXPECT_EQ(Event::getAvailableModel(kNow)->serverId, 2);
    addRows<MstVinclaBattleEventQuestModel>("serverId, questId, vinclaBattleEventId", "(1, 10, 2)");
    EXPECT_EQ(MstVinclaBattleEventQuestModel::getQuestId(1), 10);
    // The argument isn't the event's id: the row belongs to event 2, yet 2 finds nothing and gives
    // -1.
    EXPECT_EQ(MstVinclaBattleEventQuestModel::getVinclaBattleEventId(2), -1);
    addRows<MstVinclaBattleEventRankRewardModel>("vinclaBattleEventId", "(2), (2)");
    EXPECT_TRUE(MstVinclaBattleEventRankRewardModel::isExist(2));
    EXPECT_EQ(MstVinclaBattleEventRankRewardModel::getRewards(2).size(), 2);
    EXPECT_FALSE(MstVinclaBattleEventAllianceRankRewardModel::isExist(2));
    addRows<MstVinclaAllianceRankMapModel>("vinclaBattleEventId, conditionGroup", "(2, 7)");
    EXPECT_EQ(MstVinclaAllianceRankMapModel::getConditionGroupId(2), 7);
    EXPECT_EQ(MstVinclaAllianceRankMapModel::getConditionGroupId(3), 0);
    EXPECT_TRUE(MstVinclaAllianceRankConditionModel::getConditionModels(7).empty());
    addRows<MstVinclaRankModel>("rank, minVinclaPoint, buffDescriptionForList", "(3, 300, 'more')");
    EXPECT_EQ(MstVinclaRankModel::getVinclaRankBuffDescription(3), "more");
    // Rank 4 has no row, so text falls back to "" and points to 0.
    EXPECT_EQ(MstVinclaRankModel::getVinclaRankBuffEffectsJson(4), "");
    EXPECT_EQ(MstVinclaRankModel::getVinclaRankMinPoint(4), 0);

    using Gasha = MstVinclaGashaModel;
    addRows<Gasha>(
        "serverId, vinclaBattleEventId, startAt, endAt",
        "(1, 5, " + kAlways + "), (2, 7, " + period(-1, 0) + "), (3, 7, " + period(-9, -1) + ")");
    // Gasha 2 ends at kNow and is still listed; 3 ended one earlier and isn't.
    EXPECT_EQ(column(Gasha::getAvailableModels(kNow), &Gasha::serverId), (std::vector<int>{2, 1}));
    EXPECT_EQ(Gasha::getModelFromEventId(7, kNow).size(), 1);
    EXPECT_TRUE(Gasha::getModelFromGashaId(2, kNow));
    EXPECT_FALSE(Gasha::getModelFromGashaId(3, kNow));
    using Box = MstVinclaGashaBoxModel;
    addRows<Box>("serverId, vinclaGachaId, sequence", "(1, 1, 2), (2, 1, 1)");
    // Box 2 was added last but has sequence 1, so it comes first.
    EXPECT_EQ(Box::getModelsFromGashaId(1).front().serverId, 2);
    EXPECT_EQ(Box::getModelFromGashaIdAndSequence(1, 2)->serverId, 1);
    EXPECT_FALSE(Box::getModelFromGashaIdAndSequence(1, 3));
    EXPECT_FALSE(Box::getModelFromBoxId(3));
    using Content = MstVinclaGashaContentModel;
    addRows<Content>(
        "serverId, vinclaGachaBoxId, effectLevel, plusStamina, plusAttack, plusHealing",
        "(1, 1, 1, 3, -2, 5), (2, 1, 3, 0, 0, 0), (3, 1, 2, 0, 0, 0)");
    // The flag turns the order round: true gives the highest effectLevel first, false the lowest.
    EXPECT_EQ(column(Content::getContentsFromBoxId(1, true), &Content::effectLevel),
              (std::vector<int>{3, 2, 1}));
    EXPECT_EQ(Content::getContentsFromBoxId(1, false).front().effectLevel, 1);
    // A negative bonus takes nothing off: 3 + 5 = 8, where a plain sum with -2 would give 6.
    EXPECT_EQ(Content::getContentFromId(1)->getPlusValue(), 8);
}

}  // namespace
