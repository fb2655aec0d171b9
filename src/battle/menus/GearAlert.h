#pragma once

namespace Quest {

class Actor;
class BattleRun;

// A captain in his strongest form would have to gain power anew before he can have it again: the
// player is asked whether he really wants to leave it. False when there is nothing to ask.
bool askBeforeLeavingGear(BattleRun& run, Actor& captain);
// Says that a captain lacks the power for his next form. False when he doesn't.
bool tellMissingPower(BattleRun& run, const Actor& captain);

}  // namespace Quest
