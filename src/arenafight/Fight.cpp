/*
 * Runs a fight as a chain of phases, one tick at a time: the opening starts effects, the battle
 * lets fighters act until there is a verdict, and the finish lets falls and running skills play
 * out before the end. All phases work on the one FightState, and the rules in the other headers
 * read and change it too. Within a battle tick the order is fixed: verdict or turns first, then
 * reserves, motions, and at last time, triggers and effects. A phase set in one tick takes effect
 * in the next.
 */
#include "arenafight/Fight.h"

#include <algorithm>

#include "arenafight/rules/Abilities.h"
#include "arenafight/rules/Captains.h"
#include "arenafight/rules/Decisions.h"
#include "arenafight/rules/Health.h"
#include "arenafight/rules/Motions.h"
#include "arenafight/rules/Order.h"
#include "arenafight/rules/Reserves.h"
#include "arenafight/rules/RunningEffects.h"
#include "arenafight/rules/Skills.h"
#include "arenafight/rules/StateKinds.h"
#include "arenafight/rules/Triggers.h"
#include "arenafight/rules/Values.h"
#include "arenafight/rules/Verdict.h"

namespace arenafight {
namespace {

// Counted in ticks; it bounds the finish even if something never stops waiting.
constexpr int kLongestFinish = 600;

void startPassiveSkills(FightState& fight, Team team) {
    // Reserves are started as well; the last argument tells startEffects who is on the field.
    for (const FighterId id : fight.everybody(team)) {
        const Fighter& fighter = fight[id];
        if (fighter.description->passiveSkill) {
            startEffects(fight, &fighter, fighter.description->passiveSkill->effects,
                         fight.isOnField(id));
        }
    }
}

void startCaptainsSkill(FightState& fight, Team team) {
    if (fight.hasCaptain(team) && fight[CAPTAINS[team]].description->passiveSkill) {
        const Fighter& captain = fight[CAPTAINS[team]];
        startEffects(fight, &captain, captain.description->passiveSkill->effects, true);
    }
}

// What raises health before the fight doesn't leave anybody wounded.
void fillUp(FightState& fight, bool withReserves) {
    for (const Team team : kTeams) {
        for (const FighterId id : withReserves ? fight.everybody(team) : fight.field[team]) {
            fight[id].health = fight[id].greatestHealth = greatestHealthOf(fight[id]);
        }
    }
}

void chargeGauge(Fighter& fighter) {
    constexpr float kFull = 40;
    if (!fighter.activeSkill() || fighter.hasFallen()) {
        return;
    }
    // With a rate of 15 the charge goes 15, 30, 45: the third tick adds one to the gauge, and the
    // 5 left over are dropped. The rate is taken anew here only at that moment, so a change in
    // between doesn't count until the next charge.
    fighter.charge += fighter.chargeRate;
    if (fighter.charge >= kFull) {
        fighter.charge = 0;
        fighter.gauge = std::min(fighter.gauge + 1, fighter.gaugeSize());
        fighter.chargeRate = chargeRateOf(fighter);
    }
}

void moveFighter(FightState& fight, Fighter& fighter) {
    // Read once before the move, so that the whole tick goes by one answer. Whether there is a run
    // is asked after the move instead: one that is open by then holds back healings, states and
    // periods.
    const bool isClockStanding = fight.isClockStanding();
    if (!isClockStanding) {
        chargeGauge(fighter);
    }
    moveOn(fight, fighter);
    if (!isClockStanding && !fight.run) {
        passHealings(fight, fighter);
        passStates(fight, fighter);
        // Asked again after healings and states, so whoever has fallen by now gets no periods.
        if (!fighter.hasFallen()) {
            passPeriods(fight, fighter);
        }
    }
}

FighterReport reportOf(const Fighter& fighter) {
    // The values are those of the description, without raises or wounds from the fight; only the
    // log comes from the fighter himself.
    const FighterDescription& described = *fighter.description;
    return {.characterId = described.characterId,
            .health = described.health,
            .attack = described.attack,
            .restoration = described.restoration,
            .armour = described.armour,
            .speed = described.speed,
            .skillInterval = described.activeSkill ? described.activeSkill->interval : 0,
            .log = fighter.log};
}

FightResult::Side sideOf(const FightState& fight, Team team) {
    FightResult::Side side;
    for (const FighterId id : fight.everybody(team)) {
        const Fighter& fighter = fight[id];
        side.fighters.push_back(reportOf(fighter));
        if (fighter.hasFallen()) {
            side.fallenCharacterIds.push_back(fighter.description->characterId);
        }
    }
    if (fight.hasCaptain(team)) {
        side.captain = reportOf(fight[CAPTAINS[team]]);
    }
    return side;
}

}  // namespace

Fight::Fight(const FightDescription& description, const FightFacts& facts, const FightMode& mode)
    : m_state(createState(std::make_shared<const FightDescription>(description),
                          std::make_shared<const FightFacts>(facts), mode)) {}

void Fight::tick() {
    // Returns before the events are cleared, so those of the last tick can still be read after the
    // end.
    if (m_state.phase == FightPhase::Ended) {
        return;
    }
    m_state.events.clear();
    ++m_state.ticks;
    switch (m_state.phase) {
    case FightPhase::Opening: open(); break;
    case FightPhase::Battle: battle(); break;
    default: finish(); break;
    }
}

// One step in each tick, also where a step has nothing to do.
void Fight::open() {
    constexpr int kStage = 1;
    constexpr int kOwnCaptain = 4;
    constexpr int kSteps = 3;
    constexpr int kStepsWithCaptains = 5;
    FightState& fight = m_state;
    // Tick 1 belongs to the stage, 2 and 3 to the passive skills of the own and the other team, 4
    // and 5 to their captains. Only a grand party has the last two; otherwise the battle begins
    // with tick 4.
    const Team team = fight.ticks % 2 == 0 ? Team::Own : Team::Other;
    if (fight.ticks == kStage) {
        fight.tell({.kind = EventKind::Begins});
        startEffects(fight, nullptr, fight.stage().effects, true);
    } else if (fight.ticks < kOwnCaptain) {
        startPassiveSkills(fight, team);
    } else {
        startCaptainsSkill(fight, team);
    }
    fight.tell({.kind = EventKind::EffectsBegin, .value = fight.ticks});
    judgeTriggers(fight);
    sumUpRaises(fight);
    // Reserves are filled up in tick 1 only, later just those on the field. The raises must be
    // summed up before.
    fillUp(fight, fight.ticks == kStage);
    beginEffects(fight);
    if (fight.ticks == (fight.isGrandParty() ? kStepsWithCaptains : kSteps)) {
        fight.phase = FightPhase::Battle;
    }
}

void Fight::battle() {
    FightState& fight = m_state;
    // A swipe during the opening waits for the first battle tick. Outside a grand party it is used
    // up without effect.
    if (m_isSwiped) {
        m_isSwiped = false;
        if (fight.isGrandParty()) {
            arenafight::reserveCaptainSkill(fight, Team::Own);
        }
    }
    // A warning of 0 turns this off, and isWarned keeps it to one event in a fight.
    if (fight.hasLimit && fight.warning > 0 && !fight.isWarned && fight.limit <= fight.warning) {
        fight.isWarned = true;
        fight.tell({.kind = EventKind::LastSeconds});
    }
    if (fight.isTimeUp() || verdict(fight, false)) {
        settle();
    } else {
        letSomebodyAct();
        letReservesEnter();
    }
    // Also in the tick that settles the fight, so motions don't pause between the two phases.
    moveEverybody();
    passTime();
}

void Fight::letReservesEnter() {
    passBoard(m_state);
    bringReserves(m_state);
    defeatWhoIsOut(m_state);
    bringBackWhoWasOut(m_state);
    openBoard(m_state);
}

// Late blows and boards change nothing any more.
void Fight::settle() {
    FightState& fight = m_state;
    const bool isTimeUp = fight.isTimeUp();
    // Who has no health left counts even if his fall hasn't been noted yet. A team without
    // fighters counts as exhausted too.
    const auto isExhausted = [&fight](Team team) {
        return std::ranges::all_of(fight.everybody(team), [&fight](FighterId id) {
            return fight[id].hasFallen() || fight[id].health <= 0;
        });
    };
    // When time runs out just as a whole side is without health, the falls are noted now, so that
    // the verdict can rest on them and not on time.
    if (isTimeUp && (isExhausted(Team::Own) || isExhausted(Team::Other))) {
        for (const Team team : kTeams) {
            for (const FighterId id : fight.everybody(team)) {
                checkFall(fight, fight[id], NOBODY);
            }
        }
        fight.winner = verdict(fight, false);
    }
    // Must stand before the verdict by time is asked for, since that fills in the winner. end()
    // then reads the winner without checking for one.
    fight.isDecidedByTime = isTimeUp && !fight.winner;
    if (!fight.winner) {
        fight.winner = verdict(fight, isTimeUp);
    }
    fight.phase = FightPhase::Finish;
}

void Fight::letSomebodyAct() {
    constexpr int kWindow = 60;
    FightState& fight = m_state;
    if (fight.isClockStanding()) {
        return;
    }
    growTimers(fight);
    // From 0 the window grows for 60 ticks, and the 61st gives one turn. Timers grow in each of
    // these ticks, but nothing grows while the clock stands.
    if (fight.window < kWindow) {
        ++fight.window;
        return;
    }
    // Reset before anybody is looked for: if nobody is ready, another whole window passes.
    fight.window = 0;
    const FighterId next = nextToAct(fight);
    if (next == NOBODY) {
        return;
    }
    if (fight[next].isCaptain) {
        decideCaptain(fight, fight[next]);
    } else {
        arenafight::decide(fight, fight[next]);
    }
    sortOrder(fight);
}

void Fight::moveEverybody() {
    FightState& fight = m_state;
    if (fight.run) {
        // A run opened earlier in this tick takes its first step in the next one. While there is a
        // run, nobody else moves.
        if (fight.run->openedAt != fight.ticks) {
            stepRun(fight);
        }
        return;
    }
    // Goes over a copy, so the loop holds even if a move changes the list of actors. While
    // somebody enters, only those entering and the captains move.
    for (const FighterId id : FighterList(fight.actors)) {
        Fighter& fighter = fight[id];
        if (fighter.isCaptain) {
            passCaptain(fight, fighter);
        } else if (!fight.isEntering || fighter.action == Action::Enters) {
            moveFighter(fight, fighter);
        }
        // Those later in the order lose this tick once a run is open.
        if (fight.run) {
            break;
        }
    }
}

void Fight::passTime() {
    FightState& fight = m_state;
    const bool isClockStanding = fight.isClockStanding();
    if (!isClockStanding) {
        fight.limit = std::max(0, fight.limit - 1);
    }
    // Triggers are judged and effects begun even while the clock stands; only the limit and the
    // running effects wait for it.
    judgeTriggers(fight);
    if (!isClockStanding) {
        passEffects(fight);
    }
    beginEffects(fight);
    fight.eachOnField([&fight](Fighter& fighter) { noteSuperCondition(fight, fighter); });
    fight.isEntering = false;
    // Cleared last, so triggers and effects of this tick still find the run and the skill's user.
    if (fight.run && fight.run->isOver) {
        fight.run.reset();
        fight.skillUser = NOBODY;
    }
}

void Fight::finish() {
    FightState& fight = m_state;
    passBoard(fight);
    openBoard(fight);
    moveEverybody();
    passTime();
    const bool isFalling =
        fight.anyOnField([](const Fighter& each) { return each.action == Action::Falls; });
    const bool isWaiting = isFalling || fight.skillUser != NOBODY || fight.board ||
                           !fight.fallen.own.empty() || !fight.fallen.other.empty();
    // Only waiting ticks are counted: the fight ends at once when nothing is left to wait for, or
    // else with the 600th such tick.
    if (!isWaiting || ++fight.finishTicks >= kLongestFinish) {
        end();
    }
}

void Fight::end() {
    FightState& fight = m_state;
    // In a survival fight that is won, overkilled opponents who still stand are brought down
    // before the end is told, so that result() lists them among the fallen.
    if (fight.winner == Team::Own && fight.stage().is(FightRule::Survival)) {
        for (const FighterId id : FighterList(fight.field.other)) {
            Fighter& fighter = fight[id];
            if (fighter.isOverkilled && !fighter.hasFallen()) {
                fighter.health = 0;
                checkFall(fight, fighter, NOBODY);
            }
        }
    }
    fight.phase = FightPhase::Ended;
    fight.tell({.kind = EventKind::Decided,
                .value = static_cast<int>(*fight.winner),
                .detail = fight.isDecidedByTime ? 1 : 0});
}

void Fight::letActNext(FighterId who) {
    // If the largest timer on the field is 80, his becomes 81. The turn itself still waits for the
    // window, and a fighter without timers is left as he is.
    double largest = 0;
    m_state.eachOnField(
        [&largest](const Fighter& each) { largest = std::max(largest, each.largestTimer()); });
    Fighter& fighter = m_state[who];
    if (!fighter.timers.empty()) {
        fighter.timers[fighter.largestTimerIndex()] = largest + 1;
        sortOrder(m_state);
    }
}

FightResult Fight::result() const {
    const FightState& fight = m_state;
    FightResult result{.battleId = fight.description->battleId,
                       .isWon = fight.winner == Team::Own,
                       .own = sideOf(fight, Team::Own),
                       .other = sideOf(fight, Team::Other),
                       .damage = fight.totalDamage.other};
    for (const FighterId id : fight.everybody(Team::Own)) {
        result.healthLeft += fight[id].hasFallen() ? 0 : fight[id].health;
    }
    // In a survival fight this field holds the seconds survived, not those left; without a limit
    // it is 0.
    result.secondsLeft = fight.stage().is(FightRule::Survival) ? fight.survivedSeconds
                         : fight.hasLimit                      ? fight.secondsLeft()
                                                               : 0;
    return result;
}

}  // namespace arenafight
