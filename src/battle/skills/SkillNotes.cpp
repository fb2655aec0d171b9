#include "battle/skills/SkillNotes.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/EffectTypes.h"
#include "battle/rules/States.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/skills/SkillEngine.h"

namespace Quest {
namespace {

// Of a condition that only so many skills in a turn meet.
constexpr int USES_IN_TURN = 9;

const EffectInfo& infoOf(const SkillEffect& effect) {
    return infoOf(static_cast<EffectType>(effect.type));
}

}  // namespace

bool areUsesGone(const Battle& battle) {
    const TeamStatus& party = battle.field.status;
    const AbnormalState& limit = party.state(StateKind::SkillLimit);
    const AbnormalState& counted = party.state(StateKind::CountedSkills);
    return (party.skillConditionLimit > 0 &&
            party.skillConditionUses >= party.skillConditionLimit) ||
           (limit.isInForce() && party.turnSkillUses >= limit.count) ||
           (counted.isInForce() && counted.stockCount < 1);
}

bool isSealed(const Battle& battle, const Actor& user, std::span<const SkillEffect> effects) {
    return std::ranges::any_of(effects, [&](const SkillEffect& effect) {
        const StateKind state = infoOf(effect).allyState;
        const StateSide side = infoOf(state).side;
        const bool isOnEnemies = side == StateSide::Enemies || side == StateSide::Enemy;
        return isOnEnemies && stateOf(battle, user, effect) == StateKind::None;
    });
}

SkillNote noteOn(Battle& battle, const Actor& user) {
    const int stage = std::max(1, stageOf(user.skill));
    const std::vector<SkillEffect>& effects = effectsOf(user.skill, stage);
    const std::vector<SkillCondition>& conditions = conditionsOf(user.skill, stage);
    const SkillEngine engine(battle);
    bool isAnyMet = false;
    bool isInForce = false;
    SkillNote note = SkillNote::None;
    for (size_t i = 0; i < effects.size(); ++i) {
        const EffectInfo& info = infoOf(effects[i]);
        if (!engine.holds(conditions, i, &user)) {
            note = SkillNote::SomeConditions;
            if (i < conditions.size() && conditions[i].type == USES_IN_TURN) {
                return SkillNote::UsesGone;
            }
            continue;
        }
        isAnyMet = true;
        if (info.search != TargetSearch::Never && !engine.hasTarget(user, effects[i])) {
            note = SkillNote::NoTarget;
            isInForce |= battle.field.status.isInForce(info.allyState);
        }
    }
    return areUsesGone(battle)               ? SkillNote::UsesGone
           : !isAnyMet                       ? SkillNote::NoCondition
           : note != SkillNote::NoTarget     ? note
           : isSealed(battle, user, effects) ? SkillNote::Sealed
           : isInForce                       ? SkillNote::InForce
                                             : note;
}

}  // namespace Quest
