#pragma once

#include "ui/character/DetailBoard.h"

// The skills for the arena, as blocks that the arena's page of a character and the view of all
// skills share. What a character lacks says "none".
namespace ArenaBlocks {

void addSkills(DetailBoard& board, const CharacterDataDetail& character);
// The skills for the grand party: what the captain does, and the burst.
void addGrandPartySkills(DetailBoard& board, const CharacterDataDetail& character);

}  // namespace ArenaBlocks
