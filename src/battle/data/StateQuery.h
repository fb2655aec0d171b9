#pragma once

#include <optional>
#include <vector>

#include "battle/data/StateKind.h"

namespace Quest {

class Arguments;

// What a condition asks of the states in force: how long they last, and how strong they are.
struct StateQuery {
    struct Range {
        std::optional<double> least;
        std::optional<double> most;
    };

    std::vector<StateKind> states;
    Range turns;
    Range coefficient;
    Range value;
    // Whether all states have to fit, and all three numbers of a state; else one is enough.
    bool needsAllStates = false;
    bool needsAllNumbers = false;
    // Of what single enemies keep, the longest decides.
    bool isLongest = false;
    // Without a list nothing holds; an empty one is a list, too.
    bool hasList = false;

    StateQuery() = default;
    explicit StateQuery(const Arguments& arguments);
};

}  // namespace Quest
