/*
 * Carries out skill effects that work on the party's shared status: maximum health, slot rates,
 * the fortress, delays, kept states and the like. Handlers get an EffectRun, read their numbers
 * from its arguments and return whether they acted. Many of them first work out whether they could
 * act at all; with isAsked set they give that answer and stop before they change anything.
 * Otherwise they write into run.status or into single actors, and leave cues and choices in
 * run.outcome for whoever shows the battle.
 */
#include <algorithm>

#include "battle/data/Contains.h"
#include "battle/passives/AwaitedStates.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/StateSkills.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/Health.h"
#include "battle/rules/NewState.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/SlotRates.h"
#include "battle/rules/Slots.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/rules/Territories.h"
#include "battle/skills/DamageBase.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/Pressure.h"
#include "battle/skills/Reach.h"
#include "battle/skills/StateLists.h"
#include "battle/skills/StateRaise.h"
#include "battle/special/Fortress.h"
#include "battle/special/Readiness.h"

namespace Quest {
namespace {

// A fixed "value" wins over a "coefficient", which is a share of the party's present total maximum
// health. A later change is thus reckoned from a total that earlier ones may have moved.
int64_t amountOfMaxHp(const EffectRun& run) {
    const int64_t amount = run.arguments.has("value")
                               ? run.arguments.integer("value")
                               : scaled(run.status.totalMaxHp, run.arguments.number("coefficient"));
    // A number below 0 lowers what it should raise, and the other way round.
    return std::clamp<int64_t>(amount, -kMostAmount, kMostAmount);
}

// The caller names the sum by a pointer to member, so raising and lowering share one path. The sum
// grows with every use, and the bonuses are refreshed afterwards because they are to take the new
// sum into account.
bool changeMaxHp(EffectRun& run, int64_t TeamEffects::*sum) {
    run.status.*sum += amountOfMaxHp(run);
    refreshBonuses(run.battle, run.outcome);
    return true;
}

// One state of a direction keeps out all others; none comes where no good ones may.
bool mayChangeRates(const EffectRun& run, bool isUp) {
    // The own-attribute states are checked beside the table of slots since they change rates too.
    // LosingSlotRateUp counts among the raising ones and has no counterpart that lowers. Up and
    // down don't block each other.
    const TeamStatus& status = run.status;
    const bool isTaken =
        std::ranges::any_of(SLOT_RATE_STATES,
                            [&](const SlotRateStates& each) {
                                return status.isInForce(isUp ? each.up : each.down);
                            }) ||
        (isUp ? status.isInForce(StateKind::OwnSlotRateUp) ||
                    status.isInForce(StateKind::LosingSlotRateUp)
              : status.isInForce(StateKind::OwnSlotRateDown));
    return !isTaken && !(run.isAllys() && refusesAdvantages(run.battle));
}

// A slot that this quest doesn't list, or lists with a rate of 0, can't come up, so changing its
// rate would do nothing.
bool isInDraw(const EffectRun& run, int code) {
    const auto rate = run.battle.quest.chanceSlotRates.find(code);
    return rate != run.battle.quest.chanceSlotRates.end() && rate->second > 0;
}

// setState reads the number from the effect, whose own arguments hold a whole list of rates. A
// copy with just one "coefficient" is handed on, and run.effect stays as it was.
bool setRate(EffectRun& run, StateKind kind, double rate) {
    SkillEffect single = run.effect;
    single.args.set("coefficient", std::to_string(rate));
    return setState(run.battle, run.user, single, kind, run.outcome);
}

// As which state a kept one comes again: as none while the party is under it already.
StateKind kindOf(const TeamStatus& party, const AbnormalState& kept) {
    // Stronger damage to ailing enemies has more than one place in the party's status, and the
    // ailments it counts decide which. The other kinds have a single place, their own.
    const StateKind kind = kept.abnormalState == StateKind::AilmentDamageUp
                               ? placeForAilments(party, kept.badStates)
                               : kept.abnormalState;
    const AbnormalState& state = party.state(kind);
    return !state.isInForce() || state.overwriteable ? kind : StateKind::None;
}

// Three things must hold: no immunity of the party names this kind, a state that is bad for the
// enemies isn't barred by a refusal of advantages, and at least one ally who hasn't been blown
// away is affected by it.
bool mayComeAgain(const EffectRun& run, const AbnormalState& kept) {
    const std::vector<int>& refused = run.status.state(StateKind::PartyImmunity).badStates;
    const bool isRefused =
        run.status.isInForce(StateKind::PartyImmunity) && contains(refused, kept.abnormalState);
    const bool isFull = isBadFor(Team::Enemies, kept) && refusesAdvantages(run.battle);
    return !isRefused && !isFull && run.field.allies.find([&](const Actor& ally) {
        return !ally.isBlownAway() && affects(run.field, kept, ally);
    });
}

}  // namespace

bool raiseMaxHp(EffectRun& run) {
    return changeMaxHp(run, &TeamEffects::addedMaxHp);
}

// The amount is added to a sum of its own and not taken from addedMaxHp, so "value" is given here
// as a positive number as well.
bool lowerMaxHp(EffectRun& run) {
    return changeMaxHp(run, &TeamEffects::decreasedMaxHp);
}

// Slots in "from" and numbers in "rates" belong together by their index. Surplus entries of the
// longer list are left out: with three slots and two rates only the first two slots are changed.
bool changeSlotRates(EffectRun& run) {
    const std::vector<int> from = run.arguments.integers("from");
    const std::vector<double> rates = run.arguments.numbers("rates");
    const bool isUp = run.type() == EffectType::SlotRateUp;
    // Asked once before the loop. Inside it, the state set for the first slot would already keep
    // out the one for the second.
    const size_t count = mayChangeRates(run, isUp) ? std::min(from.size(), rates.size()) : 0;
    bool isSet = false;
    for (size_t i = 0; i < count; ++i) {
        const auto states = std::ranges::find(SLOT_RATE_STATES, slotOf(from[i], Attribute::None),
                                              &SlotRateStates::slot);
        // Slots without a pair of states in the table, and those that the quest never draws, are
        // passed over; the rest of the list still counts.
        if (states == SLOT_RATE_STATES.end() || !isInDraw(run, from[i])) {
            continue;
        }
        // One slot that could be changed is enough for an answer.
        if (run.isAsked) {
            return true;
        }
        isSet |= setRate(run, isUp ? states->up : states->down, rates[i]);
    }
    return isSet;
}

// Handles three types: own rate up, own rate down, and the rate of the slot that beats the ally's
// own attribute. The last one counts as raising, which is why isUp only excludes OwnSlotRateDown.
bool changeOwnSlotRate(EffectRun& run) {
    const bool isUp = run.type() != EffectType::OwnSlotRateDown;
    const bool isOfStronger = run.type() == EffectType::LosingSlotRate;
    // One ally whose slot can be drawn in this quest is enough. The attribute in force counts,
    // which may differ from the one he came with.
    const bool isAny = run.field.allies.find([&](const Actor& ally) {
        const Attribute own = ally.attributeInForce();
        return !ally.isBlownAway() &&
               isInDraw(run, static_cast<int>(isOfStronger ? strongerThan(own) : own));
    });
    // Covers both ways out at once: a question gets the true answer, while a real use that isn't
    // possible gets false.
    if (!isAny || !mayChangeRates(run, isUp) || run.isAsked) {
        return run.isAsked && isAny && mayChangeRates(run, isUp);
    }
    return setRate(run,
                   isOfStronger ? StateKind::LosingSlotRateUp
                   : isUp       ? StateKind::OwnSlotRateUp
                                : StateKind::OwnSlotRateDown,
                   run.arguments.number("coefficient"));
}

// One of a full crew, of whom nobody is elsewhere, shelters the others.
bool becomeFortress(EffectRun& run) {
    TeamStatus& party = run.status;
    // What the party pays is all its health above the part that it must keep. With 30000 health
    // and 1000 to keep the cost is 29000; at 1000 or less it isn't positive and no fortress can
    // stand.
    const int64_t cost = party.teamHp - healthToKeep(run);
    const int ready = run.field.allies.count([](const Actor& ally) {
        const CharacterForm& form = ally.uniqueAbnormalState;
        return !ally.isBlownAway() && form.jumpTurns <= 0 && form.combineTurns <= 0 &&
               form.toyTurns <= 0 && ally.uniqueParameter.stealthTurns <= 0;
    });
    const bool canStand = !party.fortressActive && !party.isInForce(StateKind::CaptainExchange) &&
                          cost > 0 && ready == Party::PLACES;
    if (!canStand || run.isAsked) {
        return canStand;
    }
    // The fortress is worth the paid health times the coefficient, but at least 1, so that a tiny
    // product doesn't raise one that has already fallen.
    party.fortressHealth = party.fortressMaxHealth =
        std::max<int64_t>(1, scaled(cost, run.arguments.number("coefficient")));
    payHealth(run.battle, run.user, cost, run.outcome);
    raiseFortress(run.battle, run.user, run.arguments, run.outcome);
    return true;
}

// The effects come when the turns have run down; their user can't be hit by states meanwhile.
bool delaySkills(EffectRun& run) {
    // Criteria apply, so allies whom the effect doesn't mean by type, attribute and the like are
    // left out.
    const std::vector<Actor*> allies = reached(run, {.side = Team::Allies, .isByCriteria = true});
    bool isSet = false;
    for (Actor* const ally : allies) {
        CharacterUniqueParameter& own = ally->uniqueParameter;
        // An ally whose turns are still running keeps the effects he waits for; a second use
        // neither replaces nor prolongs them. A question only notes whether somebody is free.
        if (own.zemaZemaTurns > 0 || run.isAsked) {
            isSet |= own.zemaZemaTurns <= 0;
            continue;
        }
        own.zemaZemaTurns = std::max(0, run.turns());
        own.zemaZemaSkillTypes = run.arguments.integers("skill_types");
        own.zemaZemaEffectTurns = run.arguments.integers("turns");
        // The other lists are replaced by assignment. This one is filled number by number, since
        // it holds floats, and would otherwise keep the coefficients of an earlier use.
        own.zemaZemaCoefficients.clear();
        for (const double each : run.arguments.numbers("coefficients")) {
            own.zemaZemaCoefficients.push_back(static_cast<float>(each));
        }
        // Kept as a place and not as a pointer, so it can be looked up when the turns have run
        // down.
        own.zemaZemaCaster = run.user.originalSlotIndex;
        isSet = true;
    }
    return isSet;
}

bool forbidRevival(EffectRun& run) {
    const CharacterParameter& user = run.user.parameter;
    const bool isHelper = user.isCoopFirstLeader || user.isFriendLeader || user.isGuestLeader;
    // Two separate marks are kept: index 1 for a user who is a co-op, friend or guest leader,
    // index 0 for anyone else.
    run.battle.marks.tolu[isHelper ? 1 : 0] = true;
    return true;
}

bool extendDelay(EffectRun& run) {
    constexpr int kLongest = 99;
    AbnormalState& delay = run.status.state(StateKind::Delay);
    const int turns = run.turns();
    bool isLonger = false;
    run.field.enemies.each([&](Actor& enemy) {
        // Only enemies who are under a delay already are touched: the effect prolongs one and
        // doesn't begin any.
        if (!enemy.isOnField() || !suffersFrom(run.field, enemy, StateKind::Delay) ||
            !matches(run.field, run.arguments.criteria(), enemy, &run.user)) {
            return;
        }
        isLonger = true;
        if (!run.isAsked) {
            enemy.skill.remainingTurns += turns;
            int& left = enemy.enemyAI.attackTurns;
            // The attack counter stays between -1 and 99: 97 turns left and 5 more give 99, not
            // 102. The skill's counter above gets the full 5.
            left = std::clamp(left + turns, -1, kLongest);
            // The party's record of the delay must last as long as the longest wait among these
            // enemies, so it is only ever raised here.
            delay.turn = std::max(delay.turn, left);
            delay.delayExtendTargets.push_back(enemy.originalSlotIndex);
            run.outcome.entries.push_back(Cue{CueKind::TurnCounterUp, &enemy});
        }
    });
    return isLonger;
}

bool layTerritory(EffectRun& run) {
    // Claims are settled by the rules of territories and only noted here. The effect counts as
    // used even when no claim comes back.
    for (const Territory& claim : claimTerritory(run.field, run.user, run.effect)) {
        noteTerritory(run.battle, claim);
    }
    return true;
}

// Allies who strike along with others are the stronger the more there are.
bool joinBySkill(EffectRun& run) {
    // Neither a combined crew, a standing fortress nor a cooperation that is already in force
    // leaves room for a new one.
    const bool canBegin = !run.field.isCombined() && !run.status.fortressActive &&
                          !run.status.isInForce(StateKind::SkillCooperation);
    if (!canBegin || run.isAsked) {
        return canBegin;
    }
    // The state must be set first, as the lines below fill in the very one that setState has
    // begun.
    if (!setState(run.battle, run.user, run.effect, run.outcome)) {
        return false;
    }
    AbnormalState& state = run.status.state(StateKind::SkillCooperation);
    state.coefficients.clear();
    // Index 0 is for one member, index 1 for two and so on; the arguments count from
    // "coefficient_1". 1 is passed as the number to fall back on.
    for (int members = 1; members <= Party::PLACES; ++members) {
        const std::string name = "coefficient_" + std::to_string(members);
        state.coefficients.push_back(static_cast<float>(run.arguments.number(name.c_str(), 1)));
    }
    // Begins with the factor for a single member.
    state.coefficient = state.coefficients.front();
    // It is told as it was used, whatever the skill could do at another stage.
    state.storedEffect = run.effect;
    return true;
}

// A good state that a character has kept comes again; without one the player chooses which to keep.
bool keepState(EffectRun& run) {
    if (!run.isAllys()) {
        return false;
    }
    const AbnormalState& kept = run.user.skill.keptAbnormalState;
    // Nothing is kept yet, so this use is for choosing. A choice is offered only if the party has
    // a state among the selectable ones.
    if (!kept.isInForce()) {
        const bool isAny =
            !keepableStates(run.status, run.arguments.integers("selectable_states")).empty();
        if (!isAny || run.isAsked) {
            return isAny;
        }
        run.outcome.entries.push_back(Choice{ChoiceKind::KeptState, &run.user, {run.effect}});
        return true;
    }
    const StateKind kind = kindOf(run.status, kept);
    const bool comesAgain = kind != StateKind::None && mayComeAgain(run, kept);
    if (!comesAgain || run.isAsked) {
        return comesAgain;
    }
    AbnormalState& state = run.status.state(kind);
    // A state that makes room for the kept one leaves it its turns.
    const bool isOverwritten = state.isInForce();
    // Must be read before the assignment below wipes the old state. If 3 turns were left and the
    // kept state has 5, the new one gets 3.
    const int turns = isOverwritten ? state.left() : kept.turn;
    state = kept;
    // The copy brings the kept state's own fields along, so those that depend on its new place are
    // put right: its kind, its turns, and no condition on health.
    state.overwriteRequested = isOverwritten;
    state.abnormalState = kind;
    state.turn = turns;
    state.hpCondition = 0;
    // As for any state that he gives.
    if (isUnder(run.field, run.user, StateKind::BuffIncrease)) {
        raiseNewState(run.battle, kind);
    }
    beginState(run.battle, kind, run.outcome);
    if (changesBonuses(kind)) {
        refreshBonuses(run.battle, run.outcome);
    }
    // Comes after the raise and the begin, as pressure lowers what a state is finally worth.
    // isOverwritten keeps it from taking turns off borrowed ones.
    if (isUnder(run.field, run.user, StateKind::Pressure)) {
        pressNewState(run.battle, kind, isOverwritten, run.outcome);
    }
    run.status.state(kind).keepRequested = true;
    run.outcome.entries.push_back(Cue{CueKind::StateKept, &run.user});
    bringAlong(run.battle, run.user, kind, run.outcome);
    return true;
}

bool boostCooperations(EffectRun& run) {
    setState(run.battle, run.user, run.effect, run.outcome);
    if (run.arguments.has("boost_character_tags") && run.arguments.has("boost_level")) {
        // Levels add up over several uses, and a tag that is listed twice is raised twice.
        for (const int tag : run.arguments.integers("boost_character_tags")) {
            run.status.superCoopBoostLevels[tag] +=
                static_cast<int>(run.arguments.integer("boost_level"));
        }
    }
    return false;
}

}  // namespace Quest
