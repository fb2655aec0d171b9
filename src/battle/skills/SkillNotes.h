#pragma once

#include <span>
#include <vector>

#include "battle/data/SkillData.h"

namespace Quest {

class Actor;
struct Battle;

// Why a skill wouldn't do all that it promises, if it were used now.
enum class SkillNote {
    None,
    // The most skills for now were used.
    UsesGone,
    // None or some of its conditions hold.
    NoCondition,
    SomeConditions,
    // Some effect has nobody to act on, is in force already, or the enemies are immune to it.
    NoTarget,
    InForce,
    Sealed,
};
SkillNote noteOn(const Battle& battle, const Actor& user);
// Those of the skill's effects that would act.
std::vector<SkillEffect> foreseenEffects(const Battle& battle, const Actor& user);

// Several skills may share how often they are used.
bool areUsesGone(const Battle& battle);
// Or one of the skill's effects is only for a turn that has more uses left.
bool areUsesGone(const Battle& battle, const Actor& user,
                 std::span<const SkillCondition> conditions, size_t effects);
// The enemies are immune to something that the skill would do to them.
bool isSealed(const Battle& battle, const Actor& user, std::span<const SkillEffect> effects);

}  // namespace Quest
