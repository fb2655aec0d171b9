/*
 * Makes a window from a picture, or a plain one of the given size if that fails, then sets its
 * button priority and centres it.
 */
#include "ui/popup/PictureWindow.h"

#include "ui/util/ScreenGeometry.h"

RZPopupWindow* createPictureWindow(const std::string& picture, const engine::Size& size,
                                   int buttonPriority) {
    RZPopupWindow* window = engine::make<RZPopupWindow>(picture, engine::Rect(), engine::Rect());
    if (!window) {
        window = RZPopupWindow::createNormalPopup(size);
    }
    window->setMenuButtonPriority(buttonPriority);
    window->setPosition(UtilityForKorvel::getGameWindowCenter());
    return window;
}
