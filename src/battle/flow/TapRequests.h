#pragma once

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
    // The tap on the button of the turn's last attack.
    bool lastTap();
    bool rush(Actor& actor);

private:
    BattleRun& m_run;
};

}  // namespace Quest
