/*
 * Leads a captain's skill from being ready through being reserved and running to its end.
 * reserveCaptainSkill puts the captain into the order, decideCaptain starts the skill or gives the
 * reservation back, and endCaptainSkill spends a use and takes him out again. The flags in
 * CaptainPlan keep a second reservation away meanwhile. passCaptain counts the ticks between and
 * lets a rule reserve for the other team.
 */
#include "arenafight/rules/Captains.h"

#include <algorithm>
#include <utility>

#include "arenafight/rules/Decisions.h"
#include "arenafight/rules/Order.h"
#include "arenafight/rules/Skills.h"
#include "arenafight/rules/Triggers.h"

namespace arenafight {
namespace {

constexpr int kMostTicksCounted = 40'000;

bool isReady(const FightState& fight, Team team) {
    return fight.hasCaptain(team) && fight[CAPTAINS[team]].log.usesLeft > 0 &&
           captainReadiness(fight, team) >= 1;
}

// The opponent isn't there, so a rule decides for him: when his skill is ready for the first time,
// and later whenever a board has told that somebody fell.
bool decideToReserve(FightState& fight) {
    constexpr int kLastFight = 2;
    constexpr int kWhole = 100;
    CaptainPlan& plan = fight.plans.other;
    if (plan.isReserved || plan.isRunning) {
        return false;
    }
    // Replaced before readiness is asked, so falls shown while the skill wasn't ready are
    // forgotten. Those shown while it was reserved or running are still noticed afterwards,
    // because the return above leaves seen alone.
    const PerTeam<int> seen = std::exchange(plan.seen, fight.shown);
    if (!isReady(fight, Team::Other)) {
        plan.hasSeenFull = false;
        return false;
    }
    const FightMode& mode = fight.mode;
    const int lead = mode.wins.other - mode.wins.own;
    // The exchange stands first so that the flag is set even if the rest fails; this chance comes
    // once for each time the skill gets ready.
    if (!std::exchange(plan.hasSeenFull, true) && (mode.fightNumber >= kLastFight || lead < 0)) {
        return true;
    }
    const auto isDrawn = [&](size_t percentage) {
        return fight.random.below(kWhole) < std::clamp(mode.percentages[percentage], 0, kWhole);
    };
    const bool hasOwnFallen = seen.own != fight.shown.own;
    const bool hasOtherFallen = seen.other != fight.shown.other;
    if (!hasOwnFallen && !hasOtherFallen) {
        return false;
    }
    if (lead < 0) {
        return true;
    }
    if (lead == 0) {
        // On a level score a fall of the own team decides which percentage is drawn, even if both
        // teams lost somebody.
        return isDrawn(hasOwnFallen ? 0 : 1);
    }
    return hasOtherFallen && isDrawn(2);
}

}  // namespace

void reserveCaptainSkill(FightState& fight, Team team) {
    CaptainPlan& plan = fight.plans[team];
    const bool isReserved = !plan.isReserved && !plan.isRunning && isReady(fight, team) &&
                            findSkillTarget(fight, fight[CAPTAINS[team]]) != NOBODY;
    fight.tell(
        {.kind = EventKind::CaptainReserved, .who = CAPTAINS[team], .value = isReserved ? 1 : 0});
    if (isReserved) {
        Fighter& captain = fight[CAPTAINS[team]];
        plan.isReserved = true;
        // Ticks since the start, as limit counts down from startLimit; endCaptainSkill logs them.
        plan.reservedAt = fight.startLimit - fight.limit;
        captain.priority = ++fight.priorities;
        joinOrder(fight, captain);
    }
}

void decideCaptain(FightState& fight, Fighter& captain) {
    CaptainPlan& plan = fight.plans[captain.team];
    // Asked again, since the target found at the reservation may be gone by now. Giving back costs
    // no use.
    const bool canUse = isReady(fight, captain.team) && findSkillTarget(fight, captain) != NOBODY;
    plan.isReserved = false;
    if (canUse) {
        plan.isRunning = true;
        openRun(fight, captain, captain.activeSkill(), SkillKind::Captains);
    } else {
        leaveOrder(fight, captain.id);
        sortOrder(fight);
        fight.tell({.kind = EventKind::CaptainGivesBack, .who = captain.id});
    }
}

void passCaptain(FightState& fight, Fighter& captain) {
    if (fight.phase != FightPhase::Battle) {
        return;
    }
    if (!fight.isClockStanding() &&
        captain.log[FighterCount::TicksWithoutSkill] < kMostTicksCounted) {
        captain.log.add(FighterCount::TicksWithoutSkill);
    }
    if (captain.team == Team::Other && decideToReserve(fight)) {
        reserveCaptainSkill(fight, Team::Other);
    }
}

void endCaptainSkill(FightState& fight, Team team) {
    CaptainPlan& plan = fight.plans[team];
    Fighter& captain = fight[CAPTAINS[team]];
    captain.log.skillTicks.push_back(plan.reservedAt);
    captain.log.clearCounts();
    captain.log.usesLeft = std::max(0, captain.log.usesLeft - 1);
    plan.isRunning = false;
    leaveOrder(fight, captain.id);
    sortOrder(fight);
}

}  // namespace arenafight
