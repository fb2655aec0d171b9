#include "data/shop/PrizeContent.h"

#include <algorithm>
#include <limits>

#include "data/character/CharacterDataFactory.h"
#include "data/growth/UserEffectPencilItemManager.h"
#include "data/growth/UserLimitBreakItemManager.h"
#include "data/quest/BonusParser.h"
#include "data/shop/HeldTickets.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "text/itemexchange.h"

using Prize = MstPrizeExchangeModel;

namespace {

constexpr int kMostAtOnce = 99;
constexpr const char* kRaidStamina = "item_vincla_battle_stamina_recover";

// ---- how many he can hold -----------------------------------------------------------------------

int roomForGrowth(int64_t id) {
    return 99'999 - UserLimitBreakItemManager::getInstance().getLimitBreakItemQuantity(id);
}

int roomForPencils(int64_t id) {
    return 999 - UserEffectPencilItemManager::getInstance().getEffectPencilItemQuantity(id);
}

int roomForMeat(int64_t id) {
    return 9'999 - UserDataManager::getInstance().getUserStaminaRecoveryMeatItem(id);
}

int roomForItems(int64_t id) {
    return 99'999 - UserDataManager::getInstance().getUserItemQuantity(id);
}

int roomForRaidLevelUps(int64_t) {
    return 999 - static_cast<int>(HeldTickets::raidLevelUps().count());
}

int roomForRaidStamina(int64_t) {
    return 999 -
           UserDataManager::getInstance().createUserData().getVinclaStaminaRecoveryItemNum();
}

int roomForShipParts(int64_t id) {
    return UserCurrencies::getMaxShipPartsNum() - UserCurrencies::getShipPartsNum(id);
}

int roomForOne(int64_t) {
    return 0;
}

// ---- the table ----------------------------------------------------------------------------------

enum class Message { Pieces, Books, Bodies, Amount };

struct Content {
    const char* type;
    int (*getRoom)(int64_t id);  // null for any number
    Message message = Message::Pieces;
};

const Content& find(const std::string& type) {
    static constexpr Content kContents[] = {
        {"item_limit_break", roomForGrowth},
        {"item_proficiency", roomForGrowth},
        {"item_limit_break_extension", roomForGrowth},
        {"item_effect_pencil", roomForPencils},
        {"item_stamina_recover_meat", roomForMeat},
        {"item_luck_drop", roomForItems},
        {"item_coop_book", roomForItems, Message::Books},
        {"item_vincla_boss_level_up", roomForRaidLevelUps},
        {kRaidStamina, roomForRaidStamina},
        {"item_ship_enhance", roomForShipParts},
        {"gift_item", roomForOne},
        {"gift_item_item_group", roomForOne},
        {"gift_item_gacha_ticket", roomForOne},
        {"gift_item_money", nullptr, Message::Amount},
        {"item_event_open_point_recover", nullptr, Message::Books},
        {"ship", nullptr, Message::Bodies},
    };
    static constexpr Content kOther{"", nullptr};
    const auto* const found = std::ranges::find(
        kContents, type, [](const Content& content) { return std::string_view(content.type); });
    return found == std::end(kContents) ? kOther : *found;
}

// Some characters are books or other things.
Message messageOf(const Prize& prize) {
    if (!PrizeContent::isCharacter(prize)) {
        return find(prize.contentType).message;
    }
    const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
        static_cast<int>(prize.contentId));
    const int type = character ? static_cast<int>(character->getCharacterDataType()) : -1;
    if (type == 0 || type == 17) {
        return Message::Bodies;
    }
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
        if (character) {
            ids.push_back(character->getActualCharacterId());
        }
    }
    return ids;
}

int PrizeContent::getMostPurchases(const ExchangeStore& store, const Prize::Offer& offer) {
    const Prize& prize = offer.exchange;
    int64_t most = kMostAtOnce;
    if (prize.requiredPoint > 0) {
        most = std::min(most, store.getBalance(prize) / prize.requiredPoint);
    }
    if (const int remaining = getRemaining(offer); remaining >= 0) {
        most = std::min<int64_t>(most, remaining);
    }
    if (const auto getRoom = find(prize.contentType).getRoom) {
        most = std::min<int64_t>(most, getRoom(prize.contentId) / std::max(+prize.quantity, 1));
    }
    return static_cast<int>(std::max<int64_t>(most, 1));
}

void PrizeContent::credit(const Prize& prize, int purchases) {
    const int count = prize.quantity * purchases;
    if (prize.contentType == kRaidStamina) {
        UserCurrencies::addVinclaStaminaRecoveryItem(
            std::clamp(count, 0, std::max(roomForRaidStamina(0), 0)));
    } else {
        BonusParser::creditItem(prize.contentType, prize.contentId, count);
    }
}

std::string PrizeContent::getMessage(const Prize& prize, int purchases) {
    using namespace rzresource::itemexchange;
    const int count = prize.quantity * purchases;
    switch (messageOf(prize)) {
    case Message::Books: return formatText(GET_NUMBER_OF_BOOKS.get(), count);
    case Message::Amount: return formatText(GET_CRELL.get(), count);
    case Message::Bodies:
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
        character->health += 5 * healthPlus;
        character->attackDamage += 2 * attackPlus;
        character->restoration += restorationPlus;
    }
    return character;
}
