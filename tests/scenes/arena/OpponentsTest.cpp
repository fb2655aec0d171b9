#include <gmock/gmock.h>

#include "data/arena/ArenaFightRecord.h"
#include "scenes/arena/ArenaConfirmScene.h"
#include "scenes/arena/FightResultScene.h"
#include "scenes/arena/OpponentsScene.h"
#include "scenes/fight/FightScene.h"
#include "tests/scenes/arena/ArenaMatchTest.h"

namespace {

using OpponentsTest = ArenaMatchTest;

TEST_F(OpponentsTest, leadFromTheListThroughAFightToItsReward) {
    show(new Screen)->pushScene(new OpponentsScene(FightType::Computer));
    phone.run(4);
    look("arena-computers");
    ASSERT_TRUE(tapUntil(60, 330, [] { return RZScene<ArenaConfirmScene>::current(); }));
    phone.run(3);
    look("arena-confirm");
    phone.tap(160, 44);
    phone.run(1.5);
    look("arena-tapped");
    ASSERT_TRUE(tapUntil(160, 44, [] { return RZScene<arena::FightScene>::current(); }));
    ASSERT_TRUE(phone.runUntil(
        [] { return RZScene<arena::FightScene>::current()->fight() != nullptr; }, 20));
    phone.run(2);
    look("arena-fight");
    RZScene<arena::FightScene>::current()->skip();
    ASSERT_TRUE(comesTo<FightResultScene>(60));
    phone.run(5);
    look("arena-result");
    EXPECT_FALSE(ArenaFightRecord::load());
    EXPECT_THAT(arena().at("beaten"), testing::ElementsAre(1));
}

}  // namespace
