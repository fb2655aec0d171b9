#pragma once

#include <string>

#include "engine/Image.h"
#include "engine/Scene.h"

// The engine without a phone around it: a surface in memory, and frames that last 1/60 s each. Ends
// with all scenes. With SHOW_STAGE=1 the tests play in a window.
class Stage {
public:
    Stage();
    ~Stage();
    Stage(const Stage&) = delete;
    Stage& operator=(const Stage&) = delete;

    // An empty scene, running.
    engine::Scene* scene();
    void frames(int count = 1);
    void seconds(float time);
    // Goes on for a few seconds if somebody watches.
    void linger();

    // In points of the design space, from the lower left.
    void touchBegan(float x, float y, int id = 0);
    void touchMoved(float x, float y, int id = 0);
    void touchEnded(float x, float y, int id = 0);
    void touchCancelled(float x, float y, int id = 0);
    void tap(float x, float y);

    // Takes the surface with all that was in it and gives a new one, as a phone does after a pause.
    // Director::restoreSurface() then brings back what was there.
    void loseSurface();

    // What the running scene looks like now, on black.
    engine::Ref<engine::Image> picture();
};

// The colour at a point of a picture of the design space, as "rrggbb".
std::string colorAt(const engine::Image& picture, float x, float y);

// Where a test leaves a picture for people to look at: build/pictures/NAME.png.
std::string picturePath(const std::string& name);

// Fails when the picture differs visibly from the one kept under that path, and leaves the new one
// under build/pictures. With KEEP_PICTURES=1 the new one is kept from then on.
void expectPicture(const engine::Image& picture, const std::string& path);
