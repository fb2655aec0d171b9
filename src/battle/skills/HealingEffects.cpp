/*
 * Works out how much an effect heals and gives it to the party or to enemies. The handler heal
 * either answers through wouldHeal, which changes no health, or takes the amount from amountFor,
 * clamps it to between 0 and kMostAmount and passes it on. The party is healed once as a whole,
 * from its shared health, while enemies are healed one by one with an amount worked out for each.
 * Amounts may be negative until heal clamps them.
 */
#include <algorithm>

#include "battle/rules/Health.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Strength.h"
#include "battle/skills/DamageBase.h"
#include "battle/skills/EffectHandlers.h"

namespace Quest {
namespace {

// What is missing up to a share of the most.
int64_t missing(int64_t most, int64_t health, double share) {
    // With 1000 at most, 300 left and a share of 0.5 this gives 200; a share of 0 means the whole
    // and gives 700. With 800 left and 0.5 it gives -300, which heal turns into 0.
    return scaled(most, share > 0 ? share : 1) - health;
}

int64_t allsHealing(const EffectRun& run) {
    int64_t sum = 0;
    run.field.allies.each([&](const Actor& ally) {
        // Who is blown away adds nothing to the sum.
        sum += ally.isBlownAway() ? 0 : recoveryWithoutStates(run.battle, ally);
    });
    return std::max<int64_t>(0, sum);
}

// An enemy can heal the party, too, by each of these.
int64_t enemysGift(EffectRun& run) {
    const double coefficient = run.arguments.number("coefficient");
    switch (run.arguments.integer("heal_type")) {
    case 1: return scaled(allsHealing(run), coefficient);
    case 2: return run.arguments.integer("value");
    case 3: return drawAmount(run);
    // Fills the party up to a share instead of adding one: with 1000 at most, 600 left and 0.5 it
    // gives -100, so nothing is healed.
    case 4: return scaled(run.status.totalMaxHp, coefficient) - run.status.teamHp;
    default: return 0;
    }
}

int64_t amountFor(EffectRun& run, const Actor* enemy) {
    const double coefficient = run.arguments.number("coefficient");
    // No enemy means the party, whose health is that of the team.
    const int64_t most = enemy ? enemy->parameter.maxHealth : run.status.totalMaxHp;
    const int64_t health = enemy ? enemy->parameter.health : run.status.teamHp;
    switch (run.type()) {
    case EffectType::Heal:
        return scaled(recoveryWithoutStates(run.battle, run.user, &run.outcome), coefficient);
    case EffectType::FixedHeal: return run.arguments.integer("value");
    case EffectType::RandomHeal: return drawAmount(run);
    // An enemy is filled up completely, and the coefficient counts for the party only.
    case EffectType::HealUpTo: return missing(most, health, enemy ? 1 : coefficient);
    // The party gets the share on top, an enemy is brought up to it. With 1000 at most, 300 left
    // and 0.5, the party gets 500 and the enemy 200.
    case EffectType::HealShare: return scaled(most, coefficient) - (enemy ? health : 0);
    case EffectType::EnemyHealsParty: return enemysGift(run);
    case EffectType::Absorb: return scaled(run.user.enemyAI.lastSkillDamage, coefficient);
    default: return 0;
    }
}

// Whom healing for one is for. An enemy who has just struck still aims at the party.
Actor* healedOne(const EffectRun& run) {
    Actor* const target = run.user.target.get();
    return target && target->team != run.user.team ? &run.user : target;
}

// Whether anybody has something to heal, or the party may be healed at all.
bool wouldHeal(EffectRun& run) {
    if (run.type() == EffectType::EnemyHealsParty) {
        return true;
    }
    if (run.isAllys()) {
        const TeamStatus& party = run.status;
        // Only healing up to a share is pointless for a party that already has it; the other kinds
        // are worth using even at full health.
        return !party.isInForce(StateKind::NoHealing) &&
               (run.type() != EffectType::HealUpTo || amountFor(run, nullptr) > 0);
    }
    const auto isHurt = [](const Actor& enemy) {
        return enemy.parameter.health < enemy.parameter.maxHealth;
    };
    if (run.arguments.text("location") == "single") {
        // With its last act it may bring itself back.
        const Actor* const one = healedOne(run);
        return one && isHurt(*one);
    }
    return run.field.enemies.find(
        [&](const Actor& enemy) { return enemy.isAlive() && isHurt(enemy); });
}

}  // namespace

bool heal(EffectRun& run) {
    if (run.isAsked) {
        return wouldHeal(run);
    }
    if (run.isAllys() || run.type() == EffectType::EnemyHealsParty) {
        healParty(run.battle, std::clamp<int64_t>(amountFor(run, nullptr), 0, kMostAmount),
                  run.outcome,
                  {.isWhole = run.type() == EffectType::HealUpTo,
                   .goesBeyond = run.arguments.integer("over_heal") != 0,
                   .recoils = !run.user.hasChangeAction});
        return true;
    }
    const bool isAbsorbing = run.type() == EffectType::Absorb;
    std::vector<Actor*> healed;
    if (run.arguments.text("location") == "single") {
        Actor* const one = isAbsorbing ? &run.user : healedOne(run);
        // Without a target the list stays empty instead of holding a null pointer, and the loop
        // below has nobody to heal.
        healed.assign(one ? 1 : 0, one);
    } else {
        // All of them, whatever else the effect's "location" says.
        run.field.enemies.each([&healed](Actor& enemy) {
            if (enemy.isOnField()) {
                healed.push_back(&enemy);
            }
        });
    }
    for (Actor* const enemy : healed) {
        heal(run.battle, *enemy, std::clamp<int64_t>(amountFor(run, enemy), 0, kMostAmount),
             run.outcome);
    }
    if (isAbsorbing) {
        // Cleared only after the loop, since amountFor reads it anew for each enemy. The same
        // damage is not absorbed twice.
        run.user.enemyAI.lastSkillDamage = 0;
    }
    // Absorbing counts as done even when there was no damage to draw on.
    return isAbsorbing || !healed.empty();
}

}  // namespace Quest
