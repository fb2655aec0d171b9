/*
 * Deals the harm that comes with the turns and not with a tap: poisons, burns, strikes after the
 * attacks, bleeding, and what the party pays for slots, healing and attacks. The amounts come from
 * states in the shared TeamStatus, are worked out here, and go on to hurt or hurtParty. Two pairs
 * of calls depend on their order. repeatAfterAttacks has to store an attack's damage before
 * strikeAfterAttacks reads it, and noteBurns has to count the perfect taps before wearPartyDown
 * spends that count.
 */
#include "battle/rules/LastingHarm.h"

#include <algorithm>
#include <limits>

#include "battle/actors/Battle.h"
#include "battle/passives/CrewSkills.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/Defence.h"
#include "battle/rules/Health.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Shields.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/Territories.h"
#include "battle/special/Readiness.h"
#include "battle/taps/Targets.h"

namespace Quest {
namespace {

using K = StateKind;

void strike(Battle& battle, Actor& enemy, int64_t amount, Attribute attribute, Outcome& outcome) {
    hurt(battle,
         {.target = &enemy, .amount = amount, .kind = DamageKind::OverTime, .attribute = attribute},
         outcome);
}

// A poison that grows with each turn, up to what it is limited to.
int64_t grownPoison(const AbnormalState& state) {
    // The partner of a battle for two can say anything.
    constexpr int kMostTurns = 999;
    // A limit of zero or less means that there is none.
    const int64_t most =
        state.maxDamage > 0 ? state.maxDamage : std::numeric_limits<int64_t>::max();
    int64_t damage = std::min(state.value, most);
    if (state.turnCoefficient > 0) {
        // The limit holds at each step. A value of 100 with a coefficient of 1.5 and a limit of
        // 200 gives 150 after one turn, and 200 instead of 225 after two. Capping the turns also
        // bounds the loop. With a coefficient of zero the poison stays as it began.
        for (int turn = 0; turn < std::min(state.elapsedTurns, kMostTurns); ++turn) {
            damage = std::min(most, scaled(damage, state.turnCoefficient));
        }
    }
    return damage;
}

// A share of its most health, which the party gains for itself.
int64_t sharePoison(const Battle& battle, const Actor& enemy) {
    const AbnormalState& poison = battle.field.status.state(K::MaxHpPoison);
    const int64_t health = enemy.parameter.maxHealth;
    // While the poison is in force it takes at least 1, even if the cut leaves nothing of the
    // share.
    return poison.isInForce()
               ? std::max<int64_t>(
                     1, shareAfterCut(battle, scaled(health, poison.coefficient), health))
               : 0;
}

void poisonEnemies(Battle& battle, Outcome& outcome) {
    const BattleField& field = battle.field;
    const AbnormalState& growing = field.status.state(K::EnemyDamageUpPoison);
    const AbnormalState& plain = field.status.state(K::EnemyPoison);
    // This is asked before the poison strikes, so the party still gets its healing when the poison
    // fells the last enemy.
    const bool isAnyLeft = field.enemies.find(&Actor::isAlive);
    battle.field.enemies.each([&](Actor& enemy) {
        const CharacterAbnormalState& own = enemy.abnormalState;
        if (!enemy.isOnField()) {
            return;
        }
        // Of several poisons the growing one comes first, then the enemy's own.
        const int64_t poison = growing.isInForce()         ? grownPoison(growing)
                               : own.deadlyPoisonTurns > 0 ? own.deadlyPoisonDamage
                               : plain.isInForce()         ? plain.value
                                                           : 0;
        // The share poison comes on top of whichever poison was chosen above. Only the chosen one
        // is amplified here.
        const int64_t damage =
            sharePoison(battle, enemy) +
            (poison > 0 ? amplified(battle, enemy, poison, DamageKind::OverTime) : 0);
        if (damage > 0) {
            strike(battle, enemy, damage, enemy.attributeInForce(), outcome);
        }
    });
    const AbnormalState& share = field.status.state(K::MaxHpPoison);
    if (share.isInForce() && isAnyLeft) {
        // The party gains a share of its own most health, once, however many enemies were poisoned
        // and whatever they lost.
        healParty(battle, scaled(field.status.totalMaxHp, share.coefficient), outcome);
    }
}

// Goes through all that protects the enemy, as a hit without an attacker of its own.
int64_t afterDefence(Battle& battle, Actor& enemy, Actor& striker, const AbnormalState& state,
                     int64_t strength, bool passes, Outcome& outcome) {
    // A share is taken from the health the enemy has now, not from its most health as with
    // sharePoison. With 1000 left and 0.1 it starts from 100, before the cut.
    const int64_t health = enemy.parameter.health;
    const float factor = attributeFactor(striker.attributeInForce(), enemy.attributeInForce());
    const bool isShare = state.percentCoefficient > 0;
    int64_t damage = isShare
                         ? shareAfterCut(battle, scaled(health, state.percentCoefficient), health)
                         : scaled(strength, static_cast<double>(factor));
    // A share skips the attribute factor, armour, reduction, territories and amplification. A
    // fixed strength that passes skips only armour and reduction here.
    if (!isShare) {
        if (!passes) {
            damage = afterReduction(battle, enemy, striker, afterArmour(battle, enemy, damage));
        }
        damage = afterTerritories(battle.field, enemy, striker, damage);
        damage = amplified(battle, enemy, damage, DamageKind::Skill);
    }
    // Both sorts are raised to at least 1 at this point. Evasion, the barrier and the limit come
    // later and have no such floor, so the result may still be nothing.
    damage =
        std::max<int64_t>(1, afterOneDamage(battle, striker, damage, DamageKind::Skill, isShare));
    if (!passes) {
        damage = isShare ? damage
                         : std::max<int64_t>(1, parried(battle, enemy, striker, damage, outcome));
        damage = afterEvasion(battle, enemy, striker, damage);
        damage = afterBarrier(enemy, striker, damage, outcome);
    }
    return afterLimit(battle, enemy, damage);
}

bool repeatsAttack(const AbnormalState& state) {
    // These strikes deal a part of what their caster's attack has done, so their value is written
    // anew by repeatAfterAttacks. The others keep the value they came with.
    return state.effectType == EffectType::TurnDamageToo ||
           (state.effectType == EffectType::TurnDamageThird && !state.isUseValueKey);
}

// A share of the party's health, or a number.
int64_t strengthOf(const TeamStatus& party, const AbnormalState& state) {
    // The share is of the health the party has at this moment, so harm dealt earlier in the same
    // turn makes it smaller.
    return std::max<int64_t>(1, state.percentCoefficient > 0
                                    ? scaled(party.teamHp, state.percentCoefficient)
                                    : state.value);
}

// What slots cost that a state has brought.
void payForSlots(Battle& battle, Outcome& outcome) {
    const AbnormalState& state = battle.field.status.state(K::SlotRateWithDamage);
    if (state.turn > 0) {
        // A negative coefficient counts as no share. Only a fixed price is marked as one that can
        // be raised.
        const double share = std::max(0.0, state.percentCoefficient);
        hurtParty(battle,
                  {.damage = strengthOf(battle.field.status, state),
                   .share = share,
                   .isRaised = share == 0,
                   .recoils = true,
                   .place = NumberPlace::High},
                  outcome);
    }
}

void poisonParty(Battle& battle, Outcome& outcome) {
    const TeamStatus& party = battle.field.status;
    const AbnormalState& growing = party.state(K::DamageUpPoison);
    const AbnormalState& plain = party.state(K::Poison);
    const int64_t poison = growing.isInForce() ? grownPoison(growing)
                           : plain.isInForce() ? plain.value
                                               : 0;
    PartyHarm harm{.damage = poison, .easedBy = TEAM_SKILL_RESIST_POISON};
    // A combined party takes no poison here.
    if (poison <= 0 || battle.field.isCombined()) {
        return;
    }
    if (party.fortressActive) {
        // The fortress is struck in one go for everybody. With four allies on the field and a
        // poison of 50, it gets a damage of 50 with times at 4, not four separate harms.
        harm.times = static_cast<int>(battle.field.allies.count(&Actor::isOnField));
        hurtParty(battle, harm, outcome);
        return;
    }
    // Each is struck by himself.
    battle.field.allies.each([&](Actor& ally) {
        if (ally.isOnField()) {
            harm.target = &ally;
            hurtParty(battle, harm, outcome);
        }
    });
}

}  // namespace

Actor* meantBy(Battle& battle, const AbnormalState& state) {
    // Null tells strikeAfterAttacks to strike every enemy that stands. An enemy returned here is
    // the only one struck.
    if (state.effectType == EffectType::TurnDamageToo && state.location == "single") {
        return battle.taps.targetActor.get();
    }
    if (state.effectType != EffectType::TurnDamageThird) {
        return nullptr;
    }
    Actor* chosen = nullptr;
    battle.field.enemies.each([&](Actor& enemy) {
        // The comparison is strict, so of enemies with equal health the first one is kept. isHigh
        // picks the one with the most health, otherwise it is the one with the least.
        if (enemy.isOnField() && enemy.isAlive() &&
            (!chosen || (state.isHigh ? enemy.parameter.health > chosen->parameter.health
                                      : enemy.parameter.health < chosen->parameter.health))) {
            chosen = &enemy;
        }
    });
    return chosen;
}

void noteBurns(Battle& battle) {
    TeamStatus& party = battle.field.status;
    if (party.isInForce(K::Burn)) {
        // The count is replaced, not added to, so it stands for the latest taps only.
        party.burnTapPerfectCount =
            static_cast<int>(std::ranges::count(battle.taps.tapResults, Timing::Perfect));
    }
}

void repeatAfterAttacks(Battle& battle, const Actor& attacker, int64_t damage) {
    TeamStatus& party = battle.field.status;
    AbnormalState& first = party.state(K::TurnDamage);
    if (!first.isInForce()) {
        return;
    }
    // Without a duplicate both entries point to the same state. The second pass then writes the
    // same value again, since it is worked out from damage and not from the old value.
    for (AbnormalState* const strike :
         {&first, first.isDuplication ? &party.nextAfterAttackInfo : &first}) {
        // Only the attack of the ally who cast the state feeds it. After 2000 damage, a
        // coefficient of 0.5 stores 1000.
        if (repeatsAttack(*strike) && strike->casterIndex == attacker.originalSlotIndex) {
            strike->value = scaled(damage, strike->coefficient);
        }
    }
}

void strikeAfterAttacks(Battle& battle, const AbnormalState& state, Outcome& outcome) {
    const Actor* const source = battle.field.allies.at(state.casterIndex);
    if (!source) {
        return;
    }
    // If the caster has not attacked, the stored value would be left from an earlier attack, so it
    // counts as zero. afterDefence still raises that to 1 before evasion and the barrier.
    const int64_t strength = repeatsAttack(state) && !source->status.hasAttacked ? 0 : state.value;
    // A fresh actor that lives for this call only. It has a team and an attribute but none of the
    // caster's own parameters, and the defence rules are asked about it instead of him.
    const auto striker = engine::Ref<Actor>::adopt(new Actor());
    striker->team = Team::Allies;
    // A caster who is without attribute at the moment makes his strike so too, whatever the state
    // says.
    striker->parameter.attribute =
        isWithoutAttribute(battle.field, *source) ? Attribute::None : state.attribute;
    // Who was marked may have just fallen.
    keepCursor(battle);
    const Actor* const meant = meantBy(battle, state);
    for (Actor* const enemy : enemiesByMark(battle)) {
        if (!enemy->isOnField() || !enemy->isAlive() || (meant && meant != enemy)) {
            continue;
        }
        // Ignoring defence lets only a fixed strength pass. A share passes only if skills
        // penetrate.
        const bool passes =
            skillPenetrates(battle, *striker, *enemy) ||
            (state.percentCoefficient <= 0 && ignoresDefence(battle, *striker, *enemy));
        // Also one that does nothing is a hit, of which a barrier may endure so many.
        hurt(battle,
             {.target = enemy,
              .amount = afterDefence(battle, *enemy, *striker, state, strength, passes, outcome),
              .kind = DamageKind::Skill,
              .attribute = striker->attributeInForce(),
              .sparesBarrier = passes},
             outcome);
    }
}

void wearEnemiesDown(Battle& battle, Outcome& outcome) {
    const TeamStatus& party = battle.field.status;
    if (party.isInForce(K::TurnDamageMap)) {
        // The effects get a copy of the list, so it stays whole while they are applied, even if
        // one of them changes the party's status.
        applyEffectsOf(battle, party.state(K::TurnDamageMap),
                       std::vector(party.mapAfterAttackTurnEndEffects), outcome);
    }
    poisonEnemies(battle, outcome);
}

void burnEnemies(Battle& battle, Outcome& outcome) {
    const AbnormalState& burn = battle.field.status.state(K::EnemyBurn);
    if (!burn.isInForce()) {
        return;
    }
    battle.field.enemies.each([&](Actor& enemy) {
        if (enemy.isOnField() && enemy.isAlive()) {
            // The burn is measured by the enemy's own attack with its states, so a stronger enemy
            // burns harder. It takes at least 1.
            const int64_t strength =
                withStatesBaseAttack(battle.field, enemy, enemy.parameter.attack);
            const int64_t damage =
                amplified(battle, enemy, scaled(strength, burn.coefficient), DamageKind::OverTime);
            strike(battle, enemy, std::max<int64_t>(1, damage), enemy.attributeInForce(), outcome);
        }
    });
}

// It goes through all that protects the party.
void strikePartyAfterAttacks(Battle& battle, Outcome& outcome) {
    const AbnormalState& state = battle.field.status.state(K::EnemyTurnDamage);
    // The first ally who is not blown away is hit on behalf of the party, and his defences are the
    // ones asked. Without one nothing happens.
    Actor* const ally =
        battle.field.allies.find([](const Actor& actor) { return !actor.isBlownAway(); });
    if (!state.isInForce() || !ally) {
        return;
    }
    const auto striker = engine::Ref<Actor>::adopt(new Actor());
    striker->team = Team::Enemies;
    striker->parameter.attribute = state.attribute;
    const bool passes = penetrates(battle, &outcome);
    const double share = state.percentCoefficient;
    int64_t damage = strengthOf(battle.field.status, state);
    // A share skips reduction, parrying and territories here, and easing and amplification further
    // down. Evasion and the fortress are asked for both sorts, unless the strike passes.
    if (share <= 0) {
        if (!passes) {
            damage = afterReduction(battle, *ally, *striker, damage);
            damage = parried(battle, *ally, *striker, damage, outcome);
        }
        damage = std::max<int64_t>(1, afterTerritories(battle.field, *ally, *striker, damage));
    }
    damage = passes ? damage : afterEvasion(battle, *ally, *striker, damage);
    if (share <= 0) {
        damage = passes ? damage : easedForParty(battle, *striker, *ally, damage, outcome);
        damage = amplifiedForParty(battle, damage, outcome);
    }
    // The fortress comes after easing and amplification, so it takes the amount that would have
    // reached the party.
    if (!passes) {
        damage = share > 0 ? shareAfterFortress(battle, damage, share, false, outcome)
                           : afterFortress(battle, damage, outcome);
    }
    // Guts are asked only if something is left to survive. A strike brought down to zero is still
    // handed to hurt.
    hurt(battle,
         {.target = ally,
          .amount = damage > 0 ? afterGuts(battle, *ally, *striker, damage, outcome) : 0,
          .kind = DamageKind::AfterAttack,
          .place = NumberPlace::Middle,
          .isSkill = true,
          .hasAttribute = false},
         outcome);
}

// Each perfect tap of the last turn has hurt.
void burnParty(Battle& battle, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    // The count is spent even if the burn has ended meanwhile, so old taps cannot hurt in a later
    // turn. A value of 30 with four perfect taps makes 120.
    const int taps = std::exchange(party.burnTapPerfectCount, 0);
    const int64_t damage = scaled(party.state(K::Burn).value, taps);
    if (party.isInForce(K::Burn) && damage > 0) {
        hurtParty(battle, {.damage = damage, .recoils = true}, outcome);
    }
}

// It lowers the party's most health, and takes at least what there is no room for then.
void bleed(Battle& battle, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    const AbnormalState& state = party.state(K::Bleeding);
    if (state.turn <= 0 || state.value <= 0) {
        return;
    }
    // Say the most health is 1000, the party has 900, and 300 gets past the guard. Then left, most
    // and room are all 700, and at least 200 must be lost. If the party may go beyond its most
    // health, room is 1400 and least is 0.
    const int64_t lost = afterHealthGuard(battle, state.value);
    const int64_t left = std::max<int64_t>(0, party.totalMaxHp - lost);
    // A party that has bled to death can still be raised.
    const int64_t most = std::max(left, std::min<int64_t>(1, party.totalMaxHp));
    // This has to come before the exchange below, which overwrites totalMaxHp. If all 1000 are
    // lost, most stays at 1 and only 999 are noted as the decrease, while room is 0.
    party.decreasedMaxHp += party.totalMaxHp - most;
    party.totalMaxHpBefore = std::exchange(party.totalMaxHp, most);
    const bool goesBeyond = party.hpExtra > 0 || mayOverHeal(battle);
    const int64_t room = left * (goesBeyond ? 2 : 1);
    hurtParty(battle,
              {.damage = lost,
               .kind = DamageKind::AfterAttack,
               .least = std::max<int64_t>(0, party.teamHp - room),
               .place = NumberPlace::Low},
              outcome);
    // The party keeps no more than there is room for, however little of the harm got through.
    party.teamHp = std::min(party.teamHp, room);
    // What lies above the most health is counted afresh, since both numbers have changed.
    party.hpExtra = std::max<int64_t>(0, party.teamHp - party.totalMaxHp);
}

void payForHealing(Battle& battle, Outcome& outcome) {
    // Taking the amount out and leaving zero makes the party pay for it only once.
    const int64_t amount = std::exchange(battle.field.status.cureSlotConversionAmount, 0);
    if (amount > 0) {
        hurtParty(battle, amount, DamageKind::OverTime, outcome);
    }
}

void wearPartyDown(Battle& battle, Outcome& outcome) {
    // The order matters. A slot price that is a share is taken from the health that poison, burns
    // and bleeding have left.
    poisonParty(battle, outcome);
    burnParty(battle, outcome);
    bleed(battle, outcome);
    payForSlots(battle, outcome);
    payForHealing(battle, outcome);
}

void payForAttack(Battle& battle, Actor& payer, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    const AbnormalState& state = party.state(K::FierceBattle);
    if (state.isInForce()) {
        const int64_t share = scaled(party.totalMaxHp, state.coefficient);
        // A coefficient above zero asks for a share of the party's most health, however little
        // that is. Otherwise the fixed price is at least 1. The harm is aimed at the one who pays.
        hurtParty(battle,
                  {.damage = state.coefficient > 0 ? share : std::max<int64_t>(1, state.value),
                   .target = &payer},
                  outcome);
        party.settleHealth();
        refreshReadiness(battle, outcome);
    }
}

void healEnemies(Battle& battle, Outcome& outcome) {
    const AbnormalState& ofEnemies = battle.field.status.state(K::EnemyRegeneration);
    // Each standing enemy gets the full value, not a part of it. The fallen are left out, so this
    // raises nobody.
    if (ofEnemies.isInForce() && ofEnemies.value > 0) {
        battle.field.enemies.each([&](Actor& enemy) {
            if (enemy.isOnField() && enemy.isAlive()) {
                heal(battle, enemy, ofEnemies.value, outcome);
            }
        });
    }
}

}  // namespace Quest
