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
    explicit SeaStories(RZNormalScene& screen) : m_screen(screen) {}

    // Without any, "then" follows at once.
    void play(std::vector<MstScenarioModel> stories, std::function<void()> then);

private:
    void setDark(bool isDark);

    RZNormalScene& m_screen;
    engine::Node* m_shade = nullptr;  // a child of the screen
};
