#include "battle/flow/QuestLogic.h"

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/states/DirectorWork.h"

namespace Quest {
namespace {

TEST(QuestLogicTest, InterludesComeInTurnAndReturnToWhatTheyInterrupted) {
    BattleRun run;
    QuestLogic& logic = *run.logic;
    logic.enter(DirectorState::PlayerTurn);
    logic.interrupt(DirectorState::SupportSkillEffect);
    logic.interrupt(DirectorState::UsedMemberSkillTrigger);
    logic.interrupt(DirectorState::SupportSkillEffect);
    EXPECT_EQ(logic.state(), DirectorState::UsedMemberSkillTrigger);
    logic.endInterlude();
    EXPECT_EQ(logic.state(), DirectorState::SupportSkillEffect);
    logic.endInterlude();
    EXPECT_EQ(logic.state(), DirectorState::PlayerTurn);
    logic.endInterlude();
    EXPECT_EQ(logic.state(), DirectorState::PlayerTurn);
}

// Only a broken save can say so.
TEST(QuestLogicTest, APartyThatFellBeforeTheFirstWaveGoesOnInIt) {
    BattleRun run;
    run.battle->quest.waves.resize(2);
    run.battle->field.status.gameOverReason = GameOverReason::BetweenWaves;
    states::goOnFighting(run);
    EXPECT_EQ(run.battle->progress.wave, 0);
}

TEST(QuestLogicTest, OnlyTheNextTurnOfThePlayerBeginsLater) {
    BattleRun run;
    run.battle->field.status.teamHp = 1;
    const auto ticksToBegin = [&run] {
        run.logic->enter(DirectorState::PlayerTurnStart);
        int ticks = 0;
        while (run.logic->state() == DirectorState::PlayerTurnStart && ticks < 100) {
            run.logic->tick();
            ++ticks;
        }
        return ticks;
    };
    run.logic->delayTurn(10);
    EXPECT_EQ(ticksToBegin(), 11);
    EXPECT_EQ(ticksToBegin(), 1);
}

}  // namespace
}  // namespace Quest
