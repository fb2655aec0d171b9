/*
 * Works out what a fighter's values are at the moment from his description, his raises and his
 * halving states. sumUpRaises goes over the running effects and writes a total per kind into the
 * fighters; the getters for a single fighter read these totals, so they are only as fresh as its
 * last run. The team form of raiseOf reads the effects directly. Sums are kept in 64 bits and cut
 * to the range of int at the end.
 */
#include "arenafight/rules/Values.h"

#include <algorithm>
#include <climits>
#include <cstdint>

namespace arenafight {
namespace {

int within32(int64_t value) {
    return static_cast<int>(std::clamp<int64_t>(value, INT_MIN, INT_MAX));
}

int valueOf(const Fighter& fighter, int base, Raise raise, State halving, int least) {
    // Halving takes in the raise too: a base of 100 with a raise of 50 is worth 75 when halved.
    // The lower bound comes last, so a large loss ends at least.
    const int64_t value = static_cast<int64_t>(base) + raiseOf(fighter, raise);
    return std::max(least, within32(fighter.has(halving) ? value / 2 : value));
}

// The report tells how strong each raise once was; a higher chance to miss is a loss.
void noteStrongest(Fighter& fighter) {
    // Kinds start at 1. For Own the highest total stays and for Other the lowest; for Miss it is
    // the other way round.
    for (size_t raise = 1; raise < fighter.raises.size(); ++raise) {
        const bool isGainLarger =
            (fighter.team == Team::Own) == (raise != static_cast<size_t>(Raise::Miss));
        int& strongest = fighter.log.strongest[raise];
        strongest = isGainLarger ? std::max(strongest, fighter.raises[raise])
                                 : std::min(strongest, fighter.raises[raise]);
    }
}

}  // namespace

int greatestHealthOf(const Fighter& fighter) {
    return valueOf(fighter, fighter.description->health, Raise::Health, State::HalvedHealth, 1);
}

int attackOf(const Fighter& fighter) {
    return valueOf(fighter, fighter.description->attack, Raise::Attack, State::HalvedAttack, 1);
}

int restorationOf(const Fighter& fighter) {
    return valueOf(fighter, fighter.description->restoration, Raise::Restoration,
                   State::HalvedRestoration, 0);
}

int armourOf(const Fighter& fighter) {
    return valueOf(fighter, fighter.description->armour, Raise::Armour, State::HalvedArmour, 1);
}

int speedOf(const Fighter& fighter) {
    return valueOf(fighter, fighter.description->speed, Raise::Speed, State::HalvedSpeed, 1);
}

int raiseOf(const Fighter& fighter, Raise raise) {
    return fighter.raises[static_cast<size_t>(raise)];
}

int raiseOf(const FightState& fight, Team team, Raise raise) {
    int64_t sum = 0;
    for (const RunningEffect& effect : fight.effects) {
        // An effect without a team counts for both.
        const bool isForTeam = !effect.team || *effect.team == team;
        sum += effect.is(raise) && effect.counts() && isForTeam ? effect.value : 0;
    }
    return within32(sum);
}

float chargeRateOf(const Fighter& fighter) {
    constexpr int kMost = 1000;
    constexpr double kUnit = 100;
    const int value = std::clamp(raiseOf(fighter, Raise::GaugeSpeed), -kMost, kMost);
    // 100 doubles the rate and -100 halves it. The bounds give 11 and 1/11, so the rate stays
    // above 0.
    return static_cast<float>(value >= 0 ? 1 + value / kUnit : 1 / (1 - value / kUnit));
}

void sumUpRaises(FightState& fight) {
    for (Fighter& fighter : fight.fighters) {
        if (!fighter.description) {
            continue;
        }
        std::array<int64_t, FighterLog::RAISES> sums{};
        for (const RunningEffect& effect : fight.effects) {
            if (effect.kind > 0 && effect.kind < static_cast<int>(sums.size()) && effect.counts() &&
                effect.concerns(fighter.id)) {
                sums[static_cast<size_t>(effect.kind)] += effect.value;
            }
        }
        // The totals must be in place before greatestHealthOf reads them below.
        std::ranges::transform(sums, fighter.raises.begin(), within32);
        noteStrongest(fighter);
        // What holds only for a time doesn't wound a reserve who enters after it.
        if (fight.isOnField(fighter.id) && !fighter.hasFallen()) {
            fighter.greatestHealth = greatestHealthOf(fighter);
            // Health is only cut here: 900 of 1000 becomes 800 under a bound of 800, and stays 800
            // when the bound returns to 1000.
            fighter.health = std::min(fighter.health, fighter.greatestHealth);
        }
    }
}

}  // namespace arenafight
