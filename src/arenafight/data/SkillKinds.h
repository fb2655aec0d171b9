#pragma once

namespace arenafight {

// What an effect of an active skill does, as the server numbers it. Running effects count
// otherwise.
namespace SkillKinds {
// clang-format off
enum : int {
    Harm = 1, FixedHarm, HarmByHealth, DrawnHarm, PaidHarm,
    Healing, FixedHealing, HealingByHealth, DrawnHealing, FillGauge,
    FirstRaise = 11, LastRaise = 21, Bind, BindSkill, Paralyse = 25, Taunt = 28,
    EndParalysis = 30, EndBind, EndSkillBind, EndTaunt, Poison, EndPoison, DrainGauge, ActFirst, PiercingHarm,
    HalveValues = 41, Stance, HealingOverTime, FixedHealingOverTime, HealingOverTimeByHealth, DrawnHealingOverTime,
    CancelGains, CancelLosses, Confuse, EndHalving, Shield, ThrowOut, BindHealing, EndHealingBind,
    FirstAvoidance = 55, LastAvoidance = 67, EndConfusion, DividedHarm, FixedDividedHarm,
};
// clang-format on
}  // namespace SkillKinds

}  // namespace arenafight
