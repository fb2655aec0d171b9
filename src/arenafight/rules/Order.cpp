/*
 * Keeps the list of turns from which the next fighter to act is taken. A fighter has one turn for
 * each of his timers; the timers grow with his speed, and sortOrder() puts the turns in order.
 * Growing or resetting timers doesn't sort, so the order follows them only after the next
 * sortOrder().
 */
#include "arenafight/rules/Order.h"

#include <algorithm>

#include "arenafight/rules/Values.h"

namespace arenafight {
namespace {

// A captain who is also held still ranks as captain.
int rankOf(const Fighter& fighter) {
    return fighter.isCaptain ? 0 : fighter.isHeld ? 1 : 2;
}

// Being bound doesn't stop somebody who is held.
bool mayAct(const Fighter& fighter) {
    return fighter.stands() && !fighter.isBusy() && (!fighter.has(State::Bound) || fighter.isHeld);
}

}  // namespace

void sortOrder(FightState& fight) {
    // Captains and held fighters go by priority, lowest first; the rest by the timer of the turn,
    // so 80 comes before 50. Equal turns keep their former order.
    std::ranges::stable_sort(fight.order, [&fight](const Turn& a, const Turn& b) {
        const Fighter& first = fight[a.who];
        const Fighter& second = fight[b.who];
        if (rankOf(first) != rankOf(second)) {
            return rankOf(first) < rankOf(second);
        }
        return rankOf(first) < 2 ? first.priority < second.priority
                                 : first.timers[a.timer] > second.timers[b.timer];
    });
    fight.tell({.kind = EventKind::OrderChanged});
}

// Doesn't look for turns he already has: joining twice would list them twice.
void joinOrder(FightState& fight, const Fighter& fighter) {
    for (size_t timer = 0; timer < fighter.timers.size(); ++timer) {
        fight.order.push_back({fighter.id, timer});
    }
    sortOrder(fight);
}

void leaveOrder(FightState& fight, FighterId who) {
    std::erase_if(fight.order, [who](const Turn& turn) { return turn.who == who; });
}

void growTimers(Fighter& fighter) {
    constexpr double kGrowth = 0.2;
    // A speed of 50 adds 10 to each timer.
    const double growth = speedOf(fighter) * kGrowth;
    for (double& timer : fighter.timers) {
        timer += growth;
    }
}

void growTimers(FightState& fight) {
    fight.eachOnField([](Fighter& fighter) {
        // A boss's timers grow even while he is busy, those of others only when they are idle.
        if (fighter.stands() && !fighter.has(State::Bound) &&
            (fighter.isBoss || !fighter.isBusy())) {
            growTimers(fighter);
        }
    });
}

void beginAnew(Fighter& fighter) {
    fighter.timers[fighter.largestTimerIndex()] = 0;
    fighter.fruitlessTurns = 0;
}

// Clears his own aim as well as that of everybody on the field who aims at him.
void forgetTarget(FightState& fight, FighterId who) {
    fight[who].target = NOBODY;
    fight.eachOnField([who](Fighter& fighter) {
        fighter.target = fighter.target == who ? NOBODY : fighter.target;
    });
}

FighterId nextToAct(const FightState& fight, bool withCaptains) {
    const auto next = std::ranges::find_if(fight.order, [&](const Turn& turn) {
        return (withCaptains || !fight[turn.who].isCaptain) && mayAct(fight[turn.who]);
    });
    return next == fight.order.end() ? NOBODY : next->who;
}

}  // namespace arenafight
