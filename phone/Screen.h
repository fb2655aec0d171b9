#pragma once

#include <optional>
#include <string>

#include "engine/Geometry.h"

class Phone;

// The running screen as its player meets it: by its texts.

// Whether the whole text stands somewhere and can be seen.
bool isShown(const std::string& text);
// Where its middle is; it may lie under something else.
std::optional<engine::Point> placeOf(const std::string& text);
// Whether the player has nothing else before him than the screen itself: no popup, no question to
// the server.
bool isScreenFree();
// Taps the text, which usually is a button's; false when it isn't there.
bool tapText(Phone& phone, const std::string& text);
