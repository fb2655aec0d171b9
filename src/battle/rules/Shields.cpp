/*
 * Lets barriers, the fortress and guts take a blow's damage, and returns what is left of it as a
 * number. Nothing here lowers the target's own health: the functions change the shield they stand
 * for, add cues to the outcome and hand the rest back to the caller. A barrier counts only when an
 * ally strikes an enemy, an active fortress swallows the whole blow, and guts cut a deadly one
 * down so that 1 health is left.
 */
#include "battle/rules/Shields.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/Guts.h"
#include "battle/rules/Defence.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/Slots.h"
#include "battle/rules/TimingWorth.h"

// Barriers, the fortress and guts: what takes damage in place of its target.
namespace Quest {
namespace {

bool isBarred(const Actor& enemy, const Actor& attacker) {
    return attacker.team == Team::Allies && enemy.team == Team::Enemies &&
           enemy.abnormalState.barrier.isUp();
}

// Doesn't clamp the amount itself, so callers must not pass more than the count, or it falls below
// 0. The cue carries the amount for display.
void weaken(Actor& enemy, int64_t amount, Outcome& outcome) {
    Barrier& barrier = enemy.abnormalState.barrier;
    barrier.count -= amount;
    const CueKind kind = barrier.count > 0 ? CueKind::BarrierWeakened : CueKind::BarrierBroken;
    outcome.entries.push_back(Cue{kind, &enemy, amount});
}

// What the fortress can't bear is lost and doesn't reach the party: with 300 health left, a blow
// of 500 takes 300 and still returns 0. A negative damage takes nothing.
int64_t fromFortress(Battle& battle, int64_t damage, Outcome& outcome) {
    FortressStatus& fortress = battle.field.status;
    const int64_t taken = std::clamp<int64_t>(damage, 0, fortress.fortressHealth);
    fortress.fortressHealth -= taken;
    const CueKind kind =
        fortress.fortressHealth > 0 ? CueKind::FortressWeakened : CueKind::FortressBroken;
    outcome.entries.push_back(Cue{kind, battle.field.fortressActor(), taken});
    return 0;
}

bool saveByState(Battle& battle, Actor& struck, Outcome& outcome) {
    const TeamStatus& party = battle.field.status;
    // Without any maximum the share is 0, which avoids a division by zero. With 6000 of 10000 it
    // is 0.6, enough for a condition of 0.5.
    const double share = party.totalMaxHp > 0 ? static_cast<double>(party.conditionHp) /
                                                    static_cast<double>(party.totalMaxHp)
                                              : 0;
    if (battle.memory.gutsUsed || !party.isInForce(StateKind::Guts) ||
        share < static_cast<double>(party.state(StateKind::Guts).gutsCondition)) {
        return false;
    }
    battle.memory.gutsUsed = true;
    outcome.entries.emplace_back(Cue{CueKind::Endured, &struck});
    return true;
}

// Works once: the use is written down before the cue, and any later call finds it and refuses.
bool saveByCrew(Battle& battle, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    if (party.crewGutsUsed != 0 || party.crewGutsHold == 0) {
        return false;
    }
    party.crewGutsUsed = 1;
    noteCrewActed(battle, TEAM_SKILL_GUTS, outcome);
    // Seen once for all.
    outcome.entries.emplace_back(Cue{CueKind::Endured, nullptr});
    return true;
}

}  // namespace

// Returns true only when a timing barrier has lost a count. A slot barrier loses its count just
// the same but returns false, and a durability barrier is left to afterBarrier.
bool strikeBarrier(Actor& enemy, const Actor& attacker, bool isFirstHit, bool isTimed,
                   Outcome& outcome) {
    if (!isBarred(enemy, attacker) || attacker.motion == Motion::Rush2 ||
        attacker.motion == Motion::Rush3 || attacker.motion == Motion::Rush4) {
        return false;
    }
    const Barrier& barrier = enemy.abnormalState.barrier;
    // A timing barrier can lose a count at each timed hit, a slot barrier only at the first one.
    // The disabled slot is checked here because holdsOneOf looks at the slot alone.
    const bool breaks = barrier.kind == Barrier::Kind::Timing
                            ? isTimed && accepts(barrier.tapTiming, attacker.lastTapTiming)
                            : barrier.kind == Barrier::Kind::Slot && isFirstHit &&
                                  attacker.abnormalState.slotDisabledTurns <= 0 &&
                                  holdsOneOf(attacker, barrier.slots);
    if (breaks) {
        weaken(enemy, 1, outcome);
    }
    return breaks && barrier.kind == Barrier::Kind::Timing;
}

// Only durability lets a rest through: a count of 500 against 800 absorbs 500 and returns 300. The
// other kinds stop the whole blow and lose nothing here, since strikeBarrier wears them down.
int64_t afterBarrier(Actor& enemy, Actor& attacker, int64_t damage, Outcome& outcome,
                     bool flashes) {
    Barrier& barrier = enemy.abnormalState.barrier;
    if (!isBarred(enemy, attacker)) {
        return damage;
    }
    if (flashes) {
        outcome.entries.emplace_back(Cue{CueKind::DamageCut, &enemy});
    }
    if (barrier.kind != Barrier::Kind::Durability) {
        return 0;
    }
    const int64_t absorbed = std::clamp<int64_t>(damage, 0, barrier.count);
    barrier.absorbed += absorbed;
    weaken(enemy, absorbed, outcome);
    return damage - absorbed;
}

// The share is taken of the barrier's count, not of the target's health, and nothing passes even
// if the barrier breaks by it.
int64_t shareAfterBarrier(Actor& enemy, Actor& attacker, int64_t damage, double share,
                          Outcome& outcome) {
    const Barrier& barrier = enemy.abnormalState.barrier;
    if (!isBarred(enemy, attacker)) {
        return damage;
    }
    outcome.entries.emplace_back(Cue{CueKind::DamageCut, &enemy});
    if (barrier.kind == Barrier::Kind::Durability && damage > 0) {
        // At least 1 goes, so that a tiny share still wears the barrier down, and never more than
        // is left.
        weaken(enemy, std::clamp<int64_t>(scaled(barrier.count, share), 1, barrier.count), outcome);
    }
    return 0;
}

int64_t afterFortress(Battle& battle, int64_t damage, Outcome& outcome) {
    return battle.field.status.fortressActive ? fromFortress(battle, damage, outcome) : damage;
}

int64_t shareAfterFortress(Battle& battle, int64_t damage, double share, bool isGuarded,
                           Outcome& outcome) {
    const FortressStatus& fortress = battle.field.status;
    if (!fortress.fortressActive) {
        return damage;
    }
    // The lower bound of 1 keeps a nearly fallen fortress from outlasting small shares;
    // fromFortress then caps the loss at what is left.
    const int64_t part = std::max<int64_t>(1, scaled(fortress.fortressHealth, share));
    const int64_t taken = isGuarded ? afterHealthGuard(battle, part) : part;
    return fromFortress(battle, damage > 0 ? taken : 0, outcome);
}

int64_t afterGuts(Battle& battle, Actor& target, Actor& attacker, int64_t damage,
                  Outcome& outcome) {
    if (target.team == Team::Enemies) {
        const int64_t health = target.parameter.health;
        // Only a blow that would kill calls on an enemy's guts. At 100 health, 250 damage becomes
        // 99, while 60 passes unchanged.
        if (target.abnormalState.gutsTurns <= 0 || health > damage) {
            return damage;
        }
        target.abnormalState.gutsUsed = true;
        return health - 1;
    }
    const int64_t health = battle.field.status.teamHp;
    if (damage < health) {
        return damage;
    }
    // Once the party has been saved from an attacker, his further deadly hits are cut as well
    // without spending another rescue, as long as he is the one remembered.
    if (battle.memory.repelledActor.get() != &attacker) {
        // The first rescue that works ends the chain, so the later ones are kept for another time.
        // If none does, the full damage stands.
        if (!saveByCaptain(battle, target, outcome) && !saveByState(battle, target, outcome) &&
            !saveByCrew(battle, outcome) && !standIn(battle, target, outcome)) {
            return damage;
        }
        battle.memory.repelledActor = &attacker;
        if (attacker.status.actionState == ActionState::Attacking) {
            outcome.entries.emplace_back(Cue{CueKind::Repelled, &attacker});
        }
    }
    // The bound matters when the party has no health left: 0 - 1 would turn the damage into
    // healing.
    return std::max<int64_t>(0, health - 1);
}

}  // namespace Quest
