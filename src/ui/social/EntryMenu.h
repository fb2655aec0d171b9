#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {
class Node;
}
class RZNormalScene;

// What the player can do with an entry of a list: the entry above a column of large buttons, over
// the screen. The last button goes back, and so does the back key.
struct EntryMenu {
    struct Button {
        std::string label;
        // The menu stays open where this leads to another screen or popup.
        std::function<void()> act;
        bool isEnabled = true;
    };

    // Placed by the caller.
    engine::Node* head;
    std::vector<Button> buttons;
    float top = 177;  // the middle of the first button
    float pitch = 44;

    void open(RZNormalScene& screen, const std::string& backLabel) const;
};
