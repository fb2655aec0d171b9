/*
 * Keeps the chain of a turn's taps: how many there are, the factor they build up and the value
 * shown for it. A judged tap is noted first, which may set off a streak's effects, and moveChain
 * then counts it and reckons the factor anew. The caller must have put the timing into
 * latestTapTiming before moveChain, since the gain is read from there.
 */
#include "battle/taps/Chain.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/States.h"
#include "battle/rules/TimingWorth.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

// A state makes good, great and perfect taps add more.
float stateGain(const Battle& battle, const Actor* previous, Timing timing) {
    // The order matters: a timing's place here is its index into the state's coefficients, so
    // Great takes the second. A coefficient that is absent adds 0.
    constexpr Timing kTimings[]{Timing::Good, Timing::Great, Timing::Perfect};
    const auto* const found = std::ranges::find(kTimings, timing);
    if (found == std::end(kTimings) || !previous ||
        !isUnder(battle.field, *previous, StateKind::ChainByTiming)) {
        return 0;
    }
    const auto& gains = battle.field.status.state(StateKind::ChainByTiming).coefficients;
    const auto index = static_cast<size_t>(found - std::begin(kTimings));
    return index < gains.size() ? gains[index] : 0;
}

float usualGain(const Battle& battle, const Actor* previous, Timing timing) {
    // What a toy adds is kept with whoever was tapped before, and freeToy clears it. At 0 the
    // usual gain for the timing applies.
    const float ofToy = previous ? previous->uniqueParameter.toyChainValue : 0;
    return timing == Timing::RushPerfect ? static_cast<float>(battle.evaluators.rushRun.chainGain)
           : timing == Timing::ToyPerfect && ofToy > 0 ? ofToy
                                                       : chainGain(timing);
}

float gainOf(const Battle& battle, const Actor* previous, Timing timing) {
    return usualGain(battle, previous, timing) + stateGain(battle, previous, timing);
}

float rateOf(const Battle& battle, Outcome& outcome) {
    const AbnormalState& slowed = battle.field.status.state(StateKind::ChainRateDown);
    // A coefficient of 0 or less counts as 1, so the state can't stop or reverse the chain. With
    // 0.5 and a chain rate of 2, gains count once.
    const double rate = slowed.isInForce() && slowed.coefficient > 0 ? slowed.coefficient : 1;
    return static_cast<float>(rate * static_cast<double>(chainRate(battle, outcome)));
}

// Asked when a tap has added nothing: whether the factor may stay nevertheless.
bool keepsChain(const Battle& battle, Timing timing) {
    return timing == Timing::Good || (battle.field.status.isInForce(StateKind::ChainByTiming) &&
                                      (timing == Timing::Great || timing == Timing::Perfect));
}

// The first tap of a turn has no timing and never begins a streak.
bool completesStreak(const Battle& battle, const AbnormalState& streak) {
    const std::vector<Timing>& taps = battle.field.status.lastTurnFullChainTimings;
    const std::vector<int>& asked = streak.chainTiming;
    const auto isSame = [](Timing tap, int wanted) { return static_cast<int>(tap) == wanted; };
    // The asked timings must follow each other without a gap, but may stand anywhere after the
    // first tap. Two asked timings thus need three taps. The size check also keeps begin() + 1
    // within the list.
    return !asked.empty() && taps.size() > asked.size() &&
           std::search(taps.begin() + 1, taps.end(), asked.begin(), asked.end(), isSame) !=
               taps.end();
}

}  // namespace

void noteTiming(Battle& battle, Timing timing, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    party.lastTurnChainTimings.push_back(timing);
    // This list outlasts a broken chain, while moveChain clears the other one; streaks are sought
    // here.
    party.lastTurnFullChainTimings.push_back(timing);
    const AbnormalState& streak = party.state(StateKind::TimingStreak);
    if (!battle.taps.hasStreak && streak.isInForce() && completesStreak(battle, streak)) {
        // Set before the effects run, and also when the owner isn't found, so the streak is spent
        // either way.
        battle.taps.hasStreak = true;
        // A copy, because streak refers into the party's states, which the effects may change
        // while they are applied.
        const std::vector<SkillEffect> effects = streak.streakTapTimingEffects;
        if (Actor* owner = battle.field.allies.at(streak.streakTapOwner)) {
            applyEffects(battle, *owner, effects, outcome);
        }
    }
}

bool moveChain(Battle& battle, const Actor* previous, Timing timing, ChainTap tap,
               Outcome& outcome) {
    TapTurn& taps = battle.taps;
    const bool mayBreak = tap == ChainTap::OfAttack || tap == ChainTap::OfFirstRush;
    const bool isMissed = breaksChain(timing);
    if (isMissed && mayBreak) {
        taps.chainCount = 0;
        // From here on the gain is reckoned for no timing at all, not for the miss.
        taps.latestTapTiming = Timing::None;
        battle.field.status.lastTurnChainTimings.clear();
    } else if (tap == ChainTap::OfAttack || tap == ChainTap::AfterRush) {
        // A miss gets here with AfterRush and still counts if the rush's first strike kept the
        // chain: 4 becomes 5. Strikes of the rush itself add no count.
        taps.chainCount += !isMissed || !breaksChain(battle.evaluators.rushRun.firstTiming);
    }
    const float gain = gainOf(battle, previous, taps.latestTapTiming);
    if (gain > 0) {
        // The rate touches just the new gain, not what was built up. A gain of 0.5 at rate 2 on a
        // start of 1.5 makes 2.5.
        taps.chainFactor =
            gain * rateOf(battle, outcome) + chainStart(battle.field, taps.chainFactor);
    } else if (keepsChain(battle, taps.latestTapTiming)) {
        taps.chainFactor = chainStart(battle.field, taps.chainFactor);
    } else if (mayBreak) {
        // Later strikes of a rush, and the tap after it, leave the factor as it was when they add
        // nothing.
        taps.chainFactor = 1;
    }
    // Who adds to it is seen with each tap, whatever has become of the chain.
    if (const Actor* const captain = battle.field.captain()) {
        chainAddition(battle, *captain, &outcome);
    }
    // Must follow the changes to chainFactor, from which the value is worked out.
    taps.shownChainValue = shownChain(battle);
    return gain > 0;
}

float shownChain(const Battle& battle) {
    return chainValue(battle, battle.taps.chainFactor);
}

}  // namespace Quest
