#pragma once

class RZSceneBase;

// Offers to go on with a session that was interrupted, and leads to the home screen or the
// tutorial.
class StartOfPlay {
public:
    explicit StartOfPlay(RZSceneBase& scene) : m_scene(scene) {}

    void start();

private:
    RZSceneBase& m_scene;
};
