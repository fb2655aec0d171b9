/*
 * Enters itself as the HTTP agent's communication layer for as long as it lives, and notes in
 * public fields what a real one would show. A popup and its callback wait until press() answers
 * them.
 */
#pragma once

#include <optional>

#include "net/http/RZHttpAgent.h"

// A silent screen for requests: keeps what it was asked to show and can press the buttons.
class TestOverlay : public CommunicationOverlay {
public:
    TestOverlay() { RZHttpAgent::getInstance().setCommunicationLayer(this); }
    ~TestOverlay() override { RZHttpAgent::getInstance().unsetCommunicationLayer(this); }

    void showCommunicatingPopup(float) override { isCommunicating = true; }
    void closeCommunicatingPopup(bool) override { isCommunicating = false; }
    void showPopup(const RequestPopup& shown,
                   std::function<void(POPUP_BUTTON_TYPE)> callback) override {
        popup = shown;
        m_pressed = std::move(callback);
    }
    void openSupportPage() override { isSupportOpen = true; }
    void goInitializeScene() override { isAtTitle = true; }

    void press(POPUP_BUTTON_TYPE button) {
        popup.reset();
        // The popup and the callback are put away before the call, so a callback that shows the
        // next popup doesn't lose it.
        std::exchange(m_pressed, {})(button);
    }

    bool isCommunicating = false;
    bool isSupportOpen = false;
    bool isAtTitle = false;
    std::optional<RequestPopup> popup;

private:
    std::function<void(POPUP_BUTTON_TYPE)> m_pressed;
};
