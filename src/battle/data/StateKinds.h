#pragma once

#include <array>
#include <cstddef>

#include "battle/data/StateKind.h"

// The states that a party and its enemies can be under; tables/states.tsv tells about each.
namespace Quest {

// Of whom: a single enemy keeps some states himself.
enum class StateSide { None, Party, Enemies, Enemy };

struct StateInfo {
    StateKind kind = StateKind::None;
    StateSide side = StateSide::None;
    // Its place among the icons of its side.
    int icon = 0;
    // For the party.
    bool isBad = false;
    bool isGood = false;
    // Skills that lengthen or end all states leave it alone.
    bool isKept = false;
    // Its worse or second form, which a list with it means, too.
    StateKind same = StateKind::None;
    // Its icon: "_wait.ssd" behind it plays for ever.
    const char* picture = "";
};

constexpr size_t STATE_COUNT = 204;
extern const std::array<StateInfo, STATE_COUNT> STATES;

// Numbers from outside may be any; an unknown one is no state.
inline const StateInfo& infoOf(StateKind kind) {
    const auto number = static_cast<size_t>(kind);
    return STATES[number < STATE_COUNT ? number : 0];
}

}  // namespace Quest
