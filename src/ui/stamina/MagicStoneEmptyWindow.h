#pragma once

#include <functional>

#include "framework/core/FastDelegate.h"
#include "ui/popup/Popup.h"

class RZSceneBase;

// Something costs a jewel and the player has none: the button leads to the shop, the back key back.
namespace MagicStoneEmptyWindow {

Popup create(std::function<void()> toShop, std::function<void()> back = {});
// "returned" is called once the player is there again.
void openShop(RZSceneBase& screen, const FastDelegate0& returned);

}  // namespace MagicStoneEmptyWindow
