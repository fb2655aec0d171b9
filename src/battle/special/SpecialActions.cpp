/*
 * Turns the values that last taps, super cooperations and rushes have left in battle.evaluators
 * into extra damage, strike factors and a changed chain. It only reads the battle, so the skills
 * must have been used before. A stored number of 0 or less counts as not given: it adds nothing
 * and multiplies by 1.
 */
#include "battle/special/SpecialActions.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/TimingWorth.h"
#include "battle/special/Toys.h"

namespace Quest {
namespace {

// A coefficient that a rush leaves out changes nothing.
double orOne(double factor) {
    return factor > 0 ? factor : 1;
}

}  // namespace

int64_t specialDamage(const Battle& battle, const Hit& hit) {
    const Actor& attacker = hit.attacker;
    if (hit.index >= hit.count || attacker.team != Team::Allies) {
        return 0;
    }
    const Timing timing = attacker.lastTapTiming;
    const Evaluators& evaluators = battle.evaluators;
    int64_t damage = 0;
    if (isWellTimed(timing)) {
        // The timings are tested one after the other, so a tap that passes both tests gets all
        // three additions.
        damage += std::max<int64_t>(0, evaluators.lastTap.additionalDamage) +
                  std::max<int64_t>(0, evaluators.superCooperation.additionalDamage);
    }
    if (timing == Timing::FinishPerfect) {
        damage += std::max<int64_t>(0, evaluators.rush.additionalDamage);
    }
    return damage;
}

double rushFactor(const Battle& battle, const Actor& attacker) {
    const RushRun& rush = battle.evaluators.rushRun;
    switch (attacker.motion) {
    // These are the motions that nextRushStrike hands out. Rush2 and Rush3 take turns in the
    // middle and share a factor.
    case Motion::Rush1: return orOne(rush.firstFactor);
    case Motion::Rush2:
    case Motion::Rush3: return orOne(rush.laterFactor);
    case Motion::Rush4: return orOne(rush.lastFactor);
    default: return 1;
    }
}

float withSpecialChain(const Battle& battle, float chain) {
    for (const SpecialValues* special : battle.evaluators.specials()) {
        const float multiplier = special->chainMultiplier > 0 ? special->chainMultiplier : 1;
        // A chain of 2 with multiplier 1.5 and addition 0.5 becomes 3.5. A limit replaces the
        // chain reached so far, and the specials after it still work on that, so their order
        // matters.
        chain = special->chainLimit > 0
                    ? special->chainLimit
                    : chain * multiplier + std::max(0.0f, special->chainAddition);
    }
    return chain;
}

int rushTaps(const Battle& battle) {
    return battle.evaluators.rushRun.chainTaps;
}

bool usedRushInTurn(const Battle& battle) {
    return battle.evaluators.rushRun.isUsed;
}

bool mayChange(const Battle& battle, const Actor& actor) {
    // specialsAt clears the used mark when a turn begins.
    return actor.hasChangeAction && !actor.uniqueParameter.changeActionUsed &&
           !battle.field.isCombined();
}

bool hasToys(const Battle& battle, const Actor& actor) {
    return toyOf(battle, actor);
}

}  // namespace Quest
