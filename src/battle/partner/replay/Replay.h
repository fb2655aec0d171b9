#pragma once

#include <array>
#include <deque>

#include "battle/actors/Party.h"
#include "battle/actors/SavedActor.h"
#include "battle/actors/TeamStatus.h"
#include "battle/partner/LogEntry.h"

namespace Quest {

class BattleRun;

// Shows what the partner does in his turn, one entry of his log after another. It changes only
// battle.partner; ours changes when his turn is loaded.
class Replay {
public:
    explicit Replay(BattleRun& run) : m_run(run) {}

    // His turn begins: his crew stands on the field. Then ours again.
    void begin();
    void end();
    // He plays his turn anew, with his crew as it was. What still plays comes to its end first, or
    // it would strike in the new turn.
    void beginAnew();
    bool isShown() const { return m_isShown; }
    // Once a tick, whatever the director is at.
    void hideOurs() const;

    void add(LogEntry entry);
    // One tick of the partner's turn.
    void tick();
    // All that has come was shown, and nothing plays any more. Only then his turn is loaded.
    bool isDone() const { return m_entries.empty() && !isBusy(); }
    // What is left won't be shown: the wave has been won meanwhile.
    void clear();

private:
    bool isBusy() const;
    // One enemy begins as soon as the one before it has reached its target.
    void attackNext();
    // The next attacker cuts the motion short of who has struck already.
    void hurryAttackers() const;

    BattleRun& m_run;
    std::deque<LogEntry> m_entries;
    // His crew as the turn began, and what held for it.
    std::vector<SavedActor> m_crew;
    TeamStatus m_status;
    bool m_isShown = false;
    bool m_beginsAnew = false;
    // Whether the entry at the front has begun, and which of its enemies have.
    bool m_isAttackRunning = false;
    std::array<bool, Party::PLACES> m_hasAttacked{};
};

}  // namespace Quest
