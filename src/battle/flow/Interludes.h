#pragma once

namespace Quest {

class BattleRun;
struct FinishSkill;

// Lets all who answer a skill do so: supporters, captains, and enemies. Each gets an interlude.
void askForAnswers(BattleRun& run, const FinishSkill& event);

}  // namespace Quest
