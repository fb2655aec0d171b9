#pragma once

#include "battle/partner/LogRecorder.h"
#include "battle/partner/replay/Replay.h"

namespace Quest {

// A battle for two: whose turn it is, and what both players must know of each other.
class PartnerHub {
public:
    PartnerHub(BattleRun& run, LogRecorder::Send send)
        : m_replay(run), m_recorder(run, std::move(send)) {}

    Replay& replay() { return m_replay; }
    LogRecorder& recorder() { return m_recorder; }

private:
    Replay m_replay;
    LogRecorder m_recorder;
};

}  // namespace Quest
