/*
 * Carries a number through the members', potential and supporters' skills for one step of a
 * calculation. withMembers(), withPotentials() and withSupporters() choose an effect type and a
 * way to change the number for the step; changed() then walks the acting effects, hands the result
 * of each to the next and notes whose skill made a difference. A step that a family doesn't know
 * returns the number as it came. All three expect purpose.actor to be set. getPenetration() and
 * healingByTap() walk the effects for results of their own.
 */
#include "battle/passives/MemberValues.h"

#include <algorithm>
#include <array>

#include "battle/data/Contains.h"
#include "battle/passives/PassiveValues.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/rules/TimingWorth.h"

// What members', potential and supporters' skills make of numbers.
namespace Quest {
namespace {

using View = PassiveView;

// A value of 0 stays 0, but for a bonus that was drawn.
int64_t added(const PassiveEffect& effect, int64_t value) {
    // With a value of 20 and a drawn bonus of 5, 100 becomes 125, but 0 becomes just 5.
    return (value == 0 ? 0 : value + effect.value.value_or(0)) + effect.bonus;
}

bool lists(const std::vector<int>& list, Attribute attribute) {
    return contains(list, attribute);
}

// ---- members ----

int64_t againstAttributes(const View& view, int64_t damage) {
    // Without a target there is no attribute to compare, and the damage stays as it is.
    const Actor* const target = view.purpose.target;
    return target && lists(view.effect.attributes, target->attributeInForce())
               ? multiplied(view, damage)
               : damage;
}

int64_t withExtraDamage(const View& view, int64_t damage) {
    const Purpose& purpose = view.purpose;
    // Hits past the counted ones bring no extra damage, nor does a tap that wasn't well timed.
    if (purpose.hitIndex >= purpose.hitCount || !isWellTimed(purpose.actor->lastTapTiming)) {
        return damage;
    }
    // Rests on the attack of the skill's owner, not of whoever strikes. A coefficient takes
    // precedence over a fixed value: an attack of 1000 with 0.5 makes 500, and an attribute factor
    // of 2 then adds 1000.
    const int64_t base =
        view.effect.coefficient
            ? scaled(attackWithoutStates(view.battle, *view.owner), *view.effect.coefficient)
            : view.effect.value.value_or(0);
    // The attribute factor counts only if the effect has an attribute and its owner has one in
    // force; otherwise the factor is 1.
    const bool hasAttribute =
        !view.effect.isWithoutAttribute && view.owner->attributeInForce() != Attribute::None;
    const auto factor = hasAttribute ? static_cast<double>(view.purpose.attributeFactor) : 1;
    // A product below 0 adds nothing rather than lowering the damage.
    return damage + std::max<int64_t>(0, scaled(base, factor));
}

// ---- potential skills ----

int64_t bonusByHealing(const View& view) {
    const PassiveEffect& effect = view.effect;
    const int64_t healed = healedFor(view.battle);
    if (effect.value) {
        // The band named health is held against the amount healed here, not against a share of
        // health.
        return effect.health.holds(static_cast<double>(healed)) ? *effect.value : 0;
    }
    if (effect.bounds.size() < 2 || effect.range.size() < 2) {
        return 0;
    }
    // Between the bounds the bonus grows evenly: with bounds 1000 and 5000 and a range from 100 to
    // 500, 2000 healed is a share of 0.25 and gives 200. Less than 1000 gives 100, more than 5000
    // gives 500. Equal bounds divide by 1 instead of 0.
    const double share =
        static_cast<double>(healed - effect.bounds[0]) /
        static_cast<double>(std::max<int64_t>(1, effect.bounds[1] - effect.bounds[0]));
    return effect.range[0] + scaled(effect.range[1] - effect.range[0], std::clamp(share, 0.0, 1.0));
}

// What states make of the chance and the strength of critical attacks.
double ofState(const View& view, StateKind kind) {
    // An actor who isn't under the state gets 0, which leaves the sums in criticalDamage() as they
    // were.
    return isUnder(view.battle.field, *view.purpose.actor, kind)
               ? view.battle.field.status.state(kind).coefficient
               : 0;
}

int64_t criticalDamage(const View& view, int64_t damage) {
    // The state holds a fraction, while isLucky() counts in percent: 0.25 adds 25 to the rate.
    const auto bonus = static_cast<int>(scaled(100, ofState(view, StateKind::CriticalRate)));
    if (view.purpose.actor->lastTapTiming != Timing::Perfect || !view.effect.coefficient ||
        !isLucky(view.battle, view.skill, view.effect, view.purpose.actor, bonus)) {
        return 0;
    }
    // Only the extra part is returned, not the whole damage. For 1000 damage, 0.5 from the skill
    // and 0.25 from the state give 750. A state that weakens can bring this down to 0, but not
    // below.
    return scaled(
        damage, std::max(0.0, *view.effect.coefficient + ofState(view, StateKind::CriticalDamage)));
}

int64_t reduced(const PassiveEffect& effect, int64_t damage) {
    // A coefficient of 0.25 leaves 750 of 1000, and at least 1 always remains. Callers take the
    // smaller of this and the old damage, so that 0 isn't raised to 1 and a negative coefficient
    // can't add to it.
    return std::max<int64_t>(1, scaled(damage, 1 - effect.coefficient.value_or(0)));
}

// ---- supporters ----

int64_t againstKinds(const View& view, int64_t damage) {
    const Actor* const target = view.purpose.target;
    // Either match is enough. The groups include those that addSubGroups() has added for this
    // quest.
    const bool isMeant =
        target && (lists(view.effect.attributes, target->attributeInForce()) ||
                   contains(view.effect.groups, target->parameter.characterGroupId));
    return isMeant ? multiplied(view, damage) : damage;
}

int64_t addedFrom(const View& view, int64_t value, int64_t ofSupporter) {
    return value + scaled(ofSupporter, view.effect.coefficient.value_or(0));
}

// Asks all effects of a type, one after the other.
template <class Type, class Change>
int64_t changed(const Battle& battle, Type type, int64_t value, const Purpose& purpose,
                SkillKind kind, const Change& change) {
    eachActing(battle, type, [&](const PassiveSkill& skill, const PassiveEffect& effect) {
        const int64_t result = change(View{battle, skill, effect, purpose}, value);
        // Compared before the value is overwritten, and only for the first hit, so an attack of
        // many hits doesn't note the same skill with each of them.
        if (result != value && purpose.hitIndex == 0) {
            noteActed(purpose.outcome, skill.owner.get(), kind);
        }
        value = result;
    });
    return value;
}

}  // namespace

int64_t withMembers(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose) {
    const auto change = [&](MemberEffect type, const auto& make) {
        return changed(battle, type, value, purpose, SkillKind::Member,
                       [&](const View& view, int64_t current) {
                           // An effect that doesn't reach the actor gives the number back
                           // unchanged, which also keeps changed() from noting its owner.
                           return reaches(battle, view.skill, view.effect, *purpose.actor)
                                      ? make(view, current)
                                      : current;
                       });
    };
    const auto add = [](const View& view, int64_t current) { return added(view.effect, current); };
    switch (step) {
    case ValueStep::BaseAttackAdded: return change(MemberEffect::BaseAttack, add);
    case ValueStep::BaseAttackMultiplied: return change(MemberEffect::BaseAttack, multiplied);
    case ValueStep::BaseHealingAdded: return change(MemberEffect::BaseHealing, add);
    case ValueStep::BaseHealingMultiplied: return change(MemberEffect::BaseHealing, multiplied);
    case ValueStep::BaseStaminaAdded: return change(MemberEffect::BaseStamina, add);
    case ValueStep::BaseStaminaMultiplied: return change(MemberEffect::BaseStamina, multiplied);
    case ValueStep::ExtraDamage: return change(MemberEffect::AdditionalDamage, withExtraDamage);
    case ValueStep::DamageDealt: return change(MemberEffect::DamageByAttribute, againstAttributes);
    default: return value;
    }
}

int64_t withPotentials(const Battle& battle, ValueStep step, int64_t value,
                       const Purpose& purpose) {
    // Critical attacks are all reckoned from this number, not from one another's results: 1000
    // with two of 0.5 makes 2000, not 2250.
    const int64_t before = value;
    const auto change = [&](PotentialEffect type, const auto& make) {
        return changed(battle, type, value, purpose, SkillKind::Potential,
                       [&](const View& view, int64_t current) {
                           return reaches(battle, view.skill, view.effect, *purpose.actor)
                                      ? make(view, current)
                                      : current;
                       });
    };
    const auto ifLucky = [](const auto& make) {
        // Holds its own copy of make, since the lambda it returns is used after the argument's own
        // scope has ended. No attacker is passed to isLucky(), so the draw doesn't depend on tap
        // order or strikes.
        return [make](const View& view, int64_t current) {
            return isLucky(view.battle, view.skill, view.effect) ? make(view, current) : current;
        };
    };
    switch (step) {
    case ValueStep::BaseAttackAdded:
        return change(PotentialEffect::AttackUpWhenHurt,
                      ifLucky([](const View& view, int64_t attack) {
                          return attack + view.effect.value.value_or(0);
                      }));
    case ValueStep::LateBaseAttackAdded:
        return change(PotentialEffect::BaseAttackByHealing,
                      ifLucky([](const View& view, int64_t attack) {
                          return attack + bonusByHealing(view);
                      }));
    case ValueStep::BaseAttackMultiplied:
        // Asks isLucky() about the same effect as BaseAttackAdded does, hence with the same number
        // while persistRandom stays the same: the added and the multiplied part then succeed or
        // fail together.
        return change(
            PotentialEffect::AttackUpWhenHurt,
            ifLucky([](const View& view, int64_t attack) { return multiplied(view, attack); }));
    case ValueStep::CriticalDamage:
        return change(PotentialEffect::CriticalAttack, [before](const View& view, int64_t damage) {
            const int64_t more = criticalDamage(view, before);
            // Noted with any hit: the perfect tap may come while he strikes already.
            if (more > 0) {
                noteActed(view.purpose.outcome, view.owner, SkillKind::Potential);
            }
            return damage + more;
        });
    case ValueStep::DamageTaken:
        return change(PotentialEffect::DamageReduction, [](const View& view, int64_t damage) {
            return std::min(damage, reduced(view.effect, damage));
        });
    default: return value;
    }
}

int64_t withSupporters(const Battle& battle, ValueStep step, int64_t value,
                       const Purpose& purpose) {
    // Each acts for his member alone, but for what he keeps off the party.
    const auto change = [&](const auto& type, const auto& make) {
        // Writes to the outer value, unlike the helpers of the same name above. That lets a step
        // call it twice, the second call going on from what the first one made.
        value = changed(battle, type, value, purpose, SkillKind::Support,
                        [&](const View& view, int64_t current) {
                            return view.owner->supportedActor.get() == purpose.actor &&
                                           reaches(battle, view.skill, view.effect, *purpose.actor)
                                       ? make(view, current)
                                       : current;
                        });
        return value;
    };
    const auto add = [](const View& view, int64_t current) { return added(view.effect, current); };
    switch (step) {
    case ValueStep::BaseAttackAdded: return change(SupporterEffect::BaseAttack, add);
    case ValueStep::BaseAttackMultiplied:
        // The result is already in value, so it needn't be taken here. The share of the
        // supporter's own attack comes after the multiplying and isn't multiplied itself: if 1000
        // has become 1500, an own attack of 800 at 0.25 makes 1700.
        change(SupporterEffect::BaseAttack, multiplied);
        return change(SupporterEffect::OwnAttackAdded, [](const View& view, int64_t attack) {
            return addedFrom(view, attack, view.owner->parameter.attack);
        });
    case ValueStep::BaseHealingAdded: return change(SupporterEffect::BaseHealing, add);
    case ValueStep::BaseHealingMultiplied:
        change(SupporterEffect::BaseHealing, multiplied);
        // The share comes from the supporter's baseRecovery, again after the multiplying.
        return change(SupporterEffect::OwnHealingAdded, [](const View& view, int64_t healing) {
            return addedFrom(view, healing, view.owner->status.baseRecovery);
        });
    case ValueStep::BaseStaminaAdded: return change(SupporterEffect::BaseStamina, add);
    case ValueStep::BaseStaminaMultiplied:
        // For health both come in the order of the skill's list.
        return change(std::array{SupporterEffect::BaseStamina, SupporterEffect::OwnStaminaAdded},
                      [](const View& view, int64_t stamina) {
                          const bool isOwn =
                              view.effect.type == static_cast<int>(SupporterEffect::BaseStamina);
                          return isOwn ? multiplied(view, stamina)
                                       : addedFrom(view, stamina,
                                                   view.owner->parameter.baseMaxHealth);
                      });
    case ValueStep::DamageDealt: return change(SupporterEffect::DamageUp, againstKinds);
    case ValueStep::DamageTaken:
        // Goes to changed() directly, past the test for the supported member, so it helps
        // whichever ally is struck. An empty list of attributes means all of them; otherwise the
        // attribute of the one struck has to be listed.
        return changed(battle, SupporterEffect::DamageReduction, value, purpose, SkillKind::Support,
                       [&](const View& view, int64_t damage) {
                           const std::vector<int>& attributes = view.effect.attributes;
                           const bool isMeant =
                               attributes.empty() ||
                               lists(attributes, purpose.actor->attributeInForce());
                           return isMeant ? std::min(damage, reduced(view.effect, damage)) : damage;
                       });
    default: return value;
    }
}

Penetration getPenetration(const Battle& battle) {
    const BattleField& field = battle.field;
    // Allies blown away don't count towards any rate.
    const auto countOf = [&field](const auto& fits) {
        return field.allies.count(
            [&](const Actor& ally) { return !ally.isBlownAway() && fits(ally); });
    };
    // The pointer to member says which list of the criteria holds the codes to count. Rates of
    // several effects don't add up: the highest wins, an equal one later changes nothing, and with
    // no acting effect the default rate remains.
    const auto best = [&](PotentialEffect type, const std::vector<int> Criteria::*list,
                          const auto& isOf) {
        SharedRate most;
        eachActing(battle, type, [&](const PassiveSkill&, const PassiveEffect& effect) {
            const SharedRate rate = getSharedRate(effect.whom.*list, effect.rates, [&](int code) {
                return countOf([&](const Actor& ally) { return isOf(ally, code); });
            });
            most = rate.rate > most.rate ? rate : most;
        });
        return most;
    };
    return {battle.quest.questData2.oneTrillionPenetrateCoefficient,
            best(PotentialEffect::TrillionByAttribute, &Criteria::trademarks,
                 [](const Actor& ally, int code) {
                     // The codes in the trademarks list are compared with the number of the
                     // attribute in force.
                     return static_cast<int>(ally.attributeInForce()) == code;
                 }),
            best(PotentialEffect::TrillionByType, &Criteria::characterTypes,
                 [&field](const Actor& ally, int code) {
                     // An ally counts once for a code, even if both his type and his subtype match
                     // it.
                     return static_cast<int>(typeInForce(field, ally)) == code ||
                            static_cast<int>(subTypeInForce(field, ally)) == code;
                 })};
}

int64_t healingByTap(const Battle& battle, const Actor& tapped, Timing timing, Outcome& outcome) {
    int64_t healing = 0;
    eachActing(
        battle, PotentialEffect::TimingHealing,
        [&](const PassiveSkill& skill, const PassiveEffect& effect) {
            // Effects without a timing or a coefficient heal nothing. The draw includes the tapped
            // character's tap order, so the same effect may succeed for one tap and fail for
            // another.
            if (effect.tapTiming && accepts(*effect.tapTiming, timing) && effect.coefficient &&
                reaches(battle, skill, effect, tapped) && isLucky(battle, skill, effect, &tapped)) {
                // Healing of several effects adds up, each from its owner's recovery and not from
                // that of the one tapped.
                healing +=
                    scaled(recoveryWithoutStates(battle, *skill.owner.get()), *effect.coefficient);
                noteActed(&outcome, skill.owner.get(), SkillKind::Potential);
                // By isActing(), an effect with unmet conditions acts only if grantedBy() finds a
                // captain, which is why its result is used below without a check.
                if (!conditionsHold(battle, effect, skill.owner.get())) {
                    // A captain lets him do so all the same.
                    noteActed(&outcome,
                              grantedBy(battle, CaptainEffect::TimingHealingToo)->owner.get(),
                              SkillKind::Captain);
                }
            }
        });
    return healing;
}

}  // namespace Quest
