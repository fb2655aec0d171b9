/*
 * Puts popups over a screen and gives them their closing behaviour. Each one is wrapped in an
 * overlay, added to the screen and then handed to m_helper to be shown. The callbacks come from
 * closing(), which adds the tap sound, and a popup's button and the back key mostly share one.
 */
#include "ui/popup/ScreenPopups.h"

#include <algorithm>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/popup/PopupOverlay.h"
#include "ui/popup/RZHelpPopup.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/RZPopupWindow.h"

void ScreenPopups::show(const Popup& popup) {
    const auto closes = [this](std::function<void()> then) { return closing(std::move(then)); };
    show(popup.create(BUTTON_PRIORITY, closes), popup.getBack(closes));
}

void ScreenPopups::show(engine::Node* popup, std::function<void()> back) {
    PopupOverlay* overlay = PopupOverlay::create(popup, TouchPriority::POPUP, std::move(back));
    // The overlay joins the screen first, so it already has a parent when its opening starts.
    add(overlay);
    m_helper.showPopup(overlay);
}

void ScreenPopups::showNotice(const std::string& message, std::function<void()> closed) {
    // Shared by the button and the back key, so closed follows either way.
    const auto close = closing(std::move(closed));
    show(UtilityForPopup::createNoTitleLabelOnlyOKPopup(message, close, BUTTON_PRIORITY), close);
}

void ScreenPopups::showNotice(const std::string& title, const std::string& message,
                              const std::string& closeLabel, std::function<void()> closed) {
    const auto close = closing(std::move(closed));
    RZPopupWindow* const window = RZPopupWindow::createMessagePopup(BUTTON_PRIORITY);
    window->addButton(closeLabel, close);
    window->addHeight(RZPopupWindow::MARGIN);
    window->addTextArea(message);
    window->addHeight(RZPopupWindow::MARGIN / 2);
    // An empty title adds no title row. It comes last because the window fills from the bottom up,
    // and resizeHeight() has to follow it.
    if (!title.empty()) {
        window->addTitle(title);
    }
    window->resizeHeight();
    show(window, close);
}

void ScreenPopups::showHelp(std::vector<std::string> pages, bool isFirst) {
    const auto close = closing();
    auto* const help = RZHelpPopup::create(
        {.pages = std::move(pages), .isOkLocked = isFirst, .touchPriority = BUTTON_PRIORITY},
        close);
    // The back key obeys the same lock as the OK button: with isFirst set it does nothing until OK
    // is enabled.
    show(help, [help, close] {
        if (help->isOkEnabled()) {
            close();
        }
    });
}

void ScreenPopups::askToEndGame() {
    SoundManager::playTapSE();
    const auto end = [] {
        SoundManager::playTapSE();
        engine::Director::instance().end();
    };
    // The No button and the back key both just close the question; only Yes ends the game.
    const auto close = closing();
    show(UtilityForPopup::createTitleOnlyConfirmPopup(rzresource::common::EXIT_GAME_STR, end, close,
                                                      BUTTON_PRIORITY),
         close);
}

void ScreenPopups::add(engine::Layer* layer) {
    engine::GLView::instance().dropSecondTap();
    // Else the popups that are open would take the layer's touches.
    layer->setTouchPriority(std::min(layer->getTouchPriority(), TouchPriority::POPUP));
    // A screen with a common menu takes the layer above its header; one without takes it above
    // everything in front.
    if (RZCommonMenu* const frame = m_screen.getCommonMenu()) {
        frame->addLayerAboveHeaderMenu(layer);
    } else {
        m_screen.addLayerAboveAllFront(layer);
    }
}

// The result owns its follow-up and passes on a copy at each call, so it can be given to several
// buttons.
std::function<void()> ScreenPopups::closing(std::function<void()> then) {
    return [this, then = std::move(then)] {
        SoundManager::playTapSE();
        close(then);
    };
}
