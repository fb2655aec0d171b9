#pragma once

#include <cstdint>

namespace Quest {

// How far the player has come in a battle.
struct Progress {
    int continues = 0;
    int wave = 0;  // from 0
    // The player's turns that have ended in this wave.
    int waveTurns = 0;
    int battleTurns = 0;
    int turnsSinceContinue = 0;
    int taps = 0;
    int perfectTaps = 0;
    int greatTaps = 0;
    int goodTaps = 0;
};

}  // namespace Quest
