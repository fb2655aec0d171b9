/*
 * Checks the lookups behind the shop, the island, the login stamps and the ships, with small sets
 * of rows chosen so that each wrong filter or sort order changes the result. Most lookups take the
 * time as an argument, so the tests place periods around kNow instead of waiting for a clock. A
 * period includes both its ends, which is why many rows start or end exactly at kNow. Inserts add
 * to what a test has already stored, so checks for an empty table have to come before the rows are
 * added.
 */
#include "db/master/MstGasha.h"
#include "db/models/master/character/MstCompositionRateScheduleModel.h"
#include "db/models/master/character/MstExtraditionRateScheduleModel.h"
#include "db/models/master/character/MstMaterialGuideModel.h"
#include "db/models/master/event/MstGreatFeastModel.h"
#include "db/models/master/home/MstFacilityLevelModel.h"
#include "db/models/master/home/MstFacilityModel.h"
#include "db/models/master/home/MstLoginStampBonusModel.h"
#include "db/models/master/home/MstLoginStampSquareModel.h"
#include "db/models/master/home/MstShipEffectScheduleModel.h"
#include "db/models/master/home/MstShipLevelModel.h"
#include "db/models/master/shop/MstFreeGashaScheduleModel.h"
#include "db/models/master/shop/MstGachaStepBonusModel.h"
#include "db/models/master/shop/MstGashaDiscountScheduleModel.h"
#include "db/models/master/shop/MstGashaGroupModel.h"
#include "db/models/master/shop/MstGashaModel.h"
#include "db/models/master/shop/MstPrizeExchangeInformationModel.h"
#include "db/models/master/shop/MstPrizeExchangeModel.h"
#include "db/models/master/shop/MstRecommendedGachaCharacterModel.h"
#include "tests/kit/MasterTest.h"

namespace {

using Ids = std::vector<int64_t>;

class MasterShopTest : public MasterTest {};

TEST_F(MasterShopTest, listsTheGachasOfTheMoment) {
    using Gasha = MstGashaModel;
    // Row 1 is a disabled friend gacha, 11 closes at kNow, 13 opens at kNow, 14 has a condition,
    // 15 is disabled and 16 has the endAt 915116400.
    addRows<Gasha>(
        "uniqueId, pointName, enable, conditionExists, descriptionPriority, startAt, "
        "endAt",
        "(1, 'FELLOWSHIP', 0, 0, 0, " + kAlways + "), (11, 'DPOINT', 1, 0, 3, " + period(-5, 0) +
            "), (12, 'DPOINT', 1, 0, 1, " + period(-9, 9) + "), (13, 'DPOINT', 1, 0, 1, " +
            period(0, 9) + "), (14, 'DPOINT', 1, 1, 0, " + kAlways + "), (15, 'DPOINT', 0, 0, 0, " +
            kAlways + "), (16, 'DPOINT', 1, 0, 9, " + std::to_string(kNow) + ", 915116400)");
    // Lower descriptionPriority comes first: 1, 1, 3, 9. Rows 12 and 13 tie at 1, and 13 wins.
    // With true, row 14 is left out for its conditionExists, and 15 is out because it is disabled.
    EXPECT_EQ(column(Gasha::createCurrentRareGashas(true, kNow), &Gasha::uniqueId),
              (Ids{13, 12, 11, 16}));
    // With false, gachas with a condition are let in, and 14 leads with priority 0.
    EXPECT_EQ(Gasha::createCurrentRareGashas(false, kNow).front().uniqueId, 14);
    EXPECT_EQ(Gasha::createCurrentRareGasha(true, kNow)->uniqueId, 13);
    // One moment later 11 has closed, while the others stay in the same order.
    EXPECT_EQ(column(Gasha::createCurrentGashas("DPOINT", true, kNow + 1), &Gasha::uniqueId),
              (Ids{13, 12, 16}));
    EXPECT_TRUE(Gasha::createCurrentSuperJewelGashas(false, kNow).empty());
    EXPECT_EQ(column(Gasha::createCurrentFriendGashas(true, kNow), &Gasha::uniqueId), Ids{1})
        << "without another one, the usual one is there";
    EXPECT_EQ(Gasha::createCurrentFriendGasha(true, kNow)->uniqueId, 1);
    EXPECT_FALSE(Gasha::createGashaFromId(99));
    // This has to run before the tutorial row is added below.
    EXPECT_FALSE(Gasha::createTutorialGasha(kNow));

    addRows<Gasha>("uniqueId, gashaType, enable, requiredPoint, startAt, endAt",
                   "(20, 'Gacha::Tutorial', 1, 99, " + kAlways +
                       "), (21, 'Gacha::Emulation::BeginnerFree', 1, 0, " + kAlways + ")");
    const auto tutorial = Gasha::createTutorialGasha(kNow);
    EXPECT_EQ(tutorial->uniqueId, 20);
    // The row asks for 99 points, but the tutorial gacha is handed out with 5, whatever the table
    // says.
    EXPECT_EQ(tutorial->requiredPoint, 5);
    EXPECT_TRUE(tutorial->isMultipleRareGasha());
    EXPECT_EQ(column(Gasha::createBeginnerFreeGasha(kNow), &Gasha::uniqueId), Ids{21});
}

TEST_F(MasterShopTest, leadsThroughTheStepsOfAGacha) {
    using Step = MstGashaGroupModel;
    // Only 102 is marked for the first round. Gacha 999, which a step below refers to, is left
    // without a row on purpose.
    addRows<MstGashaModel>("uniqueId, gashaType",
                           "(101, ''), (102, 'Gacha::Step::OnlyFirst'), (103, ''), (104, '')");
    // Step 1 has two gachas, steps 3 and 5 have none, and step 6 leads to a gacha that doesn't
    // exist.
    addRows<Step>("parentGashaId, step, gashaId",
                  "(1, 4, 104), (1, 1, 101), (1, 1, 102), (1, 2, 103), (1, 6, 999)");
    // In round 0 step 1 takes the first-only gacha 102, and in round 1 it takes 101. Step 3 has no
    // row and moves on to step 4. Step 5 would move on to 6, but gacha 999 isn't there, so nothing
    // is found.
    const struct {
        int step, loops;
        int64_t gasha;  // 0 for none
    } cases[] = {{1, 0, 102}, {1, 1, 101}, {2, 0, 103}, {3, 0, 104}, {5, 0, 0}};
    for (const auto& [step, loops, gasha] : cases) {
        const auto found = Step::createStepUpGashaFromId(1, step, loops);
        EXPECT_EQ(found ? found->gashaId.value() : 0, gasha) << step << " " << loops;
        // The last step is 4 and not 6, since a step without its gacha doesn't count. When nothing
        // was found, the check compares 4 with itself and passes.
        EXPECT_EQ(found ? found->lastStep : 4, 4);
    }
    EXPECT_EQ(Step::createCurrentStepUpGashaFromId(1, 4)->gashaId, 104);
    // Unlike createStepUpGashaFromId, this lookup wants the exact step and doesn't move from 3 on
    // to 4.
    EXPECT_FALSE(Step::createCurrentStepUpGashaFromId(1, 3));
    EXPECT_EQ(Step::createStepUpGashaFromParentGashaId(1)->step, 1);

    using Bonus = MstGachaStepBonusModel;
    addRows<Bonus>("parentGachaId, step", "(1, 6), (1, 3)");
    // The nearest bonus at or after the step is taken: from 2 it is 3, from 4 it is 6. The rows
    // are added in reverse, so the first row found would be wrong.
    EXPECT_EQ(Bonus::createBonusFromIdByStepRange(1, 2)->step, 3);
    EXPECT_EQ(Bonus::createBonusFromIdByStepRange(1, 4)->step, 6);
    // A bonus further ahead isn't enough here: step 4 gives false although 6 follows, and step 6
    // itself gives true.
    EXPECT_FALSE(Bonus::existsConfirmGachaStepBonusByStepRange(1, 4));
    EXPECT_TRUE(Bonus::existsConfirmGachaStepBonusByStepRange(1, 6));
}

TEST_F(MasterShopTest, findsSpecialOffers) {
    using Free = MstFreeGashaScheduleModel;
    // Schedules 1 and 2 meet at kNow, so both are current at that moment. Their try counts, 9 and
    // 10, lie on either side of the limit for isFree10Gasha.
    addRows<Free>("uniqueId, gashaId, tryCount, startAt, endAt",
                  "(1, 10, 9, " + period(-1, 0) + "), (2, 10, 10, " + period(0, 9) +
                      "), (3, 11, 1, " + period(-9, -1) + ")");
    EXPECT_EQ(Free::createCurrentFreeGashaSchedules(kNow).size(), 2);
    EXPECT_EQ(Free::createCurrentFreeGashaSchedule(kNow + 1)->uniqueId, 2);
    // Both schedules of gacha 10 are open now, and the first one is returned.
    EXPECT_EQ(Free::createAvailableFreeGashaSchedule(kNow, 10)->uniqueId, 1);
    EXPECT_FALSE(Free::createAvailableFreeGashaSchedule(kNow, 11));
    // This lookup goes by uniqueId and takes no time.
    EXPECT_FALSE(Free::createBeginnerFreeGashaSchedule(1)->isFree10Gasha());
    EXPECT_TRUE(Free::createBeginnerFreeGashaSchedule(2)->isFree10Gasha());

    using Discount = MstGashaDiscountScheduleModel;
    // The discount ended one before kNow: it is gone at kNow, still there at kNow - 1, and can be
    // fetched by its id at either time.
    addRows<Discount>("uniqueId, gashaId, startAt, endAt", "(1, 10, " + period(-9, -1) + ")");
    EXPECT_FALSE(Discount::createCurrentGashaDiscountSchedule(kNow));
    EXPECT_TRUE(Discount::createCurrentGashaDiscountSchedules(kNow).empty());
    EXPECT_TRUE(Discount::createAvailableDiscountSchedule(kNow - 1, 10));
    EXPECT_TRUE(Discount::createModelFromId(1));

    EXPECT_FALSE(MstCompositionRateScheduleModel::getCurrentSchedule(kNow));
    // The period lasts for the single moment kNow. The 2.5 among the ids is no whole number, so it
    // is skipped and the ids around it are kept.
    addRows<MstExtraditionRateScheduleModel>("uniqueId, characterIdsJson, startAt, endAt",
                                             "(1, '[101, 2.5, 102]', " + period(0, 0) + ")");
    const auto extradition = MstExtraditionRateScheduleModel::getCurrentSchedule(kNow);
    EXPECT_EQ(extradition->getBonusAppliedCharacterIds(), (Ids{101, 102}));
    // 0 stands for no feast and is checked before the row is added.
    EXPECT_EQ(MstGreatFeastModel::getAvailableModelId(kNow), 0);
    addRows<MstGreatFeastModel>("serverId, startAt, endAt", "(6, " + period(-1, 0) + ")");
    EXPECT_EQ(MstGreatFeastModel::getAvailableModelId(kNow), 6);

    // The higher priority comes first. Character 12 has the highest of all but belongs to gacha 2,
    // so it must not appear.
    addRows<MstRecommendedGachaCharacterModel>("gachaId, characterId, priority",
                                               "(1, 10, 1), (1, 11, 3), (2, 12, 9)");
    EXPECT_EQ(
        column(MstRecommendedGachaCharacterModel::getCurrentGachaRecommendedCharacterModels(1),
               &MstRecommendedGachaCharacterModel::characterId),
        (std::vector<int>{11, 10}));
}

TEST_F(MasterShopTest, sellsWhatIsOnSale) {
    using Exchange = MstPrizeExchangeModel;
    // Offers 2 and 3 share priority 9, and offer 5 belongs to event 70.
    addRows<Exchange>("serverId, storeType, priority, specificEventId",
                      "(1, 'PrizeExchange::Jewel', 5, 0), (2, 'PrizeExchange::Jewel', 9, 0),"
                      "(3, 'PrizeExchange::Jewel', 9, 0), (4, 'PrizeExchange::Jewel', 1, 0),"
                      "(5, 'PrizeExchange::TrailEvent', 1, 70)");
    // Offer 3 has a constraint that ended and one that is open, offer 1 only has constraints to
    // come, and offer 2 has none. The constraint with id 14 names offer 4 but another store type,
    // so it must not close the offer.
    addRows<MstPrizeExchangeConstraintModel>(
        "serverId, storeType, prizeExchangeId, startAt, endAt",
        "(10, 'PrizeExchange::Jewel', 3, " + period(-9, -1) + ")," +
            "(11, 'PrizeExchange::Jewel', 3, " + period(-5, 0) + ")," +
            "(12, 'PrizeExchange::Jewel', 1, " + period(1, 5) + ")," +
            "(13, 'PrizeExchange::Jewel', 1, " + period(3, 4) + ")," +
            "(14, 'PrizeExchange::Normal', 4, " + period(-9, -1) + ")");
    Ids sold;
    Ids constraints;
    for (const auto& offer : Exchange::getCurrentExchanges(kNow, {Exchange::STORE_TYPE_JEWEL})) {
        sold.push_back(offer.exchange.serverId);
        // 0 stands for an offer that is sold without a constraint.
        constraints.push_back(offer.constraint ? offer.constraint->serverId.value() : 0);
    }
    // An offer is on sale when one of its constraints is open or when it has none. So 1 drops out,
    // while 3, 2 and 4 stay, sorted by falling priority, with 3 ahead of 2 in the tie.
    EXPECT_EQ(sold, (Ids{3, 2, 4}));
    EXPECT_EQ(constraints, (Ids{11, 0, 0}));
    // Without an event id the offers of events are included: three for jewels and one for the
    // trail make 4.
    EXPECT_EQ(Exchange::getCurrentExchanges(
                  kNow, {Exchange::STORE_TYPE_JEWEL, Exchange::STORE_TYPE_TRAIL})
                  .size(),
              4);
    EXPECT_EQ(Exchange::getCurrentExchanges(kNow, {Exchange::STORE_TYPE_TRAIL}, 70).size(), 1);
    // With an event id, an offer of another event is left out.
    EXPECT_TRUE(Exchange::getCurrentExchanges(kNow, {Exchange::STORE_TYPE_TRAIL}, 71).empty());

    // Only starts later than the given time count: from kNow it is kNow + 1, and from kNow + 1 it
    // is already kNow + 3.
    EXPECT_EQ(Exchange::getNextStart(kNow, {Exchange::STORE_TYPE_JEWEL}), kNow + 1);
    EXPECT_EQ(Exchange::getNextStart(kNow + 1, {Exchange::STORE_TYPE_JEWEL}), kNow + 3);
    // Constraint 11 ends at kNow itself and is passed over. Of the later ends, + 5 and + 4, the
    // nearer one is taken.
    EXPECT_EQ(Exchange::getNextEnd(kNow, {Exchange::STORE_TYPE_JEWEL}), kNow + 4);
    // Of the past starts, - 9 and - 5, the later one is taken.
    EXPECT_EQ(Exchange::getLastStart(kNow, {Exchange::STORE_TYPE_JEWEL}), kNow - 5);
    // The trail offer has no constraint, and the answer is then this fixed value.
    EXPECT_EQ(Exchange::getNextEnd(kNow, {Exchange::STORE_TYPE_TRAIL}), 915116400);
    EXPECT_FALSE(Exchange::hasZurovezEraroExchanges());
    EXPECT_FALSE(Exchange::hasMapGameExchanges());
    EXPECT_FALSE(Exchange::createPrizeExchangeModel(99));
    EXPECT_EQ(Exchange::createPrizeExchangeModel(1)->getGashaCoinType(),
              Exchange::GASHA_COIN_TYPE_NONE);

    using Constraint = MstPrizeExchangeConstraintModel;
    EXPECT_EQ(Constraint::getCurrentExchangeConstraints(kNow, Exchange::STORE_TYPE_JEWEL).size(),
              1);
    // The argument is the id of the offer, not of the constraint. No time is given, so the
    // constraint that has ended can be returned.
    EXPECT_EQ(Constraint::createPrizeExchangeConstraint(3)->serverId, 10);
    // Item 1 is highly recommended, items 2 and 3 aren't. Item 2 is featured all the same with its
    // end at kNow, but item 3 with the endAt 915116400 isn't.
    addRows<MstPrizeExchangeInformationModel>("serverId, highlyRecommended, startAt, endAt",
                                              "(1, 1, " + period(0, 9) + "), (2, 0, " +
                                                  period(-1, 0) + "), (3, 0, " +
                                                  std::to_string(kNow) + ", 915116400)");
    const auto featured = MstPrizeExchangeInformationModel::getFeaturedItems(kNow);
    EXPECT_EQ(column(featured, &MstPrizeExchangeInformationModel::serverId),
              (std::vector<int>{2, 1}));
}

TEST_F(MasterShopTest, findsTheGuideOfAMaterial) {
    using Guide = MstMaterialGuideModel;
    using Material = MstMaterialGuideMaterialModel;
    // The second row leads to guide 51, which has no row, and the third has its type in the wrong
    // case.
    addRows<Material>("contentType, contentId, materialGuideId",
                      "('Character', 5, 50), ('Item::Proficiency', 5, 51), ('character', 6, 50)");
    addRows<Guide>("serverId, category, description", "(50, 3, 'hunt'), (52, 4, 'shop')");
    // The way goes through two tables: material 5 of this type leads to guide 50, whose
    // description is 'hunt'.
    EXPECT_EQ(Guide::createModel(Material::CONTENT_TYPE_CHARACTER, 5)->description, "hunt");
    // A material row alone isn't enough; the guide it names must exist as well.
    EXPECT_FALSE(Guide::isExistMaterialCategoryModel(Material::CONTENT_TYPE_PROFICIENCY, 5));
    EXPECT_FALSE(Guide::isExistMaterialCategoryModel(Material::CONTENT_TYPE_CHARACTER, 6));
    // With one argument the lookup goes by category, not by serverId: category 4 is guide 52.
    EXPECT_EQ(Guide::createModel(4)->description, "shop");
    EXPECT_FALSE(Guide::createModel(5));
}

TEST_F(MasterShopTest, knowsTheIslandAndTheDailyStamps) {
    using Facility = MstFacilityModel;
    addRows<Facility>("serverId, priority, characterReward", "(1, 3, 1), (2, 1, 0), (3, 2, 0)");
    // The ids come in order of priority, 1, 2, 3, and not in the order of the rows.
    EXPECT_EQ(Facility::getAllFacilityIds(), (Ids{2, 3, 1}));
    EXPECT_TRUE(Facility::containsCharacter(1));
    EXPECT_FALSE(Facility::containsCharacter(9));
    EXPECT_FALSE(Facility::getFacilityModel(9));
    EXPECT_EQ(Facility::getAllFacilityModels().size(), 3);
    EXPECT_EQ(Facility::getFacilityType("Facility::Daily"), Facility::FACILITY_TYPE_DAILY);
    // The name of a type must match in case, or the type is unknown.
    EXPECT_EQ(Facility::getFacilityType("facility::Daily"), Facility::FACILITY_TYPE_UNKNOWN);

    using Level = MstFacilityLevelModel;
    // Levels 1 and 2 both need grade 3 and level 3 needs grade 5. The rows are added from the top
    // down to show that the list is sorted.
    addRows<Level>("facilityId, level, requiredPiratesGradeId, description",
                   "(1, 3, 5, 'c'), (1, 2, 3, 'b'), (1, 1, 3, 'a')");
    EXPECT_EQ(column(Level::getFacilityAllLevel(1), &Level::level), (std::vector<int>{1, 2, 3}));
    // Of the two levels that need grade 3, the higher one is returned.
    EXPECT_EQ(Level::getFacilityGradeModel(1, 3)->level, 2);
    EXPECT_FALSE(Level::getFacilityGradeModel(1, 4));
    // No level needs grade 4 exactly, so the lookup above finds nothing, while this one falls back
    // to the highest level below it.
    EXPECT_EQ(Level::getPrevReinforceLvFacilityGradeModel(1, 4)->level, 2);
    // The second argument is the level here, not the grade: grade 3 would have given 'a' or 'b'.
    EXPECT_EQ(Level::getFacilityDescription(1, 3), "c");
    EXPECT_EQ(Level::getFacilityDescription(1, 4), "");

    addRows<MstLoginStampSquareModel>("serverId, loginStampCampaignId, step",
                                      "(1, 7, 1), (2, 7, 2), (3, 7, 1)");
    addRows<MstLoginStampBonusModel>("serverId, loginStampSquareId", "(5, 1), (6, 1)");
    EXPECT_EQ(MstLoginStampSquareModel::getSquaresFromCampaignIdAndStep(7, 1).size(), 2);
    EXPECT_EQ(MstLoginStampBonusModel::getModelsFromSquareId(1).size(), 2);
    // Two bonuses share the square, and the lookup for one returns the first.
    EXPECT_EQ(MstLoginStampBonusModel::getModelFromSquareId(1)->serverId, 5);
}

TEST_F(MasterShopTest, findsTheHighestLevelsOfShips) {
    using Level = MstShipLevelModel;
    // Level 6 of ship 1 starts one after kNow and can't count yet; level 9 of ship 2 starts
    // exactly at kNow and does.
    addRows<Level>("shipId, level, requiredShipParts2, startAt",
                   "(1, 5, 1, 5), (1, 4, 1, 5), (1, 3, 0, 5), (1, 6, 1, " +
                       std::to_string(kNow + 1) + "), (2, 8, 0, 5), (2, 9, 0, " +
                       std::to_string(kNow) + ")");
    EXPECT_EQ(Level::getMaxLevelModel(1, kNow)->level, 5);
    // Levels 4 and 5 both need requiredShipParts2, and the normal maximum is the lower of them.
    // Ship 2 has no such level, so its normal maximum is simply its highest open one, 9.
    EXPECT_EQ(Level::getNormalMaxLevelModel(1, kNow)->level, 4);
    EXPECT_EQ(Level::getNormalMaxLevelModel(2, kNow)->level, 9);
    EXPECT_FALSE(Level::getMaxLevelModel(3, kNow));
    addRows<MstShipEffectScheduleModel>(
        "shipId, shipLevelId, startAt, endAt",
        "(1, 10, " + period(1, 2) + "), (1, 11, " + period(-1, 0) + ")");
    EXPECT_EQ(MstShipEffectScheduleModel::getCurrentSchedule(1, kNow)->shipLevelId, 11);
    EXPECT_FALSE(MstShipEffectScheduleModel::getCurrentSchedule(2, kNow));
}

}  // namespace
