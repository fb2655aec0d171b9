#pragma once

namespace lussetApp::ui {

// The phone's short message over the screen.
class WNToast {
public:
    // Java decides what place and duration mean; the game knows only one of each.
    static void showMessage(const char* text, int anchor = 0, int showTime = 0);
};

}  // namespace lussetApp::ui
