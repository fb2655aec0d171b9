/*
 * Carries out skill effects that give, lengthen, shorten or end states, for single states as well
 * as for all that is bad for a side. Where a handler looks at run.isAsked, a set flag means that
 * it only tells whether the effect would achieve something; otherwise it changes the battle and
 * reports through run.outcome. Curing a whole side goes through cureSide(), while lists of states
 * go through cancelEach() and extendEach(). A state may sit in the shared status or with the
 * enemies themselves, and cancelOne() covers both. isPrevented() has to be asked before anything
 * is taken, and it uses up a captain's protection when it says yes.
 */
#include <algorithm>
#include <array>
#include <utility>

#include "battle/data/ConditionTypes.h"
#include "battle/data/Contains.h"
#include "battle/data/PassiveEffects.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/StateSkills.h"
#include "battle/rules/Counters.h"
#include "battle/rules/FirstForms.h"
#include "battle/rules/Forms.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/NewState.h"
#include "battle/rules/SkillUses.h"
#include "battle/rules/StateContent.h"
#include "battle/rules/StateEnds.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/skills/Reach.h"
#include "battle/skills/StateLists.h"
#include "battle/special/Fortress.h"

namespace Quest {
namespace {

// ---- all that is bad for a side ----

constexpr std::array kHindrances{
    Counter::Bind,    Counter::LeaderSkillBind, Counter::SkillBind,   Counter::MemberSkillBind,
    Counter::Silence, Counter::Paralysis,       Counter::DisabledSlot};

// Slots that a side's skills have tied.
std::vector<Counter> tiedSlots(const Actor& ally, Team by) {
    const CharacterAbnormalState& own = ally.abnormalState;
    const auto side = static_cast<int>(by);
    std::vector<Counter> counters;
    if (own.chanceSlotKeepTurns > 0 && own.chanceSlotKeepTeamValue == side) {
        counters.push_back(Counter::KeptSlot);
    }
    // This value holds the side in its tens, so 10 to 19 all mean side 1, while the one above
    // holds the side alone.
    if (own.tapTimingLockSlotTurns > 0 && own.tapTimingLockSlotTeamValue / 10 == side) {
        counters.push_back(Counter::LockedSlot);
    }
    return counters;
}

// What allies keep themselves that is bad for the side.
bool freeAllies(EffectRun& run, Team side) {
    // The side is the one to be relieved, so it is the slots tied by the other side that are
    // freed. The hindrances are added only for the party, since they trouble the allies
    // themselves.
    bool isAny = false;
    run.field.allies.each([&](Actor& ally) {
        std::vector<Counter> counters = tiedSlots(ally, otherTeam(side));
        if (side == Team::Allies) {
            counters.insert(counters.end(), kHindrances.begin(), kHindrances.end());
        }
        for (const Counter counter : counters) {
            if (turnsOf(ally, counter) > 0) {
                // Noted before the check of isAsked, so that the question and the real run give
                // the same answer.
                isAny = true;
                if (!run.isAsked) {
                    free(run.battle, ally, counter, run.outcome);
                }
            }
        }
    });
    return isAny;
}

bool endExceed(EffectRun& run) {
    ExceedEffects& party = run.status;
    // The effect must name obliterate_exceed, and there must be attributes or types to clear.
    // Triggered types are cleared along with them but are no reason by themselves.
    const bool isAny = run.arguments.has("obliterate_exceed") &&
                       !(party.exceedAttributes.empty() && party.exceedTypes.empty());
    if (isAny && !run.isAsked) {
        party.exceedAttributes.clear();
        party.exceedTypes.clear();
        party.triggeredExceedTypes.clear();
    }
    return isAny;
}

// Whether his skill makes something of what he has saved up.
bool usesStocks(const Actor& ally) {
    using E = EffectType;
    using C = SkillConditionType;
    constexpr std::array kEffects{
        E::RevengeDamage,     E::LastTurnDamage,          E::DamageByWait,
        E::FixedDamageByWait, E::OverHealDamage,          E::OverkillDamage,
        E::StockedDamage,     E::StockedAdditionalDamage, E::KeepState};
    constexpr std::array kConditions{C::GotSlots, C::Uses, C::Stock, C::ShortenedTurns};
    const auto isAmong = [](const auto& kinds) {
        // The inner function holds the list by reference, so the list has to outlive it, as both
        // arrays here do.
        return [&kinds](const auto& entry) {
            return std::ranges::any_of(
                kinds, [&entry](auto kind) { return static_cast<int>(kind) == entry.type; });
        };
    };
    // All three stages are searched, and one fitting effect or condition in any of them is enough.
    return ally.hasSkill && std::ranges::any_of(std::array{1, 2, 3}, [&](int stage) {
               return std::ranges::any_of(effectsOf(ally.skill, stage), isAmong(kEffects)) ||
                      std::ranges::any_of(conditionsOf(ally.skill, stage), isAmong(kConditions));
           });
}

// Only a SuperCancel from the enemies' side touches the savings; the party's own leaves them
// alone.
bool takesStocks(const EffectRun& run) {
    return !run.isAllys() && run.type() == EffectType::SuperCancel;
}

bool hasStocks(const EffectRun& run) {
    return run.field.allies.find([](const Actor& ally) {
        return usesStocks(ally) || ally.skill.keptAbnormalState.isInForce();
    });
}

// What allies have saved up for later blows.
void emptyStocks(EffectRun& run) {
    TeamStatus& party = run.status;
    party.damageSinceAttack = party.damageSinceAfterAttack = 0;
    party.lastTurnDamage = party.lastTurnOverkill = 0;
    run.field.allies.each([&run](Actor& ally) {
        // The cue is only for those whose skill makes use of savings, but the counters below are
        // cleared for the others too.
        if (usesStocks(ally)) {
            run.outcome.entries.push_back(Cue{CueKind::StocksCleared, &ally});
        }
        forgetSavings(ally);
        ally.abnormalState.stockedCount = 0;
        ally.skill.usedSkillCount = ally.skill.usedAllySkillCount = 0;
    });
}

// Nobody can take the form that a captain has taken to save the party, nor the one in which
// somebody has begun the battle.
bool canLoseForm(const Battle& battle, const Actor& ally) {
    const CharacterForm& form = ally.uniqueAbnormalState;
    return form.transformTurns > 0 && !form.transformResistsCure && !firstFormOf(battle, ally);
}

// Forms and the fortress, which go with the party's good states.
void endForms(EffectRun& run) {
    run.field.allies.each([&run](Actor& ally) {
        if (canLoseForm(run.battle, ally)) {
            // takeForm() is handed no turns, so the zero has to be on the ally before the call.
            ally.uniqueAbnormalState.transformTurns = 0;
            takeForm(run.battle, ally, run.outcome);
        }
    });
    if (run.status.fortressActive) {
        fallFortress(run.battle, run.outcome);
    }
}

// Whether endForms() is reason enough for the skill.
bool hasForms(const EffectRun& run) {
    // Only a form from GenericTransform is a reason here. endForms() is less strict and ends every
    // form that canLoseForm() allows, once the skill is used.
    return run.status.fortressActive || run.field.allies.find([&run](const Actor& ally) {
        return canLoseForm(run.battle, ally) && ally.uniqueAbnormalState.transformType ==
                                                    static_cast<int>(EffectType::GenericTransform);
    });
}

// The side is the one that gains. For the enemies this means that the party loses its good states,
// which is why forms and fortress go only then. The target_team narrows down on whom states are
// touched, and Enemies leaves the allies out.
bool cureSide(EffectRun& run, Team side) {
    const auto on = static_cast<Team>(run.arguments.integer("target_team"));
    // Both calls act at once unless the run is only asked, so their results have to be kept for
    // the answer and for the refresh at the end.
    const bool freesAllies = on != Team::Enemies && freeAllies(run, side);
    const bool endsExceed = endExceed(run);
    const bool takesForms = side == Team::Enemies && on != Team::Enemies;
    if (run.isAsked) {
        return freesAllies || endsExceed || (takesForms && hasForms(run)) ||
               canCure(run.battle, side, run.user.team, on);
    }
    if (takesForms) {
        endForms(run);
    }
    cure(run.battle, side, run.user.team, run.outcome, on);
    // Comes last, so that the bonuses are worked out from what is left after all the changes.
    if (freesAllies || endsExceed) {
        refreshBonuses(run.battle, run.outcome);
    }
    // A real run counts as done even if there was nothing to cure; only the question tells the
    // difference.
    return true;
}

// Some captains keep the party's good states from being taken, so often in a battle.
bool isPrevented(EffectRun& run) {
    // Nobody is prepared for what somebody leaves as he falls.
    const bool isFalling =
        !run.user.isStanding() && run.user.status.actionState != ActionState::DyingActs;
    // These cases return before any captain is looked at, so a mere question, a skill of the party
    // or an effect without a target costs no protection.
    if (run.isAllys() || run.isAsked || isFalling ||
        !findsTarget(run.battle, run.user, run.effect)) {
        return false;
    }
    bool isPrevented = false;
    run.field.allies.each([&](Actor& captain) {
        const CharacterAbnormalState& own = captain.abnormalState;
        // each() goes on to the remaining allies after a return, so the flag has to turn them
        // away. Otherwise several captains would pay for the same skill.
        if (isPrevented || !captain.leaderSkillEnabled || !captain.hasCaptainMark() ||
            captain.isBlownAway() || own.leaderSkillBindTurns > 0) {
            return;
        }
        for (const SkillEffect& effect : captain.leaderSkill.effects) {
            // With a limit of 2 the captain steps in at counts 0 and 1 and no longer at 2. Against
            // a SuperCancel his effect must also have is_approval_super.
            if (effect.is(CaptainEffect::KeepStates) &&
                effect.args.integer("limit") > captain.leaderSkill.obliterateCancelValue &&
                (run.type() != EffectType::SuperCancel || effect.args.has("is_approval_super"))) {
                ++captain.leaderSkill.obliterateCancelValue;
                run.outcome.entries.push_back(Acted{&captain, SkillKind::Captain});
                run.outcome.entries.push_back(Cue{CueKind::CancelPrevented, &captain});
                isPrevented = true;
                return;
            }
        }
    });
    return isPrevented;
}

// ---- single states ----

// What characters keep themselves goes by the same numbers.
struct OwnedState {
    StateKind kind;
    Counter counter;
};
// Only these kinds are also looked for on the enemies themselves. shortenOwned() finds nothing for
// any other.
constexpr std::array kOwned{
    OwnedState{StateKind::DeadlyPoison, Counter::DeadlyPoison},
    OwnedState{StateKind::EnemyGuts, Counter::Guts},
    OwnedState{StateKind::Counter, Counter::Strike},
    OwnedState{StateKind::ComboBarrier, Counter::Barrier},
    OwnedState{StateKind::Charm, Counter::Charm},
    OwnedState{StateKind::CharmLock, Counter::CharmLock},
    OwnedState{StateKind::EnemyParalysis, Counter::EnemyParalysis},
};

bool shortenOwned(EffectRun& run, StateKind kind, int turns) {
    const auto owned = std::ranges::find(kOwned, kind, &OwnedState::kind);
    bool isAny = false;
    run.field.enemies.each([&](Actor& enemy) {
        // A kind missing from the table is no error: each enemy is passed over and the answer is
        // false. This check also keeps owned from being read at the end of the table.
        if (owned == kOwned.end() || !run.means(enemy) || turnsOf(enemy, owned->counter) <= 0) {
            return;
        }
        isAny = true;
        if (!run.isAsked) {
            relieve(run.battle, enemy, owned->counter, turns, run.outcome);
        }
    });
    return isAny;
}

// It takes from the enemies all that they have given themselves, also what counts no turns.
bool takesAll(const EffectRun& run) {
    return run.type() == EffectType::CancelEnemyAdvantages;
}

// Captains may take off more turns of the party's own states.
int turnsTaken(const EffectRun& run, StateKind kind, int turns, Outcome* outcome) {
    // An effect that takes all enemy advantages does not count as aimed at the enemies here,
    // whatever its target_team says, so captains can add to it.
    const bool isForEnemies =
        !takesAll(run) && run.arguments.integer("target_team") == static_cast<int>(Team::Enemies);
    // More turns come off only for an ally in the party's own skill. In all other cases the turns
    // pass through unchanged.
    return run.isAllys() && run.battle.memory.isInOwnSkill() && !isForEnemies
               ? turnsCured(run.battle, run.user, kind, turns, outcome)
               : turns;
}

// Takes turns off a state, or ends it.
bool cancelOne(EffectRun& run, StateKind kind, int turns) {
    // The part of the damage over turns that comes on top.
    if (kind == StateKind::DoubleTurnDamage) {
        // It has no turns to take by itself, so they come off TurnDamage, and only if that has its
        // duplication flag.
        return run.status.state(StateKind::TurnDamage).isDuplication &&
               cancelOne(run, StateKind::TurnDamage, turns);
    }
    const AbnormalState& state = run.status.state(kind);
    // Spared are states that resist, states marked versus when the enemies cancel, and
    // CountedSkills in any case. States that count no turns are spared only if turns are to come
    // off: with 0 turns they can be ended, and takesAll() overrides it as well.
    const bool isSpared = state.ignoreObliterate || (!run.isAllys() && state.versus) ||
                          (turns > 0 && !countsTurns(state) && !takesAll(run)) ||
                          kind == StateKind::CountedSkills;
    if (isSpared) {
        return false;
    }
    // The outcome is handed on only if a shared state is really about to lose turns, so that
    // asking reports nothing.
    const bool isSeen = !run.isAsked && state.isInForce();
    const int taken = turnsTaken(run, kind, turns, isSeen ? &run.outcome : nullptr);
    const bool isOwned = shortenOwned(run, kind, taken);
    if (!run.isAsked && state.isInForce()) {
        // The state is a reference to the live entry, which shortenState() changes. What a lost
        // countdown was like has to be copied before that.
        const AbnormalState before = state;
        shortenState(run.battle, kind, taken, run.outcome);
        if (kind == StateKind::CountDown && !run.isAllys() && !state.isInForce()) {
            noteLostCountDown(run.battle, before);
        }
        return true;
    }
    // Reached when only asked, or when the shared status has no such state. Then turns taken from
    // an enemy's own counter still count as success.
    return isOwned || state.isInForce();
}

bool cancelEach(EffectRun& run, const std::vector<StateKind>& states) {
    bool isAny = false;
    for (const StateKind kind : states) {
        // This does not stop at the first success, so each state in the list gets its turn. A
        // plain || with the result in front would skip the rest.
        isAny |= cancelOne(run, kind, run.turns());
    }
    return isAny;
}

bool extendEach(EffectRun& run, const std::vector<StateKind>& states) {
    const int turns = run.turns();
    bool isLonger = false;
    for (const StateKind kind : states) {
        // When asked, it is only checked whether the state could be lengthened, and nothing is
        // changed.
        isLonger |= run.isAsked ? canLengthen(run.status.state(kind))
                                : lengthenState(run.battle, kind, turns);
    }
    return isLonger;
}

}  // namespace

bool giveState(EffectRun& run) {
    if (!run.isAsked) {
        return setState(run.battle, run.user, run.effect, run.outcome);
    }
    // Further evasions come on top of those that are left.
    if (run.type() == EffectType::CountedEvasion && run.arguments.has("additional") &&
        run.status.isInForce(StateKind::CountedEvasion) &&
        stateOf(run.battle, run.user, run.effect) != StateKind::None) {
        // Without this the question goes on to canSetState(), which is about setting the state and
        // not about adding to one in force.
        return true;
    }
    const auto fits = [&run](const Actor& actor) {
        return run.means(actor) && actor.isStanding() &&
               canSetState(run.battle, run.user, run.effect, actor);
    };
    // Stocked additional damage is worth nothing while the user has stocked none, however many
    // targets fit.
    const bool isWorthAnything =
        run.type() != EffectType::StockedAdditionalDamage || run.user.status.totalStockDamage > 0;
    // Who stands on the other side has nothing to do with it, unless it names whose attacks it is
    // for.
    const StateSide side = infoOf(stateWithoutLimit(run.battle, run.user, run.effect)).side;
    // A state for the enemies needs a fitting enemy, and one for any other side needs a fitting
    // ally. For effects against attackers one on either side will do.
    const bool isOnEnemies = side == StateSide::Enemies || side == StateSide::Enemy;
    const bool isOnBoth = isAgainstAttackers(run.type());
    return isWorthAnything && (((isOnBoth || !isOnEnemies) && run.field.allies.find(fits)) ||
                               ((isOnBoth || isOnEnemies) && run.field.enemies.find(fits)));
}

// Its first step comes at once, and for nothing. Used again, it only gets dearer.
bool startCountDown(EffectRun& run) {
    const bool isSet = giveState(run);
    if (isSet && !run.isAsked) {
        takeCountDownStep(run.battle, run.outcome);
    }
    const AbnormalState& state = run.status.state(StateKind::CountDown);
    // Even if nothing new was set, the use succeeds while the countdown in force comes from this
    // same skill. When asked, only the answer of giveState() counts.
    return isSet || (!run.isAsked && state.isInForce() &&
                     state.casterSkillId == skillBehind(run.user, run.effect));
}

bool giveGuts(EffectRun& run) {
    // Enemies keep guts in a counter of their own, not in the shared status as the party does. The
    // turns are written first, before the state is noted and begun.
    if (!run.isAllys()) {
        if (!run.isAsked) {
            run.user.abnormalState.gutsTurns = run.turns();
            noteEnemysState(run.battle, StateKind::EnemyGuts);
            beginState(run.battle, StateKind::EnemyGuts, run.outcome, &run.user);
        }
        return true;
    }
    // The question looks only at whether the party already has guts, and not at the condition that
    // the real run needs.
    if (run.isAsked) {
        return !run.status.isInForce(StateKind::Guts);
    }
    constexpr const char* kLeast = "greater_than_or_equal_to";
    // giveState() stands last in the chain, so without a lower bound in the condition no state is
    // set at all.
    if (!run.condition || !run.condition->args.has(kLeast) || !giveState(run)) {
        return false;
    }
    // Written only after giveState() has succeeded, so that the bound lands on the state that is
    // now in force.
    run.status.state(StateKind::Guts).gutsCondition =
        static_cast<float>(run.condition->args.number(kLeast));
    return true;
}

bool cancelStates(EffectRun& run) {
    // isPrevented() says no to a mere question, so asking gives the answer as if no captain
    // stepped in.
    if (isPrevented(run)) {
        return false;
    }
    const bool isCured = cureSide(run, run.user.team);
    if (run.isAsked) {
        // Savings alone can be reason enough for a SuperCancel, even with no state to take.
        return isCured || (takesStocks(run) && hasStocks(run));
    }
    if (takesStocks(run)) {
        emptyStocks(run);
    }
    return isCured;
}

bool cancelEnemyStates(EffectRun& run) {
    // The opponents gain here, so used by an ally it ends what is bad for the enemies.
    return cureSide(run, run.opponents());
}

// The party's own; it does nothing for the enemies.
bool cancelPartyDisadvantages(EffectRun& run) {
    // With any other target nothing is touched and the effect counts as without use.
    return run.arguments.integer("target_team") == static_cast<int>(Team::Allies) &&
           cancelEach(run, badStates(run.status));
}

// All that the enemies have given themselves.
bool cancelEnemyAdvantages(EffectRun& run) {
    std::vector<StateKind> states = enemyAdvantages(run.status);
    // These two are kept by the enemies themselves, and a list made from the shared status alone
    // does not bring them in. cancelOne() reaches them through shortenOwned().
    states.insert(states.end(), {StateKind::EnemyGuts, StateKind::ComboBarrier});
    bool isAny = cancelEach(run, states);
    // Resistances are shortened in parts, only where they are bad for the allies, so they do not
    // go through cancelEach().
    for (const StateKind kind : resistancesBadFor(Team::Allies, run.status)) {
        isAny = true;
        if (!run.isAsked) {
            shortenParts(run.battle, Team::Allies, kind,
                         turnsTaken(run, kind, run.turns(), &run.outcome), run.outcome);
        }
    }
    return isAny;
}

bool cancelListedStates(EffectRun& run) {
    // The list is widened by like states before anything is judged, so these also decide whether
    // captains step in.
    const std::vector<StateKind> states = withAlike(run.arguments.integers("badstates"));
    const auto hasBadFor = [&](Team side) {
        return std::ranges::any_of(states, [&](StateKind kind) {
            const AbnormalState& state = run.status.state(kind);
            return state.isInForce() && isBadFor(side, state);
        });
    };
    // Captains let go what does the party nothing but harm.
    const bool isLetGo = hasBadFor(Team::Allies) && !hasBadFor(Team::Enemies);
    // The order matters, because isPrevented() uses up a captain's protection. If the list holds
    // something bad for the party and nothing bad for the enemies, it is not called at all.
    return (isLetGo || !isPrevented(run)) && cancelEach(run, states);
}

bool extendListedStates(EffectRun& run) {
    return extendEach(run, withSecond(run.arguments.integers("goodstates")));
}

bool extendGoodStates(EffectRun& run) {
    if (run.type() == EffectType::ExtendAll) {
        return extendEach(run, goodStates(run.status));
    }
    // The states that the effect names are joined with the usual strengthening ones, and
    // withSecond() then works on both together.
    std::vector<int> codes = run.arguments.integers("append_good_states");
    for (const StateKind kind : strengtheningStates()) {
        codes.push_back(static_cast<int>(kind));
    }
    std::vector<StateKind> states = withSecond(codes);
    // A change of slot factors can also be a debuff, and lengthening that would harm the party, so
    // it is dropped from the list.
    std::erase_if(states, [&run](StateKind kind) {
        return kind == StateKind::SlotFactorChange && run.status.state(kind).isDebuff;
    });
    return extendEach(run, states);
}

bool curePoison(EffectRun& run) {
    // Slots are cured before the turns are looked at, so an effect without turns still does this
    // part.
    bool isCured = cureSlots(run, Slot::Poison);
    const int turns = run.turns();
    // Without turns it is for the slots only.
    if (turns < 1) {
        return isCured;
    }
    for (const StateKind kind : {StateKind::Poison, StateKind::DamageUpPoison}) {
        // Both kinds are handled even if the first or the slots already gave a success, and one
        // success is enough for the result.
        isCured |= run.isAsked ? run.status.isInForce(kind)
                               : shortenState(run.battle, kind, turns, run.outcome);
    }
    return isCured;
}

bool forbidAdvantages(EffectRun& run) {
    run.status.noAdvantages = true;
    return true;
}

}  // namespace Quest
