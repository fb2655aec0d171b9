#pragma once

#include "battle/actors/AbnormalState.h"
#include "battle/signs/HelpWindow.h"

namespace Quest {

class Actor;
class HelpColumn;
struct TeamStatus;

// What a state does, under its icon: beside the party, or beside the enemies. A state that an enemy
// keeps himself needs its bearer.
class StateHelp : public HelpWindow {
public:
    StateHelp(BattleRun& run, const AbnormalState& state, const TeamStatus& status, Team side,
              const Actor* bearer = nullptr);
    void tick() override;

private:
    void addIcon(HelpColumn& column, const Actor* bearer);
    // The icons of the states that this one is about.
    void addOthers(HelpColumn& column);

    AbnormalState m_state;
    RZSSPlayer* m_icon = nullptr;
    size_t m_step = 0;
    int m_ticks = 0;
};

}  // namespace Quest
