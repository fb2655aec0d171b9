#pragma once

#include <functional>

class RZSceneBase;

// Brings what the home screen and the scenarios at the start need, and plays these.
class SyncChain {
public:
    explicit SyncChain(RZSceneBase& scene) : m_scene(scene) {}

    void start(std::function<void()> done);

private:
    RZSceneBase& m_scene;
};
