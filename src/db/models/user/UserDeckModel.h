#pragma once

#include <cstdint>
#include <span>

#include "db/user/UserDeck.h"
#include "db/user/UserDeckShip.h"

// The decks for quests and events: a row for each character in a slot, and one for the ship.
class UserDeckModel : public korveldb::UserDeck {
public:
    using UserDeck::UserDeck;

    enum DeckKind { Normal = 0, MapGame = 1, Vincla = 2, MultiQuest = 3 };

    // A slot without a character (id 0) gets no row.
    struct Slot {
        uint64_t uniqueId = 0;
        uint64_t uniqueSupportId = 0;
        int childIndex = -1;
    };

    static void insert(int deckType, int deckNo, std::span<const Slot> slots, uint64_t shipUniqueId,
                       bool needSync);
    // Another form of the character in a slot; both numbers count from 1.
    static void setChildIndex(int deckType, int deckNo, int seqNo, int childIndex);
    // Rows from the time when there was only one kind of deck don't name it.
    static void adoptOldRows();
    static void deleteAll(int deckType);
    static void deleteAll();
};
