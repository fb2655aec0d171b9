#pragma once

#include <string>

#include "engine/Geometry.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {

struct PlayerLook {
    engine::Point place;
    int depth = 0;
    // 0 repeats for ever.
    int loop = 1;
    RZSSTextureChangeData changes = {};
};

// An animation that stands on its first frame until its owner calls next(). Null when it's missing.
RZSSPlayer* addPlayer(engine::Node& parent, const std::string& file, const PlayerLook& look = {});

// Removes it, if there is one.
void removePlayer(RZSSPlayer*& player);

}  // namespace Quest
