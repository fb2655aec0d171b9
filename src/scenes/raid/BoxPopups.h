#pragma once

#include <functional>

#include "scenes/raid/BoxState.h"
#include "ui/popup/Popup.h"
#include "ui/util/RewardContent.h"

class RZNormalScene;

// The popups of a raid's boxes.
namespace BoxPopups {

RewardContent contentOf(const BoxState::Content& content);

// What lies in the boxes: the player's own, and those that come after.
void showList(RZNormalScene& screen, const BoxState& state, std::function<void()> closed);

// Whether the next box shall come, although something is left in this one. "isLate": the answer
// has to wait a little, so that nobody gives it by mistake.
struct ResetTaps {
    std::function<void()> yes;
    std::function<void()> no;
    std::function<void()> list;  // closes the popup by itself
};
Popup createReset(const BoxState& state, bool isLate, const ResetTaps& taps);

}  // namespace BoxPopups
