#include "data/deck/DeckChecks.h"

#include "data/user/UserDataManager.h"
#include "db/models/master/coop/MstCoopBanCharacterModel.h"

namespace {

constexpr size_t kMapGameDecks = 5;

bool containsBanned(const Deck& deck, const std::vector<int64_t>& bannedIds) {
    const auto isBanned = [&bannedIds](const DeckCharacter& character, int slot) {
        return character &&
               MstCoopBanCharacterModel::isBannedCharacter(character->characterId, slot, bannedIds);
    };
    for (int slot = 0; slot < deck.getSlotCount(); ++slot) {
        if (isBanned(deck.getCharacterData(slot), slot) ||
            isBanned(deck.getSupportCharacterData(slot), slot)) {
            return true;
        }
    }
    return false;
}

template <class Test>
std::optional<size_t> findDeck(const DeckManager& decks, const Test& test) {
    for (size_t index = 0; index < decks.getDeckCount(); ++index) {
        if (test(decks.getDeck(index))) {
            return index;
        }
    }
    return std::nullopt;
}

}  // namespace

std::optional<size_t> findDeckWithFault(const DeckManager& decks, DeckFault fault) {
    switch (fault) {
    case DeckFault::BannedCharacter:
        return findDeck(decks, [ids = MstCoopBanCharacterModel::getBanCharacterIds()](
                                   const Deck& deck) { return containsBanned(deck, ids); });
    case DeckFault::CostOver: {
        // The second captain of co-op crews costs nothing.
        const int ignored =
            decks.getType() == DECK_TYPE_MULTI_QUEST_EVENT ? Deck::MULTI_BATTLE_LEADER : -1;
        const int most = UserDataManager::getInstance().createUserData().getMaxDeckCost();
        return findDeck(
            decks, [ignored, most](const Deck& deck) { return deck.getSumOfCost(ignored) > most; });
    }
    case DeckFault::SameCharacter:
        return findDeck(decks, [](const Deck& deck) { return deck.isContainSameCharacter(); });
    case DeckFault::NeedsCaptains:
        return findDeck(decks, [](const Deck& deck) {
            return !deck.isCaptainExist() || !deck.getCharacterData(Deck::MULTI_BATTLE_LEADER);
        });
    case DeckFault::SupportTarget:
        return findDeck(decks,
                        [](const Deck& deck) { return !deck.enableSupportCharacterInDeck(); });
    case DeckFault::StackableCharacter:
        return findDeck(decks,
                        [](const Deck& deck) { return deck.existsStackableCharacterInDeck(); });
    case DeckFault::HasFought:
    case DeckFault::QuestLimits: break;
    }
    return std::nullopt;
}

std::optional<FaultyDeck> findFaultOfMultiQuestDecks() {
    using enum DeckFault;
    const DeckManager& decks = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT);
    for (const DeckFault fault :
         {BannedCharacter, CostOver, SameCharacter, NeedsCaptains, SupportTarget}) {
        if (const auto index = findDeckWithFault(decks, fault)) {
            return FaultyDeck{*index, fault};
        }
    }
    return std::nullopt;
}

std::map<int, int> countMapGameCharacters(std::optional<size_t> excluded) {
    const DeckManager& decks = DeckManager::getInstance(DECK_TYPE_MAP_GAME);
    std::map<int, int> counts;
    for (size_t index = 0; index < std::min(decks.getDeckCount(), kMapGameDecks); ++index) {
        const Deck& deck = decks.getDeck(index);
        for (int slot = 0; index != excluded && slot < deck.getSlotCount(); ++slot) {
            if (const DeckCharacter& character = deck.getCharacterData(slot)) {
                ++counts[character->characterId];
            }
        }
    }
    return counts;
}

std::vector<int> getDuplicationMapGameDecksCharacterIds() {
    std::vector<int> ids;
    for (const auto& [id, count] : countMapGameCharacters()) {
        if (count > 1) {
            ids.push_back(id);
        }
    }
    return ids;
}
