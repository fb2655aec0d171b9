#pragma once

#include "ui/popup/Popup.h"

// What the player has for raids, while none is held.
Popup createRaidItemsPopup();
