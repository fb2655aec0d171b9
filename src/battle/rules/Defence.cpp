/*
 * Works out how much of a blow gets through to its target, or how much it grows on the way. Each
 * step takes an amount and returns a new one; the caller sets the order, as no step here calls the
 * next. Which side strikes decides which states are asked, and a blow within one team passes
 * afterReduction() and afterEvasion() unchanged. These two, amplifiedForParty() and afterLimit()
 * also write to the battle, so calling one just to learn a number can change what later calls
 * find.
 */
#include "battle/rules/Defence.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/CaptainValues.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/MemberValues.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/passives/Protection.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Slots.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/States.h"

// What stands between a blow and its target.
namespace Quest {
namespace {

bool strikesEnemy(const Actor& attacker, const Actor& target) {
    return attacker.team == Team::Allies && target.team == Team::Enemies;
}

bool strikesAlly(const Actor& attacker, const Actor& target) {
    return attacker.team == Team::Enemies && target.team == Team::Allies;
}

// Null unless the state bears on this very character, so callers test the pointer and not the
// turns. It points into the battle's own status. The character is the attacker for cuts, parries
// and evasion, but the struck enemy in armourOf() and amplified().
const AbnormalState* stateOn(const Battle& battle, const Actor& attacker, StateKind kind,
                             bool hasAttribute = true) {
    return isUnder(battle.field, attacker, kind, hasAttribute) ? &battle.field.status.state(kind)
                                                               : nullptr;
}

int64_t cutBy(const AbnormalState* state, int64_t damage) {
    return state ? cut(damage, state->coefficient, state->value) : damage;
}

// A cut that stands for so many hits: it shows its count elsewhere, so its turns decide.
const AbnormalState* countedCut(const Battle& battle, const Actor& attacker) {
    const TeamStatus& status = battle.field.status;
    const AbnormalState& state = status.state(StateKind::CountedDamageCut);
    const AbnormalState* evasion = stateOn(battle, attacker, StateKind::Evasion);
    // A blow that is evaded altogether mustn't use up a counted cut. Plain evasion counts as
    // complete from a coefficient of 1; at 0.5 the cut still applies.
    const bool isEvaded =
        status.isInForce(StateKind::CountedEvasion) || (evasion && evasion->coefficient >= 1);
    return state.turn > 0 && !isEvaded && affects(battle.field, state, attacker) ? &state : nullptr;
}

// Takes something off the armour, which never falls below nothing.
int64_t lowered(const AbnormalState& state, int64_t armour) {
    // The share goes first, then the fixed value: armour 1000 with coefficient 0.5 and value 50
    // leaves 500, then 450. A negative value counts as 0, so it can't add armour.
    const int64_t rest = state.coefficient > 0 ? scaled(armour, 1 - state.coefficient) : armour;
    return std::max<int64_t>(0, rest - std::max<int64_t>(0, state.value));
}

bool isExempt(DamageKind kind) {
    return kind == DamageKind::Attack || kind == DamageKind::Cooperation ||
           kind == DamageKind::OverTime || kind == DamageKind::Map || kind == DamageKind::Exempt;
}

}  // namespace

bool penetrates(const Battle& battle, Outcome* outcome) {
    bool doesSo = false;
    eachActing(battle, CaptainEffect::DamagePenetration,
               [&](const PassiveSkill& skill, const PassiveEffect&) {
                   doesSo = true;
                   noteActed(outcome, skill.owner.get(), SkillKind::Captain);
               });
    return doesSo;
}

bool isHungryCaptain(const Battle& battle, const Actor& actor) {
    return actor.team == Team::Allies && actor.isHungry() &&
           acts(battle, actor.originalSlotIndex, CaptainTrigger::Hungry);
}

bool penetrates(const Battle& battle, const Actor& attacker, const Actor& target,
                Outcome* outcome) {
    // The captains are asked first, so their skills are noted even where hunger or the state would
    // be enough. They count for blows of either side, the state just for allies against enemies.
    return penetrates(battle, outcome) || isHungryCaptain(battle, attacker) ||
           (strikesEnemy(attacker, target) &&
            isUnder(battle.field, attacker, StateKind::AttackPenetration));
}

bool skillPenetrates(const Battle& battle, const Actor& user, const Actor& target) {
    return strikesEnemy(user, target) && isUnder(battle.field, user, StateKind::SkillPenetration);
}

// The same state also frees a user from the damage of 1 in afterOneDamage(), unless that is
// forced.
bool ignoresDefence(const Battle& battle, const Actor& user, const Actor& target) {
    return strikesEnemy(user, target) && isUnder(battle.field, user, StateKind::IgnoreEffective);
}

int64_t afterReduction(Battle& battle, const Actor& target, const Actor& attacker, int64_t damage,
                       bool hasAttribute) {
    if (strikesAlly(attacker, target)) {
        // The plain cut and the counted one don't add up: with the plain one in force the function
        // returns here, and the counted one isn't marked as used.
        if (const auto* state = stateOn(battle, attacker, StateKind::DamageCut, hasAttribute)) {
            return cutBy(state, damage);
        }
        const AbnormalState* const counted = countedCut(battle, attacker);
        // Or-ing keeps the mark of an earlier hit when a later attacker isn't affected.
        battle.field.status.state(StateKind::CountedDamageCut).damageReductionUsed |=
            counted != nullptr;
        return cutBy(counted, damage);
    }
    return strikesEnemy(attacker, target)
               ? cutBy(stateOn(battle, attacker, StateKind::EnemyDamageCut, hasAttribute), damage)
               : damage;
}

int64_t afterSlotCut(const Battle& battle, const Actor& target, const Actor& attacker,
                     int64_t damage) {
    if (!strikesEnemy(attacker, target)) {
        return damage;
    }
    if (const AbnormalState* state = stateOn(battle, attacker, StateKind::EnemySlotDamageCut);
        state && attacker.abnormalState.slotDisabledTurns <= 0 && state->coefficient > 0 &&
        listsSlot(state->slots, attacker.status.chanceSlot, target.attributeInForce())) {
        damage = cut(damage, state->coefficient);
    }
    if (const AbnormalState* state = stateOn(battle, attacker, StateKind::EnemyDamageCutByAttacker);
        state && state->coefficient > 0) {
        damage = cut(damage, state->coefficient);
    }
    return damage;
}

int64_t armourOf(const Battle& battle, const Actor& actor) {
    int64_t armour = actor.parameter.defense;
    if (actor.team != Team::Enemies) {
        return armour;
    }
    // Here the coefficient is a factor on the whole armour: 1000 with 1.5 and a value of 100
    // becomes 1600. Raising comes before lowering, so a DefenseDown of 0.5 takes half of all 1600
    // and leaves 800, on which Weakened then works.
    if (const AbnormalState* up = stateOn(battle, actor, StateKind::DefenseUp)) {
        armour = (up->coefficient > 0 ? scaled(armour, up->coefficient) : armour) +
                 std::max<int64_t>(0, up->value);
    }
    for (const StateKind kind : {StateKind::DefenseDown, StateKind::Weakened}) {
        if (const AbnormalState* down = stateOn(battle, actor, kind)) {
            armour = lowered(*down, armour);
        }
    }
    return armour;
}

// At least 1 gets through whatever the armour, and damage that comes in as 0 leaves as 1, too.
int64_t afterArmour(const Battle& battle, const Actor& target, int64_t damage) {
    return std::max<int64_t>(1, damage - armourOf(battle, target));
}

int64_t amplified(const Battle& battle, const Actor& enemy, int64_t damage, DamageKind kind) {
    if (kind == DamageKind::Exempt || damage <= 0 || enemy.team != Team::Enemies) {
        return damage;
    }
    // Weakening counts twice while EnemyDamageTakenUp is in force: 1000 with 2 there,
    // plusCoefficient 1.5 and coefficient 1.2 becomes 2000, 3000, then 3600. Without that state
    // plusCoefficient is left out, and it becomes 1200.
    const AbnormalState* weakened = stateOn(battle, enemy, StateKind::WeakenedDamage);
    if (const AbnormalState* state = stateOn(battle, enemy, StateKind::EnemyDamageTakenUp)) {
        damage = scaled(damage, state->coefficient);
        damage = weakened ? scaled(damage, weakened->plusCoefficient) : damage;
    }
    return weakened ? scaled(damage, weakened->coefficient) : damage;
}

bool hasBounty(const Battle& battle, const Actor& attacker, const Actor& enemy) {
    const CharacterAbnormalState& marks = enemy.abnormalState;
    if (marks.bountyHeadTurns <= 0) {
        return false;
    }
    Criteria whom;
    whom.characterTypes = marks.bountyHeadTypes;
    whom.trademarks = marks.bountyHeadAttributes;
    whom.characterTags = marks.bountyHeadTags;
    // With no list at all the either-or is switched off, for there would be no criterion of which
    // one could be met.
    const bool isForAll =
        whom.characterTypes.empty() && whom.trademarks.empty() && whom.characterTags.empty();
    // One of these criteria is enough, or all of them have to hold.
    whom.isEvaluateOr = marks.bountyHeadEvaluateOr && !isForAll;
    return matches(battle.field, whom, attacker);
}

int64_t withBounty(const Battle& battle, const Actor& attacker, const Actor& enemy,
                   int64_t damage) {
    return hasBounty(battle, attacker, enemy) ? scaled(damage, enemy.abnormalState.bountyHeadFactor)
                                              : damage;
}

int64_t afterAilments(const Battle& battle, const Actor& target, int64_t damage) {
    if (target.team != Team::Enemies) {
        return damage;
    }
    // Within one state a single listed ailment is enough, and more of them add nothing. The two
    // states do build on each other: 1000 with 1.5 and 2 becomes 1500, then 3000.
    for (const StateKind kind : {StateKind::AilmentDamageUp, StateKind::SecondAilmentDamageUp}) {
        const AbnormalState& state = battle.field.status.state(kind);
        const auto suffers = [&](int ailment) {
            return ailment > 0 &&
                   suffersFrom(battle.field, target, static_cast<StateKind>(ailment));
        };
        if (state.isInForce() && std::ranges::any_of(state.badStates, suffers)) {
            damage = scaled(damage, state.coefficient);
        }
    }
    return damage;
}

int64_t easedForParty(Battle& battle, Actor& enemy, Actor& ally, int64_t damage, Outcome& outcome) {
    const Purpose purpose{.actor = &enemy, .target = &ally, .outcome = &outcome};
    // Applied after each step rather than once at the end, so the next step gets at least 1 and
    // easing can't wipe out a blow. Damage of 0 skips all of it and stays 0.
    const auto atLeastOne = [](int64_t rest) { return std::max<int64_t>(1, rest); };
    if (damage > 0) {
        damage = atLeastOne(withCaptains(battle, ValueStep::DamageTaken, damage, purpose));
        tieProtection(battle, enemy, ally, true, outcome);
        damage = atLeastOne(withPotentials(battle, ValueStep::DamageTaken, damage, purpose));
        damage = atLeastOne(afterCrew(battle, TEAM_SKILL_DAMAGE_CUT, damage, outcome));
        damage = atLeastOne(withSupporters(battle, ValueStep::DamageTaken, damage, purpose));
    }
    return damage;
}

int64_t amplifiedForParty(Battle& battle, int64_t damage, Outcome& outcome, bool isBeforeLastHit) {
    if (damage > 0) {
        damage = withCaptains(battle, ValueStep::DamageRaised, damage, {.outcome = &outcome});
    }
    const TeamStatus& status = battle.field.status;
    if (damage > 0 && status.isInForce(StateKind::DamageTakenUp)) {
        damage = scaled(damage, status.state(StateKind::DamageTakenUp).coefficient);
    }
    // Whoever has fainted is woken, and it hurts all the more. That holds until it has raised some
    // damage; for an enemy's attack until its last hit.
    double& faintFactor = battle.memory.faintFactor;
    // Waking happens even when the damage is 0; the factor then waits in the battle's memory. Of
    // several the largest counts: 1.5 and 2 give 2, not 3.
    battle.field.allies.each([&](Actor& ally) {
        CharacterAbnormalState& own = ally.abnormalState;
        if (own.fainted) {
            faintFactor = std::max(faintFactor, own.faintFactor);
            own.fainted = false;
            own.faintFactor = 1;
        }
    });
    const int64_t raised = scaled(damage, faintFactor);
    // At a factor of 2, a hit of 100 becomes 200, and with isBeforeLastHit set the factor stays.
    // The last hit is doubled as well and puts it back to 1.
    if (raised != damage && !isBeforeLastHit) {
        faintFactor = 1;
    }
    return raised;
}

int64_t afterOneDamage(const Battle& battle, const Actor& attacker, int64_t damage, DamageKind kind,
                       bool isForced) {
    // Damage of 0 is left alone, so the limit doesn't lift it to 1.
    const bool isLimited = !isExempt(kind) && damage > 0 && attacker.team == Team::Allies &&
                           battle.field.status.isInForce(StateKind::OneDamage);
    return isLimited && (isForced || !isUnder(battle.field, attacker, StateKind::IgnoreEffective))
               ? 1
               : damage;
}

int64_t afterParry(const Battle& battle, const Actor& target, const Actor& attacker, int64_t damage,
                   int64_t damageBefore) {
    const StateKind kind = strikesAlly(attacker, target)    ? StateKind::Parry
                           : strikesEnemy(attacker, target) ? StateKind::EnemyParry
                                                            : StateKind::None;
    const AbnormalState* state = stateOn(battle, attacker, kind);
    if (!state || state->coefficient <= 0) {
        return damage;
    }
    // Only what goes beyond the threshold is parried.
    const int64_t excess =
        std::clamp<int64_t>(damage + damageBefore - state->value, 0, std::max<int64_t>(0, damage));
    // With a threshold of 1000, 800 taken before and a hit of 500, 300 lie beyond it; a
    // coefficient of 0.5 leaves 150 of them, so 350 get through. Had 1200 been taken before, the
    // clamp would hold the excess to the hit's own 500.
    return damage - excess + scaled(excess, std::max(0.0, 1 - state->coefficient));
}

int64_t parried(const Battle& battle, Actor& target, const Actor& attacker, int64_t damage,
                Outcome& outcome, int64_t damageBefore) {
    const int64_t left = afterParry(battle, target, attacker, damage, damageBefore);
    if (left < damage) {
        outcome.entries.emplace_back(Cue{CueKind::DamageCut, &target});
    }
    return left;
}

int64_t afterEvasion(Battle& battle, const Actor& target, const Actor& attacker, int64_t damage,
                     bool hasAttribute) {
    if (strikesAlly(attacker, target)) {
        // Plain evasion works first, yet counted evasion has the last word and leaves 0. It is
        // marked as used even if nothing was left to evade.
        if (const auto* state = stateOn(battle, attacker, StateKind::Evasion, hasAttribute)) {
            damage = evaded(damage, state->coefficient);
        }
        AbnormalState& counted = battle.field.status.state(StateKind::CountedEvasion);
        if (counted.isInForce()) {
            counted.untilGiveDamageUsed = true;
            return 0;
        }
        return damage;
    }
    const AbnormalState* state =
        strikesEnemy(attacker, target)
            ? stateOn(battle, attacker, StateKind::EnemyEvasion, hasAttribute)
            : nullptr;
    return state ? evaded(damage, state->coefficient) : damage;
}

int64_t damageLimit(const Battle& battle) {
    // The factor can widen the limit but not narrow it, since less than 1 counts as 1.
    return scaled(battle.field.status.state(StateKind::LimitedDamage).value,
                  std::max(1.0, overLimitFactor(battle)));
}

int64_t afterLimit(Battle& battle, const Actor& enemy, int64_t damage) {
    TeamStatus& status = battle.field.status;
    if (!status.isInForce(StateKind::LimitedDamage)) {
        return damage;
    }
    // What remains of one allowance that all enemies share. With a limit of 1000, 700 counted and
    // a blow of 500, 300 are allowed and the count reaches 1000. Each call spends from it, so a
    // blow must be put through once only.
    const int64_t allowed =
        std::min(std::max<int64_t>(0, damageLimit(battle) - status.limitedDamageCount), damage);
    // An enemy who has less left falls by the whole blow.
    const bool isDeadly = enemy.parameter.health < allowed;
    // Against an enemy with 200 health that same blow keeps its 500, but just 200 are counted,
    // which leaves 100 for others.
    status.limitedDamageCount += isDeadly ? enemy.parameter.health : allowed;
    return isDeadly ? damage : allowed;
}

int64_t shareAfterCut(const Battle& battle, int64_t damage, int64_t health) {
    const TeamStatus& status = battle.field.status;
    // The coefficient is a share of the health, not of the blow: 3000 against 10000 health with
    // 0.1 loses 1000 and leaves 2000.
    return status.isInForce(StateKind::PercentDamageCut)
               ? scaled(1, static_cast<double>(damage) -
                               status.state(StateKind::PercentDamageCut).coefficient *
                                   static_cast<double>(health))
               : damage;
}

int64_t afterHealthGuard(const Battle& battle, int64_t damage) {
    const AbnormalState& guard = battle.field.status.state(StateKind::DamageOverTimeCut);
    // The state's coefficient replaces the one in memory while it has turns; they don't add up.
    // With 0.25, 1000 becomes 750.
    return damage - scaled(damage, guard.turn > 0 ? guard.coefficient : battle.memory.healthGuard);
}

}  // namespace Quest
