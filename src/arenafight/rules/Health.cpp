/*
 * Lowers and restores health and settles what follows when it runs out. Harm is meant to pass
 * pastShields first, because hurt takes the amount it is given in full. A fighter who reaches 0 is
 * tried for a last act, then for a revival, and falls only if both fail; a last act ends through
 * endLastAct, which tries the revival again. Tallies, events and the uses spent on running effects
 * are all kept in the shared fight state.
 */
#include "arenafight/rules/Health.h"

#include <algorithm>

#include "arenafight/rules/Cut.h"
#include "arenafight/rules/Motions.h"
#include "arenafight/rules/Order.h"
#include "arenafight/rules/RunningEffects.h"

namespace arenafight {
namespace {

constexpr int64_t kMostDamage = 9'999'999'999;
// Whoever struck somebody down stands still for a moment.
constexpr int kStopTicks = 10;

bool isOverkilled(const FightState& fight, Team team) {
    return std::ranges::all_of(fight.everybody(team),
                               [&fight](FighterId id) { return fight[id].isOverkilled; });
}

// In a fight for survival the others can't fall before its end.
void takeOff(FightState& fight, Fighter& target, int amount) {
    const bool isSpared = fight.stage().is(FightRule::Survival) && target.team == Team::Other;
    // At 300 health a blow of 300 or more leaves him at 1 and marks him, so checkFall finds him
    // still standing.
    if (isSpared && target.health <= amount) {
        target.health = 1;
        target.isOverkilled = true;
    } else {
        target.health = std::max(0, target.health - amount);
    }
}

void countHarm(FightState& fight, const Fighter& target, int amount, FighterId by) {
    if (by != NOBODY && by != target.id) {
        // The whole fight shares this allowance of hits. Once it is spent, hits given are no
        // longer counted, but harm given still is.
        if (fight.hitsToCount > 0) {
            --fight.hitsToCount;
            fight.count(by, FighterCount::HitsGiven);
        }
        fight.count(by, FighterCount::HarmGiven, amount);
    }
    // Harm to oneself counts as taken but not as given. A hit that shields took whole still counts
    // here, with amount 0.
    fight.count(target.id, FighterCount::HitsTaken);
    fight.count(target.id, FighterCount::HarmTaken, amount);
    // Kept under the team that was harmed, and held at the cap.
    int64_t& total = fight.totalDamage[target.team];
    total = std::min(total + amount, kMostDamage);
}

// Sums of healing are the captains' alone.
void countForCaptains(FightState& fight, const Fighter& target, int healed) {
    for (const Team team : kTeams) {
        if (fight.hasCaptain(team)) {
            fight.count(
                CAPTAINS[team],
                team == target.team ? FighterCount::AllyHealing : FighterCount::EnemyHealing,
                healed);
        }
    }
}

// The first shield of a passive skill that isn't used up.
template <class Effects>
auto findShield(Effects& effects, const Fighter& fighter) {
    // A template, so that a const fight can be searched too, while pastShields gets a shield it
    // can write to.
    return std::ranges::find_if(effects, [&fighter](const RunningEffect& each) {
        return each.kind == RunningKinds::Shield && each.isArmed && each.counts() &&
               each.value > 0 && each.concerns(fighter.id);
    });
}

// Whether he may act once more before he falls, by the first effect that grants it.
bool holdBack(FightState& fight, Fighter& fighter) {
    if (!fighter.activeSkill() || fighter.isOut()) {
        return false;
    }
    for (RunningEffect& effect : fight.effects) {
        if (effect.kind == RunningKinds::LastAct && effect.counts() &&
            effect.concerns(fighter.id) &&
            (effect.effect->value <= 0 || effect.used < effect.effect->value) &&
            fight.random.happens(effect.effect->coefficient)) {
            ++effect.used;
            fighter.health = 1;
            fighter.gauge = fighter.gaugeSize();
            // While this is set, checkFall puts him back to 1 health instead of letting him fall.
            fighter.isHeld = true;
            fighter.priority = ++fight.priorities;
            // The order has to be sorted again, as his priority has just changed.
            sortOrder(fight);
            fight.tell({.kind = EventKind::Held, .by = effect.owner, .who = fighter.id});
            return true;
        }
    }
    return false;
}

bool revive(FightState& fight, Fighter& fighter) {
    const auto effect = std::ranges::find_if(fight.effects, [&fighter](const RunningEffect& each) {
        return each.kind == RunningKinds::Revival && each.counts() && each.concerns(fighter.id) &&
               each.used < each.effect->value;
    });
    if (effect == fight.effects.end()) {
        return false;
    }
    ++effect->used;
    // At least 1, so that he doesn't come back with nothing: half of 1000 gives 500, and a tiny
    // share still gives 1.
    const int health =
        std::clamp(cut(effect->effect->coefficient * static_cast<float>(fighter.greatestHealth)), 1,
                   fighter.greatestHealth);
    fighter.health = health;
    fighter.isReviving = true;
    // The revived fighter is counted as both giver and taker, not the effect's owner.
    fight.count(fighter.id, FighterCount::HealingsGiven);
    fight.count(fighter.id, FighterCount::HealingsTaken);
    countForCaptains(fight, fighter, health);
    fight.tell(
        {.kind = EventKind::Revives, .by = effect->owner, .who = fighter.id, .value = health});
    putNext(fight, fighter, {.kind = MotionKind::Revive});
    return true;
}

void fall(FightState& fight, Fighter& fighter, FighterId by) {
    // Once the other side is down whole, nobody here falls any more, so both sides can't be wiped
    // out together.
    if (hasFallenWhole(fight, opponentOf(fighter.team))) {
        return;
    }
    fighter.action = Action::Falls;
    fighter.isHeld = false;
    fight.tell({.kind = EventKind::Falls, .by = by, .who = fighter.id});
    startAnew(fight, fighter, {{.kind = MotionKind::Fall}});
    // Comes after he is set to fall, since countFall passes over the fallen.
    countFall(fight, fighter);
    if (by != NOBODY) {
        fight[by].stopped = kStopTicks;
    }
}

}  // namespace

bool isShielded(const FightState& fight, const Fighter& fighter) {
    return fighter.has(State::Shield) || findShield(fight.effects, fighter) != fight.effects.end();
}

int pastShields(FightState& fight, Fighter& target, int harm) {
    const auto tellGone = [&] { fight.tell({.kind = EventKind::ShieldGone, .who = target.id}); };
    // Looked up before the first shield is spent, because whether a second one stands behind it
    // decides what happens to the rest.
    const auto shield = findShield(fight.effects, target);
    const bool hasSecond = shield != fight.effects.end();
    if (target.has(State::Shield)) {
        // Harm equal to the points already breaks the shield.
        if (target.states.shieldPoints > harm) {
            target.states.shieldPoints -= harm;
            return 0;
        }
        harm -= target.states.shieldPoints;
        target.states.shieldPoints = 0;
        target.states[State::Shield] = 0;
        // A breaking shield swallows the excess: 100 points against 150 let nothing through. With
        // a second shield the remaining 50 go on to that one, and no loss is told, as he is still
        // covered.
        if (!hasSecond) {
            tellGone();
            return 0;
        }
    }
    if (!hasSecond) {
        return harm;
    }
    // At most one passive shield is spent on a harm, and it too swallows whatever exceeds its
    // value.
    shield->value = std::max(0, shield->value - harm);
    if (shield->value == 0) {
        tellGone();
    }
    return 0;
}

void hurt(FightState& fight, Fighter& target, int amount, FighterId by, FallCheck check) {
    if (fight.isTimeUp() || target.hasFallen()) {
        return;
    }
    // A negative amount would otherwise heal him.
    amount = std::max(0, amount);
    takeOff(fight, target, amount);
    // With any other check he may stay at 0 health until checkFall is called for him.
    if (check == FallCheck::Now) {
        checkFall(fight, target, by);
    }
    // Comes after the fall check, so the blow that fells him is counted as well, with its full
    // amount even beyond the health he had.
    countHarm(fight, target, amount, by);
    noteOverkill(fight, target);
}

void noteOverkill(FightState& fight, const Fighter& target) {
    // 0 stands for not yet noted, so the time is taken once, when the last of the team is
    // overkilled.
    if (fight.survivedSeconds == 0 && target.isOverkilled && isOverkilled(fight, target.team)) {
        fight.survivedSeconds = fight.secondsLeft();
    }
}

int heal(FightState& fight, Fighter& target, int amount, FighterId by) {
    if (target.hasFallen()) {
        return 0;
    }
    const bool isBlocked = target.has(State::Unhealable);
    // Overkilled fighters stay at 1 health. A blocked healing goes on with 0, so it is still
    // counted and told.
    amount = isBlocked || target.isOverkilled ? 0 : std::max(0, amount);
    target.health = static_cast<int>(
        std::min<int64_t>(target.greatestHealth, static_cast<int64_t>(target.health) + amount));
    if (by != NOBODY && fight.healingsToCount > 0) {
        --fight.healingsToCount;
        fight.count(by, FighterCount::HealingsGiven);
    }
    fight.count(target.id, FighterCount::HealingsTaken);
    countForCaptains(fight, target, amount);
    fight.tell({.kind = EventKind::Healed,
                .by = by,
                .who = target.id,
                .value = amount,
                .detail = isBlocked ? 1 : 0});
    // The amount before the cap: at 950 of 1000 a healing of 100 adds 50 but returns 100.
    return amount;
}

void checkFall(FightState& fight, Fighter& fighter, FighterId by) {
    if (fighter.hasFallen() || fighter.health > 0) {
        return;
    }
    if (fighter.isHeld) {
        fighter.health = 1;
        return;
    }
    // Remembered for endLastAct, which may let him fall much later than the blow.
    fighter.killer = by;
    // The last act is tried first, and a success leaves his revival unspent for when that act
    // ends.
    if (!holdBack(fight, fighter) && !revive(fight, fighter)) {
        fall(fight, fighter, by);
    }
}

void endLastAct(FightState& fight, Fighter& fighter) {
    fighter.isHeld = false;
    // When time is up he is left standing.
    if (!revive(fight, fighter) && !fight.isTimeUp()) {
        fall(fight, fighter, fighter.killer);
    }
}

void countFall(FightState& fight, Fighter& fighter) {
    --fight.remaining[fighter.team];
    // Counts from 1 for the first to fall, over both teams.
    fighter.knockoutOrder = ++fight.falls;
    fight.eachOnField([&](const Fighter& each) {
        if (!each.hasFallen()) {
            fight.count(each.id, each.team == fighter.team ? FighterCount::AlliesFallen
                                                           : FighterCount::EnemiesFallen);
        }
    });
    // Captains get their tally here, apart from the fighters on the field.
    for (const Team team : kTeams) {
        if (fight.hasCaptain(team)) {
            fight.count(CAPTAINS[team], team == fighter.team ? FighterCount::AlliesFallen
                                                             : FighterCount::EnemiesFallen);
        }
    }
}

void dropClaims(FightState& fight, Fighter& fighter) {
    // Has to be read before the timers are cleared, or it would be 0.
    fighter.timerAtFall = fighter.largestTimer();
    std::ranges::fill(fighter.timers, 0);
    fighter.hasJustFallen = true;
}

bool hasFallenWhole(const FightState& fight, Team team) {
    // A team without members counts as fallen too.
    return std::ranges::all_of(fight.everybody(team),
                               [&fight](FighterId id) { return fight[id].hasFallen(); });
}

}  // namespace arenafight
