#pragma once

#include <initializer_list>

#include "battle/data/PassiveEffects.h"

namespace Quest {

class BattleRun;
struct FinishSkill;

// Lets all who answer a skill do so: supporters, captains, and enemies. Each gets an interlude.
void askForAnswers(BattleRun& run, const FinishSkill& event);

// The next captain who owes an answer of these kinds gives it. Whether there was one.
bool letCaptainAnswer(BattleRun& run, std::initializer_list<CaptainTrigger> triggers);
// Those supporters come who are due as the battle begins, all at once.
void letSupportersCome(BattleRun& run);

}  // namespace Quest
