/*
 * Turns a choice that a skill leaves to the player into a list of offers and carries out what he
 * picks. The offers and the limit on picks are worked out from the battle as it stands; the picks
 * then come back as places in that same list, so it must be passed on unchanged and with the same
 * choice. Each kind of choice has its own way to gather offers and its own way to act on them.
 * Other questions, such as who can be picked or who can trade slots, are answered without changing
 * the battle. Whatever does change it ends by refreshing readiness.
 */
#include "battle/skills/Answers.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/rules/Health.h"
#include "battle/rules/NewState.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/SlotRates.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/StateFields.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/SkillEngine.h"
#include "battle/skills/StateLists.h"
#include "battle/special/Readiness.h"

namespace Quest {
namespace {

// Bounds the picks twice: in what health can pay for, and in the final limit of each list of
// offers.
constexpr int kMostPicks = 9;

StateKind kindOf(const Offer& offer) {
    return offer.state.abnormalState;
}

// Each step of strength is paid with health; the party never falls by it.
int64_t priceOf(const TeamStatus& party, const SkillEffect& effect, int picks) {
    // A negative share counts as zero. The share is multiplied by the picks before it is scaled,
    // so several picks are priced together and not one by one.
    const double share = std::max(0.0, effect.args.number("percent_coefficient"));
    return scaled(party.totalMaxHp, share * picks);
}

int affordable(const TeamStatus& party, const SkillEffect& effect) {
    // Whole prices that fit into the health left: 10000 with a price of 3000 gives 3. A price of
    // zero gives no picks at all, which also keeps the division from dividing by zero. The minimum
    // is taken in 64 bits, so the cast can't overflow.
    const int64_t price = priceOf(party, effect, 1);
    return price > 0 ? static_cast<int>(std::min<int64_t>(party.teamHp / price, kMostPicks)) : 0;
}

std::vector<Offer> buffsOf(const Battle& battle, const Choice& choice) {
    std::vector<Offer> offers;
    for (const SkillEffect& effect : choice.effects.front().args.effects("abnormal_effects")) {
        // Buffs that come to no state, or that find no target at the moment, are left out, so the
        // list can be shorter than the data.
        const StateKind state = stateWithoutLimit(battle, *choice.user, effect);
        const bool isWorthIt = findsTarget(battle, *choice.user, effect);
        if (state != StateKind::None && isWorthIt) {
            Offer offer{.effect = effect};
            offer.state.abnormalState = state;
            readState(effect, offer.state);
            offer.state.hpCondition = effect.args.integer("hp_condition");
            // This state goes by its count and not by turns, so the count is shown in place of the
            // turns. It has to come after readState, which fills in the offered state.
            offer.state.turn = state == StateKind::CountedDamageCut
                                   ? offer.state.count
                                   : static_cast<int>(effect.args.integer("turn"));
            offers.push_back(std::move(offer));
        }
    }
    return offers;
}

void shorten(Battle& battle, const Choice& choice, StateKind state, Outcome& outcome) {
    const auto turns = static_cast<int>(choice.effects.front().args.integer("turn"));
    // Only a choice of the user's own skill passes its turns through turnsCured; otherwise the
    // number in the data is used as it is.
    shortenState(
        battle, state,
        choice.isOfOwnSkill ? turnsCured(battle, *choice.user, state, turns, &outcome) : turns,
        outcome);
}

// The skill brings the state back when it is used again.
void keep(Battle& battle, const Choice& choice, StateKind state, Outcome& outcome) {
    AbnormalState& kept = choice.user->skill.keptAbnormalState;
    // The copy is taken before the mark is set, so the kept state doesn't carry a request to be
    // kept itself. The user has room for one such state; keeping another overwrites it.
    kept = battle.field.status.state(state);
    battle.field.status.state(state).keepRequested = true;
    outcome.entries.push_back(Cue{CueKind::StateKept, choice.user});
    // Only the copy gets the new length. The state in force runs on with the turns it had.
    kept.turn = static_cast<int>(choice.effects.front().args.integer("keep_turn"));
    kept.remainingCount = -1;
    // The copy is renamed to the first of the two kinds; the state in force stays what it is.
    if (state == StateKind::SecondAilmentDamageUp) {
        kept.abnormalState = StateKind::AilmentDamageUp;
    }
}

// Target and amounts stand at the same place of their lists. A buff may grow by its share and then
// by its value.
std::vector<SkillEffect> raisings(const Choice& choice, StateKind state) {
    const SkillEffect& effect = choice.effects.front();
    const std::vector<int> targets = effect.args.integers("target_abnormal_types");
    // When the data lists only the first of the two kinds, the second is raised by the amounts of
    // the first.
    if (state == StateKind::SecondAilmentDamageUp && !contains(targets, state)) {
        state = StateKind::AilmentDamageUp;
    }
    // A state that isn't listed gets the place behind the last target. Lists of the same length
    // have no amount there, so no step comes of it.
    const auto place =
        static_cast<size_t>(std::ranges::find(targets, static_cast<int>(state)) - targets.begin());
    std::vector<SkillEffect> steps;
    // Makes a copy of the effect that is narrowed to this one state and carries one amount. With
    // targets [4, 9], coefficients [0.2, 0] and values [0, 300], state 9 stands at place 1 and
    // gets a single step, plus_value 300. A zero or a missing amount makes no step.
    const auto add = [&](const char* key, const auto& amounts) {
        if (place < amounts.size() && amounts[place] != 0) {
            SkillEffect& step = steps.emplace_back(effect);
            step.type = static_cast<int>(EffectType::IncreaseBuff);
            step.args.set("target_abnormal_types",
                          "[" + std::to_string(static_cast<int>(state)) + "]");
            step.args.set(key, std::to_string(amounts[place]));
        }
    };
    add("plus_coefficient", effect.args.numbers("coefficients"));
    add("plus_value", effect.args.integers("values"));
    return steps;
}

// Slots that come more often can't be told to be bad, unless they suit the party worse.
bool isForMoreSlots(const AbnormalState& state) {
    const StateKind kind = state.abnormalState;
    // A favour of exactly zero counts as more slots too, so only a negative one stays among the
    // states to be cancelled.
    return kind == StateKind::OwnSlotRateUp ||
           (kind == StateKind::SlotFavour && state.value >= 0) ||
           std::ranges::find(SLOT_RATE_STATES, kind, &SlotRateStates::up) != SLOT_RATE_STATES.end();
}

// States that can grow. The second damage to the ailing comes along with the first.
std::vector<Offer> raisable(const Battle& battle, const Choice& choice) {
    const TeamStatus& party = battle.field.status;
    const std::vector<int> targets = choice.effects.front().args.integers("target_abnormal_types");
    std::vector<Offer> offers;
    for (const int code : targets) {
        const StateKind kind = standingFor(party, static_cast<StateKind>(code));
        // Another kind may stand in for the listed one. If that kind is listed as well, its own
        // entry offers it, and this one is skipped so that it doesn't show twice.
        if (static_cast<int>(kind) != code && contains(targets, kind)) {
            continue;
        }
        const AbnormalState& state = party.state(kind);
        // The second state isn't offered on its own while the first is both listed and in force.
        const bool isBrought = state.abnormalState == StateKind::SecondAilmentDamageUp &&
                               contains(targets, StateKind::AilmentDamageUp) &&
                               party.isInForce(StateKind::AilmentDamageUp);
        const auto canGrow = [&](const SkillEffect& raising) {
            return findsTarget(battle, *choice.user, raising);
        };
        // One step that finds a target is enough. A state that neither step could raise isn't
        // offered, so no pick and no health is spent on it.
        if (state.isInForce() && !isBrought &&
            std::ranges::any_of(raisings(choice, state.abnormalState), canGrow)) {
            offers.push_back({.state = state});
        }
    }
    return offers;
}

// Giving and taking both rest on this, so a lock on the slot stops it from moving in either
// direction.
bool isSlotFree(const Actor& ally) {
    const CharacterAbnormalState& own = ally.abnormalState;
    return own.slotDisabledTurns <= 0 && own.tapTimingLockSlotTurns <= 0 && !ally.isHeld();
}

}  // namespace

bool mayBeChosen(const Battle& battle, Actor& user, const SkillEffect& effect, const Actor& ally) {
    if (!ally.isOnField() || isOutOfReach(effect, ally)) {
        return false;
    }
    switch (static_cast<EffectType>(effect.type)) {
    // Also who gains nothing by it can be picked, for the sake of the others.
    case EffectType::AttackUp:
    case EffectType::SlotFactorUp:
    case EffectType::ChangeSlot:
    case EffectType::ChangeAnySlot:
    case EffectType::EndBind: return true;
    // Told apart by address, so the user and the ally must be the actors of the battle itself and
    // not copies.
    case EffectType::SkillTurnsDown: return &ally != &user;
    case EffectType::SkillTurnsDownWithSelfToo:
        // Here the user can pick himself, but an ally without turns left to wait is refused.
        return ally.skill.remainingTurns > 0 && wouldGain(battle, user, effect, ally);
    default: return wouldGain(battle, user, effect, ally);
    }
}

bool wouldGain(const Battle& battle, Actor& user, const SkillEffect& effect, const Actor& ally) {
    // Works on a copy whose own selection is replaced by the place of this one ally, so the search
    // for targets can find nobody else.
    SkillEffect meant = effect;
    meant.args.remove("select");
    meant.args.set("positions", positionsOf({&ally}));
    return findsTarget(battle, user, meant);
}

Offers offersOf(const Battle& battle, const Choice& choice) {
    const TeamStatus& party = battle.field.status;
    const SkillEffect& effect = choice.effects.front();
    Offers offers;
    offers.most = static_cast<int>(effect.args.integer("select_limit"));
    switch (choice.kind) {
    case ChoiceKind::CancelledStates:
        for (const StateKind state : badStates(party)) {
            // States that are marked as proof against removal are never offered, and neither are
            // those that may be good for the party.
            if (!party.state(state).ignoreObliterate && !isForMoreSlots(party.state(state))) {
                offers.states.push_back({.state = party.state(state)});
            }
        }
        // Rarer slots can be ended whoever has made them so.
        for (const SlotRateStates& each : SLOT_RATE_STATES) {
            const AbnormalState& state = party.state(each.down);
            // This pass adds only the states that the allies have set themselves.
            if (state.isInForce() && state.casterTeam == Team::Allies && !state.ignoreObliterate) {
                offers.states.push_back({.state = state});
            }
        }
        // Sorted by icon, and stable, so that states with the same icon keep the order in which
        // they were gathered. The picks are places in this order.
        std::ranges::stable_sort(offers.states, {},
                                 [](const Offer& offer) { return infoOf(kindOf(offer)).icon; });
        break;
    case ChoiceKind::RaisedStates:
        offers.states = raisable(battle, choice);
        // Both the data and the health left set a limit: with a select_limit of 3 and health for
        // 2, the player gets 2.
        offers.most = std::min(offers.most, affordable(party, effect));
        break;
    case ChoiceKind::Buffs: offers.states = buffsOf(battle, choice); break;
    case ChoiceKind::KeptState:
        for (const StateKind state :
             keepableStates(party, effect.args.integers("selectable_states"))) {
            offers.states.push_back({.state = party.state(state)});
        }
        std::ranges::sort(offers.states, {}, kindOf);
        // The user can hold only one kept state, so a second pick would replace the first.
        offers.most = 1;
        break;
    default: break;
    }
    // Never more picks than offers: a select_limit of 5 with 3 offers becomes 3. Kinds without
    // offers end at zero, as does a negative limit.
    offers.most =
        std::clamp(offers.most, 0, std::min(kMostPicks, static_cast<int>(offers.states.size())));
    return offers;
}

void pickStates(Battle& battle, const Choice& choice, const Offers& offers,
                const std::vector<int>& picks, Outcome& outcome) {
    int picked = 0;
    std::vector<SkillEffect> buffs;
    // They act in the order in which they were offered.
    std::vector<int> inOrder = picks;
    std::ranges::sort(inOrder);
    for (const int pick : inOrder) {
        // Places outside the list are passed over without using up a pick. Once the limit is
        // reached the rest is ignored, and because of the sorting the lowest places win: picks 4,
        // 0, 2 with a limit of 2 act on 0 and 2. Each place is expected once, since a repeated one
        // would act and count again.
        if (pick < 0 || pick >= static_cast<int>(offers.states.size()) || picked == offers.most) {
            continue;
        }
        ++picked;
        const Offer& offer = offers.states[static_cast<size_t>(pick)];
        const StateKind state = kindOf(offer);
        switch (choice.kind) {
        case ChoiceKind::CancelledStates: shorten(battle, choice, state, outcome); break;
        case ChoiceKind::RaisedStates:
            for (const SkillEffect& raising : raisings(choice, state)) {
                SkillEngine(battle).apply(*choice.user, raising, outcome);
            }
            break;
        case ChoiceKind::KeptState: keep(battle, choice, state, outcome); break;
        // Buffs are only gathered here and given together after the loop, as the effects of one
        // use.
        default: buffs.push_back(offer.effect); break;
        }
    }
    if (!buffs.empty()) {
        // As if the skill itself had given them, which has begun long ago.
        SkillEngine(battle).use(*choice.user, {.effects = buffs, .isContinued = true}, outcome);
    }
    TeamStatus& party = battle.field.status;
    if (choice.kind == ChoiceKind::RaisedStates && picked > 0) {
        // Paid after the states have been raised, for the picks that counted. One point of health
        // always stays: with 9000 left and a price of 9000, 8999 are paid. The lower bound of zero
        // catches a party with no health, where the cap would be -1.
        const int64_t price =
            std::min(priceOf(party, choice.effects.front(), picked), party.teamHp - 1);
        payHealth(battle, *choice.user, std::max<int64_t>(0, price), outcome, false,
                  NumberPlace::Middle);
    }
    refreshReadiness(battle, outcome);
}

bool mayGiveSlot(const Actor& ally) {
    return ally.status.chanceSlot != Slot::Blank && isSlotFree(ally);
}

bool mayTakeSlot(const Actor& ally) {
    return ally.isOnField() && isSlotFree(ally);
}

bool canMoveSlots(const BattleField& field) {
    // A giver who could also take is among the takers himself, so there must be a second one. If
    // he is the only taker, 1 > 1 fails; if he can give but not take, one other is enough.
    const int takers = field.allies.count(mayTakeSlot);
    return field.allies.find([takers](const Actor& ally) {
        return mayGiveSlot(ally) && takers > (mayTakeSlot(ally) ? 1 : 0);
    });
}

void changeKind(Battle& battle, Actor& user, Attribute attribute, CharacterType type,
                CharacterType subType, Outcome& outcome) {
    CharacterParameter& own = user.parameter;
    if (attribute != Attribute::None) {
        own.attribute = attribute;
    }
    // The second type is taken over only along with a first one, and then replaces the old second
    // type even when it is none.
    if (type != CharacterType::None) {
        own.characterType = type;
        own.subCharacterType = subType;
    }
    // Set also when the attribute itself was left as it was.
    own.attributeLocked = true;
    // The passives are set up anew once the new kind is written, and before bonuses and readiness
    // are refreshed, so that these work from the new kind.
    setUpPassives(battle);
    refreshBonuses(battle, outcome);
    refreshReadiness(battle, outcome);
}

}  // namespace Quest
