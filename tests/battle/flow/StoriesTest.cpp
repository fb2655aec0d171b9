/*
 * Checks hasStory against a battle set up by hand: one ally with 30 of 100 health and one dead
 * enemy, in wave 1. Each case gives the quest a single scenario with one timing and one condition,
 * asks for it within a turn and at the turn's end, and asks once more after it has been marked as
 * played.
 */
#include "battle/flow/Stories.h"

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

TEST(StoriesTest, AStoryComesOnceItsConditionsHold) {
    BattleRun run;
    const auto stand = [](Party& party, int id, int health) {
        const auto actor = engine::Ref<Actor>::adopt(new Actor());
        actor->parameter.characterId = id;
        actor->parameter.userCharacterId = id;
        actor->parameter.maxHealth = 100;
        actor->parameter.health = health;
        party.set(0, actor);
        return actor;
    };
    stand(run.battle->field.allies, 1, 30);
    stand(run.battle->field.enemies, 2, 0)->status.actionState = ActionState::Dead;
    run.battle->quest.waves.resize(1);
    run.battle->quest.waves[0].number = 1;

    // The first three rows show that the bound is strict and tied to one character: with 30 health
    // the ally meets 31 but not 30, and the enemy's 0 doesn't count.
    const struct {
        int type;
        std::vector<int> args;
        bool holds;
    } kCases[]{
        {10, {1, 31}, true}, {10, {1, 30}, false}, {10, {2, 31}, false}, {20, {2, 1}, true},
        {30, {1}, true},     {30, {1, 2}, false},  {40, {2}, true},      {40, {1}, false},
        {60, {1, 5}, false}, {99, {}, true},
    };
    for (const auto& each : kCases) {
        Scenario scenario;
        scenario.timings = {{{50, 1}}};
        scenario.conditions = {{each.type, each.args}};
        run.battle->quest.scenarios = {scenario};
        EXPECT_EQ(hasStory(run, StoryMoment::InTurn), each.holds) << each.type;
        EXPECT_FALSE(hasStory(run, StoryMoment::TurnEnds));
        run.battle->quest.scenarios[0].played = true;
        EXPECT_FALSE(hasStory(run, StoryMoment::InTurn));
    }
}

}  // namespace
}  // namespace Quest
