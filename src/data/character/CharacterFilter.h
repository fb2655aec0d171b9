#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "data/character/CharacterDataLite.h"
#include "db/models/master/character/FilterBits.h"

enum CHARACTER_SKILL_FILTER_CATEGORY {
    SKILL_FILTER_CATEGORY_0 = 0,
    SKILL_FILTER_CATEGORY_SPECIAL = 1,
    SKILL_FILTER_CATEGORY_2 = 2,
    SKILL_FILTER_CATEGORY_MEMBER = 3,
    SKILL_FILTER_CATEGORY_POTENTIAL = 4,
    SKILL_FILTER_CATEGORY_SUPPORT = 5,
};

// The form in which names are compared with what the player searches for.
std::string toSearched(std::string_view text);

// What the player has chosen in one category of skills.
struct SkillFilterCondition {
    bool enabled = false;
    std::set<int> characterIds;
    std::set<int> skillIds;
    std::vector<std::set<int>> skillIdGroups;  // of member skills, one for each chosen item
    std::set<int> selectedItemIds;
};

// What a list of characters is to show, and in which order. Lists keep it between visits.
struct SortFilterCondition {
    static constexpr int ALL_ATTRIBUTES = FilterBits::ALL_ATTRIBUTES;
    static constexpr int ALL_TYPES = FilterBits::ALL_TYPES;
    static constexpr int ALL_STYLES = 0x3F;
    static constexpr int ALL_GP_ABILITIES = 7;
    static constexpr int ALL_PIRATES_ABILITIES = 3;
    static constexpr int ALL_PARTIES = 0xFFFF;
    static constexpr int ANY_PARTY = 0x8000;    // one of the chosen ones is enough
    static constexpr int EACH_PARTY = 0x10000;  // in place of it: all of them

    int sortOrder = 0;  // a CHARACTER_SORT_ORDER
    int attributeFilter = ALL_ATTRIBUTES;
    int typeFilter = ALL_TYPES;
    int styleFilter = ALL_STYLES;
    int gpAbilityFilter = ALL_GP_ABILITIES;
    int piratesAbilityFilter = ALL_PIRATES_ABILITIES;
    int piratesPartyFilter = ALL_PARTIES;
    bool containOtherType = true;  // also who has types besides the chosen ones
    std::array<SkillFilterCondition, 6> skillFilterConditions;
    bool effectPencilOnly = false;
    std::string nameFilter;
    std::set<int64_t> characterTagIds;
    std::string skillFilterJson = R"({"1":[]})";
    int selectingTab = 0;  // of the popup, when it was closed: 0 for the orders, 1 for the filters
};

// Whether it may leave somebody out. The searched name and the kind of list are no filters.
bool isFiltering(const SortFilterCondition& condition);

// Tests characters one after another. The arena's conditions count only in its lists.
class CharacterFilter {
public:
    explicit CharacterFilter(const SortFilterCondition& condition, bool hasArenaFilters = false);

    bool matches(const CharacterDataLite& character) const;

    // Single tests, by bits.
    static bool matchAttribute(int mask, const CharacterDataLite& character);
    static bool matchType(int mask, bool containOtherType, const CharacterDataLite& character);

private:
    bool matchName(const CharacterDataLite& character) const;
    bool matchTags(const CharacterDataLite& character) const;
    bool matchArena(const CharacterDataLite& character) const;
    bool matchSkills(const CharacterDataLite& character) const;

    const SortFilterCondition& m_condition;
    const std::string m_name;
    const bool m_hasArenaFilters;
};
