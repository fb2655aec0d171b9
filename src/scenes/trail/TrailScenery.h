#pragma once

#include <string>
#include <utility>
#include <vector>

namespace engine {
class Node;
}

// What lies behind and before the grids of a trail's map, and its music: by the level of its boss.
class TrailScenery {
public:
    static constexpr int DEPTH_GRIDS = 300;  // between them

    TrailScenery(engine::Node& parent, int bossLevel);

    // Each follows the map at a speed of its own.
    void scroll(float offset);
    // What the grids stand on; empty for nothing.
    const std::string& getGround() const { return m_ground; }

private:
    void add(engine::Node& parent, const std::string& file, int depth, float speed);

    std::string m_ground;
    std::vector<std::pair<engine::Node*, float>> m_films;  // children of the parent
};
