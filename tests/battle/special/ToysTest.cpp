#include "battle/special/Toys.h"

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/rules/Outcome.h"

namespace Quest {
namespace {

TEST(Toys, StrikeAfterTheirCarrierWhoeverCanEndTheTurnLast) {
    Battle battle{.random = BattleRandom(1)};
    for (int i = 0; i < 3; ++i) {
        const auto actor = engine::Ref<Actor>::adopt(new Actor());
        actor->team = Team::Allies;
        actor->originalSlotIndex = actor->slotIndex = i;
        battle.field.allies.set(i, actor);
    }
    const auto ally = [&battle](int place) -> Actor& { return *battle.field.allies.at(place); };
    SkillEffect effect;
    effect.args = Arguments({{"attack", "700"}, {"name", "Doll"}});
    Outcome outcome;
    for (int i = 1; i < 3; ++i) {
        ally(i).uniqueAbnormalState.toyTurns = 2;
        becomeToy(battle, ally(i), ally(0), effect, outcome);
        EXPECT_EQ(ally(i).parameter.characterName, "Doll");
        EXPECT_EQ(ally(i).parameter.baseAttack, 700);
    }
    ally(1).status.canDemonstrateLastTapSkill = true;
    EXPECT_EQ(nextToy(battle), nullptr) << "nobody carries them into the fight yet";
    ally(0).status.tapOrder = 0;
    EXPECT_EQ(nextToy(battle), &ally(2));
    ally(2).status.tapOrder = 1;
    EXPECT_EQ(nextToy(battle), &ally(1));
    ally(1).abnormalState.blownTurns = 1;
    EXPECT_EQ(nextToy(battle), nullptr);
}

}  // namespace
}  // namespace Quest
