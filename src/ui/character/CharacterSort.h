#pragma once

#include "data/character/CharacterBox.h"
#include "data/character/CharacterFilter.h"

class ArenaRules;

// As the sort buttons of the lists offer them; stored by these numbers.
enum CHARACTER_SORT_ORDER {
    SORT_ORDER_FAVORITE = 0,
    SORT_ORDER_GET_TIMING = 1,
    SORT_ORDER_REINFORCE_COUNT = 2,
    SORT_ORDER_ATTACK_DAMAGE = 3,
    SORT_ORDER_COMBO_NUM = 4,
    SORT_ORDER_SKILL_TURN_COUNT = 5,
    SORT_ORDER_HEALTH = 6,
    SORT_ORDER_RESTORATION = 7,
    SORT_ORDER_LEVEL = 8,
    SORT_ORDER_COST = 9,
    SORT_ORDER_RARITY = 10,
    SORT_ORDER_ATTRIBUTE = 11,
    SORT_ORDER_CHARACTER_TYPE = 12,
    SORT_ORDER_SELL_PRICE = 13,
    SORT_ORDER_PLUS = 14,
    SORT_ORDER_SUB_CHARACTER_TYPE = 15,
    SORT_ORDER_TEAMSKILL_COUNT = 16,
    SORT_ORDER_LOGBOOK_ID = 17,
    SORT_ORDER_MEMBERSKILL = 18,
    SORT_ORDER_EXCHANGE_POINT = 19,
    SORT_ORDER_CHARACTER_GROUP = 20,
    SORT_ORDER_SUPER_EVOLUTION = 21,
    SORT_ORDER_LIMIT_BREAK = 22,
    SORT_ORDER_SKILL = 23,
    SORT_ORDER_SUPPORT = 24,
    SORT_ORDER_EXCEED_ATTRIBUTE = 25,
    SORT_ORDER_SPECIAL = 26,
    SORT_ORDER_EXCEED_TYPE = 27,
    SORT_ORDER_EXCEED_MULTIPLE = 28,
    SORT_ORDER_CHARACTER_ID = 29,
    SORT_ORDER_COOP_UNLOCKED = 70,
    SORT_ORDER_LUCK = 71,
    SORT_ORDER_COOP_LEADER_SKILL = 72,
    SORT_ORDER_COOP_SKILL = 73,
    SORT_ORDER_COOP_EVENT_LEVEL = 74,
    SORT_ORDER_ZUROVEZ_ERARO_COMBAT_POWER = 100,
    SORT_ORDER_ZUROVEZ_ERARO_COST = 101,
    SORT_ORDER_ZUROVEZ_ERARO_BOOST = 102,
    SORT_ORDER_ZUROVEZ_ERARO_LIMIT_BREAK = 103,
    SORT_ORDER_ZUROVEZ_ERARO_GP_COMBAT_POWER = 200,
    SORT_ORDER_ZUROVEZ_ERARO_GP_COST = 201,
    SORT_ORDER_GP_ABILITY = 202,
    SORT_ORDER_GP_AUTO_EDIT = 204,
    SORT_ORDER_AR_COMBAT_POWER = 300,
    SORT_ORDER_AR_COST = 301,
};

// The events whose bonuses a list goes by, in its order and on its icons.
enum class IconBoosts { NONE, IN_QUESTS, ON_TRAILS, IN_RAIDS };

// What some orders depend on.
struct SortContext {
    const CharacterDataLite* supported = nullptr;  // for whom a supporter is looked for
    IconBoosts boosts = IconBoosts::IN_QUESTS;     // for SORT_ORDER_SPECIAL
    uint64_t heroId = 0;                           // of the co-op event, who comes first
    bool isOnTrail = false;                        // where the arena's rules don't hold
};

// What the arena's rules add to the figures by which such a list is sorted; nothing for orders that
// ask for something else.
ArenaRules getRulesOfOrder(int sortOrder, bool isOnTrail);

// Equal ones keep their places. An order that there is not leaves the list as it is.
void sortCharacters(LiteCharacterList& characters, int sortOrder, const SortContext& context = {});
// Puts those first that meet the condition, sorted, and tells how many they are. The others follow
// as they were.
size_t filterAndSortCharacters(LiteCharacterList& characters, const SortFilterCondition& condition,
                               bool hasArenaFilters = false, const SortContext& context = {});

// The face of the sort button; empty for an order without one.
std::string getSortOrderLabelFileName(int sortOrder);
