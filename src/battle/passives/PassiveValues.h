#pragma once

#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Numbers.h"

// What the families of passive skills share where they change numbers.
namespace Quest {

// An effect that acts, and what the number is for.
struct PassiveView {
    const Battle& battle;
    const PassiveSkill& skill;
    const PassiveEffect& effect;
    const Purpose& purpose;

    const TeamStatus& status = battle.field.status;
    const Actor* owner = skill.owner.get();
};

inline int64_t multiplied(const PassiveView& view, int64_t value) {
    return view.effect.coefficient ? scaled(value, *view.effect.coefficient) : value;
}

}  // namespace Quest
