/*
 * Plays turns in which blows follow the attacks, or open a wave, and checks that the health falls
 * when a blow is seen to hit. The battles are opened from answers whose captain, and once also the
 * ship, carries the skill in question. Most tests watch the third enemy, whom the attacks do not
 * reach, so that each step in his health comes from such a blow. Wait::TurnDamage tells them
 * whether more is still to come. Others look at what a partner is told and at what remains after
 * the game is left halfway.
 */
#include "battle/effects/TurnEndStrikes.h"

#include <gmock/gmock.h>

#include "battle/actors/BattleSave.h"
#include "battle/partner/PartnerHub.h"
#include "tests/battle/BattleScreen.h"
#include "tests/kit/Screens.h"
#include "tests/kit/TestLink.h"

namespace Quest {
namespace {

// A captain who strikes three times behind the attacks; two blows fell everybody.
struct TurnEndStrikesTest : BattleScreen {
    TurnEndStrikesTest() {
        // Each enemy has 1000 health: the first blow leaves 400, the second 0, and the third finds
        // nobody.
        const std::string blow = R"({"type":10,"value":600})";
        open(battleAnswer(captainWith(blow + "," + blow + "," + blow)));
    }
    void attack() {
        for (int place = 0; place < 3; ++place) {
            tapInTime(place);
        }
    }
    // The last enemy is out of the attacks' way.
    bool reachHealth(int64_t health) {
        // Waits for this very value. If both blows were counted at once, 400 would be skipped and
        // the wait would run out.
        return phone.runUntil([&] { return enemy(2).parameter.health == health; }, 20);
    }
    bool isAnyDue() { return run().waits->any({Wait::TurnDamage}); }
};

TEST_F(TurnEndStrikesTest, EachBlowHurtsAsItHitsUntilNobodyIsLeft) {
    // It would be seen behind them.
    putInForce(battle(), StateKind::TurnDamageMap, 3).endFileName =
        "quest_effect_leader_skill_finalblow_slash.ssd";
    attack();
    ASSERT_TRUE(reachHealth(400));
    EXPECT_TRUE(isAnyDue()) << "the others are still to come";
    look("blow-after-attacks");
    ASSERT_TRUE(reachHealth(0));
    // From here on neither the third blow nor the strike of the state may be played. The wait must
    // therefore be gone in fewer than 20 ticks.
    const int ticks = run().elements->tickCount();
    ASSERT_TRUE(phone.runUntil([&] { return !isAnyDue(); }, 5));
    EXPECT_LT(run().elements->tickCount() - ticks, 20);
    EXPECT_TRUE(phone.runUntil([&] { return run().logic->isCleared(); }, 20));
}

// He sees neither the third blow nor any behind its harm.
TEST_F(TurnEndStrikesTest, ThePartnerIsToldOfThemAsTheyCome) {
    TestRoom room;
    std::vector<std::string> told;
    run().partner = std::make_unique<PartnerHub>(run(), 1, std::make_unique<TestLink>(room, 1));
    run().partner->recorder().begin();
    run().partner->recorder().sendTo([&](const LogEntry& entry) {
        // A blow is known by the animation named in its entry, the harm by the kind of the entry.
        const bool isBlow = entry.text.find("finalblow") != std::string::npos;
        if (isBlow || entry.kind == LogKind::AllDamagedWithEffect) {
            told.emplace_back(isBlow ? "blow" : "harm");
        }
    });
    attack();
    ASSERT_TRUE(phone.runUntil([&] { return run().logic->isCleared(); }, 20));
    // The order shows each harm behind its own blow. Two pairs are enough to bring 1000 down to 0.
    EXPECT_THAT(told, testing::ElementsAre("blow", "harm", "blow", "harm"));
    // The recorder writes into a local list and the link uses a local room. The partner has to go
    // before both of them do, since the run outlives this function.
    run().partner.reset();
}

// As between two attacks: they are lost.
TEST_F(TurnEndStrikesTest, WhoLeavesTheGameBetweenTwoBlowsFindsNoneOfThem) {
    attack();
    // Stops after the first blow, with the second still to come.
    ASSERT_TRUE(reachHealth(400));
    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    // The save is read before the old scene goes. From the next lines on, run(), battle() and
    // enemy() mean the battle opened from it.
    engine::Director::instance().reset();
    m_scene = new QuestScene(*save);
    runScreen(m_scene);
    ASSERT_TRUE(phone.runUntil([&] { return run().logic->mayPlayerAct(); }, 30));
    EXPECT_EQ(battle().progress.battleTurns, 2);
    // Full health, not 400: the blow already seen is lost together with those that were still due.
    EXPECT_EQ(enemy(2).parameter.health, 1000);
}

// Once for all, and once for the marked one alone.
TEST_F(BattleScreen, ALuckyBlowIsSeenAlsoWhenItIsTheLast) {
    for (const std::string location : {"all", "single"}) {
        SCOPED_TRACE(location);
        // Every round opens a battle of its own, since the one before has ended with its enemies
        // beaten.
        open(battleAnswer(
            captainWith(R"({"type":54,"skill_type":2,"value":99999,"location":")" + location +
                        R"(","file_name":"quest_effect_leader_skill_finalblow_slash.ssd"})")));
        for (int place = 0; place < 3; ++place) {
            tapInTime(place);
        }
        const Actor& marked = enemy(0);
        ASSERT_TRUE(phone.runUntil([&] { return !marked.isAlive(); }, 30));
        // Looked for only once the marked enemy has fallen. The animation must be there although
        // he was beaten, and a single time even when the blow is for all.
        EXPECT_TRUE(phone.runUntil(
            [&] { return countPlaying("quest_effect_leader_skill_finalblow_slash.ssd") == 1; }, 2));
        phone.run(0.4);
        look("lucky-blow-" + location);
    }
}

TEST_F(BattleScreen, ACaptainWhoStrikesFirstHurtsAsHeIsSeenToHit) {
    open(battleAnswer(captainWith(R"({"type":72,"coefficient":0.2})")));
    // The opening strike takes a fifth of the health: 1000 becomes 800.
    EXPECT_EQ(enemy(0).parameter.health, 800);
    EXPECT_EQ(enemy(2).parameter.health, 800);
    // The next wave opens in the same way.
    run().logic->show({{Cue{CueKind::FirstStrike, &ally(0)}}});
    EXPECT_TRUE(run().waits->any({Wait::TurnDamage}));
    // The cue has been shown, but the blow has not hit yet, so the health must not have moved.
    EXPECT_EQ(enemy(0).parameter.health, 800);
    phone.run(0.5);
    look("first-strike");
    // The share is taken from what is left: 800 less a fifth is 640. A fifth of the full health
    // would have led to 600.
    EXPECT_TRUE(phone.runUntil([&] { return enemy(0).parameter.health == 640; }, 5));
}

// An enemy strikes. A captain gives it back to all of them, and then the ship twice.
struct RevengeTest : BattleScreen {
    static std::string answerWith(const std::string& coefficient) {
        return battleAnswer(captainWith(R"({"type":26,"coefficient":)" + coefficient + "}"));
    }
};

TEST_F(RevengeTest, HurtsAsItHits) {
    std::string answer = answerWith("1");
    // Goes in right behind the opening brace and ends with a comma, because the other fields
    // follow.
    answer.insert(1, R"("ship":{"skill":{"effects":[{"type":26,"coefficient":2,
        "file_name":"quest_effect_leader_skill_finalblow_slash.ssd"}]}},)");
    open(answer);
    enemy(0).enemyAI.attackTurns = 1;
    tapInTime(0);
    ASSERT_TRUE(
        phone.runUntil([&] { return run().logic->state() == DirectorState::AttacksEnd; }, 20));
    const int64_t lost = battle().field.status.damageSinceAfterAttack;
    // Without any loss there would be nothing to give back, and the checks below would hold
    // without a blow.
    ASSERT_GT(lost, 0);
    // Measures on the third enemy, whom the single tap does not hit. If the party lost 100, the
    // captain's blow leaves him 900 and the ship's, twice as strong, 700, which makes three times
    // the loss in all.
    const auto reachLoss = [&](int64_t loss) {
        return phone.runUntil([&] { return enemy(2).parameter.health == 1000 - loss; }, 10);
    };
    ASSERT_TRUE(reachLoss(lost));
    EXPECT_TRUE(run().waits->any({Wait::TurnDamage})) << "the second is still to come";
    look("revenge");
    EXPECT_TRUE(reachLoss(3 * lost));
}

// With its last turn a toy is announced to be itself again, but not before the turn is sure to
// pass.
TEST_F(RevengeTest, FreesNoToyWhenItWinsTheWave) {
    // With 1 the enemies outlive the revenge and the turn passes, so the toy is freed. With 9999
    // the wave is won first and the announcement must not come.
    for (const auto& [coefficient, isFreed] : {std::pair{"1", true}, {"9999", false}}) {
        SCOPED_TRACE(coefficient);
        open(answerWith(coefficient));
        ally(1).uniqueAbnormalState.toyTurns = 1;
        ally(1).uniqueParameter.toyOwner = 2;
        enemy(0).enemyAI.attackTurns = 1;
        tapInTime(0);
        // The enemies' turn has to be reached first, or the player's own turn could already
        // satisfy the next wait.
        ASSERT_TRUE(phone.runUntil([&] { return battle().turn == Team::Enemies; }, 20));
        // Stops at whichever comes first. If the wave was won or the player may act again without
        // a skill being played, the toy was not announced.
        EXPECT_TRUE(phone.runUntil(
            [&] { return playsSkill() || run().logic->isCleared() || run().logic->mayPlayerAct(); },
            30));
        EXPECT_EQ(playsSkill(), isFreed);
    }
}

}  // namespace
}  // namespace Quest
