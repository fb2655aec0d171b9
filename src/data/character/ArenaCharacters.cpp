/*
 * Builds fighters for the arena from master data and lays one fighter's own levels over them. Both
 * functions take the character from CharacterDataFactory, give null when there is none, and end
 * with applyLevelLimitBreak once the level is set. They differ in the figures: another player's
 * are kept as told, while those of a fighter the game plays replace the quest figures and go
 * through getArenaFigures like any other's.
 */
#include "data/character/ArenaCharacters.h"

#include "data/character/ArenaStatus.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/LevelLimitBreak.h"
#include "db/master/MstPiratesNpcUserCharacter.h"

using Npc = masterdb10::MstPiratesNpcUserCharacter;

std::unique_ptr<CharacterDataDetail> createArenaOpponent(const ArenaOpponentCharacter& opponent) {
    // The blank id stands for an empty place, so the factory isn't asked for it and the result is
    // null.
    auto character =
        opponent.characterId == CharacterDataLite::BLANK_CHARACTER_ID
            ? nullptr
            : CharacterDataFactory::createCharacterDataFromMasterData(opponent.characterId);
    if (character) {
        character->level = opponent.level;
        character->piratesActiveSkillLevel = opponent.piratesActiveSkillLevel;
        character->piratesPassiveSkillLevel = opponent.piratesPassiveSkillLevel;
        character->piratesGpAbilityLevel = opponent.piratesGpAbilityLevel;
        character->levelLimitBreakCompositionCount = opponent.levelLimitBreakCompositionCount;
        // getArenaFigures prefers a told figure to its own calculation, but takes 0 as not told
        // and then calculates.
        character->toldArenaHealth = opponent.health;
        character->toldArenaAttack = opponent.attack;
        character->toldArenaRestoration = opponent.restoration;
        // Must come after the level is set, because a level below the requirement outweighs the
        // flag. The number itself isn't copied: anything but 0 means done, and the status is
        // derived anew.
        updatePiratesLimitBreakStatus(*character, opponent.piratesLimitBreakStatus != 0);
        applyLevelLimitBreak(*character);
    }
    return character;
}

std::unique_ptr<CharacterDataDetail> createArenaNpc(const Npc& row,
                                                    const ArenaNpcStrength& strength,
                                                    bool isLeader) {
    auto character =
        CharacterDataFactory::createCharacterDataFromMasterData(static_cast<int>(row.characterId));
    if (!character) {
        return nullptr;
    }
    // These three matter to getCombatPower: an enemy's health counts for less there, and a
    // leader's power grows with the count of additional behaviors.
    character->isAREnemy = true;
    character->isARNpcLeader = isLeader;
    character->arAdditionalBehaviorCount = strength.additionalBehaviorCount;
    character->level = row.level;
    // The cast drops the fraction: 1001 times 1.5 is 1501.5 and becomes 1501.
    character->health = static_cast<int>(row.stamina * strength.stamina);
    character->attackDamage = static_cast<int>(row.attack * strength.attack);
    character->restoration = static_cast<int>(row.healing * strength.healing);
    character->setAbility(character->abilityId, row.skillLevel, 0);
    character->piratesActiveSkillLevel = row.piratesActiveSkillLevel;
    character->piratesPassiveSkillLevel = row.piratesPassiveSkillLevel;
    for (const TeamSkill& skill : {TeamSkill{row.optionSkill1Id, row.optionSkill1Plus},
                                   {row.optionSkill2Id, row.optionSkill2Plus},
                                   {row.optionSkill3Id, row.optionSkill3Plus},
                                   {row.optionSkill4Id, row.optionSkill4Plus},
                                   {row.optionSkill5Id, row.optionSkill5Plus}}) {
        // An id of 0 marks an unused slot. It is left out, so the list holds only real skills,
        // without gaps.
        if (skill.id != 0) {
            character->optionSkills.push_back(skill);
        }
    }
    // Only the levels count in the arena, so these stand for any skills.
    character->potentialSkills = {PotentialSkill{1, row.potentialSkill1Level},
                                  {2, row.potentialSkill2Level},
                                  {3, row.potentialSkill3Level}};
    // front() needs an element, so a character without support skills gets none, and the row's
    // level goes unused.
    if (!character->supportSkills.empty()) {
        character->supportSkills.front().id = 1;
        character->supportSkills.front().level = row.supportSkillLevel;
    }
    applyLevelLimitBreak(*character);
    return character;
}
