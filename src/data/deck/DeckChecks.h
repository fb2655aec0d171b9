#pragma once

#include <map>
#include <optional>

#include "data/deck/DeckManager.h"

// What keeps a crew from fighting, whatever the quest.
enum class DeckFault {
    BannedCharacter,  // in co-op quests
    CostOver,
    SameCharacter,
    NeedsCaptains,
    SupportTarget,  // a supporter is of no use to whom it supports
    StackableCharacter,
};
// Only crews for two have a second captain: he costs nothing, and has to be there.
bool hasFault(const Deck& crew, DeckFault fault, bool isForTwo = false);
// The first crew with the fault.
std::optional<size_t> findDeckWithFault(const DeckManager& decks, DeckFault fault);

struct FaultyDeck {
    size_t index = 0;
    DeckFault fault = DeckFault::CostOver;
};
// What the player is told first before a co-op quest.
std::optional<FaultyDeck> findFaultOfMultiQuestDecks();

// How often each character stands in the main places of the crews that play on map games. An
// excluded crew isn't looked at.
std::map<int, int> countMapGameCharacters(std::optional<size_t> excluded = std::nullopt);
// Those that stand in several.
std::vector<int> getDuplicationMapGameDecksCharacterIds();
