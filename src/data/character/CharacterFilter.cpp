/*
 * Decides, one character at a time, whether it passes what the player has chosen. matches() joins
 * independent tests with &&, so the first failure ends the work, and a mask that still equals its
 * ALL_ value switches its test off. Members and forms are looked at too, either through the lanes
 * packed into one word or through createLiteMembers(). matchSkills() goes through the skill
 * categories, while the arena's party test uses sets parsed from master data and kept in a cache.
 * A filter holds a reference to its condition, which must outlive it, but takes the searched name
 * once, at construction.
 */
#include "data/character/CharacterFilter.h"

#include <bitset>
#include <optional>
#include <unordered_map>

#include "data/character/CharacterGrowth.h"
#include "data/character/LiteMembers.h"
#include "db/master/MstSupportSkillEffect.h"
#include "db/models/MasterTable.h"
#include "db/models/master/arena/MstPiratesPassiveSkillModel.h"
#include "framework/core/TextTools.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "text/RZLanguage.h"

using rizud::alt_json::readIds;

namespace {

constexpr int64_t kCommonGpAbility = 100000;
// Bits 0 to 4 are the attributes, 5 to 12 the types, 13 allies and 14 all others. Bit 15 of the
// player's mask is ANY_PARTY and stands for no party.
constexpr int kParties = 15;
using Parties = std::bitset<kParties>;

using FilterBits::lane;

// For what kind of crew a passive skill of the arena is made: the attributes, the types, allies,
// and all others.
class PartiesOfSkills final : MasterCache {
public:
    // The first call parses the conditions of the whole table, and later calls look up the result
    // until empty() drops it. An unknown skill gives an empty set, which matches no choice.
    Parties of(int64_t skillId) {
        if (!m_parties) {
            m_parties.emplace();
            for (const auto& skill : masterTable<masterdb2::MstPiratesPassiveSkill>().all()) {
                m_parties->emplace(skill.serverId, read(skill.deckCharacterConditionsJson));
            }
        }
        const auto found = m_parties->find(skillId);
        return found == m_parties->end() ? Parties() : found->second;
    }

private:
    void empty() override { m_parties.reset(); }

    static Parties read(const std::string& json) {
        constexpr int kTypes = 5;
        constexpr int kAllies = 13;
        constexpr int kOthers = 14;
        const JsonTree tree(json);
        const ServerObject condition(tree);
        Parties parties;
        // Ids 1 and 3 set bits 0 and 2. The range has to be checked, since a 6 would land on bit
        // 5, which belongs to the first type.
        for (const int64_t attribute : readIds(condition.member("trademark"))) {
            if (attribute >= 1 && attribute <= 5) {
                parties.set(attribute - 1);
            }
        }
        // Type 2 sets bit 6. A type 9 would land on bit 13 and pass for the allies, hence the
        // upper limit.
        for (const int64_t type : readIds(condition.member("character_type"))) {
            if (type >= 1 && type <= 8) {
                parties.set(kTypes + type - 1);
            }
        }
        parties.set(kAllies, condition.text("team") == "ALLY");
        // Has to come last: a skill that has set no bit so far is made for all others, even if
        // "target_other" is 0.
        parties.set(kOthers, condition.integer("target_other") != 0 || parties.none());
        // For a text that can't be parsed, the line above finds no bit set and would add kOthers,
        // so the set is replaced by an empty one.
        return tree ? parties : Parties();
    }

    std::optional<std::unordered_map<int64_t, Parties>> m_parties;
};

bool matchParty(int mask, int64_t passiveSkillId) {
    static PartiesOfSkills skills;
    // Cuts off ANY_PARTY and EACH_PARTY and leaves the 15 bits of the parties.
    const Parties chosen(static_cast<unsigned>(mask) & 0x7FFF);
    // With bits 0 and 6 chosen and a skill for bits 0 and 2, found is bit 0. That is enough under
    // ANY_PARTY; otherwise it fails, because bit 6 is missing. If no party is chosen, found is
    // empty and nobody passes.
    const Parties found = skills.of(passiveSkillId) & chosen;
    return passiveSkillId > 0 && found.any() &&
           ((mask & SortFilterCondition::ANY_PARTY) || found == chosen);
}

// Styles 1 to 5 take bits 0 to 4, so style 3 gives 4. Whatever lies outside shares bit 5, which
// makes up the six bits of ALL_STYLES.
int styleBit(const CharacterDataLite& character) {
    return character.piratesStyle >= 1 && character.piratesStyle <= 5
               ? 1 << (character.piratesStyle - 1)
               : 1 << 5;
}

// No ability gives 1, the common one 4 and any other 2, together the 7 of ALL_GP_ABILITIES.
int gpAbilityBit(const CharacterDataLite& character) {
    return character.piratesGpAbilityId == 0                  ? 1
           : character.piratesGpAbilityId == kCommonGpAbility ? 4
                                                              : 2;
}

// The character, or one of its members or forms.
template <class Test>
bool anyOf(const CharacterDataLite& character, const Test& test) {
    // The character itself is tested first, so the members are built only if it fails.
    return test(character) || std::ranges::any_of(createLiteMembers(character), test);
}
template <class Test>
bool anyFormOf(const CharacterDataLite& character, const Test& test) {
    // Members count here just for versus characters; others are judged by their own values alone.
    return character.hasVersusChildCharacters ? anyOf(character, test) : test(character);
}

bool matchMemberSkills(const SkillFilterCondition& condition, const CharacterDataLite& character) {
    // The whole of a versus character never fights, only its forms do.
    std::vector<CharacterDataLite> members = createLiteMembers(character);
    if (!character.hasVersusChildCharacters) {
        members.push_back(character);
    }
    // Each chosen item must be met, but not by the same member: for the groups {1, 2} and {5}, one
    // member with skill 2 and another with skill 5 are enough. Without groups everybody passes.
    return std::ranges::all_of(condition.skillIdGroups, [&](const std::set<int>& group) {
        return std::ranges::any_of(members, [&group](const CharacterDataLite& member) {
            return group.contains(member.memberSkillId1) || group.contains(member.memberSkillId2);
        });
    });
}

bool matchPotentialSkills(const SkillFilterCondition& condition,
                          const CharacterDataLite& character) {
    if (!character.hasPotentialSkill()) {
        return false;
    }
    // Members have skills of their own, which the character's locks hold shut.
    const auto count = [&](const CharacterDataLite& member) {
        size_t skills = 0;
        for (int slot = 0; slot < std::ssize(member.potentialSkills); ++slot) {
            skills += character.isPotentialSkillRelease(slot) &&
                      condition.skillIds.contains(member.potentialSkills[slot].id);
        }
        return skills;
    };
    // Matching slots are counted against the number of chosen items, not item by item. With two
    // items chosen, exactly two matching slots of the character's own settle it; otherwise the
    // slots of all members are added up and must come to two or more.
    const size_t wanted = condition.selectedItemIds.size();
    if (const size_t own = count(character); own && own == wanted) {
        return true;
    }
    size_t sum = 0;
    for (const CharacterDataLite& member : createLiteMembers(character)) {
        sum += count(member);
    }
    // The first half rejects a character without a single match even when no item is chosen and
    // wanted is 0.
    return sum && sum >= wanted;
}

// Each of the filter's ids stands for a skill at one level.
bool matchSupportSkill(const SkillFilterCondition& condition, const CharacterDataLite& character) {
    using Effect = masterdb::MstSupportSkillEffect;
    static MasterTable<Effect, &Effect::supportSkillId> effects;
    // hasSupportSkill() has to stand before the uses of front(), which needs a list that isn't
    // empty. The rows found cover the skill at its various levels, and the character's level picks
    // the one whose id is compared.
    return character.hasSupportSkill() &&
           std::ranges::any_of(effects.of(character.supportSkills.front().id),
                               [&](const Effect& effect) {
                                   return effect.level == character.supportSkills.front().level &&
                                          condition.skillIds.contains(effect.serverId);
                               });
}

bool matchSkill(int category, const SkillFilterCondition& condition,
                const CharacterDataLite& character) {
    if (!condition.enabled || category == SKILL_FILTER_CATEGORY_0) {
        return true;
    }
    // Comes before any look at the skills, so an enabled category with an empty list of characters
    // lets nobody through.
    if (!condition.characterIds.contains(character.characterId)) {
        return false;
    }
    switch (category) {
    case SKILL_FILTER_CATEGORY_SPECIAL:
        return anyOf(character, [&condition](const CharacterDataLite& member) {
            return condition.skillIds.contains(member.abilityId);
        });
    case SKILL_FILTER_CATEGORY_MEMBER: return matchMemberSkills(condition, character);
    case SKILL_FILTER_CATEGORY_POTENTIAL: return matchPotentialSkills(condition, character);
    case SKILL_FILTER_CATEGORY_SUPPORT: return matchSupportSkill(condition, character);
    // For a category without a test of its own, such as SKILL_FILTER_CATEGORY_2, being in
    // characterIds is enough.
    default: return true;
    }
}

}  // namespace

std::string toSearched(std::string_view text) {
    std::string searched = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE
                               ? UtilityForKorvel::toNormalizeStr(text)
                               : std::string(text);
    // Raises just a to z, byte by byte; letters outside ASCII are left by this loop as they are.
    // Both sides of a comparison have to go through this function, or "Ace" would not be found by
    // "ace".
    for (char& letter : searched) {
        letter = letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
    }
    return searched;
}

bool isFiltering(const SortFilterCondition& condition) {
    // A condition with its default values serves as the measure, so a changed default is followed
    // here by itself.
    static const SortFilterCondition all;
    const auto masks = [](const SortFilterCondition& from) {
        return std::array{from.attributeFilter, from.typeFilter,           from.styleFilter,
                          from.gpAbilityFilter, from.piratesAbilityFilter, from.piratesPartyFilter};
    };
    // containOtherType needs no look, because matches() doesn't use it while typeFilter is
    // ALL_TYPES.
    return masks(condition) != masks(all) || !condition.characterTagIds.empty() ||
           std::ranges::any_of(condition.skillFilterConditions, &SkillFilterCondition::enabled);
}

CharacterFilter::CharacterFilter(const SortFilterCondition& condition, bool hasArenaFilters)
    : m_condition(condition),
      m_name(toSearched(condition.nameFilter)),
      m_hasArenaFilters(hasArenaFilters) {}

bool CharacterFilter::matches(const CharacterDataLite& character) const {
    const SortFilterCondition& wanted = m_condition;
    const auto styles = [&wanted](const CharacterDataLite& member) {
        return (wanted.styleFilter & styleBit(member)) != 0;
    };
    // The comparisons with ALL_ATTRIBUTES and ALL_TYPES are more than a shortcut: a character
    // without any such bit would fail matchAttribute() and matchType() even with a full mask.
    return (!wanted.effectPencilOnly || canUseEffectPencil(character)) && matchName(character) &&
           (wanted.attributeFilter == SortFilterCondition::ALL_ATTRIBUTES ||
            matchAttribute(wanted.attributeFilter, character)) &&
           (wanted.typeFilter == SortFilterCondition::ALL_TYPES ||
            matchType(wanted.typeFilter, wanted.containOtherType, character)) &&
           (wanted.styleFilter == SortFilterCondition::ALL_STYLES ||
            anyFormOf(character, styles)) &&
           matchTags(character) && (!m_hasArenaFilters || matchArena(character)) &&
           matchSkills(character);
}

bool CharacterFilter::matchAttribute(int mask, const CharacterDataLite& character) {
    const int64_t word = character.attributesForFilter;
    // With forms, the word holds the bits of up to four members in lanes, and one member with a
    // chosen attribute is enough. Without forms, the word is tested as it is.
    return character.hasForms() ? ((lane(word, 0) | lane(word, 1) | lane(word, 2) | lane(word, 3)) &
                                   mask & SortFilterCondition::ALL_ATTRIBUTES) != 0
                                : (word & mask) != 0;
}

bool CharacterFilter::matchType(int mask, bool containOtherType,
                                const CharacterDataLite& character) {
    const auto match = [mask, containOtherType](int64_t word) {
        const int64_t types = word & SortFilterCondition::ALL_TYPES;
        // For types 0b011 and mask 0b001, containOtherType accepts the overlap, while without it
        // the leftover 0b010 rejects the character. An empty word has to be ruled out first, since
        // it leaves nothing over and would pass the strict test.
        return types && (containOtherType ? (types & mask) != 0 : (types & ~mask) == 0);
    };
    const int64_t word = character.typesForFilter;
    if (!character.hasForms()) {
        return match(word);
    }
    // Each member is judged by itself, so types of different members don't mix in the strict test.
    // The first empty lane ends the list.
    for (int member = 0; member < 4 && lane(word, member); ++member) {
        if (match(lane(word, member))) {
            return true;
        }
    }
    return false;
}

bool CharacterFilter::matchName(const CharacterDataLite& character) const {
    const auto contains = [this](const std::string& name) {
        return toSearched(name).find(m_name) != std::string::npos;
    };
    // m_name went through toSearched() in the constructor, so just the character's names are
    // converted here. A part of a name is enough.
    return m_name.empty() || contains(character.name) ||
           contains(character.getCharacterGroupName()) ||
           (RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE &&
            contains(character.getCharacterGroupSubName()));
}

bool CharacterFilter::matchTags(const CharacterDataLite& character) const {
    // With forms, the combined list takes the place of the character's own tags. One of the chosen
    // tags suffices.
    const auto& tags =
        character.hasForms() ? character.multiCharacterTagIds : character.characterTagIds;
    return m_condition.characterTagIds.empty() || std::ranges::any_of(tags, [this](int64_t tag) {
               return m_condition.characterTagIds.contains(tag);
           });
}

bool CharacterFilter::matchArena(const CharacterDataLite& character) const {
    const auto matchAny = [&character](bool isWanted, const auto& test) {
        return !isWanted || anyFormOf(character, test);
    };
    using All = SortFilterCondition;
    // The three conditions are tested separately, so different forms of a versus character may
    // meet them.
    return matchAny(m_condition.piratesAbilityFilter != All::ALL_PIRATES_ABILITIES,
                    [this](const CharacterDataLite& member) {
                        return (m_condition.piratesAbilityFilter &
                                (member.piratesActiveSkillId > 0 ? 2 : 1)) != 0;
                    }) &&
           matchAny(m_condition.piratesPartyFilter != All::ALL_PARTIES,
                    [this](const CharacterDataLite& member) {
                        // All 15 parties under EACH_PARTY make 0x17FFF, which differs from
                        // ALL_PARTIES, so that choice is still tested and asks for a skill made
                        // for all of them.
                        return matchParty(m_condition.piratesPartyFilter,
                                          member.piratesPassiveSkillId);
                    }) &&
           matchAny(m_condition.gpAbilityFilter != All::ALL_GP_ABILITIES,
                    [this](const CharacterDataLite& member) {
                        return (m_condition.gpAbilityFilter & gpAbilityBit(member)) != 0;
                    });
}

bool CharacterFilter::matchSkills(const CharacterDataLite& character) const {
    // The place in the array is the category's number, so the order of the elements matters. A
    // character has to pass every category.
    for (int category = 0; category < std::ssize(m_condition.skillFilterConditions); ++category) {
        if (!matchSkill(category, m_condition.skillFilterConditions[category], character)) {
            return false;
        }
    }
    return true;
}
