/*
 * Checks coop seasons, their rules, banned characters, quest groups and skill costs. The season
 * test runs one table of periods through every question a season can be asked here, so the answers
 * for playing, displaying and announcing are held against each other at the same moments. The
 * rules are parsed from JSON on a season that is never stored, while bans combine the ban list
 * with the versus relations of the character table.
 */
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/coop/MstCoopActionModel.h"
#include "db/models/master/coop/MstCoopAdventureCampaignModel.h"
#include "db/models/master/coop/MstCoopAdventureModel.h"
#include "db/models/master/coop/MstCoopBanCharacterModel.h"
#include "db/models/master/coop/MstCoopLeaderSkillModel.h"
#include "db/models/master/coop/MstCoopQuestGroupModel.h"
#include "db/models/master/coop/MstCoopQuestModel.h"
#include "db/models/master/coop/MstCoopSkillModel.h"
#include "tests/kit/MasterTest.h"

namespace {

using Ids = std::vector<int64_t>;

class MasterCoopTest : public MasterTest {};

TEST_F(MasterCoopTest, knowsCoopSeasons) {
    using Season = MstCoopAdventureModel;
    // The span in which a coming season counts as next: a start exactly a week ahead is included,
    // one second more is not.
    const int week = 7 * 86400;
    // Both ends are inclusive: a season that ends at kNow is still played, and one whose display
    // ends at kNow is still shown. Minutes are rounded down, so 90 seconds left give 1 and a start
    // in a week and a second gives week / 60.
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
        // Every pass stores a season with serverId 1, so the one before has to go first.
        Season::Database::current->execute("DELETE FROM MstCoopAdventure_");
        addRows<Season>("serverId, seasonCode, eventCategory, startAt, endAt, displayEndAt",
                        "(1, 7, 3, " + period(row.start, row.end) + "," +
                            std::to_string(kNow + row.displayEnd) + ")");
        const auto season = Season::createModel(1);
        EXPECT_EQ(Season::hasAvailableModel(kNow), row.isPlayed);
        EXPECT_EQ(season->isPeriodHolding(kNow), row.isPlayed);
        EXPECT_EQ(Season::hasAvailableModelWithDisplayPeriod(kNow), row.isDisplayed);
        EXPECT_EQ(season->isPeriodDisplaying(kNow), row.isDisplayed);
        // This variant also accepts a season that hasn't started, however far off it is.
        EXPECT_EQ(Season::hasAvailableModelWithDisplay(kNow), row.isDisplayed || row.start > 0);
        EXPECT_EQ(season->isNextDisplaying(kNow), row.start > 0);
        EXPECT_EQ(Season::getNextAvailableModel(kNow).has_value(), row.isNext);
        // With no season on display the code falls back to 1.
        EXPECT_EQ(Season::getCurrentSeasonCode(kNow), row.isDisplayed ? 7 : 1);
        EXPECT_EQ(Season::isMainCategoryOpen(Season::getCurrentEventCategory(kNow)),
                  row.isDisplayed);
        EXPECT_EQ(season->getStartingTimeMinute(kNow), row.startMinutes);
        // The time left is 0 for a season still to come, although its end lies ahead.
        EXPECT_EQ(season->getLimitTimeMinute(kNow), row.leftMinutes);
    }
    EXPECT_FALSE(Season::createModel(2));
    EXPECT_FALSE(Season::isEventCategoryOpen(Season::EVENT_CATEGORY_NONE));
    MstCoopAdventureCampaignModel campaign;
    // With the trailing space the type doesn't count as daily.
    campaign.campaignType = "CoopAdventureCampaign::Daily ";
    EXPECT_FALSE(campaign.isDailyCampaign());
}

TEST_F(MasterCoopTest, ordersTheRulesOfACoopSeason) {
    MstCoopAdventureModel season;
    // The parsed rules come in the order Trademark, PiratesStyle, Type, whatever their order in
    // the JSON, and the unknown type is dropped. Of the two trademark rules the one for 3 and 4 is
    // first.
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
    // The rule has two effects, and the attack of the later one remains.
    EXPECT_EQ(rules[0].attack, "2");
    EXPECT_EQ(rules[0].bossCategory, 5);
    EXPECT_EQ(rules[1].targets, Ids{3});
    // A rule without a boss category holds -1.
    EXPECT_EQ(rules[1].bossCategory, -1);
    EXPECT_TRUE(rules[2].targets.empty());
    EXPECT_EQ(rules[3].lotteryRate, "x2");
    EXPECT_TRUE(season.getNextRules().empty());
}

TEST_F(MasterCoopTest, knowsCoopQuestsAndSkills) {
    using Ban = MstCoopBanCharacterModel;
    addRows<Ban>("characterId", "(5), (9)");
    // Characters 10 and 11 are versus children of the banned 9, but only 10 has a versus skill.
    addRows<MstCharacterModel>("serverId, versusChildCharacterIds, versusSkillId",
                               "(9, '[10, 11]', 0), (10, '', 3), (11, '', 0)");
    const Ids banned = Ban::getBanCharacterIds();
    EXPECT_EQ(banned, (Ids{5, 9}));
    // Character 5 is banned at positions 0 and 2 but allowed at 1. The ban on 9 passes to its
    // child 10, which has a versus skill, and not to 11, whose versusSkillId is 0.
    const struct {
        int character, position;
        bool isBanned;
    } cases[] = {{5, 0, true},  {5, 1, false}, {5, 2, true},
                 {6, 0, false}, {10, 0, true}, {11, 0, false}};
    for (const auto& [character, position, isBanned] : cases) {
        EXPECT_EQ(Ban::isBannedCharacter(character, position, banned), isBanned) << character;
    }
    // Group 1 ends at kNow and still counts, group 3 starts a second later. The lower priority
    // number comes first, so 2 goes before 1.
    addRows<MstCoopQuestGroupModel>(
        "serverId, priority, startAt, endAt",
        "(1, 5, " + period(-1, 0) + "), (2, 2, " + kAlways + "), (3, 1, " + period(1, 9) + ")");
    EXPECT_EQ(
        column(MstCoopQuestGroupModel::getAvailableModels(kNow), &MstCoopQuestGroupModel::serverId),
        (Ids{2, 1}));
    EXPECT_EQ(MstCoopQuestModel::getTrailSelectLevel(1), 0);

    using Leader = MstCoopLeaderSkillModel;
    // The rows are stored from the highest level down. The maximum is the cost at level 3: 30, or
    // 60 for a versus character.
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
    EXPECT_EQ(Skill::loadCoopSkillDescription(1, 1), "");
    EXPECT_EQ(Skill::loadCoopSkillMaxMaterialCount(1, false), 0);
    // The book ids don't depend on rows, as no coop skill was added.
    EXPECT_EQ(Skill::getUseSkillBookId(false, 3), 9217);
    EXPECT_EQ(Skill::getUseSkillBookId(true, 3), 9207);
    addRows<MstCoopActionModel>("serverId, characterTypeId, subCharacterTypeId, name",
                                "(1, 2, 3, 'charge')");
    EXPECT_EQ(MstCoopActionModel::loadCoopActionDescription(2, 3)->name, "charge");
    // Left out, the sub type doesn't match the 3 of the stored row.
    EXPECT_FALSE(MstCoopActionModel::loadCoopActionDescription(2));
}

}  // namespace
