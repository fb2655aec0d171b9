/*
 * Runs a rush, a series of strikes by one ally that the party pays for with its health. Its state
 * is the RushRun in battle.evaluators: planRush marks it as awaited, beginRush resets it and reads
 * the numbers from the actor's config, nextRushStrike counts the strikes and picks their motions,
 * and endRush closes it. While the first strike is awaited mayFollowRush lets nobody strike.
 * endRush leaves isUsed alone, so the turn still counts as one with a rush.
 */
#include "battle/special/Rush.h"

#include <algorithm>
#include <climits>

#include "battle/actors/Battle.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/Contains.h"
#include "battle/rules/Defence.h"
#include "battle/rules/Health.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

using Voices = std::array<std::vector<std::string>, 4>;

// What one form of the character says takes the place of what all say.
Voices voicesOf(const Arguments& arguments, const std::string& form) {
    constexpr std::array kKeys{"start_attack_voices", "first_attack_voices", "rush_attack_voices",
                               "finish_attack_voices"};
    // A single key with the form's suffix switches all four over. A list that the form lacks is
    // then not taken from the common ones.
    const bool hasOwn = std::ranges::any_of(
        kKeys, [&](const char* key) { return arguments.has((key + form).c_str()); });
    Voices voices;
    for (size_t i = 0; i < kKeys.size(); ++i) {
        voices[i] = arguments.strings((kKeys[i] + (hasOwn ? form : "")).c_str());
    }
    return voices;
}

int64_t costOf(const Battle& battle, const Actor& actor) {
    // The price comes from config 0 whatever the place of the tap. Without that config a strike
    // costs nothing.
    const SkillConfig* const config = actor.rushAttack.config(0);
    return config ? afterHealthGuard(battle, config->args.integer("consumed_hp_value")) : 0;
}

void pay(Battle& battle, Actor& actor, Outcome& outcome) {
    const int64_t cost = costOf(battle, actor);
    if (cost > 0) {
        payHealth(battle, actor, cost, outcome, false, NumberPlace::Middle);
    }
}

}  // namespace

bool isRushOrder(const Actor& actor, int order) {
    const std::vector<SkillCondition>& conditions = actor.rushAttack.conditions;
    const auto condition = std::ranges::find_if(conditions, [](const SkillCondition& each) {
        return each.is(SpecialConditionType::OrderOrPotentials);
    });
    // Without such a condition any place will do. If there are several, the first one decides.
    if (condition == conditions.end()) {
        return true;
    }
    return contains(condition->args.integers("order"), order);
}

bool canPayRush(const Battle& battle, const Actor& actor) {
    // The comparison is strict, so that something is left: at a cost of 300, a health of 301 is
    // enough and 300 isn't.
    const int64_t health = battle.field.status.teamHp;
    return health > 1 && health > costOf(battle, actor);
}

void planRush(Battle& battle, const Actor& tapped) {
    RushRun& rush = battle.evaluators.rushRun;
    rush.isUsed = true;
    // Who is paralysed will rush nobody.
    rush.isAwaited = !isParalysed(tapped);
}

void missRush(Battle& battle, const Actor& ally) {
    // While his strike was awaited nobody could be tapped behind him.
    battle.evaluators.rushRun.isAwaited &= battle.taps.lastAttacker.get() != &ally;
}

void beginRush(Battle& battle, Actor& actor) {
    RushRun& rush = battle.evaluators.rushRun;
    // What isn't named here goes back to its default, so no strikes, chain taps or factors of an
    // earlier rush are carried over.
    rush = {.isRunning = true, .isUsed = true, .isAwaited = true};
    const SkillConfig* const config = actor.rushAttack.config(actor.status.tapOrder + 1);
    if (!config) {
        return;
    }
    const Arguments& arguments = config->args;
    const std::string form = "_" + actor.fileKey();
    // At least one strike, and no more than fits into an int.
    rush.most = static_cast<int>(std::clamp<int64_t>(arguments.integer("tap_count"), 1, INT_MAX));
    rush.chainGain = arguments.number("chain_rise_rate");
    rush.firstFactor = arguments.number("first_tap_coefficient");
    rush.laterFactor = arguments.number("rush_tap_coefficient");
    rush.lastFactor = arguments.number("finish_tap_coefficient");
    rush.message =
        arguments.text(("start_message" + form).c_str(), arguments.text("start_message"));
    rush.voices = voicesOf(arguments, form);
}

Motion nextRushStrike(Battle& battle, Actor& actor, Timing timing, Outcome& outcome) {
    RushRun& rush = battle.evaluators.rushRun;
    const bool isFirst = rush.strikes == 0;
    const bool isTimed = timing == Timing::Perfect || timing == Timing::RushPerfect;
    // The first strike needs no good timing, the later ones do. Health is checked anew each time,
    // as each strike that goes on lowers it.
    const bool goesOn = (isFirst || isTimed) && canPayRush(battle, actor);
    // Only taps on later strikes are timed so.
    rush.chainTaps += timing == Timing::RushPerfect;
    ++rush.strikes;
    rush.isAwaited = false;
    if (goesOn) {
        pay(battle, actor, outcome);
    }
    // With most at 5 and good taps the motions are Rush1, Rush2, Rush3, Rush2, Rush4. With most at
    // 1 the first strike is Rush4 at once. A last strike that comes from bad timing or lack of
    // health isn't paid for.
    rush.isLast = !goesOn || rush.strikes >= rush.most;
    if (rush.isLast) {
        return Motion::Rush4;
    }
    return isFirst ? Motion::Rush1 : rush.strikes % 2 == 0 ? Motion::Rush2 : Motion::Rush3;
}

void endRush(Battle& battle) {
    battle.evaluators.rushRun.isRunning = battle.evaluators.rushRun.isAwaited = false;
    // Only the base attack ends with the rush. Its other values stay until forgetSpecials.
    battle.evaluators.rush.baseAttack = battle.evaluators.rush.baseAttackByHealth = 0;
}

bool mayFollowRush(const Battle& battle, const Actor& ally) {
    const RushRun& rush = battle.evaluators.rushRun;
    return !rush.isAwaited && (!rush.isRunning || !rush.next || rush.next.get() == &ally);
}

bool isRushGoingOn(const Battle& battle) {
    const RushRun& rush = battle.evaluators.rushRun;
    return rush.isRunning && !rush.isLast;
}

}  // namespace Quest
