#include "battle/rules/SlotUses.h"

#include "battle/actors/Battle.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/SlotSkills.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Health.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/Strength.h"
#include "battle/rules/TimingWorth.h"
#include "battle/special/CaptainPower.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

constexpr int kPalsyTurns = 4;
constexpr float kPalsyChance = 0.5f;
constexpr double kPoisonShare = 0.08;

// Whatever the party eats shortens its hunger.
void eat(Battle& battle, Outcome& outcome) {
    shortenState(battle, StateKind::Hunger, 1, outcome);
}

// What a meal heals: all who are there add to it.
int64_t healingOfParty(const Battle& battle, const Actor& eater, Outcome& outcome) {
    auto healing = static_cast<int64_t>(useCrewSkill(battle, TEAM_SKILL_MORE_HEALING, outcome));
    battle.field.allies.each([&](const Actor& ally) {
        if (ally.isBlownAway()) {
            return;
        }
        // Of the others only those are seen who strengthen what they heal by themselves.
        recoveryWithoutStates(battle, ally, &outcome);
        healing += recoveryWithStates(battle, ally, &ally == &eater ? &outcome : nullptr);
    });
    return healing;
}

struct Meal {
    int64_t healing = 0;
    // The part of it that members' skills add.
    int64_t extra = 0;
};

Meal mealOf(const Battle& battle, const Actor& ally, int meatStreak, Outcome& outcome) {
    const auto rate = static_cast<double>(meatFactor(battle.field, meatStreak));
    const int64_t healing =
        afterHealingStates(battle, scaled(healingOfParty(battle, ally, outcome), rate));
    const int64_t extra = afterHealingStates(battle, extraMealHealing(battle, ally, outcome));
    return {healing + extra, extra};
}

void healBySlot(Battle& battle, Actor& ally, const Meal& meal, Outcome& outcome) {
    const size_t first = outcome.entries.size();
    healPartyBySlots(battle, meal.healing, outcome);
    if (outcome.entries.size() == first) {
        // A state turns it into harm for later, but the meal is carried off as ever.
        outcome.entries.push_back(Cue{CueKind::RecoveryCollected, &ally});
    }
    for (size_t i = first; i < outcome.entries.size(); ++i) {
        if (Cure* const cure = std::get_if<Cure>(&outcome.entries[i])) {
            cure->carrier = &ally;
            cure->extra = std::min(meal.extra, cure->amount);
        }
    }
}

}  // namespace

Slot slotOn(const Actor& ally) {
    return ally.abnormalState.slotDisabledTurns > 0 ? Slot::Blank : ally.status.chanceSlot;
}

Slot slotOfAttack(const Actor& ally, const Tap& tap) {
    return tap.slot.value_or(slotOn(ally));
}

void slotTapped(Battle& battle, Actor& ally, Outcome& outcome) {
    if (slotOn(ally) == Slot::Palsy &&
        hinder(battle, ally, Counter::Paralysis, kPalsyTurns, outcome)) {
        ally.abnormalState.paralyzeChance = kPalsyChance;
    }
}

void slotBegins(Battle& battle, Actor& ally, Outcome& outcome) {
    if (slotOn(ally) == Slot::Poison && !battle.field.isCombined()) {
        hurtParty(battle,
                  {.damage = scaled(battle.field.status.totalMaxHp, kPoisonShare),
                   .easedBy = TEAM_SKILL_RESIST_POISON,
                   .target = &ally},
                  outcome);
    }
}

int64_t healingAhead(const Battle& battle, const Actor& ally, const Tap& tap) {
    Outcome unseen;
    return battle.field.status.isInForce(StateKind::CureSlotToDamage)
               ? 0
               : mealOf(battle, ally, tap.meatStreak, unseen).healing;
}

void burnByTap(Battle& battle, Actor& ally, Timing timing, Outcome& outcome) {
    const TeamStatus& party = battle.field.status;
    if (timing == Timing::Perfect && party.isInForce(StateKind::SuperBurn)) {
        hurtParty(battle, {.damage = party.state(StateKind::SuperBurn).value, .target = &ally},
                  outcome);
    }
}

void slotEnds(Battle& battle, Actor& ally, const Tap& tap, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    const Timing timing = ally.lastStopTiming;
    const Slot slot = slotOfAttack(ally, tap);
    const bool isMeal = slot == Slot::Meat || slot == Slot::Sorbel;
    // Without another tap in time, whatever has come out is lost. Who was tapped along before he
    // began has that tap behind him, though nobody could judge it. Nothing raises who has fallen.
    if (party.teamHp <= 0 || timing == Timing::Impossible || timing == Timing::Late ||
        (timing == Timing::None && !ally.status.attackRequested)) {
        return;
    }
    // A perfect tap throws a bomb off. For a meal it comes too late, but before the only hit there
    // is no other one.
    const bool isInTime = ally.wasStoppedEarly || hitFramesOf(ally).count() == 1;
    if (isPerfect(timing) && !(isMeal && (isInTime || keepsMeal(battle, ally, slot, &outcome)))) {
        return;
    }
    switch (slot) {
    case Slot::Meat:
        healBySlot(battle, ally, mealOf(battle, ally, tap.meatStreak, outcome), outcome);
        eat(battle, outcome);
        countMeal(battle);
        break;
    case Slot::Sorbel:
        ++party.sorbelCount;
        party.sorbelAmount += afterHealingStates(battle, healingOfParty(battle, ally, outcome));
        outcome.entries.push_back(Cue{CueKind::RecoveryCollected, &ally});
        eat(battle, outcome);
        break;
    case Slot::Bomb:
    case Slot::MegaBomb:
        party.foldBombItems.emplace_back(ally.originalSlotIndex,
                                         slot == Slot::Bomb ? BOMB : MEGA_BOMB);
        outcome.entries.push_back(Cue{CueKind::BombCaught, &ally});
        break;
    default: break;
    }
}

}  // namespace Quest
