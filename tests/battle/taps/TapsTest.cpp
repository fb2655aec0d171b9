/*
 * Checks single taps in a made-up battle of two parties: how a tap is judged, what it does to the
 * chain and at whom the blow is aimed. A tap looks both ways: tapAlly judges the blow that is
 * still running and moves the chain by it, then gives the tapped ally an attack order that carries
 * the new chain value. Orders gather in the shared outcome, and the tests call releaseNextAttack
 * so that the ordered blow becomes the running one. No animation plays here, so motion and
 * motionFrame are set by hand before a tap is judged.
 */
#include <algorithm>
#include <functional>

#include "battle/rules/HitDamage.h"
#include "battle/rules/Kills.h"
#include "battle/taps/AttackQueue.h"
#include "battle/taps/Chain.h"
#include "battle/taps/TapAttack.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"
#include "tests/battle/InForce.h"
#include "tests/kit/TwoParties.h"

using namespace Quest;

namespace {

struct TapsTest : TwoParties {
    TapsTest() {
        // The last one is the weakest.
        for (int i = 0; i < 3; ++i) {
            // Health is 3000, 2000 and 1000, so enemy(2) is the weakest and enemy(1) comes next
            // when he has fallen. The targeting tests rely on this order.
            enemy(i).parameter.maxHealth = enemy(i).parameter.health = 3000 - 1000 * i;
        }
    }
    const Actor* target() { return battle.taps.targetActor.get(); }
    // What the ally was told to do by the latest tap.
    const orders::Attack* attackOf(const Actor& ally) {
        // The first order for this ally decides, and it gives null if that is no attack. A test
        // that taps the same ally twice has to empty the outcome in between. The pointer leads
        // into the outcome's entries, so it mustn't be kept beyond the next tap.
        for (const Outcome::Entry& entry : outcome.entries) {
            const auto* const order = std::get_if<Order>(&entry);
            if (order && order->actor.get() == &ally) {
                return std::get_if<orders::Attack>(&order->order);
            }
        }
        return nullptr;
    }
};

// Each hit frame closes a window and still belongs to it, while the start itself is too early.
// With a start of 5 and hits at 10, 20, 30 and 40, frames 6 and 20 are Good, 21 is Great, 31 and
// 40 are Perfect, and 41 is Late.
TEST_F(TapsTest, AreJudgedByTheHitsOfWhoeverStrikes) {
    Actor& attacker = *battle.field.allies.at(0);
    attacker.motion = Motion::Attack;
    attacker.attackHitFrames.start = 5;
    attacker.attackHitFrames.frames = {10, 20, 30, 40};
    const struct {
        int frame;
        Timing timing;
    } cases[]{{5, Timing::Early},    {6, Timing::Good},     {20, Timing::Good}, {21, Timing::Great},
              {31, Timing::Perfect}, {40, Timing::Perfect}, {41, Timing::Late}};
    for (const auto& [frame, timing] : cases) {
        attacker.motionFrame = frame;
        EXPECT_EQ(judge(attacker), timing) << frame;
    }
    // So is the first strike of a rush, and both come earlier or later when taps are harder.
    attacker.rushHitFrames[0] = attacker.attackHitFrames;
    // Frame 28 would be Great by the frames above. Level -3 moves the Perfect window forward from
    // 31 to 28 or earlier, and the second argument of judge takes that gain away again.
    attacker.hitFrameChangeLevel = -3;
    attacker.motionFrame = 28;
    for (const Motion motion : {Motion::Attack, Motion::Rush1}) {
        attacker.motion = motion;
        EXPECT_EQ(judge(attacker), Timing::Perfect);
        EXPECT_EQ(judge(attacker, true), Timing::Great);
    }
    // The hit frames are still set, but a motion that is no strike can't be timed at all.
    attacker.motion = Motion::Back;
    EXPECT_EQ(judge(attacker), Timing::Impossible);
}

TEST_F(TapsTest, TheChainGrowsWithGoodTimingAndBreaksWithBad) {
    const auto tap = [&](Timing timing) {
        // moveChain is called without tapAlly here, so the test notes the latest timing itself,
        // besides handing it over.
        battle.taps.latestTapTiming = timing;
        moveChain(battle, battle.field.allies.at(0), timing, ChainTap::OfAttack, outcome);
        return battle.taps.chainFactor;
    };
    const float first = tap(Timing::Perfect);
    EXPECT_GT(first, 1);
    EXPECT_GT(tap(Timing::Great), first);
    EXPECT_EQ(battle.taps.chainCount, 2);
    // Bad timing takes back both numbers: the factor returns to 1, not to 0, and the count to 0.
    EXPECT_EQ(tap(Timing::Late), 1);
    EXPECT_EQ(battle.taps.chainCount, 0);
}

// The chain starts at 1, and a Perfect adds 0.3, a Great 0.1 and a Good nothing. States change the
// gain, the bounds or the final worth, and each row's comment-like name tells which.
TEST_F(TapsTest, TheChainIsWorthWhatTimingAndStatesMakeOfIt) {
    using K = StateKind;
    using T = Timing;
    struct Case {
        const char* name;
        std::vector<T> taps;
        float worth;
        std::function<void(TapsTest&)> prepare = [](TapsTest&) {};
    };
    // Makes a function that puts one state in force for a case. The values are captured by copy,
    // since the function runs long after this call has returned.
    const auto with = [](K kind, double coefficient, double least = 0) {
        return [=](TapsTest& test) {
            AbnormalState& state = test.battle.field.status.state(kind);
            state.abnormalState = kind;
            state.turn = 9;
            state.coefficient = coefficient;
            state.minCoefficient = least;
        };
    };
    // Some sums: half as fast gives 1 + 0.15 + 0.15 = 1.3. A least value of 2 is where the chain
    // starts, so one Perfect makes 2.3. The multiplier goes before the addition: 1.3 * 1.5 + 0.5 =
    // 2.45. By timing, Good adds 0.1 and Perfect 0.3 + 0.5, which makes 1.9.
    const Case cases[]{
        {"0.3 and 0.1", {T::Perfect, T::Great, T::Good}, 1.4f},
        {"one that was missed", {T::Perfect, T::Early, T::Good}, 1},
        {"who is hungry begins anew", {T::Perfect, T::HungryPerfect}, 1},
        {"half as fast", {T::Perfect, T::Perfect}, 1.3f, with(K::ChainRateDown, 0.5)},
        {"not below 2", {T::Perfect}, 2.3f, with(K::ChainLimit, 9, 2)},
        {"not above 1.5", {T::Perfect, T::Perfect}, 1.5f, with(K::ChainLimit, 1.5)},
        {"times 1.5, and half more",
         {T::Perfect},
         2.45f,
         [&](TapsTest& test) {
             with(K::ChainMultiplier, 1.5)(test);
             with(K::ChainAddition, 0.5)(test);
         }},
        {"but not for bad timing", {T::Perfect, T::Late}, 1, with(K::ChainAddition, 0.5)},
        {"more for each timing",
         {T::Good, T::Perfect},
         1.9f,
         [&](TapsTest& test) {
             with(K::ChainByTiming, 0)(test);
             test.battle.field.status.state(K::ChainByTiming).coefficients = {0.1f, 0.2f, 0.5f};
         }},
        {"a toy's own gain",
         {T::ToyPerfect},
         1.7f,
         [](TapsTest& test) { test.ally(0).uniqueParameter.toyChainValue = 0.7f; }},
        {"a rush is as good as its first strike",
         {T::RushPerfect},
         1,
         [&](TapsTest& test) {
             with(K::ChainAddition, 0.5)(test);
             // The later strike is tapped perfectly, yet the Early of the first one counts, so
             // neither the gain nor the addition of 0.5 is given.
             test.battle.evaluators.rushRun = {.isRunning = true, .strikes = 2};
             test.battle.evaluators.rushRun.firstTiming = T::Early;
         }},
    };
    for (const Case& each : cases) {
        battle.taps.startAnew();
        // All cases share one battle. Without fresh states a limit or an addition from one row
        // would still count in the next. The size stays the same, so that each kind keeps its
        // entry.
        battle.field.status.states = std::vector<AbnormalState>(battle.field.status.states.size());
        each.prepare(*this);
        for (const Timing timing : each.taps) {
            battle.taps.latestTapTiming = timing;
            moveChain(battle, &ally(0), timing,
                      timing == T::RushPerfect ? ChainTap::OfLaterRush : ChainTap::OfAttack,
                      outcome);
        }
        EXPECT_FLOAT_EQ(shownChain(battle), each.worth) << each.name;
    }
}

// The first tap finds no running blow, so its timing is None and the chain stays. Without a target
// of its own it takes the cursor's, enemy(1).
TEST_F(TapsTest, ATapEndsTheAttackBeforeItAndIsJudgedByThat) {
    moveCursor(battle, &enemy(1));
    EXPECT_FALSE(tapAlly(battle, ally(0), nullptr, outcome).hasRaisedChain);
    ASSERT_TRUE(attackOf(ally(0)));
    EXPECT_EQ(attackOf(ally(0))->tap.target.get(), &enemy(1));
    EXPECT_EQ(attackOf(ally(0))->tap.timing, Timing::None);
    releaseNextAttack(battle);
    ally(0).motion = Motion::Attack;
    ally(0).attackHitFrames.frames = {10, 20, 30, 40};
    // Frame 35 lies after the third hit at 30 and not after the fourth at 40, which makes the next
    // tap Perfect.
    ally(0).motionFrame = 35;
    enemy(1).status.pulled = true;

    // Drops the first tap's orders, so that what is found and counted below comes from the second
    // tap alone.
    outcome = {};
    const JudgedTap tap = tapAlly(battle, ally(1), &enemy(0), outcome);
    // The judged attacker is the one whose blow was running, not the ally who has just been
    // tapped.
    EXPECT_EQ(tap.attacker, &ally(0));
    EXPECT_EQ(tap.timing, Timing::Perfect);
    EXPECT_EQ(tap.hasRaisedChain, true);
    EXPECT_EQ(battle.progress.perfectTaps, 1);
    EXPECT_TRUE(ally(0).status.attackRequested);
    EXPECT_FALSE(ally(1).status.attackRequested);
    const auto letsGo = [&](const Outcome::Entry& entry) {
        const auto* const order = std::get_if<Order>(&entry);
        return order && order->actor.get() == &enemy(1) &&
               std::holds_alternative<orders::LetGo>(order->order);
    };
    // The pulled enemy is let go once, though the new tap is aimed at another one.
    EXPECT_EQ(std::ranges::count_if(outcome.entries, letsGo), 1);
    ASSERT_TRUE(attackOf(ally(1)));
    EXPECT_EQ(attackOf(ally(1))->tap.target.get(), &enemy(0));
    // The Perfect that ended ally(0)'s blow already counts for ally(1)'s: 1 + 0.3 = 1.3.
    EXPECT_FLOAT_EQ(attackOf(ally(1))->tap.chainValue, 1.3f);
}

// Only the turn's last blow is strengthened, not the one that its tap ends.
TEST_F(TapsTest, TheLastOneLeavesItsStrengthToItsOwnBlow) {
    AbnormalState& strength = putInForce(battle, StateKind::StoredLastTap, 1);
    strength.coefficient = 3;
    strength.turnFrozen = true;
    enemy(0).parameter.defense = 0;
    // All three allies are tapped in turn, each while the one before him is at frame 35. After the
    // loop the third one's blow is still running.
    for (int place = 0; place < 3; ++place) {
        ally(place).parameter.baseAttack = 1000;
        ally(place).attackHitFrames.frames = {10, 20, 30, 40};
        tapAlly(battle, ally(place), &enemy(0), outcome);
        releaseNextAttack(battle);
        battle.taps.currentAttacker = &ally(place);
        ally(place).motion = Motion::Attack;
        ally(place).motionFrame = 35;
    }
    // Checked before any damage is worked out: the taps alone must leave the state as it was.
    EXPECT_TRUE(strength.turnFrozen) << "it is used up";
    // The second ally's blow stays at 1900, and the last one's is multiplied by the coefficient: 3
    // * 1900 = 5700.
    for (const auto& [place, damage] : {std::pair{1, 1900}, {2, 5700}}) {
        EXPECT_EQ(dealtBy(battle, {ally(place), enemy(0), Tap()}, outcome).damage, damage);
    }
}

// Nobody waits for whom the running blow fells anyway. A rush's last strike shares it out among its
// own hits.
TEST_F(TapsTest, KnowWhetherARushFellsItsTarget) {
    Actor& rushing = ally(0);
    rushing.parameter.baseAttack = 1000;
    rushing.attackHitFrames.frames = {10};
    // The rush's last strike has four hits, the plain attack one. If the plain attack's frames
    // were used, the blow wouldn't be shared out.
    rushing.rushHitFrames[2].frames = {10, 20, 30, 40};
    tapAlly(battle, rushing, &enemy(0), outcome);
    releaseNextAttack(battle);
    rushing.motion = Motion::Rush4;
    rushing.motionFrame = 35;
    // Hits count from 0, so at frame 35 the one at frame 40 is still to come.
    rushing.status.attackHitIndex = 3;
    // An even quarter of 1000 would be 250: too little for 600 health, more than enough for 100.
    for (const auto& [place, health] : {std::pair{1, 600}, {2, 100}}) {
        enemy(0).parameter.health = health;
        tapAlly(battle, ally(place), &enemy(0), outcome);
        ASSERT_TRUE(attackOf(ally(place)));
        EXPECT_EQ(attackOf(ally(place))->tap.isOverkill, health == 100);
    }
}

// The order of precedence is an enemy's lock, then the player's touch, then the weakest. A touch
// is refused while a rush runs or a lock holds, and the target stays as it was.
TEST_F(TapsTest, StrikeTheWeakestUntilThePlayerOrAnEnemySaysOtherwise) {
    moveCursor(battle, nullptr);
    EXPECT_EQ(target(), &enemy(2));
    EXPECT_TRUE(touchTarget(battle, enemy(0)));
    EXPECT_EQ(target(), &enemy(0));
    battle.evaluators.rushRun.isRunning = true;
    EXPECT_FALSE(touchTarget(battle, enemy(1)));
    EXPECT_EQ(target(), &enemy(0));
    battle.evaluators.rushRun.isRunning = false;
    // Another touch gives the choice back.
    EXPECT_TRUE(touchTarget(battle, enemy(0)));
    EXPECT_EQ(target(), &enemy(2));

    // One that has fallen is none any more.
    enemy(2).setHealth(0);
    // Falling alone doesn't move the cursor here. keepCursor looks again and finds enemy(1), whose
    // 2000 is now the least.
    keepCursor(battle);
    EXPECT_EQ(target(), &enemy(1));

    battle.field.status.lockSelectTarget = cellOf(enemy(0));
    keepCursor(battle);
    EXPECT_EQ(target(), &enemy(0));
    EXPECT_FALSE(touchTarget(battle, enemy(1)));
}

// An enemy who has acted can still be chosen in the player's own turn. In the enemies' turn the
// same touch is refused, and the target chosen before stays.
TEST_F(TapsTest, InTheirTurnOnlyEnemiesWhoStillHaveToActAreAimedAt) {
    enemy(0).status.actedThisTurn = true;
    EXPECT_TRUE(touchTarget(battle, enemy(0)));
    battle.turn = Team::Enemies;
    EXPECT_TRUE(touchTarget(battle, enemy(1)));
    EXPECT_FALSE(touchTarget(battle, enemy(0)));
    EXPECT_EQ(target(), &enemy(1));
}

TEST_F(TapsTest, SpoilsAreTakenOnce) {
    enemy(0).money = 30;
    enemy(0).parameter.exp = 7;
    enemy(0).setHealth(0);
    // A kill may be booked twice, but the second round adds nothing: 30 and 7, not 60 and 14.
    for (int i = 0; i < 2; ++i) {
        bookKill(battle, enemy(0), battle.field.allies.at(0), Going::ByAttack, outcome);
        takeSpoils(battle, enemy(0), outcome);
    }
    EXPECT_EQ(battle.progress.money, 30);
    EXPECT_EQ(battle.progress.experience, 7);
}

}  // namespace
