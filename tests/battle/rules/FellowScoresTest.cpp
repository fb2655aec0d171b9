#include "battle/rules/FellowScores.h"

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/rules/Outcome.h"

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
    battle.quest.fellowRanks = {rankOf(Type::AllyDamage), rankOf(Type::BattleDamage),
                                rankOf(Type::ListedEnemies), rankOf(Type::ListedEnemies),
                                rankOf(Type::StrongAttacks, {{"damage", "5000"}})};
    battle.quest.fellowRanks[2].enemyIds = {7};
    scoreBlow(battle, {.attacker = ally, .target = enemy, .amount = 300});
    scoreBlow(battle, {.target = enemy, .amount = 20, .kind = DamageKind::OverTime});
    scoreAttack(battle, 5000);
    scoreAttack(battle, 4999);
    workOutScores(battle, false);
    std::vector<int64_t> scores;
    for (const FellowRank& rank : battle.quest.fellowRanks) {
        scores.push_back(rank.score);
    }
    EXPECT_EQ(scores, (std::vector<int64_t>{300, 320, 320, 0, 1}));
    resetScores(battle);
    workOutScores(battle, false);
    EXPECT_EQ(battle.quest.fellowRanks[1].score, 0);
}
