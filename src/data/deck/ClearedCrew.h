#pragma once

#include "data/deck/Deck.h"
#include "db/models/QuestKey.h"

// The crew with which a quest was cleared last. Whoever the player has no longer, or has in another
// form, is as the master data have him, at his best: without an id of the player's.
struct ClearedCrew {
    // Empty when there is none.
    static ClearedCrew read(QuestKey quest);

    Deck crew;
    DeckCharacter helper;

    // Without its captain it can't be taken over.
    bool hasCaptain() const;
};
