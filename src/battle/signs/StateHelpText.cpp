/*
 * Composes the help text of a state. The sentence comes from the quest icon table, and sentenceOf
 * puts in the number that fits the kind; further lines for strengths, types, slots or charm are
 * added by helpTextOf. Values pass through strengthOf or asItCounts where a kind can count double
 * or depends on another state of the team. Some texts can be completed only from the bearer.
 */
#include "battle/signs/StateHelpText.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "battle/actors/Actor.h"
#include "battle/actors/TeamStatus.h"
#include "battle/rules/Slots.h"
#include "battle/rules/StateValues.h"
#include "battle/signs/StateLook.h"
#include "db/master/MstQuestIcon.h"
#include "db/models/MasterTable.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"

namespace Quest {
namespace {

using namespace rzresource::quest;
using K = StateKind;

constexpr int kDoubleTurnDamage = static_cast<int>(K::DoubleTurnDamage);

// Some count hits, others only those of a timing or with a slot.
std::string textOfBarrier(const Actor& bearer) {
    static const std::array kOfTimings{&HELP_TIMING_BARRIER_GOOD, &HELP_TIMING_BARRIER_GREAT,
                                       &HELP_TIMING_BARRIER_PERFECT};
    // The order has to follow the numbers of the slots, beginning with 1, because the slot's
    // number alone picks the text.
    static const std::array kOfSlots{
        &HELP_SLOT_BARRIER_POWER,      &HELP_SLOT_BARRIER_SKILL,        &HELP_SLOT_BARRIER_SPEED,
        &HELP_SLOT_BARRIER_HEART,      &HELP_SLOT_BARRIER_INTELLIGENCE, &HELP_SLOT_BARRIER_PARALYZE,
        &HELP_SLOT_BARRIER_SPOBSTACLE, &HELP_SLOT_BARRIER_POISON,       &HELP_SLOT_BARRIER_MEGABOMB,
        &HELP_SLOT_BARRIER_WA,         &HELP_SLOT_BARRIER_SORBEL,       &HELP_SLOT_BARRIER_RAINBOW,
        &HELP_SLOT_BARRIER_GIGANT,     &HELP_SLOT_BARRIER_OBSTACLE,     &HELP_SLOT_BARRIER_MEAT,
        &HELP_SLOT_BARRIER_COOP,       &HELP_SLOT_BARRIER_BOMB};
    // Numbers start at 1. A 0 wraps to a huge index and, like a number past the end, gives an
    // empty text.
    const auto at = [](const auto& texts, int number) {
        const auto index = static_cast<size_t>(number - 1);
        return index < texts.size() ? texts[index]->get() : std::string();
    };
    const Barrier& barrier = bearer.abnormalState.barrier;
    switch (barrier.kind) {
    case Barrier::Kind::None: return HELP_COMBO_BARRIER;
    case Barrier::Kind::Timing: return at(kOfTimings, barrier.tapTiming);
    case Barrier::Kind::Slot:
        // Only the first slot names the barrier, converted with the bearer's attribute in force.
        return barrier.slots.empty()
                   ? std::string()
                   : at(kOfSlots,
                        static_cast<int>(slotOf(barrier.slots[0], bearer.attributeInForce())));
    case Barrier::Kind::Durability: return HELP_DAMAGE_BARRIER;
    }
    return {};
}

// The second kinds of these states go through doubledCoefficient, so the help names the strength
// that counts and not the bare coefficient.
double asItCounts(const AbnormalState& state, double coefficient) {
    const K kind = state.abnormalState;
    const bool isDouble = kind == K::SecondAttackUp || kind == K::SecondAttributeInfluence ||
                          kind == K::SecondSlotFactorUp;
    return isDouble ? doubledCoefficient(state, coefficient) : coefficient;
}

double strengthOf(const AbnormalState& state, const TeamStatus& status) {
    if (state.abnormalState == K::EnemyDamageCutToAttack) {
        const AbnormalState& cut = status.state(K::EnemyDamageCut);
        // This strength builds on the team's damage cut: a coefficient of 0.5 with a cut of 0.3
        // gives 0.5 + 1 + 0.3 = 1.8. Once the cut has run out it is 1, which changes nothing as a
        // factor.
        return cut.turn < 1 ? 1 : state.coefficient + 1 + cut.coefficient;
    }
    // A coefficient above 0 goes first; otherwise the value stands in, with negative ones raised
    // to 0.
    return asItCounts(state, state.coefficient > 0
                                 ? state.coefficient
                                 : static_cast<double>(std::max<int64_t>(0, state.value)));
}

int64_t percentOf(double share) {
    // Rounded and not cut off, since 0.29 * 100 lies just below 29 in floating point and would
    // turn into 28.
    return std::llround(share * 100);
}

// Values above 0 with a text for each.
template <class Texts, class Values>
std::string linesOf(const Texts& texts, const Values& values) {
    std::string lines;
    // Text and value belong together by index, and the shorter list sets the end. A value of 0 is
    // skipped without moving the others: 0, 2, 0 yields only the second text.
    for (size_t i = 0; i < std::min(std::size(texts), std::size(values)); ++i) {
        if (values[i] > 0) {
            lines += formatText(texts[i]->get(), static_cast<double>(values[i]));
        }
    }
    return lines;
}

std::string addedStrengths(const AbnormalState& state) {
    static const std::array kByAttribute{&ENHANCEMENT_WIN_HELP_DESCRIPTION,
                                         &ENHANCEMENT_DRAW_HELP_DESCRIPTION,
                                         &ENHANCEMENT_LOSE_HELP_DESCRIPTION};
    static const std::array kByType{&ENHANCEMENT_HP_HELP_DESCRIPTION,
                                    &ENHANCEMENT_ATK_HELP_DESCRIPTION,
                                    &ENHANCEMENT_HEAL_HELP_DESCRIPTION};
    return linesOf(kByAttribute, state.plusAttribute) + linesOf(kByType, state.plusType);
}

std::string iconsOfTypes(std::vector<int> types) {
    constexpr size_t kInRow = 4;
    // An empty list means that all eight types can be changed.
    if (types.empty()) {
        types = {1, 2, 3, 4, 5, 6, 7, 8};
    }
    std::string text;
    for (size_t i = 0; i < types.size(); ++i) {
        text += formatText(" <icon=common_typ_icn_%d.png>", types[i]);
        // The line breaks only once, after the fourth icon, so all eight stand in two rows of
        // four.
        text += i + 1 == kInRow ? "\n" : "";
    }
    return text;
}

std::string gainedTypesText(const AbnormalState& state) {
    // A target of 0 means that this half, main or sub type, isn't changed and gets no line.
    return (state.mainTo != 0
                ? SKILL_GAIN_TYPE_MAIN_TYPE_DESCRIPTION.get() + iconsOfTypes(state.mainFrom)
                : "") +
           (state.subTo != 0
                ? SKILL_GAIN_TYPE_SUB_TYPE_DESCRIPTION.get() + iconsOfTypes(state.subFrom)
                : "");
}

// What it is worth, whoever it is for, or by how well he fits.
std::string worthLines(const AbnormalState& state, const TeamStatus& status) {
    // Coefficients for single slots are listed by slotLines instead, which helpTextOf adds for the
    // slot factors.
    if (!state.coefficients.empty()) {
        return {};
    }
    if (!state.isByMatch()) {
        return formatText(ADDITIONAL_COEFFICIENT_VALUE_HELP_DESCRIPTION.get(),
                          strengthOf(state, status));
    }
    // In the order of conditionCoefficients: attribute and type fit, only the attribute, only the
    // type, neither.
    static const std::array kTexts{
        &CONDITION_ATTR_TYPE_HELP_DESCRIPTION, &CONDITION_ATTR_HELP_DESCRIPTION,
        &CONDITION_TYPE_HELP_DESCRIPTION, &CONDITION_NEITHER_HELP_DESCRIPTION};
    std::vector<double> values;
    for (const double coefficient : state.conditionCoefficients) {
        values.push_back(asItCounts(state, coefficient));
    }
    return linesOf(kTexts, values);
}

std::string slotLines(const AbnormalState& state) {
    std::string lines;
    // Slots and coefficients are pairs; what the longer list has beyond the shorter one is left
    // out.
    for (size_t i = 0; i < std::min(state.slots.size(), state.coefficients.size()); ++i) {
        lines += formatText(DIFFERENT_SLOT_ENHANCE_DESCRIPTION.get(),
                            wordOf(slotOf(state.slots[i], Attribute::None)),
                            asItCounts(state, state.coefficients[i]));
    }
    // Here the state's common coefficient is told as well, besides those of the single slots.
    if (!state.slots.empty() && state.coefficientsEnabled) {
        lines += formatText(SLOT_COEFFICIENT_VALUE_HELP_DESCRIPTION.get(),
                            asItCounts(state, state.coefficient));
    }
    return lines;
}

std::string changedSlotFactors(const std::string& text, const AbnormalState& state) {
    std::vector<float> factors;
    // Negative factors are dropped first, as the text has room for exactly three: -1, 1.5, 2, 2.5
    // fills it, while any other number of remaining factors gives an empty text.
    std::ranges::copy_if(state.coefficients, std::back_inserter(factors),
                         [](float factor) { return factor >= 0; });
    return factors.size() == 3 ? formatText(text, factors[0], factors[1], factors[2])
                               : std::string();
}

// The sentence of the state with its number in it.
std::string sentenceOf(const AbnormalState& state, const TeamStatus& status, const Actor* bearer) {
    const K kind = state.abnormalState;
    // Turn damage that has been doubled up keeps its kind, but takes its sentence from the row of
    // the double one.
    const bool isDoubled = kind == K::TurnDamage && state.isDuplication;
    const auto* const row =
        masterRow<masterdb9::MstQuestIcon>(isDoubled ? kDoubleTurnDamage : static_cast<int>(kind));
    // A kind without a row in the table starts from an empty text.
    const std::string text = row ? row->iconDescription.value() : std::string();
    const auto with = [&text](const auto& number) { return formatText(text, number); };
    switch (kind) {
    case K::ComboBarrier: return bearer ? textOfBarrier(*bearer) : text;
    case K::SpecifiedTurn:
    case K::CountedEvasion: return with(state.left());
    case K::NextTurnByPerfectCount:
    case K::NextTurnByGreatCount:
    case K::NextTurnByGoodCount: return with(state.count);
    case K::LowChainAttackDown:
    case K::HighChainAttackDown: return with(state.chainRateLimit);
    case K::EnemyParalysis:
        return with(bearer ? percentOf(bearer->abnormalState.enemyParalyzeChance) : 0);
    case K::SlotFactorChange: return changedSlotFactors(text, state);
    case K::WeakenedDamage: return formatText(text, state.coefficient, state.plusCoefficient);
    case K::EnemyAttackUp:
    case K::Berserk:
    case K::ChainMultiplier:
    case K::ChainAddition:
    case K::AilmentDamageUp:
    case K::BaseAttackUp:
    case K::EnemyDamageTakenUp:
    case K::SecondAilmentDamageUp:
    case K::SecondChainAddition:
    case K::LastTapBaseAttack:
    case K::EnemyDamageCutToAttack:
    case K::WeakTypeInfluence:
    case K::StreakAttackUp: return with(strengthOf(state, status));
    case K::DamageCut:
    case K::Evasion:
    case K::EnemyEvasion:
    case K::EnemyDamageCut:
    case K::CriticalRate:
    case K::CriticalDamage:
    case K::CountedDamageCut:
    case K::DamageOverTimeCut:
        // A value above 0 is already a percentage and is used as it is; otherwise the coefficient
        // is a share, so 0.3 becomes 30.
        return with(state.value > 0 ? state.value : percentOf(state.coefficient));
    case K::Parry:
    case K::EnemyParry:
    case K::PercentDamageCut: return with(percentOf(state.coefficient));
    // The gain over 1 in percent with one decimal: 1.256 gives 256 after rounding and then 25.6.
    case K::StoredLastTap: return with(std::round((state.coefficient - 1) * 1000) / 10);
    default:
        // Relies on the order of the enum: every kind between these two gets its value filled in,
        // so a kind inserted there would be treated the same way.
        return kind >= K::TypeResistanceFight && kind <= K::AttributeResistanceIntellect
                   ? with(state.value)
                   : text;
    }
}

std::string linesUnder(const AbnormalState& state, const TeamStatus& status) {
    switch (state.abnormalState) {
    case K::AttackUp:
    case K::SecondAttackUp:
    case K::AttributeInfluence:
    case K::SecondAttributeInfluence:
    case K::SlotFactorUp:
    case K::SecondSlotFactorUp: return worthLines(state, status);
    case K::AttributeAndTypePlus: return addedStrengths(state);
    case K::GainedTypes:
    case K::EnemyGainedTypes: return gainedTypesText(state);
    default: return {};
    }
}

std::string charmLines(K kind, const Actor& bearer) {
    // The turns until the bearer's attack may be below 0 and are shown as 0 then.
    std::string lines =
        formatText(AMORAM_HELP_DESCRIPTION.get(), std::max(0, bearer.enemyAI.attackTurns));
    if (kind == K::CharmLock) {
        lines += formatText(AMORAM_LOCKED_HELP_DESCRIPTION.get(), bearer.abnormalState.amoramTurns);
    }
    return lines;
}

}  // namespace

std::string helpTextOf(const AbnormalState& state, const TeamStatus& status, const Actor* bearer) {
    const K kind = state.abnormalState;
    // The parts are joined in a fixed order: the sentence, the lines of its kind, the HP
    // condition, the slots and last the charm. The slot lines therefore stand below the HP
    // condition, while the general strength stands above it.
    std::string text = sentenceOf(state, status, bearer) + linesUnder(state, status);
    if (state.hpCondition > 0) {
        text += formatText(SKILL_HP_CONDITION_REMAIN_DAMAGE.get(), state.hpCondition);
    }
    if (kind == K::SlotFactorUp || kind == K::SecondSlotFactorUp) {
        text += slotLines(state);
    }
    // Both lines read the bearer's own turns, so without a bearer they are left out.
    if (bearer && (kind == K::Charm || kind == K::CharmLock)) {
        text += charmLines(kind, *bearer);
    }
    return text;
}

}  // namespace Quest
