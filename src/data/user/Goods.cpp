/*
 * Adds to, sets and measures what the player has, by way of one table that leads from a kind's
 * name to the functions for it. find() brings the name into the table's form with kindOf() first,
 * so callers may pass it as they got it. add() cuts a quantity down to the room that is left,
 * while take() prefers a total told by the server and falls back on add(). A name that isn't in
 * the table changes nothing, and its room counts as unlimited.
 */
#include "data/user/Goods.h"

#include <algorithm>
#include <cctype>
#include <limits>
#include <string_view>

#include "data/user/HeldTickets.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserEffectPencilItemManager.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "framework/json/ServerObject.h"

namespace {

// Stands for no limit: the smaller of it and a quantity is the quantity.
constexpr int64_t kAnyNumber = std::numeric_limits<int64_t>::max();

// ---- figures of the player ----------------------------------------------------------------------

template <class Number>
void pass(void (*change)(Number), int64_t count) {
    change(static_cast<Number>(count));
}

// Gives a function that takes just a number the shape the table needs, and ignores the id. pass()
// deduces the number's type, so functions for different integer types fit.
template <auto change>
void figure(int64_t, int64_t count) {
    pass(change, count);
}

void addShipParts(int64_t id, int64_t quantity) {
    UserCurrencies::addShipParts(id, static_cast<int>(quantity));
}

void saveShipParts(int64_t id, int64_t total) {
    UserCurrencies::saveShipParts(id, static_cast<int>(total));
}

// Falls below zero if he has more than the most; roomFor() evens that out, here and for the other
// kinds.
int64_t roomForShipParts(int64_t id) {
    return UserCurrencies::getMaxShipPartsNum() - UserCurrencies::getShipPartsNum(id);
}

int64_t roomForRaidStamina(int64_t) {
    // With 990 in hand there is room for 9.
    return 999 - UserModel::getSelf().vinclaStaminaRecoveryItemNum;
}

// ---- items --------------------------------------------------------------------------------------

void addGrowthItems(int64_t id, int64_t quantity) {
    UserLimitBreakItemManager::getInstance().addLimitBreakItems(id, static_cast<int>(quantity));
}

int64_t roomForGrowthItems(int64_t id) {
    return UserLimitBreakItemManager::MOST -
           UserLimitBreakItemManager::getInstance().getLimitBreakItemQuantity(id);
}

void addPencils(int64_t id, int64_t quantity) {
    UserEffectPencilItemManager::getInstance().addEffectPencilItems(id, static_cast<int>(quantity));
}

int64_t roomForPencils(int64_t id) {
    return UserEffectPencilItemManager::MOST -
           UserEffectPencilItemManager::getInstance().getEffectPencilItemQuantity(id);
}

void addMeat(int64_t id, int64_t quantity) {
    UserDataManager::getInstance().addUserStaminaRecoveryMeatItem(id, static_cast<int>(quantity));
}

int64_t roomForMeat(int64_t id) {
    return 9'999 - UserDataManager::getInstance().getUserStaminaRecoveryMeatItem(id);
}

void addItems(int64_t id, int64_t quantity) {
    UserDataManager& user = UserDataManager::getInstance();
    // The manager takes the new total, not the difference, so the old quantity is read first.
    user.setUserItemQuantity(id, user.getUserItemQuantity(id) + static_cast<int>(quantity));
}

int64_t roomForItems(int64_t id) {
    return 99'999 - UserDataManager::getInstance().getUserItemQuantity(id);
}

// ---- tickets ------------------------------------------------------------------------------------

template <HeldTickets& (*held)()>
void addTickets(int64_t, int64_t quantity) {
    // The function that finds the tickets is a template argument. So the table needs no object,
    // only a plain function pointer, and held() is asked at each call.
    held().add(quantity);
}

template <HeldTickets& (*held)()>
void saveTickets(int64_t, int64_t total) {
    held().set(total);
}

template <HeldTickets& (*held)()>
int64_t roomForTickets(int64_t) {
    return held().getRoom();
}

// ---- the table ----------------------------------------------------------------------------------

// What tells how many he has.
enum class Count {
    // The player's figures don't cover these, so add() counts them even when figures are told.
    Gifts,
    Figures,      // and gifts, where a reply has no figures
    FiguresOnly,  // a gift of a reply that doesn't tell the total waits for them
};

// Members that a row leaves out keep their defaults: LimitBreak has no save and counts by gifts,
// so take() goes by its quantity even if a total is there.
struct Kind {
    std::string_view name;
    void (*add)(int64_t id, int64_t quantity);
    int64_t (*getRoom)(int64_t id) = nullptr;           // null for any number
    void (*save)(int64_t id, int64_t total) = nullptr;  // null where no reply tells a total
    Count count = Count::Gifts;
};

const Kind* find(const std::string& name) {
    using Figures = UserCurrencies;
    // Static because find() returns a pointer into it. The names must be as kindOf() returns them:
    // a row called "Dpoint" would never be found, since that becomes "Jewel".
    static constexpr Kind kKinds[] = {
        {"Money", figure<Figures::addCoin>, nullptr, figure<Figures::saveCoin>, Count::FiguresOnly},
        {"Jewel", figure<Figures::addMagicStone>, nullptr, figure<Figures::saveMagicStone>,
         Count::FiguresOnly},
        {"ExchangePoint", figure<Figures::addExchangePoint>, nullptr,
         figure<Figures::saveExchangePoint>, Count::FiguresOnly},
        {"FellowshipPoint", figure<Figures::addFriendPoint>, nullptr,
         figure<Figures::saveFriendPoint>, Count::FiguresOnly},
        {"QuestKey", figure<Figures::addAdventureKey>, nullptr, figure<Figures::saveAdventureKey>,
         Count::FiguresOnly},
        {"VinclaBattleStaminaRecover", figure<Figures::addVinclaStaminaRecoveryItem>,
         roomForRaidStamina, figure<Figures::saveVinclaStaminaRecoveryItem>, Count::FiguresOnly},
        {"SuperJewel", figure<Figures::addSuperJewel>, nullptr, figure<Figures::saveSuperJewel>,
         Count::Figures},
        {"CoopMedal", figure<Figures::addCoopMedals>, nullptr,
         figure<Figures::saveCoopMedalQuantity>, Count::Figures},
        {"LimitedGachaMedal", figure<Figures::addLimitedGashaMedal>, nullptr,
         figure<Figures::saveLimitedGashaMedalQuantity>, Count::Figures},
        {"ShipEnhance", addShipParts, roomForShipParts, saveShipParts, Count::Figures},
        {"LimitBreak", addGrowthItems, roomForGrowthItems},
        {"Proficiency", addGrowthItems, roomForGrowthItems},
        {"LimitBreakExtension", addGrowthItems, roomForGrowthItems},
        {"EffectPencil", addPencils, roomForPencils},
        {"StaminaRecoverMeat", addMeat, roomForMeat},
        {"LuckDrop", addItems, roomForItems},
        {"CoopBook", addItems, roomForItems},
        {"VinclaBossLevelUp", addTickets<HeldTickets::raidLevelUps>,
         roomForTickets<HeldTickets::raidLevelUps>},
        {"PiratesTicket", addTickets<HeldTickets::arenaTickets>, nullptr,
         saveTickets<HeldTickets::arenaTickets>},
        {"TrailTicket", addTickets<HeldTickets::trailTickets>, nullptr,
         saveTickets<HeldTickets::trailTickets>},
    };
    const auto* const found = std::ranges::find(kKinds, Goods::kindOf(name), &Kind::name);
    return found == std::end(kKinds) ? nullptr : found;
}

int64_t roomFor(const Kind* kind, int64_t id) {
    // Never negative, so that someone above the limit gets nothing more but loses nothing either.
    return kind && kind->getRoom ? std::max<int64_t>(kind->getRoom(id), 0) : kAnyNumber;
}

}  // namespace

std::string Goods::kindOf(const std::string& name) {
    // "item_quest_key" and "Item::QuestKey" become "ItemQuestKey".
    std::string kind;
    bool beginsWord = true;
    for (const char letter : name) {
        const bool isGap = letter == '_' || letter == ':';
        if (!isGap) {
            // toupper() is undefined for negative values, which a plain char may have, hence the
            // cast.
            kind += beginsWord ? static_cast<char>(std::toupper(static_cast<unsigned char>(letter)))
                               : letter;
        }
        beginsWord = isGap;
    }
    // Each is taken off once at most, in this order. "GiftItem::ItemQuestKey" is
    // "GiftItemItemQuestKey" by now, loses "GiftItem", then "Item", and leaves "QuestKey".
    for (const std::string_view wrapping : {"GiftItem", "Item", "User"}) {
        if (kind.starts_with(wrapping)) {
            kind.erase(0, wrapping.size());
        }
    }
    // Some have names that no other place uses.
    constexpr std::pair<std::string_view, const char*> kOwnNames[] = {
        {"Dpoint", "Jewel"},
        {"CHARACTERS", "Character"},
        {"ImmersiveIllustCharacter", "Character"},
        {"TreasureTicketPoint", "TreasureTicket"},
    };
    // Compared after the wrappings are gone, so "Item::Dpoint" becomes "Jewel" too.
    const auto* const own =
        std::ranges::find(kOwnNames, kind, &std::pair<std::string_view, const char*>::first);
    return own == std::end(kOwnNames) ? kind : own->second;
}

void Goods::add(const std::string& name, int64_t id, int64_t quantity, bool areFiguresTold) {
    const Kind* const kind = find(name);
    // With 9,990 meat in hand and 50 coming, 9 are added and the rest is dropped.
    const int64_t added = std::min(quantity, roomFor(kind, id));
    // A quantity of zero or less does nothing, so this can't be used to take things away. Money is
    // skipped when the figures are told, or it would count twice.
    if (kind && added > 0 && (kind->count == Count::Gifts || !areFiguresTold)) {
        kind->add(id, added);
    }
}

void Goods::take(const std::string& name, const ServerObject& gift) {
    const Kind* const kind = find(name);
    const int64_t id = gift.integer("content_id");
    // -1 marks a missing total; 0 is a real one and is saved.
    const int64_t total = gift.integer("total", -1);
    if (kind && kind->save && total >= 0) {
        kind->save(id, total);
    } else if (kind && kind->count != Count::FiguresOnly) {
        // Told as without figures, so kinds such as CoopMedal are added here. Money without a
        // total never gets this far.
        add(name, id, gift.integer("quantity"), false);
    }
}

int64_t Goods::getRoom(const std::string& name, int64_t id) {
    // For a kind without a limit, and for an unknown name, this is the largest int64_t: adding to
    // it would overflow.
    return roomFor(find(name), id);
}
