/*
 * Picks and places the effects of a character's slot. showSlotStart() works on the attacker's
 * chip: it adds the poison effects and whatever file slotParticles() names. slotParticles() just
 * builds a name from the slot's factor and the attribute in force, so an empty string means that
 * there is nothing to add. showSlotItem() works on the field and adds meat, a Sorbel or a bomb for
 * the slot of the tap.
 */
#include "battle/effects/SlotEffects.h"

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/effects/Bomb.h"
#include "battle/effects/RecoveryItem.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/SlotUses.h"
#include "battle/rules/Slots.h"
#include "battle/rules/StateValues.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/StateLook.h"

namespace Quest {
namespace {

constexpr engine::Point kOrb{48, 3};

// Compares the bare numbers, so a slot and an attribute that belong together must keep equal
// values in both enums.
bool isOf(Slot slot, Attribute attribute) {
    return static_cast<int>(slot) == static_cast<int>(attribute);
}

}  // namespace

std::string slotParticles(const Battle& battle, const Actor& actor, bool isAura) {
    const Slot slot = actor.status.chanceSlot;
    const float factor = slotFactor(battle.field, actor, true);
    // A MegaBomb at exactly 1.5 counts as unchanged; at another factor it gets particles like
    // other slots.
    if (factor == 1 || (factor == 1.5f && slot == Slot::MegaBomb)) {
        return {};
    }
    const Attribute attribute = actor.attributeInForce();
    const std::string size = isAura ? "_2.ssd" : "_1.ssd";
    if (factor > 1) {
        const bool isColoured = isOf(slot, attribute) || slot == Slot::Wa ||
                                slot == Slot::Rainbow || slot == Slot::Giant;
        // A boost shows in the aura alone: the name then ends in _boost.ssd, otherwise in
        // _plus_2.ssd for an aura and _plus_1.ssd for the chip.
        const bool isBoosted = isAura && stateSlotInfluence(battle.field, actor) > 1;
        return std::string("slot_particle_") + (isColoured ? wordOf(slot) : "white") +
               (isBoosted ? "_boost.ssd" : "_plus" + size);
    }
    // A weakening slot keeps its colour when it is that of the attribute strongerThan() gives;
    // another one becomes slot_particle_obstacle_minus_1.ssd, or _2 for an aura.
    const bool isColoured = isOf(slot, strongerThan(attribute));
    return std::string("slot_particle_") + (isColoured ? wordOf(slot) : "obstacle") + "_minus" +
           size;
}

void showSlotStart(BattleRun& run, const Actor& ally) {
    const StatusChip* const chip = StatusChip::at(run, ally.slotIndex);
    // A disabled slot shows nothing, not even poison.
    if (!chip || ally.abnormalState.slotDisabledTurns > 0) {
        return;
    }
    const engine::Point orb = chip->touchPoint() + kOrb;
    if (ally.status.chanceSlot == Slot::Poison) {
        for (const char* file :
             {"chance_slot_expend_poison_fog.ssd", "chance_slot_expend_poison.ssd"}) {
            run.elements->add<Effect>(file, orb, ScreenDepth::SlotEffect);
        }
    }
    if (const std::string file = slotParticles(*run.battle, ally, false); !file.empty()) {
        constexpr float kTilt = -30;
        run.elements->add<Effect>(file, orb, ScreenDepth::SlotEffect)
            ->setRotation(ally.transform.column == 1 ? kTilt : 0);
    }
}

void showSlotItem(BattleRun& run, Actor& ally, const Actor& target, const Tap& tap) {
    const engine::Ref<Actor> attacker(&ally);
    // The slot comes from slotOfAttack() for this tap, not straight from chanceSlot as in
    // showSlotStart().
    switch (slotOfAttack(ally, tap)) {
    case Slot::Meat:
        run.elements->add<RecoveryItem>(RecoveryItem::Kind::Meat, attacker, standOf(target),
                                        meatFactor(run.battle->field, tap.meatStreak),
                                        healingAhead(*run.battle, ally, tap));
        break;
    case Slot::Sorbel:
        run.elements->add<RecoveryItem>(RecoveryItem::Kind::Sorbel, attacker, standOf(target),
                                        1.0f);
        break;
    case Slot::Bomb: run.elements->add<Bomb>(attacker, &target, BOMB); break;
    case Slot::MegaBomb: run.elements->add<Bomb>(attacker, &target, MEGA_BOMB); break;
    default: break;
    }
}

}  // namespace Quest
