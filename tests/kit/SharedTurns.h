#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "battle/flow/DirectorState.h"

namespace Quest {

class BattleRun;
struct BattleField;

// What a partner's log has shown otherwise than it is, of the enemies and of their states; empty if
// nothing.
std::string wronglyShown(const BattleField& shown, const BattleField& field);

// How a battle for two stands on one phone whenever a turn passes from hand to hand: on both phones
// it must be the same.
class SharedTurns {
public:
    // By the turn and who has played it.
    using Turns = std::map<std::string, std::vector<std::string>>;
    // Who comes back has seen some of them, and takes the last one once more.
    explicit SharedTurns(Turns known = {}) : m_turns(std::move(known)) {}

    // After each tick.
    void tick(const BattleRun& run);

    const Turns& turns() const { return m_turns; }
    // What stood there otherwise before.
    const std::string& fault() const { return m_fault; }
    // The first turn that two phones don't agree about, value by value.
    static std::string difference(const Turns& ours, const Turns& theirs);

private:
    void note(const BattleRun& run, bool isOwn);
    void note(const std::string& name, const std::vector<std::string>& lines);

    Turns m_turns;
    std::string m_fault;
    DirectorState m_state = DirectorState::Initialized;
    bool m_isNoted = false;
    bool m_isOpened = false;
};

}  // namespace Quest
