#include <algorithm>
#include <array>

#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/rules/Damage.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/States.h"
#include "battle/rules/Territories.h"
#include "battle/skills/DamageBase.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/Reach.h"

namespace Quest {
namespace {

// States that change how often a slot comes.
struct RateStates {
    Slot slot;
    StateKind up;
    StateKind down;
};
constexpr std::array RATES{
    RateStates{Slot::Power, StateKind::SlotRateUpPower, StateKind::SlotRateDownPower},
    RateStates{Slot::Technical, StateKind::SlotRateUpTechnical, StateKind::SlotRateDownTechnical},
    RateStates{Slot::Speed, StateKind::SlotRateUpSpeed, StateKind::SlotRateDownSpeed},
    RateStates{Slot::Heart, StateKind::SlotRateUpHeart, StateKind::SlotRateDownHeart},
    RateStates{Slot::Intellect, StateKind::SlotRateUpIntellect, StateKind::SlotRateDownIntellect},
    RateStates{Slot::Wa, StateKind::WaRateUp, StateKind::WaRateDown},
    RateStates{Slot::Sorbel, StateKind::SorbelRateUp, StateKind::SorbelRateDown},
    RateStates{Slot::Rainbow, StateKind::RainbowRateUp, StateKind::RainbowRateDown},
    RateStates{Slot::Giant, StateKind::GiantRateUp, StateKind::GiantRateDown},
    RateStates{Slot::Obstacle, StateKind::ObstacleRateUp, StateKind::ObstacleRateDown},
    RateStates{Slot::Meat, StateKind::MeatRateUp, StateKind::MeatRateDown},
    RateStates{Slot::Cooperation, StateKind::CooperationRateUp, StateKind::CooperationRateDown},
    RateStates{Slot::Bomb, StateKind::BombRateUp, StateKind::BombRateDown},
};

int64_t amountOfMaxHp(const EffectRun& run) {
    const int64_t amount = run.arguments.has("value")
                               ? run.arguments.integer("value")
                               : scaled(run.status.totalMaxHp, run.arguments.number("coefficient"));
    return std::clamp<int64_t>(amount, 0, MOST_AMOUNT);
}

bool changeMaxHp(EffectRun& run, int64_t TeamEffects::*sum) {
    run.status.*sum += amountOfMaxHp(run);
    refreshBonuses(run.battle, run.outcome);
    return true;
}

bool setRate(EffectRun& run, StateKind kind, double rate) {
    if (run.status.isInForce(kind)) {
        return false;
    }
    SkillEffect single = run.effect;
    single.args.set("coefficient", std::to_string(rate));
    return setState(run.battle, run.user, single, kind, run.outcome);
}

// As which state a kept one comes again: as none while the party is under it already.
StateKind kindOf(const TeamStatus& party, const AbnormalState& kept) {
    const StateKind kind = kept.abnormalState;
    const AbnormalState& state = party.state(kind);
    if (!state.isInForce() || state.overwriteable) {
        return kind;
    }
    const bool mayDouble =
        kind == StateKind::AilmentDamageUp && party.isInForce(StateKind::DoubleDamageUp) &&
        !party.isInForce(StateKind::SecondAilmentDamageUp) &&
        std::ranges::find_first_of(state.badStates, kept.badStates) == state.badStates.end();
    return mayDouble ? StateKind::SecondAilmentDamageUp : StateKind::None;
}

bool mayComeAgain(const EffectRun& run, const AbnormalState& kept) {
    const std::vector<int>& refused = run.status.state(StateKind::PartyImmunity).badStates;
    const bool isRefused =
        run.status.isInForce(StateKind::PartyImmunity) &&
        std::ranges::find(refused, static_cast<int>(kept.abnormalState)) != refused.end();
    return !isRefused && !run.status.noAdvantages && !run.battle.memory.advantagesAtLimit &&
           run.field.allies.find([&](const Actor& ally) {
               return !ally.isBlownAway() && affects(run.field, kept, ally);
           });
}

}  // namespace

bool raiseMaxHp(EffectRun& run) {
    return changeMaxHp(run, &TeamEffects::addedMaxHp);
}

bool lowerMaxHp(EffectRun& run) {
    return changeMaxHp(run, &TeamEffects::decreasedMaxHp);
}

bool changeSlotRates(EffectRun& run) {
    const std::vector<int> from = run.arguments.integers("from");
    const std::vector<double> rates = run.arguments.numbers("rates");
    const bool isUp = run.type() == EffectType::SlotRateUp;
    bool isSet = false;
    for (size_t i = 0; i < std::min(from.size(), rates.size()); ++i) {
        const auto known = run.battle.quest.chanceSlotRates.find(from[i]);
        const auto states = std::ranges::find(
            RATES, static_cast<Slot>(from[i] < 89 ? from[i] : from[i] - 83), &RateStates::slot);
        if (known != run.battle.quest.chanceSlotRates.end() && known->second > 0 &&
            states != RATES.end()) {
            isSet |= setRate(run, isUp ? states->up : states->down, rates[i]);
        }
    }
    return isSet;
}

bool changeOwnSlotRate(EffectRun& run) {
    const StateKind kind = run.type() == EffectType::OwnSlotRateUp ? StateKind::OwnSlotRateUp
                           : run.type() == EffectType::OwnSlotRateDown
                               ? StateKind::OwnSlotRateDown
                               : StateKind::LosingSlotRateUp;
    return setRate(run, kind, run.arguments.number("coefficient"));
}

bool raiseFortress(EffectRun& run) {
    TeamStatus& party = run.status;
    const int64_t cost = party.teamHp - healthToKeep(run);
    const bool canStand = run.field.allies.count([](const Actor& ally) {
        return !ally.isBlownAway() && ally.uniqueAbnormalState.jumpTurns <= 0 &&
               ally.uniqueAbnormalState.combineTurns <= 0 &&
               ally.uniqueAbnormalState.toyTurns <= 0 && ally.uniqueParameter.stealthTurns <= 0;
    }) == Party::PLACES;
    if (party.fortressActive || party.isInForce(StateKind::CaptainExchange) || cost <= 0 ||
        !canStand) {
        return false;
    }
    party.fortressActive = true;
    party.fortressSlot = run.user.originalSlotIndex;
    party.fortressHealth = party.fortressMaxHealth =
        std::max<int64_t>(1, scaled(cost, run.arguments.number("coefficient")));
    hurt(run.battle,
         {.attacker = &run.user,
          .target = &run.user,
          .amount = cost,
          .kind = DamageKind::Skill,
          .recoils = false,
          .isSkill = true},
         run.outcome);
    party.conditionHp = party.teamHp;
    return true;
}

// The effects come when the turns have run down; their user can't be hit by states meanwhile.
bool delaySkills(EffectRun& run) {
    const std::vector<Actor*> allies = reached(run, {.side = Team::Allies, .isByCriteria = true});
    bool isSet = false;
    for (Actor* const ally : allies) {
        CharacterUniqueParameter& own = ally->uniqueParameter;
        if (own.zemaZemaTurns > 0) {
            continue;
        }
        own.zemaZemaTurns = std::max(0, static_cast<int>(run.arguments.number("turn")));
        own.zemaZemaSkillTypes = run.arguments.integers("skill_types");
        own.zemaZemaEffectTurns = run.arguments.integers("turns");
        own.zemaZemaCoefficients.clear();
        for (const double each : run.arguments.numbers("coefficients")) {
            own.zemaZemaCoefficients.push_back(static_cast<float>(each));
        }
        own.zemaZemaCaster = run.user.originalSlotIndex;
        isSet = true;
    }
    return isSet;
}

bool forbidRevival(EffectRun& run) {
    const CharacterParameter& user = run.user.parameter;
    const bool isHelper = user.isCoopFirstLeader || user.isFriendLeader || user.isGuestLeader;
    run.battle.marks.tolu[isHelper ? 1 : 0] = true;
    return true;
}

bool putPriceOnHeads(EffectRun& run) {
    const std::vector<Actor*> enemies = reached(run, {.side = Team::Enemies});
    for (Actor* const enemy : enemies) {
        CharacterAbnormalState& own = enemy->abnormalState;
        own.bountyHeadTurns = static_cast<int>(run.arguments.number("turn"));
        own.bountyHeadValue = static_cast<int>(run.arguments.integer("count"));
        own.bountyHeadFactor = run.arguments.number("coefficient", 1);
        own.bountyHeadAttributes = run.arguments.integers("trademarks");
        own.bountyHeadTypes = run.arguments.integers("character_types");
        own.bountyHeadTags = run.arguments.integers("character_tags");
        run.outcome.entries.push_back(StateChange{StateKind::BountyHead, enemy, true});
    }
    return !enemies.empty();
}

bool extendDelay(EffectRun& run) {
    constexpr int LONGEST = 99;
    AbnormalState& delay = run.status.state(StateKind::Delay);
    const int turns = static_cast<int>(run.arguments.number("turn"));
    bool isLonger = false;
    for (Actor* const enemy : reached(run, {.side = Team::Enemies, .isByCriteria = true})) {
        if (suffersFrom(run.field, *enemy, StateKind::Delay)) {
            int& left = enemy->enemyAI.attackTurns;
            left = std::clamp(left + turns, -1, LONGEST);
            delay.turn = std::max(delay.turn, left);
            delay.delayExtendTargets.push_back(enemy->originalSlotIndex);
            run.outcome.entries.push_back(Cue{CueKind::TurnCounterUp, enemy});
            isLonger = true;
        }
    }
    return isLonger;
}

bool layTerritory(EffectRun& run) {
    for (const Territory& claim : claimTerritory(run.field, run.user, run.effect)) {
        noteTerritory(run.battle, claim);
    }
    return true;
}

// Allies who strike along with others are the stronger the more there are; the first number is for
// one alone.
bool joinBySkill(EffectRun& run) {
    if (run.field.isCombined() || run.status.isInForce(StateKind::SkillCooperation) ||
        !setState(run.battle, run.user, run.effect, run.outcome)) {
        return false;
    }
    run.status.state(StateKind::SkillCooperation).coefficient =
        run.arguments.number("coefficient_1");
    return true;
}

// A good state that a character has kept comes again; without one the player chooses which to keep.
bool keepState(EffectRun& run) {
    if (!run.isAllys()) {
        return false;
    }
    const AbnormalState& kept = run.user.skill.keptAbnormalState;
    if (!kept.isInForce()) {
        run.outcome.entries.push_back(Choice{ChoiceKind::KeptState, &run.user, {run.effect}});
        return true;
    }
    const StateKind kind = kindOf(run.status, kept);
    if (kind == StateKind::None || !mayComeAgain(run, kept)) {
        return false;
    }
    AbnormalState& state = run.status.state(kind);
    // One that makes room leaves its turns.
    const int turns = state.isInForce() ? state.left() : kept.turn;
    state = kept;
    state.abnormalState = kind;
    state.turn = turns;
    state.hpCondition = 0;
    run.outcome.entries.push_back(StateChange{kind, nullptr, true});
    return true;
}

bool boostCooperations(EffectRun& run) {
    setState(run.battle, run.user, run.effect, run.outcome);
    if (run.arguments.has("boost_character_tags") && run.arguments.has("boost_level")) {
        for (const int tag : run.arguments.integers("boost_character_tags")) {
            run.status.superCoopBoostLevels[tag] +=
                static_cast<int>(run.arguments.integer("boost_level"));
        }
    }
    return false;
}

}  // namespace Quest
