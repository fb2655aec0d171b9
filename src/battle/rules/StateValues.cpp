/*
 * Works out how the states in force change a character's numbers: attack, healing, slot and
 * attribute influence, resistance, extra damage and the chain. For the attack, tables pair each
 * state with a function that finds its factor or amount from a View, and a loop applies them in
 * the table's order to whole numbers. The other numbers have a function each, which mostly asks
 * isUnder first and gives back a neutral value if the state doesn't touch the character. The
 * attack and the chain are tied together, since two of the attack states compare their limit with
 * the result of chainValue. Nearly everything here only reads the battle; withStoredLastTap also
 * writes to it.
 */
#include "battle/rules/StateValues.h"

#include <algorithm>
#include <array>
#include <span>

#include "battle/actors/Battle.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/rules/Territories.h"
#include "battle/rules/TimingWorth.h"
#include "battle/special/SpecialActions.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

// A state that touches the character whose number is asked for.
struct View {
    const Battle& battle;
    const Actor& actor;
    const AbnormalState& state;
    // Filled from battle by itself, so a View is made from three values. It needs battle to be
    // declared before it.
    const BattleField& field = battle.field;
};

// A state that multiplies a number, and how the factor is found. 0 and less change nothing.
struct Multiplier {
    // A state may stand in a table more than once, with another function each time; its factors
    // then multiply.
    StateKind state;
    double (*factor)(const View& view);
};

double plain(const View& view) {
    return view.state.coefficient;
}

// Some states need a number of taps first.
bool hasCombo(const View& view) {
    // A count of 0 asks for no taps. With a count of 5, a combo of 4 is too short and 5 is enough.
    return view.state.count == 0 || view.state.count <= view.battle.taps.comboCount;
}

// States that go by match skip the question of taps. The 0 for a combo that is too short leaves
// the attack as it is.
double byMatch(const View& view) {
    return view.state.isByMatch() || hasCombo(view)
               ? coefficientFor(view.field, view.state, view.actor)
               : 0;
}

double doubled(const View& view) {
    const double coefficient = byMatch(view);
    // A 0 has to stay 0. Otherwise a character who gets nothing from the state would still be
    // given its doubleStateCoefficient, say 1.5 + 0.
    return coefficient > 0 ? doubledCoefficient(view.state, coefficient) : 0;
}

// Cuts of damage that strengthen the attack as well.
double fromCut(const View& view, StateKind cut) {
    const AbnormalState& other = view.field.status.state(cut);
    // The state's own coefficient says how much of the cut counts, and all of it counts if there
    // is none. A cut of 0.3 with a share of 2 gives 0.3 * 2 + 1 = 1.6.
    const double share = view.state.coefficient > 0 ? view.state.coefficient : 1;
    return other.turn > 0 && other.coefficient > 0 ? other.coefficient * share + 1 : 0;
}
double fromDamageCut(const View& view) {
    return fromCut(view, StateKind::DamageCut);
}
double fromCountedCut(const View& view) {
    return fromCut(view, StateKind::CountedDamageCut);
}
double fromEnemyCut(const View& view) {
    const AbnormalState& cut = view.field.status.state(StateKind::EnemyDamageCut);
    // Here the two coefficients are added, not multiplied: a cut of 0.3 and a state of 0.5 give
    // 1.8.
    return view.state.turn > 0 && cut.turn > 0 ? 1 + cut.coefficient + view.state.coefficient : 0;
}

// Whether the character is meant by its types, attribute, position or group, in this order.
std::array<bool, 4> matchesBy(const View& view) {
    // Asks with one criterion filled in at a time, so that the answer tells which one fits and not
    // just that some do. The order is that of valuesAt and coefficientsAt.
    const auto matchesOnly = [&view](auto Criteria::*member) {
        Criteria only;
        only.*member = view.state.whom.*member;
        only.isEvaluateOr = true;
        return matches(view.field, only, view.actor);
    };
    return {matchesOnly(&Criteria::characterTypes), matchesOnly(&Criteria::trademarks),
            matchesOnly(&Criteria::positions), matchesOnly(&Criteria::characterGroups)};
}

// The best of a state's values, each of which is for who is meant in a certain way.
template <class Value>
Value bestFor(const View& view, Value usual, const std::vector<Value>& values) {
    // The usual value is the least that comes out. With 1.2 as usual and {1.5, 0, 1.8, 0}, a
    // character meant by type and group gets 1.5; the 1.8 is for positions and doesn't count.
    const std::array<bool, 4> isMeant = matchesBy(view);
    for (size_t i = 0; i < std::min(values.size(), isMeant.size()); ++i) {
        usual = isMeant[i] ? std::max(usual, values[i]) : usual;
    }
    return usual;
}

double individual(const View& view) {
    return bestFor(view, view.state.coefficient, view.state.coefficientsAt);
}

double rushRate(const View& view) {
    const std::vector<double>& rates = view.state.countRates;
    // Empty rates must be turned away before the clamp, whose upper bound would be -1 and so below
    // the lower one.
    if (!usedRushInTurn(view.battle) || rates.empty()) {
        return 0;
    }
    const int last = static_cast<int>(rates.size()) - 1;
    // More taps than there are rates get the last one: {1, 1.2, 1.5} gives 1.5 for five taps.
    return rates[std::clamp(rushTaps(view.battle), 0, last)];
}
// First of the two factors of RushAttackUp. The rate only decides whether it counts; moreInRush
// then multiplies by the rate itself, so 1.5 with a rate of 1.2 makes 1.8 in all.
double individualInRush(const View& view) {
    return rushRate(view) > 0 ? individual(view) : 0;
}
double moreInRush(const View& view) {
    const double coefficient = individual(view);
    // A coefficient of 1 or none strengthens nothing, so the rate isn't applied either. The state
    // may then still add its value through valueInRush.
    return coefficient > 0 && coefficient != 1 ? rushRate(view) : 0;
}

double chainOf(const View& view) {
    // The chain is compared as the states have raised it, not as the taps alone have built it up.
    return chainValue(view.battle, view.battle.taps.chainFactor);
}
double underLowChain(const View& view) {
    // Hunger counts as a low chain whatever the chain is, and underHighChain leaves the hungry
    // out. A chain that is just at the limit is weakened by both states.
    return view.actor.isHungry() || view.state.chainRateLimit >= chainOf(view)
               ? view.state.coefficient
               : 0;
}
double underHighChain(const View& view) {
    // The chain comes as a rounded float and may lie a hair below a limit that it should have
    // reached.
    constexpr double kNearly = 1.0 / (1 << 23);
    return !view.actor.isHungry() && view.state.chainRateLimit <= chainOf(view) + kNearly
               ? view.state.coefficient
               : 0;
}

double ofHunger(const View& view) {
    return view.state.attackCoefficient;
}

double superCooperation(const View& view) {
    constexpr int kMostLevel = 30;
    int level = 0;
    for (const int tag : view.actor.parameter.characterTags) {
        const auto raised = view.field.status.superCoopBoostLevels.find(tag);
        // The highest level among the character's tags counts; levels of several tags don't add
        // up.
        level = raised == view.field.status.superCoopBoostLevels.end()
                    ? level
                    : std::max(level, raised->second);
    }
    const auto& factors = view.battle.quest.superCoopActivationCoefficients;
    // Levels above 30 use the factor for 30. If the quest has no factor for a level, the 0 leaves
    // the attack alone.
    const auto factor = factors.find(std::min(level, kMostLevel));
    return level > 0 && factor != factors.end() ? factor->second : 0;
}

constexpr Multiplier kEnemysAttack[] = {
    {StateKind::EnemyAttackUp, plain},
    {StateKind::Berserk, plain},
    {StateKind::EnemyAttackDown, plain},
};
// In this order. The two states that ask for the chain count from the tap on, all others always.
constexpr Multiplier kAllysAttack[] = {
    {StateKind::AttackUp, byMatch},
    {StateKind::StreakAttackUp, plain},
    {StateKind::SecondAttackUp, doubled},
    {StateKind::DamageCutToAttack, fromDamageCut},
    {StateKind::DamageCutToAttack, fromCountedCut},
    {StateKind::IndividualAttackUp, individual},
    {StateKind::RushAttackUp, individualInRush},
    {StateKind::RushAttackUp, moreInRush},
    {StateKind::AttackDown, plain},
    {StateKind::LowChainAttackDown, underLowChain},
    {StateKind::HighChainAttackDown, underHighChain},
    {StateKind::SkillCooperation, plain},
    {StateKind::Hunger, ofHunger},
    {StateKind::EnemyDamageCutToAttack, fromEnemyCut},
    {StateKind::SuperCooperationBoost, superCooperation},
};

// Names the kinds that withStatesAttackMultiplied leaves out while the chain doesn't count yet. A
// new state that uses chainOf belongs here too.
bool asksChain(StateKind state) {
    return state == StateKind::LowChainAttackDown || state == StateKind::HighChainAttackDown;
}

// A state that adds to a number, or takes off it.
struct Addition {
    StateKind state;
    int64_t (*amount)(const View& view);
    int sign = 1;
};

int64_t value(const View& view) {
    return view.state.value;
}
int64_t valueWithCombo(const View& view) {
    return hasCombo(view) ? view.state.value : 0;
}
int64_t individualValue(const View& view) {
    return bestFor(view, view.state.value, view.state.valuesAt);
}
int64_t valueInRush(const View& view) {
    // Unlike moreInRush, this applies the rate whatever the coefficient is: 200 at a rate of 1.5
    // adds 300. Without a rush the rate is 0 and so is the amount.
    return scaled(individualValue(view), std::max(0.0, rushRate(view)));
}
int64_t valueOfHunger(const View& view) {
    return view.state.attackValue;
}

constexpr Addition kAddedToAlly[] = {
    {StateKind::AttackUp, valueWithCombo},  {StateKind::IndividualAttackUp, individualValue},
    {StateKind::RushAttackUp, valueInRush}, {StateKind::AttackDown, value, -1},
    {StateKind::Hunger, valueOfHunger, -1},
};
constexpr Addition kAddedToEnemy[] = {
    {StateKind::EnemyAttackUp, value},
    {StateKind::Berserk, value},
    {StateKind::EnemyAttackDown, value, -1},
    {StateKind::Weakened, value, -1},
};

int64_t add(const Battle& battle, const Actor& actor, std::span<const Addition> additions,
            int64_t number) {
    for (const Addition& addition : additions) {
        if (isUnder(battle.field, actor, addition.state)) {
            const AbnormalState& state = battle.field.status.state(addition.state);
            const int64_t amount =
                std::max<int64_t>(0, addition.amount({battle, actor, state})) * addition.sign;
            // Stops at 0 after each step, so the order matters: 100 with 50 added and then 200
            // taken ends at 0, but the other way round it would end at 50.
            number = amount < 0 ? std::max<int64_t>(0, number + amount) : number + amount;
        }
    }
    return number;
}

bool isAllyUnder(const BattleField& field, const Actor& actor, StateKind state) {
    return actor.team == Team::Allies && isUnder(field, actor, state);
}

// What a state says about the slot that the character holds.
double slotCoefficient(const BattleField& field, const AbnormalState& state, const Actor& actor) {
    if (state.coefficients.empty()) {
        return coefficientFor(field, state, actor);
    }
    // Slots and coefficients belong together by index. If one list is longer, its rest is ignored.
    const size_t count = std::min(state.slots.size(), state.coefficients.size());
    for (size_t i = 0; i < count; ++i) {
        // A slot's code is read for this character's attribute, so the same code can mean
        // different slots for different characters.
        if (slotOf(state.slots[i], actor.attributeInForce()) == actor.status.chanceSlot) {
            return state.coefficients[i];
        }
    }
    return state.coefficient;
}

// States may hold values for some only; the others' plain one is 0 then.
float orOne(double factor) {
    return factor == 0 ? 1 : static_cast<float>(factor);
}

bool raisesChain(Timing timing) {
    return timing == Timing::Good || timing == Timing::Great || timing == Timing::Perfect ||
           timing == Timing::ToyPerfect || timing == Timing::RushPerfect ||
           timing == Timing::FinishPerfect;
}

}  // namespace

double doubledCoefficient(const AbnormalState& state, double coefficient) {
    const double rate = state.doubleStateRate;
    // Either a rate multiplies or a fixed part is added: a rate of 1.5 turns 1.4 into 2.1, while
    // without a rate 0.5 and 1.2 make 1.7. Less than 1 never comes out, so this can't weaken.
    return std::max(1.0,
                    rate != 0 ? rate * coefficient : state.doubleStateCoefficient + coefficient);
}

int64_t withStatesBaseAttack(const BattleField& field, const Actor& actor, int64_t attack) {
    constexpr StateKind kState = StateKind::BaseAttackUp;
    return isAllyUnder(field, actor, kState)
               ? attack + std::max<int64_t>(0, field.status.state(kState).value)
               : attack;
}

int64_t withStatesAttackAdded(const Battle& battle, const Actor& actor, int64_t attack) {
    return actor.team == Team::Allies ? add(battle, actor, kAddedToAlly, attack)
                                      : add(battle, actor, kAddedToEnemy, attack);
}

int64_t withStatesAttackMultiplied(const Battle& battle, const Actor& actor, int64_t attack,
                                   bool countsChain) {
    const ActionState action = actor.status.actionState;
    // The caller can ask for the chain to count, but can't keep it out once the character's attack
    // is requested or under way.
    countsChain |= action == ActionState::Requested || action == ActionState::Attacking;
    const std::span<const Multiplier> multipliers =
        actor.team == Team::Allies ? std::span<const Multiplier>(kAllysAttack) : kEnemysAttack;
    for (const auto& [kind, factorOf] : multipliers) {
        if ((countsChain || !asksChain(kind)) && isUnder(battle.field, actor, kind)) {
            const double factor = factorOf({battle, actor, battle.field.status.state(kind)});
            // Each step ends in a whole number, so a change in the order of the table can change
            // the result by rounding.
            attack = factor > 0 ? scaled(attack, factor) : attack;
        }
    }
    // Unlike the factors, this state can take all of the attack.
    if (actor.team == Team::Enemies && isUnder(battle.field, actor, StateKind::Weakened)) {
        // The coefficient is the share that is taken, not the one that is left: 0.3 makes 700 of
        // 1000, and 1 or more leaves 0.
        const double taken = battle.field.status.state(StateKind::Weakened).coefficient;
        attack = taken > 0 ? scaled(attack, std::max(0.0, 1 - taken)) : attack;
    }
    return withTerritories(battle.field, actor, attack);
}

bool isWeakenedByChain(const Battle& battle, const Actor& actor, StateKind state) {
    const View view{battle, actor, battle.field.status.state(state)};
    // Meant for the two states that ask for the chain: every kind but LowChainAttackDown is
    // measured by the rule for high chains.
    return isUnder(battle.field, actor, state) &&
           (state == StateKind::LowChainAttackDown ? underLowChain(view) : underHighChain(view)) >
               0;
}

int64_t withStatesHealingAdded(const BattleField& field, const Actor& actor, int64_t healing) {
    constexpr StateKind kState = StateKind::HealingUp;
    return isAllyUnder(field, actor, kState)
               ? healing + std::max<int64_t>(0, field.status.state(kState).value)
               : healing;
}

int64_t withStatesHealingMultiplied(const BattleField& field, const Actor& actor, int64_t healing) {
    const double factor = field.status.state(StateKind::HealingUp).coefficient;
    return factor > 0 && isAllyUnder(field, actor, StateKind::HealingUp) ? scaled(healing, factor)
                                                                         : healing;
}

int64_t withStatesHealingDown(const BattleField& field, const Actor& actor, int64_t healing) {
    if (!isAllyUnder(field, actor, StateKind::HealingDown)) {
        return healing;
    }
    const AbnormalState& state = field.status.state(StateKind::HealingDown);
    // The share goes first and the fixed value comes off the rest: 1000 with 0.2 and 50 gives 750.
    // A share above 1 makes the rest negative, which the last step lifts to 0.
    const int64_t rest = state.coefficient > 0 ? scaled(healing, 1 - state.coefficient) : healing;
    return std::max<int64_t>(0, rest - std::max<int64_t>(0, state.value));
}

float stateSlotInfluence(const BattleField& field, const Actor& actor) {
    float influence = 1;
    if (isUnder(field, actor, StateKind::SlotFactorUp)) {
        influence =
            orOne(slotCoefficient(field, field.status.state(StateKind::SlotFactorUp), actor));
    }
    if (isUnder(field, actor, StateKind::SecondSlotFactorUp)) {
        const AbnormalState& state = field.status.state(StateKind::SecondSlotFactorUp);
        // This part is at least 1, so the second state can only keep or raise what the first gave:
        // 2 and 1.5 make 3.
        influence *=
            static_cast<float>(doubledCoefficient(state, slotCoefficient(field, state, actor)));
    }
    return influence;
}

float stateSlotFactor(const BattleField& field, const Actor& actor, Slot slot, int result) {
    const AbnormalState& state = field.status.state(StateKind::SlotFactorChange);
    const auto isSlot = [&](int code) { return slotOf(code, actor.attributeInForce()) == slot; };
    // The answer of -1 means that the state has no say here, as 0 could be a real factor. The
    // check for three coefficients also guards the index below.
    if (!isUnder(field, actor, StateKind::SlotFactorChange) || state.coefficients.size() != 3 ||
        std::ranges::none_of(state.slots, isSlot)) {
        return -1;
    }
    // For who is suited by the slot, for who is not, and for all others.
    const float factor = state.coefficients[result > 0 ? 0 : result < 0 ? 1 : 2];
    // Only factors between 0 and 1 are lifted to 1 by NoBadSlots; a factor of 0 stays 0.
    const bool isBad = factor > 0 && factor < 1;
    return isBad && isUnder(field, actor, StateKind::NoBadSlots) ? 1 : factor;
}

// Built like stateSlotInfluence: a 0 in the first state counts as 1, and the second multiplies by
// at least 1.
float stateAttributeInfluence(const BattleField& field, const Actor& actor) {
    float influence = 1;
    if (isUnder(field, actor, StateKind::AttributeInfluence)) {
        influence =
            orOne(coefficientFor(field, field.status.state(StateKind::AttributeInfluence), actor));
    }
    if (isUnder(field, actor, StateKind::SecondAttributeInfluence)) {
        const AbnormalState& state = field.status.state(StateKind::SecondAttributeInfluence);
        influence *=
            static_cast<float>(doubledCoefficient(state, coefficientFor(field, state, actor)));
    }
    return influence;
}

double typeResistance(const BattleField& field, const Actor& attacker) {
    // The resistance states are found by counting on from the one before the first. This needs
    // them to stand in the same order as the types and attributes, without gaps, and those to
    // begin at 1.
    constexpr int kBeforeTypes = static_cast<int>(StateKind::TypeResistanceFight) - 1;
    constexpr int kBeforeAttributes = static_cast<int>(StateKind::AttributeResistancePower) - 1;
    int64_t percent = 0;
    const auto count = [&field, &percent](int number) {
        const AbnormalState& state = field.status.state(static_cast<StateKind>(number));
        percent += state.isInForce() ? state.value : 0;
    };
    for (const CharacterType type :
         {typeInForce(field, attacker), subTypeInForce(field, attacker)}) {
        // A type outside this range has no resistance state, and its number would lead to some
        // other kind.
        if (type >= CharacterType::Fight && type <= CharacterType::Strong) {
            count(kBeforeTypes + static_cast<int>(type));
        }
    }
    if (attacker.attributeInForce() != Attribute::None) {
        count(kBeforeAttributes + static_cast<int>(attacker.attributeInForce()));
    }
    // Resistance divides and weakness adds, so the damage never quite reaches 0: 100 percent
    // halves it and 300 leaves a quarter, while -50 gives 1.5. A sum of 0 gives 1.
    return percent > 0 ? 1 / ((static_cast<double>(percent) + 100) / 100)
                       : (100 - static_cast<double>(percent)) / 100;
}

bool hitsWeakType(const BattleField& field, const Actor& attacker, const Actor& target) {
    // Without the check for None, an attacker lacking a second type could match an enemy lacking a
    // weak one.
    const CharacterType weak = target.parameter.weakCharacterType;
    return target.team == Team::Enemies && weak != CharacterType::None &&
           (weak == typeInForce(field, attacker) || weak == subTypeInForce(field, attacker));
}

float weakTypeFactor(const BattleField& field, const Actor& attacker, const Actor& target) {
    constexpr float kUsual = 2;
    if (!hitsWeakType(field, attacker, target)) {
        return 1;
    }
    const AbnormalState& state = field.status.state(StateKind::WeakTypeInfluence);
    const auto isMeant = [&target](int type) {
        // A 0 in the list stands for every weak type. An empty list means none, and the usual
        // factor stays.
        return type == 0 || type == static_cast<int>(target.parameter.weakCharacterType);
    };
    return isUnder(field, attacker, StateKind::WeakTypeInfluence) &&
                   std::ranges::any_of(state.characterWeakTypes, isMeant)
               ? kUsual * static_cast<float>(state.coefficient)
               : kUsual;
}

int64_t stateExtraDamage(const BattleField& field, const Actor& attacker, int hitIndex,
                         int hitCount, float attributeFactor) {
    if (hitIndex >= hitCount || !isWellTimed(attacker.lastTapTiming) ||
        !isAllyUnder(field, attacker, StateKind::AdditionalDamage)) {
        return 0;
    }
    const AbnormalState& state = field.status.state(StateKind::AdditionalDamage);
    // Without an attribute the value is dealt as it is; with one, 500 at a factor of 1.5 becomes
    // 750.
    return state.attribute == Attribute::None ? state.value : scaled(state.value, attributeFactor);
}

int64_t withStoredLastTap(Battle& battle, const Actor& attacker, int64_t damage) {
    AbnormalState& state = battle.field.status.state(StateKind::StoredLastTap);
    // Once set, it lets further calls through while the attacker's attack is still requested;
    // before that, such a call changes nothing.
    bool& isUnderWay = battle.memory.strengthensLastTap;
    if (!state.isInForce() || !isLastTap(battle) ||
        (attacker.status.attackRequested && !isUnderWay)) {
        return damage;
    }
    // From here on the call changes the battle, so it is for damage that is really dealt and not
    // for an estimate.
    isUnderWay = true;
    // It is used up, whether it has strengthened this one or not.
    state.turnFrozen = false;
    return state.coefficient != 0 && affects(battle.field, state, attacker)
               ? scaled(damage, state.coefficient)
               : damage;
}

float chainValue(const Battle& battle, float chain) {
    const TeamStatus& status = battle.field.status;
    // The first strike of a rush decides for all that follow.
    const RushRun& rush = battle.evaluators.rushRun;
    const bool isInRush = rush.isRunning && rush.strikes > 1;
    // After any other timing the states, the captain and the limit are all passed over; only the
    // special chain and the highest value still apply.
    if (raisesChain(isInRush ? rush.firstTiming : battle.taps.latestTapTiming)) {
        const auto coefficient = [&status](StateKind kind, double otherwise) {
            return status.isInForce(kind) ? status.state(kind).coefficient : otherwise;
        };
        // Multiplied first, then added to, and limited last. A chain of 2 with 1.5 and 0.5 makes
        // 3.5, and a limit of 3 brings it down to 3. A state that isn't in force gives a value
        // that changes nothing, which for the limit is the chain itself.
        chain = static_cast<float>(coefficient(StateKind::ChainMultiplier, 1) * chain);
        chain = static_cast<float>(coefficient(StateKind::ChainAddition, 0) + chain);
        chain = static_cast<float>(coefficient(StateKind::SecondChainAddition, 0) + chain);
        if (const Actor* captain = battle.field.captain()) {
            chain += chainAddition(battle, *captain);
        }
        chain =
            static_cast<float>(std::min<double>(chain, coefficient(StateKind::ChainLimit, chain)));
    }
    constexpr float kMostChain = 99.9f;
    // The special chain comes after the state's limit and may pass it, but not 99.9.
    return std::min(kMostChain, withSpecialChain(battle, chain));
}

float chainStart(const BattleField& field, float chain) {
    // Only ever raises the chain: with a least value of 1.5, a chain of 1 starts at 1.5 and one of
    // 2 stays.
    return std::max(chain,
                    static_cast<float>(field.status.state(StateKind::ChainLimit).minCoefficient));
}

float meatFactor(const BattleField& field, int meatStreak) {
    constexpr float kStep = 0.5f;
    constexpr float kMost = 2.5f;
    return meatStreak > 0 && field.status.isInForce(StateKind::MeatStepUp)
               ? std::min(kMost, 1 + kStep * static_cast<float>(meatStreak))
               : 1;
}

}  // namespace Quest
