/*
 * Turns the party's present health into a base attack, by one of two formulas that the kind of the
 * effect chooses.
 */
#include "battle/rules/HealthStrength.h"

#include <algorithm>

#include "battle/actors/Battle.h"

namespace Quest {
namespace {

// Between two numbers of health and two of strength.
int64_t within(const Arguments& arguments, int64_t health) {
    const std::vector<double> range = arguments.numbers("health_range");
    const std::vector<double> values = arguments.numbers("value_range");
    // Arguments that are missing or too short add no strength.
    if (range.size() < 2 || values.size() < 2) {
        return 0;
    }
    const auto first = static_cast<int64_t>(values[0]);
    const auto second = static_cast<int64_t>(values[1]);
    const auto now = static_cast<double>(health);
    if (now >= range[1] || now <= range[0]) {
        return now >= range[1] ? second : first;
    }
    // The share is taken of the upper bound. With values from 100 to 500 and an upper bound of
    // 1000, health of 500 gives 250. With values from 500 down to 100, health of 900 would give
    // 50, and is held at 100.
    const double share = now / range[1];
    return first < second
               ? std::max(first, static_cast<int64_t>(static_cast<double>(second) * share))
               : std::max(second, static_cast<int64_t>(static_cast<double>(first) * (1 - share)));
}

// From 1 of health to all of it.
int64_t byShare(const Arguments& arguments, const TeamStatus& party) {
    const auto most = static_cast<double>(arguments.integer("max_hp_value"));
    const auto least = static_cast<double>(arguments.integer("min_hp_value"));
    const int64_t health =
        std::clamp<int64_t>(party.teamHp, 1, std::max<int64_t>(1, party.totalMaxHp));
    // Health of 1 gives the least and full health the most: 501 of 1001 is half the way. A most of
    // 1 counts as full, which avoids dividing by zero.
    const double share = party.totalMaxHp > 1 ? static_cast<double>(health - 1) /
                                                    static_cast<double>(party.totalMaxHp - 1)
                                              : 1;
    return static_cast<int64_t>(least + (most - least) * share);
}

}  // namespace

// Any effect other than BaseAttackByHp is read as a range.
int64_t baseAttackByHealth(const Battle& battle, const SkillEffect& effect) {
    const TeamStatus& party = battle.field.status;
    return effect.is(EffectType::BaseAttackByHp) ? byShare(effect.args, party)
                                                 : within(effect.args, party.teamHp);
}

}  // namespace Quest
