#pragma once

#include <string>

#include "arenafight/state/FightState.h"

namespace arenafight {

// How an effect of a skill is seen on those whom it touches.
enum class HitLook {
    Plain,
    Attack,
    Cure,
    Buff,
    Debuff,
    GaugeUp,
    GaugeDown,
    Taunt,
    Relief,
    HealingOverTime,
    Cancelling,  // only on the user
    Confusion,
    Shield,
};

struct KindLook {
    HitLook hit = HitLook::Plain;
    // An animation, or the picture that a badge carries.
    std::string effect;
    // Over the ground that the effect reaches; empty if there is none.
    std::string ground;
    // Beside the label.
    std::string icon;
};

KindLook kindLook(const FightState& fight, const Fighter& user, const Effect& effect);
// What the effect does, as cut-ins tell it. "drawn" is the number that was drawn for it.
std::string kindLabel(const FightState& fight, const Fighter& user, const Effect& effect,
                      int drawn);

// The pictures of the raises that an effect cancels.
std::vector<std::string> cancelledPictures(const Effect& effect);

struct SkillWords {
    std::string name;
    std::string text;
};
// As the master data tell it; a skill that they don't know tells what it does.
SkillWords skillWords(const FightState& fight, const Fighter& user, const Skill& skill);
// The picture of an act's button; only healing has one.
std::string actIcon(const std::vector<Effect>& effects);

}  // namespace arenafight
