#pragma once

#include <string>
#include <vector>

#include "ui/popup/RZPopupHelper.h"
#include "ui/util/TouchPriority.h"

namespace engine {
class Layer;
}
class RZNormalScene;
struct Popup;

// The popups over a screen and its frame, each over the one before: popups() of the screen. The
// back key does what the top one's closing button does.
class ScreenPopups {
public:
    // For what a popup brings: buttons, lists.
    static constexpr int BUTTON_PRIORITY = TouchPriority::POPUP;

    explicit ScreenPopups(RZNormalScene& screen) : m_screen(screen) {}

    void show(const Popup& popup);
    // A window or layer of its own; "back" is what the back key does.
    void show(engine::Node* popup, std::function<void()> back);
    void showNotice(const std::string& message, std::function<void()> closed = {});
    // The same with a title, or without one for an empty text, and with another word to close it.
    void showNotice(const std::string& title, const std::string& message,
                    const std::string& closeLabel, std::function<void()> closed = {});
    // Pages of help pictures. On a first visit all have to be seen before the popup closes.
    void showHelp(std::vector<std::string> pages, bool isFirst);
    void askToEndGame();
    // A layer that stops touches, takes the back key and ends by itself.
    void add(engine::Layer* layer);

    bool isOpen() const { return m_helper.isShowPopup(); }
    void close(std::function<void()> then = {}) { m_helper.closePopup(false, std::move(then)); }
    // Closes all popups at once, when what they ask or tell is out of date.
    void removeAll() { m_helper.removeAllPopup(); }
    // For buttons: closes the popup with the sound of a tap, and then goes on.
    std::function<void()> closing(std::function<void()> then = {});

private:
    RZNormalScene& m_screen;
    RZPopupHelper m_helper;
};
