#pragma once

#include "battle/actors/Actor.h"
#include "engine/Geometry.h"

// Where things that belong to a character are shown.
namespace Quest {

// Where it is seen now, at its feet.
inline engine::Point standOf(const Actor& actor) {
    return {actor.transform.currentX, actor.transform.currentY};
}

inline engine::Point homeOf(const Actor& actor) {
    return {actor.transform.x, actor.transform.y};
}

// The larger it is, the higher.
inline engine::Point liftOf(const Actor& actor) {
    constexpr float kStep = 15;
    const int size = actor.parameter.unitSize;
    return {0, size >= 1 && size <= 5 ? kStep * static_cast<float>(size) : 0};
}

// Where it is struck, and where cursors float.
inline engine::Point overOf(const Actor& actor) {
    return standOf(actor) + liftOf(actor);
}

}  // namespace Quest
