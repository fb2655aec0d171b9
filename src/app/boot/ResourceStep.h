#pragma once

#include <functional>

class RZSceneBase;

// Fetches the pictures and sounds that the device lacks, once the player agrees, and attaches them.
class ResourceStep {
public:
    explicit ResourceStep(RZSceneBase& scene) : m_scene(scene) {}

    void start(std::function<void()> done);

private:
    RZSceneBase& m_scene;
};
