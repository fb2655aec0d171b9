#pragma once

#include <cstdint>
#include <span>

#include "db/user/UserZurovezEraroDeck.h"

// The arena's decks: a row for each occupied position.
class UserZurovezEraroDeckModel : public korveldb::UserZurovezEraroDeck {
public:
    using UserZurovezEraroDeck::UserZurovezEraroDeck;

    enum ArenaKind { Attack = 0, Defence = 1, GrandParty = 2, AssaultRumble = 3 };

    // A position without a character (id 0) gets no row.
    struct Slot {
        uint64_t characterId = 0;
        int childIndex = -1;
    };

    // Decks and positions count from 0. The decks of all kinds share one row of numbers.
    static void insert(int arenaKind, int deckIndex, std::span<const Slot> slots,
                       int gpLeaderPosition);
    static void deleteAll();
};
