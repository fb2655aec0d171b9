#pragma once

#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/SkillData.h"

namespace Quest {

class Actor;
class BattleRun;
struct JudgedTap;
struct Outcome;

// What a finger asks for, or whoever taps for the player. Each answers whether it was accepted.
class TapRequests {
public:
    explicit TapRequests(BattleRun& run) : m_run(run) {}

    // Without a target the one under the cursor.
    bool attack(Actor& actor, Actor* target = nullptr);
    // When it can't be used now, the player is told why.
    bool skill(Actor& actor);
    // The ship's, which strikes for the captain.
    bool shipSkill();
    // Whatever else the character can do: change its form or place, or a skill of another kind.
    bool specialAction(Actor& actor);
    // The turn's last tap, on the attack that runs.
    bool lastTap(Actor& attacker, Actor* target);
    // The next strike of a rush; also when nobody has tapped until the last one was over.
    Timing rushTap(Actor& rushing, bool isMade);
    // The player calls for the next strike by a tap on a member who has still to strike, if any is
    // left. Only that member follows the rush.
    bool goOnRushing(Actor* member);
    // An enemy is touched, to be struck next.
    bool target(Actor& enemy);

private:
    void makeLastTap(Actor& attacker, Actor* target);
    void tellWhyNot(const Actor& user, bool hasUses, const std::vector<SkillEffect>& effects);
    // False while an earlier tap still keeps the others away.
    bool takeLock();
    // What the tap has done, and how it was judged.
    void show(const JudgedTap& tap, const Outcome& outcome);

    BattleRun& m_run;
};

}  // namespace Quest
