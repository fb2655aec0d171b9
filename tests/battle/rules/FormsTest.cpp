/*
 * Tests the rules for forms on a single ally who is a pair, without playing a fight. The fixture
 * reads him from a server reply and fills the actor from the deck. The tests then set turn
 * counters and call takeForm, swapCharacter, countDownForms or endForms, and compare his id,
 * health, attack and skill.
 */
#include "battle/rules/Forms.h"

#include "battle/actors/FillActor.h"
#include "framework/json/JsonTree.h"
#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

// Two characters in one: a pair, of whom one fights.
struct FormsTest : TwoParties {
    // The deck has to be read before the actor is filled from it. The child marked as default
    // stands there first, so the tests start with character 3, his 800 health and skill 30. Attack
    // and skill id of the children follow their id, which lets the swipe test compute them.
    FormsTest() {
        const JsonTree reply(R"({"allies":[{"character_id":1, "health":5000, "attack_damage":90,
            "ability_id":10, "ability":{"effects":[{"type":1}]},
            "child_characters":[
                {"character_id":2, "health":700, "attack_damage":20,
                 "ability_id":20, "ability":{"effects":[{"type":2}]}},
                {"character_id":3, "health":800, "attack_damage":30, "is_default":true,
                 "ability_id":30, "ability":{"effects":[{"type":3}]}}]}]})");
        battle.quest.read(reply);
        fillActor(member, battle.quest.allyDeck.members[0]);
    }
    std::array<int64_t, 3> now() const {
        return {member.parameter.characterId, member.parameter.baseMaxHealth,
                member.parameter.attack};
    }

    Actor& member = ally(0);
};

TEST_F(FormsTest, ASkillBringsThePairForAWhile) {
    member.uniqueAbnormalState.changeCharacterTurns = 1;
    takeForm(battle, member, outcome);
    EXPECT_EQ(now(), (std::array<int64_t, 3>{1, 5000, 90}));
    // Whose skill differs from the other's keeps it.
    EXPECT_EQ(member.skill.skillId, 30);
    // One turn was given, so this ends the form and character 3 returns with his own numbers.
    countDownForms(battle, outcome);
    EXPECT_EQ(now(), (std::array<int64_t, 3>{3, 800, 30}));
}

// It is for the other character that an exceed skill has to become ready anew.
TEST_F(FormsTest, AnExceedSkillThatIsReadyOutlastsAForm) {
    CharacterForm& form = member.uniqueAbnormalState;
    // Pointers to the counters let one loop go through three kinds of form. Each is ended in both
    // ways, by running out and at once.
    for (const auto& [turns, after] : {std::pair{&form.transformTurns, ExceedStatus::Ready},
                                       {&form.skillTransformTurns, ExceedStatus::Ready},
                                       {&form.changeCharacterTurns, ExceedStatus::Wait}}) {
        for (const auto end : {countDownForms, endForms}) {
            *turns = 1;
            // Set anew in each round, since the round before may have left it waiting.
            member.exceedSkill().exceedSkillStatus = ExceedStatus::Ready;
            end(battle, outcome);
            EXPECT_EQ(member.exceedSkill().exceedSkillStatus, after);
        }
    }
}

TEST_F(FormsTest, ASwipeBringsTheOtherOneWithHisSkill) {
    // Character 3 stands there at first, so one swipe brings 2 and the next one brings 3 back.
    for (const int id : {2, 3}) {
        swapCharacter(battle, member, outcome);
        EXPECT_EQ(now(), (std::array<int64_t, 3>{id, id == 2 ? 700 : 800, 10 * id}));
        EXPECT_EQ(member.skill.skillId, 10 * id);
    }
}

}  // namespace
}  // namespace Quest
