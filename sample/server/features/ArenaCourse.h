#pragma once

#include "sample/server/features/FightTeams.h"

namespace sample {

class World;

// How far a player is in the lessons of the arena and of its island. His notes of the arena say
// with which step he begins ("lesson": "1"); without it he knows all.
class ArenaCourse {
public:
    explicit ArenaCourse(World& world);

    // His first fight, for which he is lent a crew.
    static bool isAtFirstFight(Player& player);
    static FightTeam lendCrew(const Player& player);
    // Strong enough for the crew to show what it can.
    static FightTeam findOpponent(const std::string& name, const std::vector<int64_t>& members);
    static void firstFightWon(Player& player);
    static void facilityRaised(Player& player);
    static void rivalsUnlocked(Player& player);
    // Won, lost or left.
    static void rivalFightEnded(Player& player);
};

}  // namespace sample
