/*
 * Replaces the fallen with reserves and deals with those who are thrown out. The newly fallen are
 * gathered by team, openBoard() shows one team's fallen for a while, passBoard() then hands them
 * to the list of those to replace, and bringReserves() exchanges each for a reserve once his fall
 * is over. Those who are out come back when their time has passed, unless a whole team is away, in
 * which case defeatWhoIsOut() beats some or all of them. The steps share their lists through the
 * fight and wait while a skill is in use, though the countdown of an open board does not.
 */
#include "arenafight/rules/Reserves.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "arenafight/rules/Cells.h"
#include "arenafight/rules/Health.h"
#include "arenafight/rules/Motions.h"
#include "arenafight/rules/Order.h"
#include "arenafight/rules/RunningEffects.h"
#include "arenafight/state/Field.h"

namespace arenafight {
namespace {

constexpr size_t kFieldPlaces = 5;

// Nobody enters during a skill, or while somebody on the field is held and hasn't fallen.
bool canAnybodyEnter(const FightState& fight) {
    return fight.skillUser == NOBODY &&
           !fight.anyOnField([](const Fighter& each) { return each.isHeld && !each.hasFallen(); });
}

FighterId firstReserve(const FightState& fight, Team team) {
    for (const FighterId id : fight.reserves[team]) {
        // The fallen have to be skipped, because replace() puts them into the list of reserves.
        if (!fight[id].hasFallen()) {
            return id;
        }
    }
    return NOBODY;
}

void enter(FightState& fight, Fighter& fighter, FighterId insteadOf) {
    // If no cell is found, he keeps the cell and the place he has.
    if (const auto cell = cellToEnter(fight, fighter)) {
        fighter.cell = *cell;
        fighter.place = placeOf(*cell);
    }
    // Comes before the action is set: the end of an old motion, such as a fall, may set an action
    // of its own.
    startAnew(fight, fighter, {{.kind = MotionKind::Wait}});
    fighter.action = Action::Enters;
    fighter.isLocked = false;
    // Keeps openBoard() from opening a board in the meantime.
    fight.isEntering = true;
    fight.tell({.kind = EventKind::Enters, .by = insteadOf, .who = fighter.id});
    switchEffects(fight, fighter.id, true);
}

// The newcomer carries on where the fallen one stopped: his timers start from the value kept at
// the fall. The gauge passes over only if both have an active skill, and is cut to the newcomer's
// size, so 120 becomes 100 if his gauge holds 100.
void takeOver(const Fighter& fallen, Fighter& newcomer) {
    if (fallen.activeSkill() && newcomer.activeSkill()) {
        newcomer.gauge = std::min(fallen.gauge, newcomer.gaugeSize());
    }
    newcomer.charge = 0;
    newcomer.chargeRate = 1;
    std::ranges::fill(newcomer.timers, fallen.timerAtFall);
}

// The newcomer gets the same position in the list, so the order of the others doesn't change.
void exchange(FighterList& list, FighterId leaving, FighterId coming) {
    FighterList changed;
    for (const FighterId id : list) {
        changed.push_back(id == leaving ? coming : id);
    }
    list = changed;
}

void replace(FightState& fight, Fighter& fallen, Fighter& newcomer) {
    exchange(fight.field[fallen.team], fallen.id, newcomer.id);
    // The two swap lists, so the fallen one takes the newcomer's position among the reserves.
    exchange(fight.reserves[fallen.team], newcomer.id, fallen.id);
    fight.actors.erase(fallen.id);
    fight.actors.push_front(newcomer.id);
    forgetTarget(fight, fallen.id);
    // Set before enter(), which leaves this cell as it is if it finds no other.
    newcomer.cell = fallen.cell;
    takeOver(fallen, newcomer);
    enter(fight, newcomer, fallen.id);
    // Comes after takeOver(), because joining sorts the order by the timers.
    joinOrder(fight, newcomer);
}

// Whether he is out with time left; once that is over he comes back.
bool staysOut(const Fighter& fighter) {
    return fighter.action == Action::Out && fighter.has(State::Out);
}

// Everyone on the field is out or dead, and at least one is out. With three out, two dead and a
// reserve left the answer is no, since the reserve can still come in for one of the dead. Five out
// count even if there are reserves.
bool isAllOut(const FightState& fight, Team team) {
    const FighterList& field = fight.field[team];
    const auto outs =
        std::ranges::count_if(field, [&fight](FighterId id) { return staysOut(fight[id]); });
    const bool isNobodyThere = std::ranges::all_of(field, [&fight](FighterId id) {
        return staysOut(fight[id]) || fight[id].action == Action::Dead;
    });
    return isNobodyThere && outs > 0 &&
           (outs == static_cast<ptrdiff_t>(kFieldPlaces) || firstReserve(fight, team) == NOBODY);
}

// Beats somebody without the motion of a fall, so what beginFall() and endFall() do about claims
// and order is done here directly.
void defeat(FightState& fight, Fighter& fighter) {
    fighter.health = 0;
    fighter.isHeld = false;
    // Set before startAnew(), so that the end of a throw still in his queue finds him dead and
    // leaves him so.
    fighter.action = Action::Dead;
    // In a fight for survival he counts like those who are beaten and still stand.
    if (fight.stage().is(FightRule::Survival) && fighter.team == Team::Other) {
        fighter.isOverkilled = true;
        noteOverkill(fight, fighter);
    }
    startAnew(fight, fighter, {});
    fight.tell({.kind = EventKind::Falls, .by = fighter.killer, .who = fighter.id});
    dropClaims(fight, fighter);
    leaveOrder(fight, fighter.id);
    countFall(fight, fighter);
}

// Reserves come in this order: whoever of one tick was struck first doesn't matter, only his place.
void listFallen(FightState& fight) {
    fight.eachOnField([&fight](Fighter& fighter) {
        // The mark is cleared while it is read, so each fall is listed once.
        if (std::exchange(fighter.hasJustFallen, false)) {
            fight.fallen[fighter.team].push_back(fighter.id);
        }
    });
}

int firstKnockout(const FightState& fight, Team team) {
    // Stays this high for a team without fallen, so the other team comes first in openBoard().
    int first = INT_MAX;
    for (const FighterId id : fight.fallen[team]) {
        first = std::min(first, fight[id].knockoutOrder);
    }
    return first;
}

}  // namespace

void passBoard(FightState& fight) {
    // The countdown happens in this test, so it has to be called once a tick. A board of 80 ticks
    // is passed on at the 80th call.
    if (!fight.board || --fight.board->ticks > 0) {
        return;
    }
    const Team team = fight.board->team;
    fight.shown[team] -= static_cast<int>(fight.board->fallen.size());
    for (const FighterId id : fight.board->fallen) {
        fight.toReplace[team].push_back(id);
    }
    // Only now can the next board open.
    fight.board.reset();
}

void openBoard(FightState& fight) {
    constexpr int kTicks = 80;
    constexpr int kTicksForMore = 25;
    // Done before the checks, so falls are gathered even while no board may open.
    listFallen(fight);
    const bool isSkillUsed = fight.skillUser != NOBODY && fight.phase == FightPhase::Battle;
    if (fight.board || fight.isEntering || isSkillUsed ||
        (fight.fallen.own.empty() && fight.fallen.other.empty())) {
        return;
    }
    // The team whose first knockout came earlier is shown first. The other team's list is left as
    // it is and waits for a later board.
    const Team team = firstKnockout(fight, Team::Own) < firstKnockout(fight, Team::Other)
                          ? Team::Own
                          : Team::Other;
    const FighterList fallen = std::exchange(fight.fallen[team], {});
    // Three fallen are shown for 80 + 25 * 2 = 130 ticks.
    const int ticks = kTicks + kTicksForMore * (static_cast<int>(fallen.size()) - 1);
    fight.board = Board{team, fallen, ticks};
    fight.tell({.kind = EventKind::Board,
                .value = static_cast<int>(team),
                .detail = ticks,
                .targets = fallen});
}

void bringReserves(FightState& fight) {
    if (!canAnybodyEnter(fight)) {
        return;
    }
    for (const Team team : kTeams) {
        FighterList later;
        // The list is emptied first and then refilled with those whose fall isn't over yet. A dead
        // fighter for whom no reserve is left drops out of it for good.
        for (const FighterId id : std::exchange(fight.toReplace[team], {})) {
            // Asked again for each one, because every replacement changes the reserves.
            const FighterId reserve = firstReserve(fight, team);
            if (fight[id].action != Action::Dead) {
                later.push_back(id);
            } else if (reserve != NOBODY) {
                replace(fight, fight[id], fight[reserve]);
            }
        }
        fight.toReplace[team] = later;
    }
}

void defeatWhoIsOut(FightState& fight) {
    if (fight.skillUser != NOBODY || fight.isTimeUp()) {
        return;
    }
    for (const Team team : kTeams) {
        if (!isAllOut(fight, team)) {
            continue;
        }
        std::vector<FighterId> weakest;
        for (const FighterId id : fight.field[team]) {
            if (fight[id].action == Action::Out) {
                weakest.push_back(id);
            }
        }
        // Fighters with equal health stay in the order of the field.
        std::ranges::stable_sort(weakest, {}, [&fight](FighterId id) { return fight[id].health; });
        const auto reserves = static_cast<size_t>(std::ranges::count_if(
            fight.reserves[team], [&fight](FighterId id) { return !fight[id].hasFallen(); }));
        // Only as many are beaten as can be replaced: with five out and two reserves, the two with
        // the least health. Without reserves all who are out are beaten.
        weakest.resize(reserves == 0 ? weakest.size() : std::min(reserves, weakest.size()));
        for (const FighterId id : weakest) {
            defeat(fight, fight[id]);
        }
    }
}

void bringBackWhoWasOut(FightState& fight) {
    if (!canAnybodyEnter(fight)) {
        return;
    }
    fight.eachOnField([&fight](Fighter& fighter) {
        if (fighter.action == Action::Out && !fighter.has(State::Out)) {
            // He comes in for nobody, so the lists of field and reserves stay as they are.
            enter(fight, fighter, NOBODY);
        }
    });
}

}  // namespace arenafight
