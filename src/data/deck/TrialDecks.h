#pragma once

#include <vector>

#include "data/deck/Deck.h"

// The crews that a quest lends to the player, all at their best: one, or in co-op quests one for
// each place in the room, of which DeckManager picks. Empty when the master data lack somebody.
std::vector<TrialDeck> createTrialDecks(int questId, bool isCoop);
