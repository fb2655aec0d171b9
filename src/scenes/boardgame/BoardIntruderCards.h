#pragma once

#include <functional>

#include "data/boardgame/BoardAreas.h"

namespace engine {
class Node;
}

// The large cards of the intruder: nodes that stand around the middle of the window.
namespace BoardIntruderCards {

using Action = std::function<void()>;

engine::Node* createArrival(const BoardBoss& boss, const Action& ok);

struct Question {
    int64_t points = 0;
    int lapLevel = 0;
    Action fight;
    Action flee;
    Action showQuest;
    int priority = 0;
};
engine::Node* createQuestion(const BoardBoss& boss, const Question& question);

// Tells that he is beaten, and by what factor that makes the crew stronger.
engine::Node* createVictory(const BoardBoss& boss, int lapLevel, double factor, const Action& ok);

}  // namespace BoardIntruderCards
