#pragma once

#include "data/arena/FightOutcome.h"
#include "engine/Node.h"

class RZSSPlayer;

// The score of a fight in the arena's event, and how it came about.
class ScorePanel : public engine::Node {
public:
    static ScorePanel* create(const FightOutcome::Score& score);
    bool init(const FightOutcome::Score& score);
    using Node::init;

    // Until then its film counts the score up.
    bool isCounted() const;
    void celebrateRecord();

private:
    bool m_isRecord = false;
    RZSSPlayer* m_total = nullptr;  // a child; may be missing
};
