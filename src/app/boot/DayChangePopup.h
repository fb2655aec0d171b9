#pragma once

class RZPopupWindow;
class TapAction;

// Tells the player that a new day has begun and that the game starts again.
RZPopupWindow* createDayChangePopup(const TapAction& ok);
