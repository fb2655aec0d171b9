/*
 * Changes the battle's numbers, such as attack, healing, stamina and damage, by the effects of the
 * captains' and the ship's skills. withCaptains() is the way in: for a step of the calculation it
 * goes through the skills, and rowOf() picks the function that fits the step and the effect's
 * type. Each such function gets the value so far and returns the new one, unchanged where its own
 * condition fails, so effects build on one another in the order of skill, rank and place in the
 * list. stealthDamage() works out an extra hit apart from that, and strengthByHealth() is the
 * curve that effects by health share.
 */
#include "battle/passives/CaptainValues.h"

#include <algorithm>
#include <optional>
#include <span>

#include "battle/passives/Bonuses.h"
#include "battle/passives/PassiveConditions.h"
#include "battle/passives/PassiveValues.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/rules/TimingWorth.h"

// What captains' skills make of numbers.
namespace Quest {
namespace {

using View = PassiveView;
using Change = int64_t (*)(const View& view, int64_t value);

// ---- plain ones ----

// A value of 0 stays 0.
int64_t added(const View& view, int64_t value) {
    // With an effect of 100, 50 becomes 150, but someone with nothing to start from gains nothing.
    return value == 0 ? 0 : value + view.effect.value.value_or(0);
}

// Unlike added() it also raises a 0, and it takes the bonus as it stands in the effect.
int64_t addedWithBonus(const View& view, int64_t value) {
    return value + view.effect.value.value_or(0) + view.effect.bonus;
}

// Healing is worked out more often than it comes, so its bonus is drawn once a turn.
int64_t healingAdded(const View& view, int64_t value) {
    return value + view.effect.value.value_or(0) +
           drawnBonus(view.battle, view.skill, view.effect, view.battle.progress.battleTurns);
}

// It comes once for the whole party, so its first member gets it.
int64_t staminaAdded(const View& view, int64_t value) {
    // The purpose has to name an actor here, as he is asked for his slot.
    return view.purpose.actor->originalSlotIndex == 0 ? addedWithBonus(view, value) : value;
}

// ---- by what the party and its taps are like ----

// Exact at both ends, also where it falls.
double between(double weakest, double strongest, double share) {
    // The share runs from 0 to 1. From 1 to 3, a share of 0.5 gives 2; falling from 3 to 1, a
    // share of 0.25 gives 1 + 2 * 0.75 = 2.5.
    return weakest <= strongest ? weakest + (strongest - weakest) * share
                                : strongest + (weakest - strongest) * (1 - share);
}

double byHealth(const View& view) {
    return strengthByHealth(view.status, view.effect.weakest, view.effect.strongest);
}

int64_t multipliedByHealth(const View& view, int64_t value) {
    return scaled(value, byHealth(view));
}

int64_t multipliedByTiming(const View& view, int64_t value) {
    // The latest tap counts. Without a tap or a result the share is 0, which gives the weakest
    // factor and not a factor of 1.
    const Timing timing = view.purpose.tap && !view.purpose.tap->tapResults.empty()
                              ? view.purpose.tap->tapResults.back()
                              : Timing::None;
    // From 1 to 2, a Great tap gives about 1.667 and a Perfect one exactly 2.
    const float share = timing == Timing::Good      ? 0.334f
                        : timing == Timing::Great   ? 0.667f
                        : timing == Timing::Perfect ? 1
                                                    : 0;
    return scaled(value, between(view.effect.weakest, view.effect.strongest, share));
}

int64_t multipliedByTurn(const View& view, int64_t value) {
    const int turn = view.battle.progress.waveTurns;
    const int last = view.effect.turns.value_or(1);
    const double first = view.effect.weakest;
    const double strongest = view.effect.strongest;
    // Rises evenly and then stays: from 1 to 3 over 4 turns, turn 2 gives 2 and turn 4 or later 3.
    // Asking for the last turn first also keeps turn 0 from being divided by a last of 0.
    return scaled(value, turn >= last
                             ? strongest
                             : first + (strongest - first) * (static_cast<double>(turn) / last));
}

int64_t multipliedByCombo(const View& view, int64_t value) {
    return view.effect.count && view.battle.taps.comboCount >= *view.effect.count
               ? multiplied(view, value)
               : value;
}

int64_t multipliedByKills(const View& view, int64_t value) {
    const int turns = view.status.killTurnCount;
    // The turns are capped at the effect's count. With 0.5 a turn and a count of 3, two turns give
    // 2, and three or more give 2.5.
    return turns > 0 && view.effect.count && view.effect.coefficient
               ? scaled(value, *view.effect.coefficient * std::min(turns, *view.effect.count) + 1)
               : value;
}

int64_t multipliedByHealing(const View& view, int64_t value) {
    // The strongest factor is reached at the limit. With 3 and a limit of 10000, healing 5000
    // gives 2 and healing 20000 still 3. Without a limit the divisor is so large that the factor
    // stays practically 1.
    const auto limit = static_cast<double>(view.effect.limit > 0 ? view.effect.limit : INT64_MAX);
    const auto healed = static_cast<double>(view.status.healedLastTurn);
    return healed >= 1
               ? scaled(value, 1 + (view.effect.strongest - 1) / limit * std::min(healed, limit))
               : value;
}

// The number of members that count chooses one of six entries.
template <class Entry>
std::optional<Entry> byMembers(const View& view, const std::vector<Entry>& entries) {
    // The count is an index here, so it must not exceed the number of places. No counted member,
    // or a list of another length, leaves the value alone.
    const int count = countedMembers(view.battle.field, view.effect);
    return entries.size() == Party::PLACES && count > 0 ? std::optional(entries[count - 1])
                                                        : std::nullopt;
}

int64_t multipliedByMembers(const View& view, int64_t value) {
    const std::optional<double> rate = byMembers(view, view.effect.rates);
    return rate ? scaled(value, *rate) : value;
}

// By how many slots of a kind the party has got.
int64_t bonusOfSlots(const View& view, int64_t value) {
    // The captain keeps the count of slots, so the ship adds nothing. Both pairs have to be
    // complete before they are indexed.
    if (!view.owner || view.effect.bounds.size() != 2 || view.effect.range.size() != 2) {
        return value;
    }
    const int count = view.owner->leaderSkill.gotSlotBaseAttackUpValue;
    const int64_t least = view.effect.bounds[0];
    const int64_t most = view.effect.bounds[1];
    const int64_t first = view.effect.range[0];
    const int64_t last = view.effect.range[1];
    // Nothing below the lower bound, the full bonus from the upper one, and whole numbers in
    // between. With bounds of 2 and 6 and a range of 100 to 500, 4 slots add 100 + 400 * 2 / 4 =
    // 300.
    return count >= most ? value + last
           : count >= least
               ? value + first +
                     (last - first) * (count - least) / std::max<int64_t>(1, most - least)
               : value;
}

// ---- by the taps of the turn ----

bool hasPerfectRun(std::span<const Timing> taps, int64_t length) {
    // Any other timing starts the run afresh, but the longest one is kept: two Perfect taps, a
    // Good one and another Perfect one make 2.
    int64_t run = 0;
    int64_t longest = 0;
    for (const Timing timing : taps) {
        run = timing == Timing::Perfect ? run + 1 : 0;
        longest = std::max(longest, run);
    }
    return longest >= length;
}

bool hasTimings(std::span<const Timing> taps, const std::vector<int>& codes) {
    // The codes have to be met by taps in a row, anywhere in the turn. The search returns an empty
    // range both when nothing fits and when there are no codes, so the latter is asked for
    // separately and is met by any tap.
    const auto found = std::ranges::search(
        taps, codes, [](Timing timing, int code) { return accepts(code, timing); });
    return !taps.empty() && (codes.empty() || !found.empty());
}

// 0 stands for any attribute; each of these taps has to be good.
bool hasAttributes(const Tap& tap, const std::vector<int>& attributes) {
    // Results and attributes are read in pairs, so only as many count as both lists have.
    const size_t count = std::min(tap.tapResults.size(), tap.tapAttributes.size());
    if (attributes.empty()) {
        return !tap.tapAttributes.empty();
    }
    // Each start is tried anew. The attributes 1, 0, 2 are found in good taps of 3, 1, 4, 2 from
    // the second tap on. Adding on the left side avoids a subtraction that would wrap around when
    // there are fewer taps than attributes.
    for (size_t start = 0; start + attributes.size() <= count; ++start) {
        size_t i = 0;
        while (i < attributes.size() && accepts(8, tap.tapResults[start + i]) &&
               (attributes[i] == 0 ||
                attributes[i] == static_cast<int>(tap.tapAttributes[start + i]))) {
            ++i;
        }
        if (i == attributes.size()) {
            return true;
        }
    }
    return false;
}

// Whoever goes on with a rush by his own chip has tapped for himself, too. That counts once he
// strikes.
std::span<const Timing> timingsBefore(const Battle& battle, const Tap& tap) {
    const RushRun& rush = battle.evaluators.rushRun;
    const bool isForNext = rush.isRunning && rush.strikes > 1 && rush.next &&
                           rush.next->status.actionState != ActionState::Attacking;
    // The flag is subtracted as 1 or 0, so 4 results leave the first 3; the check for an empty
    // list keeps the size from wrapping around. The span looks into the tap, which has to outlive
    // it.
    return std::span(tap.tapResults)
        .first(tap.tapResults.size() - (isForNext && !tap.tapResults.empty()));
}

int64_t multipliedByTaps(const View& view, int64_t value) {
    const Tap* const tap = view.purpose.tap;
    const auto type = static_cast<CaptainEffect>(view.effect.type);
    const bool isSequence =
        type == CaptainEffect::TimingSequence || type == CaptainEffect::AttributeSequence;
    // An empty list of taps is met by almost anything, so a sequence that has none in its data has
    // to be told apart and does nothing.
    if (!tap || (isSequence && !view.effect.source.args.has("taps"))) {
        return value;
    }
    const auto fits = [&] {
        const std::span<const Timing> timings = timingsBefore(view.battle, *tap);
        switch (type) {
        case CaptainEffect::ConsecutivePerfect:
            // Without a length the effect doesn't hold.
            return view.effect.value && hasPerfectRun(timings, *view.effect.value);
        case CaptainEffect::TimingSequence: return hasTimings(timings, view.effect.taps);
        case CaptainEffect::AttributeSequence: return hasAttributes(*tap, view.effect.taps);
        default:
            // This is also true when there are no timings.
            return std::ranges::all_of(timings,
                                       [](Timing timing) { return timing == Timing::Perfect; });
        }
    };
    return fits() ? multiplied(view, value) : value;
}

int64_t multipliedBySlot(const View& view, int64_t value) {
    const Actor& actor = *view.purpose.actor;
    const Slot slot = actor.status.chanceSlot;
    // Two kinds are good whatever slotResult() says and Giant never is; the others are good when
    // their result is above 0. Disabled slots make none of them count.
    const bool isGood =
        slot == Slot::Wa || slot == Slot::Rainbow || (slot != Slot::Giant && slotResult(actor) > 0);
    return isGood && actor.abnormalState.slotDisabledTurns <= 0 ? multiplied(view, value) : value;
}

// ---- by what the captain does himself ----

int64_t inJump(const View& view, int64_t value) {
    // Only the turn in which jumpTurns is exactly 1 counts; with 2 or more left the value stays as
    // it is.
    return view.owner && view.owner->uniqueAbnormalState.jumpTurns == 1 ? multiplied(view, value)
                                                                        : value;
}

bool isCombined(const View& view) {
    return view.owner && view.owner->uniqueAbnormalState.combineTurns > 0;
}

int64_t inCombination(const View& view, int64_t value) {
    if (!isCombined(view)) {
        return value;
    }
    const Actor& actor = *view.purpose.actor;
    // The common coefficient comes first, with or without a tap. If it is missing, the value
    // becomes 0.
    value = scaled(value, view.effect.coefficient.value_or(0));
    // Each strikes by his type, the main one first.
    const std::vector<CombinedAttack>& parts = view.effect.combined;
    const auto partOf = [&parts](CharacterType type) {
        return std::ranges::find(parts, static_cast<int>(type), &CombinedAttack::characterType);
    };
    auto part = partOf(typeInForce(view.battle.field, actor));
    // The second type is asked only if the first has no part at all. A part of the first type with
    // another kind is not replaced by one of the second.
    part = part == parts.end() ? partOf(subTypeInForce(view.battle.field, actor)) : part;
    // The part needs a tap. With a common coefficient of 2 and a part of 1.5, 1000 becomes 3000 by
    // a tap and 2000 otherwise.
    return view.purpose.tap && part != parts.end() && part->kind == 1
               ? scaled(value, part->coefficient)
               : value;
}

// The effect's usual conditions have been asked by isActing(); these are further ones, and they
// decide only about the multiplication.
int64_t withExceeding(const View& view, int64_t value) {
    return areMet(view.battle, view.effect.exceed, false) ? multiplied(view, value) : value;
}

int64_t againstAiling(const View& view, int64_t damage) {
    const Actor* const target = view.purpose.target;
    // A state also counts if the target suffers from the one listed as the same. Several states
    // that fit still multiply the damage only once.
    const bool suffers =
        target && std::ranges::any_of(view.effect.badStates, [&](StateKind state) {
            const StateKind same = infoOf(state).same;
            return suffersFrom(view.battle.field, *target, state) ||
                   (same != StateKind::None && suffersFrom(view.battle.field, *target, same));
        });
    return suffers ? multiplied(view, damage) : damage;
}

// ---- what enemies do to the party ----

// A protection against one attack is spent on its attacker. Before a skill it moves on, and takes
// along what stands behind it.
bool isSpentOnOther(const View& view) {
    const Actor* const weakened = view.skill.weakened.get();
    const Actor& attacker = *view.purpose.actor;
    const auto movesOn = [&](const PassiveEffect& effect) {
        return effect.isForOneAttack &&
               isActing(view.battle, view.skill, effect, CaptainEffect::DamageReduction) &&
               reaches(view.battle, view.skill, effect, attacker);
    };
    // With nobody weakened yet, or the same attacker again, the protection holds. Against
    // another's taps it is spent. Against another's skill it holds from the first effect that
    // moves on: with a lasting effect, one for one attack and another lasting one, the first is
    // spent and the other two protect. The range ends at the current effect, which therefore has
    // to be an element of the skill's own list, not a copy.
    return weakened && weakened != &attacker &&
           (view.purpose.tap || std::none_of(view.skill.effects.data(), &view.effect + 1, movesOn));
}

// At least 1 damage is left: a share of 0.25 makes 75 of 100, and a share of 1 leaves 1.
int64_t cutShare(int64_t damage, double share) {
    return std::max<int64_t>(1, scaled(damage, 1 - share));
}

int64_t reduced(const View& view, int64_t damage) {
    if (isSpentOnOther(view)) {
        return damage;
    }
    if (view.effect.coefficient) {
        damage = scaled(damage, 1 - *view.effect.coefficient);
    }
    // The share is taken before the fixed amount: 1000 cut by 0.2 and then by 300 gives 500. The
    // fixed amount leaves at least 1, but damage that the share has already brought to 0 isn't
    // raised again.
    return view.effect.value && damage > 0 ? std::max<int64_t>(1, damage - *view.effect.value)
                                           : damage;
}

int64_t reducedByHealth(const View& view, int64_t damage) {
    // What the health curve gives is the share cut off here, not a factor.
    return isSpentOnOther(view) ? damage : cutShare(damage, byHealth(view));
}

int64_t reducedInCombination(const View& view, int64_t damage) {
    return isCombined(view) && !isSpentOnOther(view) && view.effect.reduction
               ? cutShare(damage, *view.effect.reduction)
               : damage;
}

// The last one of a skill that acts counts.
int64_t reducedOfBombs(const View& view, int64_t damage) {
    // This is called for each such effect, and all but the last acting one hand the damage back.
    // So 0.3 and then 0.5 make 500 of 1000, not 350. They are compared by address, which again
    // needs the list's own element.
    const std::vector<PassiveEffect>& effects = view.skill.effects;
    const auto last =
        std::find_if(effects.rbegin(), effects.rend(), [&view](const PassiveEffect& each) {
            return each.type == view.effect.type && each.coefficient &&
                   isActing(view.battle, view.skill, each, CaptainEffect::BombReduction);
        });
    return last == effects.rend() || &*last != &view.effect
               ? damage
               : scaled(damage, 1 - *view.effect.coefficient);
}

// How an effect changes a number at a step. Of one skill those of a lower rank come first.
struct Row {
    Change change = nullptr;
    int rank = 0;
    // Its range says whom it strengthens, not whose damage it cuts.
    bool isForAll = false;
};
// The highest rank in rowOf(). lastRankOf() ends the walk there, so a row with a higher rank would
// never be applied.
constexpr int kMostRank = 11;

// An empty row means that the type has no say at that step. One type may have rows at several
// steps, as Attack first adds and later multiplies.
constexpr Row rowOf(ValueStep step, CaptainEffect type) {
    using S = ValueStep;
    using E = CaptainEffect;
    switch (step) {
    case S::BaseAttackAdded: return type == E::BaseAttack ? Row{added} : Row{};
    case S::LateBaseAttackAdded: return type == E::GotSlotBaseAttack ? Row{bonusOfSlots} : Row{};
    case S::BaseAttackMultiplied: return type == E::BaseAttack ? Row{multiplied} : Row{};
    case S::AttackAdded: return type == E::Attack ? Row{added} : Row{};
    // These rows multiply, but each hands on a whole number, so their order can show in the
    // rounding. A new rank must not exceed what lastRankOf() gives for the step.
    case S::AttackMultiplied:
        switch (type) {
        case E::Attack: return {multiplied, 0};
        case E::AttackByMembers: return {multipliedByMembers, 0};
        case E::ConsecutivePerfect:
        case E::TimingSequence:
        case E::AttributeSequence:
        case E::AllPerfect: return {multipliedByTaps, 1};
        case E::AttributeSlot: return {multipliedBySlot, 2};
        case E::AttackByHp: return {multipliedByHealth, 3};
        case E::AttackByTiming: return {multipliedByTiming, 4};
        case E::AttackByTurn: return {multipliedByTurn, 5};
        case E::AttackByCombo: return {multipliedByCombo, 6};
        case E::AttackByKillTurns: return {multipliedByKills, 7};
        case E::Jump: return {inJump, 8};
        case E::AttackByHealing: return {multipliedByHealing, 9};
        case E::Combine: return {inCombination, 10};
        case E::AttackMultiplier: return {withExceeding, kMostRank};
        default: return {};
        }
    case S::BaseHealingAdded: return type == E::BaseHealing ? Row{added} : Row{};
    case S::BaseHealingMultiplied: return type == E::BaseHealing ? Row{multiplied} : Row{};
    case S::HealingAdded: return type == E::Healing ? Row{healingAdded} : Row{};
    case S::HealingMultiplied:
        return type == E::Healing            ? Row{multiplied, 0}
               : type == E::HealingByMembers ? Row{multipliedByMembers, 0}
               : type == E::HealingByHp      ? Row{multipliedByHealth, 1}
                                             : Row{};
    case S::BaseStaminaAdded: return type == E::BaseStamina ? Row{added} : Row{};
    case S::BaseStaminaMultiplied: return type == E::BaseStamina ? Row{multiplied} : Row{};
    case S::StaminaAdded: return type == E::Stamina ? Row{staminaAdded} : Row{};
    case S::StaminaMultiplied:
        return type == E::Stamina            ? Row{multiplied}
               : type == E::StaminaByMembers ? Row{multipliedByMembers}
                                             : Row{};
    case S::SkillDamage: return type == E::SkillDamage ? Row{multiplied} : Row{};
    case S::DamageDealt: return type == E::AilmentDamageUp ? Row{againstAiling} : Row{};
    case S::DamageTaken:
        return type == E::DamageReduction       ? Row{reduced}
               : type == E::DamageReductionByHp ? Row{reducedByHealth}
               : type == E::Combine             ? Row{reducedInCombination, 0, true}
                                                : Row{};
    case S::BombDamage: return type == E::BombReduction ? Row{reducedOfBombs} : Row{};
    case S::DamageRaised: return type == E::DamageUp ? Row{multiplied} : Row{};
    default: return {};
    }
}

// Healing by the ship goes by the captain: he alone gets what it adds, all what it multiplies.
bool isHealing(ValueStep step) {
    return step == ValueStep::HealingAdded || step == ValueStep::HealingMultiplied;
}

// Has to keep up with the ranks in rowOf(). Steps without ranks of their own are walked once.
constexpr int lastRankOf(ValueStep step) {
    return step == ValueStep::AttackMultiplied    ? kMostRank
           : step == ValueStep::HealingMultiplied ? 1
                                                  : 0;
}

}  // namespace

double strengthByHealth(const TeamStatus& status, double weakest, double strongest) {
    const auto most = static_cast<double>(status.totalMaxHp);
    // Health above the maximum counts as full.
    const double health = std::min(static_cast<double>(status.teamHp), most);
    // The curve starts at 1 health, not at 0: from 1 to 3 with a maximum of 1001, 1 health gives
    // 1, 501 gives 2 and 1001 gives 3. A maximum of 1 or less would make the divisor 0 or
    // negative, so it gives a plain 1.
    return health == 1 ? weakest
           : most <= 1 ? 1
                       : between(weakest, strongest, (health - 1) / (most - 1));
}

int64_t stealthDamage(const Battle& battle, const Purpose& purpose) {
    const Actor& attacker = *purpose.actor;
    const PassiveEffect* const stealth =
        attacker.hasCaptainMark() ? ownEffect(battle, attacker, CaptainEffect::Stealth) : nullptr;
    // Each hit within the attack's count gets this damage, provided that the attacker's last tap
    // was well timed.
    if (!stealth || purpose.hitIndex >= purpose.hitCount || !isWellTimed(attacker.lastTapTiming)) {
        return 0;
    }
    // Noted at the first hit, so that the later ones don't report it again.
    if (purpose.hitIndex == 0) {
        noteActed(purpose.outcome, &attacker, SkillKind::Captain);
    }
    return scaled(attackWithoutStates(battle, attacker), stealth->coefficient.value_or(0));
}

int64_t withCaptains(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose) {
    eachSkill(battle, CaptainEffect::None, [&](const PassiveSkill& skill) {
        // Kept to tell whether the skill as a whole has changed anything.
        const int64_t before = value;
        // For the ship's healing the captain's reach decides, whoever is being worked out.
        const Actor* const asked =
            isHealing(step) && !skill.owner ? battle.field.captain() : purpose.actor;
        // What the ship adds to healing is left out for everyone but the captain; what it
        // multiplies goes on below.
        if (step == ValueStep::HealingAdded && asked != purpose.actor) {
            return;
        }
        // Ranks are sorted within one skill only. The next skill starts again at rank 0, on the
        // value this one has left.
        for (int rank = 0; rank <= lastRankOf(step) && !skill.effects.empty(); ++rank) {
            for (const PassiveEffect& effect : skill.effects) {
                const auto type = static_cast<CaptainEffect>(effect.type);
                const Row row = rowOf(step, type);
                // The row is checked first, so conditions are asked only of effects that matter at
                // this step. Without an actor the reach isn't asked.
                if (row.change && row.rank == rank && isActing(battle, skill, effect, type) &&
                    (row.isForAll || !asked || reaches(battle, skill, effect, *asked))) {
                    value = row.change({battle, skill, effect, purpose}, value);
                }
            }
        }
        // A skill is noted only if it has changed the value, and only at the first hit. The ship
        // isn't noted for healing.
        if (value != before && purpose.hitIndex == 0 && (skill.owner || !isHealing(step))) {
            noteActed(purpose.outcome, skill.owner.get(), SkillKind::Captain);
        }
    });
    return value;
}

}  // namespace Quest
