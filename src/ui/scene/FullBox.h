#pragma once

#include <functional>
#include <string>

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
