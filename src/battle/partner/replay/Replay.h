#pragma once

#include <deque>

#include "battle/partner/LogEntry.h"

namespace Quest {

class BattleRun;

// Shows what the partner does in his turn, one entry of his log after another.
class Replay {
public:
    explicit Replay(BattleRun& run) : m_run(run) {}

    void add(LogEntry entry) { m_entries.push_back(std::move(entry)); }
    // One tick of the partner's turn.
    void tick();
    // All that has come was shown, and nothing plays any more. Only then his turn is loaded.
    bool isDone() const { return m_entries.empty(); }
    // What is left won't be shown: the wave has been won meanwhile.
    void clear() { m_entries.clear(); }

private:
    BattleRun& m_run;
    std::deque<LogEntry> m_entries;
};

}  // namespace Quest
