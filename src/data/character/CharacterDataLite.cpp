/*
 * Answers questions about a light character record, partly from its own fields and partly from
 * tables and caches outside it. The kind follows from the group id, while favourites, the new
 * mark, decks and the home screen are looked up by the id of the owned character at each call, so
 * those answers can change while the record stays the same. Locks and unlocked counts decide which
 * of the stored skills are in force. From a light record the detailed one can be fetched, which
 * reads the character from the database again.
 */
#include "data/character/CharacterDataLite.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterGroups.h"
#include "data/character/HomeCharacters.h"
#include "data/character/VersusForms.h"
#include "data/deck/DeckedCharacters.h"
#include "db/master/MstAbility.h"
#include "db/models/MasterTable.h"
#include "db/models/user/UserCharacterDictionaryModel.h"
#include "db/models/user/UserCharacterFavoriteModel.h"
#include "db/models/user/UserCharacterNewModel.h"
#include "text/common.h"

namespace {

// Both ends belong to the range.
bool isBetween(int value, int first, int last) {
    return value >= first && value <= last;
}

}  // namespace

// getActualCharacterId relies on this: for such a book it takes 5000 off the id, so 6001 shows
// character 1001.
bool CharacterDataLite::isNormalSkillBook() const {
    return getCharacterDataType() == CHARACTER_DATA_NORMAL_SKILL_BOOK;
}

bool CharacterDataLite::isAllRoundSkillBook() const {
    return getCharacterDataType() == CHARACTER_DATA_ALL_ROUND_SKILL_BOOK;
}

// Tests ranges of the enum, so the order of its values matters: a kind put between the ends of
// either range counts as a skill book too.
bool CharacterDataLite::isSkillBook() const {
    const int type = getCharacterDataType();
    return isBetween(type, CHARACTER_DATA_NORMAL_SKILL_BOOK, CHARACTER_DATA_ALL_ROUND_SKILL_BOOK) ||
           isBetween(type, CHARACTER_DATA_FIRST_CATEGORY_SKILL_BOOK,
                     CHARACTER_DATA_LAST_CATEGORY_SKILL_BOOK);
}

bool CharacterDataLite::isSuperEvolutionMaterial() const {
    return getCharacterDataType() == CHARACTER_DATA_SUPER_EVOLUTION_MATERIAL;
}

bool CharacterDataLite::isLimitBreakStone() const {
    return getCharacterDataType() == CHARACTER_DATA_LIMIT_BREAK_STONE;
}

bool CharacterDataLite::isSupportMaterial() const {
    return isBetween(getCharacterDataType(), CHARACTER_DATA_FIRST_SUPPORT_MATERIAL,
                     CHARACTER_DATA_LAST_SUPPORT_MATERIAL);
}

bool CharacterDataLite::isLevelLimitBreakMaterial() const {
    return isBetween(getCharacterDataType(), CHARACTER_DATA_FIRST_LEVEL_LIMIT_BREAK_MATERIAL,
                     CHARACTER_DATA_LAST_LEVEL_LIMIT_BREAK_MATERIAL);
}

bool CharacterDataLite::isPiratesSkillMaterial() const {
    return getCharacterDataType() == CHARACTER_DATA_PIRATES_SKILL_MATERIAL;
}

// A group that isn't known counts as not stackable.
bool CharacterDataLite::canOverlap() const {
    const auto* const group = CharacterGroups::find(groupId);
    return group && group->stackable;
}

bool CharacterDataLite::isNew() const {
    // Single copies taken out of a stack have an index above 0 and are never marked; the entry
    // itself carries the mark.
    return deployIndex == 0 && UserCharacterNewModel::isNewCharacter(userCharacterId);
}

bool CharacterDataLite::isFavorite() const {
    return UserCharacterFavoriteModel::isFavoriteCharacter(userCharacterId);
}

// Const because it changes the stored favourites and no field of the record; isFavorite sees the
// change at its next call.
void CharacterDataLite::setFavorite(bool isFavorite) const {
    try {
        if (isFavorite) {
            UserCharacterFavoriteModel::insertIfNotExist(userCharacterId);
        } else {
            UserCharacterFavoriteModel::deleteIfExist(userCharacterId);
        }
    } catch (const litesql::Except& error) {
        // A database error ends here in the log. The caller isn't told, and has to ask isFavorite
        // to learn what holds.
        logMessage(LogLevel::Error, "CharacterDataLite", "%s", error.what());
    }
}

int CharacterDataLite::countInDecks() const {
    return DeckedCharacters::count(userCharacterId);
}

bool CharacterDataLite::getIsHomeCharacter() const {
    return getHomeCharacterIds().contains(userCharacterId);
}

bool CharacterDataLite::isGet() const {
    // Goes by the kind, not by the owned character, so it works for records from the master data
    // alone. The flag spares the lookup.
    return isDisplayedInLibrary || UserCharacterDictionaryModel::IsExistsByCharacterId(characterId);
}

std::string CharacterDataLite::getCharacterGroupName() const {
    const auto* const group = CharacterGroups::find(groupId);
    return group ? group->name.value() : "";
}

std::string CharacterDataLite::getCharacterGroupSubName() const {
    const auto* const group = CharacterGroups::find(groupId);
    return group ? group->subName.value() : "";
}

std::string CharacterDataLite::getCharacterTypeName() const {
    using namespace rzresource::common;
    // The constants and the texts bear the same names, and the using directive makes both visible,
    // so each side must be fully qualified to avoid ambiguity. Types without a text give an empty
    // string.
    switch (characterType) {
    case ::CHARACTER_TYPE_HAND_TO_HAND: return rzresource::common::CHARACTER_TYPE_HAND_TO_HAND;
    case ::CHARACTER_TYPE_BLADE_WEAPON: return rzresource::common::CHARACTER_TYPE_BLADE_WEAPON;
    case ::CHARACTER_TYPE_BLUNT_WEAPON: return rzresource::common::CHARACTER_TYPE_BLUNT_WEAPON;
    case ::CHARACTER_TYPE_MISSILE_WEAPON: return rzresource::common::CHARACTER_TYPE_MISSILE_WEAPON;
    case ::CHARACTER_TYPE_FREEDOM: return rzresource::common::CHARACTER_TYPE_FREEDOM;
    case ::CHARACTER_TYPE_AMBITION: return rzresource::common::CHARACTER_TYPE_AMBITION;
    case ::CHARACTER_TYPE_POLYMATH: return rzresource::common::CHARACTER_TYPE_POLYMATH;
    case ::CHARACTER_TYPE_STRONG: return rzresource::common::CHARACTER_TYPE_STRONG;
    case ::CHARACTER_TYPE_REINFORCE: return rzresource::common::CHARACTER_TYPE_REINFORCE;
    case ::CHARACTER_TYPE_EVOLUTION: return rzresource::common::CHARACTER_TYPE_EVOLUTION;
    default: return "";
    }
}

// Not capped here; getLuck cuts it to 100. With 30 drops, level 70 and 3 compositions, a weight of
// 2 gives 30 + 14 + 6 = 50. The division drops the remainder, so levels 65 to 69 all add 13.
int CharacterDataLite::sumOfLuck() const {
    const int weight = isChoVantraCharacter() ? 2 : isGashaLimitedCharacter() ? 1 : 0;
    return luckDropCount + level / 5 + levelLimitBreakCompositionCount * weight;
}

// Each figure is rounded down from its points before the sum. 1330 points in each make 3 * 133 =
// 399, which is enough; 1329 in one of them make 398, which isn't.
bool CharacterDataLite::isCoopPlusStatusMAX() const {
    return getCoopPlusStamina() + getCoopPlusAttack() + getCoopPlusHealing() >=
           3 * PLUS_STATUS_COOP_MAX;
}

std::span<const TeamSkill> CharacterDataLite::getActiveOptionSkills() const {
    const size_t unlocked = unlockedOptionSkillCount < 0
                                ? optionSkills.size()
                                : static_cast<size_t>(unlockedOptionSkillCount);
    // The count may exceed the list, and first() must not reach past its end: 3 skills with 5
    // unlocked give 3, with 2 unlocked the first 2. The span looks into optionSkills, so it must
    // not outlive the record or a change of that list.
    return std::span(optionSkills).first(std::min(unlocked, optionSkills.size()));
}

// Skills open in order: a count of 2 opens indexes 0 and 1. Whether a skill stands at the index
// isn't checked.
bool CharacterDataLite::isTeamSkillRelease(int index) const {
    return unlockedOptionSkillCount < 0 || index < unlockedOptionSkillCount;
}

// Slots outside 0 to 2 have no lock and count as open, so true doesn't prove that the slot exists.
// The range test must come first, as it guards the array access.
bool CharacterDataLite::isPotentialSkillRelease(int slot) const {
    return !isBetween(slot, 0, 2) || !lockedPotentialSkills[slot];
}

void CharacterDataLite::setLockedPotentialSkill(int slot, bool isLocked) {
    if (isBetween(slot, 0, 2)) {
        lockedPotentialSkills[slot] = isLocked;
    }
}

bool CharacterDataLite::hasPotentialSkill() const {
    for (int slot = 0; slot < std::ssize(potentialSkills); ++slot) {
        if (potentialSkills[slot].id != -1 && potentialSkills[slot].level > 0 &&
            isPotentialSkillRelease(slot)) {
            return true;
        }
    }
    return false;
}

// Unlike hasPotentialSkill, this looks neither at locks nor at ids, so a locked slot with level 1
// is enough.
bool CharacterDataLite::hasPotentialSkillAll() const {
    return std::ranges::any_of(potentialSkills,
                               [](const PotentialSkill& skill) { return skill.level > 0; });
}

// The lock is left out of account; isSupportSkillRelease tells of it.
bool CharacterDataLite::hasSupportSkill() const {
    return std::ranges::any_of(supportSkills,
                               [](const SupportSkill& skill) { return skill.id != -1; });
}

// For an id that the master data lack, the id is kept and all the other values become 0.
void CharacterDataLite::setAbility(int id, int level, int turnPlus) {
    const masterdb::MstAbility* const row = masterRow<masterdb::MstAbility>(id);
    abilityId = id;
    abilityMaxLevel = row ? row->maxLevel.value() : 0;
    isActionSkill = row ? row->isActionSkill.value() : 0;
    abilityLevel = row ? level : 0;
    limitBreakAbilityTurnPlus = row ? turnPlus : 0;
    // Level 1 without a bonus needs the full turns, and each further level or bonus turn saves
    // one, down to no less than 1. From 20 turns, level 5 with a bonus of 2 leaves 20 - 6 = 14;
    // from 8 turns, level 10 would give -1 and becomes 1.
    abilityTurn = row ? std::max(row->turn - (level + turnPlus - 1), 1) : 0;
}

std::unique_ptr<CharacterDataDetail> CharacterDataLite::createFullCharacterData() const {
    auto whole = CharacterDataFactory::createHoldCharacter(userCharacterId);
    // An index of -1, or one without a child, leaves the whole character as it is.
    if (whole && whole->getChildCharacterAt(childIndex)) {
        // A versus form becomes a record of its own, while a unit stays whole and merely notes the
        // chosen member.
        if (whole->hasVersusChildCharacters) {
            return VersusForms::createForm(*whole, childIndex);
        }
        whole->childIndex = childIndex;
    }
    return whole;
}

// Copies from one stack share the owned id, so the deploy index and the copy flag are needed to
// tell them apart.
bool isSameEntry(const CharacterDataLite& a, const CharacterDataLite& b) {
    return a.userCharacterId == b.userCharacterId && a.deployIndex == b.deployIndex &&
           a.isQuantitySelectCopy == b.isQuantitySelectCopy;
}
