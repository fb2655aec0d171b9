#pragma once

#include <functional>
#include <string>

class RZNormalScene;
class RZSceneBase;

// What stops a player who holds more characters than he has room for: for ScreenEntries::fullBox.
struct FullBox {
    // The line that says what he can't do: rzresource::chara_box_max::LINE_4_QUEST and the like.
    std::string blocked;
    // Makes the screen anew to which he comes back with a larger box.
    std::function<RZSceneBase*()> comeBack;
    // Of a gacha, which he may use all the same while he is over by only a little.
    std::function<RZSceneBase*()> draw = {};
};

// Whoever holds a few characters too many is asked whether he goes on all the same; with more he
// has to make room first.
struct RoomQuestion {
    std::string title;
    std::string over;  // with "%d" for how many he has beyond his box
    std::string most;  // and how many it may be
};
void whenBoxAllows(RZNormalScene& screen, const RoomQuestion& question, FullBox full,
                   const std::function<void()>& go);
