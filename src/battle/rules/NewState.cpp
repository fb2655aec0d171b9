/*
 * Decides whether an effect can bring a state, and brings it. The effect and its user give the
 * kind of state; immunity can turn it into none, placeFor sets it against what is already in
 * force, and the limit on advantages may leave only a strengthening of the older state.
 * canSetState answers this beforehand and changes nothing, while setState carries it out and then
 * lets bonuses, slots and immunity follow. The states of both sides stand in the one TeamStatus of
 * the field. battle.memory can hold an earlier answer about the limit, so that several states are
 * measured alike.
 */
#include "battle/rules/NewState.h"

#include <algorithm>
#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/data/EffectTypes.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/MemberSkills.h"
#include "battle/passives/SlotSkills.h"
#include "battle/passives/StateSkills.h"
#include "battle/rules/Immunity.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/SlotRates.h"
#include "battle/rules/StateContent.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/skills/Pressure.h"
#include "battle/skills/StateRaise.h"

namespace Quest {
namespace {

using K = StateKind;
using E = EffectType;

E typeOf(const SkillEffect& effect) {
    return static_cast<E>(effect.type);
}

K plainStateOf(const Actor& user, const SkillEffect& effect) {
    const EffectInfo& info = infoOf(typeOf(effect));
    const bool isAlly = user.team == Team::Allies;
    const auto named = static_cast<Team>(effect.args.integer("target_team"));
    // The user's side and the named team settle which side gains: an enemy that names the allies
    // gives the party's state, and otherwise its own.
    if (typeOf(effect) == E::AttackUp) {
        return isAlly || named == Team::Allies ? K::AttackUp : K::EnemyAttackUp;
    }
    if (typeOf(effect) == E::DamageCut) {
        // A cut without a named team is for the user's own side. One that is counted exists only
        // for the party, so for enemies it comes to no state at all.
        const bool isCounted = effect.args.has("count");
        return named == Team::Allies || (named == Team::None && isAlly)
                   ? (isCounted ? K::CountedDamageCut : K::DamageCut)
                   : (isCounted ? K::None : K::EnemyDamageCut);
    }
    // Enemies can give the party a good one as well.
    const bool isDebuff = effect.args.has("is_debuff");
    // For these two the flag decides and not only the user: from an enemy, without "is_debuff",
    // they take the allies' state.
    const bool dependsOnSign =
        typeOf(effect) == E::AutoSlotConvert || typeOf(effect) == E::KeptSlots;
    return isAlly || (dependsOnSign && !isDebuff) ? info.allyState : info.enemyState;
}

// A change of the slot factor is one state for better and for worse, so the table can't tell which
// it is; the effect's flag does.
bool isGoodForParty(K state, const SkillEffect& effect) {
    return state == K::SlotFactorChange
               ? !effect.args.has("is_debuff")
               : infoOf(state).isGood && infoOf(state).side == StateSide::Party;
}

// States of which only one can be in force.
constexpr std::pair<K, K> kRivals[] = {
    {K::DamageCut, K::CountedDamageCut},
    {K::Evasion, K::CountedEvasion},
    {K::AutoSlotConvert, K::EnemyAutoSlotConvert},
    {K::GainedTypes, K::EnemyGainedTypes},
    {K::Burn, K::SuperBurn},
};
// Looks at each pair both ways: Burn in force keeps out SuperBurn, and the other way round. The
// same state already in force is no rival and is dealt with elsewhere.
bool hasRival(const TeamStatus& status, K state) {
    return std::ranges::any_of(kRivals, [&](const auto& pair) {
        return (state == pair.first && status.isInForce(pair.second)) ||
               (state == pair.second && status.isInForce(pair.first));
    });
}

bool canPileUp(const AbnormalState& state, const Actor& user, const SkillEffect& effect) {
    if (effect.args.integer("id", -1) == -1) {
        return false;
    }
    // A count of 0 means that nothing is piled up yet.
    if (state.pileUpCount == 0) {
        // It doesn't pile up on what an ordinary effect has given.
        return state.overwriteable ||
               (!state.isInForce() && state.coefficient < effect.args.number("coefficient"));
    }
    // There is room for a second step, and for a third only with pileupExpand. The step has to
    // come from the same skill while pileUpThisTurn is set, and has to raise the coefficient.
    const bool grows = state.pileUpCount == 1 || (state.pileupExpand && state.pileUpCount <= 3);
    return state.overwriteable ||
           (grows && state.casterSkillId == skillBehind(user, effect) && state.pileUpThisTurn &&
            state.coefficient < effect.args.number("coefficient2"));
}

// As which state another one comes: as none where something in force keeps it out.
K placeFor(const TeamStatus& status, const Actor& user, const SkillEffect& effect, K kind) {
    const AbnormalState& state = status.state(kind);
    const bool isBurn = kind == K::Burn || kind == K::SuperBurn;
    if (kind == K::None || hasRival(status, kind) || (isBurn && state.isInForce()) ||
        (typeOf(effect) == E::PileUpAttack && !canPileUp(state, user, effect))) {
        return K::None;
    }
    // Only damage by ailments has two places, so this alone may come back as another state than
    // was asked for.
    return kind == K::AilmentDamageUp ? placeForAilments(status, effect.args.integers("badstates"),
                                                         effect.args.has("force"))
                                      : kind;
}

// A state in force isn't given again, but for these.
bool mayRepeat(const AbnormalState& state, const Actor& user, const SkillEffect& effect) {
    // What users bring on themselves may always come again; Bind, Taunt and Faint only when
    // enemies give them. All else needs a state that can be overwritten, or force.
    switch (typeOf(effect)) {
    case E::OwnBind:
    case E::OwnLeaderSkillBind:
    case E::OwnSkillBind: return true;
    case E::Bind:
    case E::Taunt:
    case E::Faint:
        if (user.team == Team::Enemies) {
            return true;
        }
        break;
    default: break;
    }
    return state.overwriteable || effect.args.has("force");
}

void pileUp(const SkillEffect& effect, AbnormalState& state) {
    // The count goes 1, 3, 4 and skips 2. The first effect makes it 1, the next brings
    // coefficient2 and makes it 3, and a third gets to 4 only with pileupExpand; after that
    // nothing grows. Once pileUpThisTurn is no longer set, the count starts at 1 again.
    if (state.pileUpCount == 0 || !state.pileUpThisTurn) {
        state.pileUpCount = 1;
        state.pileUpFirst = true;
    } else if (state.pileUpCount == 1 || (state.pileUpCount == 3 && state.pileupExpand)) {
        state.coefficient = effect.args.number("coefficient2", state.coefficient);
        state.pileUpCount = state.pileUpCount == 1 ? 3 : 4;
    }
    state.pileUpThisTurn = true;
}

// Some states in force take something over from the same effect; only few are replaced by it.
bool givesWay(AbnormalState& state, const Actor& user, const SkillEffect& effect) {
    // True lets the new state take the place. The three cases before the last line have changed
    // the old state when they return false, so this isn't a mere question and mustn't be called
    // just to find out.
    const Arguments& args = effect.args;
    if (state.abnormalState == K::CountedEvasion && args.has("count") && args.has("additional")) {
        // The new count is added to what is left: 2 left and a count of 3 make 5.
        state.turn = state.left() + static_cast<int>(args.integer("count"));
        return false;
    }
    if (state.abnormalState == K::CountDown && state.casterSkillId == skillBehind(user, effect)) {
        state.consumeHpRate = static_cast<float>(
            args.number("duplicate_consume_hp_rate", static_cast<double>(state.consumeHpRate)));
        return false;
    }
    if (state.abnormalState == K::CountedSkills) {
        state.stockCount = 0;
        return false;
    }
    return typeOf(effect) == E::PileUpAttack || typeOf(effect) == E::Taunt ||
           typeOf(effect) == E::ShipBind;
}

bool isBeyondLimit(const Battle& battle, const Actor& user, const SkillEffect& effect, K state) {
    // For an ally, any state that changes slots uses up the limit, even one that isn't marked as
    // good.
    const bool isAdvantage =
        isGoodForParty(state, effect) || (user.team == Team::Allies && changesSlots(state));
    // Piling up is exempt from a full list, but not from noAdvantages.
    const bool isLimited = battle.field.status.noAdvantages ||
                           (hasAllAdvantages(battle) && typeOf(effect) != E::PileUpAttack);
    return isAdvantage && isLimited;
}

// What all allies have ready for their taps is lost.
void forgetReadiness(BattleField& field) {
    field.allies.each([](Actor& ally) {
        CharacterStatus& own = ally.status;
        own.canDemonstrateLastTapSkill = own.canDemonstrateSuperCooperation =
            own.canDemonstrateRushAttack = false;
    });
}

}  // namespace

// canSetState takes these as meant without asking about the target.
bool isAgainstAttackers(EffectType type) {
    return type == E::DamageCut || type == E::Evasion || type == E::CountedEvasion;
}

bool hasAllAdvantages(const Battle& battle) {
    const TeamStatus& status = battle.field.status;
    // An answer kept in memory goes before a new count. Otherwise the list is full only under a
    // BuffLimit, and from its value on: with 5, the fifth advantage fills it.
    return battle.memory.foundFull.value_or(status.isInForce(K::BuffLimit) &&
                                            countAdvantages(status) >=
                                                status.state(K::BuffLimit).value);
}

bool refusesAdvantages(const Battle& battle) {
    return battle.field.status.noAdvantages || hasAllAdvantages(battle);
}

// Fixes the answer for several states that come together, so that the first doesn't shut out the
// next: with a limit of 5 and four in force, two new ones both pass. The memory is first given its
// start value, and only then is the question asked. Counting anew clears the older answer, so the
// advantages are really counted; otherwise an answer that is already there is kept.
Together::Together(Battle& battle, bool countsAnew)
    : m_foundFull(battle.memory.foundFull, countsAnew ? std::nullopt : battle.memory.foundFull) {
    battle.memory.foundFull = hasAllAdvantages(battle);
}

// setState has the bonuses worked out again after one of these.
bool changesBonuses(StateKind state) {
    return state == K::SlotFavour || state == K::NoBadSlots || state == K::AttributeAndTypePlus ||
           state == K::GainedTypes || state == K::EnemyGainedTypes || state == K::ShipBind;
}

// Finds which of the two places for damage by ailments is open. Two can stand side by side only
// under DoubleDamageUp, and only for different ailments.
StateKind placeForAilments(const TeamStatus& status, const std::vector<int>& ailments,
                           bool isForced) {
    const AbnormalState& first = status.state(K::AilmentDamageUp);
    const AbnormalState& second = status.state(K::SecondAilmentDamageUp);
    // One shared ailment is enough to refuse: beside [1, 2] there is room for [3], but not for [2,
    // 3].
    const auto mayStandBeside = [&](const AbnormalState& state) {
        return status.isInForce(K::DoubleDamageUp) &&
               std::ranges::find_first_of(state.badStates, ailments) == state.badStates.end();
    };
    // With both free, the first is taken. With both in force it is the first as well, and the
    // caller then has to judge whether that one may be replaced.
    if (first.isInForce() == second.isInForce()) {
        return K::AilmentDamageUp;
    }
    // Where the first one has ended, the second stands for it.
    if (second.isInForce()) {
        return second.overwriteable || isForced ? K::SecondAilmentDamageUp
               : mayStandBeside(second)         ? K::AilmentDamageUp
                                                : K::None;
    }
    // Without DoubleDamageUp the first place is named although it is taken, so that the usual
    // rules for a repeated state apply.
    return first.overwriteable || isForced || !status.isInForce(K::DoubleDamageUp)
               ? K::AilmentDamageUp
           : mayStandBeside(first) ? K::SecondAilmentDamageUp
                                   : K::None;
}

// Leaves out the limit on advantages because the callers still need the kind when the list is
// full: the state may then strengthen the one in force, which stateOf's answer of none would hide.
StateKind stateWithoutLimit(const Battle& battle, const Actor& user, const SkillEffect& effect) {
    const BattleField& field = battle.field;
    const K state = plainStateOf(user, effect);
    const bool isImmune = state != K::None && areImmune(field, user, effect, state) &&
                          !overcomesImmunity(battle, user, effect, state);
    const bool isKeptOff = field.status.isInForce(K::PartyImmunity) &&
                           contains(field.status.state(K::PartyImmunity).badStates, state);
    return isImmune || isKeptOff ? K::None : state;
}

StateKind stateOf(const Battle& battle, const Actor& user, const SkillEffect& effect) {
    const K state = stateWithoutLimit(battle, user, effect);
    return isBeyondLimit(battle, user, effect, state) ? K::None : state;
}

bool canSetState(const Battle& battle, const Actor& user, const SkillEffect& effect,
                 const Actor& target) {
    const BattleField& field = battle.field;
    const TeamStatus& status = field.status;
    const K kind = stateWithoutLimit(battle, user, effect);
    const K place = placeFor(status, user, effect, kind);
    const CharacterAbnormalState& own = target.abnormalState;
    const AbnormalState& state = status.state(kind);
    const bool isMeant =
        isAgainstAttackers(typeOf(effect)) || Quest::isMeant(field, effect, target, user);
    // With no place, or over the limit, the one thing left to the effect is to strengthen what is
    // there.
    if (place == K::None || isBeyondLimit(battle, user, effect, kind)) {
        return isMeant && strengthensState(battle, user, effect, kind);
    }
    switch (typeOf(effect)) {
    // Cases that return here are settled by their own rule; those that break still have to pass
    // the general one at the end.
    case E::DeadlyPoison: return isMeant && own.deadlyPoisonTurns <= 0;
    case E::Guts:
        if (own.gutsTurns > 0) {
            return false;
        }
        break;
    case E::Counter:
        if (user.abnormalState.counterTurns != 0) {
            return false;
        }
        break;
    case E::BountyHead: return own.bountyHeadTurns == 0;
    case E::Formidable:
        if (own.formidableTurns != 0) {
            return false;
        }
        break;
    case E::PileUpAttack: return isMeant;
    case E::SuperCooperationBoost: return true;
    case E::SpecificIcon: return !state.isInForce();
    case E::LastTapEnhance:
        // It may come again until its coefficient has reached the highest. The small tolerance
        // keeps a rounding error from looking like room to grow.
        if (std::abs(state.coefficient - state.maxCoefficient) > 1e-6) {
            return isMeant;
        }
        break;
    default: break;
    }
    // A better critical attack is of no use to a target that lacks the potential for it.
    if ((kind == K::CriticalRate || kind == K::CriticalDamage) &&
        !owns(target, PotentialEffect::CriticalAttack)) {
        return false;
    }
    // Another place than the asked one means that the state goes beside the one in force, so the
    // rules for repeating don't matter.
    return isMeant &&
           (place != kind || !state.isInForce() || mayRepeat(state, user, effect) ||
            doublesState(battle, user, kind) || strengthensState(battle, user, effect, kind));
}

bool setState(Battle& battle, Actor& user, const SkillEffect& effect, Outcome& outcome) {
    const K kind = stateWithoutLimit(battle, user, effect);
    // Nothing new comes with what only strengthens the state in force.
    return isBeyondLimit(battle, user, effect, kind)
               ? strengthenState(battle, user, effect, kind, outcome)
               : setState(battle, user, effect, kind, outcome);
}

bool setState(Battle& battle, Actor& user, const SkillEffect& effect, StateKind kind,
              Outcome& outcome) {
    TeamStatus& status = battle.field.status;
    // Kept apart from the place, which may be none, because strengthenState has to know which
    // state was meant.
    const K given = infoOf(kind).kind;
    kind = placeFor(status, user, effect, given);
    if (kind == K::None) {
        return strengthenState(battle, user, effect, given, outcome);
    }
    AbnormalState& state = status.state(kind);
    // Asked before anything changes; the immunity that was overcome is cancelled only at the very
    // end.
    const bool isInSpite = user.team == Team::Allies && areImmune(battle.field, user, effect, kind);
    // What binds the ship adds to what is left of an older bind.
    const int turnsBefore = kind == K::ShipBind ? std::max(0, state.left()) : 0;
    // doubleState acts and doesn't only ask, so the two conditions before it have to be checked
    // first.
    const bool staysBeside = typeOf(effect) != E::PileUpAttack &&
                             // Only what held before the skill moves on.
                             !contains(battle.memory.latestSkill.begunStates, kind) &&
                             doubleState(battle, user, kind, outcome);
    // One that has moved on to stay beside the new one leaves it no turns.
    const bool isOverwritten = state.isInForce() && state.overwriteable;
    // A state in force that finds no way to make room stays, and the effect can only strengthen
    // it. givesWay comes last as it may alter the state, which mustn't happen when an earlier
    // condition has already decided.
    if (state.isInForce() && !staysBeside && !isOverwritten && !effect.args.has("force") &&
        !givesWay(state, user, effect)) {
        return strengthenState(battle, user, effect, kind, outcome);
    }
    // All but a growing pile start from an empty state, so that nothing of the old one lingers.
    // The pile keeps its count and coefficient, on which pileUp builds.
    if (isOverwritten || typeOf(effect) != E::PileUpAttack) {
        const int turnsKept = isOverwritten ? state.left() : 0;
        // One that is forced out is seen to go before the new one comes.
        const bool isForcedOut = state.isInForce() && effect.args.has("force");
        state = AbnormalState();
        state.turn = turnsKept;
        state.obliterateRequested = isForcedOut && !isOverwritten;
        state.overwriteRequested = isOverwritten;
    }
    // An overwritten state keeps the turns it had left, whatever the effect says, and so does a
    // pile that grows. A new bind of the ship for 3 turns with 2 left of the old makes 5.
    if (!isOverwritten && (state.pileUpCount == 0 || !state.pileUpThisTurn)) {
        state.turn = static_cast<int>(effect.args.integer("turn")) + turnsBefore;
    }
    state.abnormalState = kind;
    // Comes before pileUp, so that the raised coefficient of a further step isn't written over.
    fillState(battle, user, effect, state);
    if (typeOf(effect) == E::PileUpAttack) {
        pileUp(effect, state);
    }
    // Only the first step of a pile is raised or pressed; the later ones, with a count of 3 or 4,
    // are left as they are.
    const bool isPiledUp = state.pileUpCount > 1;
    if (isUnder(battle.field, user, K::BuffIncrease) && !isPiledUp) {
        raiseNewState(battle, kind);
    }
    // Settled before the other states answer, but carried out after them, so that the change of
    // the state is in the outcome before the pressure on it.
    const bool isPressed = isUnder(battle.field, user, K::Pressure) && !isPiledUp;
    if (state.isDuplication) {
        status.nextAfterAttackInfo = secondStrike(battle, user, effect);
    }
    outcome.entries.push_back(StateChange{kind});
    answerState(battle, user, kind, isOverwritten, outcome);
    if (isPressed) {
        pressNewState(battle, kind, isOverwritten, outcome);
    }
    // What follows reads or depends on the new state, so it comes only when that is in place.
    if (changesBonuses(kind)) {
        refreshBonuses(battle, outcome);
    }
    if (kind == K::NoPotentialSkills) {
        forgetReadiness(battle.field);
    }
    if (kind == K::AutoSlotConvert || kind == K::EnemyAutoSlotConvert) {
        convertSlotsByStates(battle, true, outcome);
    }
    // Only an ally's state that came in spite of an immunity uses up that immunity.
    if (isInSpite) {
        cancelsImmunity(battle, exceptionFor(kind), &outcome);
    }
    return true;
}

// Resistances pile up as parts of one state, each with its own turns and value, while the state
// itself holds their sum. Nothing is refused or replaced here; the result tells only whether there
// was none in force before.
bool addResistance(Battle& battle, const Actor& user, const SkillEffect& effect, StateKind kind,
                   int64_t percent, Outcome& outcome) {
    constexpr int64_t kMost = 999;
    AbnormalState& state = battle.field.status.state(kind);
    AbnormalState part;
    part.abnormalState = kind;
    part.isActive = true;
    part.effectType = typeOf(effect);
    part.casterTeam = user.team;
    part.turn = static_cast<int>(effect.args.integer("turn"));
    part.value = percent;
    part.versus = effect.args.has("versus");
    // Has to be read before the state is made active below.
    const bool isNew = !state.isInForce();
    state.abnormalState = kind;
    state.isActive = true;
    state.effectType = part.effectType;
    // The part is moved away here, so its effect type had to be copied before.
    state.subStates.push_back(std::move(part));
    sumUp(state);
    // Only the total is held within the bounds: 1100 becomes 999 and -1200 becomes -999, while the
    // parts keep their values for the next sum.
    state.value = std::clamp(state.value, -kMost, kMost);
    beginState(battle, kind, outcome);
    return isNew;
}

}  // namespace Quest
