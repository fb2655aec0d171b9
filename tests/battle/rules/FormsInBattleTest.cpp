/*
 * Plays whole fights to see what a change of form does to the rest of the battle: attack,
 * attribute, chosen kinds, boosts, party health and toys. Fighters are built from server text, and
 * forms come either by using a skill or by setting a turn counter and calling takeForm.
 * countDownForms then lets a turn pass, so that the tests can see what stays when the form goes.
 * Most effects are read back from the actor or from the party's status.
 */
#include "battle/rules/Forms.h"
#include "battle/rules/Strength.h"
#include "battle/skills/Answers.h"
#include "battle/special/Revivals.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/QuestFight.h"

// Who becomes somebody else, as the server tells of him.
namespace Quest {
namespace {

// The form names no health, so taking it must leave the party's total alone. Its attribute 3 is
// what the tests read back as Speed.
const std::string kForm = R"("sub_statuses":{"attack_damage":5000,"attribute":3},)";
// The form lasts one turn, so a single countDownForms after the skill ends it.
const std::string kTransform =
    skill(R"({"type":100,"turn":1},{"type":2,"value":1,"location":"single"})");

TEST(FormsInBattle, WithAVersusSkillOneTransformsLikeOthers) {
    // Both are the same character; his real strength waits for the skill.
    const std::string versus = R"("child_characters":[{"character_id":1,"health":7,
        "attack_damage":8000}],)";
    // The second round adds a child with the same character id as the fighter himself. Its attack
    // of 8000 must not show: after the skill both rounds have the 5000 of the form.
    for (const std::string& more : {std::string(), versus}) {
        QuestFight fight(fighterText(1, kForm + kTransform + more), {fighterText(11, kLong)});
        ASSERT_TRUE(fight.reachTurn());
        const int64_t health = fight.field().status.totalMaxHp;
        fight.use(0);
        EXPECT_EQ(fight.ally(0).parameter.baseAttack, 5000);
        EXPECT_EQ(fight.ally(0).attributeInForce(), Attribute::Speed);
        EXPECT_EQ(fight.field().status.totalMaxHp, health);
    }
}

// One stands there, the other one can take his place, and a skill brings both as one.
const std::string kPair = R"("child_characters":[
    {"character_id":2,"health":700,"attack_damage":20,"attribute":3,"character_type":3},
    {"character_id":3,"health":800,"attack_damage":1000,"is_default":true}],)";

// Brings the pair without a skill. The turns have to be set before takeForm, which goes by the
// counters to know which form is due.
void bringBoth(QuestFight& fight) {
    Outcome outcome;
    fight.ally(0).uniqueAbnormalState.changeCharacterTurns = 2;
    takeForm(fight.battle(), fight.ally(0), outcome);
}

TEST(FormsInBattle, WhatThePlayerHasChosenForOneIsNotForTheOther) {
    // Two ways lead away from the one whose kind was changed: swapping to character 2, and
    // bringing the pair as one. In the first the Speed is character 2's own attribute 3, so
    // neither the chosen Heart nor the chosen Shot has come along.
    for (const bool isSwap : {true, false}) {
        QuestFight fight(fighterText(1, kPair), {fighterText(11, kLong)});
        ASSERT_TRUE(fight.reachTurn());
        Outcome outcome;
        changeKind(fight.battle(), fight.ally(0), Attribute::Heart, CharacterType::Shot,
                   CharacterType::None, outcome);
        if (isSwap) {
            swapCharacter(fight.battle(), fight.ally(0), outcome);
            EXPECT_EQ(fight.ally(0).attributeInForce(), Attribute::Speed);
        } else {
            bringBoth(fight);
        }
        EXPECT_NE(fight.ally(0).parameter.characterType, CharacterType::Shot);
    }
}

TEST(FormsInBattle, OneOfSeveralStaysSoWhateverHeBecomes) {
    QuestFight fight(fighterText(1, kForm + kTransform + kPair), {fighterText(11, kLong)});
    // This fighter has both a form and children. He must count as several while the form is on and
    // also after its one turn has run out, so the answer can't hang on the form he is in.
    fight.use(0);
    ASSERT_GT(fight.ally(0).uniqueAbnormalState.transformTurns, 0);
    EXPECT_TRUE(fight.ally(0).isMultipleCharacter());
    Outcome outcome;
    countDownForms(fight.battle(), outcome);
    ASSERT_EQ(fight.ally(0).uniqueAbnormalState.transformTurns, 0);
    EXPECT_TRUE(fight.ally(0).isMultipleCharacter());
}

// The boost names character 3, who stands there by default with an attack of 1000, and doubles it
// to 2000. Once both are brought as one the id is no longer 3, yet the boost must go on, because 3
// is part of the pair.
TEST(FormsInBattle, ABoostForWhoStoodThereReachesBoth) {
    const std::string boost = R"(,"character_boost":{"character_ids":[3],
        "effects":[{"type":7,"coefficient":2,"only_character_ids":[3]}]})";
    QuestFight fight(fighterText(1, kPair), {fighterText(11, kLong)}, boost);
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_EQ(attackWithStates(fight.battle(), fight.ally(0)), 2000);
    bringBoth(fight);
    ASSERT_NE(fight.ally(0).parameter.characterId, 3);
    EXPECT_EQ(attackWithStates(fight.battle(), fight.ally(0)), 2000);
}

TEST(FormsInBattle, AToyStaysOneWhoeverHeIsBehindIt) {
    const std::string carrier = R"("ability_id":2,"ability":{"interval":9,"start_at":0,"effects":[
        {"type":167,"turn":3,"positions":"[1,1]","attack":700,"character_group_id":9},
        {"type":2,"value":1,"location":"single"}]},)";
    QuestFight fight(fighterText(1, kForm + kTransform) + "," + fighterText(2, carrier),
                     {fighterText(11, kLong)});
    // The order matters: first he transforms, then the second ally makes a toy of him. The toy's
    // 700 covers the 5000 of the form beneath it.
    fight.use(0);
    fight.use(1);
    Actor& toy = fight.ally(0);
    ASSERT_GT(toy.uniqueAbnormalState.toyTurns, 0);
    EXPECT_EQ(toy.parameter.baseAttack, 700);
    Outcome outcome;
    // The form had one turn and ends here, while the toy had three. The end of the form must not
    // write his old attack over the toy's 700.
    countDownForms(fight.battle(), outcome);
    EXPECT_EQ(toy.uniqueAbnormalState.transformTurns, 0);
    EXPECT_EQ(toy.parameter.baseAttack, 700);
}

// He has left the group whose health the captain doubles.
TEST(FormsInBattle, AToyBringsThePartyTheHealthOfWhatHeIsNow) {
    const std::string captain =
        captainWith(R"({"type":3,"coefficient":2,"character_group_ids":[5]})");
    const std::string carrier = R"("ability_id":2,"ability":{"interval":9,"start_at":0,"effects":[
        {"type":167,"turn":3,"positions":"[1,2]","attack":700,"character_group_id":9},
        {"type":2,"value":1,"location":"single"}]},)";
    QuestFight fight(
        fighterText(1, captain + carrier) + "," + fighterText(2, R"("character_group_id":5,)"),
        {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    // Each fighter brings 1000. The captain doubles the one in group 5, which makes 1000 + 2 x
    // 1000 = 3000. As a toy he belongs to group 9, the doubling falls away and 2000 are left.
    EXPECT_EQ(fight.field().status.totalMaxHp, 3000);
    fight.use(0);
    ASSERT_GT(fight.ally(1).uniqueAbnormalState.toyTurns, 0);
    EXPECT_EQ(fight.field().status.totalMaxHp, 2000);
}

TEST(FormsInBattle, ACaptainWhoBringsThePartyBackTakesHisOtherForm) {
    QuestFight fight(fighterText(1, kForm + captainWith(R"({"type":94})")),
                     {fighterText(11, R"("attack_damage":9000,
                         "ai":{"attack_interval":9,"start_at":1},)")});
    ASSERT_TRUE(fight.reachTurn());
    // With a million health the enemy outlives the strike, so it gets to hit back with 9000 and
    // fell the party. That is what calls on the captain to bring everybody back.
    fight.enemy(0).parameter.health = fight.enemy(0).parameter.maxHealth = 1'000'000;
    fight.strikeWith({0});
    EXPECT_GT(fight.field().status.teamHp, 0);
    // An attack of 5000 is that of the form, so coming back has also transformed him.
    EXPECT_EQ(fight.ally(0).parameter.baseAttack, 5000);
    EXPECT_EQ(fight.battle().progress.turnsSinceContinue, 2);
}

TEST(FormsInBattle, WhoWasCalledForHelpHasFormsOfHisOwn) {
    const std::string help =
        R"(,"help_enemies":[)" + fighterText(13, R"("sub_statuses":{"attack_damage":500},)") + "]";
    QuestFight fight(
        fighterText(1),
        {fighterText(11, R"("sub_statuses":{"attack_damage":10},)") + "," + fighterText(12)}, help);
    ASSERT_TRUE(fight.reachTurn());
    Actor& enemy = fight.enemy(0);
    // The enemy in the first place is made to pass for the helper 13. takeForm must look the form
    // up by this id and find the helper's 500, not the 10 of fighter 11 who was set there at
    // first.
    enemy.parameter.userCharacterId = 13;
    enemy.uniqueAbnormalState.transformTurns = 2;
    Outcome outcome;
    takeForm(fight.battle(), enemy, outcome);
    EXPECT_EQ(enemy.parameter.attack, 500);
}

// The list splits the health into an upper and a lower half, with an attribute for each. At full
// health the upper one holds, and 500 health falls to the lower one. An attribute that was changed
// by hand goes before both.
TEST(FormsInBattle, AnEnemysAttributeGoesByItsHealth) {
    QuestFight fight(fighterText(1), {fighterText(11, R"("stamina_trademarks":[
                         {"trademark_id":2,"rate_bottom":0.5,"rate_top":1},
                         {"trademark_id":4,"rate_bottom":0,"rate_top":0.5}],)")});
    ASSERT_TRUE(fight.reachTurn());
    EXPECT_EQ(fight.enemy(0).attributeInForce(), Attribute::Technical);
    fight.enemy(0).setHealth(500);
    EXPECT_EQ(fight.enemy(0).attributeInForce(), Attribute::Heart);
    fight.enemy(0).parameter.changedAttribute = Attribute::Power;
    EXPECT_EQ(fight.enemy(0).attributeInForce(), Attribute::Power);
}

}  // namespace
}  // namespace Quest
