/*
 * Checks the rules worked out from a character's data: its kind, arena figures, experience, luck,
 * potential skills, group identity and support targets. Most tests fill a character by hand and
 * call one rule on it, with master rows added where the rule looks something up. Several go on
 * changing the same character, so their later checks build on the values set before. Tables of
 * cases place values on both sides of a limit.
 */
#include "data/character/ArenaStatus.h"
#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterGroups.h"
#include "data/character/CharacterGrowth.h"
#include "data/character/SupportTarget.h"
#include "db/master/MstCharacterGroupMapping.h"
#include "db/master/MstPiratesLimitBreak.h"
#include "db/master/MstPiratesLimitBreakAbility.h"
#include "db/master/MstPotentialSkill.h"
#include "tests/kit/MasterTest.h"

namespace {

class CharacterRulesTest : public MasterTest {};

TEST_F(CharacterRulesTest, tellKindsByTheGroup) {
    // The groups stand at the ends of runs and just outside them. From 103000 to 103032 the type
    // goes from 24 to 56, 32 steps for both, and 103048 to 103057 goes from 57 to 66. Groups
    // 103033, 103047, 103058 and 103133 lie outside and give 0. A type other than 0 needn't be a
    // book or a material, as 7001 and 100402 show.
    const struct {
        int group;
        int type;
        bool isSkillBook;
        bool isLevelLimitBreakMaterial;
    } kCases[] = {
        {1, 0, false, false},      {100000, 1, true, false},   {102001, 9, true, false},
        {102008, 2, true, false},  {101006, 12, true, false},  {100001, 13, true, false},
        {7001, 16, false, false},  {100402, 21, false, false}, {103000, 24, true, false},
        {103032, 56, true, false}, {103033, 0, false, false},  {103047, 0, false, false},
        {103048, 57, false, true}, {103057, 66, false, true},  {103058, 0, false, false},
        {103132, 68, false, true}, {103133, 0, false, false},
    };
    for (const auto& [group, type, isSkillBook, isMaterial] : kCases) {
        CharacterDataLite character;
        character.groupId = group;
        EXPECT_EQ(character.getCharacterDataType(), type) << group;
        EXPECT_EQ(character.isSkillBook(), isSkillBook) << group;
        EXPECT_EQ(character.isLevelLimitBreakMaterial(), isMaterial) << group;
    }
}

TEST_F(CharacterRulesTest, makeArenaFiguresOfQuestFigures) {
    CharacterDataLite character;
    character.characterId = 1;
    character.health = 1000;
    character.attackDamage = 101;
    character.restoration = 1234;
    character.piratesDefense = 20;
    character.piratesSpeed = 10;
    EXPECT_EQ(getArenaFigures(character).health, 1000);
    // Health gives 1000 / 5 = 200, attack 101 / 2 rounded up gives 51, restoration and defense
    // count double as 1234 + 20 = 1254, and speed gives 10 * 5 = 50.
    EXPECT_EQ(getCombatPower(character), 200 + 51 + 2 * 1254 + 50);

    character.abilityLevel = character.abilityMaxLevel = 10;
    // The levels add up to 8 + 6 + 4 = 18 and the pluses below to 27, both more than what counts.
    character.potentialSkills = {PotentialSkill{1, 8}, {2, 6}, {3, 4}};  // 15 count
    character.optionSkills = {{1, 9}, {2, 9}, {3, 9}};                   // 25 count
    const ArenaFigures trained = getArenaFigures(character);
    // The results fit factors of 1.6, 1.3 and 1.1 with fractions rounded up: 101 * 1.3 = 131.3
    // becomes 132, and 1234 * 1.1 = 1357.4 becomes 1358.
    EXPECT_EQ(trained.health, 1600);
    EXPECT_EQ(trained.attackDamage, 132);
    EXPECT_EQ(trained.restoration, 1358);

    // The character finds its limit break through this row, from ability 3 to limit break 4; the
    // character list there names 9, not this character's 1.
    addRows<masterdb2::MstPiratesLimitBreakAbility>("serverId, piratesLimitBreakId", "(3, 4)");
    addRows<masterdb2::MstPiratesLimitBreak>(
        "serverId, characterIdsJson, requireCharacterLevel, priority, staminaCoefficient, "
        "attackCoefficient, healingCoefficient, defenseCoefficient, speedCoefficient",
        "(4, '[9]', 80, 6, 1.05, 1, 1, 1, 2)");
    character.piratesActiveSkillId = 1;
    character.piratesLimitBreakAbilityId = 3;
    // Level 80 is needed, so at 79 even a finished limit break gives status 1. The case with
    // status 5 must come last, because the checks after the loop read the priority and speed it
    // leaves behind.
    const std::tuple<int, bool, int> kCases[] = {{79, true, 1}, {80, false, 3}, {80, true, 5}};
    for (const auto& [level, isDone, status] : kCases) {
        character.level = level;
        updatePiratesLimitBreakStatus(character, isDone);
        EXPECT_EQ(character.piratesLimitBreakStatus, status) << level;
        // The stamina coefficient works on the trained figure: 1600 * 1.05 = 1680. The other
        // states leave it alone.
        EXPECT_EQ(getArenaFigures(character).health, status == 5 ? 1680 : 1600);
    }
    EXPECT_EQ(character.piratesLimitBreakPriority, 6);
    EXPECT_EQ(getArenaFigures(character).speed, 20);
    // 1600 - 2000 would be negative, so the sum stops at 0.
    EXPECT_EQ(addRuleEffects(trained, {-2000, 5, 0, 0, 0}).health, 0);

    // The character still has all its figures here, so the 0 comes from the blank id alone.
    character.characterId = CharacterDataLite::BLANK_CHARACTER_ID;
    EXPECT_EQ(getCombatPower(character), 0);
}

TEST_F(CharacterRulesTest, makeTheGamesOwnCaptainsStronger) {
    CharacterDataLite enemy;
    enemy.isAREnemy = true;
    enemy.piratesActiveSkillLevel = 1;
    enemy.piratesPassiveSkillLevel = 2;
    enemy.piratesAbilityId = 1;
    const ArenaFigures figures{1000, 301, 100, 20, 10};
    // The figures alone make 200 + 151 + 2 * 120 + 50 = 641; the other 1050 come from the skills
    // and the ability set above.
    EXPECT_EQ(getCombatPower(enemy, figures), 1691);
    enemy.isARNpcLeader = true;
    enemy.arAdditionalBehaviorCount = 2;
    // With the same figures and skills, being a leader with two additional behaviors adds 2705.
    EXPECT_EQ(getCombatPower(enemy, figures), 4396);
}

TEST_F(CharacterRulesTest, tellHowFarALevelHasCome) {
    CharacterDataDetail character;
    character.level = 7;
    character.maxLevel = 8;
    character.startExperience = 1000;
    character.currentExperience = 1050;
    // This is the last experience that still belongs to level 7, so the level spans 1199 - 1000 +
    // 1 = 200. Of these 50 are gathered, which leaves 150 and makes 25 percent.
    character.nowMaxExperience = 1199;
    EXPECT_EQ(character.getNowExpFromNowLevelStart(), 50);
    EXPECT_EQ(character.getNextExpFromNowLevelStart(), 200);
    EXPECT_EQ(character.getNextExpFromNow(), 150);
    EXPECT_EQ(character.getNowExpRateFromNowLevelStart(), 25);
    // At the highest level the experience is no longer looked at: it is unchanged, yet nothing is
    // missing and the rate is 100.
    character.level = 8;
    EXPECT_EQ(character.getNextExpFromNow(), 0);
    EXPECT_EQ(character.getNowExpRateFromNowLevelStart(), 100);
}

TEST_F(CharacterRulesTest, countLuckAndCoopStatus) {
    CharacterDataLite character;
    character.luckDropCount = 20;
    character.level = 99;
    character.levelLimitBreakCompositionCount = 30;
    EXPECT_EQ(character.getLuck(), 39);
    // However many points are exchanged, luck stops at 99 while the level is 99. Level 100 alone
    // then makes it the highest.
    character.exchangePoint = 5000;
    EXPECT_EQ(character.getLuck(), 99);
    EXPECT_FALSE(character.isMaxLuck());
    character.level = 100;
    EXPECT_TRUE(character.isMaxLuck());
    character.coopPlusStamina = character.coopPlusAttack = 1339;
    // Healing is one short of its limit of 1330, and that is enough to fail although stamina and
    // attack have reached theirs.
    character.coopPlusHealing = 1329;
    EXPECT_FALSE(character.isCoopPlusStatusMAX());
    character.coopPlusHealing = 1330;
    EXPECT_TRUE(character.isCoopPlusStatusMAX());
}

TEST_F(CharacterRulesTest, tellWhichPotentialSkillsCanGrow) {
    addRows<masterdb2::MstPotentialSkill>("uniqueId, maxLevel", "(10, 3), (11, 5)");
    // Each pair is a skill's id and level. In the third case 10 lacks 3 - 2 = 1 level and the
    // third slot 5 - 3 = 2, although it has no id, so 3 are missing. A level of 0 counts as not
    // held: nothing is missing and nothing can grow, but the set isn't complete.
    const struct {
        std::array<PotentialSkill, 3> skills;
        bool isMax;
        bool isComplete;
        int missing;
        bool canGrow;
    } kCases[] = {
        {{{{-1, 0}, {-1, 0}, {-1, 0}}}, true, false, 0, false},
        {{{{10, 3}, {11, 5}, {-1, 5}}}, true, true, 0, false},
        {{{{10, 2}, {11, 5}, {-1, 3}}}, false, false, 3, true},
        {{{{10, 3}, {11, 0}, {-1, 0}}}, true, false, 0, false},
    };
    for (const auto& [skills, isMax, isComplete, missing, canGrow] : kCases) {
        CharacterDataLite character;
        character.potentialSkills = skills;
        EXPECT_EQ(isPotentialSkillsLevelMax(character), isMax);
        EXPECT_EQ(isPotentialSkillsCompleteWithoutExtension(character), isComplete);
        EXPECT_EQ(getMissingPotentialSkillLevels(character), missing);
        EXPECT_EQ(potentialSkillLvUpEnable(character), canGrow);
    }
}

TEST_F(CharacterRulesTest, countMappedGroupsAsOneCharacter) {
    // A pair holds in both directions but isn't followed further, so 5 and 7 stay apart although
    // both are paired with 6.
    addRows<masterdb9::MstCharacterGroupMapping>("characterGroupId, subCharacterGroupId",
                                                 "(5, 6), (6, 7)");
    EXPECT_TRUE(CharacterGroups::isIdentical(4, 4));
    EXPECT_TRUE(CharacterGroups::isIdentical(5, 6));
    EXPECT_TRUE(CharacterGroups::isIdentical(6, 5));
    EXPECT_FALSE(CharacterGroups::isIdentical(5, 7)) << "only what stands together";
    CharacterDataLite form;
    // Group 1 is in no pair; the form matches through its parent group 5, which is paired with 6.
    form.groupId = 1;
    form.versusSkillId = 2;
    form.parentGroupId = 5;
    CharacterDataLite other;
    other.groupId = 6;
    EXPECT_TRUE(CharacterGroups::isIdentical(form, other)) << "a form is the whole character";
}

TEST_F(CharacterRulesTest, findWhomASupportSkillHelps) {
    CharacterDataLite target;
    target.characterId = 102;
    target.cost = 20;
    target.attributesForFilter = 0b0010;
    target.typesForFilter = 0b0100;
    target.characterTagIds = {3, 4};
    // Conditions of different kinds must all hold, as the last case shows: cost is met, the tag
    // isn't. Within kind 2 or 14 one match is enough, while kind 13 needs both tags. Kinds 3 and 4
    // get the same bits and answer differently. Kind 5 is a lower bound on cost that includes 20.
    const struct {
        std::vector<std::pair<int, int>> conditions;
        bool isTarget;
    } kCases[] = {
        {{}, true},
        {{{2, 101}, {2, 102}}, true},
        {{{2, 101}, {2, 103}}, false},
        {{{5, 20}, {6, 20}}, true},
        {{{5, 21}}, false},
        {{{3, 0b0110}}, true},
        {{{4, 0b0110}}, false},
        {{{7, 0b1000}}, false},
        {{{13, 3}, {13, 5}}, false},
        {{{14, 3}, {14, 5}}, true},
        {{{5, 1}, {14, 5}}, false},
    };
    for (const auto& [conditions, isTarget] : kCases) {
        // A new supporter for each case keeps the lock and level 0 set below from reaching the
        // next one.
        CharacterDataLite supporter;
        supporter.supportSkills = {{1, 1, conditions}};
        EXPECT_EQ(isSupportTarget(supporter, target), isTarget)
            << testing::PrintToString(conditions);
        EXPECT_EQ(getSupportState(supporter, &target), isTarget ? 3 : 2);
        // Without a target the conditions aren't asked, so the state is 3 even where this target
        // would give 2.
        EXPECT_EQ(getSupportState(supporter, nullptr), 3);
        supporter.lockedSupportSkill = true;
        EXPECT_FALSE(isSupportTarget(supporter, target));
        supporter.supportSkills.front().level = 0;
        // Level 0 gives state 1, with or without conditions.
        EXPECT_EQ(getSupportState(supporter, nullptr), 1);
    }
    EXPECT_FALSE(isSupportTarget(target, target)) << "has no such skill";
    target.hasChildCharacters = true;
    CharacterDataLite supporter;
    supporter.supportSkills = {{1, 1, {{3, 0b0010}}}};
    EXPECT_FALSE(isSupportTarget(supporter, target)) << "of a unit the members count";
    // The members' attributes stand in the upper 32 bits. The same bit in the lower half was
    // passed over above, since the target has children.
    target.attributesForFilter = int64_t{0b0010} << 32;
    EXPECT_TRUE(isSupportTarget(supporter, target));
}

}  // namespace
