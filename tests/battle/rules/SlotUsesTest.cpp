/*
 * Takes an actor's slot through its use and checks the party's health, the bombs it is left with
 * and the entries in the outcome. What a slot does is settled in slotEnds, mostly by the timing in
 * lastStopTiming; what is put by heals later, in healCollected. A slot being used is kept apart
 * from one newly set, as the last test shows.
 */
#include "battle/rules/SlotUses.h"

#include <algorithm>

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/Slots.h"
#include "battle/rules/TurnEndHarm.h"
#include "tests/battle/passives/Crew.h"

using namespace Quest;

namespace {

// An ally with a slot in a party that has lost half of its health.
struct Eater {
    // Health starts in the middle so that both gain and loss can be seen; with a recovery of 100,
    // eaten meat brings it to 600.
    Eater(Slot slot, Timing timing) {
        party.teamHp = 500;
        party.totalMaxHp = 1000;
        ally->team = Team::Allies;
        ally->status.baseRecovery = 100;
        ally->status.chanceSlot = slot;
        ally->lastStopTiming = timing;
        battle.field.allies.set(0, ally);
    }

    Battle battle;
    Outcome outcome;
    // This refers into battle and so has to be declared after it, as members are built in the
    // order of their declaration.
    TeamStatus& party = battle.field.status;
    const engine::Ref<Actor> ally = engine::Ref<Actor>::adopt(new Actor());
};

}  // namespace

TEST(SlotUses, DependOnHowTheNextTapIsTimed) {
    struct Case {
        Slot slot;
        Timing timing;
        int64_t health;
        size_t bombs;
    };
    // Meat is eaten on a Great tap but not on a Perfect one or on none. A bomb stays with the
    // party after a Good tap and is thrown off by a Perfect one, and poison costs 80.
    for (const Case& given : {
             Case{Slot::Meat, Timing::Great, 600, 0},
             Case{Slot::Meat, Timing::Perfect, 500, 0},
             Case{Slot::Meat, Timing::None, 500, 0},
             Case{Slot::Bomb, Timing::Good, 500, 1},
             Case{Slot::Bomb, Timing::Perfect, 500, 0},
             Case{Slot::Poison, Timing::Good, 420, 0},
             Case{Slot::Power, Timing::Good, 500, 0},
         }) {
        // Each case gets its own battle, so health and bombs don't carry over.
        Eater eater(given.slot, given.timing);
        // The tap that sent it doesn't save what comes out.
        eater.ally->lastTapTiming = Timing::Great;
        slotBegins(eater.battle, *eater.ally, eater.outcome);
        slotEnds(eater.battle, *eater.ally, Tap(), eater.outcome);
        EXPECT_EQ(eater.party.teamHp, given.health) << static_cast<int>(given.slot);
        EXPECT_EQ(eater.party.foldBombItems.size(), given.bombs);
    }
}

// The next tap is a perfect one before the only hit has come; it throws off a bomb all the same.
TEST(SlotUses, WhoStrikesOnceEatsAllTheSame) {
    const struct {
        Slot slot;
        bool strikesOnce;
        Timing timing;
    } cases[]{{Slot::Meat, true, Timing::Perfect},     {Slot::Meat, false, Timing::Perfect},
              {Slot::Bomb, true, Timing::Perfect},     {Slot::Meat, true, Timing::ToyPerfect},
              {Slot::Meat, false, Timing::ToyPerfect}, {Slot::Meat, true, Timing::HungryPerfect}};
    for (const auto& [slot, strikesOnce, timing] : cases) {
        Eater eater(slot, timing);
        // Only the number of hit frames differs; the last hit comes at 9 either way.
        eater.ally->attackHitFrames.frames = strikesOnce ? std::vector{9} : std::vector{5, 9};
        slotEnds(eater.battle, *eater.ally, Tap(), eater.outcome);
        // Meat is eaten in spite of a perfect tap if there is one hit, and ToyPerfect and
        // HungryPerfect behave like Perfect here.
        EXPECT_EQ(eater.party.teamHp > 500, slot == Slot::Meat && strikesOnce);
        EXPECT_TRUE(eater.party.foldBombItems.empty());
    }
}

// A state that forbids all healing later doesn't take it back.
TEST(SlotUses, WhatIsPutByIsWeighedAsItIsPickedUp) {
    for (const bool isForbiddenBefore : {false, true}) {
        Eater eater(Slot::Sorbel, Timing::Great);
        AbnormalState& forbidden = eater.party.state(StateKind::NoHealing);
        // The flag becomes one turn or none, so healing is forbidden either while the slot ends or
        // while the healing is collected, but not during both.
        forbidden.turn = isForbiddenBefore;
        slotEnds(eater.battle, *eater.ally, Tap(), eater.outcome);
        forbidden.turn = !isForbiddenBefore;
        healCollected(eater.battle, eater.outcome);
        // The amount is fixed in slotEnds: forbidden there, it stays at nothing even after the ban
        // is lifted, while a later ban still lets the 100 through.
        EXPECT_EQ(eater.party.teamHp, isForbiddenBefore ? 500 : 600);
    }
}

// A captain who strengthens only himself, while another one eats.
TEST(SlotUses, WhoStrengthensWhatAnyAllyHealsByItselfIsSeen) {
    for (const auto& [type, isSeen] :
         {std::pair{CaptainEffect::BaseHealing, true}, {CaptainEffect::Healing, false}}) {
        Crew crew;
        // Both kinds target the captain alone, so an Acted entry can't come from a strengthened
        // member; BaseHealing is expected to leave one and Healing is not.
        crew.give(Whose::Captain, {effect(type, {{"coefficient", "2"}, {"target_self", "1"}})});
        crew.captain->status.baseRecovery = 100;
        crew.member->status.chanceSlot = Slot::Meat;
        crew.member->lastStopTiming = Timing::Great;
        Outcome outcome;
        slotEnds(crew.battle, *crew.member, Tap(), outcome);
        EXPECT_EQ(std::ranges::any_of(
                      outcome.entries,
                      [](const auto& entry) { return std::holds_alternative<Acted>(entry); }),
                  isSeen);
    }
}

TEST(SlotUses, ANewSlotOnTheWayHomeIsNotTheOneThatWasUsed) {
    Outcome outcome;
    const auto ally = engine::Ref<Actor>::adopt(new Actor());
    ally->status.chanceSlot = Slot::Meat;
    ally->status.hasChanceSlot = true;
    // The order matters: the meat is released first, then the heart arrives before the meat has
    // been used.
    releaseSlot(*ally);
    setSlot(*ally, Slot::Heart, outcome);
    useSlot(*ally);
    // Using up the released slot must not clear the new one, and usedSlot must still tell what was
    // released.
    EXPECT_EQ(ally->status.chanceSlot, Slot::Heart);
    EXPECT_EQ(usedSlot(*ally), Slot::Meat);
}
