/*
 * Pins down the numbers of a blow: how damage is multiplied and reduced step by step, what is
 * shown of it, and what guts, barriers and healing make of it. A duel of two plain fighters gives
 * 1000 for a bare hit, and each test changes a few fields and compares the result. Where slots
 * count, workOutSlotResults() must run after attributes and slots are set and before dealtBy(),
 * which finds the damage; hurt() then applies it.
 */
#include "battle/rules/Health.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/Slots.h"

#include <functional>

#include <gmock/gmock.h>

#include "battle/actors/Battle.h"
#include "battle/passives/AttacksEnd.h"
#include "battle/passives/CrewSkills.h"
#include "data/deck/TeamSkills.h"
#include "tests/battle/InForce.h"

using namespace Quest;

namespace {

// An ally and an enemy without any attribute, who strike each other for 1000.
struct Duel {
    // Attack and base attack are both 1000 and defence is 0, so factors can be read straight from
    // the result. The fighters' health lies far above even the case of a trillion and so doesn't
    // limit it. What the enemy strikes is the party's health of 100'000.
    Duel() {
        for (Actor* actor : {ally.get(), enemy.get()}) {
            actor->parameter.attack = actor->parameter.baseAttack = 1000;
            actor->parameter.defense = 0;
            actor->parameter.health = actor->parameter.maxHealth = 1'000'000'000'000'000;
        }
        ally->team = Team::Allies;
        enemy->team = Team::Enemies;
        battle.field.allies.set(0, ally);
        battle.field.enemies.set(0, enemy);
        battle.field.status.teamHp = battle.field.status.totalMaxHp = 100'000;
    }
    // Gives back the state itself, in force for one turn, so that a test can set its numbers in
    // the same line.
    AbnormalState& begin(StateKind kind) { return putInForce(battle, kind, 1); }

    Battle battle;
    engine::Ref<Actor> ally = engine::Ref<Actor>::adopt(new Actor());
    engine::Ref<Actor> enemy = engine::Ref<Actor>::adopt(new Actor());
    Tap tap;
    // These four only describe the hit to be made. Setting them changes nothing in the battle
    // until a test builds its Hit from them, and isOfEnemy swaps who strikes whom.
    int hits = 1;
    bool isOfEnemy = false;
    int64_t damageBefore = 0;
};

}  // namespace

TEST(DealtBy, MultipliesAndTakesOffStepByStep) {
    struct Case {
        const char* name;
        int64_t damage;
        std::function<void(Duel&)> prepare;
    };
    using K = StateKind;
    // The thirds in the cases below are 0.66 and 0.33: a perfect tap adds 900, a great one 900 *
    // 0.66 = 594 and a good one 900 * 0.33 = 297.
    const auto tapped = [](Timing timing) {
        return [timing](Duel& duel) { duel.ally->lastTapTiming = timing; };
    };
    const auto fights = [](Attribute attacker, Attribute target) {
        return [=](Duel& duel) {
            duel.ally->parameter.attribute = attacker;
            duel.enemy->parameter.attribute = target;
        };
    };
    const auto holds = [](Slot slot) {
        return [slot](Duel& duel) {
            // The ally always has Power here, so each slot in the cases is judged by how it stands
            // to Power.
            duel.ally->parameter.attribute = Attribute::Power;
            duel.ally->status.chanceSlot = slot;
        };
    };
    const Case cases[] = {
        {"a plain hit", 1000, [](Duel&) {}},
        {"a perfect tap adds 9 tenths", 1900, tapped(Timing::Perfect)},
        {"a great one 2 thirds of it", 1594, tapped(Timing::Great)},
        {"a good one 1 third", 1297, tapped(Timing::Good)},
        {"three hits share, rounded up", 334, [](Duel& duel) { duel.hits = 3; }},
        {"the chain", 1500, [](Duel& duel) { duel.tap.chainValue = 1.5f; }},
        {"is no enemy's", 1000,
         [](Duel& duel) {
             // For an ally the same chain would make 1500; the enemy's blow stays at 1000.
             duel.isOfEnemy = true;
             duel.tap.chainValue = 1.5f;
         }},
        {"a winning attribute", 2000, fights(Attribute::Power, Attribute::Technical)},
        {"a losing one", 500, fights(Attribute::Technical, Attribute::Power)},
        {"heart and intellect beat each other", 2000,
         fights(Attribute::Intellect, Attribute::Heart)},
        {"its own slot", 2000, holds(Slot::Power)},
        {"that of who is beaten by it", 1000, holds(Slot::Technical)},
        {"that of who beats it", 500, holds(Slot::Speed)},
        {"a bad slot", 500, holds(Slot::Obstacle)},
        {"the best slot", 2500, holds(Slot::Wa)},
        {"the worst", 250, holds(Slot::SuperObstacle)},
        {"a slot that is switched off", 1000,
         [&](Duel& duel) {
             // The slot alone would give 2500. It stays in place but is switched off, which must
             // bring back the plain 1000 and not a bad slot's share.
             holds(Slot::Wa)(duel);
             duel.ally->abnormalState.slotDisabledTurns = 1;
         }},
        {"a raised attack loses its fraction", 1498,
         [](Duel& duel) {
             // 999 * 1.5 is 1498.5. The fraction is cut from the attack itself, before the damage
             // is rounded up at the end; kept until then, it would give 1499.
             duel.ally->parameter.baseAttack = 999;
             duel.begin(K::AttackUp).coefficient = 1.5;
         }},
        {"a type that it is weak against", 2000,
         [](Duel& duel) {
             // Both fields must name the same type for the doubling; in the next case they differ,
             // and the damage stays plain.
             duel.ally->parameter.characterType = CharacterType::Slash;
             duel.enemy->parameter.weakCharacterType = CharacterType::Slash;
         }},
        {"another type", 1000,
         [](Duel& duel) {
             duel.ally->parameter.characterType = CharacterType::Fight;
             duel.enemy->parameter.weakCharacterType = CharacterType::Slash;
         }},
        // 1000 / 1.25
        {"a type that it resists", 800,
         [&](Duel& duel) {
             // The 25 is a divisor of 1 + 25/100, not a share to take off, which would leave 750.
             duel.ally->parameter.characterType = CharacterType::Fight;
             duel.begin(K::TypeResistanceFight).value = 25;
         }},
        {"an enemy who suffers", 1500,
         [](Duel& duel) { duel.begin(K::EnemyDamageTakenUp).coefficient = 1.5; }},
        {"a bounty on its head", 1300,
         [](Duel& duel) {
             // The factor needs turns to be in force.
             duel.enemy->abnormalState.bountyHeadTurns = 1;
             duel.enemy->abnormalState.bountyHeadFactor = 1.3;
         }},
        {"its barrier takes a part", 700,
         [](Duel& duel) {
             // A barrier of this kind takes its count off the damage: 1000 - 300.
             Barrier& barrier = duel.enemy->abnormalState.barrier;
             barrier.kind = Barrier::Kind::Durability;
             barrier.turns = 1;
             barrier.count = 300;
         }},
        {"the crew's common skill takes 7 in a hundred off", 930,
         [](Duel& duel) {
             duel.isOfEnemy = true;
             duel.battle.evaluators.crew[TEAM_SKILL_DAMAGE_CUT] = 7;
         }},
        {"armour", 940, [](Duel& duel) { duel.enemy->parameter.defense = 60; }},
        {"leaves 1 at least", 1, [](Duel& duel) { duel.enemy->parameter.defense = 5000; }},
        {"a cut by share and number", 600,
         [](Duel& duel) {
             // The share comes before the number: 1000 * 0.7 - 100 = 600. The other way round it
             // would be 900 * 0.7 = 630.
             duel.isOfEnemy = true;
             duel.begin(K::DamageCut).coefficient = 0.3;
             duel.begin(K::DamageCut).value = 100;
         }},
        {"half of what goes beyond 500 is parried", 750,
         [](Duel& duel) {
             // The first 500 pass whole, and of the other 500 half is parried: 500 + 250.
             duel.isOfEnemy = true;
             duel.begin(K::Parry).coefficient = 0.5;
             duel.begin(K::Parry).value = 500;
         }},
        {"earlier hits count towards it", 550,
         [](Duel& duel) {
             // With 400 dealt before, only 100 more pass whole. The other 900 are halved: 100 +
             // 450 = 550.
             duel.isOfEnemy = true;
             duel.damageBefore = 400;
             duel.begin(K::Parry).coefficient = 0.5;
             duel.begin(K::Parry).value = 500;
         }},
        {"guts keep 1 of the party's health", 99,
         [](Duel& duel) {
             // The blow of 1000 would take all 100, so it is cut to 99.
             duel.isOfEnemy = true;
             duel.battle.field.status.teamHp = duel.battle.field.status.conditionHp = 100;
             duel.begin(K::Guts);
         }},
        // 1500 of power: half of it and 1350 for the tap, times 1.5, 2 and 2, less 60.
        {"all that helps, one after the other", 12'540,
         [&](Duel& duel) {
             // The tap's bonus isn't shared among the two hits: 750 + 1350 = 2100, by the chain
             // 3150, by slot and attribute 12'600, and armour comes off last, so that nothing
             // multiplies it.
             holds(Slot::Power)(duel);
             tapped(Timing::Perfect)(duel);
             duel.enemy->parameter.attribute = Attribute::Technical;
             duel.enemy->parameter.defense = 60;
             duel.begin(K::AttackUp).coefficient = 1.5;
             duel.tap.chainValue = 1.5f;
             duel.hits = 2;
         }},
        // 1594, times 2, a half and a half.
        {"and what doesn't", 797,
         [&](Duel& duel) {
             // In numbers: 1594 * 2 = 3188, then 1594 for the slot and 797 for the attribute.
             holds(Slot::Obstacle)(duel);
             tapped(Timing::Great)(duel);
             duel.enemy->parameter.attribute = Attribute::Speed;
             duel.tap.chainValue = 2;
         }},
        // A whole trillion, and a tenth of the next.
        {"beyond a trillion it gets harder", 1'100'000'000'000,
         [](Duel& duel) {
             // 2'000'000'000 * 1000 is two trillions. The first counts whole, and a tenth of the
             // second is added.
             duel.ally->parameter.baseAttack = 2'000'000'000;
             duel.tap.chainValue = 1000;
         }},
    };
    for (const Case& expected : cases) {
        // A new duel for each case, so no state or slot reaches the next one.
        Duel duel;
        expected.prepare(duel);
        // Comes after prepare(), for it works from the attributes and slots that were just set.
        workOutSlotResults(duel.battle);
        Actor& attacker = duel.isOfEnemy ? *duel.enemy : *duel.ally;
        Actor& target = duel.isOfEnemy ? *duel.ally : *duel.enemy;
        // The hit refers to the duel's actors and tap, so it must not outlive the duel.
        const Hit hit{.attacker = attacker,
                      .target = target,
                      .tap = duel.tap,
                      .count = duel.hits,
                      .damageBefore = duel.damageBefore};
        Outcome outcome;
        // The explanation is worked out only if the check fails; it then shows at which step the
        // numbers part.
        EXPECT_EQ(dealtBy(duel.battle, hit, outcome).damage, expected.damage)
            << expected.name << "\n"
            << explainDamage(duel.battle, hit);
    }
}

TEST(DealtBy, ShowsTheWholeBlowUnlessNothingIsLeftOfIt) {
    // What a last tap adds passes the guts, and is lost among trillions.
    for (const auto& [health, shown] :
         std::initializer_list<std::pair<int64_t, int64_t>>{{1, 1}, {2, 2'594'000'000'001}}) {
        Duel duel;
        // 2'000'000'000 * 1000 * 1.297 for the good tap is 2'594'000'000'000, and the last tap's 1
        // comes on top. The number shown thus ignores both the limit beyond a trillion and the
        // guts.
        duel.ally->parameter.baseAttack = 2'000'000'000;
        duel.tap.chainValue = 1000;
        duel.ally->lastTapTiming = Timing::Good;
        duel.battle.evaluators.lastTap.additionalDamage = 1;
        duel.enemy->parameter.health = health;
        duel.enemy->abnormalState.gutsTurns = 1;
        Outcome outcome;
        const Dealt dealt = dealtBy(duel.battle, {*duel.ally, *duel.enemy, duel.tap}, outcome);
        // Guts leave the enemy 1, so the damage is 0 or 1. Where it is 0, only the 1 of the last
        // tap is shown and not the whole blow.
        EXPECT_EQ(dealt.damage, health - 1);
        EXPECT_EQ(dealt.shown, shown);
    }
}

TEST(ExplainDamage, NamesEachStepWithWhatItHasMadeOfTheDamage) {
    Duel duel;
    duel.ally->parameter.attribute = Attribute::Power;
    duel.enemy->parameter.attribute = Attribute::Technical;
    duel.ally->status.chanceSlot = Slot::Power;
    duel.ally->lastTapTiming = Timing::Perfect;
    duel.tap.chainValue = 1.5f;
    workOutSlotResults(duel.battle);
    // The last two numbers make it the first of two hits: 1000 / 2 + 900 = 1400, then times 1.5, 2
    // and 2. Only the start is compared, since more steps follow.
    EXPECT_THAT(explainDamage(duel.battle, {*duel.ally, *duel.enemy, duel.tap, 0, 2}),
                testing::StartsWith("attack: 1000.00\n"
                                    "share of the hit, and the tap's bonus: 1400.00\n"
                                    "rush: 1400.00\n"
                                    "chain: 2100.00\n"
                                    "slot: 4200.00\n"
                                    "attribute: 8400.00\n"));
}

TEST(ShowBlow, CountsEvadedAttacksOnceAndEachHitsDamageByItself) {
    Duel duel;
    Outcome outcome;
    // Two evasions are in stock. Both hits below must be evaded, yet only one is spent, and only
    // when the enemies' attacks have ended.
    duel.begin(StateKind::CountedEvasion).turn = 2;
    duel.begin(StateKind::AttackUp).hpCondition = 500;
    const Hit hit{*duel.enemy, *duel.ally, duel.tap};
    EXPECT_EQ(dealtBy(duel.battle, hit, outcome).damage, 0);
    EXPECT_EQ(dealtBy(duel.battle, hit, outcome).damage, 0);
    // Once they have all attacked.
    endEnemiesAttacks(duel.battle, outcome);
    EXPECT_EQ(duel.battle.field.status.state(StateKind::CountedEvasion).turn, 1);
    // The second hit of an attack is told with the first.
    showBlow(duel.battle, {.target = duel.ally, .amount = 200}, outcome);
    // The amount of 450 includes the 200 already told, so this hit counts for 250: 500 - 200 - 250
    // = 50. Taken whole, it would go below zero.
    showBlow(duel.battle, {.target = duel.ally, .amount = 450, .told = 200}, outcome);
    EXPECT_EQ(duel.battle.field.status.state(StateKind::AttackUp).hpCondition, 50);
}

TEST(DealtBy, LeavesABarrierWholeThatTheAttackerPasses) {
    const struct {
        const char* name;
        std::function<void(Duel&)> prepare;
        int64_t left;
    } cases[]{
        {"anybody", [](Duel&) {}, 4},
        {"a toy", [](Duel& duel) { duel.ally->uniqueAbnormalState.toyTurns = 1; }, 5},
        {"one who hides", [](Duel& duel) { duel.ally->uniqueParameter.stealthTurns = 1; }, 5},
        {"one who penetrates", [](Duel& duel) { duel.begin(StateKind::AttackPenetration); }, 5},
    };
    for (const auto& each : cases) {
        for (const auto kind : {Barrier::Kind::None, Barrier::Kind::Slot}) {
            Duel duel;
            // The slot matters to the second kind of barrier, which names slots; the first kind is
            // struck by anybody.
            duel.ally->status.chanceSlot = Slot::Power;
            Barrier& barrier = duel.enemy->abnormalState.barrier;
            // Replaces the whole barrier, so prepare() must come after it.
            barrier = {.turns = 1, .count = 5, .kind = kind, .slots = {1}};
            each.prepare(duel);
            Outcome outcome;
            const Dealt dealt = dealtBy(duel.battle, {*duel.ally, *duel.enemy, duel.tap}, outcome);
            // dealtBy() finds out whether the attacker passes the barrier, but hurt() has to be
            // told. Without sparesBarrier handed on, the two would disagree about the count.
            hurt(duel.battle, {.attacker = duel.ally,
                               .target = duel.enemy,
                               .amount = dealt.damage,
                               .sparesBarrier = dealt.sparesBarrier});
            EXPECT_EQ(barrier.count, each.left) << each.name;
        }
    }
}

TEST(HealParty, ThrowsThePartyBackWhereItHurts) {
    Duel duel;
    duel.begin(StateKind::HealingToDamage);
    for (const bool recoils : {true, false}) {
        // New for each round, or the knock-back of the first would still be found in the second,
        // where none may be.
        Outcome outcome;
        healParty(duel.battle, 100, outcome, {.recoils = recoils});
        // An entry may hold something other than an order, so the order is looked for first and
        // only then its kind.
        const auto isRecoil = [](const Outcome::Entry& entry) {
            const auto* const order = std::get_if<Order>(&entry);
            return order && std::holds_alternative<orders::KnockBack>(order->order);
        };
        EXPECT_EQ(std::ranges::any_of(outcome.entries, isRecoil), recoils);
    }
    // Both heals of 100 hurt. The flag decides only about the knock-back, not about the loss.
    EXPECT_EQ(duel.battle.field.status.teamHp, 100'000 - 2 * 100);
}

TEST(DealtBy, StrengthensTheLastAttackOfATurnToItsEnd) {
    Duel duel;
    AbnormalState& state = duel.begin(StateKind::StoredLastTap);
    state.coefficient = 1.25;
    // While frozen, the state waits for its attack and its turn doesn't run down.
    state.turnFrozen = true;
    CharacterStatus& own = duel.ally->status;
    Outcome outcome;
    const auto strike = [&] {
        return dealtBy(duel.battle, {*duel.ally, *duel.enemy, duel.tap}, outcome).damage;
    };
    EXPECT_EQ(strike(), 1000) << "before he was tapped";
    own.tapOrder = 0;
    // A request that is still open means that his attack hasn't begun, so this hit must neither be
    // strengthened nor thaw the state.
    own.attackRequested = true;
    EXPECT_EQ(strike(), 1000) << "cut short before it had begun";
    EXPECT_TRUE(state.turnFrozen);
    own.attackRequested = false;
    // 1000 * 1.25: now the attack is under way. From here on the state belongs to it, so a later
    // request can't take the strength away again.
    EXPECT_EQ(strike(), 1250);
    own.attackRequested = true;
    EXPECT_EQ(strike(), 1250) << "cut short by the final tap";
    // Once used, the state is thawed and can run out with the turn.
    EXPECT_FALSE(state.turnFrozen);
}

// They are drawn for each of the party's turns.
TEST(DealtBy, FindsTheCrewsGutsByTheirChance) {
    // For 30 in a hundred, 300 of 1000 are to be expected with a spread of about 14.5. The bounds
    // lie 80 away, over five times that, so chance hardly ever fails the test. For 0 and 100 the
    // number is exact.
    for (const auto& [percent, least, most] : std::initializer_list<std::tuple<int, int, int>>{
             {0, 0, 0}, {30, 220, 380}, {100, 1000, 1000}}) {
        Duel duel;
        duel.battle.evaluators.crew[TEAM_SKILL_GUTS] = percent;
        TeamStatus& party = duel.battle.field.status;
        int saved = 0;
        for (int i = 0; i < 1000; ++i) {
            Outcome outcome;
            drawCrewGuts(duel.battle);
            // Health, the mark of used guts and the repelled actor are put back, so that each
            // round is a first blow against a party that still has its guts.
            party.teamHp = party.conditionHp = 100;
            party.crewGutsUsed = 0;
            duel.battle.memory.repelledActor = nullptr;
            // 99 of 100 means that the guts held. The comparison counts as 1 or 0.
            saved +=
                dealtBy(duel.battle, {*duel.enemy, *duel.ally, duel.tap}, outcome).damage == 99;
        }
        EXPECT_GE(saved, least);
        EXPECT_LE(saved, most);
    }
}

TEST(DealtBy, LeavesGutsStandingForAllHitsOfAnAttack) {
    Duel duel;
    TeamStatus& party = duel.battle.field.status;
    party.teamHp = party.conditionHp = 100;
    duel.begin(StateKind::Guts);
    Outcome outcome;
    for (int i = 0; i < 3; ++i) {
        // Three hits of one attack, told apart by their index. Each would deal 334, more than the
        // party has.
        const Hit hit{*duel.enemy, *duel.ally, duel.tap, i, 3};
        const int64_t damage = dealtBy(duel.battle, hit, outcome).damage;
        // Has to happen between the hits: after the first the party is down to 1, and the guts
        // must still hold against the second and third.
        hurt(duel.battle, {.attacker = duel.enemy, .target = duel.ally, .amount = damage});
    }
    EXPECT_EQ(party.teamHp, 1);
    // The next attack kills.
    EXPECT_GE(dealtBy(duel.battle, {*duel.enemy, *duel.ally, duel.tap}, outcome).damage, 1);
}
