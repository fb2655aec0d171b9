/*
 * Reads the gifts out of a server reply, adds them to the caller's list for display and credits
 * some of them to the local data at once. Both parse methods go through readAll, which has
 * readGift work out the kind and the JSON node of an entry and then passes both to credit. The
 * kind also fixes the shape of that node, a single object or an array of characters. parse saves
 * the player's data from the reply as well; parseGashaStepBonuses doesn't.
 */
#include "data/quest/BonusParser.h"

#include <cstdlib>
#include <optional>
#include <string>
#include <unordered_map>

#include "data/character/CharacterDataManager.h"
#include "data/growth/UserLimitBreakItemManager.h"
#include "data/user/UserDataManager.h"
#include "framework/core/Log.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

using namespace QuestResult;
using rizud::alt_json::ValueMediator;

namespace {

// By content_type. readGift drops an item whose name is not in here, so it is neither shown nor
// credited.
const std::unordered_map<std::string, REWARD_KIND> kItemKinds{
    {"item_ship_enhance", REWARD_SHIP_PARTS},
    {"item_limit_break", REWARD_LIMIT_BREAK},
    {"item_proficiency", REWARD_PROFICIENCY},
    {"gift_item_money", REWARD_MONEY},
    {"item_quest_key", REWARD_QUEST_KEY},
    {"gift_item_fellowship_point", REWARD_FRIEND_POINT},
    {"gift_item_exchange_point", REWARD_EXCHANGE_POINT},
    {"item_treasure_ticket", REWARD_TREASURE_TICKET},
    {"gift_item_gacha_ticket", REWARD_GACHA_TICKET},
    {"item_limit_break_extension", REWARD_LIMIT_BREAK_EXTENSION},
    {"item_pirates_ticket", REWARD_ARENA_TICKET},
    {"item_effect_pencil", REWARD_EFFECT_PENCIL},
    {"item_event_open_point_recover", REWARD_EVENT_OPEN_POINT},
    {"item_vincla_proof", REWARD_RAID_PROOF},
    {"item_vincla_boss_level_up", REWARD_RAID_LEVEL_UP},
    {"item_stamina_recover_meat", REWARD_STAMINA_MEAT},
    {"admin_gift", REWARD_ADMIN_GIFT},
    {"item_trail_ticket", REWARD_TRAIL_TICKET},
    {"item_luck_drop", REWARD_OTHER_ITEM},
    {"item_coop_book", REWARD_OTHER_ITEM},
    {"gift_item_coop_medal", REWARD_COOP_MEDAL},
    {"item_great_feast_stone_spring", REWARD_OTHER_ITEM},
    {"item_great_feast_stone_summer", REWARD_OTHER_ITEM},
    {"item_great_feast_stone_autumn", REWARD_OTHER_ITEM},
    {"item_great_feast_stone_winter", REWARD_OTHER_ITEM},
    {"gift_item_limited_gacha_medal", REWARD_LIMITED_GACHA_MEDAL},
    {"item_super_jewel", REWARD_SUPER_JEWEL},
};

// What the player gets shows here before the next synchronisation.
void credit(REWARD_KIND kind, yajl_val json) {
    // For the two kinds with several characters json is an array; gift isn't read there.
    const ServerObject gift(json);
    switch (kind) {
    case REWARD_STAMINA_MEAT:
        UserDataManager::getInstance().addUserStaminaRecoveryMeatItem(
            gift.integer("content_id"), static_cast<int>(gift.integer("quantity")));
        break;
    case REWARD_SHIP: notBuilt("new ships"); break;
    case REWARD_CHARACTER:
    case REWARD_CHARACTER_SET: CharacterDataManager::addNewHoldCharacter(json); break;
    case REWARD_CHARACTERS:
    case REWARD_CHARACTERS_SET:
        for (const yajl_val character : arrayItems(json)) {
            CharacterDataManager::addNewHoldCharacter(character);
        }
        break;
    case REWARD_LIMIT_BREAK:
    case REWARD_PROFICIENCY:
    case REWARD_LIMIT_BREAK_EXTENSION:
        UserLimitBreakItemManager::getInstance().addLimitBreakItems(
            gift.integer("content_id"), static_cast<int>(gift.integer("quantity")));
        break;
    case REWARD_ARENA_TICKET: notBuilt("tickets for the arena"); break;
    case REWARD_EFFECT_PENCIL: notBuilt("effect pencils"); break;
    // These kinds are put in the list of bonuses without a local change here.
    default: break;
    }
}

struct Gift {
    REWARD_KIND kind;
    yajl_val json;
};

// An entry has one member, which tells what it is.
std::optional<Gift> readGift(yajl_val entry, const char* itemName) {
    const ServerObject gift(entry);
    const auto objectAt = [&gift](const char* name) {
        return ValueMediator::asObject(gift.member(name));
    };
    // A display_image is what tells the SET kinds from plain characters.
    const auto hasPicture = [](yajl_val character) {
        return !ServerObject(character).text("display_image").empty();
    };
    if (const yajl_val ship = objectAt("user_ship")) {
        return Gift{REWARD_SHIP, ship};
    }
    if (const yajl_val jewels = objectAt("dpoint/present")) {
        return Gift{REWARD_JEWEL, jewels};
    }
    if (const yajl_val character = objectAt("user_character")) {
        return Gift{hasPicture(character) ? REWARD_CHARACTER_SET : REWARD_CHARACTER, character};
    }
    if (const yajl_val characters = ValueMediator::asArray(gift.member("user_characters"))) {
        const auto all = arrayItems(characters);
        // The first character decides for the whole list. front needs a list that isn't empty; an
        // empty one counts as REWARD_CHARACTERS and credits nobody.
        const bool isSet = !all.empty() && hasPicture(all.front());
        return Gift{isSet ? REWARD_CHARACTERS_SET : REWARD_CHARACTERS, characters};
    }
    // With "errand_bonus" as itemName, an entry {"errand_bonus": {"content_type":
    // "gift_item_money"}} gives REWARD_MONEY. Without that member item is null, which the return
    // checks along with the lookup.
    const yajl_val item = objectAt(itemName);
    const auto kind = kItemKinds.find(ServerObject(item).text("content_type"));
    return item && kind != kItemKinds.end() ? std::optional(Gift{kind->second, item})
                                            : std::nullopt;
}

void readAll(const JsonTree& reply, yajl_val entries, const char* itemName, int64_t id,
             std::vector<Bonus>& bonuses) {
    for (const yajl_val entry : arrayItems(entries)) {
        if (const auto gift = readGift(entry, itemName)) {
            // The node belongs to the yajl tree of the reply, so the Bonus holds the reply next to
            // it.
            bonuses.push_back({reply, gift->json, gift->kind, id});
            credit(gift->kind, gift->json);
        }
    }
}

}  // namespace

void BonusParser::parse(const JsonTree& reply, std::vector<Bonus>& bonuses) {
    const ServerObject root(reply);
    // The keys are the errand ids as text: entries under "1205" get the id 1205. New bonuses go
    // behind those already in the list.
    for (const auto& [id, entries] : objectMembers(root.member("errand_bonuses"))) {
        readAll(reply, entries, "errand_bonus", std::atoll(id), bonuses);
    }
    if (!bonuses.empty()) {
        notBuilt("guide to errands");
    }
    // Comes after the credits, so the player's state from the reply is written last.
    UserDataManager::getInstance().saveUserJSON(root.member("current_user"));
}

void BonusParser::parseGashaStepBonuses(const JsonTree& reply, std::vector<Bonus>& bonuses) {
    // The same name stands for the list and for the item within an entry. No errand belongs to
    // these gifts, hence the id 0.
    readAll(reply, ServerObject(reply).member("gacha_step_bonus"), "gacha_step_bonus", 0, bonuses);
}
