#pragma once

#include <string>
#include <vector>

#include "ui/widgets/RZPopupWindow.h"

// Announces something that the player can go to: pictures, a text, and buttons to go there, to
// close it and to hear no more of it.
struct AnnouncementPopup {
    // With a picture's file, or a text.
    RZPopupWindow::ButtonInfo go;
    std::string closeText;
    std::string neverText;  // without one there is no such button
    std::string text;
    // Between the text and the pictures, from the bottom up.
    std::vector<engine::Node*> rows;
    std::vector<engine::Node*> pictures;  // from the top down; null for missing ones

    RZPopupWindow* create(const std::function<void()>& goThere, const std::function<void()>& close,
                          const std::function<void()>& never) const;
};
