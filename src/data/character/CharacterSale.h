#pragma once

#include <span>

#include "data/character/CharacterSelection.h"
#include "net/http/ServerCall.h"

struct SaleGains {
    int64_t coins = 0;
    int64_t exchangePoints = 0;
    int64_t attackPlus = 0;
    int64_t healthPlus = 0;
    int64_t restorationPlus = 0;
};
SaleGains getSaleGains(std::span<const CharacterSelection::Entry> entries);

// In a crew or on the home screen.
bool isInUse(const CharacterDataLite& character);
// May be sold, traded in or used up for another one: no favourite, and not in use.
bool isExpendable(const CharacterDataLite& character);
// The player is asked once more before he gives such a one away.
bool isValuable(const CharacterDataLite& character);

// The request goes out once. Without an answer nobody knows what was sold until the player's things
// have been fetched, which askServer() does.
void sellCharacters(std::span<const CharacterSelection::Entry> entries, RZHttpAgent& agent,
                    AsyncCallback done);
