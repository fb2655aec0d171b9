#pragma once

#include <cstdint>
#include <set>

// The owned characters that the player has put on the home screen. Lists ask once for all of them.
std::set<uint64_t> getHomeCharacterIds();
