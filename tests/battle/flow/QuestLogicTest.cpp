/*
 * Checks the order in which the quest logic takes interludes, and the wave in which a fallen party
 * fights on.
 */
#include "battle/flow/QuestLogic.h"

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

TEST(QuestLogicTest, InterludesComeInTurnAndReturnToWhatTheyInterrupted) {
    BattleRun run;
    QuestLogic& logic = *run.logic;
    logic.enter(DirectorState::PlayerTurn);
    logic.interrupt(DirectorState::SupportSkillEffect);
    logic.interrupt(DirectorState::UsedMemberSkillTrigger);
    // Asked for twice, this interlude still comes once: after it ends, the player's turn is back.
    logic.interrupt(DirectorState::SupportSkillEffect);
    EXPECT_EQ(logic.state(), DirectorState::UsedMemberSkillTrigger);
    logic.endInterlude();
    EXPECT_EQ(logic.state(), DirectorState::SupportSkillEffect);
    logic.endInterlude();
    EXPECT_EQ(logic.state(), DirectorState::PlayerTurn);
    // With no interlude left, ending one more must change nothing.
    logic.endInterlude();
    EXPECT_EQ(logic.state(), DirectorState::PlayerTurn);
}

// Only a broken save can say so.
TEST(QuestLogicTest, APartyThatFellBeforeTheFirstWaveGoesOnInIt) {
    BattleRun run;
    // With two waves there is a next one to slip into, so staying at 0 means something.
    run.battle->quest.waves.resize(2);
    run.battle->field.status.gameOverReason = GameOverReason::BetweenWaves;
    states::goOnFighting(run);
    EXPECT_EQ(run.battle->progress.wave, 0);
}

}  // namespace
}  // namespace Quest
