#pragma once

struct Popup;

// What the player has for raids, while none is held.
Popup createRaidItemsPopup();
