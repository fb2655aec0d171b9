/*
 * Puts the questions that skills ask before the player of an open battle, answers them by taps and
 * checks what the answers do to the party or to a single member. A test first puts the states it
 * needs in force, then calls ask(), then taps icons by their place in the grid and confirms.
 * Whether a question is still open is read from the battle's waits, while the results are read
 * from the party's status or from the member himself.
 */
#include "battle/menus/Choices.h"

#include "battle/data/EffectTypes.h"
#include "battle/rules/CaptainExchange.h"
#include "engine/Director.h"
#include "phone/Screen.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/Screens.h"
#include "text/common.h"
#include "text/quest.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace Quest {
namespace {

// A skill asks the player what it is to do.
class ChoicesTest : public BattleScreen {
protected:
    // Each test starts in an open battle; one that needs other skills calls open() again with its
    // own answer.
    ChoicesTest() { open(battleAnswer()); }

    // The settings of a question travel as the texts of a single effect. Only the captain's
    // question needs another type and user than the defaults. The run at the end lets the question
    // come up before a test taps.
    void ask(ChoiceKind kind, const Arguments::Texts& args, EffectType type = EffectType::AttackUp,
             int user = 0) {
        askPlayer(run(), {kind, &ally(user), {effect(type, args)}});
        phone.run(1);
    }
    bool isAsked() { return run().waits->any({Wait::Choice}); }
    void give(StateKind kind, double coefficient, int turns) {
        putInForce(battle(), kind, turns).coefficient = coefficient;
    }
    // Of the grid, counted from its first row.
    void tapIcon(size_t index) {
        auto icons = findAll<RZMenuItemSprite>(*engine::Director::instance().getRunningScene());
        // typeid compares the exact class, so items of derived classes drop out, and so do icons
        // that are hidden themselves or through a parent. An index counts only what is left, in
        // the order in which findAll() gives it.
        std::erase_if(icons, [](const RZMenuItemSprite* icon) {
            return typeid(*icon) != typeid(RZMenuItemSprite) || !icon->isVisibleInTree();
        });
        // A failed ASSERT leaves only this helper, and the test that called it goes on.
        ASSERT_LT(index, icons.size());
        const engine::Size& size = icons[index]->getContentSize();
        // The middle is taken in the icon's own coordinates and then turned into those of the
        // world, so the tap hits wherever the parents have moved the icon.
        const engine::Point at =
            icons[index]->convertToWorldSpace({size.width / 2, size.height / 2});
        tap(at, 0.2);
    }
    void tapOk() { tap(rzresource::common::OK_STR); }
    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("choice-" + name)));
    }
};

TEST_F(ChoicesTest, StatesAreShortenedThatThePlayerPicks) {
    give(StateKind::Blind, 1, 5);
    give(StateKind::HealingDown, 0.5, 4);
    give(StateKind::Poison, 1, 120);
    ask(ChoiceKind::CancelledStates,
        {{"select_limit", "2"}, {"turn", "2"}, {"description", "Choose two"}});
    look("states");
    // Confirming without a pick brings an alert instead of an answer. The next OK closes that
    // alert, and only then can the icons be tapped.
    tapOk();
    look("states-none");
    EXPECT_TRUE(isShown(rzresource::quest::QUEST_SELECT_ABNORMALSTATE_NONE_ALERT));
    tapOk();
    tapIcon(0);
    tapIcon(1);
    look("states-picked");
    tapOk();
    EXPECT_TRUE(phone.runUntil([&] { return !isAsked(); }, 5));
    const TeamStatus& party = battle().field.status;
    // The sum makes it irrelevant which icon stands for which state: of 129 turns each of the two
    // picks takes 2, so 125 are left.
    const int left = party.state(StateKind::Blind).turn + party.state(StateKind::HealingDown).turn +
                     party.state(StateKind::Poison).turn;
    EXPECT_EQ(left, 5 + 4 + 120 - 2 * 2);
}

TEST_F(ChoicesTest, ACharacterBecomesOfAnotherKind) {
    ask(ChoiceKind::AttributeAndTypes, {});
    look("kind");
    // The first type is his own, and the attributes follow the types.
    tapIcon(2);
    // Eight types stand before the attributes, so index 11 is the fourth attribute, expected as 4
    // below. Index 2 was the third type, expected as 3 beside his own type 1.
    tapIcon(8 + 3);
    look("kind-picked");
    tap(rzresource::quest::KETTEI);
    EXPECT_FALSE(isAsked());
    EXPECT_EQ(ally(0).parameter.attribute, static_cast<Attribute>(4));
    EXPECT_EQ(ally(0).parameter.characterType, static_cast<CharacterType>(1));
    EXPECT_EQ(ally(0).parameter.subCharacterType, static_cast<CharacterType>(3));
}

TEST_F(ChoicesTest, AMemberMayBecomeTheCaptain) {
    ASSERT_TRUE(canExchangeCaptain(battle(), ally(1)));
    // The user is member 1, because it is he who may take the captain's place from member 0.
    ask(ChoiceKind::Captain, {{"turn", "3"}}, EffectType::ChooseNewCaptain, 1);
    look("captain");
    tap(rzresource::common::YES_STR, 2);
    look("captain-changed");
    EXPECT_FALSE(isAsked());
    EXPECT_TRUE(ally(1).parameter.isLeader);
    EXPECT_FALSE(ally(0).parameter.isLeader);
}

TEST_F(ChoicesTest, WhoMakesHimselfCaptainAnswersThatSkill) {
    // The leader skill's effect carries further effects as JSON inside a string, hence the escaped
    // quotes. The yes must set off that inner effect, which shows as a damage cut in force.
    open(battleAnswer(R"("leader_skill_active":true,)",
                      skill(R"({"type":219,"turn":3})") +
                          R"("leader_skill":{"effects":[{"type":105,
                           "effects":"[{\"type\":11,\"coefficient\":0.5,\"turn\":9}]"}]},)"));
    ASSERT_TRUE(run().taps->skill(ally(1)));
    ASSERT_TRUE(press(rzresource::common::YES_STR));
    EXPECT_TRUE(
        phone.runUntil([&] { return battle().field.status.isInForce(StateKind::DamageCut); }, 10));
}

TEST_F(ChoicesTest, AGoodStateIsKeptForLater) {
    give(StateKind::AttackUp, 2, 3);
    give(StateKind::DamageCut, 0.5, 2);
    ask(ChoiceKind::KeptState, {{"selectable_states", "[1,2,3,4,5,6,7,8]"},
                                {"keep_turn", "2"},
                                {"description", "Which one is kept?"}});
    look("kept");
    tapIcon(0);
    tapOk();
    EXPECT_FALSE(isAsked());
    // The kept state lies with the skill of the member who asked, apart from the states of the
    // party.
    EXPECT_EQ(ally(0).skill.keptAbnormalState.turn, 2);
}

// The party pays with a tenth of its health for each.
TEST_F(ChoicesTest, StatesAreRaisedForHealth) {
    give(StateKind::AttackUp, 2, 3);
    give(StateKind::AilmentDamageUp, 2, 3);
    give(StateKind::SecondAilmentDamageUp, 2, 3);
    // The coefficients run alongside the listed types. The first pick adds 0.5 to 2 and the second
    // adds 0.25, which gives 2.5 and 2.25.
    ask(ChoiceKind::RaisedStates, {{"select_limit", "3"},
                                   {"percent_coefficient", "0.1"},
                                   {"target_abnormal_types", "[1,23,164,2]"},
                                   {"coefficients", "[0.5,0.25,0.25,1]"}});
    look("raised");
    tapIcon(0);
    tapIcon(1);
    tapOk();
    EXPECT_FALSE(isAsked());
    const TeamStatus& party = battle().field.status;
    EXPECT_EQ(party.state(StateKind::AttackUp).coefficient, 2.5);
    EXPECT_EQ(party.state(StateKind::AilmentDamageUp).coefficient, 2.25);
    // Three picks were allowed but only the two that were made are paid for: a tenth of 3000 is
    // 300, so 2400 remain.
    EXPECT_EQ(party.teamHp, 3000 - 2 * 300);
}

// Of two that raise the damage to who ails the first one has ended.
TEST_F(ChoicesTest, TheSecondOfTwoStatesIsRaisedForTheFirst) {
    give(StateKind::SecondAilmentDamageUp, 2, 3);
    ask(ChoiceKind::RaisedStates, {{"select_limit", "1"},
                                   {"percent_coefficient", "0.1"},
                                   {"target_abnormal_types", "[1,23]"},
                                   {"coefficients", "[0.5,0.25]"}});
    ASSERT_TRUE(isAsked());
    tapIcon(0);
    tapOk();
    // The state in force stands in for the listed 23 and takes the step at that place of the list,
    // 0.25, and not the 0.5 of the first entry.
    EXPECT_EQ(battle().field.status.state(StateKind::SecondAilmentDamageUp).coefficient, 2.25);
}

TEST_F(ChoicesTest, AStateGrowsByItsValueWhereItHasNoFactor) {
    // A reference to the battle's own state, so the raise can be read from it after the answer.
    AbnormalState& state = putInForce(battle(), StateKind::AttackUp, 3);
    state.value = 50;
    ask(ChoiceKind::RaisedStates, {{"select_limit", "1"},
                                   {"percent_coefficient", "0.1"},
                                   {"target_abnormal_types", "[1]"},
                                   {"coefficients", "[0.5]"},
                                   {"values", "[20]"}});
    ASSERT_TRUE(isAsked());
    tapIcon(0);
    tapOk();
    // The state was given a value and no factor, so the step comes from the values and not from
    // the coefficients: 50 + 20 = 70.
    EXPECT_EQ(state.value, 70);
}

TEST_F(ChoicesTest, OfAllBuffsOnOfferThePickedOnesCome) {
    ask(ChoiceKind::Buffs,
        {{"select_limit", "2"},
         {"abnormal_effects", R"([{"type":8,"coefficient":2,"turn":3},)"
                              R"({"type":14,"coefficient":1,"hp_condition":900},)"
                              R"({"type":11,"coefficient":0.5,"count":4,"trademarks":[2]}])"}});
    look("buffs");
    // Counted from zero, these are the second and third offers. The last one has a count where a
    // lasting damage cut has turns, and so it comes into force as CountedDamageCut.
    tapIcon(1);
    tapIcon(2);
    tapOk();
    EXPECT_FALSE(isAsked());
    const TeamStatus& party = battle().field.status;
    EXPECT_FALSE(party.isInForce(StateKind::AttackUp));
    EXPECT_TRUE(party.isInForce(StateKind::Evasion));
    EXPECT_TRUE(party.isInForce(StateKind::CountedDamageCut));
}

TEST_F(ChoicesTest, ComeOneAfterTheOther) {
    give(StateKind::Blind, 1, 5);
    ask(ChoiceKind::AttributeAndTypes, {});
    ask(ChoiceKind::CancelledStates,
        {{"select_limit", "1"}, {"turn", "2"}, {"description", "One"}});
    // The second question was asked while the first was open, so it is held back until the tap
    // below has answered that one.
    EXPECT_FALSE(isShown("One"));
    tap(rzresource::quest::KETTEI);
    EXPECT_TRUE(isShown("One"));
}

}  // namespace
}  // namespace Quest
