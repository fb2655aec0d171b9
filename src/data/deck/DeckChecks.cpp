/*
 * Looks for what keeps crews from a quest, and counts characters across the crews for map games.
 * hasFault() judges one crew for one fault; findDeckWithFault() asks it about the crews of a
 * manager in turn, and findFaultOfMultiQuestDecks() does that for one fault after another. Nothing
 * is changed here: the crews are read from the shared DeckManager instances.
 */
#include "data/deck/DeckChecks.h"

#include "data/user/UserDataManager.h"
#include "db/models/master/coop/MstCoopBanCharacterModel.h"

namespace {

// Crews with an index of 5 or more are left out of the count.
constexpr size_t kMapGameDecks = 5;

bool containsBanned(const Deck& deck) {
    const std::vector<int64_t> bannedIds = MstCoopBanCharacterModel::getBanCharacterIds();
    const auto isBanned = [&bannedIds](const DeckCharacter& character, int slot) {
        return character &&
               MstCoopBanCharacterModel::isBannedCharacter(character->characterId, slot, bannedIds);
    };
    // A supporter is judged by the number of the slot he stands behind, just like its main
    // character.
    for (int slot = 0; slot < deck.getSlotCount(); ++slot) {
        if (isBanned(deck.getCharacterData(slot), slot) ||
            isBanned(deck.getSupportCharacterData(slot), slot)) {
            return true;
        }
    }
    return false;
}

}  // namespace

bool hasFault(const Deck& crew, DeckFault fault, bool isForTwo) {
    switch (fault) {
    case DeckFault::BannedCharacter: return containsBanned(crew);
    case DeckFault::CostOver:
        // In a crew for two the slot of the second captain is left out of the sum; -1 is no slot,
        // so nobody is left out otherwise.
        return crew.getSumOfCost(isForTwo ? Deck::MULTI_BATTLE_LEADER : -1) >
               UserDataManager::getInstance().createUserData().getMaxDeckCost();
    case DeckFault::SameCharacter: return crew.isContainSameCharacter();
    case DeckFault::NeedsCaptains:
        return !crew.isCaptainExist() ||
               (isForTwo && !crew.getCharacterData(Deck::MULTI_BATTLE_LEADER));
    case DeckFault::SupportTarget: return !crew.enableSupportCharacterInDeck();
    case DeckFault::StackableCharacter: return crew.existsStackableCharacterInDeck();
    }
    return false;
}

std::optional<size_t> findDeckWithFault(const DeckManager& decks, DeckFault fault) {
    const bool isForTwo = decks.getType() == DECK_TYPE_MULTI_QUEST_EVENT;
    for (size_t index = 0; index < decks.getDeckCount(); ++index) {
        if (hasFault(decks.getDeck(index), fault, isForTwo)) {
            return index;
        }
    }
    return std::nullopt;
}

std::optional<FaultyDeck> findFaultOfMultiQuestDecks() {
    using enum DeckFault;
    const DeckManager& decks = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT);
    // The order of the faults goes before that of the crews: a banned character in crew 3 is
    // reported before a cost that is over in crew 0.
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
        // An index never equals an empty optional, so without an exclusion each crew in range is
        // counted. The key is characterId, so two owned copies of one character add up.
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
