#pragma once

#include "engine/Node.h"

// What a part does to the parts that hang on it: its place, turn and size, then all that its own
// parents do. Degrees go clockwise, as nodes have them.
struct SSPartChain {
    engine::Point position;
    float rotation = 0;
    float scaleX = 1;
    float scaleY = 1;

    engine::AffineTransform below(const engine::AffineTransform& parents) const {
        const float angle = -rotation * 0.017453292f;
        const float cosine = std::cos(angle);
        const float sine = std::sin(angle);
        const engine::AffineTransform own{cosine * scaleX, sine * scaleX, -sine * scaleY,
                                          cosine * scaleY, position.x,    position.y};
        return own.then(parents);
    }
};
