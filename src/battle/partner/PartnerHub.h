#pragma once

#include "battle/partner/replay/Replay.h"

namespace Quest {

// A battle for two: whose turn it is, and what both players must know of each other.
class PartnerHub {
public:
    explicit PartnerHub(BattleRun& run) : m_replay(run) {}

    Replay& replay() { return m_replay; }
    // Something that the partner has to see.
    void send(LogEntry entry);

private:
    Replay m_replay;
};

}  // namespace Quest
