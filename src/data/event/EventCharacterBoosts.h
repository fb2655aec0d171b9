#pragma once

// The characters that running events make stronger.
namespace EventCharacterBoosts {

// In quests: the factor of their strength, 1 for all others.
double getCoefficient(int characterId);
inline bool isBoosted(int characterId) {
    return getCoefficient(characterId) > 1;
}

// The same in the alliances' raids.
double getRaidCoefficient(int characterId);

// In the arena, where they cost less. -1 for all others.
int getArenaCost(int characterId);
inline bool isBoostedInArena(int characterId) {
    return getArenaCost(characterId) >= 0;
}

// On trails: how much more they find, 0 for all others.
double getTrailDropRate(int characterId);

}  // namespace EventCharacterBoosts
