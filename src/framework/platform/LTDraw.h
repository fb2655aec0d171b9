#pragma once

#include "engine/Director.h"

namespace lussetBase {

// Draws over the whole surface after everything else of a frame. One object at a time does.
class LTDraw : public engine::PostSceneDrawer {
public:
    void registerDraw() { engine::Director::instance().setPostSceneDrawer(this); }
    // Whoever it is that draws.
    void unregisterDraw() { engine::Director::instance().setPostSceneDrawer(nullptr); }
    void draw() override {}
};

}  // namespace lussetBase
