/*
 * Builds the state of a fight from its description, and holds the larger methods of FightState.
 * createState fills the slots of the fighters team by team, then derives from the field who moves
 * in which order and who may claim to act first, and sets the clock last. Fighters lie in one
 * array by their ids, while field, reserves, actors and order hold only ids. Captains have a slot
 * but belong to neither field nor reserves.
 */
#include "arenafight/state/FightState.h"

#include <algorithm>

#include "arenafight/state/Field.h"

namespace arenafight {
namespace {

// Stands in for a missing limit, since with a limit of 0 isTimeUp would be true at once.
constexpr int kLongestFight = 24'000;

void addFighter(FightState& fight, const FighterDescription& description, Team team) {
    Fighter& fighter = fight[description.id];
    const FighterFacts& facts = fight.facts->fighters[static_cast<size_t>(description.id)];
    // Points into the description, which the fight and its copies keep alive by their shared
    // pointer.
    fighter.description = &description;
    fighter.id = description.id;
    fighter.team = team;
    fighter.groupId = description.groupId != 0 ? description.groupId : facts.groupId;
    fighter.health = fighter.greatestHealth = description.health;
    fighter.cell = description.start;
    fighter.place = placeOf(fighter.cell);
    fighter.facing = homeFacing(team);
    fighter.timers.assign(static_cast<size_t>(description.turns), 0);
    fighter.abilities = description.abilities;
    // Runs parallel to abilities, with one entry for each.
    fighter.periods.assign(fighter.abilities.size(), 0);
}

void addTeam(FightState& fight, Team team) {
    const TeamDescription& description = fight.description->teams[team];
    for (const FighterDescription& each : description.field) {
        addFighter(fight, each, team);
        fight.field[team].push_back(each.id);
        fight[each.id].isBoss =
            fight.mode.game == GameMode::ArenaEvent && team == Team::Other && each.position == 1;
    }
    for (const FighterDescription& each : description.reserves) {
        addFighter(fight, each, team);
        fight.reserves[team].push_back(each.id);
    }
    // The captain isn't among these numbers.
    fight.remaining[team] = fight.shown[team] =
        static_cast<int>(description.field.size() + description.reserves.size());
    if (description.captain) {
        addFighter(fight, *description.captain, team);
        // addFighter has filled the slot of the id in the description, so a captain's id there
        // must be CAPTAINS[team].
        Fighter& captain = fight[CAPTAINS[team]];
        captain.isCaptain = true;
        if (description.captainLog) {
            // A log that is handed over replaces the whole one, its usesLeft included; only
            // without it does the number come from the skill.
            captain.log = *description.captainLog;
        } else if (captain.activeSkill()) {
            captain.log.usesLeft = captain.activeSkill()->uses;
        }
    }
}

void orderStart(FightState& fight) {
    fight.eachOnField([&fight](const Fighter& fighter) {
        for (size_t timer = 0; timer < fighter.timers.size(); ++timer) {
            fight.order.push_back({fighter.id, timer});
        }
    });
    std::ranges::stable_sort(fight.order, [&fight](const Turn& a, const Turn& b) {
        // Goes by the plain speed, without raises. Equal ones keep their order: speeds of 80, 120
        // and 120 put the second first, then the third, then the first.
        return fight[a.who].description->speed > fight[b.who].description->speed;
    });
}

}  // namespace

void FightState::count(FighterId who, FighterCount count, int amount) {
    if (who == NOBODY) {
        return;
    }
    Fighter& fighter = (*this)[who];
    fighter.log.add(count, amount);
    // A captain's own counts aren't added twice, and a team without a captain has nobody to pass
    // them on to.
    if (FighterLog::rows()[static_cast<size_t>(count)].isCaptains && !fighter.isCaptain &&
        hasCaptain(fighter.team)) {
        (*this)[CAPTAINS[fighter.team]].log.add(count, amount);
    }
}

FighterList FightState::everybody(Team team) const {
    FighterList all = field[team];
    for (const FighterId id : reserves[team]) {
        all.push_back(id);
    }
    return all;
}

FightState createState(std::shared_ptr<const FightDescription> description,
                       std::shared_ptr<const FightFacts> facts, const FightMode& mode) {
    // Must be read before the move below, which leaves this pointer empty.
    const uint32_t seed = description->seed;
    FightState fight{.description = std::move(description),
                     .facts = std::move(facts),
                     .mode = mode,
                     .random = FightRandom(seed)};
    for (const Team team : kTeams) {
        addTeam(fight, team);
    }
    fight.plans.own.seen = fight.plans.other.seen = fight.shown;
    for (const Team team : kTeams) {
        for (const FighterId id : fight.field[team]) {
            // Each goes to the front, so whoever was added last moves first.
            fight.actors.push_front(id);
        }
    }
    // Captains join the actors only in this mode, and after the others, which puts them in front.
    if (fight.isGrandParty()) {
        for (const Team team : kTeams) {
            if (fight.hasCaptain(team)) {
                fight.actors.push_front(CAPTAINS[team]);
            }
        }
    }
    orderStart(fight);
    const StageDescription& stage = fight.stage();
    fight.hasLimit = stage.limitTicks > 0;
    fight.limit = fight.startLimit = fight.hasLimit ? stage.limitTicks : kLongestFight;
    fight.warning = stage.warningTicks;
    return fight;
}

}  // namespace arenafight
