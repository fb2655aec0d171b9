#pragma once

#include <cstdint>
#include <set>
#include <span>

#include "db/user/UserZurovezEraroDeck.h"

// The arena's decks: a row for each occupied position.
class UserZurovezEraroDeckModel : public korveldb::UserZurovezEraroDeck {
public:
    using UserZurovezEraroDeck::UserZurovezEraroDeck;

    // A position without a character (id 0) gets no row.
    struct Slot {
        uint64_t characterId = 0;
        int childIndex = -1;
    };

    // The decks of all kinds share one row of numbers, from 1 on. The leader's position counts from
    // 0; -1 for none.
    static void insert(int deckNo, std::span<const Slot> slots, int gpLeaderPosition,
                       bool needSync = false);
    // Another form of the character at a position, from 1 on.
    static void setChildIndex(int deckNo, int position, int childIndex);
    static void remove(int deckNo);
    static void deleteAll();
    // The decks that the server hasn't got yet.
    static std::set<int> getUnsynced();
};
