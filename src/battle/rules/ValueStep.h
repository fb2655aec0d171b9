#pragma once

namespace Quest {

class Actor;
struct Outcome;
struct Tap;

// The places in the making of a number at which passive skills have their say, in this order. Those
// that add come before those that multiply. Whatever a family of skills doesn't know it leaves
// unchanged.
enum class ValueStep {
    // A character's own attack: attackWithoutStates().
    BaseAttackAdded,
    LateBaseAttackAdded,
    BaseAttackMultiplied,
    // The attack of a hit: attackWithStates().
    AttackAdded,
    AttackMultiplied,
    // Its healing: recoveryWithoutStates(), then recoveryWithStates().
    BaseHealingAdded,
    BaseHealingMultiplied,
    HealingAdded,
    HealingMultiplied,
    // Its most health: first what all skills make of its own, then what captains add for the party.
    BaseStaminaAdded,
    BaseStaminaMultiplied,
    StaminaAdded,
    StaminaMultiplied,
    // Damage of an ally's skill.
    SkillDamage,
    // An ally's hit: what comes on top of it, and what raises it late, as against ailing enemies.
    CriticalDamage,
    ExtraDamage,
    DamageDealt,
    // What enemies do to the party, bombs apart.
    DamageTaken,
    BombDamage,
    // Whatever hurts the party, last of all.
    DamageRaised,
};

// What a number is asked for.
struct Purpose {
    // Whose number it is: who strikes, heals or is healed.
    const Actor* actor = nullptr;
    // Whom he strikes.
    const Actor* target = nullptr;
    // The tap that has led to it, with those before it.
    const Tap* tap = nullptr;
    int hitIndex = 0;
    int hitCount = 1;
    // How the attributes of the two suit each other.
    float attributeFactor = 1;
    // Takes note of the skills that have changed it; a mere question has none.
    Outcome* outcome = nullptr;
};

}  // namespace Quest
