/*
 * Checks how a quest's fellow ranks get their scores. While a battle runs, scoreBlow, scoreKill,
 * scoreTurn and scoreAttack take note of what happens; workOutScores then writes the results into
 * the ranks, so a score is out of date until it is called again. The first two tests feed these
 * functions by hand, and the rest play fights through QuestFight and read the ranks or the
 * progress counters afterwards.
 */
#include "battle/rules/FellowScores.h"

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/rules/Outcome.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/QuestFight.h"

using namespace Quest;
using Type = FellowRank::Type;

namespace {

FellowRank rankOf(Type type, Arguments::Texts texts = {}) {
    FellowRank rank;
    rank.rankingType = type;
    rank.args = Arguments(std::move(texts));
    return rank;
}

}  // namespace

// Five allies at a cost of 40 make a party of 200. One continue halves the score, from 479,008 to
// 239,504, and 150 turns against a standard of 10 leave nothing. A standard of 0 still has to give
// a proper score.
TEST(FellowScores, RateAClearedQuestByTurnsCostAndContinues) {
    struct Case {
        int turns;
        int continues;
        const char* standard;
        int64_t expected;
    };
    for (const Case& given : {Case{4, 0, "10", 479'008}, Case{4, 1, "10", 239'504},
                              Case{150, 0, "10", 0}, Case{1, 0, "0", 119'008}}) {
        Battle battle;
        for (int i = 0; i < 5; ++i) {
            const auto ally = engine::Ref<Actor>::adopt(new Actor());
            ally->parameter.cost = 40;
            battle.field.allies.set(i, ally);
        }
        battle.progress.battleTurns = given.turns;
        battle.progress.continues = given.continues;
        battle.quest.fellowRanks = {rankOf(Type::Composite, {{"standard_turn", given.standard}})};
        // The flag tells whether the quest is cleared. Before that this rank stays at 0, whatever
        // the turns and costs are.
        workOutScores(battle, false);
        EXPECT_EQ(battle.quest.fellowRanks[0].score, 0);
        workOutScores(battle, true);
        EXPECT_EQ(battle.quest.fellowRanks[0].score, given.expected) << given.turns;
    }
}

TEST(FellowScores, CountDamageUntilAContinue) {
    Battle battle;
    const auto ally = engine::Ref<Actor>::adopt(new Actor());
    const auto enemy = engine::Ref<Actor>::adopt(new Actor());
    ally->team = Team::Allies;
    enemy->team = Team::Enemies;
    enemy->parameter.userCharacterId = 7;
    enemy->parameter.health = enemy->parameter.maxHealth = 250;
    battle.quest.fellowRanks = {rankOf(Type::AllyDamage), rankOf(Type::BattleDamage),
                                rankOf(Type::ListedEnemies), rankOf(Type::ListedEnemies),
                                rankOf(Type::StrongAttacks, {{"damage", "5000"}})};
    battle.quest.fellowRanks[2].enemyIds = {7};
    scoreBlow(battle, {.attacker = ally, .target = enemy, .amount = 300});
    scoreBlow(battle, {.attacker = enemy, .target = ally, .amount = 50});
    // Damage over time has no attacker and isn't scored: the battle damage below is 300, not 320.
    scoreBlow(battle, {.target = enemy, .amount = 20, .kind = DamageKind::OverTime});
    scoreKill(battle, *enemy);
    battle.taps.damage.total = 300;
    scoreTurn(battle);
    scoreAttack(battle, 5000);
    scoreAttack(battle, 4999);
    workOutScores(battle, false);
    std::vector<int64_t> scores;
    for (const FellowRank& rank : battle.quest.fellowRanks) {
        scores.push_back(rank.score);
    }
    // In the order of the ranks: the 50 that the ally suffered, the 300 dealt in battle, the 300
    // for the enemy with the listed id 7, 0 for a rank that lists no enemies, and one strong
    // attack. An attack of exactly 5000 counts and one of 4999 doesn't.
    EXPECT_EQ(scores, (std::vector<int64_t>{50, 300, 300, 0, 1}));
    resetScores(battle);
    workOutScores(battle, false);
    EXPECT_EQ(battle.quest.fellowRanks[1].score, 0);
}

// A boss who falls in one turn, and a captain who brings the party back without a payment.
TEST(FellowScores, CountTheTurnThatWinsAWaveAndGoOnAfterARevival) {
    const std::string captain = captainWith(R"({"type":94})");
    // This is a piece of a larger text, so the comma at its end is needed to join it to what
    // follows.
    const std::string strong = R"("attack_damage":9000,"ai":{"attack_interval":9,"start_at":1},)";
    QuestFight fight(fighterText(1, captain), {fighterText(11), fighterText(12, kLong + strong)});
    fight.battle().quest.fellowRanks = {rankOf(Type::TurnDamage), rankOf(Type::BattleDamage)};
    // Works the scores out anew at each reading, since the ranks don't follow the fight by
    // themselves.
    const auto score = [&fight](size_t rank) {
        workOutScores(fight.battle(), false);
        return fight.battle().quest.fellowRanks[rank].score;
    };
    fight.strikeWith({0});
    // Makes sure that the first enemy fell in this strike, so that the 1000 below belongs to a
    // turn that ended a wave.
    ASSERT_EQ(fight.battle().progress.wave, 1);
    EXPECT_EQ(score(0), 1000);
    fight.strikeWith({0});
    ASSERT_GT(fight.field().status.teamHp, 0);
    // Two turns of 1000 each. Coming back through the captain isn't a continue, so the damage from
    // before is kept.
    EXPECT_EQ(score(1), 2000);
}

TEST(FellowScores, LeaveOutWhatTheHungryDealBehindTheAttacks) {
    const std::string captain = captainWith(R"({"type":55,"turn":1})");
    QuestFight fight(fighterText(1, captain) + "," + fighterText(2), {fighterText(11, kLong)});
    fight.battle().quest.fellowRanks = {rankOf(Type::BattleDamage)};
    fight.strikeWith({0, 1});
    const int64_t before = fight.lostBy(0);
    fight.strikeWith({1});
    // The enemy must have lost more than the 1000 of the attack itself. Otherwise there would be
    // no extra damage to leave out, and the next check would prove nothing.
    ASSERT_GT(fight.lostBy(0), before + 1000);
    workOutScores(fight.battle(), false);
    EXPECT_EQ(fight.battle().quest.fellowRanks[0].score, before + 1000);
}

TEST(FellowScores, KnowTwoPerfectAttacksAsNothingButPerfect) {
    QuestFight fight(fighterText(1) + "," + fighterText(2), {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    fight.strikeInTime();
    // Waits for the second turn, so that both attacks of the first are over when the counters are
    // read.
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.battleTurns == 2; }));
    EXPECT_EQ(fight.battle().progress.attacks, 2);
    EXPECT_EQ(fight.battle().progress.perfectTaps, 2);
}
