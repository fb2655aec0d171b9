#pragma once

#include <cstdint>
#include <vector>

#include "framework/json/JsonTree.h"

namespace QuestResult {

// What a gift is.
enum REWARD_KIND : int {
    REWARD_TRAIL_TICKET = 0,
    REWARD_SHIP = 1,
    REWARD_JEWEL = 2,
    REWARD_MONEY = 3,
    REWARD_SHIP_PARTS = 4,
    REWARD_QUEST_KEY = 5,
    REWARD_FRIEND_POINT = 6,
    REWARD_CHARACTER = 7,
    REWARD_CHARACTERS = 8,
    REWARD_CHARACTER_SET = 9,  // with a picture of its own, as the next one
    REWARD_CHARACTERS_SET = 10,
    REWARD_PHONE_ACHIEVEMENT = 11,
    REWARD_SCENARIO = 12,
    REWARD_EXCHANGE_POINT = 13,
    REWARD_LIMIT_BREAK = 14,
    REWARD_PROFICIENCY = 15,
    REWARD_TREASURE_TICKET = 16,
    REWARD_GACHA_TICKET = 17,
    REWARD_LIMIT_BREAK_EXTENSION = 18,
    REWARD_ARENA_TICKET = 19,
    REWARD_EFFECT_PENCIL = 20,
    REWARD_EVENT_OPEN_POINT = 21,
    REWARD_RAID_PROOF = 22,
    REWARD_STAMINA_MEAT = 23,
    REWARD_BOUNTY = 24,
    REWARD_ADMIN_GIFT = 25,
    REWARD_OTHER_ITEM = 26,
    REWARD_COOP_MEDAL = 27,
    REWARD_RAID_LEVEL_UP = 28,
    REWARD_LIMITED_GACHA_MEDAL = 29,
    REWARD_SUPER_JEWEL = 30,
    REWARD_TREASURE_CARD = 31,  // of the board game
};

struct Bonus {
    JsonTree reply;  // keeps "json" valid
    yajl_val json = nullptr;
    REWARD_KIND kind = REWARD_MONEY;
    int64_t id = 0;  // of what it is for, as the errand
};

}  // namespace QuestResult

// Many replies bring gifts for errands that the player has just done. Whatever a gift is, the
// player has it here before the next synchronisation.
class BonusParser {
public:
    // For a step in a gacha.
    static void parseGashaStepBonuses(const JsonTree& reply,
                                      std::vector<QuestResult::Bonus>& bonuses);

    struct Rules {
        // Quests and areas that are cleared give a few kinds only, and no sets.
        enum class List { Any, AreaClear, QuestClear } list = List::Any;
        bool isCredited = true;  // not when a reply is read again
        bool makesPlusPoints = true;
    };
    // One list of gifts, all with the id of what they are for.
    static void parseBonuses(const JsonTree& reply, yajl_val entries, int64_t id,
                             const Rules& rules, std::vector<QuestResult::Bonus>& bonuses);
    // A single one.
    static void parseBonus(const JsonTree& reply, yajl_val entry, int64_t id, const Rules& rules,
                           std::vector<QuestResult::Bonus>& bonuses);

    // ---- gives the player what a reply tells of ----
    static void creditItem(yajl_val item);
    // Adds a ship that the player didn't have, and marks it as new.
    static void creditShip(yajl_val ship);
    // Some characters are nothing but plus points.
    static void creditCharacter(yajl_val character, bool makesPlusPoints = true);
};
