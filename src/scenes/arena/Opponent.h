#pragma once

#include <array>
#include <string>
#include <vector>

#include "data/arena/ArenaFightRecord.h"
#include "data/arena/ArenaOpponents.h"
#include "data/arena/ArenaRules.h"
#include "data/deck/Deck.h"

// Somebody whom the player can fight with one crew, whatever the kind of fight.
struct Opponent {
    static constexpr size_t PLACES = 8;

    FightType type = FightType::Computer;
    // By which the server knows him; in the arena event by number.
    std::string userCode;
    int npcId = 0;
    std::string name;
    std::array<DeckCharacter, PLACES> members;
    int power = 0;

    // Of a rival.
    int ranking = 0;
    int pointsForWin = 0;
    int pointsForLoss = 0;
    // Of a computer.
    ArenaOpponents::Computer computer = {};

    static Opponent of(const ArenaOpponents::Computer& computer);
    static Opponent of(const ArenaOpponents::Rival& rival);
    // Nothing of the arena's season holds on a trail.
    static Opponent onTrail(const ArenaOpponents::Computer& computer);
    // The boss of the arena event at this level. Nobody where the master data have none.
    static std::optional<Opponent> ofEvent(int64_t eventId, int64_t bossId, int level);

    // Who stands for him; null for nobody.
    const DeckCharacter& getFirst() const;
    // What the fight's record begins with.
    ArenaFightRecord getTarget() const;
};

// A crew of somebody else's, each in his place.
std::array<DeckCharacter, Opponent::PLACES> createMembers(
    const std::vector<ArenaRivalMember>& members);
int getPower(const std::array<DeckCharacter, Opponent::PLACES>& members, const ArenaRules& rules,
             bool hasLeader = false);
