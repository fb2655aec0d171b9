/*
 * Checks how characters are put together from master rows and the player's own row. Each test adds
 * master rows first, and where a held character is needed, own stores it under id 7 before the
 * factory reads it. The factory's results are then compared field by field, with values at the
 * edges: unknown types, missing rows, steps just reached and slots just opened. Versus characters
 * take one more step, as a lite character with a chosen childIndex is turned into the full data of
 * that form.
 */
#include "data/character/CharacterDataFactory.h"

#include <gmock/gmock.h>

#include "db/master/MstAbility.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstCharacterLevelLimitBreak.h"
#include "db/master/MstCharacterTagRelation.h"
#include "db/master/MstLeaderSkill.h"
#include "db/master/MstLevelLimitBreak.h"
#include "db/master/MstMemberSkill.h"
#include "db/master/MstPiratesActiveSkill.h"
#include "db/master/MstPotentialSkill.h"
#include "db/master/MstPotentialSkillEffect.h"
#include "db/master/MstPotentialSkillGroup.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/json/JsonTree.h"
#include "tests/kit/MasterTest.h"

namespace {

using masterdb::MstAbility;
using masterdb::MstCharacter;
using testing::ElementsAre;

class CharacterDataFactoryTest : public MasterTest {
protected:
    // The id isn't read from the JSON, so callers must store their character as 7 for the returned
    // value to fit.
    static uint64_t own(const std::string& json) {
        UserCharacterModel::updateOrInsertFromJson(JsonTree(json));
        return 7;
    }
};

TEST_F(CharacterDataFactoryTest, readsWhatThePlayerHasMadeOfACharacter) {
    addRows<MstAbility>("serverId, maxLevel, turn", "(50, 12, 10)");
    addRows<MstCharacter>(
        "serverId, name, maxLevel, abilityId, characterType, subCharacterType, attributeId, "
        "piratesGpAbilityId, firstPotentialSkillId, secondPotentialSkillId, thirdPotentialSkillId, "
        "minHealth, memberSkillId1, memberSkillId2",
        "(1, 'Korvel', 70, 50, 9, 8, 6, 3, 11, 12, -1, 100, -1, -1)");
    // The row carries its own stamina of 500, which must win over the master's minHealth of 100.
    // It has no level for the ability with id 3, so that one has to come from a default.
    const uint64_t id = own(R"({"id":7,"character_id":1,"level":40,"stamina":500,"skill_level":4,
        "limit_break_plus_skill_interval":3,"support_skill_level":3,"potential_skill_1_level":2,
        "locked_potential_skill1":true,"unlocked_option_skill_count":1,"quantity":2,
        "option_skill_1_id":10,"option_skill_1_plus":3,"option_skill_2_id":20,
        "option_skill_2_plus":1})");
    const auto character = CharacterDataFactory::createHoldLiteCharacter(id);
    ASSERT_TRUE(character);
    EXPECT_EQ(character->characterType, CHARACTER_TYPE_NONE) << "there is no type 9";
    EXPECT_EQ(character->subCharacterType, CHARACTER_TYPE_STRONG);
    EXPECT_EQ(character->attribute, CHARACTER_ATTRIBUTE_NONE);
    EXPECT_EQ(character->health, 500);
    // Of 10 turns, level 4 takes 4 - 1 = 3 and the plus takes another 3, which leaves 4.
    EXPECT_EQ(character->abilityTurn, 4);
    EXPECT_EQ(character->piratesGpAbilityLevel, 1) << "who has one has it at level 1 at least";
    EXPECT_EQ(character->quantity, 2);
    // No support skill is among the master rows, yet level 3 is kept in the list; hasSupportSkill
    // still says no.
    ASSERT_EQ(character->supportSkills.size(), 1u) << "newer than the master data";
    EXPECT_FALSE(character->hasSupportSkill());
    EXPECT_FALSE(character->hasPotentialSkill()) << "it is locked";
    EXPECT_TRUE(character->hasPotentialSkillAll());
    // Both option skills are read, but the unlocked count of 1 lets just the first be active.
    ASSERT_EQ(character->getActiveOptionSkills().size(), 1u);
    EXPECT_EQ(character->optionSkills.size(), 2u);

    // Even if level 15 is cut to the ability's highest level 12, 10 - 11 would fall below zero, so
    // the turn is held at 1.
    own(R"({"id":7,"character_id":1,"skill_level":15})");
    EXPECT_EQ(CharacterDataFactory::createHoldCharacter(id)->ability->turn, 1) << "never below";
    // Neither a player's row 8 nor a master row 2 exists, and both calls give an empty result
    // instead of throwing.
    EXPECT_FALSE(CharacterDataFactory::createHoldCharacter(8));
    EXPECT_FALSE(CharacterDataFactory::createLiteCharacterDataFromMasterData(2));
}

TEST_F(CharacterDataFactoryTest, givesSkillsOfTheHighestStepBeyondTheHighestLevel) {
    addRows<MstAbility>("serverId, maxLevel, turn", "(50, 10, 9), (52, 10, 9), (54, 10, 20)");
    addRows<masterdb::MstLeaderSkill>("serverId, name", "(77, 'old'), (88, 'new'), (99, 'best')");
    addRows<masterdb2::MstMemberSkill>("serverId, description", "(31, 'a'), (32, 'b')");
    // The two characters differ in their own highest level, 99 and 98, which decides whether the
    // steps below change them. Character 1 has a first member skill but no second, and its JSON
    // gives other limit experience from step 2 on.
    addRows<MstCharacter>(
        "serverId, maxLevel, abilityId, levelLimitBreakEnabled, memberSkillId1, memberSkillId2, "
        "limitBreakMaxUpdatedLeaderSkillId, levelLimitBreakLimitExpsJson, limitExp, maxHealth, "
        "levelLimitBreakStatusesJson",
        R"((1, 99, 50, 1, 31, -1, 77, '[{"step":2,"exp":900}]', 500, 3001,
            '[{"step":2,"max_status":{"attack":700}}]'),
           (2, 98, 50, 1, -1, -1, 0, '', 0, 0, ''))");
    // A step is reached by its compositionCount: 4 is enough for step 1, 5 for step 2, and step 5
    // would need 20.
    addRows<masterdb2::MstLevelLimitBreak>("serverId, step, compositionCount, maxLevel",
                                           "(1, 1, 1, 110), (2, 2, 5, 120), (5, 5, 20, 150)");
    // For a member skill, number tells which of the two is replaced. A leader skill has a second
    // id, which counts once limit breaks have brought the character to
    // limitBreakMaxUpdatedLeaderSkillId.
    addRows<masterdb2::MstCharacterLevelLimitBreak>(
        "serverId, characterId, step, characterLevelLimitBreakType, skillReplaceJson",
        R"((1, 1, 1, 'CharacterLevelLimitBreak::Skill', '{"id":52}'),
           (2, 1, 2, 'CharacterLevelLimitBreak::Skill', '{"id":54}'),
           (3, 1, 1, 'CharacterLevelLimitBreak::MemberSkill', '{"id":32,"number":1}'),
           (4, 1, 1, 'CharacterLevelLimitBreak::MemberSkill', '{"id":32,"number":2}'),
           (5, 1, 1, 'CharacterLevelLimitBreak::LeaderSkill', '{"id":88,"after_limit_break_id":99}'),
           (6, 2, 1, 'CharacterLevelLimitBreak::Skill', '{"id":52}'))");
    // Skill level 3 is the same for each character made here, so differences in turns come from
    // the ability alone.
    const auto create = [](const std::string& rest) {
        own(R"({"id":7,"skill_level":3,)" + rest + "}");
        return CharacterDataFactory::createHoldCharacter(7);
    };
    // A count of 4 lies between the 1 for step 1 and the 5 for step 2, so step 1 holds: ability
    // 52, level 110, and still the limit experience of the master row.
    const auto first = create(R"("character_id":1,"level_limit_break_composition_count":4)");
    EXPECT_EQ(first->abilityId, 52);
    EXPECT_EQ(first->maxLevel, 110);
    EXPECT_EQ(first->memberSkillId1, 32);
    EXPECT_EQ(first->memberSkillId2, -1) << "nobody gets a skill who had none";
    EXPECT_EQ(first->leaderSkill->name, "new");
    EXPECT_EQ(first->limitExp, 500);

    // One composition more reaches step 2. The updated leader skill 77 equals the master's highest
    // one, so the replacement is 99 and not 88.
    const auto second = create(
        R"("character_id":1,"level_limit_break_composition_count":5,
           "limit_break_update_leader_skill_id":77)");
    EXPECT_EQ(second->abilityId, 54);
    // Level 3 takes 3 - 1 = 2 turns from the 20 of ability 54.
    EXPECT_EQ(second->ability->turn, 18) << "of the new skill, shortened by its level";
    EXPECT_EQ(second->abilityTurn, 18);
    EXPECT_EQ(second->leaderSkill->name, "best") << "limit breaks have given their best one";
    EXPECT_EQ(second->limitExp, 900);

    // Step 2 is still worked out from the count, but with an own highest level of 98 the character
    // keeps that level and ability 50, although a replacement row for step 1 exists.
    const auto below = create(R"("character_id":2,"level_limit_break_composition_count":5)");
    EXPECT_EQ(below->levelLimitBreakStep, 2);
    EXPECT_EQ(below->maxLevel, 98);
    EXPECT_EQ(below->abilityId, 50);
}

TEST_F(CharacterDataFactoryTest, buildsUnitsAndVersusCharacters) {
    // Character 1 is a unit with three children and a usual one, 20. Character 2 has the versus
    // forms 10 and 40, which carry a versus skill.
    addRows<MstCharacter>(
        "serverId, groupId, defaultChildId, childCharacterIds, versusChildCharacterIds, "
        "versusSkillId, piratesActiveSkillId",
        "(1, 5, 20, '[10,20,30]', '', 0, 0), (2, 6, 0, '', '[10,40]', 0, 70),"
        "(10, 0, 0, '', '', 9, 0), (20, 0, 0, '', '', 0, 0), (30, 0, 0, '', '', 0, 0),"
        "(40, 0, 0, '', '', 9, 70)");
    addRows<masterdb2::MstPiratesActiveSkill>("serverId, maxLevel", "(70, 9)");
    addRows<masterdb::MstCharacterTagRelation>(
        "characterId, characterTagId", "(1, 8), (10, 3), (10, 1), (20, 3), (2, 8), (40, 2)");
    const auto unit = CharacterDataFactory::createCharacterDataFromMasterData(1);
    // The unit's own tag 8 is joined with those of its children, sorted, and tag 3 appears once
    // although 10 and 20 both have it.
    EXPECT_THAT(unit->multiCharacterTagIds, ElementsAre(1, 3, 8));
    ASSERT_EQ(unit->childCharacters.size(), 3u);
    EXPECT_EQ(unit->childCharacters.front().characterId, 20) << "the usual one comes first";

    // The player's row keeps figures for form 40 inside the whole character. The entry for 1
    // belongs to none of the forms 10 and 40.
    own(R"({"id":7,"character_id":2,"level":60,"plus_stamina":4,"child_characters":
        [{"character_id":40,"stamina":900,"attack":80,"healing":7},{"character_id":1}]})");
    CharacterDataLite versus = *CharacterDataFactory::createHoldLiteCharacter(7);
    // Tag 8 of character 2 itself is missing here, unlike the unit above, which kept its own.
    EXPECT_THAT(versus.multiCharacterTagIds, ElementsAre(1, 2, 3)) << "only those of its forms";
    // Indexes start at 0, so 1 picks form 40. Its health comes from the form's own entry, while
    // level, plus and user id come from the whole.
    versus.childIndex = 1;
    const auto form = versus.createFullCharacterData();
    EXPECT_EQ(form->characterId, 40);
    EXPECT_EQ(form->userCharacterId, 7u);
    EXPECT_EQ(form->health, 900);
    EXPECT_EQ(form->level, 60);
    EXPECT_EQ(form->healthPlus, 4);
    EXPECT_EQ(form->parentGroupId, 6);
    EXPECT_TRUE(form->isVersusForm());
    EXPECT_FALSE(form->isZurovezEraroSkillLevelMax()) << "it is trained with the whole";
    // An index past the two forms falls back to the whole character.
    versus.childIndex = 2;
    EXPECT_EQ(versus.createFullCharacterData()->characterId, 2) << "there is no third form";
}

TEST_F(CharacterDataFactoryTest, readsPotentialSkillsThatActInFights) {
    // The two characters differ by one second in when the third slot opens: at kNow it is open
    // already, at kNow + 1 not yet.
    addRows<MstCharacter>(
        "serverId, firstPotentialSkillId, secondPotentialSkillId, thirdPotentialSkillId, "
        "extensionPotentialSkillAvailableTimestamp",
        "(1, 5, 6, 9, " + std::to_string(kNow) + "), (2, 5, 6, 9, " + std::to_string(kNow + 1) +
            ")");
    addRows<masterdb2::MstPotentialSkill>("uniqueId, groupId, maxLevel, potentialSkillType",
                                          "(5, 1, 5, 'PotentialSkill::LastTap'),"
                                          "(6, 1, 5, 'PotentialSkill::Normal'),"
                                          "(9, 1, 2, 'PotentialSkill::RushAttack')");
    addRows<masterdb9::MstPotentialSkillGroup>("uniqueId, name", "(1, 'group')");
    // Skill 5 has texts for levels 1 and 2 of its 5, skill 6 has none, and skill 9 has both of its
    // levels.
    addRows<masterdb2::MstPotentialSkillEffect>(
        "skillId, level, effectDescription", "(5, 1, 'a'), (5, 2, 'b'), (9, 1, 'c'), (9, 2, 'd')");
    const auto character = CharacterDataFactory::createCharacterDataFromMasterData(1);
    EXPECT_EQ(character->lastTap.slot, 0);
    ASSERT_EQ(character->lastTap.levels.size(), 2u) << "level 3 has no text";
    // Levels are stored from index 0, so index 1 is level 2.
    EXPECT_EQ(character->lastTap.levels[1].effectDescription, "b");
    EXPECT_EQ(character->rushAttack.slot, 2) << "a gap in another skill changes nothing";
    EXPECT_EQ(character->getPotentialSkillId(character->rushAttack), 9);
    // A kind that none of the three slots holds keeps no slot, and its id reads as -1.
    EXPECT_EQ(character->getPotentialSkillId(character->superCooperation), -1);
    EXPECT_EQ(CharacterDataFactory::createCharacterDataFromMasterData(2)->rushAttack.slot, -1)
        << "the third slot isn't open yet";
}

}  // namespace
