#pragma once

#include <string>
#include <vector>

#include "tests/kit/RandomBattle.h"

// Keeps how a battle stands at the end of each of the player's turns, and at its own.
class TurnRecorder : public Quest::BattleWatcher {
public:
    void begin(Quest::BattleRun&) override {}
    void tick(Quest::BattleRun& run) override;

    // Where another battle went another way first, value by value; empty when it never did.
    std::string differenceTo(const TurnRecorder& other) const;

private:
    // As saves hold it.
    std::vector<std::string> m_turns;
    bool m_isInTurn = false;
};
