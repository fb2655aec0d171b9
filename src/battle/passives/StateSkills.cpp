/*
 * Lets the passive skills of captains and members act on states as they are given. answerState
 * takes such a state: it is noted, may bring effects along, and is then shortened if an enemy laid
 * it on the party, remembered if he gave it to his own side, or raised and lengthened if an ally
 * gave it while a skill plays. What was remembered waits in battle.memory until
 * answerEnemiesStates empties that list. For a kind that is in force already, doubleState and
 * strengthenState apply an effect that is built here.
 */
#include "battle/passives/StateSkills.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <string>
#include <utility>

#include "battle/data/Contains.h"
#include "battle/data/StateKinds.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/passives/Resists.h"
#include "battle/rules/Counters.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/NewState.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/StateLists.h"
#include "battle/skills/StateRaise.h"

namespace Quest {
namespace {

using K = StateKind;

bool isMeant(const AbnormalState& state, const PassiveEffect& effect) {
    return means(effect.states, state.abnormalState) && coversAnyOf(state, effect.badStates);
}

template <class Type>
int turnsBy(const Battle& battle, Type type, SkillKind kind, const AbnormalState& state,
            Outcome& outcome) {
    int turns = 0;
    eachActing(battle, type, [&](const PassiveSkill& skill, const PassiveEffect& effect) {
        // Turns that are given hide the value, even when they are 0: turns 0 beside value 3 gives
        // 0, and the effect is passed over.
        const int own = effect.turns.value_or(static_cast<int>(effect.value.value_or(0)));
        if (own > 0 && isMeant(state, effect)) {
            turns += own;
            noteActed(&outcome, skill.owner.get(), kind);
        }
    });
    return turns;
}

// What lies on the whole party can be resisted like what lies on one of it.
std::optional<Hindrance> hindranceOf(K kind) {
    switch (kind) {
    case K::NoHealing: return Hindrance::NoHealing;
    case K::HealingJam: return Hindrance::HealingJam;
    case K::ShipBind: return Hindrance::ShipBind;
    case K::SkillLimit: return Hindrance::SkillLimit;
    case K::DamageTakenUp: return Hindrance::DamageTakenUp;
    case K::Hunger: return Hindrance::Hunger;
    case K::Blind: return Hindrance::Blind;
    default: return std::nullopt;
    }
}

// Works out what would be left and takes off the difference. With 5 turns left, resists that leave
// 3, and captains and members who take 2 each, left comes to -1; that is held at 0, and
// shortenState is told to take off 5.
void shorten(Battle& battle, K kind, Outcome& outcome) {
    const AbnormalState& state = battle.field.status.state(kind);
    const int turns = state.left();
    int left = turns;
    if (const std::optional<Hindrance> hindrance = hindranceOf(kind)) {
        left = turnsAfterResists(battle, nullptr, *hindrance, left, outcome);
    }
    // Skills take turns only off a state that counts them, while the resists above are asked in
    // either case.
    if (countsTurns(state)) {
        left -= turnsBy(battle, CaptainEffect::ShortenState, SkillKind::Captain, state, outcome);
        left -= turnsBy(battle, MemberEffect::ShortenState, SkillKind::Member, state, outcome);
    }
    if (left < turns) {
        shortenState(battle, kind, turns - std::max(0, left), outcome);
    }
}

void lengthen(Battle& battle, K kind, Outcome& outcome) {
    const AbnormalState& state = battle.field.status.state(kind);
    if (countsTurns(state)) {
        const int turns =
            turnsBy(battle, CaptainEffect::ExtendState, SkillKind::Captain, state, outcome);
        if (turns > 0) {
            lengthenState(battle, kind, turns);
        }
    }
}

void raise(Battle& battle, const Actor& user, K kind) {
    AbnormalState& state = battle.field.status.state(kind);
    eachActing(battle, CaptainEffect::StrengthenState,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   if (!isMeant(state, effect) || !reaches(battle, skill, effect, user)) {
                       return;
                   }
                   const double plus = effect.coefficient.value_or(0);
                   if (state.isByMatch()) {
                       for (double& each : state.conditionCoefficients) {
                           each += each != 0 ? plus : 0;
                       }
                   } else if (state.coefficient > 0 &&
                              !(kind == K::SlotFactorUp && state.coefficient == 1)) {
                       // A SlotFactorUp whose plain coefficient is exactly 1 doesn't come here, so
                       // that only its numbers for single slots grow. With a plus of 0.5,
                       // coefficient 1 and coefficients {0, 2} become 1 and {0, 2.5}.
                       state.coefficient += plus;
                   }
                   if (kind == K::SlotFactorUp) {
                       for (float& each : state.coefficients) {
                           each += each > 0 ? static_cast<float>(plus) : 0;
                       }
                   }
                   state.value += state.value > 0 ? effect.value.value_or(0) : 0;
               });
}

// Needs a kind that has a second one, the first in force and the second's place free. The first
// effect that fits wins. The captain is written only when something is found, so callers set the
// pointer to null before.
const PassiveEffect* whoDoubles(const Battle& battle, const Actor& user, K kind, Actor** captain) {
    const TeamStatus& party = battle.field.status;
    const PassiveEffect* found = nullptr;
    if (secondOf(kind) == K::None || party.state(kind).turn < 1 ||
        party.state(secondOf(kind)).turn > 0) {
        return found;
    }
    eachActing(battle, CaptainEffect::DoubleState,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   if (!found && skill.owner && reaches(battle, skill, effect, user) &&
                       means(effect.badStates, kind)) {
                       found = &effect;
                       *captain = skill.owner.get();
                   }
               });
    return found;
}

// The least number above 1 in a list, or the plain one, is what it is raised by.
std::pair<const char*, std::string> increaseBy(const Arguments& arguments) {
    std::vector<double> ofSlots = arguments.numbers("coefficients");
    if (!ofSlots.empty()) {
        // Numbers of single slots count beside the plain one.
        ofSlots.push_back(arguments.number("coefficient"));
    }
    // The first list that isn't empty decides. With coefficients 0, 1.5 and 2 and a plain one of
    // 1.2, the 0 drops out and 1.2 is the least. Each pass has its own copy, as erase_if changes
    // it.
    for (std::vector<double> numbers : {ofSlots, arguments.numbers("condition_coefficient")}) {
        if (numbers.empty()) {
            continue;
        }
        std::erase_if(numbers, [](double number) { return number <= 1; });
        return {"plus_coefficient",
                numbers.empty() ? "" : std::to_string(*std::ranges::min_element(numbers))};
    }
    return arguments.has("coefficient")
               ? std::pair{"plus_coefficient", arguments.text("coefficient")}
               : std::pair{"plus_value", arguments.text("value")};
}

// What makes a state in force stronger by the one that is given again.
SkillEffect raisingBy(const SkillEffect& effect, StateKind kind) {
    // The amount comes from the state that is given again, not from the captain. strengthensState
    // asks about the same effect that strengthenState applies, so a change here reaches both.
    const auto [key, amount] = increaseBy(effect.args);
    SkillEffect raising{static_cast<int>(EffectType::IncreaseBuff), "", {}};
    raising.args.set("target_abnormal_types", "[" + std::to_string(static_cast<int>(kind)) + "]");
    raising.args.set(key, amount);
    return raising;
}

// Captains lengthen and raise what comes while a skill plays. Exceed skills and special attacks are
// none to them.
bool isSkillPlaying(const Battle& battle) {
    constexpr std::array kPlayed{SkillKind::Skill, SkillKind::Ship, SkillKind::Change,
                                 SkillKind::CoopAction, SkillKind::Captain};
    return contains(kPlayed, battle.memory.skill);
}

// They heed ordinary skills alone: one that takes effect, or that could be used.
bool heedSkills(const Battle& battle, const Actor& user) {
    return user.team == Team::Allies && !battle.memory.isWithoutSkill;
}

}  // namespace

bool doublesState(const Battle& battle, const Actor& user, StateKind kind) {
    Actor* captain = nullptr;
    return heedSkills(battle, user) && whoDoubles(battle, user, kind, &captain) != nullptr;
}

bool strengthensState(const Battle& battle, const Actor& user, const SkillEffect& effect,
                      StateKind kind) {
    bool doesSo = false;
    const TeamStatus& party = battle.field.status;
    if (heedSkills(battle, user) && party.state(standingFor(party, kind)).turn > 0) {
        eachActing(battle, CaptainEffect::AppendCoefficient,
                   [&](const PassiveSkill& skill, const PassiveEffect& each) {
                       doesSo |= means(each.states, kind) && reaches(battle, skill, each, user);
                   });
    }
    // Some states can be raised only so often.
    return doesSo && findsTarget(battle, user, raisingBy(effect, kind));
}

bool doubleState(Battle& battle, Actor& user, StateKind kind, Outcome& outcome) {
    Actor* captain = nullptr;
    const PassiveEffect* const found = user.team == Team::Allies && battle.memory.isInOwnSkill()
                                           ? whoDoubles(battle, user, kind, &captain)
                                           : nullptr;
    if (!found) {
        return false;
    }
    const Arguments arguments = found->source.args;
    const engine::Ref<Actor> owner = captain;
    const std::string list = "[" + std::to_string(static_cast<int>(kind)) + "]";
    SkillEffect doubling{static_cast<int>(EffectType::DoubleBuff), "", {}};
    doubling.args.set("badstates", list);
    doubling.args.set("coefficient", arguments.text("coefficient"));
    if (!applyEffects(battle, user, {doubling}, outcome)) {
        return false;
    }
    // Set on the second state, not on the first, and only once the effect has been applied.
    battle.field.status.state(secondOf(kind)).doubleStateRate =
        arguments.number("multiple_coefficient");
    noteActed(&outcome, owner.get(), SkillKind::Captain);
    return true;
}

bool strengthenState(Battle& battle, Actor& user, const SkillEffect& effect, StateKind kind,
                     Outcome& outcome) {
    // Once in each use of a skill.
    std::vector<int>& done = battle.memory.enhanceAppendSkills;
    if (!battle.memory.isInOwnSkill() || !strengthensState(battle, user, effect, kind) ||
        contains(done, kind)) {
        return false;
    }
    // Noted before the effect applies, so an attempt that fails uses up this kind as well, and a
    // call that came back here for the same kind meanwhile would be turned away.
    done.push_back(static_cast<int>(kind));
    if (!applyEffects(battle, user, {raisingBy(effect, kind)}, outcome)) {
        return false;
    }
    // The raise was applied once, however many captains ask for it; here each of them is noted as
    // acting.
    eachActing(battle, CaptainEffect::AppendCoefficient,
               [&](const PassiveSkill& skill, const PassiveEffect& each) {
                   if (means(each.states, kind) && reaches(battle, skill, each, user)) {
                       noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
                   }
               });
    return true;
}

// Asks with a blank state that has only its kind. The outcome is thrown away, so that no captain
// is seen to act for a mere question.
int turnsLengthened(const Battle& battle, StateKind kind) {
    AbnormalState state;
    state.abnormalState = kind;
    Outcome unseen;
    return isSkillPlaying(battle)
               ? turnsBy(battle, CaptainEffect::ExtendState, SkillKind::Captain, state, unseen)
               : 0;
}

void answerEnemiesStates(Battle& battle, Outcome& outcome) {
    // The list is emptied as it is taken, so that nothing in it is answered twice.
    const std::vector<StateKind> begun = std::exchange(battle.memory.enemiesStates, {});
    std::map<StateKind, int64_t> turnsOff;
    eachActing(battle, MemberEffect::ShortenEnemyState,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   const Arguments& arguments = effect.source.args;
                   const std::vector<int> triggers = arguments.integers("trigger_abnormal_types");
                   MemberSkillUses& uses =
                       skill.owner->memberSkills[skill.slot].memberSkillSaveData[effect.place];
                   const bool isMeant = std::ranges::any_of(
                       begun, [&triggers](StateKind kind) { return contains(triggers, kind); });
                   // A limit below 0 is no limit. With limit 2 an effect acts while used is 0 or 1
                   // and is passed over at 2. It spends one use here, however many of the begun
                   // kinds are among its triggers.
                   if (!isMeant || (uses.limit >= 0 && uses.used >= uses.limit)) {
                       return;
                   }
                   ++uses.used;
                   // Turns gather by kind over all members, so that each kind is shortened once by
                   // the sum: 1 and 2 turns take off 3 together.
                   for (const int state : arguments.integers("target_abnormal_types")) {
                       turnsOff[infoOf(static_cast<StateKind>(state)).kind] +=
                           effect.value.value_or(0);
                   }
                   noteActed(&outcome, skill.owner.get(), SkillKind::Member);
               });
    // No enemy guards his states against that.
    for (const auto& [kind, sum] : turnsOff) {
        const int turns = static_cast<int>(std::min<int64_t>(sum, INT32_MAX));
        if (turns <= 0 || kind == K::None) {
            continue;
        }
        shortenState(battle, kind, turns, outcome);
        if (const Counter* const own = counterOf(kind)) {
            battle.field.enemies.each(
                [&](Actor& enemy) { relieve(battle, enemy, *own, turns, outcome); });
        }
    }
}

// The effects act as those of the state's owner, not of the user who gave the new state. Without
// an owner at that place nothing is applied, yet the effects are kept. Should they give an asked
// kind themselves, the list is empty by then, so they don't set themselves off without end.
void bringAlong(Battle& battle, const Actor& user, StateKind kind, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    const std::vector<int>& asked = party.state(K::SpecificIcon).targetAbnormalTypes;
    if (!contains(asked, kind) || !isUnder(battle.field, user, K::SpecificIcon) ||
        refusesAdvantages(battle)) {
        return;
    }
    // While its effects act this state answers nothing.
    const std::vector<SkillEffect> effects =
        std::exchange(party.state(K::SpecificIcon).specificIconEffects, {});
    if (Actor* const owner =
            battle.field.allies.at(party.state(K::SpecificIcon).specificIconOwner)) {
        applyEffects(battle, *owner, effects, outcome);
    }
    // If the effects have ended the state that held them, they aren't put back into it.
    if (party.isInForce(K::SpecificIcon)) {
        party.state(K::SpecificIcon).specificIconEffects = effects;
    }
}

void beginState(Battle& battle, StateKind kind, Outcome& outcome, Actor* bearer) {
    outcome.entries.push_back(StateChange{kind, bearer});
    noteState(battle, kind);
}

// Kinds gather here until answerEnemiesStates takes them. One that is listed twice counts no more
// than once, as it is only asked there whether any is a trigger.
void noteEnemysState(Battle& battle, StateKind kind) {
    ActionMemory& memory = battle.memory;
    // What he has from the start isn't answered.
    if (!memory.isInSkill() || memory.isInOwnSkill()) {
        memory.enemiesStates.push_back(kind);
    }
}

// An enemy's state is never raised or lengthened here, and an ally's never shortened. One that an
// ally gives while no skill plays is only noted and may bring something along.
void answerState(Battle& battle, Actor& user, StateKind kind, bool isOverwritten,
                 Outcome& outcome) {
    // Before anything changes the state, so that it is answered as it was given.
    noteState(battle, kind);
    bringAlong(battle, user, kind, outcome);
    // ShipBind is named beside the party's side, so that one from an enemy is shortened and not
    // remembered for the members.
    const bool isPartys = infoOf(kind).side == StateSide::Party || kind == K::ShipBind;
    if (user.team == Team::Enemies) {
        if (isPartys) {
            shorten(battle, kind, outcome);
        } else {
            noteEnemysState(battle, kind);
        }
    } else if (isSkillPlaying(battle)) {
        raise(battle, user, kind);
        if (!isOverwritten) {
            lengthen(battle, kind, outcome);
        }
    }
}

}  // namespace Quest
