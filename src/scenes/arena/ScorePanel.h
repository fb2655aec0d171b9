#pragma once

#include "data/arena/FightOutcome.h"
#include "engine/Node.h"

// The score of a fight in the arena's event, and how it came about.
class ScorePanel : public engine::Node {
public:
    static ScorePanel* create(const FightOutcome::Score& score);
    bool init(const FightOutcome::Score& score);
    using Node::init;
};
