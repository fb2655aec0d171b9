#pragma once

#include "ui/widgets/TapAction.h"

class RZPopupWindow;

// What the player has for raids, while none is held.
RZPopupWindow* createRaidItemsPopup(const TapAction& close, int priority);
