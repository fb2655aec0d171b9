#pragma once

#include <memory>
#include <vector>

#include "arenafight/state/FightState.h"
#include "data/arena/FightResult.h"

namespace arenafight {

// A fight that runs by itself, tick by tick. Whoever shows it may let time pass between two ticks,
// but can't change what the next one does: watched, doubled or skipped, one description gives one
// fight.
class Fight {
public:
    Fight(const FightDescription& description, const FightFacts& facts, const FightMode& mode = {});

    // Does nothing once the fight has ended.
    void tick();
    FightPhase phase() const { return m_state.phase; }
    // What the last tick has done.
    const std::vector<FightEvent>& events() const { return m_state.events; }
    // The player's swipe, which counts in the next tick.
    void reserveCaptainSkill() { m_isSwiped = true; }
    // For a lesson, which shows what somebody can do: his turn comes first.
    void letActNext(FighterId who);
    FightResult result() const;

    const FightState& state() const { return m_state; }

private:
    void open();
    void battle();
    void letSomebodyAct();
    void letReservesEnter();
    void moveEverybody();
    void passTime();
    // The fight is decided, and goes on until all have fallen who are falling.
    void settle();
    void finish();
    void end();

    FightState m_state;
    bool m_isSwiped = false;
};

}  // namespace arenafight
