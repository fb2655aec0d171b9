#pragma once

#include <functional>
#include <string>

#include "data/user/BoxRules.h"

class RZNormalScene;
class RZSceneBase;

// What stops a player who holds more characters than he has room for.
struct FullBox {
    BoxRule rule;
    // Makes the screen anew to which he comes back with a larger box.
    std::function<RZSceneBase*()> comeBack;
    // The screen of a gacha, which he may use all the same while he is over by only a little.
    std::function<RZSceneBase*()> draw = {};
};

// The screen where he makes room; null for a player who has it.
RZSceneBase* createFullBox(const FullBox& full);
// Leads him there; false for a player who has room.
bool leaveForRoom(RZNormalScene& screen, const FullBox& full);

// Whoever holds a few characters too many is asked whether he goes on all the same; with more he
// has to make room first.
struct RoomQuestion {
    std::string title;
    std::string over;  // with "%d" for how many he has beyond his box
    std::string most;  // and how many it may be
};
void whenBoxAllows(RZNormalScene& screen, const RoomQuestion& question, const FullBox& full,
                   const std::function<void()>& go);
