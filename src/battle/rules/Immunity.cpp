/*
 * Tells whether a state that an effect would put on the enemies is kept out. All of it is read
 * from the TeamStatus of the field, so an answer holds for the enemy side as a whole and not for
 * one enemy. areImmune joins three grounds: an immunity from the table, a rival form in force, and
 * a guard over the state. overcomesImmunity is a separate question for callers, and a rival form
 * still makes it say no. Nothing here changes the battle.
 */
#include "battle/rules/Immunity.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/data/EffectTypes.h"
#include "battle/passives/CaptainSkills.h"

namespace Quest {
namespace {

using K = StateKind;
using E = EffectType;

// Effects that enemies can be immune to, and what makes them so besides general immunity.
struct Resisted {
    E type;
    K state;
    K immunity = K::None;
    // Another form of the same ailment: only one of them at a time.
    K rival = K::None;
};
// The two poisons name each other as rivals, so whichever is in force first keeps the other out. A
// new pair needs the rival in both entries.
constexpr Resisted kResisted[] = {
    {E::DefenseDown, K::DefenseDown, K::NoDefenseDown},
    {E::Bind, K::Delay, K::NoDelay},
    {E::Poison, K::EnemyPoison, K::NoPoison, K::MaxHpPoison},
    {E::DeadlyPoison, K::DeadlyPoison, K::NoDeadlyPoison},
    {E::AttackDown, K::EnemyAttackDown},
    {E::DamageUpPoison, K::EnemyDamageUpPoison, K::NoDamageUpPoison},
    {E::EnemyBurn, K::EnemyBurn},
    {E::EnemyDamageTakenUp, K::EnemyDamageTakenUp},
    {E::Charm, K::Charm},
    {E::MaxHpPoison, K::MaxHpPoison, K::NoPoison, K::EnemyPoison},
    {E::ParalyseEnemy, K::EnemyParalysis},
    {E::EnemyAttributeChange, K::EnemyAttributeChange},
    {E::WeakenedDamage, K::WeakenedDamage},
    {E::Weakened, K::Weakened},
};

// Whether as many enemies are left as the effect asks for.
bool fitsEnemyCount(const BattleField& field, const SkillEffect& effect) {
    const int left = field.enemies.count(&Actor::isLeft);
    // Only one bound is read, the lower one first. With neither argument any number of enemies
    // fits.
    if (effect.args.has("greater_than_or_equal_to")) {
        return left >= effect.args.integer("greater_than_or_equal_to");
    }
    return !effect.args.has("less_than_or_equal_to") ||
           left <= effect.args.integer("less_than_or_equal_to");
}

bool isImmune(const BattleField& field, K state, const Resisted& resisted) {
    const TeamStatus& status = field.status;
    // ImmunityExcept keeps out what its list does not name. MaxHpPoison is looked up there as
    // EnemyPoison.
    return status.isInForce(K::Immunity) || status.isInForce(resisted.immunity) ||
           (status.isInForce(K::ImmunityExcept) &&
            !contains(status.state(K::ImmunityExcept).badStates, exceptionFor(state)));
}

const Resisted* resistedBy(const SkillEffect& effect, K state) {
    const auto* const resisted = std::ranges::find_if(kResisted, [&](const Resisted& entry) {
        // Type and state must both match. An effect without an entry gets null, and neither table
        // immunities nor rivals apply to it.
        return entry.type == static_cast<E>(effect.type) && entry.state == state;
    });
    return resisted == std::end(kResisted) ? nullptr : resisted;
}

bool areEnemiesGuarded(const BattleField& field, K state, const SkillEffect& effect) {
    const TeamStatus& status = field.status;
    if (!status.isInForce(K::EnemyImmunity) ||
        !contains(status.state(K::EnemyImmunity).badStates, state)) {
        return false;
    }
    // Forced effects get through the guard even if it names their state. A type that is not listed
    // here is stopped.
    switch (static_cast<E>(effect.type)) {
    case E::ForcedDelay:
    case E::ForcedEnemyBurn:
    case E::ForcedDamageTakenUp:
    case E::ForcedDefenseDown:
    case E::ForcedParalysis:
    case E::ForcedWeakenedDamage: return false;
    default: return true;
    }
}

}  // namespace

StateKind exceptionFor(StateKind state) {
    return state == K::MaxHpPoison ? K::EnemyPoison : state;
}

bool areImmune(const BattleField& field, const Actor& user, const SkillEffect& effect,
               StateKind state) {
    // Many enemies can be weakened although they are immune.
    if (state == K::Weakened && fitsEnemyCount(field, effect)) {
        // This also skips the guard below.
        return false;
    }
    const Resisted* const resisted = resistedBy(effect, state);
    // A delay that does not come from the allies disregards the table's immunities, but the guard
    // still holds against it.
    const bool counts = resisted && (user.team == Team::Allies || state != K::Delay);
    return (counts && isImmune(field, state, *resisted)) || hasOtherForm(field, effect, state) ||
           areEnemiesGuarded(field, state, effect);
}

bool hasOtherForm(const BattleField& field, const SkillEffect& effect, StateKind state) {
    const Resisted* const resisted = resistedBy(effect, state);
    return resisted && field.status.isInForce(resisted->rival);
}

bool overcomesImmunity(const Battle& battle, const Actor& user, const SkillEffect& effect,
                       StateKind state) {
    return user.team == Team::Allies && !hasOtherForm(battle.field, effect, state) &&
           cancelsImmunity(battle, exceptionFor(state));
}

}  // namespace Quest
