#pragma once

#include "arenafight/state/FightEvent.h"
#include "ui/animation/RZSSPlayer.h"

namespace arenafight {

// How it is told that abilities have lowered or raised a harm, and for what trait of the other one.
struct ChangeLook {
    std::string file;
    RZSSTextureChangeData icon;
};

ChangeLook changeLook(int changes, HarmChange change);

}  // namespace arenafight
