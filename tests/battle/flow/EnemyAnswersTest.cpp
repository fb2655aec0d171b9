#include "battle/flow/QuestEnemyAI.h"
#include "battle/run/BattleEvents.h"
#include "tests/battle/BattleScreen.h"

namespace Quest {
namespace {

using EnemyAnswersTest = BattleScreen;

TEST_F(EnemyAnswersTest, ComeToSkillsOfThePlayersTurn) {
    open(battleAnswer());
    EnemyBehavior behaviour;
    behaviour.trigger.type = BehaviorTrigger::OnSkill;
    behaviour.trigger.triggerSkillTypes = {1};
    battle().memory.currentSkillEffects = {{1, "", {}}};
    enemy(0).enemyAI.behaviors = {behaviour};
    enemy(0).enemyAI.behaviorCounts = {1};
    const struct {
        DirectorState state;
        SkillKind kind;
        bool isAnswered;
    } cases[]{{DirectorState::AutoActivate, SkillKind::Skill, false},
              {DirectorState::PlayerTurn, SkillKind::Versus, false},
              {DirectorState::PlayerTurn, SkillKind::Change, false},
              {DirectorState::PlayerTurn, SkillKind::Skill, true}};
    for (const auto& [state, kind, isAnswered] : cases) {
        run().logic->enter(state);
        run().enemyAI->hear(FinishSkill{&ally(0), kind});
        EXPECT_EQ(run().logic->state() == DirectorState::SkillBreaking, isAnswered)
            << static_cast<int>(state) << " " << static_cast<int>(kind);
    }
}

}  // namespace
}  // namespace Quest
