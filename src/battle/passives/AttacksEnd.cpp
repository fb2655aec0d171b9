/*
 * Settles what follows the attacks of either side: healing, strikes by skills, and captains'
 * answers to enemies. endPartysAttacks() gathers the party's healing from states, skills, taps and
 * stock into one sum, while endEnemiesAttacks() turns the souls of fallen enemies into healing.
 * Between them stockHealing() lays up a part of damage, which takeStockedHealing() hands out when
 * a wave is over. Souls, stock and tap healing are emptied as they are read, so that nothing heals
 * twice.
 */
#include "battle/passives/AttacksEnd.h"

#include <algorithm>
#include <utility>

#include "battle/data/Meanwhile.h"
#include "battle/passives/CaptainBlows.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/Guts.h"
#include "battle/passives/PassiveConditions.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Health.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/Strength.h"
#include "framework/json/JsonText.h"

namespace Quest {
namespace {

// The result is 0 when there is neither an owner nor a captain.
int64_t healersRecovery(const Battle& battle, const PassiveSkill& skill) {
    // A ship heals as its captain would.
    const Actor* const healer = skill.owner ? skill.owner.get() : battle.field.captain();
    return healer ? recoveryWithoutStates(battle, *healer) : 0;
}

// A range counts before a plain amount, and that before a share of the healer's recovery.
int64_t plainHealing(Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect) {
    if (effect.range.size() == 2) {
        // The span is cut to what an int can hold, as below() is given one, and a range whose end
        // lies before its start counts as a span of 0. For {100, 150} the result is 100 +
        // below(50).
        const int64_t span = std::min<int64_t>(effect.range[1] - effect.range[0], INT32_MAX);
        return effect.range[0] + battle.random.below(static_cast<int>(std::max<int64_t>(0, span)));
    }
    // A plain amount that is set counts even if it is 0. The share needs an owner here, so a
    // ship's skill without range or amount heals nothing, whereas healingByMembers() takes the
    // captain's recovery for it.
    return effect.value  ? *effect.value
           : skill.owner ? scaled(healersRecovery(battle, skill), effect.coefficient.value_or(0))
                         : 0;
}

int64_t healingByMembers(const Battle& battle, const PassiveSkill& skill,
                         const PassiveEffect& effect) {
    // Three counted members read the entry at index 2. With none, -1 becomes a huge size_t, fails
    // the comparison with the size and gives 0. A table that hasn't exactly Party::PLACES entries
    // gives 0 as well.
    const auto place = static_cast<size_t>(countedMembers(battle.field, effect) - 1);
    if (effect.type == static_cast<int>(CaptainEffect::TurnEndHealingByMembers)) {
        return place < effect.rates.size() && effect.rates.size() == Party::PLACES
                   ? scaled(healersRecovery(battle, skill), effect.rates[place])
                   : 0;
    }
    return place < effect.amounts.size() && effect.amounts.size() == Party::PLACES
               ? effect.amounts[place]
               : 0;
}

int64_t healingOfSkills(Battle& battle, Outcome& outcome) {
    int64_t sum = 0;
    // Makes the callback for eachActing() out of a function that works out an amount. Only an
    // amount above 0 is added and has its owner noted as having acted.
    const auto add = [&](const auto& amountOf) {
        return [&, amountOf](const PassiveSkill& skill, const PassiveEffect& effect) {
            const int64_t amount = amountOf(battle, skill, effect);
            if (amount > 0) {
                sum += amount;
                noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
            }
        };
    };
    using Type = CaptainEffect;
    for (const Type type :
         {Type::TurnEndHealing, Type::TurnEndHealingSecond, Type::TurnEndHealingThird}) {
        eachActing(battle, type, add(plainHealing));
    }
    for (const Type type : {Type::TurnEndHealingByMembers, Type::TurnEndHealingByMembersToo}) {
        eachActing(battle, type, add(healingByMembers));
    }
    eachActing(battle, MemberEffect::Regeneration,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   const int64_t amount = effect.value ? *effect.value
                                                       : scaled(healersRecovery(battle, skill),
                                                                effect.coefficient.value_or(0));
                   if (amount > 0) {
                       sum += amount;
                       noteActed(&outcome, skill.owner.get(), SkillKind::Member);
                   }
               });
    return sum;
}

// Enemies who have fallen leave something that heals, once.
int64_t takeSouls(Battle& battle) {
    // The souls are gone after this even if nobody absorbs them or the healing is not used.
    const int souls = std::exchange(battle.memory.souls, 0);
    if (souls == 0) {
        return 0;
    }
    double share = 0;
    eachActing(battle, CaptainEffect::SoulAbsorption,
               [&share](const PassiveSkill& skill, const PassiveEffect& effect) {
                   // The shares of several skills add up before they are applied to the recovery
                   // of all allies; a skill without an owner adds none.
                   share += skill.owner ? effect.coefficient.value_or(0) : 0;
               });
    int64_t recovery = 0;
    battle.field.allies.each(
        [&](const Actor& ally) { recovery += recoveryWithoutStates(battle, ally); });
    const AbnormalState& state = battle.field.status.state(StateKind::SoulAbsorption);
    // With 3 souls, a recovery of 5000, a share of 0.1 and a state worth 200, this is 3 * (500 +
    // 200) = 2100.
    return souls * (scaled(recovery, share) + (state.isInForce() ? state.value : 0));
}

}  // namespace

// The party's sum already holds the parts noted at the allies and at the state, as stockHealing()
// adds each part to both. So those are merely cleared; adding them here would count them twice.
double takeStockedHealing(BattleField& field) {
    field.allies.each([](Actor& ally) { ally.status.stockDamageHealing = 0; });
    field.status.state(StateKind::StockedHealing).storedAmount = 0;
    return std::exchange(field.status.stockDamageHealing, 0);
}

bool absorbsSouls(const Battle& battle) {
    return battle.field.status.isInForce(StateKind::SoulAbsorption) ||
           anyActs(battle, CaptainTrigger::SoulAbsorption);
}

// Souls that nobody can absorb now are dropped, so that a state or skill that starts later doesn't
// heal from them.
void keepSouls(Battle& battle) {
    if (battle.memory.souls > 0 && !absorbsSouls(battle)) {
        battle.memory.souls = 0;
    }
}

void endPartysAttacks(Battle& battle, bool isWaveOver, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    const AbnormalState& regeneration = party.state(StateKind::Regeneration);
    // C++ leaves the order of these calls open, so none of them may count on what another one
    // changes. Stocked healing joins only at the end of a wave and loses its fraction in the cast;
    // until then it stays in stock.
    const int64_t healing =
        (regeneration.isInForce() ? regeneration.value : 0) + healingOfSkills(battle, outcome) +
        static_cast<int64_t>(useCrewSkill(battle, TEAM_SKILL_AUTO_HEAL, outcome)) +
        std::exchange(party.tapTimingHealPoint, 0) +
        (isWaveOver ? static_cast<int64_t>(takeStockedHealing(battle.field)) : 0);
    // The healing has been worked out before these strikes but is given after them, and not at all
    // to a party without health.
    strikeBySkills(battle, CaptainTrigger::AfterAttack, outcome);
    strikeBySkills(battle, CaptainTrigger::AfterPerfect, outcome);
    if (healing > 0 && party.teamHp > 0) {
        healParty(battle, healing, outcome);
    }
}

void answerEnemiesAttacks(Battle& battle, Outcome& outcome) {
    const std::vector<int>& strikers = battle.memory.strikers;
    // Captains don't answer in a turn that has lost the party's own attacks.
    if (battle.field.status.enemyTurnLeaderSkillFlag || strikers.empty()) {
        return;
    }
    // Lives to the end of the function, so it also covers the effects that the answers below
    // apply.
    const Meanwhile quiet(battle.memory.answered, ActionMemory::Answered::Territories);
    const Actor* last = nullptr;
    eachAnswering(battle, CaptainEffect::AfterEnemyAttack,
                  [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                      Actor* const captain = skill.owner.get();
                      // Only the first effect of each captain acts.
                      if (!captain || std::exchange(last, captain) == captain) {
                          return;
                      }
                      // A copy of the source becomes the effect that is applied; its real type and
                      // name are kept in the arguments.
                      SkillEffect answer = effect.source;
                      answer.type = static_cast<int>(effect.source.args.integer("effect_type"));
                      answer.name = effect.source.args.text("effect_name");
                      // Aimed at those who have attacked: their places replace whatever positions
                      // the effect had.
                      if (effect.source.args.text("location") == "attack_enemy") {
                          answer.args.set("positions", rizud::alt_json::writeIds(strikers));
                      }
                      if (applyEffects(battle, *captain, {answer}, outcome)) {
                          noteActed(&outcome, captain, SkillKind::Captain);
                      }
                  });
}

void endEnemiesAttacks(Battle& battle, Outcome& outcome) {
    // A captain has stood in for all that the enemies do, but not for poison, which comes later.
    showWhoStoodIn(battle, outcome);
    countDownByHits(battle, outcome);
    // Taken before the party's health is checked, so souls don't outlast this call even when the
    // party is down.
    const int64_t healing = takeSouls(battle);
    if (healing > 0 && battle.field.status.teamHp > 0) {
        healParty(battle, healing, outcome);
    }
}

// With a coefficient of 0.2, 1000 damage adds 200 to the skill's owner and the same 200 to the
// party's sum. The amounts are doubles, so that small parts from many blows aren't lost to
// rounding.
void stockHealing(Battle& battle, int64_t damage) {
    TeamStatus& party = battle.field.status;
    eachActing(battle, CaptainEffect::StockedHealing,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   if (skill.owner) {
                       const double part =
                           effect.coefficient.value_or(0) * static_cast<double>(damage);
                       skill.owner->status.stockDamageHealing += part;
                       party.stockDamageHealing += part;
                   }
               });
    AbnormalState& state = party.state(StateKind::StockedHealing);
    // The state stocks in the same way, but keeps its own part in storedAmount, as it has no owner
    // to note it at.
    if (state.isInForce()) {
        const double part = state.coefficient * static_cast<double>(damage);
        state.storedAmount += part;
        party.stockDamageHealing += part;
    }
}

}  // namespace Quest
