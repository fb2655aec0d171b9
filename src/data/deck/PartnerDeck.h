#pragma once

#include <yajl/yajl_tree.h>

#include "data/deck/Deck.h"

// The crew of the other player in a co-op quest, as the room's data describe it.
struct PartnerDeck {
    int position = 0;  // of the player in the room
    Deck deck{DECK_FORMAT_MULTI_QUEST};

    static PartnerDeck read(yajl_val entry);
};
