/*
 * Finds whom an effect touches, in two steps. The first gathers candidates by team, range, status
 * limits and traits and draws no random numbers. The second drops those who can't be touched now,
 * then cuts the rest down by drawing or by ranking them on a status. Confusion is settled at the
 * start, when the wanted side becomes an absolute team. Random choices and ties use the fight's
 * own generator, so reordering the steps changes later draws too.
 */
#include "arenafight/rules/Targets.h"

#include <cmath>

#include "arenafight/rules/Kinds.h"
#include "arenafight/rules/Matches.h"
#include "arenafight/rules/Values.h"
#include "arenafight/state/Field.h"

namespace arenafight {
namespace {

// A confused user swaps Ally and Enemy, while Either stays. For an effect on oneself, Enemy comes
// out only for a confused user whose effect names the enemy, and candidatesFor then finds nobody.
Side sideFor(const User& user, const Whom& whom) {
    if (whom.isSelf) {
        return user.isConfused && whom.side == Side::Enemy ? Side::Enemy : Side::Ally;
    }
    if (!user.isConfused || whom.side == Side::Either) {
        return whom.side;
    }
    return whom.side == Side::Enemy ? Side::Ally : Side::Enemy;
}

// Without a fighter the user counts as Team::Own. An empty result means both teams.
std::optional<Team> absoluteTeam(const User& user, Side side) {
    const Team own = user.fighter ? user.fighter->team : Team::Own;
    return side == Side::Ally    ? std::optional(own)
           : side == Side::Enemy ? std::optional(opponentOf(own))
                                 : std::nullopt;
}

// What whom.status asks for; nothing for an unknown one.
std::optional<double> statusOf(const Fighter& fighter, Status status) {
    switch (status) {
    case Status::Health: return fighter.health;
    case Status::Attack: return attackOf(fighter);
    case Status::Restoration: return restorationOf(fighter);
    case Status::Armour: return armourOf(fighter);
    case Status::Speed: return speedOf(fighter);
    case Status::Gauge:
        if (!fighter.activeSkill()) {
            return std::nullopt;
        }
        // A gauge without size counts as full, which also avoids dividing by zero. Otherwise 30 of
        // 120 gives 0.25.
        return fighter.gaugeSize() < 1 ? 1
                                       : static_cast<double>(fighter.gauge) / fighter.gaugeSize();
    default: return std::nullopt;
    }
}

bool isStatusWithin(const Fighter& fighter, const Whom& whom) {
    // Health and gauge are checked together with their maximum. The other statuses have none, so
    // only the plain number limits apply to them.
    if (whom.status == Status::Health) {
        return whom.limits.hold(fighter.health, fighter.greatestHealth);
    }
    if (whom.status == Status::Gauge) {
        return fighter.activeSkill() &&
               (fighter.gaugeSize() < 1 ? whom.limits.share.holds(1)
                                        : whom.limits.hold(fighter.gauge, fighter.gaugeSize()));
    }
    const std::optional<double> status = statusOf(fighter, whom.status);
    return status && whom.limits.number.holds(*status);
}

// Captains stand nowhere, and reach everybody.
bool isInRange(const User& user, const Effect& effect, const Fighter& target) {
    return !user.fighter || user.fighter->isCaptain ||
           beyondRange(effect.range, effect.range.stretch, user.fighter->place,
                       homeFacing(user.fighter->team), target.place) == 0;
}

// Draws once for each one removed: going from 5 to 3 asks for below(5), then below(4).
void removeAtRandom(FightState& fight, FighterList& list, size_t left) {
    while (list.size() > left) {
        list.removeAt(static_cast<size_t>(fight.random.below(static_cast<int>(list.size()))));
    }
}

void chooseAtRandom(FightState& fight, const Effect& effect, FighterList& list, size_t count,
                    bool prefersHelped) {
    if (list.size() <= count) {
        return;
    }
    if (!prefersHelped) {
        removeAtRandom(fight, list, count);
        return;
    }
    // If the helped alone reach the count, the others go and the helped are thinned out. Else all
    // the helped stay and the others fill up: for a count of 3 with 2 helped and 4 others, one
    // other is left. The subtraction below can't go under zero, as the helped are cut to the count
    // first.
    FighterList helped = list;
    FighterList others = list;
    helped.keep([&](FighterId id) { return helpsOnce(fight[id], effect.kind); });
    others.keep([&](FighterId id) { return !helped.contains(id); });
    if (helped.size() >= count) {
        others.clear();
    }
    removeAtRandom(fight, helped, count);
    removeAtRandom(fight, others, count - helped.size());
    list = helped;
    for (const FighterId id : others) {
        list.push_back(id);
    }
}

// Of two who are equally good.
FighterId nearerOrDrawn(FightState& fight, const User& user, FighterId a, FighterId b) {
    constexpr double kEqual = 1.0 / 64;
    constexpr float kEven = 0.5f;
    // There is no place to measure from, so the first one stays, without a draw.
    if (!user.fighter || user.fighter->isCaptain) {
        return a;
    }
    const double toA = distance(user.fighter->place, fight[a].place);
    const double toB = distance(user.fighter->place, fight[b].place);
    if (std::abs(toA - toB) < kEqual) {
        return fight.random.happens(kEven) ? a : b;
    }
    return toA < toB ? a : b;
}

FighterId bestOf(FightState& fight, const User& user, const FighterList& list, Status status,
                 bool highest) {
    constexpr double kEqualShare = 1.0 / 64;
    // Gauges are fractions, so one slightly behind still ties: 0.49 against a best of 0.50 is
    // within 1/64. The other statuses tie only when equal.
    const double tolerance = status == Status::Gauge ? kEqualShare : 0;
    FighterId best = NOBODY;
    double bestValue = 0;
    for (const FighterId id : list) {
        const std::optional<double> value = statusOf(fight[id], status);
        if (!value) {
            continue;
        }
        const double lead = highest ? *value - bestValue : bestValue - *value;
        if (best == NOBODY || lead > 0) {
            best = id;
            bestValue = *value;
        } else if (lead == 0 || -lead < tolerance) {
            // bestValue stays as it is even if the other one wins the tie, so a row of near ties
            // can't drift away from the true best.
            best = nearerOrDrawn(fight, user, best, id);
        }
    }
    return best;
}

void chooseByStatus(FightState& fight, const User& user, const Effect& effect, FighterList& list,
                    bool onlyWounded) {
    const Whom& whom = effect.whom;
    // Happens before the count is looked at, so the unhurt drop out even if no ranking follows.
    if (!whom.highest && onlyWounded && isInstantHealing(effect.kind)) {
        list.keep([&](FighterId id) { return fight[id].health < fight[id].greatestHealth; });
    }
    const int count = whom.highest.value_or(whom.lowest.value_or(0));
    if (count < 1) {
        return;
    }
    FighterList left = list;
    list.clear();
    // Takes the best one out of the rest each time, so nobody is chosen twice. It ends early once
    // nobody left has the status, such as a gauge without an active skill.
    while (static_cast<int>(list.size()) < count) {
        const FighterId best = bestOf(fight, user, left, whom.status, whom.highest.has_value());
        if (best == NOBODY) {
            return;
        }
        list.push_back(best);
        left.erase(best);
    }
}

}  // namespace

std::optional<Team> teamFor(const User& user, const Whom& whom) {
    return user.fighter || whom.isWholeTeam ? absoluteTeam(user, sideFor(user, whom))
                                            : std::nullopt;
}

// The list may still hold reserves and the fallen; chooseFrom sorts them out.
FighterList candidatesFor(const FightState& fight, const User& user, const Effect& effect) {
    const Whom& whom = effect.whom;
    const Side side = sideFor(user, whom);
    FighterList found;
    if (whom.isSelf) {
        // Range and status limits don't apply to oneself, only the traits do.
        if (user.fighter && side == Side::Ally && matches(fight, *user.fighter, whom.traits)) {
            found.push_back(user.fighter->id);
        }
        return found;
    }
    // A confused fighter whose enemy effect turns on his own team doesn't hit himself. With Either
    // nothing is swapped, so he stays in unless the effect excludes him.
    const bool isNotSelf = whom.isNotSelf || (user.isConfused && whom.side != Side::Either);
    // With highest or lowest the status ranks the candidates later, in chooseFrom, instead of
    // filtering them here.
    const bool asksStatus = whom.status != Status::None && !whom.highest && !whom.lowest;
    const std::optional<Team> only = absoluteTeam(user, side);
    for (const Team team : kTeams) {
        if (only && team != *only) {
            continue;
        }
        for (const FighterId id : fight.everybody(team)) {
            const Fighter& each = fight[id];
            // The user is recognised by address, so user.fighter has to point to the fighter
            // inside this fight, not to a copy.
            if (!(isNotSelf && &each == user.fighter) && isInRange(user, effect, each) &&
                (!asksStatus || isStatusWithin(each, whom)) && matches(fight, each, whom.traits)) {
                found.push_back(id);
            }
        }
    }
    return found;
}

bool canBeTouched(const FightState& fight, FighterId id) {
    return fight.isOnField(id) && fight[id].stands() && !fight[id].isHeld;
}

FighterList chooseFrom(FightState& fight, const User& user, const Effect& effect,
                       FighterList candidates, const Choice& choice) {
    candidates.keep([&](FighterId id) {
        return choice.withReserves ? !fight[id].hasFallen() && !fight[id].isHeld
                                   : canBeTouched(fight, id);
    });
    const Whom& whom = effect.whom;
    // A negative number means no draw, and 0 leaves nobody. If a ranking is asked for as well, it
    // sees only those who were drawn.
    if (whom.random && *whom.random >= 0) {
        chooseAtRandom(fight, effect, candidates, static_cast<size_t>(*whom.random),
                       choice.prefersHelped);
    }
    if (whom.highest || whom.lowest) {
        chooseByStatus(fight, user, effect, candidates, choice.onlyWounded);
    }
    return candidates;
}

// Uses a stretch of 1 where isInRange uses the range's own, so a valid candidate can still get a
// distance above 0 here.
double beyondReach(const Fighter& user, const Effect& effect, const Fighter& target) {
    return user.isCaptain
               ? 0
               : beyondRange(effect.range, 1, user.place, homeFacing(user.team), target.place);
}

}  // namespace arenafight
