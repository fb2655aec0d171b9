/*
 * Wraps each popup in an overlay above the screen's header menu and hands it to the helper; a
 * notice gives its OK button and the back key the same closing action.
 */
#include "scenes/map/MapPopups.h"

#include "sound/SoundManager.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/PopupOverlay.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/RZPopupWindow.h"

void MapPopups::show(engine::Node* popup, std::function<void()> back) {
    PopupOverlay* overlay = PopupOverlay::create(popup, PRIORITY, std::move(back));
    m_screen.getCommonMenu()->addLayerAboveHeaderMenu(overlay);
    m_helper.showPopup(overlay);
}

void MapPopups::showNotice(const std::string& message, std::function<void()> closed) {
    const auto close = closing(std::move(closed));
    show(UtilityForPopup::createNoTitleLabelOnlyOKPopup(message, close, BUTTON_PRIORITY), close);
}

std::function<void()> MapPopups::closing(std::function<void()> then) {
    // "then" is copied on each run, not moved out. The function holds this object, which must
    // outlive the popup.
    return [this, then = std::move(then)] {
        SoundManager::playTapSE();
        close(then);
    };
}
