#include "battle/rules/FirstForms.h"

#include "battle/flow/TapRequests.h"
#include "tests/battle/BattleScreen.h"

namespace Quest {
namespace {

class FirstFormsTest : public BattleScreen {};

TEST_F(FirstFormsTest, AnAllyBeginsTheBattleAsAnotherForAWhile) {
    open(battleAnswer(R"(,"use_transform_condition":true,"transform_condition_json":)"
                      R"({"is_appearance_transform":true,"transform_turn":1},)"
                      R"("sub_statuses":{"character_id":2,"attack_damage":500})"));
    phone.run(0.5);
    look("first-form");
    EXPECT_EQ(ally(0).parameter.characterId, 2);
    EXPECT_EQ(ally(1).parameter.characterId, 1);
    for (int i = 0; i < 3; ++i) {
        phone.runUntil([&] { return battle().taps.inputLockTicks == 0; }, 2);
        EXPECT_TRUE(run().taps->attack(ally(i))) << i;
    }
    EXPECT_TRUE(phone.runUntil([&] { return ally(0).parameter.characterId == 1; }, 60));
}

}  // namespace
}  // namespace Quest
