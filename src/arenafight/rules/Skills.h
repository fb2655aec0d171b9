#pragma once

#include <vector>

#include "arenafight/state/FightState.h"

namespace arenafight {

// Whether any effect would find somebody and do something now. All are asked, as they draw.
bool wouldTouch(FightState& fight, const Fighter& user, const std::vector<Effect>& effects,
                bool isConfused);
bool canUseSuperSkill(const FightState& fight, const Fighter& fighter);
// The skill that he would use now; null if he has none.
std::shared_ptr<const Skill> skillToUse(const FightState& fight, const Fighter& fighter);

// Opens the skill's run, for which the fighter stands still.
void beginSkill(FightState& fight, Fighter& fighter, Motion& motion);
void openRun(FightState& fight, Fighter& user, std::shared_ptr<const Skill> skill, SkillKind kind);
// Chooses the next effect or applies the one that is chosen.
void stepRun(FightState& fight);

// All effects of one of his behaviours at once; tells how many did something.
int useBehaviour(FightState& fight, Fighter& fighter, size_t behaviour, bool isConfused);

}  // namespace arenafight
