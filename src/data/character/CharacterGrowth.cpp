/*
 * Works out how far a character can still grow: skill levels, limit breaks, effect pencils and
 * plus values. The functions keep no state of their own; they combine the given character with
 * master tables, the clock and the player's limits. A skill id of -1 has no master row to ask, so
 * kUsualMaxLevel serves as its maximum, and getPotentialIcons() takes the id from the final form.
 * Where a final form is a parameter, it may be null, and then just the character's own skills
 * count.
 */
#include "data/character/CharacterGrowth.h"

#include <numeric>

#include "data/character/PlusPrices.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstLimitBreakRecipe.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstEffectPencilRecipeModel.h"
#include "db/models/master/character/MstLimitBreakModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "db/models/master/character/MstSupportSkillModel.h"
#include "framework/core/UtilityForDateTime.h"

namespace {

constexpr int kUsualMaxLevel = 5;

bool isHighest(const PotentialSkill& skill) {
    // A slot at level 0 counts as done, so that an empty one neither holds back all_of nor adds
    // missing levels.
    return skill.level <= 0 || isPotentialSkillLevelMax(skill);
}

}  // namespace

bool isAbilityMaxLevel(const CharacterDataLite& character) {
    // Without an ability there is nothing left to raise, so this is true as well.
    return character.abilityId <= 0 || character.abilityLevel >= character.abilityMaxLevel;
}

int getPotentialSkillMaxLevel(int skillId) {
    // A negative answer from the table becomes 0, so that such a skill counts as being at its
    // highest from level 0 on.
    return skillId == -1 ? kUsualMaxLevel
                         : std::max(MstPotentialSkillModel::getPotentialSkillMaxLevel(skillId), 0);
}

int getSupportSkillMaxLevel(int skillId) {
    return skillId == -1 ? kUsualMaxLevel : MstSupportSkillModel::getSupportSkillMaxLevel(skillId);
}

bool isPotentialSkillLevelMax(const PotentialSkill& skill) {
    return skill.level >= getPotentialSkillMaxLevel(skill.id);
}

bool isSupportSkillLevelMax(const SupportSkill& skill) {
    return skill.level >= getSupportSkillMaxLevel(skill.id);
}

int getOpenPotentialSkillCount(const CharacterDataLite& character) {
    // Two slots count until the timestamp is reached, and three from that very second on.
    return UtilityForDateTime::getCurrentSecond() <
                   character.extensionPotentialSkillAvailableTimestamp
               ? 2
               : 3;
}

bool isPotentialSkillsLevelMax(const CharacterDataLite& character) {
    return std::ranges::all_of(
        std::span(character.potentialSkills).first(getOpenPotentialSkillCount(character)),
        isHighest);
}

bool isPotentialSkillsCompleteWithoutExtension(const CharacterDataLite& character) {
    // One extension slot leaves the first two to check, and none leaves all three. Three or more
    // leave nothing, which counts as complete. Unlike isHighest(), the test used here accepts a
    // slot at level 0 only if its maximum is 0 too.
    const int count = std::clamp(3 - character.extensionPotentialSkillCount, 0, 3);
    return std::ranges::all_of(std::span(character.potentialSkills).first(count),
                               isPotentialSkillLevelMax);
}

bool isSupportSkillsLevelMax(const CharacterDataLite& character) {
    // True for a character without support skills, which is why supportSkillLvUpEnable() asks
    // hasSupportSkill() first.
    return std::ranges::all_of(character.supportSkills, isSupportSkillLevelMax);
}

int getMissingPotentialSkillLevels(const CharacterDataLite& character) {
    int missing = 0;
    for (int slot = 0; slot < getOpenPotentialSkillCount(character); ++slot) {
        const PotentialSkill& skill = character.potentialSkills[slot];
        // Slots at 3 of 5, 5 of 5 and 0 give 2 + 0 + 0 = 2.
        missing += isHighest(skill) ? 0 : getPotentialSkillMaxLevel(skill.id) - skill.level;
    }
    return missing;
}

int getMissingSupportSkillLevels(const CharacterDataLite& character) {
    int missing = 0;
    for (const SupportSkill& skill : character.supportSkills) {
        // Held at 0, so that a level above the maximum doesn't reduce what other skills lack.
        missing += std::max(getSupportSkillMaxLevel(skill.id) - skill.level, 0);
    }
    return missing;
}

bool potentialSkillLvUpEnable(const CharacterDataLite& character,
                              const CharacterDataLite* finalForm) {
    // First the skills the character has now: one below its maximum is enough.
    if (character.hasPotentialSkill() &&
        !std::ranges::all_of(character.potentialSkills, isHighest)) {
        return true;
    }
    if (!finalForm || !(character.hasPotentialSkill() ||
                        std::ranges::count(character.lockedPotentialSkills, true))) {
        return false;
    }
    // Then what is still to come: a slot below kUsualMaxLevel counts if the final form has a skill
    // in it. A slot at level 0 thus counts when the final form's id there is 12, but not when it
    // is 0.
    for (size_t slot = 0; slot < character.potentialSkills.size(); ++slot) {
        if (character.potentialSkills[slot].level < kUsualMaxLevel &&
            finalForm->potentialSkills[slot].id > 0) {
            return true;
        }
    }
    return false;
}

bool supportSkillLvUpEnable(const CharacterDataLite& character,
                            const CharacterDataLite* finalForm) {
    if (character.hasSupportSkill() && !isSupportSkillsLevelMax(character)) {
        return true;
    }
    // Either no support skill yet, or an entry with id -1 that is still below the usual maximum.
    // empty() has to be asked before front().
    const bool isStillToCome =
        character.supportSkills.empty() || (character.supportSkills.front().id == -1 &&
                                            character.supportSkills.front().level < kUsualMaxLevel);
    return character.lockedSupportSkill && isStillToCome && finalForm &&
           finalForm->hasSupportSkill();
}

bool hasPotentialGroupId(const CharacterDataLite& character, int groupId) {
    return std::ranges::any_of(character.potentialSkills, [groupId](const PotentialSkill& skill) {
        return skill.level > 0 &&
               MstPotentialSkillModel::getPotentialSkillGroupId(skill.id) == groupId;
    });
}

bool isOverLimitBreakRequiredLevel(const CharacterDataLite& character) {
    using Recipe = masterdb2::MstLimitBreakRecipe;
    // Without limit breaks the answer is false. With a sequence above 0 the first step is behind
    // the character, so it is true without a look at the recipe.
    if (character.limitBreakCount <= 0 || character.limitBreakSequence > 0) {
        return character.limitBreakCount > 0;
    }
    const auto first =
        findRows<MstLimitBreakModel>(MstLimitBreakModel::CharacterId == character.characterId)
            .orderBy(MstLimitBreakModel::Sequence)
            .first();
    const auto recipe =
        first ? findRows<Recipe>(Recipe::LimitBreakId == first->uniqueId.value()).first()
              : std::nullopt;
    // Compares with the recipe of the step with the lowest sequence. If the step or its recipe has
    // no row, the answer is false.
    return recipe && character.level >= recipe->requireCharacterLevel;
}

bool canLimitBreakExtension(const CharacterDataLite& character) {
    // Opens once the usual steps are done, no sooner and no later: with 4 usual steps and 6 in
    // all, sequence 4 gives true, while 3 and 5 give false.
    return character.extensionLimitBreakCount > character.limitBreakCount &&
           character.limitBreakSequence == character.limitBreakCount;
}

int getLimitBreakMaxSequence(const CharacterDataLite& character) {
    // With 4 usual steps and 6 in all, sequence 4 still gives 4, and 5 gives 6.
    return character.limitBreakSequence > character.limitBreakCount
               ? character.extensionLimitBreakCount
               : character.limitBreakCount;
}

bool canUseEffectPencil(const CharacterDataLite& character) {
    return MstEffectPencilRecipeModel::getEffectPencilStepMax(character.characterId,
                                                              Clock::wallSeconds()) > 0;
}

std::vector<PotentialIconStatus> getPotentialIcons(const CharacterDataLite& character,
                                                   const CharacterDataLite* finalForm) {
    std::vector<PotentialIconStatus> icons;
    for (int slot = 0; slot < std::ssize(character.potentialSkills); ++slot) {
        const auto& [ownId, level] = character.potentialSkills[slot];
        const int finalId = finalForm ? finalForm->potentialSkills[slot].id : ownId;
        // A negative id is replaced by the final form's for the same slot. Without a final form it
        // stays negative, and the slot gets no icon.
        const int id = ownId < 0 ? finalId : ownId;
        if (level > 0 && id > 0 && finalId >= 0) {
            icons.push_back({id, level, !character.isPotentialSkillRelease(slot)});
        }
    }
    return icons;
}

PlusValues getPlusValues(const CharacterDataLite& character) {
    return {character.healthPlus, character.attackDamagePlus, character.restorationPlus};
}

PlusValues getPlusValuesAfter(const CharacterDataLite& base, const PlusValues& added) {
    const UserDataObject player = UserDataManager::getInstance().createUserData();
    const PlusValues now = getPlusValues(base);
    // At the player's overall maximum, or with nothing to add, the values stay as they are, which
    // getPlusCost() takes as free of charge.
    if (now.total() >= player.getMaxPlusValue() || added.total() <= 0) {
        return now;
    }
    // Each value stops at its own maximum: 90 and 20 more under a limit of 99 give 99, and the
    // rest is lost.
    return {std::min(now.stamina + added.stamina, player.getMaxPlusStamina()),
            std::min(now.attack + added.attack, player.getMaxPlusAttack()),
            std::min(now.healing + added.healing, player.getMaxPlusHealing())};
}

int64_t getPlusCost(const CharacterDataLite& base, const PlusValues& added) {
    const PlusValues after = getPlusValuesAfter(base, added);
    // The price follows the total reached, not the number added: going from 10 to 15 costs 15
    // times COINS_PER_PLUS.
    return after == getPlusValues(base) ? 0 : COINS_PER_PLUS * after.total();
}
