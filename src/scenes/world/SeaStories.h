#pragma once

#include <functional>
#include <vector>

#include "db/models/master/world/MstScenarioModel.h"

namespace engine {
class Node;
}
class RZNormalScene;

// What is told on the way: one story after the other, over a darkened sea.
class SeaStories {
public:
    SeaStories(RZNormalScene& screen, int shadeDepth)
        : m_screen(screen), m_shadeDepth(shadeDepth) {}

    // Without any, "then" follows at once.
    void play(std::vector<MstScenarioModel> stories, std::function<void()> then);

private:
    void setDark(bool isDark);

    RZNormalScene& m_screen;
    const int m_shadeDepth;
    engine::Node* m_shade = nullptr;  // a child of the screen
};
