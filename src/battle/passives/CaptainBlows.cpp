/*
 * Works out and deals the blows of captains, or of the ship where a skill has no owner.
 * strikeBySkills gathers the effects due at a moment and passes them one by one to strikeAsSeen,
 * which brings the mark up to date before strikeBySkill goes through the enemies. For each enemy,
 * a fixed amount or a share of its health runs through a chain of rules, and hurt takes the
 * result. One type of effect strikes nobody itself but applies another skill effect by chance.
 */
#include "battle/passives/CaptainBlows.h"

#include <algorithm>

#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/Defence.h"
#include "battle/rules/Health.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Shields.h"
#include "battle/rules/Strength.h"
#include "battle/rules/Territories.h"
#include "battle/skills/EffectTargets.h"
#include "battle/taps/Targets.h"

namespace Quest {
namespace {

constexpr DamageKind kKind = DamageKind::AfterAttack;

// The ship strikes with the attribute of whom it strikes.
class Striker {
public:
    // Without an owner a bare ally is made to stand for the ship, because the damage rules need an
    // Actor as striker. m_ship holds it, so it lives no longer than this Striker.
    explicit Striker(const PassiveSkill& skill) : m_actor(skill.owner.get()) {
        if (!m_actor) {
            m_ship = engine::Ref<Actor>::adopt(new Actor());
            m_ship->team = Team::Allies;
        }
    }
    Actor& against(const Actor& enemy) const {
        if (m_actor) {
            return *m_actor;
        }
        m_ship->parameter.attribute = enemy.attributeInForce();
        return *m_ship;
    }

private:
    Actor* m_actor;
    engine::Ref<Actor> m_ship;
};

int perfectTaps(const Battle& battle) {
    return static_cast<int>(std::ranges::count(battle.taps.tapResults, Timing::Perfect));
}

// The amount before any enemy's rules. The ship has no attack, so only a set value or the damage
// of Revenge gives it more than 0 here.
int64_t amountOf(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect) {
    const int64_t attack = skill.owner ? attackWithoutStates(battle, *skill.owner.get()) : 0;
    switch (static_cast<CaptainEffect>(effect.type)) {
    case CaptainEffect::Revenge:
        return scaled(battle.field.status.damageSinceAfterAttack, effect.coefficient.value_or(0));
    case CaptainEffect::AfterPerfect: {
        const auto taps = static_cast<size_t>(perfectTaps(battle));
        // The first rate is for one perfect tap, and the last also holds for any more: with three
        // rates, two taps take index 1 and five take index 2. There must be at least one tap, or
        // the index would wrap around; strikeBySkill sees to that.
        return effect.rates.empty()
                   ? attack
                   : scaled(attack, effect.rates[std::min(taps, effect.rates.size()) - 1]);
    }
    default: return effect.value.value_or(scaled(attack, effect.coefficient.value_or(0)));
    }
}

int64_t afterDefence(Battle& battle, Actor& striker, Actor& enemy, int64_t damage,
                     bool hasAttribute) {
    // The field may take the striker's attribute away. That drops the factor only; afterReduction
    // is still told what the effect itself says.
    const bool counts = hasAttribute && !isWithoutAttribute(battle.field, striker);
    if (counts) {
        damage = scaled(damage, static_cast<double>(attributeFactor(striker.attributeInForce(),
                                                                    enemy.attributeInForce())));
    }
    // Raised to 1 before armour, so that a captain with no attack, or the ship, still brings
    // something into the rules that follow.
    damage = afterArmour(battle, enemy, std::max<int64_t>(1, damage));
    damage = afterReduction(battle, enemy, striker, damage, hasAttribute);
    damage = afterTerritories(battle.field, enemy, striker, damage);
    return amplified(battle, enemy, damage, kKind);
}

// AfterAttackFixed skips attribute, armour, reduction, territories and amplifying, but can still
// be changed by the rules for one damage, parrying, evasion and the barrier. Each step takes what
// the one before has left, so their order matters.
int64_t fixedDamage(Battle& battle, Actor& striker, Actor& enemy, const PassiveEffect& effect,
                    int64_t amount, Outcome& outcome) {
    const bool hasAttribute = !effect.isWithoutAttribute;
    const bool isPlain = effect.type == static_cast<int>(CaptainEffect::AfterAttackFixed);
    int64_t damage = isPlain ? amount : afterDefence(battle, striker, enemy, amount, hasAttribute);
    damage = afterOneDamage(battle, striker, damage, kKind, true);
    damage = parried(battle, enemy, striker, damage, outcome);
    damage = afterEvasion(battle, enemy, striker, std::max<int64_t>(1, damage), hasAttribute);
    return afterBarrier(enemy, striker, damage, outcome);
}

// Takes a share of the health the enemy has when its turn comes. Neither armour nor parrying is
// asked. With ignoresDefence only the cut for shares applies, and the limit for one damage,
// evasion and the barrier are passed over as well.
int64_t shareOfHealth(Battle& battle, Actor& striker, Actor& enemy, const PassiveEffect& effect,
                      Outcome& outcome) {
    const double share = effect.coefficient.value_or(0);
    const int64_t health = enemy.parameter.health;
    const int64_t damage = shareAfterCut(battle, scaled(health, share), health);
    if (effect.ignoresDefence) {
        return std::max<int64_t>(1, damage);
    }
    const int64_t limited = afterOneDamage(battle, striker, damage, kKind, true);
    const int64_t left = afterEvasion(battle, enemy, striker, std::max<int64_t>(1, limited));
    return shareAfterBarrier(enemy, striker, left, share, outcome);
}

// Something else than a blow, if luck will have it.
bool applyByChance(Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
                   Outcome& outcome) {
    const int chance = effect.rate ? static_cast<int>(*effect.rate) : 100;
    // An effect without a rate counts as 100 and so passes, yet still draws a number; a rate of 30
    // passes on draws of 0 to 29. Without an owner nothing is drawn, so moving this test would
    // shift all later luck.
    if (!skill.owner || battle.random.below(100) >= chance) {
        return false;
    }
    // A copy, because its type is replaced by the one named under skill_type; the passive's own
    // effect must stay as it is for the next time.
    SkillEffect own = effect.source;
    own.type = static_cast<int>(own.args.integer("skill_type"));
    Actor& captain = *skill.owner.get();
    // Asked before the cue is added, so that no lucky strike is announced when there is nobody to
    // apply it to.
    if (!findsTarget(battle, captain, own)) {
        return false;
    }
    // One cue is enough for an outcome, however many such effects succeed in it. Its slot is -1
    // when no enemy is marked.
    if (!hasCue(outcome, CueKind::LuckyStrike)) {
        const Actor* const target = battle.taps.targetActor.get();
        outcome.entries.emplace_back(
            Cue{CueKind::LuckyStrike, &captain, target ? target->originalSlotIndex : -1});
    }
    applyEffects(battle, captain, {own}, outcome);
    return true;
}

// Whether the effect had anything to do.
bool strikeBySkill(Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
                   Outcome& outcome) {
    const auto type = static_cast<CaptainEffect>(effect.type);
    if (type == CaptainEffect::AfterAttackEffect) {
        return applyByChance(battle, skill, effect, outcome);
    }
    // Keeps amountOf from looking up a rate for no taps at all.
    if (type == CaptainEffect::AfterPerfect && perfectTaps(battle) == 0) {
        return false;
    }
    const bool isShare =
        type == CaptainEffect::AfterAttackShare || type == CaptainEffect::Preemptive;
    // Other effects strike all, whatever they say.
    const bool isForOne = type == CaptainEffect::AfterPerfect && effect.isForOneEnemy;
    const Actor* const target = battle.taps.targetActor.get();
    // Worked out once, before the first enemy is hurt, so all enemies are struck from the same
    // amount. A share depends on each enemy's health and is worked out in the loop.
    const int64_t amount = isShare ? 0 : amountOf(battle, skill, effect);
    const Striker striker(skill);
    bool hasStruck = false;
    std::vector<Actor*> enemies = enemiesByMark(battle);
    if (isShare && effect.ignoresDefence) {
        // These heed nothing but the enemies' places.
        std::ranges::sort(enemies, {}, &Actor::slotIndex);
    }
    for (Actor* const enemy : enemies) {
        // Asked anew as each enemy's turn comes, not when the list is made. An effect for one
        // enemy hits nobody if none is marked, and then strikeBySkill returns false.
        if (!enemy->isOnField() || !enemy->isAlive() || (isForOne && enemy != target)) {
            continue;
        }
        Actor& attacker = striker.against(*enemy);
        const int64_t damage = isShare
                                   ? shareOfHealth(battle, attacker, *enemy, effect, outcome)
                                   : fixedDamage(battle, attacker, *enemy, effect, amount, outcome);
        hurt(battle,
             {.attacker = skill.owner.get(),
              .target = enemy,
              .amount = afterLimit(battle, *enemy, damage),
              .kind = kKind,
              .hasAttribute = !effect.isWithoutAttribute},
             outcome);
        hasStruck = true;
    }
    return hasStruck;
}

}  // namespace

void strikeAsSeen(Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
                  Outcome& outcome) {
    // The blow before this one may have felled the marked enemy.
    keepCursor(battle);
    // Only a blow or effect that came about is noted as an act of the captain.
    if (strikeBySkill(battle, skill, effect, outcome)) {
        noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
    }
}

bool isSeenAhead(const PassiveEffect& effect) {
    const std::string location = effect.source.args.text("location");
    switch (effect.trigger) {
    // What luck may bring is shown when it comes.
    case CaptainTrigger::AfterAttack:
        return effect.type != static_cast<int>(CaptainEffect::AfterAttackEffect);
    // A pursuit that is neither for all nor for one isn't seen, either.
    case CaptainTrigger::AfterPerfect: return location == "all" || location == "single";
    default: return false;
    }
}

void strikeBySkills(Battle& battle, CaptainTrigger trigger, Outcome& outcome) {
    if (!battle.field.enemies.find(
            [](const Actor& enemy) { return enemy.isOnField() && enemy.isAlive(); })) {
        return;
    }
    // A blow may change what is asked here.
    std::vector<std::pair<PassiveSkill, PassiveEffect>> due;
    eachSkill(battle, CaptainEffect::None, [&](const PassiveSkill& skill) {
        for (const PassiveEffect& effect : skill.effects) {
            if (effect.trigger == trigger && !isSeenAhead(effect) &&
                isActing(battle, skill, effect, static_cast<CaptainEffect>(effect.type))) {
                // Only the owner is copied, as strikeAsSeen and what it calls here read nothing
                // else of the skill. Whoever makes them read more must copy that here too. Whether
                // the effect acts is settled above with the full skill and isn't asked again
                // before its blow.
                PassiveSkill striking;
                striking.owner = skill.owner;
                due.emplace_back(striking, effect);
            }
        }
    });
    for (const auto& [skill, effect] : due) {
        strikeAsSeen(battle, skill, effect, outcome);
    }
}

}  // namespace Quest
