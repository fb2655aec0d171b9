#pragma once

#include "engine/Image.h"

namespace lussetApp::ui {

// What the screen shows now, as a picture.
class WNGrab {
public:
    static engine::Image* grab();
};

}  // namespace lussetApp::ui
