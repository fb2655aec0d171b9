/*
 * Picks a skill's settings by tap level, runs the gauge of versus skills, and keeps the uses of
 * passive skills apart when a character's skill changes. The gauge grows or is rewound only while
 * it isn't cooling, and sinks only while it is. startCooling sets the step by which coolDown then
 * lowers it.
 */
#include "battle/actors/ActorSkills.h"

#include <algorithm>

#include "battle/data/FirstOfType.h"

namespace Quest {

namespace {

// What the conditions of a versus skill tell.
constexpr int kGaugeCondition = 1;
constexpr int kCoolTimeCondition = 2;

}  // namespace

const SkillConfig* Skill::config(int tapLevel) const {
    const auto found = std::find_if(configs.begin(), configs.end(), [tapLevel](const auto& config) {
        return config.args.has("tap_level") && config.args.integer("tap_level") == tapLevel;
    });
    // Without a match the first config serves; null comes back only if there are none.
    return found != configs.end() ? &*found : configs.empty() ? nullptr : &configs.front();
}

void VersusSkill::setUpGauge() {
    const auto valueOf = [this](int type, int64_t fallback) {
        const SkillCondition* const found = firstOfType(conditions, type);
        return found ? found->args.integer("value") : fallback;
    };
    gaugeMax = static_cast<float>(valueOf(kGaugeCondition, static_cast<int64_t>(gaugeMax)));
    coolTime = static_cast<int>(valueOf(kCoolTimeCondition, coolTime));
}

void VersusSkill::startCooling() {
    // A maximum of 100 and a coolTime of 4 give steps of 25. The lower bound of 1 prevents a
    // division by zero.
    decreaseValue = gaugeMax / static_cast<float>(std::max(coolTime, 1));
}

void VersusSkill::add(float amount) {
    if (!isCooling()) {
        gauge = std::min(gauge + amount, gaugeMax);
    }
}

void VersusSkill::coolDown() {
    if (isCooling()) {
        gauge = std::max(gauge - decreaseValue, 0.0f);
        if (++coolTimeCount >= coolTime) {
            // Clears what rounding may have left.
            gauge = decreaseValue = 0;
            coolTimeCount = 0;
        }
    }
}

void VersusSkill::rewind(float amount) {
    if (!isCooling()) {
        rewound = true;
        gauge = std::max(gauge - amount, 0.0f);
    }
}

void PassiveSkillState::become(int newSkillId) {
    if (newSkillId != skillId) {
        // Uses are put away under the old id before those of the new one are taken out, so going
        // from 7 to 9 and back to 7 finds the first uses again.
        usesOfOtherSkills[skillId] = std::move(memberSkillSaveData);
        memberSkillSaveData = std::exchange(usesOfOtherSkills[newSkillId], {});
        skillId = newSkillId;
    }
}

void PassiveSkillState::setEffects(std::vector<SkillEffect> newEffects) {
    effects = std::move(newEffects);
    // Counts at places that remain are kept, not reset.
    abnormalStateTriggerCounts.resize(effects.size());
}

}  // namespace Quest
