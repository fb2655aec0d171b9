/*
 * Applies the effects that harm, heal or move gauges to the targets of one use. Harm is built up
 * for each target from a base by kind, then the captain's protection, range, armour and abilities;
 * only then do shields take their part and health is lowered. Healing goes through the same fading
 * by range but skips the other steps. What a use has reached is noted along the way in its run, if
 * it has one.
 */
#include "arenafight/rules/HarmKinds.h"

#include <algorithm>

#include "arenafight/data/SkillKinds.h"
#include "arenafight/rules/Abilities.h"
#include "arenafight/rules/Attacks.h"
#include "arenafight/rules/Cut.h"
#include "arenafight/rules/Harm.h"
#include "arenafight/rules/Health.h"
#include "arenafight/rules/Targets.h"
#include "arenafight/rules/Values.h"

namespace arenafight {
namespace {

namespace K = SkillKinds;

float product(float factor, int value) {
    return factor * static_cast<float>(value);
}

// What the user keeps of his health.
int healthKept(const Fighter& user, const Effect& effect) {
    // A fixed amount, when set, goes before the share of his present health.
    return effect.healthKept != 0 ? effect.healthKept
                                  : cut(product(effect.healthShareKept, user.health));
}

int baseHarm(const EffectUse& use, const Fighter& target, int& changes) {
    const Effect& effect = use.effect;
    // At least 1, as two of the kinds divide by it.
    const int count = std::max(1, static_cast<int>(use.targets.size()));
    const auto protect = [&](Protection protection, float factor) {
        return arenafight::protect(use.fight, use.user, target, protection, factor,
                                   effect.isUnattributed, changes);
    };
    switch (effect.kind) {
    case K::FixedHarm: return cut(product(protect(Protection::FromFixed, 1), effect.value));
    case K::FixedDividedHarm:
        // The quotient is passed on as a whole number, so 100 among 3 targets gives 33 each.
        // DividedHarm divides its coefficient instead and loses nothing at that point.
        return cut(product(protect(Protection::FromFixed, 1), effect.value / count));
    case K::HarmByHealth:
        return cut(product(protect(Protection::FromShares, effect.coefficient), target.health));
    case K::DrawnHarm: return drawFrom(use.fight.random, effect.span, true);
    case K::PaidHarm: return paidHarm(use.user, effect);
    case K::PiercingHarm:
        return cut(
            product(protect(Protection::FromPiercing, effect.coefficient), attackOf(use.user)));
    case K::DividedHarm:
        return cut(product(effect.coefficient / static_cast<float>(count), attackOf(use.user)));
    default: return cut(product(effect.coefficient, attackOf(use.user)));
    }
}

// Who stands somewhat beyond the range gets less.
int faded(const EffectUse& use, const Fighter& target, int amount) {
    const double beyond = beyondReach(use.user, use.effect, target);
    const Range& range = use.effect.range;
    // Width of the zone past the reach where the amount falls evenly to 0. With reach 100 and
    // stretch 1.5 it is 50, so a target 25 beyond gets half. Without such a zone the full amount
    // stays, which also avoids a division by 0.
    const float fade = range.reach * range.stretch - range.reach;
    return beyond <= 0 || fade <= 0
               ? amount
               : cut(product(static_cast<float>(std::max(0.0, 1 - beyond / fade)), amount));
}

int harmOn(EffectUse& use, const Fighter& target, int& changes) {
    const Effect& effect = use.effect;
    int harm = baseHarm(use, target, changes);
    if (use.user.isCaptain && harm > 0) {
        harm = cut(product(protect(use.fight, use.user, target, Protection::FromCaptains, 1,
                                   effect.isUnattributed, changes),
                           harm));
    }
    harm = faded(use, target, harm);
    // These kinds skip armour only; the abilities below still change them.
    const bool passesArmour = effect.kind == K::FixedHarm || effect.kind == K::FixedDividedHarm ||
                              effect.kind == K::HarmByHealth || effect.kind == K::PiercingHarm;
    harm = passesArmour ? std::max(0, harm) : pastArmour(target, harm);
    // Whoever is hit loses at least 1, even where fading or armour has left nothing.
    return std::max(
        1, changedByAbilities(use.fight, use.user, target, harm, effect.isUnattributed, changes));
}

void payWithHealth(EffectUse& use) {
    Fighter& user = use.user;
    // He keeps at least 1, so the price alone can't bring him down. With 500 health and a fifth
    // kept he pays 400, less what his shields take.
    const int kept = std::max(1, healthKept(user, use.effect));
    const int price = std::max(0, user.health - kept);
    use.fight.tell({.kind = EventKind::Harm, .by = user.id, .who = user.id, .value = price});
    hurt(use.fight, user, pastShields(use.fight, user, price), user.id, FallCheck::Now);
}

int healingFor(const EffectUse& use, const Fighter& target) {
    const Effect& effect = use.effect;
    switch (effect.kind) {
    case K::Healing: return cut(product(effect.coefficient, restorationOf(use.user)));
    case K::FixedHealing: return effect.value;
    // Measured by the target's greatest health, while HarmByHealth goes by what he has at present.
    case K::HealingByHealth: return cut(product(effect.coefficient, target.greatestHealth));
    default: return drawFrom(use.fight.random, effect.span, false);
    }
}

}  // namespace

int paidHarm(const Fighter& user, const Effect& effect) {
    // Grows with the health he gives up: with 1000 health, a quarter kept and coefficient 2 it is
    // 1500. It has to be read before he pays.
    return std::max(0, cut(product(effect.coefficient, user.health - healthKept(user, effect))));
}

void touch(EffectUse& use, const Fighter& target) {
    // Uses without a run note nothing, and each fighter is noted once however often he is reached.
    if (use.run && !use.run->touched.contains(target.id)) {
        use.run->touched.push_back(target.id);
    }
}

void harmTargets(EffectUse& use) {
    eachTarget(use, [&use](Fighter& target) {
        if (target.hasAvoided) {
            return;
        }
        int changes = 0;
        const int harm = harmOn(use, target, changes);
        // The event carries the harm before shields, with the flags gathered in changes.
        use.fight.tell({.kind = EventKind::Harm,
                        .by = use.user.id,
                        .who = target.id,
                        .value = harm,
                        .detail = changes});
        // Piercing harm goes around the shields and leaves their points as they are.
        const int left =
            use.effect.kind == K::PiercingHarm ? harm : pastShields(use.fight, target, harm);
        // Comes before hurt, so that it doesn't act on somebody whom this very harm has felled.
        stagger(use.fight, target);
        hurt(use.fight, target, left, use.user.id, FallCheck::Now);
        touch(use, target);
    });
    // Paid once and after the last target, since the harm to each is worked out from the user's
    // health at that moment.
    if (use.effect.kind == K::PaidHarm) {
        payWithHealth(use);
    }
}

void healTargets(EffectUse& use) {
    eachTarget(use, [&use](Fighter& target) {
        heal(use.fight, target, faded(use, target, healingFor(use, target)), use.user.id);
        touch(use, target);
    });
}

void changeGauge(Fighter& fighter, double share) {
    const int change = cut(share * fighter.gaugeSize());
    // Added in 64 bits, so a large change can't overflow before it is clamped. With size 1000 and
    // gauge 900, a share of 0.25 stops at 1000. The inner max keeps the upper bound from dropping
    // below the lower.
    fighter.gauge = static_cast<int>(std::clamp<int64_t>(
        static_cast<int64_t>(fighter.gauge) + change, 0, std::max(0, fighter.gaugeSize())));
}

void fillGauges(EffectUse& use) {
    eachTarget(use, [&use](Fighter& target) {
        if (target.activeSkill()) {
            changeGauge(target, use.effect.gaugeShare);
            touch(use, target);
        }
    });
}

void drainGauges(EffectUse& use) {
    eachTarget(use, [&use](Fighter& target) {
        if (target.activeSkill() && !target.hasAvoided) {
            changeGauge(target, -use.effect.gaugeShare);
            // Counted even if the gauge was empty already.
            use.fight.count(target.id, FighterCount::Delays);
            touch(use, target);
        }
    });
}

}  // namespace arenafight
