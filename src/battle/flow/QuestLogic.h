#pragma once

#include <functional>
#include <vector>

#include "battle/flow/DirectorState.h"
#include "battle/run/BattleEnd.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"

namespace Quest {

class BattleRun;
struct Battle;

// The director: decides what comes next in a battle. What each state does stands in
// DirectorStates.cpp.
class QuestLogic : public WeakTarget, public Hears<FinishSkill>, public Hears<Revival> {
public:
    explicit QuestLogic(BattleRun& run);

    // All is loaded: the battle begins.
    void start();
    void tick();

    DirectorState state() const { return m_visits.back().state; }
    // To which all interludes lead back.
    DirectorState mainState() const { return m_visits.front().state; }
    // Since it was entered, or came back from an interlude.
    int ticksInState() const { return m_visits.back().ticks; }
    void enter(DirectorState state);
    // Plays the interlude and comes back. Those asked for later come first. Asking for one that
    // runs or waits changes nothing.
    void interrupt(DirectorState interlude);
    void endInterlude();

    // The present state stays that long at least.
    void delay(int ticks);

    // Shows what a rule has changed; answers how many ticks that takes.
    int show(const Outcome& outcome);
    // Lets a rule change the battle, shows it, and goes on when it was seen.
    int apply(const std::function<void(Battle&, Outcome&)>& rule);

    // Something plays or is open that the player has to see through before menus open.
    bool isBusy() const;
    // An ally's skill that begins now does so by itself, and costs nothing.
    bool actsOfOwnAccord(const Actor& user) const;
    // It is the player's turn, and nothing else goes on.
    bool awaitsPlayer() const;
    // Whether he may tap his characters: not before their slots are drawn.
    bool mayPlayerAct() const;
    bool mayOpenMenu() const;

    // The player has seen the end of the battle.
    void leave() { m_isLeaving = true; }
    bool isLeaving() const { return m_isLeaving; }
    // The player leaves without having won.
    void abandon(BattleEnd how) {
        m_end = how;
        enter(DirectorState::QuestExit);
    }
    void markCleared() { m_end = BattleEnd::Won; }
    bool isCleared() const { return m_end == BattleEnd::Won; }
    // Once it is over.
    BattleEnd end() const { return m_end; }
    // Nothing is left to be shown.
    void exit() { m_isOver = true; }
    bool isOver() const { return m_isOver; }

    void hear(const FinishSkill& event) override;
    void hear(const Revival& event) override;

private:
    // A state on the stack of interludes and what they interrupt.
    struct Visit {
        DirectorState state;
        int ticks = 0;
        bool isAnnounced = false;
        bool hasWorked = false;
    };

    void work();
    void keepFall();

    BattleRun& m_run;
    std::vector<Visit> m_visits;
    // How many states were entered; tells whether a state has led elsewhere.
    int m_entries = 0;
    int m_delay = 0;
    // The party had no health left in the last tick.
    bool m_hasFallen = false;
    bool m_isLeaving = false;
    BattleEnd m_end = BattleEnd::Fallen;
    bool m_isOver = false;
};

}  // namespace Quest
