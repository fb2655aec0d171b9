/*
 * Looks a prize's type up among the figures first, then tries characters, and takes whatever is
 * left for an item.
 */
#include "sample/server/features/Prizes.h"

#include <algorithm>

#include "sample/server/World.h"

namespace sample {

Json givePrize(Player& player, std::string type, int64_t id, int64_t quantity, const Json& plus) {
    // "GiftItem::Money" is "gift_item_money".
    static const std::map<std::string, std::string> kFigures{
        {"jewel", "dpoint"},
        {"GiftItem::Jewel", "dpoint"},
        {"GiftItem::Money", "current_money"},
        {"gift_item_money", "current_money"},
        {"GiftItem::ItemQuestKey", "current_item_quest_key_quantity"},
        {"item_quest_key", "current_item_quest_key_quantity"},
        {"item_ship_enhance", "current_item_ship_enhance_quantity"},
    };
    if (const auto figure = kFigures.find(type); figure != kFigures.end()) {
        player.gain(figure->second, quantity);
        return nullptr;
    }
    if (type == "character" || type == "GiftItem::Character") {
        // A copy, since "plus" belongs to the caller. The quantity is set last and so wins over
        // one that "plus" brings.
        Json values = plus;
        values["quantity"] = quantity;
        return player.character(player.addCharacter(id, values));
    }
    // A type that isn't known and has no id above 0 gives nothing, without an error.
    if (id > 0) {
        player.gainItem(id, quantity);
    }
    return nullptr;
}

}  // namespace sample
