#pragma once

#include <functional>

class RZSceneBase;

// Shows what came in while the player was away: stamps, results, rewards.
class PostLoginPopups {
public:
    explicit PostLoginPopups(RZSceneBase& scene) : m_scene(scene) {}

    void start(std::function<void()> done);

private:
    RZSceneBase& m_scene;
};
