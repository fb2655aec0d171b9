#pragma once

#include <string>

#include "ui/widgets/RZPopupWindow.h"

// The window of a popup that is one picture, in the middle of the screen. Its parts have their
// places on it; rows can be added, too. Without the picture it is a plain one of that size.
RZPopupWindow* createPictureWindow(const std::string& picture, const engine::Size& size,
                                   int buttonPriority);
