/*
 * Checks three rules on objects built by hand, without a running battle: whether an actor meets a
 * skill's restrictions, which types count for it while a state is in force, and which slot a
 * skill's number stands for. The first and the last go through tables of cases. The middle one
 * changes one field and one actor step by step, so each expectation there rests on the lines
 * before it.
 */
#include "battle/rules/States.h"

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/rules/Slots.h"

using namespace Quest;

TEST(Matches, AsksForAllRestrictionsOrOne) {
    BattleField field;
    const auto actor = engine::Ref<Actor>::adopt(new Actor());
    actor->parameter.characterType = CharacterType::Slash;
    actor->parameter.subCharacterType = CharacterType::Shot;
    actor->parameter.changedAttribute = Attribute::Speed;
    actor->parameter.cost = 21;
    actor->parameter.characterTags = {4};
    actor->transform.column = 1;
    actor->transform.row = 2;
    struct Case {
        Arguments::Texts texts;
        bool isMeant;
    };
    // No restriction at all lets the actor pass, but an empty list of which one must be met does
    // not. With "[4]" met and trademarks "[1]" not, the pair fails when both are needed and passes
    // with is_evaluate_or. Positions are pairs of column and row, so "[0,1,1,2]" contains the
    // actor's 1 and 2. A cost of 21 isn't covered by 10 and 20, but is by 30.
    for (const Case& expected : {
             Case{{}, true},
             Case{{{"is_evaluate_or", ""}}, false},
             Case{{{"character_types", "[4]"}, {"trademarks", "[3]"}}, true},
             Case{{{"character_types", "[4]"}, {"trademarks", "[1]"}}, false},
             Case{{{"character_types", "[4]"}, {"trademarks", "[1]"}, {"is_evaluate_or", ""}},
                  true},
             Case{{{"positions", "[0,1,1,2]"}}, true},
             Case{{{"positions", "[2,1]"}}, false},
             Case{{{"character_costs", "[10,20]"}}, false},
             Case{{{"character_costs", "[10,20,30]"}}, true},
             Case{{{"character_tags", "[4,5]"}}, true},
             Case{{{"character_tags", "[4,5]"}, {"is_chara_tags_and", ""}}, false},
             Case{{{"is_friend", ""}}, false},
             Case{{{"is_leader", ""}}, true},
             Case{{{"target_self", ""}}, true},
         }) {
        const Arguments arguments(expected.texts);
        EXPECT_EQ(matches(field, arguments.criteria(), *actor, actor), expected.isMeant)
            << (expected.texts.empty() ? "nothing" : expected.texts.begin()->first);
    }
}

TEST(TypeInForce, ChangesOnlyForWhomAStateMeans) {
    BattleField field;
    const auto actor = engine::Ref<Actor>::adopt(new Actor());
    actor->parameter.characterType = CharacterType::Slash;
    actor->parameter.subCharacterType = CharacterType::Shot;
    AbnormalState& state = field.status.state(StateKind::GainedTypes);
    state.turn = 1;
    state.mainTo = 5;
    EXPECT_EQ(typeInForce(field, *actor), CharacterType::Freedom);
    EXPECT_EQ(subTypeInForce(field, *actor), CharacterType::Shot);
    // An empty mainFrom means everybody; a filled one leaves alone whoever has none of its types.
    state.mainFrom = {1};
    EXPECT_EQ(typeInForce(field, *actor), CharacterType::Slash);
    // Both types would be the same.
    state.mainFrom = {};
    state.mainTo = 4;
    EXPECT_EQ(typeInForce(field, *actor), CharacterType::Slash);
    // It is the party that gains types.
    state.mainTo = 5;
    actor->team = Team::Enemies;
    EXPECT_EQ(typeInForce(field, *actor), CharacterType::Slash);
}

TEST(SlotOf, ReadsTheCodesOfSkills) {
    // The same code can depend on the attribute: 102 gives Technical for Speed, but Blank without
    // an attribute. 40 gives Blank even with one.
    const std::tuple<int, Attribute, Slot> cases[] = {
        {95, Attribute::Speed, Slot::Rainbow},    {101, Attribute::Speed, Slot::Speed},
        {102, Attribute::Speed, Slot::Technical}, {102, Attribute::None, Slot::Blank},
        {4, Attribute::Speed, Slot::Heart},       {40, Attribute::Speed, Slot::Blank},
        {100, Attribute::None, Slot::Bomb},
    };
    for (const auto& [code, attribute, slot] : cases) {
        EXPECT_EQ(slotOf(code, attribute), slot) << code;
    }
}
