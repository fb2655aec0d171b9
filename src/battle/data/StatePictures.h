#pragma once

#include "battle/data/StateKinds.h"

namespace Quest {

// Files that stand for a state where its own icon doesn't; empty ones for many states.
struct StatePictures {
    // In lists and texts.
    const char* still = "";
    // In the icons of states that are about it.
    const char* mark = "";
};

extern const std::array<StatePictures, STATE_COUNT> STATE_PICTURES;

inline const StatePictures& picturesOf(StateKind kind) {
    return STATE_PICTURES[static_cast<size_t>(infoOf(kind).kind)];
}

}  // namespace Quest
