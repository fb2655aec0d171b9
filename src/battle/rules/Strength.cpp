/*
 * Works out a character's attack, healing and health by passing one number through a fixed chain
 * of steps. The functions without states start from the base value and let passive skills, ship,
 * quest effects and exceeded types work on it. Those with states take that result, first apply
 * what is added and then what multiplies. The order is part of the result: 1000 with 200 added and
 * then times 1.5 is 1800, the other way round 1700. An outcome is handed along where skills are to
 * be noted, and enemies skip what belongs to the party.
 */
#include "battle/rules/Strength.h"

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/passives/CaptainValues.h"
#include "battle/passives/MemberValues.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/QuestEffects.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

constexpr double kExceedFactor = 1.2;
// The places of a state's additions for types.
enum TypePlus { PLUS_STAMINA = 0, PLUS_ATTACK = 1, PLUS_HEALING = 2 };

using Family = int64_t (*)(const Battle&, ValueStep, int64_t, const Purpose&);

// Captains aren't seen to do anything for what a character is worth by itself, but for its healing
// and for used slots.
int64_t ask(const Battle& battle, std::initializer_list<Family> families, ValueStep step,
            int64_t value, const Actor& actor, Outcome* outcome = nullptr) {
    // Only the note is withheld at the other steps; what captains do to the value counts all the
    // same.
    const bool areCaptainsSeen = step == ValueStep::BaseHealingAdded ||
                                 step == ValueStep::BaseHealingMultiplied ||
                                 step == ValueStep::LateBaseAttackAdded;
    // Each family gets what the one before it made of the value, so the order in the caller's list
    // matters.
    for (const Family family : families) {
        const Purpose purpose{
            .actor = &actor,
            .outcome = family == withCaptains && !areCaptainsSeen ? nullptr : outcome};
        value = family(battle, step, value, purpose);
    }
    return value;
}

// Exceed skills strengthen characters of certain types, for each type that fits.
int64_t withExceededTypes(const BattleField& field, const Actor& actor, TypePlus plus,
                          int64_t value) {
    const AbnormalState& state = field.status.state(StateKind::AttributeAndTypePlus);
    const auto holds = [](const auto& list, auto entry) { return contains(list, entry); };
    // Both types are tried one after the other and their factors multiply: if both are exceeded,
    // 1000 becomes 1200 and then 1440.
    for (const CharacterType type : {typeInForce(field, actor), subTypeInForce(field, actor)}) {
        if (type != CharacterType::None && holds(field.status.exceedTypes, type)) {
            // The extra needs a state that touches the character and also names this very type, as
            // the character may be touched for its other one. The size is checked because a list
            // may end before this place. An extra of 0.3 makes the factor 1.5 instead of 1.2.
            const bool isRaised = isUnder(field, actor, StateKind::AttributeAndTypePlus) &&
                                  holds(state.whom.characterTypes, static_cast<int>(type)) &&
                                  state.plusType.size() > plus;
            value = scaled(value, (isRaised ? state.plusType[plus] : 0) + kExceedFactor);
        }
    }
    return value;
}

}  // namespace

// Despite the name, states that change the base attack are already in here, also the one for last
// taps. Whoever adds states afterwards must not count these again.
int64_t attackWithoutStates(const Battle& battle, const Actor& actor, Outcome* outcome) {
    if (actor.team != Team::Allies) {
        return actor.parameter.attack;
    }
    int64_t attack = actor.parameter.baseAttack;
    attack = ask(battle, {withSupporters, withMembers, withCaptains, withPotentials},
                 ValueStep::BaseAttackAdded, attack, actor, outcome);
    attack = withStatesBaseAttack(battle.field, actor, attack);
    attack = ask(battle, {withPotentials, withCaptains}, ValueStep::LateBaseAttackAdded, attack,
                 actor, outcome);
    // Values below 0 are passed over, so a special can't lower the attack here. These amounts and
    // the one for the last tap come before the multiplying steps and are raised by them.
    for (const SpecialValues* special : battle.evaluators.specials()) {
        attack += std::max<int64_t>(0, special->baseAttack) +
                  std::max<int64_t>(0, special->baseAttackByHealth);
    }
    if (actor.status.lastTapUsed && isUnder(battle.field, actor, StateKind::LastTapBaseAttack)) {
        attack += battle.field.status.state(StateKind::LastTapBaseAttack).value;
    }
    attack = withShip(battle, actor, Strength::Attack, attack);
    attack = ask(battle, {withSupporters, withMembers, withCaptains, withPotentials},
                 ValueStep::BaseAttackMultiplied, attack, actor, outcome);
    attack = withEventEffects(battle, actor, Strength::Attack, attack);
    return withExceededTypes(battle.field, actor, PLUS_ATTACK, attack);
}

// Runs like the attack but without potentials, specials and states. For enemies the finished
// recovery of their status is taken, for allies the base one.
int64_t recoveryWithoutStates(const Battle& battle, const Actor& actor, Outcome* outcome) {
    if (actor.team != Team::Allies) {
        return actor.status.recovery;
    }
    int64_t recovery = actor.status.baseRecovery;
    recovery = ask(battle, {withSupporters, withMembers, withCaptains}, ValueStep::BaseHealingAdded,
                   recovery, actor, outcome);
    recovery = withShip(battle, actor, Strength::Healing, recovery);
    recovery = ask(battle, {withSupporters, withMembers, withCaptains},
                   ValueStep::BaseHealingMultiplied, recovery, actor, outcome);
    recovery = withEventEffects(battle, actor, Strength::Healing, recovery);
    return withExceededTypes(battle.field, actor, PLUS_HEALING, recovery);
}

// Unlike for attack and healing, the ship comes before the passive skills, and there is no way out
// for enemies.
int64_t mostHealthOf(const Battle& battle, const Actor& ally, Outcome* outcome) {
    const auto atLeastOne = [](int64_t health) { return std::max<int64_t>(1, health); };
    int64_t health = withShip(battle, ally, Strength::Stamina, ally.parameter.baseMaxHealth);
    for (const ValueStep step : {ValueStep::BaseStaminaAdded, ValueStep::BaseStaminaMultiplied}) {
        // Health is kept at 1 or more after each step of the skills, since a later factor could
        // make nothing of 0 and would turn a negative value further down.
        health = atLeastOne(
            ask(battle, {withSupporters, withMembers, withCaptains}, step, health, ally, outcome));
    }
    health = withEventEffects(battle, ally, Strength::Stamina, health);
    // These steps of the captains are asked without the outcome, so they change the health but are
    // not noted.
    for (const ValueStep step : {ValueStep::StaminaAdded, ValueStep::StaminaMultiplied}) {
        health = atLeastOne(ask(battle, {withCaptains}, step, health, ally));
    }
    health = withExceededTypes(battle.field, ally, PLUS_STAMINA, health);
    health = withBoostAdded(battle, ally, Strength::Stamina, health);
    health = withBoostMultiplied(battle, ally, Strength::Stamina, health);
    health = withMapAdded(battle, ally, Strength::Stamina, health);
    // The steps since the last limit may have lowered the health again, so the lower bound of 1 is
    // applied once more to the result.
    return atLeastOne(withMapMultiplied(battle, ally, Strength::Stamina, health));
}

int64_t attackWithStates(const Battle& battle, const Actor& actor, const Tap* tap, Outcome* outcome,
                         bool countsChain) {
    const Purpose purpose{.actor = &actor, .tap = tap, .outcome = outcome};
    // All that is added, by states, captains, boosts and map, has to be in before the first
    // multiplying step, or it would miss those factors.
    int64_t attack =
        withStatesAttackAdded(battle, actor, attackWithoutStates(battle, actor, outcome));
    // Enemies have just their states, and countsChain isn't passed on for them.
    if (actor.team != Team::Allies) {
        return withStatesAttackMultiplied(battle, actor, attack);
    }
    attack = withCaptains(battle, ValueStep::AttackAdded, attack, purpose);
    attack = withBoostAdded(battle, actor, Strength::Attack, attack);
    attack = withMapAdded(battle, actor, Strength::Attack, attack);
    attack = withStatesAttackMultiplied(battle, actor, attack, countsChain);
    attack = withCaptains(battle, ValueStep::AttackMultiplied, attack, purpose);
    attack = withBoostMultiplied(battle, actor, Strength::Attack, attack);
    attack = withMapMultiplied(battle, actor, Strength::Attack, attack);
    // Comes after all factors, so this attack counts as it is: 50 stays 50 however strong the
    // multipliers were. Negative values are ignored.
    for (const SpecialValues* special : battle.evaluators.specials()) {
        attack += std::max<int64_t>(0, special->additionalAttack);
    }
    return attack;
}

// Same order as for the attack, but states work on enemies at each of their steps, while captains,
// boosts and map are for allies alone.
int64_t recoveryWithStates(const Battle& battle, const Actor& actor, Outcome* outcome) {
    const BattleField& field = battle.field;
    const Purpose purpose{.actor = &actor, .outcome = outcome};
    const bool isAlly = actor.team == Team::Allies;
    int64_t healing =
        withStatesHealingAdded(field, actor, recoveryWithoutStates(battle, actor, outcome));
    if (isAlly) {
        healing = withCaptains(battle, ValueStep::HealingAdded, healing, purpose);
        healing = withBoostAdded(battle, actor, Strength::Healing, healing);
        healing = withMapAdded(battle, actor, Strength::Healing, healing);
    }
    healing = withStatesHealingMultiplied(field, actor, healing);
    if (isAlly) {
        healing = withCaptains(battle, ValueStep::HealingMultiplied, healing, purpose);
        healing = withBoostMultiplied(battle, actor, Strength::Healing, healing);
        healing = withMapMultiplied(battle, actor, Strength::Healing, healing);
    }
    // Comes last for both teams, so a reduction acts on the whole healing, including what
    // captains, boosts and map gave.
    return withStatesHealingDown(field, actor, healing);
}

// The captains' step comes before the boost, which therefore works on damage they have already
// changed. An enemy's damage passes through unchanged.
int64_t skillDamageOf(const Battle& battle, const Actor& user, int64_t damage, Outcome& outcome) {
    if (user.team != Team::Allies) {
        return damage;
    }
    damage =
        withCaptains(battle, ValueStep::SkillDamage, damage, {.actor = &user, .outcome = &outcome});
    return withSkillBoost(battle, user, damage);
}

}  // namespace Quest
