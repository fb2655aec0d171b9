/*
 * Plays small scripted fights to check when a player's turn ends and what may be done while it
 * lasts. A test builds a QuestFight from fighter texts, usually brings it to the player's turn,
 * taps fighters or plays whole strikes, and then lets the battle run until a condition holds.
 * Conditions handed to reach often carry expectations of their own, so a rule is checked all along
 * the way and not just at the end. ASSERT guards the steps that later lines depend on.
 */
#include <gmock/gmock.h>

#include "battle/bars/StatusChip.h"
#include "battle/effects/GameOver.h"
#include "battle/elements/Message.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/menus/PauseMenu.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

// One string holds a whole party, its fighters parted by commas; the first becomes ally(0).
const std::string kThree = fighterText(1) + "," + fighterText(2) + "," + fighterText(3);

TEST(TurnsInBattle, EndWhenNobodyIsTappedAnyMore) {
    QuestFight fight(kThree, {fighterText(11, kLong)});
    fight.strikeWith({0});
    // One tap, then two: three attacks in all, so a loss of 3000 is 1000 for each. Neither round
    // taps the whole party.
    fight.strikeWith({1, 2});
    EXPECT_EQ(fight.lostBy(0), 3000);
    EXPECT_EQ(fight.battle().progress.attacks, 3);
}

TEST(TurnsInBattle, HaveNoMoreTapsThanAStateLeaves) {
    QuestFight fight(kThree, {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    putInForce(fight.battle(), StateKind::TapLimit, 9).count = 2;
    for (int place = 0; place < 3; ++place) {
        // Asked afresh before each tap, since the taps already made count against the limit:
        // places 0 and 1 may be tapped, place 2 may not.
        const bool mayBeTapped = StatusChip::at(fight.run, place)->mayBeTapped();
        EXPECT_EQ(mayBeTapped, place < 2) << place;
        if (mayBeTapped) {
            EXPECT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(place)); }));
        }
    }
    // The third fighter is still untapped here, so it is the limit that ends the turn.
    EXPECT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    // Without any the turn passes.
    fight.field().status.state(StateKind::TapLimit).count = 0;
    EXPECT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 3; }));
}

// A menu stops the battle; where it can't, there is none.
TEST(TurnsInBattle, HaveAMenuOnlyBeforeTheFirstStrike) {
    // The two enemy texts are two waves, so winning the first leads to another turn.
    QuestFight fight(fighterText(1, kLong), {fighterText(11), fighterText(11)});
    ASSERT_TRUE(fight.reachTurn());
    EXPECT_TRUE(fight.run.logic->mayOpenMenu());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    // Through the won wave to the next turn, and through that to the end.
    EXPECT_TRUE(fight.reach([&] {
        const bool isTurn = fight.battle().progress.battleTurns == 2 &&
                            fight.run.logic->state() == DirectorState::PlayerTurn;
        // The strike has been made, so the menu must stay shut for the rest of this turn and
        // through the change of waves.
        EXPECT_TRUE(isTurn || !fight.run.logic->mayOpenMenu())
            << static_cast<int>(fight.run.logic->state());
        // A failure stops the run too; otherwise the same expectation would fail again at each
        // further look.
        return isTurn || testing::Test::HasFailure();
    }));
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    EXPECT_TRUE(fight.reach([&] {
        EXPECT_FALSE(fight.run.logic->mayOpenMenu()) << static_cast<int>(fight.run.logic->state());
        return fight.run.logic->isOver() || testing::Test::HasFailure();
    }));
}

// Else the player reads it first.
TEST(TurnsInBattle, LetAnEnemyBeginHisAttackUnderTheTotal) {
    for (const int turnsLeft : {1, 9}) {
        QuestFight fight(fighterText(1, kLong),
                         {fighterText(11, kLong + R"("ai":{"attack_interval":9,"start_at":)" +
                                              std::to_string(turnsLeft) + "},")});
        ASSERT_TRUE(fight.reachTurn());
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
        // Held by a named variable so that it lasts through the reach below. With the total still
        // up, only the enemy with 1 turn left gets to its attack; the one with 9 does not.
        const Waits::Hold total = fight.run.waits->hold(Wait::Total);
        EXPECT_EQ(fight.reach(DirectorState::EnemyTurn), turnsLeft == 1);
    }
}

// Another tap would cost something and gain nothing.
TEST(TurnsInBattle, NobodyActsOnceTheLastEnemyHasFallen) {
    QuestFight fight(fighterText(1, kLong) + "," + fighterText(2), {fighterText(11)});
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(fight.reach([&] { return !fight.enemy(0).isStanding(); }));
    // The state is still the player's turn and the second fighter is untapped, so the refusal
    // below comes from the fallen enemy.
    EXPECT_EQ(fight.run.logic->state(), DirectorState::PlayerTurn);
    EXPECT_FALSE(fight.run.logic->mayPlayerAct());
}

TEST(TurnsInBattle, GroundThatEnemiesHaveClaimedIsTheirsForItsTurnsOnly) {
    QuestFight fight(fighterText(1, kLong), {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    fight.field().territories = {{.type = Territory::Kind::Enemy, .turn = 2}};
    fight.strikeWith({0});
    // Must stop here if the list is empty, because front() would then be undefined. The count goes
    // from 2 to 1 with the first strike, and the second removes the entry.
    ASSERT_EQ(fight.field().territories.size(), 1U);
    EXPECT_EQ(fight.field().territories.front().turn, 1);
    fight.strikeWith({0});
    EXPECT_TRUE(fight.field().territories.empty());
}

// The last enemy falls as its own turn ends, and something hurts the party besides.
TEST(TurnsInBattle, AWaveThatRevengeHasWonIsOver) {
    const std::string captain = R"("health":10000,"leader_skill_active":true,
        "leader_skill":{"effects":[{"type":26,"coefficient":100},{"type":30,"coefficient":0.1}]},)";
    const std::string strikes = R"("health":1500,"attack_damage":10,)" + kStrikesEachTurn;
    QuestFight fight(fighterText(1, captain), {fighterText(11, strikes), fighterText(12, strikes)});
    // Kept outside the condition so that each look compares with the one before: the wave may rise
    // but never fall back.
    int wave = 0;
    EXPECT_TRUE(fight.reach(
        [&] {
            EXPECT_GE(fight.battle().progress.wave, wave);
            wave = fight.battle().progress.wave;
            // The bound on turns ends a fight that is never won, and isCleared then fails below.
            return fight.run.logic->isOver() || fight.battle().progress.battleTurns > 9;
        },
        [&] {
            // Taps only while no attack is counted, so the lone fighter isn't tapped again for the
            // same strike.
            if (fight.run.logic->mayPlayerAct() && fight.battle().taps.attackCount == 0) {
                fight.run.taps->attack(fight.ally(0));
            }
        }));
    EXPECT_TRUE(fight.run.logic->isCleared());
    EXPECT_EQ(fight.battle().progress.battleTurns, 2);
}

// It rested on a chip as the turn ended, and nobody has told the chip of its end.
TEST(TurnsInBattle, ForgetAFingerThatWasLiftedUnseen) {
    QuestFight fight(kThree, {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    StatusChip& chip = *StatusChip::at(fight.run, 1);
    const engine::Point place = chip.touchPoint();
    EXPECT_TRUE(chip.message({Message::Kind::Began, place, 1}));
    fight.strikeWith({0});
    // Finger 1 began and never ended. The chip must take finger 2 all the same, or the fighter
    // could not be tapped in the new turn.
    EXPECT_TRUE(chip.message({Message::Kind::Began, place, 2}));
    EXPECT_TRUE(chip.message({Message::Kind::Ended, place, 2}));
    EXPECT_EQ(fight.ally(1).status.tapOrder, 0);
}

// Healing hurts, and the captain would answer the skill that heals.
TEST(TurnsInBattle, AskOnceWhenAPartyHasFelledItself) {
    const std::string captain = captainWith(
        R"({"type":85,"condition_type":0,"effects":[{"type":8,"coefficient":1.5,"turn":2}]})");
    const std::string heals = skill(R"({"type":4,"coefficient":100})");
    const std::string turnsHealing =
        R"("initial_ability":{"effects":[{"type":187,"turn":9,"coefficient":1}]},)";
    QuestFight fight(fighterText(1, captain) + "," + fighterText(2, heals),
                     {fighterText(11, kLong + turnsHealing)});
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->skill(fight.ally(1)));
    size_t asked = 0;
    // Ticked by hand so that the elements are counted after every single tick; the limit keeps a
    // fight that never ends from hanging the test.
    for (int i = 0; i < 2000 && !fight.run.logic->isOver(); ++i) {
        fight.run.tick();
        // Keeps the highest count, so two at once are noticed even if one is gone a tick later.
        // Expecting exactly 1 also rules out that none came.
        asked = std::max(asked, fight.run.elements->all<GameOver>().size());
    }
    EXPECT_EQ(fight.field().status.teamHp, 0);
    EXPECT_EQ(asked, 1U);
}

}  // namespace
}  // namespace Quest
