#pragma once

#include <functional>

class RZSceneBase;

// Fetches the master data, opens it while the game goes on drawing, and then brings the player's
// own data up to date.
class MasterDataStep {
public:
    explicit MasterDataStep(RZSceneBase& scene) : m_scene(scene) {}

    void start(std::function<void()> done);

private:
    RZSceneBase& m_scene;
};
