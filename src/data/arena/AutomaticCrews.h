#pragma once

#include <array>

#include "data/deck/ArenaDecks.h"

// Crews of the arena that make themselves up out of all characters that the player has. These have
// to be loaded (CharacterBox). Nothing is saved here.
namespace AutomaticCrews {

struct Wish {
    enum class Mode { Plain, Powerful, Recommended, Least };

    Mode mode = Mode::Plain;
    // Whom the crew is for; 0 for anybody.
    int attribute = 0;
    int type = 0;
    bool isOnTrail = false;
};

ArenaDeck build(ArenaKind kind, const Wish& wish);
// Without a leader one is chosen. Three empty crews when nobody can lead.
std::array<ArenaDeck, ArenaDecks::DECKS_OF_PARTY> buildParty(const DeckCharacter& leader);

// ---- for who has never made any: only crews without a main member are filled ----
// False when no crew had to be filled.
bool fillEmptyDecks(ArenaKind kind, const Wish& wish);
bool fillEmptyParties();
// With the members of the attack crews, but for the last ones if all together are too dear.
bool fillEmptyDefence();

}  // namespace AutomaticCrews
