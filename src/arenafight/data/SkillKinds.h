#pragma once

namespace arenafight {

// What an effect of an active skill does, as the server numbers it.
namespace SkillKinds {
// clang-format off
enum : int {
    Harm = 1, FixedHarm, HarmByHealth, DrawnHarm, PaidHarm,
    Healing, FixedHealing, HealingByHealth, DrawnHealing, FillGauge,
    FirstRaise = 11, LastRaise = 21, Bind, BindSkill, Paralyse = 25, Taunt = 28,
    EndParalysis = 30, EndBind, EndSkillBind, EndTaunt, Poison, EndPoison, DrainGauge, ActFirst, PiercingHarm,
    HalveValues = 41, Stance, HealingOverTime, FixedHealingOverTime, HealingOverTimeByHealth, DrawnHealingOverTime,
    CancelGains, CancelLosses, Confuse, EndHalving, Shield, ThrowOut, BindHealing, EndHealingBind,
    AvoidHarmByHealth = 55, AvoidFixedHarm, AvoidPiercingHarm, AvoidBind, AvoidSkillBind, AvoidParalysis, AvoidHalving,
    AvoidThrowOut, AvoidPoison, AvoidConfusion, AvoidHealingBind, AvoidDrainGauge, AvoidLosses,
    EndConfusion, DividedHarm, FixedDividedHarm,
    FirstAvoidance = AvoidHarmByHealth, LastAvoidance = AvoidLosses,
};
// clang-format on
}  // namespace SkillKinds

// What an effect does that runs on. Up to 12 it raises a value.
namespace RunningKinds {
// clang-format off
enum : int {
    Revival = 13, Shield, LastAct = 17, StageAbility,
    // These act once.
    FillGauge, DrainGauge, Healing, FixedHealing, HealingByHealth, DrawnHealing,
    FirstArrival = FillGauge, LastArrival = DrawnHealing,
};
// clang-format on
}  // namespace RunningKinds

}  // namespace arenafight
