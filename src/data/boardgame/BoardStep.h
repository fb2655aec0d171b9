#pragma once

#include <cstdint>
#include <vector>

#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/BoardCards.h"
#include "data/errand/BonusParser.h"

// What the board shows or asks now. All of it has been decided and kept before.
struct BoardStep {
    enum class Kind {
        Asks,  // the server
        SetsSail,
        WheelFree,  // waits for an answer
        Rolls,
        Counts,
        Branch,  // waits for an answer
        Sails,
        Spot,
        Grows,
        CutScene,
        Reward,
        PointRewards,
        Errands,
        Points,
        Discard,  // waits for an answer
        CardEffect,
        Intruder,
        IntruderAsks,  // these two wait for an answer
        BossAsks,
        Clear,
        Leaves,
    };
    // What the intruder does.
    enum class Intrusion { Comes, Moves, Meets, Fled, Beaten };
    enum class Exit { Home, WorldMap, Areas, AreasAfterClear, AreasAfterGivingUp, Crew };

    Kind kind = Kind::Asks;
    int id = 0;  // a step ends once

    bool isFresh = false;     // SetsSail: for the first time
    int number = 0;           // Rolls, Counts, Branch: steps; Grows: the level
    int change = 0;           // Counts: 1 raised, -1 lowered; Grows: the level before
    bool isByCard = false;    // Rolls
    std::vector<int> routes;  // Branch: those that are open
    int64_t from = 0;         // Sails, Intruder
    int64_t to = 0;
    bool isLastOfCat = false;  // Sails: the other ship leaves
    bool isPassing = false;    // Grows
    BoardBoss boss;            // CutScene, IntruderAsks, BossAsks, Clear
    int64_t points = 0;        // the first number; CutScene, BossAsks, IntruderAsks: for winning
    double factor = 0;         // Points; CutScene: on the boss's sign; Intruder: for beating him
    int64_t sum = 0;           // Points: the last number
    bool isLastBossBeaten = false;          // Clear: else the area is left
    std::vector<QuestResult::Bonus> gifts;  // Errands
    CardNumbers card;                       // CardEffect
    bool hasWorked = false;
    std::vector<int64_t> beaten;
    Intrusion intrusion = Intrusion::Comes;
    bool breaksBlock = false;
    Exit exit = Exit::Home;  // Leaves
    bool isForNews = false;  // the player has to read news first
};

struct BoardAnswer {
    enum class Kind { Spin, Way, UseCard, Discard, Fight, Flee, LeaveArea, Suspend, Quit };
    Kind kind = Kind::Spin;
    int index = 0;  // of the way among all of the spot, or of the card in the hand
};
