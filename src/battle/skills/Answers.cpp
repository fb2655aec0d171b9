#include "battle/skills/Answers.h"

#include <algorithm>
#include <set>

#include "battle/actors/Battle.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/rules/Health.h"
#include "battle/rules/NewState.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/SkillEngine.h"
#include "battle/skills/StateLists.h"
#include "battle/special/Readiness.h"

namespace Quest {
namespace {

constexpr int kMostPicks = 9;

Offer offerOf(const AbnormalState& state) {
    return {state.abnormalState, state.left(), state.hpCondition > 0, {}};
}

// Each step of strength is paid with health; the party never falls by it.
int64_t priceOf(const TeamStatus& party, const SkillEffect& effect, int picks) {
    const double share = std::max(0.0, effect.args.number("percent_coefficient"));
    return scaled(party.totalMaxHp, share * picks);
}

int affordable(const TeamStatus& party, const SkillEffect& effect) {
    const int64_t price = priceOf(party, effect, 1);
    return price > 0 ? static_cast<int>(std::min<int64_t>(party.teamHp / price, kMostPicks)) : 0;
}

std::vector<Offer> buffsOf(const Battle& battle, const Choice& choice) {
    std::vector<Offer> offers;
    for (const SkillEffect& effect : choice.effects.front().args.effects("abnormal_effects")) {
        const StateKind state = stateOf(battle, *choice.user, effect);
        const bool isWorthIt =
            SkillEngine(const_cast<Battle&>(battle)).hasTarget(*choice.user, effect);
        if (state != StateKind::None && isWorthIt) {
            offers.push_back({state, static_cast<int>(effect.args.integer("turn")),
                              effect.args.has("hp_condition"), effect});
        }
    }
    return offers;
}

void shorten(Battle& battle, const Choice& choice, StateKind state, Outcome& outcome) {
    const auto turns = static_cast<int>(choice.effects.front().args.integer("turn"));
    shortenState(battle, state, turnsCured(battle, *choice.user, state, turns, &outcome), outcome);
}

// The skill brings the state back when it is used again.
void keep(Battle& battle, const Choice& choice, StateKind state) {
    AbnormalState& kept = choice.user->skill.keptAbnormalState;
    kept = battle.field.status.state(state);
    kept.turn = static_cast<int>(choice.effects.front().args.integer("keep_turn"));
    kept.remainingCount = -1;
    if (state == StateKind::SecondAilmentDamageUp) {
        kept.abnormalState = StateKind::AilmentDamageUp;
    }
}

// Target and amounts stand at the same place of their lists.
SkillEffect raising(const Choice& choice, StateKind state) {
    const SkillEffect& effect = choice.effects.front();
    const std::vector<int> targets = effect.args.integers("target_abnormal_types");
    const auto place =
        static_cast<size_t>(std::ranges::find(targets, static_cast<int>(state)) - targets.begin());
    const std::vector<double> coefficients = effect.args.numbers("coefficients");
    const std::vector<int> values = effect.args.integers("values");
    SkillEffect step = effect;
    step.args.set("target_abnormal_types", "[" + std::to_string(static_cast<int>(state)) + "]");
    step.type = static_cast<int>(EffectType::IncreaseBuff);
    if (place < coefficients.size() && coefficients[place] != 0) {
        step.args.set("plus_coefficient", std::to_string(coefficients[place]));
    }
    if (place < values.size() && values[place] != 0) {
        step.args.set("plus_value", std::to_string(values[place]));
    }
    return step;
}

// Those that can grow. Two of one kind are raised together, so one is enough.
std::vector<Offer> raisable(const Battle& battle, const Choice& choice) {
    std::vector<Offer> offers;
    for (const int code : choice.effects.front().args.integers("target_abnormal_types")) {
        const AbnormalState& state = battle.field.status.state(static_cast<StateKind>(code));
        const StateKind same = infoOf(state.abnormalState).same;
        const bool isThere = same != StateKind::None &&
                             std::ranges::find(offers, same, &Offer::state) != offers.end();
        if (state.isInForce() && !isThere &&
            SkillEngine(const_cast<Battle&>(battle))
                .hasTarget(*choice.user, raising(choice, state.abnormalState))) {
            offers.push_back(offerOf(state));
        }
    }
    return offers;
}

}  // namespace

bool mayBeChosen(const Battle& battle, Actor& user, const SkillEffect& effect, const Actor& ally) {
    if (!ally.isOnField() || isOutOfReach(effect, ally)) {
        return false;
    }
    SkillEffect meant = effect;
    meant.args.remove("select");
    meant.args.set("positions", positionsOf({&ally}));
    return SkillEngine(const_cast<Battle&>(battle)).hasTarget(user, meant);
}

Offers offersOf(const Battle& battle, const Choice& choice) {
    const TeamStatus& party = battle.field.status;
    const SkillEffect& effect = choice.effects.front();
    Offers offers;
    offers.most = static_cast<int>(effect.args.integer("select_limit"));
    switch (choice.kind) {
    case ChoiceKind::CancelledStates:
        for (const StateKind state : badStates(party)) {
            if (!party.state(state).ignoreObliterate) {
                offers.states.push_back(offerOf(party.state(state)));
            }
        }
        break;
    case ChoiceKind::RaisedStates:
        offers.states = raisable(battle, choice);
        offers.most = std::min(offers.most, affordable(party, effect));
        break;
    case ChoiceKind::Buffs: offers.states = buffsOf(battle, choice); break;
    case ChoiceKind::KeptState:
        for (const StateKind state : withAlike(effect.args.integers("selectable_states"))) {
            if (party.isInForce(state)) {
                offers.states.push_back(offerOf(party.state(state)));
            }
        }
        std::ranges::sort(offers.states, {}, &Offer::state);
        offers.most = 1;
        break;
    default: break;
    }
    offers.most =
        std::clamp(offers.most, 0, std::min(kMostPicks, static_cast<int>(offers.states.size())));
    return offers;
}

void pickStates(Battle& battle, const Choice& choice, const Offers& offers,
                const std::vector<int>& picks, Outcome& outcome) {
    int picked = 0;
    // They act in the order in which they were offered.
    std::vector<int> inOrder = picks;
    std::ranges::sort(inOrder);
    for (const int pick : inOrder) {
        if (pick < 0 || pick >= static_cast<int>(offers.states.size()) || picked == offers.most) {
            continue;
        }
        ++picked;
        const Offer& offer = offers.states[static_cast<size_t>(pick)];
        switch (choice.kind) {
        case ChoiceKind::CancelledStates: shorten(battle, choice, offer.state, outcome); break;
        case ChoiceKind::RaisedStates:
            SkillEngine(battle).apply(*choice.user, raising(choice, offer.state), outcome);
            break;
        case ChoiceKind::KeptState: keep(battle, choice, offer.state); break;
        default: SkillEngine(battle).apply(*choice.user, offer.effect, outcome); break;
        }
    }
    TeamStatus& party = battle.field.status;
    if (choice.kind == ChoiceKind::RaisedStates && picked > 0) {
        const int64_t price =
            std::min(priceOf(party, choice.effects.front(), picked), party.teamHp - 1);
        hurt(battle,
             {.attacker = choice.user,
              .target = choice.user,
              .amount = std::max<int64_t>(0, price),
              .kind = DamageKind::Exempt,
              .isSkill = true},
             outcome);
    }
    refreshReadiness(battle, outcome);
}

void changeKind(Battle& battle, Actor& user, Attribute attribute, CharacterType type,
                CharacterType subType, Outcome& outcome) {
    CharacterParameter& own = user.parameter;
    if (attribute != Attribute::None) {
        own.attribute = attribute;
    }
    if (type != CharacterType::None) {
        own.characterType = type;
        own.subCharacterType = subType;
    }
    own.attributeLocked = true;
    setUpPassives(battle);
    refreshBonuses(battle, outcome);
    refreshReadiness(battle, outcome);
}

}  // namespace Quest
