#pragma once

#include <vector>

#include "battle/flow/DirectorState.h"
#include "battle/run/Waits.h"

namespace Quest {

class BattleRun;

// What the director does in a state: it waits, does its work once, waits for what that has started,
// and goes on.
struct StateRule {
    DirectorState state;
    std::vector<Wait> before;
    // False: not done yet, so it is asked again with the next tick. It may also enter another state
    // itself.
    bool (*work)(BattleRun& run);
    std::vector<Wait> after;
    void (*next)(BattleRun& run);
    // What is seen before the work; it is waited for as all else before it.
    void (*announce)(BattleRun& run) = nullptr;
};

const StateRule& ruleOf(DirectorState state);

}  // namespace Quest
