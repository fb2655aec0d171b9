#pragma once

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
class BattleRun;

// What a finger asks for, or whoever taps for the player. Each answers whether it was accepted.
class TapRequests {
public:
    explicit TapRequests(BattleRun& run) : m_run(run) {}

    // Without a target the one under the cursor.
    bool attack(Actor& actor, Actor* target = nullptr);
    bool skill(Actor& actor);
    bool versusSkill(Actor& actor);
    // Whatever else the character can do: change its form or place, or a skill of another kind.
    bool specialAction(Actor& actor);
    // The turn's last tap, on the attack that runs.
    bool lastTap(Actor& attacker, Actor* target);
    bool rush(Actor& actor);

private:
    // False while an earlier tap still keeps the others away.
    bool takeLock();
    void beginTurn(const Actor& tapped);
    Timing judgeTap(const Actor* attacking) const;
    // Counts the tap and lets it be heard.
    void book(Timing timing, bool isLast);
    void moveChain(Actor& tapped, Timing timing);

    BattleRun& m_run;
};

}  // namespace Quest
