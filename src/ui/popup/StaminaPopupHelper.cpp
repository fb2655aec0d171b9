/*
 * Builds a window whose one button is OK, marks it with the caller's tag and starts its opening
 * animation before returning it; adding it to a parent is left to the caller.
 */
#include "ui/popup/StaminaPopupHelper.h"

#include "text/areamap.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::areamap;

RZPopupWindow* StaminaPopupHelper::createMaxStaminaNotEnoughPopup(int touchPriority,
                                                                  const TapAction& ok, int tag) {
    RZPopupWindow* popup = UtilityForPopup::createLabelOnlyOKPopup(
        MAX_STAMINA_NOT_ENOUGH_POPUP_TITLE,
        {MAX_STAMINA_NOT_ENOUGH_POPUP_LABEL_2, MAX_STAMINA_NOT_ENOUGH_POPUP_LABEL_1}, ok,
        touchPriority);
    popup->setTag(tag);
    UIAnimation::showPopup(popup);
    return popup;
}
