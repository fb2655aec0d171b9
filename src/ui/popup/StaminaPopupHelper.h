#pragma once

class RZPopupWindow;
class TapAction;

namespace StaminaPopupHelper {

// The quest takes more stamina than the player can ever have at this level.
RZPopupWindow* createMaxStaminaNotEnoughPopup(int touchPriority, const TapAction& ok, int tag);

}  // namespace StaminaPopupHelper
