#pragma once

#include "engine/Director.h"

namespace lussetBase {

// Draws over the whole surface after everything else of a frame. One object at a time does.
class LTDraw : public engine::PostSceneDrawer {
public:
    void registerDraw() { engine::Director::instance().setPostSceneDrawer(this); }
    // Ends the drawing of whichever object does it now.
    void unregisterDraw() { engine::Director::instance().setPostSceneDrawer(nullptr); }
    void draw() override {}
};

}  // namespace lussetBase
