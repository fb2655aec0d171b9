/*
 * Runs whole fights through QuestFight to check how a rush goes from strike to strike. RushFight
 * brings the party to its turn and gives the first ally a rush of three taps. Then goOn starts the
 * rush, waits for a chosen timing in its first strike and taps again, so a test can follow what
 * that second tap does. What comes of it is read from live state: motions, health lost, the combo
 * count, chips and the rush run of the evaluators. Hits have to be marked by the tests, since the
 * timing of a tap is judged by them.
 */
#include "battle/special/Rush.h"

#include "battle/effects/RecoveryItem.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/special/Readiness.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

const std::string kEndless = R"("health":1000000000,)";

// One of two rushes at an enemy who outlasts it.
struct RushFight : QuestFight {
    explicit RushFight(const std::string& enemies = fighterText(11, kEndless),
                       const std::string& ofCaptain = {})
        : QuestFight(fighterText(1, ofCaptain) + "," + fighterText(2), {enemies}) {
        EXPECT_TRUE(reachTurn());
        SkillConfig config;
        // The three coefficients are equal, so a strike that deals more than another owes that to
        // the chain or to a captain and not to these settings.
        config.args = Arguments({{"tap_count", "3"},
                                 {"first_tap_coefficient", "1"},
                                 {"rush_tap_coefficient", "1"},
                                 {"finish_tap_coefficient", "1"}});
        rushing.hasRushAttack = true;
        rushing.rushAttack.configs = {config};
        Outcome outcome;
        // The rush was attached after the turn had been reached, so readiness has to be worked out
        // again before anybody taps.
        refreshReadiness(battle(), outcome);
    }
    // With more hits than are marked where no picture is.
    void markHits(int strike, int start) {
        // A start of 5 puts the six hits at 10, 16, 22, 28, 34 and 40, a start of 20 at 40 to 70.
        // A later start thus leaves more time in which a tap is too early.
        const int first = 2 * start;
        rushing.rushHitFrames[strike].start = start;
        rushing.rushHitFrames[strike].frames = {first,      first + 6,  first + 12,
                                                first + 18, first + 24, first + 30};
    }
    // The player goes on with it at such a moment of its first strike, by the chip of who is next.
    void goOn(Timing timing, Actor* next = nullptr) {
        ASSERT_TRUE(run.taps->attack(rushing));
        ASSERT_TRUE(
            reach([&] { return rushing.motion == Motion::Rush1; }, [&] { markHits(0, 5); }));
        // Steps the fight until a tap would be judged as the caller wants, so the tap below has to
        // follow at once.
        ASSERT_TRUE(reach([&] { return judge(rushing) == timing; }));
        ASSERT_TRUE(run.taps->goOnRushing(next));
    }
    bool reachNextStrike() {
        // Compares with the motion at the moment of the call. Leaving the last strike counts as a
        // change too, so this can also wait for the end of a rush.
        const Motion before = rushing.motion;
        return reach([&] { return rushing.motion != before; });
    }
    int64_t damageOfNextStrike() {
        // The first wait skips the rest of the strike that is running, the second spans the next
        // one. Only what the enemy loses between the two is returned.
        EXPECT_TRUE(reachNextStrike());
        const int64_t before = lostBy(0);
        EXPECT_TRUE(reachNextStrike());
        return lostBy(0) - before;
    }

    Actor& rushing = ally(0);
};

TEST(Rush, ALaterStrikeGainsByTheChainThatItsTapHasRaised) {
    int64_t damage[2]{};
    for (const bool isSlowed : {false, true}) {
        RushFight fight;
        if (isSlowed) {
            // With a factor of 0.001 the chain hardly rises, which gives a strike to compare the
            // normal one with.
            putInForce(fight.battle(), StateKind::ChainRateDown, 3).coefficient = 0.001;
        }
        fight.goOn(Timing::Perfect);
        damage[isSlowed] = fight.damageOfNextStrike();
    }
    // At least a quarter more is asked for: if the slowed strike deals 1000, the other one must
    // deal more than 1250.
    EXPECT_GT(damage[0], damage[1] * 5 / 4);
    EXPECT_GT(damage[1], 0);
}

// Perfect was drawn for one in ten.
TEST(Rush, AutoPlayMostlyEndsItEarly) {
    int perfect = 0;
    constexpr int kFights = 8;
    for (uint32_t seed = 1; seed <= kFights; ++seed) {
        RushFight fight;
        // Seeds 1 to 8 give eight different but repeatable fights.
        fight.battle().random = BattleRandom(seed);
        fight.run.autoTap->setAutoPlay(true);
        const auto markHits = [&] { fight.markHits(2, 5); };
        ASSERT_TRUE(fight.reach([&] { return fight.rushing.motion == Motion::Rush4; }, markHits));
        ASSERT_TRUE(fight.reach([&] { return fight.rushing.motion != Motion::Rush4; }, markHits));
        // The timing is read only after Rush4 has been left, when the last stop of the rush is
        // settled.
        perfect += fight.rushing.lastStopTiming == Timing::Perfect;
    }
    EXPECT_LT(perfect, kFights / 2);
}

TEST(Rush, NoHitOfAStrikeIsLostToWhoGoesOnEarly) {
    RushFight fight;
    fight.goOn(Timing::Good);
    ASSERT_TRUE(fight.reachNextStrike());
    // The first strike has six marked hits. The second tap comes while it still runs, yet the
    // count must hold the six when the next strike begins.
    EXPECT_EQ(fight.battle().taps.comboCount, 6);
}

// The plain attack has only one.
TEST(Rush, KeepsAndLosesMeatByItsOwnHits) {
    for (const Timing timing : {Timing::Great, Timing::Perfect}) {
        RushFight fight;
        fight.rushing.status.chanceSlot = Slot::Meat;
        fight.rushing.status.hasChanceSlot = true;
        // An unhurt party has 2000 here, so at 500 there is room for healing to show.
        fight.field().status.teamHp = 500;
        fight.goOn(timing);
        EXPECT_TRUE(timing == Timing::Perfect || expectedHealing(fight.run) > 0);
        ASSERT_TRUE(fight.reachNextStrike());
        // After Great the meat must have healed by the time the next strike begins; after Perfect
        // health may not have risen yet.
        EXPECT_EQ(fight.field().status.teamHp > 500, timing == Timing::Great);
    }
}

TEST(Rush, WhoeverIsTappedTooEarlyOnItsLastStrikeWaitsForItsEnd) {
    RushFight fight;
    fight.goOn(Timing::Good);
    // The late hits of 40 to 70 make sure that the last strike is still judged Early when it has
    // just begun.
    ASSERT_TRUE(fight.reach([&] { return fight.rushing.motion == Motion::Rush4; },
                            [&] { fight.markHits(2, 20); }));
    ASSERT_EQ(judge(fight.rushing), Timing::Early);
    ASSERT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(1)); }));
    const auto isStriking = [](const Actor& ally) {
        return ally.status.actionState == ActionState::Attacking;
    };
    // The tap of the second ally has been accepted by now, but the first one still strikes. Both
    // checks are needed to show that the tap is kept and not carried out at once.
    ASSERT_TRUE(isStriking(fight.rushing));
    ASSERT_TRUE(fight.reach([&] { return isStriking(fight.ally(1)); }));
    EXPECT_FALSE(isStriking(fight.rushing));
}

TEST(Rush, TakesOneOffABarrierAgainstTimedBlows) {
    RushFight fight;
    constexpr int kAnyTiming = 6;
    fight.enemy(0).abnormalState.barrier = {
        .turns = 9, .count = 3, .kind = Barrier::Kind::Timing, .tapTiming = kAnyTiming};
    fight.goOn(Timing::Early);
    ASSERT_TRUE(fight.reachNextStrike());
    // Six hits have landed, but the count goes from 3 to 2 only: the strike is taken as one blow.
    EXPECT_EQ(fight.enemy(0).abnormalState.barrier.count, 2);
}

// Who is tapped too early would take its moment away. A paralysed one rushes nobody.
TEST(Rush, ClosesTheOtherChipsUntilItsFirstStrike) {
    for (const bool isParalysed : {false, true}) {
        RushFight fight;
        // The bool becomes 0 or 1 turns. The chance of 1 leaves nothing to luck in the round with
        // paralysis.
        fight.rushing.abnormalState.paralyzeTurns = isParalysed;
        fight.rushing.abnormalState.paralyzeChance = 1;
        EXPECT_TRUE(mayFollowRush(fight.battle(), fight.ally(1)));
        ASSERT_TRUE(fight.run.taps->attack(fight.rushing));
        EXPECT_EQ(mayFollowRush(fight.battle(), fight.ally(1)), isParalysed);
        EXPECT_TRUE(fight.reach([&] { return mayFollowRush(fight.battle(), fight.ally(1)); }));
        EXPECT_TRUE(isParalysed || fight.rushing.motion == Motion::Rush1);
    }
}

// Else the price of the next strikes might be missing.
TEST(Rush, BurnsThePartyBehindItsLastStrike) {
    RushFight fight;
    putInForce(fight.battle(), StateKind::SuperBurn, 3).value = 500;
    // A reference to the live value, so both checks below read the health of their own moment.
    const int64_t& health = fight.field().status.teamHp;
    fight.goOn(Timing::Perfect);
    ASSERT_TRUE(fight.reachNextStrike());
    EXPECT_EQ(health, 2000);
    ASSERT_TRUE(fight.reach([&] { return !fight.battle().evaluators.rushRun.isRunning; }));
    // 2000 less the 500 of the burn, taken only once the run has ended.
    EXPECT_EQ(health, 1500);
}

// The first strike takes all his health, but only the last one lets him fall.
TEST(Rush, StrikesOneEnemyToItsEnd) {
    // Only the second enemy is endless. Any strike that turned away from the first one would show
    // as health lost by the second.
    RushFight fight(fighterText(11) + "," + fighterText(12, kEndless));
    ASSERT_TRUE(fight.run.taps->target(fight.enemy(0)));
    fight.goOn(Timing::Perfect);
    ASSERT_TRUE(fight.reach([&] { return !fight.battle().evaluators.rushRun.isRunning; }));
    EXPECT_GT(fight.battle().evaluators.rushRun.strikes, 1);
    EXPECT_EQ(fight.lostBy(1), 0);
}

// The captain strengthens those whose taps were all perfect. Whoever goes on has tapped for
// himself.
TEST(Rush, WhoeverGoesOnWithItSpoilsNothingForWhoStillRushes) {
    int64_t damage[2]{};
    for (const bool hasCaptain : {false, true}) {
        RushFight fight(fighterText(11, kEndless),
                        hasCaptain ? captainWith(R"({"type":32,"coefficient":3})") : "");
        fight.goOn(Timing::Good, &fight.ally(1));
        damage[hasCaptain] = fight.damageOfNextStrike();
    }
    EXPECT_GT(damage[0], 0);
    // The captain's factor of 3 must survive a tap that is merely Good. With 1000 without him,
    // about 3000 is expected, give or take one percent.
    EXPECT_NEAR(static_cast<double>(damage[1]), 3.0 * static_cast<double>(damage[0]),
                0.01 * static_cast<double>(damage[1]));
}

}  // namespace
}  // namespace Quest
