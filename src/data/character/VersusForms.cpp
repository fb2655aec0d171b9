/*
 * Leads from a versus form to its whole character and back. createWhole finds the parent in the
 * master data and marks the form as its chosen child; createForm goes the other way and has
 * takeFromWhole copy the player's progress onto the child. completeFromMaster uses createWhole for
 * forms that come without their whole.
 */
#include "data/character/VersusForms.h"

#include <set>

#include "data/character/CharacterDataFactory.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "framework/json/JsonText.h"

using rizud::alt_json::readIds;

std::unique_ptr<CharacterDataDetail> VersusForms::createWhole(const CharacterDataLite& form) {
    auto whole = CharacterDataFactory::createCharacterDataFromMasterData(
        MstCharacterModel::getParentVersusCharacterId(form.characterId));
    // An unknown parent gives null, which callers have to expect. Otherwise childIndex remembers
    // which form the whole was reached from.
    if (whole) {
        whole->childIndex = whole->getChildCharacterIndex(form.characterId);
    }
    return whole;
}

std::unique_ptr<CharacterDataDetail> VersusForms::createWhole(int characterId) {
    // A light record is enough to tell whether this is a form at all; the full character is built
    // after that.
    const auto form = CharacterDataFactory::createLiteCharacterDataFromMasterData(characterId);
    return form && form->isVersusForm() ? createWhole(*form) : nullptr;
}

int VersusForms::getWholeId(int characterId) {
    const auto whole = createWhole(characterId);
    return whole ? whole->characterId : characterId;
}

// Collects the costs in a set, which drops duplicates: forms at 55 and 55 leave one entry and give
// false, 55 and 65 leave two and give true. Without versus children the set stays empty, which
// also gives false.
bool VersusForms::haveDifferentCosts(const CharacterDataLite& whole) {
    const auto row = whole.hasVersusChildCharacters
                         ? MstCharacterModel::createModel(whole.characterId)
                         : std::nullopt;
    std::set<int> costs;
    for (const int64_t id : row ? readIds(row->versusChildCharacterIds) : std::vector<int64_t>()) {
        const auto form = MstCharacterModel::createModel(static_cast<int>(id));
        // A form without a row counts with the cost of the whole, so that a gap in the data
        // doesn't fail the comparison.
        costs.insert(form ? form->cost.value() : whole.cost);
    }
    return costs.size() > 1;
}

std::unique_ptr<CharacterDataDetail> VersusForms::createForm(const CharacterDataDetail& whole,
                                                             int index) {
    // The form is a new object, owned by the caller. An index out of range makes at() throw.
    auto form = std::make_unique<CharacterDataDetail>(whole.childCharacters.at(index));
    takeFromWhole(*form, whole);
    // Set here and not in takeFromWhole, so whoever calls that directly keeps the form's own
    // userCharacterId and childIndex.
    form->userCharacterId = whole.userCharacterId;
    form->childIndex = index;
    return form;
}

void VersusForms::takeFromWhole(CharacterDataDetail& form, const CharacterDataDetail& whole) {
    // The form keeps its own groupId; the group of the whole goes into a field of its own.
    form.parentGroupId = whole.groupId;
    form.level = whole.level;
    form.healthPlus = whole.healthPlus;
    form.attackDamagePlus = whole.attackDamagePlus;
    form.restorationPlus = whole.restorationPlus;
    form.potentialSkills = whole.potentialSkills;
    form.lockedPotentialSkills = whole.lockedPotentialSkills;
    form.optionSkills = whole.optionSkills;
    form.unlockedOptionSkillCount = whole.unlockedOptionSkillCount;
    form.effectPencilStep = whole.effectPencilStep;
    form.limitBreakSequence = whole.limitBreakSequence;
    form.limitBreakCount = whole.limitBreakCount;
    form.extensionLimitBreakCount = whole.extensionLimitBreakCount;
    form.proficiency = whole.proficiency;
    form.maxProficiency = whole.maxProficiency;
    form.extensionMaxProficiency = whole.extensionMaxProficiency;
    form.limitBreakMaxSkillInterval = whole.limitBreakMaxSkillInterval;
    // Set through the method instead of field by field: the ability stays that of the form, while
    // its level and the turns from limit breaks are those of the whole.
    form.setAbility(form.abilityId, whole.abilityLevel, whole.limitBreakAbilityTurnPlus);

    form.piratesActiveSkillLevel = whole.piratesActiveSkillLevel;
    form.piratesPassiveSkillLevel = whole.piratesPassiveSkillLevel;
    form.piratesGpAbilityLevel = whole.piratesGpAbilityLevel;
    form.piratesActiveSkillMaxLevel = whole.piratesActiveSkillMaxLevel;
    form.piratesPassiveSkillMaxLevel = whole.piratesPassiveSkillMaxLevel;
    form.piratesGpAbilityMaxLevel = whole.piratesGpAbilityMaxLevel;
    form.piratesLimitBreakStatus = whole.piratesLimitBreakStatus;
    form.piratesLimitBreakPriority = whole.piratesLimitBreakPriority;

    form.coopLeaderSkillLevel = whole.coopLeaderSkillLevel;
    form.coopSkillLevel = whole.coopSkillLevel;
    form.luckDropCount = whole.luckDropCount;
    form.coopPlusStamina = whole.coopPlusStamina;
    form.coopPlusAttack = whole.coopPlusAttack;
    form.coopPlusHealing = whole.coopPlusHealing;
    form.coopSupportMaterialCount = whole.coopSupportMaterialCount;
    form.coopSkillBookCount = whole.coopSkillBookCount;
}

// Does nothing for a character that isn't a versus form or whose whole can't be built. The whole
// comes fresh from the master data and knows nothing of the player, so levels and plus values of
// the form are left as they are.
void VersusForms::completeFromMaster(CharacterDataDetail& form) {
    const auto whole = form.isVersusForm() ? createWhole(form) : nullptr;
    if (!whole) {
        return;
    }
    for (size_t slot = 0; slot < form.potentialSkills.size(); ++slot) {
        // Copies the id alone, which keeps the rest of what the form has in the slot. The whole
        // must have at least as many slots as the form.
        form.potentialSkills[slot].id = whole->potentialSkills[slot].id;
    }
    form.limitBreakCount = whole->limitBreakCount;
    form.extensionLimitBreakCount = whole->extensionLimitBreakCount;
    form.limitBreakMaxSkillInterval = whole->limitBreakMaxSkillInterval;
    // The ability carries its own copy of this maximum, so both have to change together.
    if (form.ability) {
        form.ability->limitBreakTurnPlusMax = whole->limitBreakMaxSkillInterval;
    }
    form.hasMotionIllust = whole->hasMotionIllust;
    form.hasImmersiveIllust = whole->hasImmersiveIllust;
}
