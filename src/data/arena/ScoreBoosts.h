#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Characters who raise the player's score in the arena's event as soon as he has them.
struct ScoreBoost {
    std::string coefficient;  // as the players read it
    std::vector<int64_t> characterIds;
};

// Sorted by their coefficients, the smallest first.
std::vector<ScoreBoost> getScoreBoosts(int64_t eventId, int64_t now);
