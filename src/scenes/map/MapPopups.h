#pragma once

#include "ui/popup/RZPopupHelper.h"

class RZNormalScene;

// The popups over a map and its frame.
class MapPopups {
public:
    static constexpr int PRIORITY = -600;
    static constexpr int BUTTON_PRIORITY = PRIORITY - 1;

    explicit MapPopups(RZNormalScene& screen) : m_screen(screen) {}

    // "back" is what the back key does.
    void show(engine::Node* popup, std::function<void()> back);
    void showNotice(const std::string& message, std::function<void()> closed);
    void close(std::function<void()> then = {}) { m_helper.closePopup(false, std::move(then)); }
    // For buttons: closes the popup with the sound of a tap, and then goes on.
    std::function<void()> closing(std::function<void()> then);

    bool isShown() const { return m_helper.isShowPopup(); }
    void backKeyPressed() { m_helper.backKeyPressed(); }

private:
    RZNormalScene& m_screen;
    RZPopupHelper m_helper;
};
