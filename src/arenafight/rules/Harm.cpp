/*
 * Works out what a strike does to its target: a share of the attacker's strength, raised by a
 * critical hit, is lessened by armour and then handed to the abilities.
 */
#include "arenafight/rules/Harm.h"

#include "arenafight/rules/Abilities.h"
#include "arenafight/rules/Cut.h"
#include "arenafight/rules/Values.h"

namespace arenafight {

int pastArmour(const Fighter& target, int harm, bool isGuarded) {
    constexpr double kArmourUnit = 50000;
    // Armour counts squared, so a guard weighs four times as much: against armour 100 a harm of
    // 900 becomes 750, guarded 500.
    const double armour = static_cast<double>(armourOf(target)) * (isGuarded ? 2 : 1);
    return std::max(0, cut(harm / (armour * armour / kArmourUnit + 1)));
}

int strikeHarm(const FightState& fight, const Fighter& attacker, const Fighter& target,
               const Motion& attack, int& changes) {
    constexpr double kCriticalFactor = 1.5;
    int harm = cut(attack.factor * static_cast<float>(attackOf(attacker)));
    if (attack.isCritical) {
        harm = cut(harm * kCriticalFactor);
        changes |= HARM_CRITICAL;
    }
    if (attack.isGuarded) {
        changes |= HARM_GUARDED;
    }
    return changedByAbilities(fight, attacker, target, pastArmour(target, harm, attack.isGuarded),
                              false, changes);
}

}  // namespace arenafight
