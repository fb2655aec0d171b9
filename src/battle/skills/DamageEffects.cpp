/*
 * Carries out the effects that take health: blows against the other side, costs paid by the own
 * side, and deaths without a blow. For a blow, strikeAll finds the targets, passingOf settles for
 * each which defences are skipped, and the raw amount goes through the steps for an enemy or for
 * the party before deal hands it to hurt. The order of those steps matters, since some raise an
 * amount to at least 1 and later ones may still bring it to nothing. Costs go to payHealth instead
 * and meet none of these defences. What happened is gathered in the run's outcome, which the steps
 * share.
 */
#include <algorithm>
#include <array>
#include <span>

#include "battle/data/Contains.h"
#include "battle/data/EffectTypes.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/Defence.h"
#include "battle/rules/Health.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Shields.h"
#include "battle/rules/Strength.h"
#include "battle/rules/Territories.h"
#include "battle/skills/DamageBase.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/Reach.h"

namespace Quest {
namespace {

// Which steps a blow of a skill passes by.
struct Passing {
    // All that protects the target: the attacker or the kind of damage passes that.
    bool protection = false;
    // Makes deal strike with DamageKind::PiercingSkill; it also sets protection and shields.
    bool isPiercing = false;
    // All but armour.
    bool shields = false;
    // Nothing that depends on who strikes whom changes an amount that is fixed.
    bool influences = false;
    // Skips afterArmour alone; reduction, parrying and the rest still apply.
    bool armour = false;
    // Skips afterOneDamage. The target's own afterLimit is applied all the same.
    bool limit = false;
    // The one member that adds a step when true: without it the attribute factor and skillDamageOf
    // are left out.
    bool hasAttribute = true;
};

int64_t atLeastOne(int64_t damage) {
    return std::max<int64_t>(1, damage);
}

// Types that aren't listed, such as RandomDamage, go through attribute, armour and amplification
// like a share of the attack does.
bool isFixed(EffectType type) {
    switch (type) {
    case EffectType::FixedDamage:
    case EffectType::FixedBarrage:
    case EffectType::FixedPiercingDamage:
    case EffectType::UnhinderedDamage:
    // Paid for with health, and worth what they say.
    case EffectType::DamageForHp:
    case EffectType::FixedDamageForHp: return true;
    default: return false;
    }
}

// A share of the health passes nothing that is only ignored for a while.
Passing passingOf(const EffectRun& run, const Actor& target, bool isShare = false) {
    // The one type that passes protection, shields and the one-damage step by itself, whoever uses
    // it.
    const bool isUnhindered = run.type() == EffectType::UnhinderedDamage;
    const bool isAlly = run.isAllys();
    const bool isPiercing = isAlly && !isShare && ignoresDefence(run.battle, run.user, target);
    // An ally is judged by his own states and the target, an enemy by what lies on the battle. The
    // order matters: once the blow is unhindered or piercing, the later questions aren't asked.
    const bool passesAll = isUnhindered || isPiercing ||
                           (isAlly ? skillPenetrates(run.battle, run.user, target)
                                   : penetrates(run.battle, &run.outcome));
    return {
        .protection = passesAll,
        .isPiercing = isPiercing,
        .shields = passesAll || run.arguments.has("shield_penetration"),
        .influences = isFixed(run.type()),
        .armour = run.arguments.has("armor_penetration"),
        .limit = isUnhindered || run.arguments.has("without_normal_attack_penetration"),
        .hasAttribute = !run.arguments.has("unattributed"),
    };
}

int64_t strengthened(const EffectRun& run, const Actor& target, int64_t damage,
                     const Passing& passing) {
    // Both the skill's own raises and the attribute factor hang on this. An unattributed blow
    // keeps its base amount, lifted to 1 if it was less.
    if (passing.hasAttribute && !isWithoutAttribute(run.field, run.user)) {
        const float factor =
            attributeFactor(run.user.attributeInForce(), target.attributeInForce());
        damage = scaled(skillDamageOf(run.battle, run.user, damage, run.outcome),
                        static_cast<double>(factor));
    }
    return atLeastOne(damage);
}

int64_t dealtToEnemy(EffectRun& run, Actor& enemy, int64_t damage, const Passing& passing) {
    Battle& battle = run.battle;
    Actor& user = run.user;
    // A FixedDamage of 5000 skips this block and meets only the one-damage step, parrying,
    // evasion, barrier and limit. An UnhinderedDamage of 5000 goes straight to the limit.
    if (!passing.influences) {
        damage = strengthened(run, enemy, damage, passing);
        if (!passing.protection && !passing.armour) {
            damage = atLeastOne(afterArmour(battle, enemy, damage));
        }
        if (!passing.shields) {
            damage = afterReduction(battle, enemy, user, damage, passing.hasAttribute);
        }
        damage = afterTerritories(battle.field, enemy, user, damage);
        damage = amplified(battle, enemy, damage, DamageKind::Skill);
        damage = withBounty(battle, user, enemy, damage);
    }
    if (!passing.limit) {
        damage = afterOneDamage(battle, user, damage, DamageKind::Skill);
    }
    if (!passing.shields) {
        // The floor of 1 comes before evasion and the barrier, not after, so that these two can
        // still bring the blow to 0.
        damage = atLeastOne(parried(battle, enemy, user, damage, run.outcome));
        damage = afterEvasion(battle, enemy, user, damage, passing.hasAttribute);
        damage = afterBarrier(enemy, user, damage, run.outcome);
    }
    // Applied whatever the blow passes, and last, so that it holds for the amount that is really
    // dealt.
    return afterLimit(battle, enemy, damage);
}

int64_t dealtToParty(EffectRun& run, Actor& ally, int64_t damage, const Passing& passing) {
    Battle& battle = run.battle;
    Actor& user = run.user;
    if (!passing.influences) {
        // Reduction and territories weigh who strikes whom, so a fixed amount skips both even
        // where it doesn't pass shields.
        damage = passing.shields ? damage : afterReduction(battle, ally, user, damage);
        damage = afterTerritories(battle.field, ally, user, damage);
    }
    damage = passing.shields ? damage : parried(battle, ally, user, damage, run.outcome);
    // As against an enemy, the floor stands before evasion, which may still leave 0.
    damage = atLeastOne(damage);
    damage = passing.shields ? damage : afterEvasion(battle, ally, user, damage);
    if (!passing.shields && !passing.influences) {
        damage = easedForParty(battle, user, ally, damage, run.outcome);
    }
    // A fixed blow isn't amplified, but it wakes the party here instead.
    if (passing.influences) {
        wakeAll(run.battle);
    } else {
        damage = amplifiedForParty(battle, damage, run.outcome);
    }
    damage = passing.shields ? damage : afterFortress(battle, damage, run.outcome);
    // Last, because guts has to judge the amount that would really be lost. A blow that was
    // brought to 0 doesn't ask for it, so guts isn't drawn on for nothing.
    return damage > 0 ? afterGuts(battle, ally, user, damage, run.outcome) : damage;
}

void deal(EffectRun& run, Actor& target, int64_t damage, const Passing& passing) {
    // Clamped again after damageBase, since attribute, amplification and bounty may have raised
    // the amount past the most that is allowed.
    damage = std::clamp<int64_t>(damage, 0, kMostAmount);
    // Wider than passing.shields: a user in stealth or a hungry captain spares the barrier too,
    // though his blow went through the other shield steps.
    const bool passesBarrier = passing.shields || run.user.uniqueParameter.stealthTurns > 0 ||
                               isHungryCaptain(run.battle, run.user);
    hurt(run.battle,
         {.attacker = &run.user,
          .target = &target,
          .amount = damage,
          .kind = passing.isPiercing ? DamageKind::PiercingSkill : DamageKind::Skill,
          .isSkill = true,
          .hasAttribute = passing.hasAttribute,
          .isBarrage = isBarrage(run.type()),
          .sparesBarrier = passesBarrier},
         run.outcome);
    if (run.countsDamage) {
        // Counts the amount handed to hurt, once for each target struck.
        countTurnDamage(run.battle, run.user, damage);
    }
    if (run.type() == EffectType::EnemyDamage) {
        // Added up over the targets rather than set, so a blow at several leaves their sum.
        run.user.enemyAI.lastSkillDamage += damage;
    }
}

// What spares a party that is struck as a whole is seen once for all of them.
void showForAll(std::span<Outcome::Entry> entries) {
    for (Outcome::Entry& entry : entries) {
        auto* const cue = std::get_if<Cue>(&entry);
        if (cue && (cue->kind == CueKind::Endured || cue->kind == CueKind::DamageCut)) {
            cue->actor = nullptr;
        }
    }
}

// All of a side are struck, but the party has one health: one takes the blow, the others recoil.
template <class Strike>
bool strikeAll(EffectRun& run, const Strike& strike) {
    const std::vector<Actor*> targets =
        reached(run, {.side = run.opponents(), .singleIsTarget = true});
    // A blow at a single ally keeps its cues on him.
    const bool isForParty = !run.isAllys() && run.arguments.text("location") != "single";
    for (Actor* const target : targets) {
        // Each enemy has his own health and is struck in turn. For the party only the first target
        // is, or a blow of 1000 at six allies would cost 6000.
        if (run.isAllys() || target == targets.front()) {
            // Kept as an index, because the strike appends entries and may move them in memory.
            // Only those added by this strike are changed below.
            const size_t before = run.outcome.entries.size();
            strike(*target);
            if (isForParty) {
                showForAll(std::span(run.outcome.entries).subspan(before));
            }
        } else {
            run.outcome.entries.push_back(
                Order{target, orders::KnockBack{nullptr, DamageKind::Skill}});
        }
    }
    return !targets.empty();
}

// What some blows are made of has to be there.
bool hasStock(const EffectRun& run) {
    // Kept apart from damageBase, which for a counter clears what it reads and so can't be used
    // just to ask.
    const TeamStatus& party = run.status;
    const CharacterStatus& own = run.user.status;
    switch (run.type()) {
    case EffectType::RevengeDamage: return party.damageSinceAttack > 0;
    case EffectType::LastTurnDamage: return party.lastTurnDamage > 0;
    case EffectType::OverkillDamage: return party.lastTurnOverkill > 0;
    case EffectType::OverHealDamage: return own.totalOverHealed > 0;
    case EffectType::StockedDamage: return own.totalStockDamage > 0;
    case EffectType::CounterDamage: return run.user.abnormalState.counterTurns > 0;
    default: return true;
    }
}

bool canPay(const EffectRun& run) {
    // Passing this means that the cost, health less what is kept, is at least 1. With 300 to keep,
    // a party at 300 can't pay and one at 301 pays 1.
    return run.status.teamHp >= 2 && run.status.teamHp > healthToKeep(run);
}

}  // namespace

bool strike(EffectRun& run) {
    // When asked, only the stock decides; the targets aren't looked for.
    if (run.isAsked || !hasStock(run)) {
        return hasStock(run);
    }
    return strikeAll(run, [&run](Actor& target) {
        const Passing passing = passingOf(run, target);
        // Worked out anew for each target struck, so a random amount differs from enemy to enemy.
        const int64_t base = damageBase(run);
        deal(run, target,
             run.isAllys() ? dealtToEnemy(run, target, base, passing)
                           : dealtToParty(run, target, base, passing),
             passing);
    });
}

// Who can't pay doesn't strike.
bool strikeForHealth(EffectRun& run) {
    if (run.isAsked || !canPay(run)) {
        return canPay(run);
    }
    // Fixed before the strike, so that nothing the strike does to the party's health changes the
    // price.
    const int64_t cost = run.status.teamHp - healthToKeep(run);
    // Strikes before paying, because damage made of spent health is measured by the health still
    // there. The price is due even if nobody was reached.
    const bool hasStruck = strike(run);
    payHealth(run.battle, run.user, cost, run.outcome, !run.user.hasChangeAction);
    return hasStruck;
}

bool strikeShare(EffectRun& run) {
    // EnemyDamage needs a key of its own, since ofAbsorbing reads "coefficient" as a share of the
    // attack.
    const char* const key =
        run.type() == EffectType::EnemyDamage ? "percent_coefficient" : "coefficient";
    const double share = run.arguments.number(key);
    Battle& battle = run.battle;
    return strikeAll(run, [&](Actor& target) {
        // Marked as a share, so ignoring defence for a while neither makes the blow piercing nor
        // lets it pass shields.
        const Passing passing = passingOf(run, target, true);
        if (run.isAllys()) {
            const int64_t health = target.parameter.health;
            // Measured by the health that the enemy has now: a share of 0.2 takes 10,000 from
            // 50,000, before cuts. The cut and the barrier get the share as well as the amount,
            // unlike in dealtToEnemy.
            int64_t damage = shareAfterCut(battle, scaled(health, share), health);
            if (!passing.limit) {
                damage = afterOneDamage(battle, run.user, damage, DamageKind::Skill, true);
            }
            damage = atLeastOne(damage);
            if (!passing.shields) {
                damage = afterEvasion(battle, target, run.user, damage);
                damage = shareAfterBarrier(target, run.user, damage, share, run.outcome);
            }
            deal(run, target, afterLimit(battle, target, damage), passing);
            return;
        }
        // The party's common health is the measure, not that of the ally who takes the blow.
        int64_t damage = atLeastOne(scaled(run.status.teamHp, share));
        if (!passing.shields) {
            damage = afterEvasion(battle, target, run.user, damage);
            damage = shareAfterFortress(battle, damage, share, false, run.outcome);
        }
        deal(run, target, afterGuts(battle, target, run.user, damage, run.outcome), passing);
        // Who has fainted lies on only after a piercing blow at a single one.
        if (run.type() != EffectType::PercentPiercingDamage ||
            run.arguments.text("location") != "single") {
            wakeAll(run.battle);
        }
    });
}

bool hurtOwnSide(EffectRun& run) {
    const bool isPaid = canPay(run);
    // The cost is the whole effect here: the party is brought down to healthToKeep and nobody is
    // struck.
    if (isPaid && !run.isAsked) {
        payHealth(run.battle, run.user, run.status.teamHp - healthToKeep(run), run.outcome,
                  !run.user.hasChangeAction);
    }
    return isPaid;
}

// An enemy hurts himself, all enemies, or those that the effect names.
bool hurtEnemies(EffectRun& run) {
    const std::vector<uint64_t> ids = run.arguments.ids("enemy_id");
    // Naming enemies implies "all", which the ids then narrow down. With no ids everyone on the
    // field is meant, and without either argument only the user.
    const bool isForAll = run.arguments.text("location") == "all" || run.arguments.has("enemy_id");
    bool isAnybody = false;
    run.field.enemies.each([&](Actor& enemy) {
        const bool isMeant =
            isForAll ? enemy.isOnField() &&
                           (ids.empty() || contains(ids, enemy.parameter.userCharacterId))
                     : &enemy == &run.user;
        if (!isMeant) {
            return;
        }
        isAnybody = true;
        if (run.isAsked) {
            return;
        }
        // The share is of the base maximum, so it doesn't shrink as the enemy loses health. The
        // amount goes straight to hurt, past armour, shields and limit.
        const int64_t amount =
            run.arguments.has("value")
                ? run.arguments.integer("value")
                : scaled(enemy.parameter.baseMaxHealth, run.arguments.number("coefficient"));
        hurt(run.battle,
             {.attacker = &run.user,
              .target = &enemy,
              .amount = std::clamp<int64_t>(amount, 0, kMostAmount),
              .kind = DamageKind::Skill,
              .isSkill = true},
             run.outcome);
    });
    return isAnybody;
}

// Who can't pay it doesn't act, rather than fall by his own skill.
bool hurtOwnSideByMost(EffectRun& run) {
    const int64_t cost = scaled(run.status.totalMaxHp, run.arguments.number("reduce_hp_percent"));
    // Strictly less, so at least 1 health remains. With a maximum of 10,000 and a share of 0.2, a
    // party at 2,000 doesn't act and one at 2,001 does.
    const bool canPay = cost < run.status.teamHp;
    if (canPay && !run.isAsked) {
        payHealth(run.battle, run.user, cost, run.outcome, true);
    }
    return canPay;
}

// Those who can be felled outright fall one after the other.
bool killAtOnce(EffectRun& run) {
    constexpr int kTicksBetween = 4;
    constexpr int kPlacesInRow = 3;
    const bool isByChance = run.type() == EffectType::RandomInstantDeath;
    bool hasTried = false;
    bool hasKilled = false;
    for (Actor* const enemy : reached(run, {.side = Team::Enemies, .singleIsTarget = true})) {
        hasTried = true;
        if (!diesAtOnce(run, *enemy)) {
            if (isByChance) {
                run.outcome.entries.push_back(Cue{CueKind::Missed, enemy});
            }
            continue;
        }
        hasKilled = true;
        if (run.isAsked) {
            continue;
        }
        const bool isOne = run.arguments.text("location") == "single";
        // Health is set directly instead of through hurt, so no defence and no damage count comes
        // into it; the Fall order below carries the rest.
        enemy->setHealth(0);
        run.outcome.entries.push_back(Order{
            enemy,
            orders::Fall{.killer = &run.user,
                         .kind = run.type() == EffectType::InstantDeath ? orders::FallKind::Custom
                                                                        : orders::FallKind::Dying,
                         .isBySkill = true,
                         .effectFile = run.arguments.text("ssd_name"),
                         .effectFrame = static_cast<int>(run.arguments.integer("target_frame")),
                         .delay = isOne ? 0 : kTicksBetween * (enemy->slotIndex % kPlacesInRow)}});
    }
    // A try by chance has taken hold even if all were missed, as the misses are shown. When asked,
    // or for a certain death, somebody has to fall.
    return isByChance && !run.isAsked ? hasTried : hasKilled;
}

}  // namespace Quest
