#pragma once

#include <cstdint>

// In how many of the player's crews, of all kinds, his characters stand. Who is in one can't be
// sold or used up. Crews that a trial quest lends don't count.
namespace DeckedCharacters {

int count(uint64_t userCharacterId);
// Whenever crews have changed.
void update();

}  // namespace DeckedCharacters
