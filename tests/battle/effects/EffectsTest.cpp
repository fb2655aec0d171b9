/*
 * Puts battle effects on screen while none of their animations can be loaded, and checks that they
 * still end, do what was due and leave the battle free to go on. The fixture builds a run by hand
 * with one ally and one enemy. One test launches a wide range of effects into it and lets them run
 * out, another follows a single effect through its callbacks. The last works without the fixture
 * and looks at how a number is split into digits.
 */
#include "battle/elements/Effect.h"

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/effects/Bomb.h"
#include "battle/effects/ChangeEffects.h"
#include "battle/effects/DamageNumber.h"
#include "battle/effects/DigitPictures.h"
#include "battle/effects/Drops.h"
#include "battle/effects/EarnedHealing.h"
#include "battle/effects/MapEffects.h"
#include "battle/effects/RecoveryItem.h"
#include "battle/effects/SlotEffects.h"
#include "battle/effects/Soul.h"
#include "battle/effects/StateEffects.h"
#include "battle/effects/TapEffects.h"
#include "battle/effects/TimingRing.h"
#include "battle/effects/TurnEndStrikes.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/rules/Outcome.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "tests/battle/InForce.h"
#include "tests/kit/PlayerDatabase.h"

namespace Quest {
namespace {

// One ally and one enemy, and no animation for anything.
class EffectsTest : public testing::Test {
protected:
    EffectsTest() {
        ally->team = Team::Allies;
        enemy->team = Team::Enemies;
        enemy->parameter.health = enemy->parameter.maxHealth = 10'000;
        enemy->drop.kind = DropKind::WoodenChest;
        enemy->money = 100;
        run.battle->field.allies.set(0, ally);
        run.battle->field.enemies.set(0, enemy);
        TeamStatus& party = run.battle->field.status;
        party.teamHp = 500;
        party.totalMaxHp = 1000;
        run.battle->taps.lastAttacker = ally.get();
        ally->target = enemy.get();
    }
    void begin(StateKind kind) { putInForce(*run.battle, kind, 3).value = 10; }
    // Goes through the waits by their numbers up to Count, so a kind added to the enum before
    // Count is covered without a change here.
    bool isAnybodyWaitedFor() const {
        for (int wait = 0; wait < static_cast<int>(Wait::Count); ++wait) {
            if (run.waits->any({static_cast<Wait>(wait)})) {
                return true;
            }
        }
        return false;
    }

    const PlayerDatabase player;
    BattleRun run;
    engine::Ref<Actor> ally = engine::Ref<Actor>::adopt(new Actor());
    engine::Ref<Actor> enemy = engine::Ref<Actor>::adopt(new Actor());
};

TEST_F(EffectsTest, NobodyWaitsForAnimationsThatAreMissing) {
    for (const StateKind kind :
         {StateKind::FierceBattle, StateKind::Burn, StateKind::DeadlyPoison, StateKind::EnemyPoison,
          StateKind::EnemyTurnDamage, StateKind::TurnDamageMap, StateKind::DamageOverTimeCut}) {
        begin(kind);
        showNewState(run, kind);
    }
    // Nothing ends the states begun above, so these calls find all of them in force together.
    showBlowsAfterAttacks(run);
    showBlowsAfterEnemies(run);
    showHarmToParty(run);
    showHunger(run);
    showSelfHarm(run);
    showPayment(run, *ally);
    showMapStrike(run);
    showEarnedHealing(run);
    showDrops(run, *enemy, {});
    showExchange(run, *ally, *enemy);
    showSlotStart(run, *ally);
    run.elements->add<Soul>(*enemy)->fly();
    run.elements->add<Bomb>(ally, enemy.get(), 1)->explode();
    run.elements->add<RecoveryItem>(RecoveryItem::Kind::Meat, ally, engine::Point(), 1.5f);
    carryHealing(run, {.amount = 20, .carrier = ally});
    run.elements->add<TimingRing>(ally, enemy);
    showDamage(run, {.attacker = ally, .target = enemy, .amount = 123, .isCommitted = true});
    // Covers the numbers 0 to 11. A hindrance with a higher number is not tried until this bound
    // grows.
    for (int hindrance = 0; hindrance < 12; ++hindrance) {
        showResist(run, ally.get(), static_cast<Hindrance>(hindrance));
    }
    for (const Timing timing : {Timing::Late, Timing::Good, Timing::Great, Timing::Perfect}) {
        showJudgement(run, {.timing = timing, .attacker = ally.get(), .target = enemy.get()});
    }
    constexpr int kTicks = 100;
    for (int tick = 0; tick < kTicks; ++tick) {
        run.tick();
    }
    // Checked only after all ticks: an effect may hold a wait or stand in the list for a while,
    // but must not stay there.
    EXPECT_FALSE(isAnybodyWaitedFor());
    EXPECT_TRUE(run.elements->all<Effect>().empty());
}

TEST_F(EffectsTest, WhatIsDueComesOnceThoughItsFrameNeverDoes) {
    int hits = 0;
    int ends = 0;
    // Without its file the effect has neither marks nor frames of its own. Both hits must
    // therefore be made up for: one for the mark and one for frame 18 give 2, and a repeated one
    // would give more.
    auto* const effect = run.elements->add<Effect>("missing.ssd", engine::Point(), FieldDepth::Hit);
    effect->hold(Wait::SkillHit);
    effect->setDelay(50);
    effect->onMark("knockback", [&hits] { ++hits; });
    effect->atFrame(18, [&hits] { ++hits; });
    effect->onEnd([&ends] { ++ends; });
    // The wait is held from hold() on, before the first tick and while the delay still runs.
    EXPECT_TRUE(run.waits->any({Wait::SkillHit}));
    for (int tick = 0; tick < 4; ++tick) {
        run.tick();
    }
    EXPECT_FALSE(run.waits->any({Wait::SkillHit}));
    EXPECT_EQ(hits, 2);
    EXPECT_EQ(ends, 1);
}

TEST(DigitPicturesTest, NumbersAreWrittenFromTheUnitsOn) {
    const auto pictures = [](int64_t number) {
        std::string text;
        for (const auto& [place, picture] : digitPictures(
                 number, 4, [](int place) { return "1" + zeros(place); },
                 [](int, int digit) { return std::to_string(digit); })) {
            text += place + "=" + picture + " ";
        }
        return text;
    };
    // From the units up, 907 gives 7, 0 and 9. The thousands, which it does not reach, get -1,
    // while the 0 in its middle remains a digit.
    EXPECT_EQ(pictures(907), "1=7 10=0 100=9 1000=-1 ");
    // Zero still writes its units, so that something is seen, and a negative number is written
    // like zero.
    EXPECT_EQ(pictures(0), "1=0 10=-1 100=-1 1000=-1 ");
    EXPECT_EQ(pictures(-5), pictures(0));
    // The largest int64_t has 19 digits. What is shown is capped at fifteen nines.
    EXPECT_EQ(shownDigits(INT64_MAX), "999999999999999");
}

}  // namespace
}  // namespace Quest
