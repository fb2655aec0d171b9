#pragma once

#include <vector>

#include "data/character/CharacterDataLite.h"

// The members of a pair, or the forms of a versus character, for filters of long lists: their
// skills are those that the player's own ones have now, their figures aren't. Others have none.
std::vector<CharacterDataLite> createLiteMembers(const CharacterDataLite& whole);
