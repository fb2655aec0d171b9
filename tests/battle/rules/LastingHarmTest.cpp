/*
 * Tests the harm that comes apart from ordinary attacks: poisons, burns, bleeding, the price of a
 * tap and strikes after the attacks. Sides sets up one ally and one enemy with round numbers, and
 * begin puts a state in force. The tests then call wearEnemiesDown, wearPartyDown, payForAttack or
 * one of the strikes, and compare the health that is left. Tables of cases give each one a fresh
 * Sides, so no state carries over.
 */
#include "battle/rules/LastingHarm.h"

#include <algorithm>
#include <functional>

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/rules/Outcome.h"
#include "tests/battle/InForce.h"

using namespace Quest;
using K = StateKind;

namespace {

struct Sides {
    // The expected numbers rest on these: 10,000 health and a defense of 40 for the enemy, 1000
    // health for the party.
    Sides() {
        ally->team = Team::Allies;
        enemy->team = Team::Enemies;
        enemy->parameter.health = enemy->parameter.maxHealth = 10'000;
        enemy->parameter.attack = 100;
        enemy->parameter.defense = 40;
        battle.field.allies.set(0, ally);
        battle.field.enemies.set(0, enemy);
        TeamStatus& party = battle.field.status;
        party.teamHp = party.totalMaxHp = 1000;
    }
    // Returns the state itself, so a test can go on to set a coefficient or a caster on what is
    // already in force.
    AbnormalState& begin(K kind, int64_t value) {
        AbnormalState& state = putInForce(battle, kind, 3);
        state.value = value;
        return state;
    }

    Battle battle;
    Outcome outcome;
    engine::Ref<Actor> ally = engine::Ref<Actor>::adopt(new Actor());
    engine::Ref<Actor> enemy = engine::Ref<Actor>::adopt(new Actor());
};

// What is lost is counted from full health, after prepare has changed a fresh Sides.
struct Case {
    const char* name;
    int64_t lost;
    std::function<void(Sides&)> prepare;
};

}  // namespace

TEST(LastingHarm, WhatATapCostsIsWeighedAtOnce) {
    Sides sides;
    sides.battle.field.status.conditionHp = 1000;
    sides.begin(K::FierceBattle, 100);
    payForAttack(sides.battle, *sides.ally, sides.outcome);
    EXPECT_EQ(sides.battle.field.status.teamHp, 900);
    // The health that conditions go by has to follow in the same call. If it lagged behind, a
    // condition would still see 1000 after the tap was paid.
    EXPECT_EQ(sides.battle.field.status.conditionHp, 900);
}

TEST(LastingHarm, WearsEnemiesDown) {
    // The kind is captured by value, as the returned function runs after this call has ended.
    const auto poisons = [](K kind) { return [kind](Sides& sides) { sides.begin(kind, 100); }; };
    // The poison grows by the factor for each turn that has passed. After 2 turns it is 100 x 1.5
    // x 1.5 = 225. After 9 it would be over 3800 and is held at 1000. A factor of 0 means no
    // growth, not no damage, and a most of 0 does not hold it down.
    const auto grows = [](int turns, double factor, int64_t most) {
        return [=](Sides& sides) {
            AbnormalState& state = sides.begin(K::EnemyDamageUpPoison, 100);
            state.elapsedTurns = turns;
            state.turnCoefficient = factor;
            state.maxDamage = most;
        };
    };
    for (const Case& given : {
             Case{"nothing", 0, [](Sides&) {}},
             Case{"a poison", 100, poisons(K::EnemyPoison)},
             Case{"one of its own takes its place", 30,
                  [&](Sides& sides) {
                      poisons(K::EnemyPoison)(sides);
                      // Both poisons are there, but only the enemy's own one bites: 30, not 130.
                      sides.enemy->abnormalState.deadlyPoisonTurns = 1;
                      sides.enemy->abnormalState.deadlyPoisonDamage = 30;
                  }},
             Case{"one that grows", 225, grows(2, 1.5, 1000)},
             Case{"up to its most", 1000, grows(9, 1.5, 1000)},
             Case{"without a factor it stays", 100, grows(9, 0, 0)},
             Case{"a share of its health", 500,
                  [](Sides& sides) { sides.begin(K::MaxHpPoison, 0).coefficient = 0.05; }},
             Case{"less what it resists", 100,
                  [](Sides& sides) {
                      sides.begin(K::MaxHpPoison, 0).coefficient = 0.05;
                      // The cut is taken from the rate and not from the damage: 0.05 - 0.04 leaves
                      // 0.01 of 10,000, which is 100. Four percent off the 500 would have left
                      // 480.
                      sides.begin(K::PercentDamageCut, 0).coefficient = 0.04;
                  }},
         }) {
        Sides sides;
        given.prepare(sides);
        wearEnemiesDown(sides.battle, sides.outcome);
        EXPECT_EQ(10'000 - sides.enemy->parameter.health, given.lost) << given.name;
    }
}

// Six are poisoned, and one has fainted.
TEST(LastingHarm, PoisonsAFortressForEachOfItsMembers) {
    Sides sides;
    // Place 0 is already taken by the ally of Sides.
    for (int place = 1; place < Party::PLACES; ++place) {
        sides.battle.field.allies.set(place, engine::Ref<Actor>::adopt(new Actor()));
    }
    TeamStatus& party = sides.battle.field.status;
    party.fortressActive = true;
    party.fortressHealth = 5000;
    sides.battle.memory.faintFactor = 2;
    sides.begin(K::Poison, 100);
    wearPartyDown(sides.battle, sides.outcome);
    // Five blows of 100 and one doubled to 200 by the faint factor make 700. All of it goes to the
    // fortress, and is shown as a single blow rather than one for each member.
    EXPECT_EQ(party.fortressHealth, 5000 - 700);
    EXPECT_EQ(std::ranges::count_if(
                  sides.outcome.entries,
                  [](const auto& entry) { return std::holds_alternative<Blow>(entry); }),
              1);
}

TEST(LastingHarm, WearsThePartyDown) {
    for (const Case& given : {
             Case{"nothing", 0, [](Sides&) {}},
             Case{"a poison", 100, [](Sides& sides) { sides.begin(K::Poison, 100); }},
             Case{"who has fainted makes only the first blow worse", 300,
                  [](Sides& sides) {
                      const auto other = engine::Ref<Actor>::adopt(new Actor());
                      sides.battle.field.allies.set(1, other);
                      // Two allies are poisoned for 100 each. The factor doubles the first blow
                      // alone, so 200 + 100 are lost and not 400.
                      sides.battle.memory.faintFactor = 2;
                      sides.begin(K::Poison, 100);
                  }},
             Case{"a burn for each perfect tap, less a cut", 225,
                  [](Sides& sides) {
                      sides.begin(K::Burn, 100);
                      sides.begin(K::DamageOverTimeCut, 0).coefficient = 0.25;
                      // Three perfect taps make 3 x 100, and the cut of a quarter leaves 225.
                      sides.battle.field.status.burnTapPerfectCount = 3;
                  }},
             Case{"healing that was turned", 70,
                  [](Sides& sides) { sides.battle.field.status.cureSlotConversionAmount = 70; }},
         }) {
        Sides sides;
        given.prepare(sides);
        wearPartyDown(sides.battle, sides.outcome);
        EXPECT_EQ(1000 - sides.battle.field.status.teamHp, given.lost) << given.name;
    }
}

// Several that come at once don't lie on each other.
TEST(LastingHarm, HasAPlaceForEachNumber) {
    Sides sides;
    sides.begin(K::Bleeding, 100);
    sides.begin(K::Burn, 10);
    sides.battle.field.status.burnTapPerfectCount = 1;
    wearPartyDown(sides.battle, sides.outcome);
    // Both calls write to the same outcome, so their blows are gathered in the order they came.
    payForAttack(sides.battle, *sides.ally, sides.outcome);
    std::vector<NumberPlace> places;
    for (const Outcome::Entry& entry : sides.outcome.entries) {
        // An entry can be something other than a blow, and those are passed over.
        if (const auto* const blow = std::get_if<Blow>(&entry)) {
            places.push_back(blow->place);
        }
    }
    EXPECT_EQ(places, (std::vector{NumberPlace::Middle, NumberPlace::Low}));
}

TEST(LastingHarm, AStrikeAfterTheAttacksHeedsArmour) {
    Sides sides;
    AbnormalState& state = sides.begin(K::TurnDamage, 200);
    // The strike needs to know who cast it; this is the ally in place 0.
    state.casterIndex = 0;
    strikeAfterAttacks(sides.battle, state, sides.outcome);
    // The defense of 40 is taken off the 200.
    EXPECT_EQ(10'000 - sides.enemy->parameter.health, 160);
}

TEST(LastingHarm, AStrikeAfterTheAttacksWearsABarrierDown) {
    Sides sides;
    // The barrier holds for nine turns but just one hit, so it is the first strike that breaks it
    // and not time. That strike does nothing, the next one does 540 - 40 = 500.
    sides.enemy->abnormalState.barrier = {.turns = 9, .count = 1, .kind = Barrier::Kind::None};
    AbnormalState& state = sides.begin(K::TurnDamage, 540);
    state.casterIndex = 0;
    for (const int64_t lost : {0, 500}) {
        strikeAfterAttacks(sides.battle, state, sides.outcome);
        EXPECT_EQ(10'000 - sides.enemy->parameter.health, lost);
    }
}

// The marked one is struck first, and uses the limit up.
TEST(LastingHarm, StrikesTheMarkedEnemyFirst) {
    Sides sides;
    const auto other = engine::Ref<Actor>::adopt(new Actor());
    other->team = Team::Enemies;
    other->parameter.health = other->parameter.maxHealth = 10'000;
    other->parameter.defense = 0;
    // The marked enemy stands in the later place. Going through the places in order would strike
    // the other one first and fail the test.
    sides.battle.field.enemies.set(1, other);
    sides.battle.taps.targetActor = other.get();
    // The limit of 100 is used up by the marked enemy, who has no defense and takes the whole
    // blow. Nothing is left for the other one, who would otherwise lose 60.
    sides.begin(K::LimitedDamage, 100);
    AbnormalState& state = sides.begin(K::TurnDamage, 100);
    state.casterIndex = 0;
    strikeAfterAttacks(sides.battle, state, sides.outcome);
    EXPECT_EQ(other->parameter.health, 9'900);
    EXPECT_EQ(sides.enemy->parameter.health, 10'000);
}

// Also by the poison that fells the last enemy.
TEST(LastingHarm, HealsThePartyByWhatItPoisons) {
    Sides sides;
    sides.battle.field.status.teamHp = 500;
    sides.enemy->parameter.health = 50;
    // A tenth of the most health is 1000, far beyond the 50 the enemy has left. The party still
    // gains 100, so the healing is not held to the health that was there to take.
    sides.begin(K::MaxHpPoison, 0).coefficient = 0.1;
    wearEnemiesDown(sides.battle, sides.outcome);
    EXPECT_FALSE(sides.enemy->isAlive());
    EXPECT_EQ(sides.battle.field.status.teamHp, 600);
}

// What has no room goes as it is; only the rest is raised, or taken by a fortress.
TEST(LastingHarm, RaisesOnlyTheBleedingThatHurts) {
    // Bleeding lowers the most health from 1000 to 900. At twice the most, the party can then hold
    // 1800, so 200 of its 2000 have no room and go without the factor of 1.5. In the fortress the
    // party drops from 1000 to 900 in the same way; with the factor it would be 850.
    const struct {
        const char* name;
        int64_t extra;
        bool inFortress;
        int64_t left;
    } cases[]{{"twice its most health", 1000, false, 1800}, {"in a fortress", 0, true, 900}};
    for (const auto& each : cases) {
        Sides sides;
        TeamStatus& party = sides.battle.field.status;
        party.hpExtra = each.extra;
        // Keeps the health equal to the most plus the extra, as it has to be for a party above its
        // most.
        party.teamHp += each.extra;
        party.fortressActive = each.inFortress;
        party.fortressHealth = 500;
        sides.begin(K::DamageTakenUp, 0).coefficient = 1.5;
        sides.begin(K::Bleeding, 100);
        wearPartyDown(sides.battle, sides.outcome);
        EXPECT_EQ(party.teamHp, each.left) << each.name;
    }
}

TEST(LastingHarm, LetsThePartyBleedToDeath) {
    Sides sides;
    sides.begin(K::Bleeding, 200);
    std::vector<int64_t> left;
    // Five rounds, though begin gives the state three turns: wearPartyDown does not count turns
    // down, so the bleeding goes on. The last round must reach exactly 0.
    for (int turn = 0; turn < 5; ++turn) {
        wearPartyDown(sides.battle, sides.outcome);
        left.push_back(sides.battle.field.status.teamHp);
    }
    EXPECT_EQ(left, (std::vector<int64_t>{800, 600, 400, 200, 0}));
}

TEST(LastingHarm, StrikesThePartyAfterTheAttacks) {
    Sides sides;
    // The strike is a share of the party's health: 0.3 of 1000 takes 300.
    sides.begin(K::EnemyTurnDamage, 0).percentCoefficient = 0.3;
    strikePartyAfterAttacks(sides.battle, sides.outcome);
    EXPECT_EQ(sides.battle.field.status.teamHp, 700);
}

TEST(LastingHarm, LowersTheMostHealthOfAPartyThatBleeds) {
    // Health beyond the most isn't lost with it.
    for (const auto& [before, after] : {std::pair{1000, 800}, {1200, 1000}}) {
        Sides sides;
        TeamStatus& party = sides.battle.field.status;
        party.teamHp = before;
        // The extra is what lies above the most, here 0 or 200.
        party.hpExtra = before - party.totalMaxHp;
        sides.begin(K::Bleeding, 200);
        wearPartyDown(sides.battle, sides.outcome);
        EXPECT_EQ(party.totalMaxHp, 800);
        EXPECT_EQ(party.teamHp, after);
        // The extra comes out as it went in, 0 or 200, while the bleeding of 200 is taken from the
        // most and from the health alike.
        EXPECT_EQ(party.hpExtra, after - 800);
    }
}
