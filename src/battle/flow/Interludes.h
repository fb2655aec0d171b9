#pragma once

#include <initializer_list>

#include "battle/data/PassiveEffects.h"

namespace Quest {

class Actor;
class BattleRun;
struct FinishSkill;

// Lets all who answer a skill do so, supporters and captains. Each gets an interlude. One that has
// begun by itself is answered only for the health that it has left.
void askForAnswers(BattleRun& run, const FinishSkill& event, bool isOfOwnAccord);
// The player has chosen what the skill does: captains who wait for that answer it, too.
void askCaptainsAnew(BattleRun& run, Actor& user);

// The next captain who owes an answer of these kinds gives it. Whether there was one.
bool letCaptainAnswer(BattleRun& run, std::initializer_list<CaptainTrigger> triggers);
// Those supporters come who are due as the battle begins, all at once.
void letSupportersCome(BattleRun& run);

}  // namespace Quest
