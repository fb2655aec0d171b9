/*
 * Checks allies whose server text puts them in another form from the start of the battle. One test
 * plays through the battle screen, where taps let the turn pass until the form runs out. The other
 * works on the rules directly and shows what does not end such a form.
 */
#include "battle/rules/FirstForms.h"

#include "battle/flow/TapRequests.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/Turns.h"
#include "battle/skills/SkillEngine.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

class FirstFormsTest : public BattleScreen {};

TEST_F(FirstFormsTest, AnAllyBeginsTheBattleAsAnotherForAWhile) {
    open(battleAnswer(R"("use_transform_condition":true,"transform_condition_json":)"
                      R"({"is_appearance_transform":true,"transform_turn":1},)"
                      R"("sub_statuses":{"character_id":2,"attack_damage":500},)"));
    phone.run(0.5);
    look("first-form");
    EXPECT_EQ(ally(0).parameter.characterId, 2);
    EXPECT_EQ(ally(1).parameter.characterId, 1);
    for (int i = 0; i < 3; ++i) {
        tapAlly(i);
    }
    // The form is given for one turn, so once all three allies have been tapped it must run out
    // and bring character 1 back.
    EXPECT_TRUE(phone.runUntil([&] { return ally(0).parameter.characterId == 1; }, 60));
}

TEST(FirstForms, NobodyCanTakeThemNorDoTheyEndWithAPayment) {
    const std::string first =
        R"("use_transform_condition":true,"transform_condition_json":{"transform_turn":5},)"
        R"("sub_statuses":{"character_id":2,"attack_damage":500},)";
    QuestFight fight(fighterText(1, first), {fighterText(11)});
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_EQ(fight.ally(0).parameter.characterId, 2);
    Outcome outcome;
    SkillEngine engine(fight.battle());
    // Neither kind of cancelling, nor the continue after it, may touch the form. The count must
    // still be the full 5, so a form that was ended and taken anew with fewer turns would fail
    // too.
    for (const EffectType type : {EffectType::CancelStates, EffectType::SuperCancel}) {
        engine.apply(fight.enemy(0), effect(type), outcome);
    }
    continueBattle(fight.battle(), outcome);
    EXPECT_EQ(fight.ally(0).parameter.characterId, 2);
    EXPECT_EQ(fight.ally(0).uniqueAbnormalState.transformTurns, 5);
}

}  // namespace
}  // namespace Quest
