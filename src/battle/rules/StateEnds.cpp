/*
 * Runs down, shortens, lengthens, cures and ends the states that lie on the two sides. The team
 * status has one place for each kind, and the countdowns by turn, wave, damage and use walk over
 * these places and hand what has run out to endState. endState blanks the place, notes the change
 * in the outcome and lets endWith undo what hangs on the kind; whether time ran out or someone
 * cured the state decides part of that. Resistances are made of parts, which are shortened one by
 * one and then summed up again. Ailments and guards of single enemies are counters and are freed
 * separately.
 */
#include "battle/rules/StateEnds.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/data/StateKinds.h"
#include "battle/passives/Bonuses.h"
#include "battle/rules/CaptainExchange.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Forms.h"
#include "battle/rules/Health.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/SlotRates.h"
#include "battle/rules/States.h"
#include "battle/special/Combination.h"

namespace Quest {
namespace {

using K = StateKind;

// Bounds the turns that undoDelay leaves an enemy, and those that lengthenState adds in one go.
constexpr int kMostStateTurns = 99;

void elapse(AbnormalState& state) {
    // Places that are empty or already over stay as they are, so turn does not sink below 0 here.
    if (state.turn <= 0) {
        return;
    }
    --state.turn;
    ++state.elapsedTurns;
    state.pileUpThisTurn = false;
    // sumUp overwrites the turn just lowered with the longest of the parts that remain. Parts
    // worth 20 for one turn and 10 for three make 30 now, and 10 for two turns afterwards.
    if (isResistance(state.abnormalState)) {
        for (AbnormalState& part : state.subStates) {
            --part.turn;
        }
        std::erase_if(state.subStates, [](const auto& part) { return !part.isInForce(); });
        sumUp(state);
    }
}

// isActive tells a state that has just run out from an empty place. Without it the countdowns
// would report an end for kinds that nobody has set.
void endIfOver(Battle& battle, AbnormalState& state, Outcome& outcome, bool isTimeUp) {
    if (!state.isInForce() && state.isActive) {
        endState(battle, state.abnormalState, outcome, isTimeUp);
    }
}

// Delayed enemies get their turns back.
void undoDelay(BattleField& field, const AbnormalState& delay) {
    field.enemies.each([&delay](Actor& enemy) {
        if (contains(delay.delayTargets, enemy.originalSlotIndex)) {
            int& turns = enemy.enemyAI.attackTurns;
            // With 5 turns of which 3 came from the delay, 2 are left. With 2 turns it would be
            // -1, so the enemy gets 1 and does not fall to zero or below.
            turns = std::clamp(turns - delay.turnAtSet, 1, kMostStateTurns);
        }
    });
}

// Resets every enemy, whether the state had changed him or not.
void restoreAttributes(BattleField& field) {
    field.enemies.each([](Actor& enemy) { enemy.parameter.changedAttribute = Attribute::None; });
}

// Whoever is of none of the four first types can't stand in a combined party.
void endCombinationWithoutTypes(Battle& battle, Outcome& outcome) {
    // Rests on the order of the types, with the first four before Freedom. One of the four as main
    // or second type is enough to stay; a second type of None does not help. endState has blanked
    // the ended state by now, so the types are read without it.
    const auto isOther = [&battle](const Actor& ally) {
        const CharacterType sub = subTypeInForce(battle.field, ally);
        return typeInForce(battle.field, ally) >= CharacterType::Freedom &&
               (sub == CharacterType::None || sub >= CharacterType::Freedom);
    };
    if (battle.field.allies.find(isOther)) {
        breakUp(battle, outcome);
    }
}

// All that goes with a state when it ends.
void endWith(Battle& battle, const AbnormalState& ended, Outcome& outcome, bool isTimeUp) {
    TeamStatus& status = battle.field.status;
    // A live place in the status, unlike the ended state, which is a copy whose own place is blank
    // already.
    AbnormalState& second = status.state(K::SecondAilmentDamageUp);
    switch (ended.abnormalState) {
    case K::Taunt: status.lockSelectTarget = -1; break;
    case K::GainedTypes:
    case K::EnemyGainedTypes:
        // The combination is broken up first, so that the bonuses are worked out for the party as
        // it stands afterwards.
        endCombinationWithoutTypes(battle, outcome);
        refreshBonuses(battle, outcome);
        break;
    case K::SlotFavour:
    case K::NoBadSlots:
    case K::ShipBind:
    case K::AttributeAndTypePlus: refreshBonuses(battle, outcome); break;
    case K::DamageOverTimeCut:
        // In its last turn it still eases what hurts then, but not once damage has used it up.
        battle.memory.healthGuard = isTimeUp && !ended.isInForce() ? ended.coefficient : 0;
        break;
    // Marks the second one as the older, in case a new AilmentDamageUp joins it later. The end of
    // DoubleDamageUp reads this mark to choose which of the two must go.
    case K::AilmentDamageUp: second.keptByAilmentDamageUp = second.isInForce(); break;
    case K::DoubleDamageUp:
        // Of the two that it has let stand side by side the older one stays.
        if (second.isInForce() && status.isInForce(K::AilmentDamageUp)) {
            endState(battle,
                     second.keptByAilmentDamageUp ? K::AilmentDamageUp : K::SecondAilmentDamageUp,
                     outcome, isTimeUp);
        }
        break;
    case K::StockedHealing: {
        double share = ended.storedAmount;
        loseStockedHealing(status, share);
        break;
    }
    case K::CureSlotToDamage: status.cureSlotConversionAmount = 0; break;
    case K::Burn: status.burnTapPerfectCount = 0; break;
    case K::SpecifiedTurn:
        // Only when its time has run out does the stored content move on to take effect; a cured
        // state just loses it. The flag is set on the fresh state that endState has put in this
        // place, so it outlasts the end.
        if (isTimeUp) {
            status.specifiedTurnAffectInfo = status.specifiedTurnInfo;
            status.specifiedTurnBuff = true;
            status.state(K::SpecifiedTurn).specifiedTurnBuffEnded = true;
        }
        status.specifiedTurnInfo.clear();
        break;
    case K::TurnDamageMap:
        status.mapAfterAttackWaveStartEffects.clear();
        status.mapAfterAttackTurnEndEffects.clear();
        break;
    case K::EnemyAttributeChange: restoreAttributes(battle.field); break;
    case K::ChainCarryOver: status.chainEffectToTheNextTurnInfo = AbnormalState(); break;
    case K::SuperCooperationBoost: status.superCoopBoostLevels.clear(); break;
    case K::CaptainExchange: returnCaptain(battle, outcome); break;
    default: break;
    }
    if (ended.isDuplication) {
        status.nextAfterAttackInfo = AbnormalState();
    }
}

// States about slots belong to the side that has set them.
bool belongsToCaster(K kind) {
    return changesSlots(kind) || kind == K::PartyImmunity;
}

// None asks for either side. Any side but Party counts as the enemies', so kinds for all enemies
// and for a single one are both found.
bool liesOn(Team team, const StateInfo& info) {
    return team == Team::None || (info.side == StateSide::Party) == (team == Team::Allies);
}

// Who has set a state may guard it against the other side. From allies that keeps only slots: what
// enemies have made of them, and which come less often for the party's good.
bool isGuarded(const AbnormalState& state, Team side, Team by) {
    const K kind = state.abnormalState;
    // These two hurt the party whoever has set them, so they are guarded only where they would
    // count as bad for enemies.
    const bool isSuited = kind == K::OwnSlotRateDown || kind == K::LosingSlotRateUp;
    const bool isRarer =
        isSuited ||
        std::ranges::find(SLOT_RATE_STATES, kind, &SlotRateStates::down) != SLOT_RATE_STATES.end();
    const bool keepsFromAllies =
        side == Team::Enemies ? isRarer
                              : !isSuited && (changesSlots(kind) || kind == K::SlotFactorChange);
    // Without versus nothing is guarded. When allies do the curing, keepsFromAllies decides.
    // Otherwise whatever is bad for enemies is guarded, but of what is bad for the party only the
    // kinds that belong to their caster.
    return state.versus &&
           (by == Team::Allies ? keepsFromAllies : side == Team::Enemies || belongsToCaster(kind));
}

// Gathers the kinds before any of them ends, so that cure can change the places while it goes
// through the list. Resistances and counters are left out because cure handles them by their parts
// and by enemy.
std::vector<K> curableStates(const Battle& battle, Team side, Team by, Team on) {
    std::vector<K> curable;
    for (const StateInfo& info : STATES) {
        const AbnormalState& state = battle.field.status.state(info.kind);
        if (info.kind != K::None && info.kind != K::TurnDamageMap && state.isInForce() &&
            !isResistance(info.kind) && !counterOf(info.kind) && isBadFor(side, state) &&
            liesOn(on, info) && !state.ignoreObliterate && !isGuarded(state, side, by)) {
            curable.push_back(info.kind);
        }
    }
    return curable;
}

std::vector<Counter> curableCounters(Team side) {
    // Counters sit on enemies, so those bad for the party are the ones that help an enemy, and
    // those bad for enemies are their ailments.
    return side == Team::Allies ? std::vector{Counter::Guts, Counter::Strike, Counter::Barrier}
                                : std::vector{Counter::DeadlyPoison, Counter::Charm,
                                              Counter::EnemyParalysis, Counter::CharmLock};
}

// Who has changed his form for the time of the state keeps it as long.
void keepForms(BattleField& field, const AbnormalState& state) {
    // Only these two kinds carry a form along when they are lengthened.
    if (state.abnormalState != K::AttackUp && state.abnormalState != K::SlotFactorUp) {
        return;
    }
    field.allies.each([&](Actor& ally) {
        CharacterForm& own = ally.uniqueAbnormalState;
        if (own.transformType == static_cast<int>(EffectType::Transform) &&
            own.transformTurns > 0 && affects(field, state, ally)) {
            // A form is never cut short: with 5 turns left and a state of 3 it keeps its 5.
            own.transformTurns = std::max(own.transformTurns, state.left());
        }
    });
}

// Those that come on top of another of their kind.
bool isDoubled(K kind) {
    // canLengthen refuses these kinds.
    return kind == K::SecondAttackUp || kind == K::SecondAttributeInfluence ||
           kind == K::SecondSlotFactorUp;
}

// What makes enemies weaker is good for the party, and the other way round.
bool isPartBadFor(Team side, const AbnormalState& part) {
    // A part worth 0 counts as bad for both sides, so a cure for either one removes it.
    return side == Team::Allies ? part.value >= 0 : part.value <= 0;
}

}  // namespace

// Goes by the order of the kinds: whatever is declared between these two is treated as made of
// parts.
bool isResistance(StateKind kind) {
    return kind >= K::TypeResistanceFight && kind <= K::AttributeResistanceIntellect;
}

// The whole lasts as long as its longest part and is worth the sum: 20 for three turns and -5 for
// one make 15 for three. Without parts both are 0, which lets endIfOver end the state.
void sumUp(AbnormalState& state) {
    state.turn = 0;
    state.value = 0;
    for (const AbnormalState& part : state.subStates) {
        state.turn = std::max(state.turn, part.left());
        state.value += part.value;
    }
}

// One bad part is enough to list a kind, even if the sum of its parts favours the side.
std::vector<StateKind> resistancesBadFor(Team side, const TeamStatus& status) {
    std::vector<K> found;
    for (const StateInfo& info : STATES) {
        const std::vector<AbnormalState>& parts = status.state(info.kind).subStates;
        if (isResistance(info.kind) && std::ranges::any_of(parts, [side](const auto& part) {
                return isPartBadFor(side, part);
            })) {
            found.push_back(info.kind);
        }
    }
    return found;
}

// Touches only the parts that are bad for the side; the others keep their turns. With turns at 0
// the bad parts go at once. If no part is left, the state ends as a cured one, not as one whose
// time is up.
void shortenParts(Battle& battle, Team side, StateKind kind, int turns, Outcome& outcome) {
    AbnormalState& state = battle.field.status.state(kind);
    for (AbnormalState& part : state.subStates) {
        if (isPartBadFor(side, part)) {
            part.turn = turns > 0 ? part.turn - turns : 0;
        }
    }
    std::erase_if(state.subStates, [](const auto& part) { return !part.isInForce(); });
    sumUp(state);
    endIfOver(battle, state, outcome, false);
}

// The one way in which a single state ends with its consequences. Calling it again for the same
// kind does nothing, which matters because the end of one state can end another that a caller
// still has on its list.
void endState(Battle& battle, StateKind kind, Outcome& outcome, bool isTimeUp) {
    AbnormalState& state = battle.field.status.state(kind);
    if (!state.isActive && !state.isInForce()) {
        return;
    }
    // Must come before the place is blanked, since the targets and the added turns are stored
    // there. When the time is up, the enemies have already waited those turns and get none back.
    if (kind == K::Delay && !isTimeUp) {
        undoDelay(battle.field, state);
    }
    // Blanked before endWith runs, so that bonuses, types and forms are worked out without the
    // state. The reference now shows the fresh state, on which the request below is set.
    AbnormalState ended = std::exchange(state, AbnormalState());
    ended.abnormalState = kind;
    state.obliterateRequested = !isTimeUp;
    outcome.entries.push_back(StateChange{kind, nullptr, false});
    endWith(battle, ended, outcome, isTimeUp);
    // Forms tied to the state go with it only when it is taken away early.
    if (!isTimeUp && ended.obliterateLinkTransform) {
        endFormsOf(battle, kind, outcome);
    }
}

bool shortenState(Battle& battle, StateKind kind, int turns, Outcome& outcome) {
    AbnormalState& state = battle.field.status.state(kind);
    if (!state.isInForce()) {
        return false;
    }
    // remainingCount is the one that counts unless it is -1. With 5 left and 2 to take, 3 remain;
    // with 2 left, or with turns at 0, the state ends.
    int& left = state.remainingCount != -1 ? state.remainingCount : state.turn;
    if (turns > 0 && left > turns) {
        left -= turns;
        state.decreaseRequested = true;
    } else {
        endState(battle, kind, outcome);
    }
    return true;
}

// The order of the checks matters: the two kinds that are bad for the party in any case come
// before the question of who has set the state. A slot state without a caster's team is bad for
// nobody.
bool isBadFor(Team side, const AbnormalState& state) {
    const StateInfo& info = infoOf(state.abnormalState);
    // These are bad for the party, whoever has set them.
    if (side == Team::Allies &&
        (info.kind == K::OwnSlotRateDown || info.kind == K::LosingSlotRateUp)) {
        return true;
    }
    if (belongsToCaster(info.kind)) {
        return state.casterTeam != Team::None && state.casterTeam != side;
    }
    if (info.kind == K::SlotFactorChange) {
        return state.isDebuff == (side == Team::Allies);
    }
    // Two separate flags, so a kind may be bad for neither side.
    return side == Team::Allies ? info.isBad : info.isGood;
}

int countAdvantages(const TeamStatus& status) {
    return static_cast<int>(std::ranges::count_if(STATES, [&status](const StateInfo& info) {
        const AbnormalState& state = status.state(info.kind);
        // An exchange of captains made by allies counts as well, even if isBadFor does not call it
        // bad for enemies.
        const bool isNewCaptain =
            info.kind == K::CaptainExchange && state.casterTeam == Team::Allies;
        return info.side == StateSide::Party && state.isInForce() &&
               (isNewCaptain || isBadFor(Team::Enemies, state));
    }));
}

// In the states left out here turn is a count of uses or just held at 1, so adding turns to it
// would give them a wrong meaning.
bool countsTurns(const AbnormalState& state) {
    return state.hpCondition <= 0 && state.abnormalState != K::CountedEvasion &&
           state.abnormalState != K::CountedSkills && state.abnormalState != K::StoredLastTap &&
           state.abnormalState != K::CountedDamageCut;
}

bool canLengthen(const AbnormalState& state) {
    return state.isInForce() && countsTurns(state) && !isDoubled(state.abnormalState);
}

bool lengthenState(Battle& battle, StateKind kind, int turns) {
    AbnormalState& state = battle.field.status.state(kind);
    if (!canLengthen(state) || turns <= 0) {
        return false;
    }
    // Both counters grow, but a remainingCount of -1 stays, as it means unused: turn 3 with 2 more
    // becomes 5. At most 99 are added at once.
    for (int* const left : {&state.turn, &state.remainingCount}) {
        *left += *left == -1 ? 0 : std::min(kMostStateTurns, turns);
    }
    state.extendTurnRequested = true;
    // Comes after the counters have grown, since the forms take over the new number of turns left.
    keepForms(battle.field, state);
    return true;
}

void cure(Battle& battle, Team side, Team by, Outcome& outcome, Team on) {
    for (const K kind : curableStates(battle, side, by, on)) {
        // Copied first, because endState blanks the place and noteLostCountDown needs what was in
        // it.
        const AbnormalState ended = battle.field.status.state(kind);
        endState(battle, kind, outcome);
        if (kind == K::CountDown && by == Team::Enemies) {
            noteLostCountDown(battle, ended);
        }
    }
    TeamStatus& party = battle.field.status;
    if (side == Team::Enemies && on != Team::Enemies && !party.nextTurnAffectReady &&
        !isPutOffToNextTurn(party)) {
        // What was put off goes with the state that has put it off.
        party.nextTurnInfo.clear();
        party.nextTurnAffectInfo.clear();
    }
    // Counters and resistances belong to the enemies, so a cure limited to the allies' side stops
    // here.
    if (on == Team::Allies) {
        return;
    }
    battle.field.enemies.each([&](Actor& enemy) {
        for (const Counter counter : curableCounters(side)) {
            free(battle, enemy, counter, outcome);
        }
    });
    for (const K kind : resistancesBadFor(side, battle.field.status)) {
        shortenParts(battle, side, kind, 0, outcome);
    }
}

// Asks the same lists as cure, without changing anything, and has to follow when cure learns to
// take away more. Effects put off to the next turn are cleared by cure but give no reason for one
// here.
bool canCure(const Battle& battle, Team side, Team by, Team on) {
    // Hunger goes with the rest, but is no reason by itself.
    if (std::ranges::any_of(curableStates(battle, side, by, on),
                            [](K kind) { return kind != K::Hunger; })) {
        return true;
    }
    const auto suffers = [side](const Actor& enemy) {
        return std::ranges::any_of(curableCounters(side), [&enemy](Counter counter) {
            return turnsOf(enemy, counter) > 0;
        });
    };
    return on != Team::Allies && (battle.field.enemies.find(suffers) ||
                                  !resistancesBadFor(side, battle.field.status).empty());
}

// Ends only states that were set on their own caster and that reach this enemy; those that others
// have set stay.
void endOwnStates(Battle& battle, const Actor& enemy, Outcome& outcome) {
    for (const StateInfo& info : STATES) {
        const AbnormalState& state = battle.field.status.state(info.kind);
        if (info.side == StateSide::Enemies && state.isInForce() && state.whom.targetSelf &&
            affects(battle.field, state, enemy)) {
            endState(battle, info.kind, outcome);
        }
    }
}

void forgetDelayed(Battle& battle, const Actor& enemy, Outcome& outcome, bool isItsTurn) {
    AbnormalState& delay = battle.field.status.state(K::Delay);
    // Nothing is worked out anew if the enemy was not delayed, so the state keeps its turns.
    if (std::erase(delay.delayTargets, enemy.originalSlotIndex) == 0) {
        return;
    }
    // Amid the enemies' turn the others have counted that turn already, and the state has not.
    const int uncounted = battle.turn == Team::Enemies;
    // The state now lasts as long as the slowest of the others. With 2 and 4 turns left, it gets 5
    // amid the enemies' turn and 4 otherwise. With nobody left it is 0, and the state ends as run
    // out, without giving turns back.
    int longest = 0;
    battle.field.enemies.each([&](const Actor& other) {
        if (contains(delay.delayTargets, other.originalSlotIndex)) {
            longest = std::max(longest, other.enemyAI.attackTurns + uncounted);
        }
    });
    // As its turn begins, not all of the others have counted theirs.
    delay.turn = isItsTurn ? std::min(delay.turn, longest) : longest;
    endIfOver(battle, delay, outcome, true);
}

void countDownStates(Battle& battle, Outcome& outcome) {
    for (const StateInfo& info : STATES) {
        AbnormalState& state = battle.field.status.state(info.kind);
        // These are counted by wave, damage or use, or in some way other than by the plain turn,
        // and would end too early if they also lost a turn here.
        const bool countsOtherwise = info.kind == K::Hunger || info.kind == K::CountedEvasion ||
                                     info.kind == K::CountedDamageCut ||
                                     info.kind == K::CountDown || info.kind == K::CountedSkills ||
                                     state.isBattle || state.hpCondition > 0 ||
                                     (info.kind == K::StoredLastTap && state.turnFrozen);
        // These wait while the party's attack still goes on, or will go on after a resume.
        const bool waits =
            battle.marks.firstAttackRequested && (info.isBad || info.kind == K::SpecifiedTurn);
        if (info.kind != K::None && !countsOtherwise && !waits) {
            elapse(state);
            endIfOver(battle, state, outcome, true);
        }
    }
}

void countDownWaveStates(Battle& battle, Outcome& outcome) {
    for (const StateInfo& info : STATES) {
        AbnormalState& state = battle.field.status.state(info.kind);
        // For these turn means waves. CountDown is passed over even if it is marked so.
        if (state.isBattle && info.kind != K::CountDown) {
            elapse(state);
            endIfOver(battle, state, outcome, true);
        }
    }
}

void countDownByDamage(Battle& battle, int64_t damage, Outcome& outcome) {
    for (const StateInfo& info : STATES) {
        AbnormalState& state = battle.field.status.state(info.kind);
        if (state.hpCondition > 0) {
            state.hpCondition = std::max<int64_t>(0, state.hpCondition - damage);
            // Ended directly, because turn still stands at 1 and endIfOver would take the state to
            // be in force. With 1000 left, damage of 300 leaves 700, and 1200 brings it to 0, not
            // below.
            if (state.hpCondition == 0) {
                endState(battle, info.kind, outcome, true);
                // The state is seen to burst all the same.
                state.obliterateRequested = true;
            }
        }
    }
}

void countDownByHits(Battle& battle, Outcome& outcome) {
    const auto count = [&](K kind, bool AbnormalState::*wasUsed) {
        AbnormalState& state = battle.field.status.state(kind);
        // The mark is cleared as it is read, so several uses between two calls cost one count, and
        // no use costs none.
        if (state.isInForce() && std::exchange(state.*wasUsed, false)) {
            elapse(state);
            endIfOver(battle, state, outcome, true);
        }
    };
    count(K::CountedEvasion, &AbnormalState::untilGiveDamageUsed);
    count(K::CountedDamageCut, &AbnormalState::damageReductionUsed);
}

void clearEnemyStates(Battle& battle) {
    for (const StateInfo& info : STATES) {
        if (info.side == StateSide::Enemies || info.side == StateSide::Enemy) {
            // Overwritten without endState, so nothing is noted in an outcome and endWith does not
            // run for these kinds.
            battle.field.status.state(info.kind) = AbnormalState();
        }
    }
    // Takes up what free reports, and is dropped at the end.
    Outcome unseen;
    battle.field.enemies.each([&](Actor& enemy) {
        for (const Counter counter :
             {Counter::DeadlyPoison, Counter::Strike, Counter::Guts, Counter::Barrier,
              Counter::Charm, Counter::EnemyParalysis, Counter::CharmLock}) {
            free(battle, enemy, counter, unseen);
        }
        // Who has come as a formidable one is so from now on.
        enemy.abnormalState.formidableTurns =
            std::exchange(enemy.abnormalState.formidableFlag, false) ? 1 : 0;
    });
}

// Unlike the clearing of enemy states this goes through endState, so each state that was there is
// noted in the outcome and ends as if cured, along with forms tied to it.
void clearPartyStates(Battle& battle, Outcome& outcome) {
    for (const StateInfo& info : STATES) {
        // The uses that are left of all skills outlive a fall.
        if (info.side == StateSide::Party && info.kind != K::CountedSkills) {
            endState(battle, info.kind, outcome);
        }
    }
    // Reset after the loop, so that anything the endings have written there goes too.
    part<TeamPlans>(battle.field.status) = {};
}

}  // namespace Quest
