#pragma once

#include "ui/popup/Popup.h"

// Announces something that the player can go to: pictures, a text, and buttons to go there, to
// close it and to hear no more of it.
struct AnnouncementPopup {
    PopupButton go;  // with a picture, or a text
    std::string closeText;
    std::string neverText;            // without one there is no such button
    std::vector<engine::Node*> rows;  // from the top down; null for missing ones
    std::string text;                 // below them

    Popup create(std::function<void()> goThere, std::function<void()> closed,
                 std::function<void()> never) const;
};
