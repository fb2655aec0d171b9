/*
 * Works out what a prize of the exchange stores amounts to: whether it is a character, how many
 * the player may buy in one go, and which sentence tells him what he got. The answers come from
 * the prize's content type, content id and quantity, joined by the store's balance where a
 * purchase is limited; nothing is kept between calls. For messages and pictures a light character
 * from the master data is enough, while createOfferedCharacter builds the full one and works its
 * plus points into the values.
 */
#include "data/shop/PrizeContent.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "data/user/Goods.h"
#include "framework/core/TextFormat.h"
#include "text/itemexchange.h"

using Prize = MstPrizeExchangeModel;

namespace {

constexpr int kMostAtOnce = 99;

enum class Message { Pieces, Books, Bodies, Amount };

// Bundles and tickets come one by one.
bool isSoldSingly(const Prize& prize) {
    constexpr const char* kTypes[] = {"gift_item", "gift_item_item_group",
                                      "gift_item_gacha_ticket"};
    return std::ranges::find(kTypes, prize.contentType.value()) != std::end(kTypes);
}

// Some characters are books or other things.
Message messageOf(const Prize& prize) {
    if (!PrizeContent::isCharacter(prize)) {
        // A kind that isn't named here falls through to Pieces, so new goods still get a sentence.
        const std::string kind = Goods::kindOf(prize.contentType);
        return kind == "CoopBook" || kind == "EventOpenPointRecover" ? Message::Books
               : kind == "Money"                                     ? Message::Amount
               : kind == "Ship"                                      ? Message::Bodies
                                                                     : Message::Pieces;
    }
    const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
        static_cast<int>(prize.contentId));
    // A character that the master data lack gets -1, which fits no range below, and is counted in
    // pieces.
    const int type = character ? static_cast<int>(character->getCharacterDataType()) : -1;
    if (type == 0 || type == 17) {
        return Message::Bodies;
    }
    // The gaps count as pieces too: 13 is a book, 14 and 18 are pieces, and 17 has already left as
    // a body.
    const bool isBook = (type >= 1 && type <= 13) || type == 16 || (type >= 24 && type <= 56);
    return isBook ? Message::Books : Message::Pieces;
}

}  // namespace

bool PrizeContent::isCharacter(const Prize& prize) {
    return prize.contentType == "character";
}

std::unique_ptr<CharacterDataDetail> PrizeContent::createCharacter(const Prize& prize) {
    return createOfferedCharacter(prize.contentId, prize.plusStamina, prize.plusAttack,
                                  prize.plusHealing);
}

std::vector<int64_t> PrizeContent::findShownCharacters(const ExchangeStore::Offers& offers) {
    std::vector<int64_t> ids;
    for (const Prize::Offer& offer : offers) {
        const auto character = isCharacter(offer.exchange)
                                   ? CharacterDataFactory::createLiteCharacterDataFromMasterData(
                                         static_cast<int>(offer.exchange.contentId))
                                   : nullptr;
        // Offers without a character are left out, so the ids don't line up with the offers.
        if (character) {
            ids.push_back(character->getActualCharacterId());
        }
    }
    return ids;
}

// Starts from 99 and lets each limit lower it. With a balance of 1000, a price of 300, 5 left, and
// room for 50 at a quantity of 10, that gives 3, then 3, then 3 again, since 50 / 10 = 5.
int PrizeContent::getMostPurchases(const ExchangeStore& store, const Prize::Offer& offer) {
    const Prize& prize = offer.exchange;
    int64_t most = kMostAtOnce;
    // A free prize isn't limited by the balance, and its price of 0 must not become a divisor.
    if (prize.requiredPoint > 0) {
        most = std::min(most, store.getBalance(prize) / prize.requiredPoint);
    }
    if (const int remaining = getRemaining(offer); remaining >= 0) {
        most = std::min<int64_t>(most, remaining);
    }
    // The plus sign makes a plain number of the field, so that std::max gets two of one type; the
    // 1 keeps a quantity of 0 from dividing.
    most = std::min(
        most, Goods::getRoom(prize.contentType, prize.contentId) / std::max(+prize.quantity, 1));
    // The lower bound of 1 holds even when the balance or the count left is 0, so a 1 doesn't mean
    // that the player can pay.
    return isSoldSingly(prize) ? 1 : static_cast<int>(std::max<int64_t>(most, 1));
}

std::string PrizeContent::getMessage(const Prize& prize, int purchases) {
    using namespace rzresource::itemexchange;
    const int count = prize.quantity * purchases;
    switch (messageOf(prize)) {
    case Message::Books: return formatText(GET_NUMBER_OF_BOOKS.get(), count);
    case Message::Amount: return formatText(GET_CRELL.get(), count);
    case Message::Bodies:
        // A single body gets the sentence without a number.
        return count > 1 ? formatText(GET_NUMBER_OF_CHARACTERS.get(), count) : GET_ITEM.get();
    default: return formatText(GET_NUMBER_OF_ITEM.get(), count);
    }
}

std::unique_ptr<CharacterDataDetail> createOfferedCharacter(int64_t characterId, int healthPlus,
                                                            int attackPlus, int restorationPlus) {
    auto character =
        CharacterDataFactory::createCharacterDataFromMasterData(static_cast<int>(characterId));
    if (character) {
        character->healthPlus = healthPlus;
        character->attackDamagePlus = attackPlus;
        character->restorationPlus = restorationPlus;
        // The base values take in the points here, at 5, 2 and 1 each: 10 of every sort add 50
        // health, 20 attack and 10 restoration. Adding them again later would count them twice.
        character->health += 5 * healthPlus;
        character->attackDamage += 2 * attackPlus;
        character->restoration += restorationPlus;
    }
    return character;
}
