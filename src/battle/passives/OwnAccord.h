#pragma once

#include <utility>

#include "battle/actors/Battle.h"

namespace Quest {

// While it lives, what takes effect comes of somebody's own accord: captains don't answer its
// states, or nothing of it at all.
class OwnAccord {
public:
    using Answered = ActionMemory::Answered;

    explicit OwnAccord(Battle& battle, Answered answered = Answered::Territories)
        : m_memory(battle.memory), m_before(std::exchange(m_memory.answered, answered)) {}
    ~OwnAccord() { m_memory.answered = m_before; }
    OwnAccord(const OwnAccord&) = delete;
    OwnAccord& operator=(const OwnAccord&) = delete;

private:
    ActionMemory& m_memory;
    Answered m_before;
};

}  // namespace Quest
