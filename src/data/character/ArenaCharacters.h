#pragma once

#include <memory>

#include "data/character/CharacterDataDetail.h"

namespace masterdb10 {
class MstPiratesNpcUserCharacter;
}

// Characters against whom the player fights in the arena. Null for empty places and for characters
// that the master data don't know.

// What the server tells of another player's character.
struct ArenaOpponentCharacter {
    int characterId = 0;
    int level = 0;
    int piratesActiveSkillLevel = 0;
    int piratesPassiveSkillLevel = 0;
    int piratesGpAbilityLevel = 0;
    int levelLimitBreakCompositionCount = 0;
    int piratesLimitBreakStatus = 0;
    int health = 0;
    int attack = 0;
    int restoration = 0;
};
std::unique_ptr<CharacterDataDetail> createArenaOpponent(const ArenaOpponentCharacter& opponent);

// One of the alliance's rumble, whom the game plays. Each level of the enemy has its coefficients.
struct ArenaNpcStrength {
    double stamina = 1;
    double attack = 1;
    double healing = 1;
    int additionalBehaviorCount = 0;
};
std::unique_ptr<CharacterDataDetail> createArenaNpc(
    const masterdb10::MstPiratesNpcUserCharacter& row, const ArenaNpcStrength& strength,
    bool isLeader);
