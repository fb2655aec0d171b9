/*
 * Tells whether the support skills of one character work on another. isSupportTarget goes through
 * the conditions of all skills of the supporter and has isMet check each against the target.
 * Conditions that are alternatives are gathered until the end, the others decide at once.
 * getSupportState builds on that and gives a value by which supporters can be sorted.
 */
#include "data/character/SupportTarget.h"

#include "data/character/CharacterDataLite.h"
#include "data/character/CharacterGroups.h"
#include "db/models/master/character/FilterBits.h"

namespace {

// Types of conditions, as the master data number them.
enum CONDITION {
    GROUP = 1,
    CHARACTER_ID = 2,
    ATTRIBUTES_ONLY = 3,
    ATTRIBUTES_OTHER = 4,
    COST_FROM = 5,
    COST_TO = 6,
    TYPES_ONLY = 7,
    TYPES_OTHER = 8,
    COMBO_FROM = 9,
    COMBO_TO = 10,
    RARITY_FROM = 11,
    RARITY_TO = 12,
    TAG_ALL = 13,
    TAG_ANY = 14,
};

using FilterBits::lane;

// Of a unit only the members count.
bool hasAttribute(const CharacterDataLite& character, int bits) {
    // A unit has a lane of bits for each member in the one word, so the lanes are merged first:
    // one member with one of the wanted bits is enough.
    const int64_t word = character.attributesForFilter;
    return character.hasChildCharacters
               ? ((lane(word, 1) | lane(word, 2)) & bits & FilterBits::ALL_ATTRIBUTES) != 0
               : (word & bits) != 0;
}

bool hasType(const CharacterDataLite& character, int bits) {
    const int64_t word = character.typesForFilter;
    return character.hasChildCharacters
               ? ((lane(word, 0) | lane(word, 1) | lane(word, 2) | lane(word, 3)) & bits &
                  FilterBits::ALL_TYPES) != 0
               : (word & bits) != 0;
}

bool hasTag(const CharacterDataLite& character, int tagId) {
    const auto& tags =
        character.hasForms() ? character.multiCharacterTagIds : character.characterTagIds;
    return std::ranges::find(tags, tagId) != tags.end();
}

bool isMet(int condition, int value, const CharacterDataLite& target) {
    switch (condition) {
    case GROUP: return CharacterGroups::isIdentical(value, target.groupId);
    case CHARACTER_ID: return target.characterId == value;
    case ATTRIBUTES_ONLY: return hasAttribute(target, value);
    // The exact opposite of ATTRIBUTES_ONLY: a unit fails as soon as one member has one of these
    // attributes.
    case ATTRIBUTES_OTHER: return !hasAttribute(target, value);
    case COST_FROM: return target.cost >= value;
    case COST_TO: return target.cost <= value;
    case TYPES_ONLY: return hasType(target, value);
    case TYPES_OTHER: return !hasType(target, value);
    case COMBO_FROM: return target.comboNum >= value;
    case COMBO_TO: return target.comboNum <= value;
    case RARITY_FROM: return target.rarity >= value;
    case RARITY_TO: return target.rarity <= value;
    // The same test for both; isSupportTarget makes the difference, since an unmet TAG_ALL rules
    // the target out while TAG_ANY needs one match among several.
    case TAG_ALL:
    case TAG_ANY: return hasTag(target, value);
    // An unknown type of condition counts as met, so it rules nobody out.
    default: return true;
    }
}

}  // namespace

bool isSupportTarget(const CharacterDataLite& supporter, const CharacterDataLite& target) {
    if (!supporter.hasSupportSkill() || supporter.lockedSupportSkill) {
        return false;
    }
    // Groups, characters and some tags are lists, of which one is enough.
    struct {
        // Indexed by the number of the condition itself, hence TAG_ANY + 1 entries. They are
        // shared by all skills of the supporter, not kept for each skill.
        bool isAsked = false;
        bool isMet = false;
    } lists[TAG_ANY + 1];
    for (const SupportSkill& skill : supporter.supportSkills) {
        for (const auto& [condition, value] : skill.targets) {
            const bool isFulfilled = isMet(condition, value, target);
            if (condition == GROUP || condition == CHARACTER_ID || condition == TAG_ANY) {
                lists[condition].isAsked = true;
                // With the groups 5 and 9 asked for and a target in 9, the first leaves this false
                // and the second makes it true.
                lists[condition].isMet |= isFulfilled;
            } else if (!isFulfilled) {
                return false;
            }
        }
    }
    // Lists of different kinds must all be met: a fitting group doesn't make up for a missing tag.
    // A kind that no skill asks for passes, so a supporter without conditions fits everyone.
    return std::ranges::all_of(lists, [](const auto& list) { return !list.isAsked || list.isMet; });
}

SUPPORT_STATE getSupportState(const CharacterDataLite& supporter, const CharacterDataLite* target) {
    if (!supporter.hasSupportSkill()) {
        return SUPPORT_STATE_NO_SKILL;
    }
    // Comes before the look at the target, so a skill at level 0 is reported as not released even
    // where it would fit.
    if (supporter.supportSkills.front().level == 0) {
        return SUPPORT_STATE_NOT_RELEASED;
    }
    return !target || isSupportTarget(supporter, *target) ? SUPPORT_STATE_OF_USE
                                                          : SUPPORT_STATE_OF_NO_USE;
}
