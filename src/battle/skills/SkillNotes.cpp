/*
 * Foretells how a user's next skill would turn out, working on a const Battle throughout. The note
 * and the list of acting effects are reached along the same path: take the effects and conditions
 * of the skill's next stage, let captains change the effects, stop if the uses are gone, then
 * judge effect by effect under kForeseen. One result is a single reason boiled down from all
 * effects, the other the effects that act and find a target. Both rely on an effect keeping its
 * place in the list, since conditions are matched to effects by index.
 */
#include "battle/skills/SkillNotes.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/EffectTypes.h"
#include "battle/passives/EffectChanges.h"
#include "battle/rules/Immunity.h"
#include "battle/rules/NewState.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/PlayedSkill.h"

namespace Quest {
namespace {

// Any of these states keeps the effect from coming again.
struct Rivals {
    EffectType type;
    std::array<StateKind, 2> states;
};
// Where a row names one state, the second element is value-initialized, so hasRival asks about the
// zero StateKind as well.
constexpr std::array kRivals{
    Rivals{EffectType::DamageCut, {StateKind::DamageCut, StateKind::CountedDamageCut}},
    Rivals{EffectType::Evasion, {StateKind::Evasion, StateKind::CountedEvasion}},
    Rivals{EffectType::CountedEvasion, {StateKind::Evasion, StateKind::CountedEvasion}},
    Rivals{EffectType::ExchangeCaptain, {StateKind::CaptainExchange}},
    Rivals{EffectType::ChooseNewCaptain, {StateKind::CaptainExchange}},
    Rivals{EffectType::ChooseCaptainFromMembers, {StateKind::CaptainExchange}},
};

// Passed to effectActs wherever conditions are judged here, so that they are weighed as a forecast
// and not as a use under way.
constexpr ConditionMoment kForeseen{.isForeseen = true};

const EffectInfo& infoOf(const SkillEffect& effect) {
    return infoOf(static_cast<EffectType>(effect.type));
}

// An effect with "additional" overlooks CountedEvasion but not Evasion: with two counted evasions
// left it may still come, while a plain Evasion in force keeps it away. Effects without a row in
// kRivals have no rival.
bool hasRival(const TeamStatus& party, const SkillEffect& effect) {
    const auto rivals = std::ranges::find(kRivals, infoOf(effect).type, &Rivals::type);
    return rivals != kRivals.end() && std::ranges::any_of(rivals->states, [&](StateKind state) {
               // Further evasions come on top of those that are left.
               const bool isAddedTo =
                   state == StateKind::CountedEvasion && effect.args.has("additional");
               return !isAddedTo && party.isInForce(state);
           });
}

// noteOn asks this only once an effect has found no target. Effects with a row in kRivals are
// decided by that table alone. For the others it also holds when stateOf yields None for an effect
// on enemies, so true doesn't yet mean that a state is running: isSealed tells the two apart
// afterwards.
bool isInForce(const Battle& battle, const Actor& user, const SkillEffect& effect) {
    const EffectInfo& info = infoOf(effect);
    if (std::ranges::count(kRivals, info.type, &Rivals::type) > 0) {
        return hasRival(battle.field.status, effect);
    }
    const StateInfo& state = infoOf(info.allyState);
    const bool isOnEnemies = state.side == StateSide::Enemies || state.side == StateSide::Enemy;
    // Whoever isn't aimed at doesn't count.
    const bool isForOne =
        info.type == EffectType::DeadlyPoison ||
        (state.kind == StateKind::EnemyParalysis && effect.args.text("location") == "single");
    // An effect for a single enemy looks at the tapped target alone. Without a target the pointer
    // is null and matches no enemy, so nobody counts as suffering.
    const auto suffers = [&](const Actor& enemy) {
        return (!isForOne || &enemy == battle.taps.targetActor.get()) &&
               suffersFrom(battle.field, enemy, state.kind);
    };
    return info.withoutTarget == WithoutTarget::Taken ||
           battle.field.status.isInForce(state.kind) ||
           (isOnEnemies && stateOf(battle, user, effect) == StateKind::None) ||
           (state.side == StateSide::Enemy && battle.field.enemies.find(suffers));
}

// He has what the effect would bring, so the player misses nothing.
bool isFineAlready(const Battle& battle, const Actor& user, EffectType type) {
    return type == EffectType::HealUpTo  ? !battle.field.status.isInForce(StateKind::NoHealing)
           : type == EffectType::OwnSlot ? !isFixed(user.status.chanceSlot)
                                         : false;
}

// The effect doesn't act, since it is for a turn that has uses left, and this one has none.
bool isOutOfUses(const Battle& battle, const Actor& user,
                 std::span<const SkillCondition> conditions, size_t effect) {
    // effectActs fills this with the conditions that didn't hold. The effect is out of uses only
    // if a UsesInTurn condition is among them; other failures are left to the caller.
    std::vector<const SkillCondition*> failed;
    return !effectActs(battle, conditions, effect, &user, kForeseen, &failed) &&
           std::ranges::any_of(failed, [&user](const SkillCondition* each) {
               // A switch of -1 fits whatever form the user is in; another value has to equal his
               // current changeSkillSwitch.
               const int side = each->changeSwitch;
               return each->is(SkillConditionType::UsesInTurn) &&
                      (side == -1 || side == user.uniqueAbnormalState.changeSkillSwitch);
           });
}

}  // namespace

// Any one of three limits is enough. A skillConditionLimit of 0 means no limit; with 3, the skill
// is barred once 3 uses are counted. The other two matter only while their state is in force, and
// CountedSkills counts downwards: a stock of 1 still allows a use, 0 doesn't.
bool areUsesGone(const Battle& battle) {
    const TeamStatus& party = battle.field.status;
    const AbnormalState& limit = party.state(StateKind::SkillLimit);
    const AbnormalState& counted = party.state(StateKind::CountedSkills);
    return (party.skillConditionLimit > 0 &&
            party.skillConditionUses >= party.skillConditionLimit) ||
           (limit.isInForce() && party.turnSkillUses >= limit.count) ||
           (counted.isInForce() && counted.stockCount < 1);
}

// One sealed effect is enough for the whole skill. By default an effect on enemies is sealed if
// stateOf yields None and no other form of it exists. Weakened isn't called sealed while the
// party's Immunity state is in force, whereas AilmentDamageUp is sealed by just that state.
bool isSealed(const Battle& battle, const Actor& user, std::span<const SkillEffect> effects) {
    return std::ranges::any_of(effects, [&](const SkillEffect& effect) {
        const StateKind state = infoOf(effect).allyState;
        const StateSide side = infoOf(state).side;
        const bool isOnEnemies = side == StateSide::Enemies || side == StateSide::Enemy;
        switch (infoOf(effect).type) {
        case EffectType::AttackDown: return false;
        case EffectType::AilmentDamageUp: return battle.field.status.isInForce(StateKind::Immunity);
        case EffectType::Weakened:
            return !battle.field.status.isInForce(StateKind::Immunity) &&
                   stateOf(battle, user, effect) == StateKind::None;
        default:
            return isOnEnemies && stateOf(battle, user, effect) == StateKind::None &&
                   !hasOtherForm(battle.field, effect, state);
        }
    });
}

// The last parameter is the number of effects, not the effects themselves. A single effect that is
// out of uses makes the whole skill count as used up, even if others could act.
bool areUsesGone(const Battle& battle, const Actor& user,
                 std::span<const SkillCondition> conditions, size_t effects) {
    bool areGone = areUsesGone(battle);
    for (size_t i = 0; i < effects && !areGone; ++i) {
        areGone = isOutOfUses(battle, user, conditions, i);
    }
    return areGone;
}

std::vector<SkillEffect> foreseenEffects(const Battle& battle, const Actor& user) {
    const int stage = nextStageOf(user.skill);
    // Captains come first, so that targets are sought for the effects as they would really be
    // applied.
    const std::vector<SkillEffect> effects =
        changedByCaptains(battle, user, effectsOf(user.skill, stage));
    const std::vector<SkillCondition>& conditions = conditionsOf(user.skill, stage);
    if (areUsesGone(battle, user, conditions, effects.size())) {
        return {};
    }
    std::vector<SkillEffect> acting;
    for (size_t i = 0; i < effects.size(); ++i) {
        if (effectActs(battle, conditions, i, &user, kForeseen) &&
            findsTarget(battle, user, effects[i])) {
            acting.push_back(effects[i]);
        }
    }
    return acting;
}

// Gone uses outrank all else and return at once. Otherwise the loop gathers what holds for the
// effects, and the order of the final expression decides which reason is told.
SkillNote noteOn(const Battle& battle, const Actor& user) {
    const int stage = nextStageOf(user.skill);
    const std::vector<SkillEffect> effects =
        changedByCaptains(battle, user, effectsOf(user.skill, stage));
    const std::vector<SkillCondition>& conditions = conditionsOf(user.skill, stage);
    if (areUsesGone(battle, user, conditions, effects.size())) {
        return SkillNote::UsesGone;
    }
    bool isAnyMet = false;
    bool isAnyInForce = false;
    // A later effect overwrites the reason of an earlier one: if the first fails its condition and
    // the second has no target, NoTarget remains; the other way round, SomeConditions does.
    SkillNote note = SkillNote::None;
    for (size_t i = 0; i < effects.size(); ++i) {
        const EffectType type = infoOf(effects[i]).type;
        if (!effectActs(battle, conditions, i, &user, kForeseen)) {
            // The form that was chosen needs no other one.
            note = type == EffectType::ChooseTransform ? note : SkillNote::SomeConditions;
            continue;
        }
        isAnyMet = true;
        // This one is judged by the party's flag alone, without looking for a target. If the flag
        // isn't set, the effect leaves the note as it was.
        if (type == EffectType::NoAdvantages) {
            isAnyInForce |= battle.field.status.noAdvantages;
        } else if (findsTarget(battle, user, effects[i]) || isFineAlready(battle, user, type)) {
            continue;
        } else if (infoOf(type).withoutTarget == WithoutTarget::Idle &&
                   !hasRival(battle.field.status, effects[i])) {
            note = SkillNote::NoTarget;
        } else {
            isAnyInForce |= isInForce(battle, user, effects[i]);
        }
    }
    // A skill without effects ends as NoCondition, too. Something in force outweighs the gathered
    // note: if one effect fails its condition and another is in force already, the answer is
    // InForce or Sealed, not SomeConditions.
    return !isAnyMet                         ? SkillNote::NoCondition
           : !isAnyInForce                   ? note
           : isSealed(battle, user, effects) ? SkillNote::Sealed
                                             : SkillNote::InForce;
}

}  // namespace Quest
