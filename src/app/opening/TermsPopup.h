#pragma once

class RZPopupWindow;
class TapAction;

// Asks a new player to agree to the terms of use, which it opens outside the game.
RZPopupWindow* createTermsPopup(const TapAction& agreed);
