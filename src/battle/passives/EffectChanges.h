#pragma once

#include <vector>

#include "battle/data/SkillData.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Captains may turn effects of a character's ordinary skill into others, or lift what restricts
// them to some characters. Without an outcome it is only a question.
std::vector<SkillEffect> changedByCaptains(const Battle& battle, const Actor& user,
                                           std::vector<SkillEffect> effects,
                                           Outcome* outcome = nullptr);
// The same for an effect that a supporter brings; fewer captains touch those, and nobody sees it.
SkillEffect changedByCaptains(const Battle& battle, const Actor& supporter, SkillEffect effect);

}  // namespace Quest
