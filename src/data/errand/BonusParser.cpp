/*
 * Reads the gifts in a server reply, lists each as a Bonus and, if the rules say so, credits it to
 * the player. readGift() finds the member that tells the kind, within what the sort of list
 * allows, and credit() sends the gift by its kind to the ship, the character or the item path. A
 * Bonus holds the reply together with a pointer into its JSON, so entries must belong to the reply
 * passed along with them. An entry that yields no gift is neither listed nor credited.
 */
#include "data/errand/BonusParser.h"

#include <cstdlib>
#include <optional>
#include <string>
#include <unordered_map>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "data/user/Goods.h"
#include "data/user/UserCurrencies.h"
#include "db/models/user/UserShipModel.h"
#include "db/models/user/UserShipNewModel.h"
#include "framework/core/Log.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

using namespace QuestResult;
using rizud::alt_json::ValueMediator;

namespace {

// This decides only the kind that is listed; crediting goes by content_type once more. A type that
// is absent here makes readGift() drop the gift altogether, so a new type needs an entry even if
// it is just REWARD_OTHER_ITEM.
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
    {"gift_item_bounty", REWARD_BOUNTY},
    {"item_super_jewel", REWARD_SUPER_JEWEL},
};

// The names under which lists of different kinds hold their items. On the board one without a
// number is one, elsewhere none.
struct ItemMember {
    const char* name;
    int untoldQuantity = 0;
};
constexpr ItemMember kItemMembers[] = {{"fellow_rank_bonus"},
                                       {"colosseum_quest_bonus"},
                                       {"errand_bonus"},
                                       {"treasure_ticket"},
                                       {"quest_bonus"},
                                       {"gacha_step_bonus"},
                                       {"map_game_square/reward", 1},
                                       {"map_game_square/reward/premium", 1},
                                       {"map_game_square/reward/super", 1},
                                       {"map_game_total_point_bonus", 1}};

void creditItem(yajl_val item, int untoldQuantity) {
    const ServerObject gift(item);
    const std::string type = gift.text("content_type");
    // For a single ticket the quantity isn't told.
    const int untold = Goods::kindOf(type) == "PiratesTicket" ? 1 : untoldQuantity;
    Goods::add(type, gift.integer("content_id"), gift.integer("quantity", untold));
}

// Points into the JSON of the reply without owning it, so it must not outlive that reply.
struct Gift {
    REWARD_KIND kind;
    yajl_val json;
    int untoldQuantity = 0;
};

void credit(const Gift& gift, bool makesPlusPoints) {
    switch (gift.kind) {
    case REWARD_SHIP: BonusParser::creditShip(gift.json); break;
    case REWARD_CHARACTER:
    case REWARD_CHARACTER_SET: BonusParser::creditCharacter(gift.json, makesPlusPoints); break;
    case REWARD_CHARACTERS:
    case REWARD_CHARACTERS_SET:
        for (const yajl_val character : arrayItems(gift.json)) {
            BonusParser::creditCharacter(character, makesPlusPoints);
        }
        break;
    // Jewels, phone achievements and scenarios come this way too, with an untold quantity of 0.
    default: creditItem(gift.json, gift.untoldQuantity); break;
    }
}

// An entry has one member, which tells what it is.
std::optional<Gift> readGift(yajl_val entry, BonusParser::Rules::List list) {
    using List = BonusParser::Rules::List;
    const ServerObject gift(entry);
    const auto objectAt = [&gift](const char* name) {
        return ValueMediator::asObject(gift.member(name));
    };
    const auto hasPicture = [](yajl_val character) {
        return !ServerObject(character).text("display_image").empty();
    };
    // The order of these checks is the order of precedence, and each early return below narrows
    // what a shorter kind of list can give.
    if (const yajl_val ship = objectAt("user_ship")) {
        return Gift{REWARD_SHIP, ship};
    }
    if (const yajl_val jewels = objectAt("dpoint/present")) {
        return Gift{REWARD_JEWEL, jewels};
    }
    if (const yajl_val character = objectAt("user_character")) {
        // In the list of a cleared quest a character with a picture still counts as a plain one.
        const bool isSet = list != List::QuestClear && hasPicture(character);
        return Gift{isSet ? REWARD_CHARACTER_SET : REWARD_CHARACTER, character};
    }
    // A cleared quest gives only ships, jewels and single characters; other members are passed
    // over.
    if (list == List::QuestClear) {
        return std::nullopt;
    }
    if (const yajl_val characters = ValueMediator::asArray(gift.member("user_characters"))) {
        const auto all = arrayItems(characters);
        // The first character's picture decides for the whole list. The check for an empty list
        // has to stand before front().
        const bool isSet = list == List::Any && !all.empty() && hasPicture(all.front());
        return Gift{isSet ? REWARD_CHARACTERS_SET : REWARD_CHARACTERS, characters};
    }
    if (const yajl_val achievement = objectAt("play_service")) {
        return Gift{REWARD_PHONE_ACHIEVEMENT, achievement};
    }
    // A cleared area can also give lists of characters and phone achievements, but neither
    // scenarios nor items.
    if (list == List::AreaClear) {
        return std::nullopt;
    }
    if (const yajl_val scenario = objectAt("user_scenario")) {
        return Gift{REWARD_SCENARIO, scenario};
    }
    // The first name that is found settles the matter: if its content_type is unknown, the later
    // names are not tried.
    for (const auto& [name, untoldQuantity] : kItemMembers) {
        if (const yajl_val item = objectAt(name)) {
            const std::string type = ServerObject(item).text("content_type");
            const auto kind = kItemKinds.find(type);
            if (kind == kItemKinds.end()) {
                logMessage(LogLevel::Warning, "BonusParser", "no such kind of gift: %s",
                           type.c_str());
                return std::nullopt;
            }
            return Gift{kind->second, item, untoldQuantity};
        }
    }
    return std::nullopt;
}

}  // namespace

void BonusParser::parseBonuses(const JsonTree& reply, yajl_val entries, int64_t id,
                               const Rules& rules, std::vector<Bonus>& bonuses) {
    for (const yajl_val entry : arrayItems(entries)) {
        parseBonus(reply, entry, id, rules, bonuses);
    }
}

void BonusParser::parseBonus(const JsonTree& reply, yajl_val entry, int64_t id, const Rules& rules,
                             std::vector<Bonus>& bonuses) {
    if (const auto gift = readGift(entry, rules.list)) {
        bonuses.push_back({reply, gift->json, gift->kind, id});
        if (rules.isCredited) {
            credit(*gift, rules.makesPlusPoints);
        }
    }
}

void BonusParser::creditItem(yajl_val item) {
    ::creditItem(item, 0);
}

void BonusParser::creditShip(yajl_val ship) {
    // An id of 0 means that there is no ship to mark, so nothing is put among the new ones.
    if (const uint64_t id = UserShipModel::updateOrInsertFromJson(ship)) {
        UserShipNewModel::insertIfNotExist(id);
    }
}

void BonusParser::creditCharacter(yajl_val character, bool makesPlusPoints) {
    const ServerObject gift(character);
    const auto data = CharacterDataFactory::createLiteCharacterDataFromMasterData(
        static_cast<int>(gift.integer("character_id", -1)));
    // Only a known cotton candy is turned into points, and only if the caller wants that. A
    // character_id that is missing or not in the master data goes on as an ordinary character, so
    // the gift isn't lost at this place.
    if (!makesPlusPoints || !data || !data->isCottonCandy()) {
        CharacterDataManager::addNewHoldCharacter(character);
        return;
    }
    const int64_t quantity = gift.integer("quantity", 1);
    const auto points = [&](const char* name) {
        // The points are those of one piece: plus_attack 2 with quantity 3 adds 6. Without a
        // quantity it counts as one piece. The character itself is not added in this case.
        return static_cast<int>(gift.integer(name) * quantity);
    };
    UserCurrencies::addStockPlusPoint(points("plus_attack"), points("plus_stamina"),
                                      points("plus_healing"));
}

void BonusParser::parseGashaStepBonuses(const JsonTree& reply, std::vector<Bonus>& bonuses) {
    // The empty rules mean the defaults: all kinds are read, credited, and turned into plus points
    // where possible. The id is 0, as these gifts belong to no errand.
    parseBonuses(reply, ServerObject(reply).member("gacha_step_bonus"), 0, {}, bonuses);
}
