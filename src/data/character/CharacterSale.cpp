/*
 * Adds up what chosen characters are worth, decides which ones may go, and sends a sale to the
 * server. The worth is worked out locally from the entries, while the amounts credited after a
 * sale come from the reply. The request and the change to the local characters are built from the
 * same merged quantities, so both speak of the same units.
 */
#include "data/character/CharacterSale.h"

#include <map>

#include "data/character/CharacterDataManager.h"
#include "data/user/UserCurrencies.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"
#include "net/http/MarkedCall.h"

using Entry = CharacterSelection::Entry;
using rizud::alt_json::jsonArray;
using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

SaleGains getSaleGains(std::span<const Entry> entries) {
    SaleGains gains;
    for (const auto& [character, count] : entries) {
        // A 64-bit quantity makes each product 64-bit too, so many units at a high price don't
        // overflow an int.
        const int64_t quantity = count;
        gains.coins += quantity * character->sellPrice;
        gains.exchangePoints += quantity * character->exchangePoint;
        gains.attackPlus += quantity * character->attackDamagePlus;
        gains.healthPlus += quantity * character->healthPlus;
        gains.restorationPlus += quantity * character->restorationPlus;
    }
    return gains;
}

bool isInUse(const CharacterDataLite& character) {
    return character.isInDeck() || character.getIsHomeCharacter();
}

bool isExpendable(const CharacterDataLite& character) {
    return !character.isFavorite() && !isInUse(character);
}

bool isValuable(const CharacterDataLite& character) {
    return character.rarity > 2 || character.getTotalPlus() > 0 ||
           !character.optionSkills.empty() || character.limitBreakSequence > 0;
}

void sellCharacters(std::span<const Entry> entries, RZHttpAgent& agent, AsyncCallback done) {
    // Entries can be single units that share the id of their stack. Two single ones and one entry
    // of 3, all with id 7, become one item with id 7 and quantity 5.
    std::map<uint64_t, int> sold;
    for (const Entry& entry : entries) {
        sold[entry.character->userCharacterId] += entry.quantity;
    }
    std::vector<std::string> items;
    CharacterDataManager::Change change;
    for (const auto& [id, quantity] : sold) {
        items.push_back(jsonObject({{"id", id}, {"quantity", quantity}}));
        // The change lists an id once for each unit: a quantity of 3 adds it three times.
        change.spent.insert(change.spent.end(), quantity, id);
    }
    // The lambda owns the change, so it needs neither the locals nor the caller's span when the
    // reply comes.
    const auto read = [change = std::move(change)](const JsonTree& reply) {
        // Anything but an object fails here, before characters or currencies are touched.
        if (!YAJL_IS_OBJECT(reply)) {
            return ASYNC_RESULT_FAILURE;
        }
        const ServerObject gains(reply);
        const ServerObject plus = gains.object("gain_plus_points");
        CharacterDataManager::apply(change);
        const auto take = [](const ServerObject& from, const char* name) {
            return static_cast<int>(from.integer(name));
        };
        UserCurrencies::addCoin(take(gains, "gain_money"));
        UserCurrencies::addExchangePoint(take(gains, "gain_exchange_points"));
        UserCurrencies::addStockPlusPoint(take(plus, "attack"), take(plus, "stamina"),
                                          take(plus, "healing"));
        return ASYNC_RESULT_SUCCESS;
    };
    callServerMarking<UserCharacterModel>(
        agent,
        {.path = "/user_characters/sell/",
         .body = jsonObject({JsonMember::json("user_characters", jsonArray(items))}),
         .isOnce = true,
         .statusHandling = {{HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}},
         .judge = judgeNews},
        read, std::move(done));
}
