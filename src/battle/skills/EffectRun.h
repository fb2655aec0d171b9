#pragma once

#include <algorithm>
#include <cstdint>

#include "battle/actors/Battle.h"
#include "battle/data/SkillData.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Outcome.h"

namespace Quest {

// One effect of a skill, as it is applied.
struct EffectRun {
    Battle& battle;
    Actor& user;
    const SkillEffect& effect;
    Outcome& outcome;
    // What the effect asks of the party's health, if anything.
    const SkillCondition* condition = nullptr;
    // Its damage counts as the turn's.
    bool countsDamage = false;
    // Only a question: whether it would do anything now. Nothing changes then, and nothing is left
    // to chance.
    bool isAsked = false;
    // It is about a single one, not about all whom it means.
    const Actor* only = nullptr;
    // A later blow of a barrage.
    bool isRepeated = false;

    const Arguments& arguments = effect.args;
    BattleField& field = battle.field;
    TeamStatus& status = battle.field.status;

    EffectType type() const { return static_cast<EffectType>(effect.type); }
    bool isAllys() const { return user.team == Team::Allies; }
    // For how long it says that it lasts.
    int turns() const {
        constexpr int64_t kMost = 1'000'000;
        return static_cast<int>(std::clamp(scaled(1, arguments.number("turn")), -kMost, kMost));
    }
    Team opponents() const { return otherTeam(user.team); }
    bool means(const Actor& actor) const { return !only || only == &actor; }
};

// Whether the effect has taken hold, or would.
using EffectHandler = bool (*)(EffectRun& run);

}  // namespace Quest
