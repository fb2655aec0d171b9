/*
 * Takes health from enemies and from the party, and gives it back. An enemy has health of its own,
 * while the allies share one sum in TeamStatus, where teamHp already holds hpExtra. A Blow goes
 * through hurt, which scores it and lowers health, and then through showBlow, which enters it in
 * the outcome and lets others answer. hurtParty first works out how much harm gets through and
 * then sends one such blow. Healing is lessened by states, and then either raises the shared sum
 * or comes back as harm through hurtParty.
 */
#include "battle/rules/Health.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/HealthAnswers.h"
#include "battle/passives/PassiveConditions.h"
#include "battle/passives/PassiveMoments.h"
#include "battle/rules/Defence.h"
#include "battle/rules/FellowScores.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Shields.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

// A barrier against a number of hits loses one of them, whatever they do, and so does a charm.
void countHit(const Blow& blow) {
    CharacterAbnormalState& own = blow.target->abnormalState;
    // Only a barrier of kind None is counted here, and a blow that spares the barrier leaves its
    // count as it was.
    if (own.barrier.kind == Barrier::Kind::None && own.barrier.isUp() && !blow.sparesBarrier) {
        --own.barrier.count;
    }
    if (own.amoramTurns > 0 && own.amoramLockedTurns <= 0) {
        --own.amoramTurns;
    }
}

// countHit comes before the question whether the enemy stands, so a further hit on a fallen one
// still wears its barrier down.
void hurtEnemy(Battle& battle, const Blow& blow) {
    Actor& enemy = *blow.target;
    countHit(blow);
    if (!enemy.isStanding()) {
        return;
    }
    const int64_t health = enemy.parameter.health;
    // Only attacks and cooperation add to overkill: a blow of 100 against 30 of health adds 70.
    if (blow.amount > health &&
        (blow.kind == DamageKind::Attack || blow.kind == DamageKind::Cooperation)) {
        battle.taps.overkill += blow.amount - health;
    }
    // A lesson's blows are seen to hurt, but leave somebody for the next one.
    const int64_t least =
        battle.memory.enemiesSurvive ? std::min(health, enemy.parameter.maxHealth / 4) : 0;
    // With a most of 1000, health of 600 and a blow of 500, a lesson leaves 250 instead of 100. An
    // enemy already at 200 stays at 200, since the least is never above the health it has.
    enemy.setHealth(std::max(least, health - blow.amount));
    CharacterAbnormalState& own = enemy.abnormalState;
    // The counter gathers the whole blow, also what went beyond the enemy's health or was held
    // back by a lesson.
    if (own.counterTurns > 0) {
        own.counterDamage = sumOf(own.counterDamage, blow.amount);
    }
    battle.quest.result.addDamage(battle.progress.wave, blow.amount);
}

// What the party has beyond its most health goes first.
void hurtAllies(Battle& battle, const Blow& blow) {
    // With teamHp at 1200, of which 200 are extra, a blow of 300 takes the 200 first and then 100
    // of the rest, so 900 are left and hpExtra is 0.
    TeamStatus& party = battle.field.status;
    const int64_t damage = blow.amount;
    const int64_t before = party.teamHp;
    const int64_t base = party.teamHp - party.hpExtra;
    const int64_t fromExtra = std::min(party.hpExtra, damage);
    party.hpExtra -= fromExtra;
    party.teamHp = std::max<int64_t>(0, base - (damage - fromExtra)) + party.hpExtra;
    // These marks gather over several blows: a later blow of 0 neither clears wasDamaged nor makes
    // the party unharmed again.
    party.wasDamaged |= damage > 0;
    party.isUnharmed &= damage <= 0;
    party.shortenSkillTurnByTakenDamage |= damage > 0 && blow.kind != DamageKind::Exempt;
    if (blow.attacker && blow.attacker->team == Team::Allies) {
        // What the party pays itself counts for conditions at once, and wakes who has fainted.
        party.settleHealth();
        if (damage > 0) {
            wakeAll(battle);
        }
    } else {
        // Nobody takes revenge for the party's own price, nor for what went beyond its health.
        const int64_t lost = before - party.teamHp;
        // The loss is measured on teamHp: a blow of 300 against a party with 100 left counts as
        // 100. Each ally is then charged with the whole loss, not with a part of it.
        party.damageSinceAttack += lost;
        party.damageSinceAfterAttack += lost;
        battle.memory.untoldLoss += lost;
        battle.field.allies.each([lost](Actor& ally) {
            ally.status.totalStockDamage = sumOf(ally.status.totalStockDamage, lost);
        });
    }
}

// The first ally who isn't blown away stands for the party. Where there is none, hurtParty does
// nothing.
Actor* anyAlly(BattleField& field) {
    return field.allies.find([](const Actor& ally) { return !ally.isBlownAway(); });
}

// Somebody of two different types counts in full for both, so the sums by type may come to more
// than the total. One whose types are the same counts once.
void add(const BattleField& field, DamageTally& tally, const Actor& ally, int64_t damage) {
    tally.total += damage;
    tally.byAttribute[static_cast<size_t>(ally.attributeInForce()) % tally.byAttribute.size()] +=
        damage;
    const auto type = static_cast<size_t>(typeIndex(typeInForce(field, ally)));
    const auto subType = static_cast<size_t>(typeIndex(subTypeInForce(field, ally)));
    tally.byType[type] += damage;
    if (subType != type) {
        tally.byType[subType] += damage;
    }
}

// The coefficient goes before the value, and a state with neither leaves nothing. A value of 300
// makes 700 of 1000, and 0 of 200.
int64_t jammed(const AbnormalState& state, int64_t amount) {
    return state.coefficient != 0 ? std::max<int64_t>(0, scaled(amount, state.coefficient))
           : state.value != 0     ? std::max<int64_t>(0, amount - state.value)
                                  : 0;
}

// With 900 of at most 1000, healing by 300 leaves 200 beyond. Where that is allowed, teamHp
// becomes 1200 with 200 of it extra; otherwise it stops at 1000, and the gain told is 100.
void healPartyAnyway(Battle& battle, int64_t amount, Outcome& outcome, const HealingWay& way = {}) {
    TeamStatus& party = battle.field.status;
    const int64_t before = party.teamHp;
    const int64_t base = before - party.hpExtra + amount;
    const int64_t beyond = std::max<int64_t>(0, base - party.totalMaxHp);
    // What goes beyond is noted for the allies and put into the stock even where the party may not
    // keep it.
    if (beyond > 0) {
        battle.field.allies.each([beyond](Actor& ally) {
            ally.status.totalOverHealed += ally.isBlownAway() ? 0 : beyond;
        });
        addToStock(battle, Stock::Healing, beyond);
    }
    if (beyond > 0 && (way.goesBeyond || mayOverHeal(battle))) {
        party.hpExtra = std::min(party.hpExtra + beyond, party.totalMaxHp);
    }
    // Health above a most that has fallen isn't taken away.
    party.teamHp = std::max(party.teamHp, std::min(base, party.totalMaxHp) + party.hpExtra);
    // These sums take the whole healing, not only what the party gained by it.
    party.healedThisTurn += amount;
    party.healedSinceAttack += amount;
    outcome.entries.push_back(Cure{.amount = amount, .gained = party.teamHp - before});
    healthChanged(battle);
}

void throwBack(BattleField& field, DamageKind kind, Outcome& outcome) {
    field.allies.each([&](Actor& ally) {
        if (!ally.isBlownAway()) {
            outcome.entries.push_back(Order{&ally, orders::KnockBack{nullptr, kind}});
        }
    });
}

}  // namespace

bool mayOverHeal(const Battle& battle) {
    return battle.field.status.isInForce(StateKind::OverHeal) ||
           anyActs(battle, CaptainTrigger::OverHeal);
}

// scoreBlow runs first, while health is still what it was before the blow.
void hurt(Battle& battle, const Blow& blow) {
    scoreBlow(battle, blow);
    if (blow.target->team == Team::Enemies) {
        hurtEnemy(battle, blow);
    } else {
        hurtAllies(battle, blow);
    }
}

// The blow is entered before anything that answers it. A blow without new damage counts nothing
// down, yet answerPartysDamage still hears of it.
void showBlow(Battle& battle, const Blow& blow, Outcome& outcome) {
    outcome.entries.push_back(blow);
    if (blow.target->team == Team::Allies) {
        const int64_t damage = blow.newAmount();
        if (damage > 0) {
            countDownByDamage(battle, damage, outcome);
        }
        answerPartysDamage(battle, blow);
    }
}

void hurt(Battle& battle, const Blow& blow, Outcome& outcome) {
    hurt(battle, blow);
    showBlow(battle, blow, outcome);
}

void hurtParty(Battle& battle, int64_t damage, DamageKind kind, Outcome& outcome) {
    hurtParty(battle, {.damage = damage, .kind = kind}, outcome);
}

void hurtParty(Battle& battle, const PartyHarm& harm, Outcome& outcome) {
    Actor* const target = harm.target ? harm.target : anyAlly(battle.field);
    if (!target) {
        return;
    }
    // Only harm over time and harm by the map meet the health guard, which is applied to a single
    // strike before the strikes are added up.
    const bool isGuarded = harm.kind == DamageKind::OverTime || harm.kind == DamageKind::Map;
    const int64_t each = isGuarded ? afterHealthGuard(battle, harm.damage) : harm.damage;
    // The sum starts below zero by the least, so that only what is more can be eased. With 100 of
    // damage, 3 times, and a least of 50, 250 go on if nothing raises them; if 125 of these are
    // left, the blow is 175.
    int64_t damage = -harm.least;
    for (int i = 0; i < harm.times; ++i) {
        damage += harm.isRaised ? amplifiedForParty(battle, each, outcome) : each;
    }
    // A least of 400 against 300 of damage leaves nothing to ease, and the blow is 400.
    damage = std::max<int64_t>(0, damage);
    // Who lets the damage pass is seen only where something would hold it back.
    const bool isHeld = harm.easedBy != 0 || battle.field.status.fortressActive;
    if (!penetrates(battle, isHeld ? &outcome : nullptr)) {
        damage = afterCrew(battle, static_cast<TEAM_SKILL_TYPE>(harm.easedBy), damage, outcome);
        // A share given in the harm takes the way through shareAfterFortress; without one the
        // fortress is asked by the damage alone.
        damage = harm.share > 0 ? shareAfterFortress(battle, damage, harm.share, isGuarded, outcome)
                                : afterFortress(battle, damage, outcome);
    }
    hurt(battle,
         {.target = target,
          .amount = harm.least + damage,
          .kind = harm.kind,
          .place = harm.target ? NumberPlace::Default : harm.place,
          // Poison is told even where it does nothing, bleeding isn't.
          .showsNumber = harm.kind != DamageKind::AfterAttack || harm.least + damage > 0,
          .isSkill = true,
          .hasAttribute = false,
          .attribute = harm.attribute},
         outcome);
    // Only damage above the least throws the party back, and only if some was left after easing.
    if (harm.recoils && damage > 0) {
        throwBack(battle.field, harm.kind, outcome);
    }
}

void wakeAll(Battle& battle) {
    battle.field.allies.each([](Actor& ally) {
        ally.abnormalState.fainted = false;
        ally.abnormalState.faintFactor = 1;
    });
    // Captains who were woken count again how long the party's health has been so.
    countHealthTurns(battle, false);
}

void payHealth(Battle& battle, Actor& ally, int64_t amount, Outcome& outcome, bool recoils,
               NumberPlace place) {
    // The ship stands nowhere on the field.
    const bool isMember =
        battle.field.allies.find([&](const Actor& each) { return &each == &ally; });
    // With the ally as both attacker and target, hurtAllies takes its way for the party's own
    // price, so the loss isn't added to damageSinceAttack.
    hurt(battle,
         {.attacker = &ally,
          .target = &ally,
          .amount = amount,
          .kind = DamageKind::Skill,
          .place = isMember ? place : NumberPlace::Middle,
          .isSkill = true},
         outcome);
    if (recoils && amount > 0) {
        throwBack(battle.field, DamageKind::Skill, outcome);
    }
}

// Both sums are filled by the same rules for attributes and types. Damage that comes from no
// attack leaves shownOfAttack at 0 and adds nothing to the second.
void countTurnDamage(Battle& battle, const Actor& ally, int64_t damage, int64_t shownOfAttack) {
    add(battle.field, battle.taps.damage, ally, damage);
    add(battle.field, battle.taps.attackDamage, ally, shownOfAttack);
}

// Health stops at the enemy's most, but the cure tells the whole amount.
void heal(Battle& battle, Actor& enemy, int64_t amount, Outcome& outcome) {
    enemy.setHealth(std::min(enemy.parameter.maxHealth, enemy.parameter.health + amount));
    outcome.entries.push_back(Cure{&enemy, amount});
}

// NoHealing goes first and stops even whole healing; isWhole only gets past the jam.
int64_t afterHealingStates(const Battle& battle, int64_t amount, bool isWhole) {
    const TeamStatus& party = battle.field.status;
    if (party.isInForce(StateKind::NoHealing)) {
        return 0;
    }
    return !isWhole && party.isInForce(StateKind::HealingJam)
               ? jammed(party.state(StateKind::HealingJam), amount)
               : amount;
}

// States lessen the healing before it is turned, so a jam makes the harm smaller too. The harm is
// of the kind OverTime, which the health guard in hurtParty still eases.
void healParty(Battle& battle, int64_t amount, Outcome& outcome, const HealingWay& way) {
    amount = afterHealingStates(battle, amount, way.isWhole);
    if (battle.field.status.isInForce(StateKind::HealingToDamage)) {
        hurtParty(battle, amount, DamageKind::OverTime, outcome);
        if (way.recoils && amount > 0) {
            throwBack(battle.field, DamageKind::OverTime, outcome);
        }
    } else {
        healPartyAnyway(battle, amount, outcome, way);
    }
    battle.field.status.settleHealth();
}

// The share is set to 0 as it is taken, so a second call for the same owner takes nothing more.
// The bound at 0 keeps small rounding errors from leaving a negative stock.
void loseStockedHealing(TeamStatus& party, double& share) {
    party.stockDamageHealing = std::max(0.0, party.stockDamageHealing - std::exchange(share, 0));
}

// While the state lasts the amount is only added up here. Unlike healParty, this neither asks
// afterHealingStates nor settles the health.
void healPartyBySlots(Battle& battle, int64_t amount, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    if (party.isInForce(StateKind::CureSlotToDamage)) {
        party.cureSlotConversionAmount += amount;
    } else {
        healPartyAnyway(battle, amount, outcome);
    }
}

}  // namespace Quest
