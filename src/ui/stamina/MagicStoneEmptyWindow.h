#pragma once

#include "framework/core/FastDelegate.h"

class RZPopupWindow;
class RZSceneBase;

// Something costs a jewel and the player has none: the button leads from the screen to the shop,
// from which "returned" is called. The caller adds the popup and takes it away.
namespace MagicStoneEmptyWindow {

RZPopupWindow* create(RZSceneBase& screen, const FastDelegate0& returned, int buttonPriority);
void openShop(RZSceneBase& screen, const FastDelegate0& returned);

}  // namespace MagicStoneEmptyWindow
