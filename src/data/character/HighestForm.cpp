/*
 * Builds previews of characters at their peak from the master data. createCharacterFinalReinforce
 * chooses the form, creates it and has setMaxLevelParamter raise it: first the figures, then the
 * skills, then the gifts of the limit breaks on top, and last the ability, which needs the turns
 * that the gifts added. convertCharacter1120 compares an owned character with a final form and
 * fills its gaps with locked skills.
 */
#include "data/character/HighestForm.h"

#include <set>

#include "data/character/ArenaStatus.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/LimitBreakMapCellAcquirement.h"
#include "db/models/Rows.h"
#include "db/models/master/arena/MstPiratesActiveSkillModel.h"
#include "db/models/master/arena/MstPiratesGpAbilityModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillModel.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "db/models/master/character/MstLimitBreakModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "db/models/master/character/MstSupportSkillModel.h"
#include "framework/core/UtilityForDateTime.h"

namespace {

// What all cells of a limit-break map give that are there by now.
std::vector<LimitBreakMapCellAcquirement> limitBreaksOf(int characterId) {
    using Cell = MstLimitBreakModel;
    const int64_t now = UtilityForDateTime::getCurrentSecond();
    std::vector<LimitBreakMapCellAcquirement> gifts;
    // The order counts, because a later cell may replace a skill that an earlier one gave.
    for (const Cell& cell :
         findRows<Cell>(Cell::CharacterId == characterId).orderBy(Cell::Sequence).all()) {
        if (cell.isThere(now) && cell.hasBegun(now)) {
            gifts.push_back(LimitBreakMapCellAcquirement::read(cell.effectsJson));
        }
    }
    return gifts;
}

// Id and info change together or not at all: without a new id, or without a skill for it, the old
// skill stays.
void replaceMemberSkill(int& id, std::optional<SkillInfo>& info, int newId) {
    if (auto skill = newId > 0 ? SkillInfo::memberSkill(newId) : std::nullopt) {
        id = newId;
        info = std::move(skill);
    }
}

void take(CharacterDataDetail& character, const LimitBreakMapCellAcquirement& gift) {
    for (size_t slot = 0; slot < gift.potentialSkills.size(); ++slot) {
        if (gift.potentialSkills[slot]) {
            PotentialSkill& skill = character.potentialSkills[slot];
            // A cell that touches a slot raises its skill to the highest level at once, whatever
            // step the cell itself stands for. A negative maximum becomes 0, which takeAll then
            // treats as no skill.
            skill.level = std::max(MstPotentialSkillModel::getPotentialSkillMaxLevel(skill.id), 0);
        }
    }
    replaceMemberSkill(character.memberSkillId1, character.firstMemberSkill,
                       gift.updateMemberSkillIds[0]);
    replaceMemberSkill(character.memberSkillId2, character.secondMemberSkill,
                       gift.updateMemberSkillIds[1]);
    if (auto skill = gift.updateLeaderSkillId > 0 ? SkillInfo::leaderSkill(gift.updateLeaderSkillId)
                                                  : std::nullopt) {
        character.leaderSkill = std::move(skill);
    }
    // Negative values count as nothing: 50, 30 and -1 add up to 80. The sums grow from what the
    // character already carries, so the same gifts must not be taken twice.
    character.limitBreakAbilityTurnPlus += std::max(gift.plusSkillInterval, 0);
    character.teamSkillCountLimitBreakPlus += std::max(gift.plusOptionSkill, 0);
    character.healthLimitBreakPlus += std::max(gift.plusStamina, 0);
    character.attackDamageLimitBreakPlus += std::max(gift.plusAttack, 0);
    character.restorationLimitBreakPlus += std::max(gift.plusHealing, 0);
}

void takeAll(CharacterDataDetail& character,
             const std::vector<LimitBreakMapCellAcquirement>& gifts) {
    for (const LimitBreakMapCellAcquirement& gift : gifts) {
        take(character, gift);
    }
    // Checked after all gifts, since each of them may have replaced the leader skill.
    if (character.leaderSkill &&
        character.leaderSkill->id == character.limitBreakMaxUpdatedLeaderSkillId) {
        character.leaderSkillLimitBreakMax = true;
    }
    for (PotentialSkill& skill : character.potentialSkills) {
        // A slot that no gift raised and that had no level before loses its skill, so the preview
        // doesn't show it.
        skill.id = skill.level > 0 ? skill.id : -1;
    }
    // The sums are added once, after the loop. Inside it, the share of earlier cells would be
    // counted again with each further cell.
    character.health += character.healthLimitBreakPlus;
    character.attackDamage += character.attackDamageLimitBreakPlus;
    character.restoration += character.restorationLimitBreakPlus;
}

void raiseFigures(CharacterDataDetail& character, const MstCharacterModel& row) {
    character.health = row.maxHealth;
    character.attackDamage = row.maxAttackDamage;
    character.restoration = row.maxRestoration;
}

void raiseSkills(CharacterDataDetail& character) {
    for (SupportSkill& skill : character.supportSkills) {
        // The level can't fall, even if the lookup gives less than the character has.
        skill.level =
            std::max(MstSupportSkillModel::getSupportSkillMaxLevel(skill.id), skill.level);
    }
    // Without a master row the level stays as it is.
    const auto raise = [](int& level, const auto& skill) {
        level = skill ? skill->maxLevel.value() : level;
    };
    raise(character.piratesActiveSkillLevel,
          MstPiratesActiveSkillModel::getModel(character.piratesActiveSkillId));
    raise(character.piratesPassiveSkillLevel,
          MstPiratesPassiveSkillModel::getModel(character.piratesPassiveSkillId));
    raise(character.piratesGpAbilityLevel,
          MstPiratesGpAbilityModel::getModel(character.piratesGpAbilityId));
    updatePiratesLimitBreakStatus(character, true);
}

// 0 when it has none or several.
int onlyEvolutionOf(int characterId) {
    // Several recipes may lead to the same form; the set counts them as one evolution.
    std::set<int> after;
    for (const MstEvolutionModel& recipe : MstEvolutionModel::getRecipes(characterId)) {
        after.insert(recipe.afterCharacterId);
    }
    return after.size() == 1 ? *after.begin() : 0;
}

// Looks two steps ahead at most. If 10 becomes 20 and 20 has no recipes, the result is 20. If 20
// goes on to 30, the result is 30 when 20 counts as super, and otherwise 10 itself. A character
// that is already super takes its one step.
int finalFormOf(int characterId) {
    const int after = onlyEvolutionOf(characterId);
    if (after <= 0) {
        return characterId;
    }
    const auto isSuper = [](int id) {
        return MstEvolutionModel::checkEvolutionType(id) == MstEvolutionModel::EVOLUTION_TYPE_SUPER;
    };
    if (isSuper(characterId) || MstEvolutionModel::getRecipes(after).empty()) {
        return after;
    }
    // The list can't be empty here, as the check above has returned in that case.
    return isSuper(after) ? MstEvolutionModel::getRecipes(after).front().afterCharacterId.value()
                          : characterId;
}

}  // namespace

// An unknown character stays untouched. The figures are overwritten with the highest ones before
// anything is added, so earlier additions don't remain in them.
void setMaxLevelParamter(CharacterDataDetail& character, bool skipSkills) {
    const auto row = MstCharacterModel::createModel(character.characterId);
    if (!row) {
        return;
    }
    character.level = row->maxLevel;
    raiseFigures(character, *row);
    std::vector<LimitBreakMapCellAcquirement> gifts;
    if (!skipSkills) {
        raiseSkills(character);
        // Without a limit break the map is ignored, and the preview shows the plain highest level.
        if (character.limitBreakCount > 0) {
            gifts = limitBreaksOf(character.characterId);
            takeAll(character, gifts);
        }
        character.setAbility(character.abilityId, character.abilityMaxLevel,
                             character.limitBreakAbilityTurnPlus);
    }
    // Children take their figures from their own rows but the gifts from the parent's map. A child
    // without a row is left as it is.
    for (CharacterDataDetail& child : character.childCharacters) {
        if (const auto childRow = MstCharacterModel::createModel(child.characterId)) {
            raiseFigures(child, *childRow);
            if (!skipSkills) {
                child.level = character.level;
                updatePiratesLimitBreakStatus(child, true);
                if (character.limitBreakCount > 0) {
                    takeAll(child, gifts);
                }
            }
        }
    }
}

std::unique_ptr<CharacterDataDetail> createCharacterFinalReinforce(int characterId) {
    auto character =
        CharacterDataFactory::createCharacterDataFromMasterData(finalFormOf(characterId));
    // Characters of these kinds are returned as created, without being raised.
    if (character && !character->belongsToExceptionalGroup() &&
        character->characterType != CHARACTER_TYPE_REINFORCE &&
        character->characterType != CHARACTER_TYPE_EVOLUTION) {
        setMaxLevelParamter(*character);
    }
    return character;
}

bool convertCharacter1120(CharacterDataDetail& character, const CharacterDataDetail& finalForm) {
    bool isChanged = false;
    for (int slot = 0; slot < std::ssize(character.potentialSkills); ++slot) {
        PotentialSkill& skill = character.potentialSkills[slot];
        // Level 0 marks a slot that is still empty. It gets level 1 along with the lock, so a
        // second call finds nothing to do there.
        if (skill.level == 0 && finalForm.potentialSkills[slot].id > 0) {
            skill = {finalForm.potentialSkills[slot].id, 1};
            character.setLockedPotentialSkill(slot, true);
            isChanged = true;
        }
    }
    // The lock also goes away here, once the character has a support skill of its own.
    const bool isLocked = !character.hasSupportSkill() &&
                          (character.lockedSupportSkill || finalForm.hasSupportSkill());
    isChanged |= isLocked != character.lockedSupportSkill;
    character.lockedSupportSkill = isLocked;
    // -1 stands for an unknown count, and the preview then assumes the highest.
    if (character.unlockedOptionSkillCount == -1) {
        character.unlockedOptionSkillCount = character.getMaxOptionSkillCount();
        isChanged = true;
    }
    return isChanged;
}
