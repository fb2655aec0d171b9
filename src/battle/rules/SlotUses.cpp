#include "battle/rules/SlotUses.h"

#include "battle/actors/Battle.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Damage.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/StateValues.h"

namespace Quest {
namespace {

constexpr int kPalsyTurns = 4;
constexpr float kPalsyChance = 0.5f;
constexpr double kPoisonShare = 0.08;
enum BombSize { BOMB = 1, MEGA_BOMB = 2 };

// Blank while the slot has no effect.
Slot slotOn(const Actor& ally) {
    return ally.abnormalState.slotDisabledTurns > 0 ? Slot::Blank : ally.status.chanceSlot;
}

bool isPerfect(Timing timing) {
    return timing == Timing::Perfect || timing >= Timing::HungryPerfect;
}

// All who are there heal with it.
int64_t healingOfParty(const Battle& battle) {
    int64_t healing = 0;
    battle.field.allies.each(
        [&](const Actor& ally) { healing += ally.isBlownAway() ? 0 : healingOf(battle, ally); });
    return healing;
}

void eat(Battle& battle, Actor& ally, int64_t amount, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    if (party.isInForce(StateKind::CureSlotToDamage)) {
        party.cureSlotConversionAmount += amount;
        return;
    }
    const size_t first = outcome.entries.size();
    healParty(battle, amount, outcome);
    for (size_t i = first; i < outcome.entries.size(); ++i) {
        if (Cure* const cure = std::get_if<Cure>(&outcome.entries[i])) {
            cure->carrier = &ally;
        }
    }
}

}  // namespace

void slotTapped(Battle& battle, Actor& ally, Outcome& outcome) {
    if (slotOn(ally) == Slot::Palsy &&
        hinder(battle, ally, Counter::Paralysis, kPalsyTurns, outcome)) {
        ally.abnormalState.paralyzeChance = kPalsyChance;
    }
}

void slotBegins(Battle& battle, Actor& ally, Outcome& outcome) {
    if (slotOn(ally) == Slot::Poison && !battle.field.isCombined()) {
        hurtParty(battle, scaled(battle.field.status.totalMaxHp, kPoisonShare),
                  DamageKind::OverTime, outcome);
    }
}

void slotEnds(Battle& battle, Actor& ally, const Tap& tap, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    const bool wasPerfect = isPerfect(ally.lastTapTiming);
    if (wasPerfect && party.isInForce(StateKind::SuperBurn)) {
        hurtParty(battle, party.state(StateKind::SuperBurn).value, DamageKind::OverTime, outcome);
    }
    // Without another tap in time, whatever has come out is lost.
    if (wasPerfect || ally.lastTapTiming == Timing::None || ally.lastTapTiming > Timing::Perfect) {
        return;
    }
    switch (slotOn(ally)) {
    case Slot::Meat: {
        const auto rate = static_cast<double>(meatFactor(battle.field, tap.meatStreak));
        eat(battle, ally, scaled(healingOfParty(battle), rate), outcome);
        break;
    }
    case Slot::Sorbel:
        ++party.sorbelCount;
        party.sorbelAmount += healingOfParty(battle);
        outcome.entries.push_back(Cue{CueKind::SorbelCollected, &ally});
        break;
    case Slot::Bomb:
    case Slot::MegaBomb:
        party.foldBombItems.emplace_back(ally.originalSlotIndex,
                                         slotOn(ally) == Slot::Bomb ? BOMB : MEGA_BOMB);
        outcome.entries.push_back(Cue{CueKind::BombCaught, &ally});
        break;
    default: break;
    }
}

}  // namespace Quest
