#pragma once

#include <array>
#include <set>
#include <utility>
#include <vector>

#include "arenafight/data/Teams.h"

namespace arenafight {

// What decides fights though no description tells it: it stands in the master data and in the
// animations, which are the same on all phones.
struct FighterFacts {
    int attackTicks = 0;
    // Ticks of his attack at which he strikes, at least two apart.
    std::vector<int> marks{10};
    int attackVoices = 0;
    // For a description without a group.
    int groupId = 0;
};

struct FightFacts {
    std::array<FighterFacts, FIGHTER_IDS> fighters;
    // Groups that count as the same character, both ways round.
    std::set<std::pair<int, int>> sameGroups;

    bool isSame(int group, int other) const {
        return group == other || sameGroups.contains({group, other});
    }
};

// Ticks of hits as an animation marks them, brought to what a fight can use.
std::vector<int> readMarks(std::vector<int> frames);

enum class GameMode { Ordinary = 0, GrandParty = 1, ArenaEvent = 2 };

struct FightMode {
    GameMode game = GameMode::Ordinary;
    // In its match of the grand party, from 0.
    int fightNumber = 0;
    PerTeam<int> wins;
    // How likely the other captain uses his skill when one of the player's team has fallen, one of
    // his own, and one of his own while he leads.
    std::array<int, 3> percentages{};
};

}  // namespace arenafight
