/*
 * Checks the rules behind the growth screens: which steps a result shows, how team skills and
 * arena points are chosen, what limit breaks cost and what an evolution preview tells. Most rules
 * take a character built in the test and answer at once, without a server. Where a rule reads
 * master data, the test inserts the rows first and then builds the object or calls the function
 * that looks them up. The boards and choices keep state between taps, so the order of the calls
 * within those tests matters.
 */
#include <gmock/gmock.h>

#include "data/character/ArenaStatus.h"
#include "data/character/HighestForm.h"
#include "data/growth/ArenaLimitBreakPrice.h"
#include "data/growth/ArenaPointDivision.h"
#include "data/growth/EvolutionPreview.h"
#include "data/growth/LimitBreakBoard.h"
#include "data/growth/ProficiencySteps.h"
#include "data/growth/ResultSteps.h"
#include "data/growth/TeamSkillChoice.h"
#include "db/master/MstAbility.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstLimitBreak.h"
#include "db/master/MstLimitBreakMaterial.h"
#include "db/master/MstLimitBreakRecipe.h"
#include "db/master/MstPiratesLimitBreakAbility.h"
#include "db/master/MstPiratesLimitBreakRecipe.h"
#include "tests/kit/MasterTest.h"

namespace {

using testing::ElementsAre;
using State = LimitBreakBoard::State;

struct GrowthRulesTest : MasterTest {};

// ---- the result ---------------------------------------------------------------------------------

std::shared_ptr<const CharacterDataDetail> ofLevel(int level) {
    auto character = std::make_shared<CharacterDataDetail>();
    character->level = level;
    character->maxLevel = 99;
    return character;
}

// Reduces the steps to their kinds, so that a whole sequence can be compared in one go, order
// included.
std::vector<ResultStep::Kind> kindsOf(const std::deque<ResultStep>& steps) {
    std::vector<ResultStep::Kind> kinds;
    for (const ResultStep& step : steps) {
        kinds.push_back(step.kind);
    }
    return kinds;
}

TEST_F(GrowthRulesTest, ShowsWhatAPowerUpHasBroughtStepByStep) {
    using enum ResultStep::Kind;
    ReinforceContext context;
    context.selection.addBaseCharacter(ofLevel(10));
    // The first entry is the state before, the last one the state after. The rise from 10 to 12
    // brings the Levels step, and luck going from 3 to 4 brings the Luck step.
    context.result.characters = {ofLevel(10), ofLevel(12)};
    context.luckBefore = 3;
    context.luckAfter = 4;
    auto steps = getResultSteps(context, *ofLevel(12), false);
    EXPECT_THAT(kindsOf(steps), ElementsAre(Materials, Success, Levels, Luck, Final, Gifts, Leave));
    // The Levels step carries the state that is reached, not the one it starts from.
    EXPECT_EQ(steps[2].state->level, 12);
    // Drops steps from the front up to the first one that asks the player something. With nothing
    // to ask, it stops at Final, so the closing steps are still shown.
    skipToChoice(steps);
    EXPECT_EQ(steps.front().kind, Final) << "without a choice";

    // Two questions are open now: a new team skill, and 5 points to divide. The stored character
    // has an active skill with a highest level of 10, so the points have somewhere to go. Finish
    // comes after both, as it sends what was chosen.
    context.result.teamSkills = {{7, 1}};
    context.result.dividableZurovezEraroPoint = 5;
    CharacterDataDetail stored = *ofLevel(12);
    stored.piratesActiveSkillId = 21;
    stored.piratesActiveSkillMaxLevel = 10;
    steps = getResultSteps(context, stored, false);
    skipToChoice(steps);
    EXPECT_THAT(kindsOf(steps),
                ElementsAre(ChooseTeamSkills, DivideArenaPoints, Finish, Final, Gifts, Leave));
    // A choice that was made before the game ended isn't asked for again.
    context.isRestored = true;
    // No skipToChoice is needed after this: the list itself leaves out Materials, Success and the
    // two questions, though the result still holds the team skill and the points.
    context.status = ReinforceContext::FINISHED;
    EXPECT_THAT(kindsOf(getResultSteps(context, stored, false)), ElementsAre(Final, Gifts, Leave));
}

// ---- the choices --------------------------------------------------------------------------------

std::vector<std::pair<int, int>> chosenOf(const TeamSkillChoice& choice) {
    std::vector<std::pair<int, int>> skills;
    for (const TeamSkill& skill : choice.getChosen()) {
        skills.emplace_back(skill.id, skill.plus);
    }
    return skills;
}

// The base's own skills start as chosen, and a new one starts as lost even where there is room for
// it: 3 fits the limit of three but has to be tapped. Another tap on a chosen skill gives it up,
// as with 2. Skill 1 is on both sides, with plus 2 and plus 4; it comes out once, with plus 5
// rather than the sum of 6.
TEST_F(GrowthRulesTest, KeepsTheTeamSkillsThatThePlayerChooses) {
    using testing::Pair;
    CharacterDataLite base;
    base.maxOptionSkill = 3;
    base.optionSkills = {{1, 2}, {2, 1}};
    TeamSkillChoice choice(base, nullptr, std::vector<TeamSkill>{{1, 4}, {3, 3}});
    EXPECT_THAT(chosenOf(choice), ElementsAre(Pair(1, 5), Pair(2, 1)));
    EXPECT_THAT(choice.getLost(), ElementsAre(3));
    EXPECT_TRUE(choice.tap(3));
    EXPECT_TRUE(choice.getLost().empty());
    EXPECT_TRUE(choice.tap(2));
    EXPECT_THAT(chosenOf(choice), ElementsAre(Pair(1, 5), Pair(3, 3)));
    EXPECT_THAT(choice.getLost(), ElementsAre(2));
}

TEST_F(GrowthRulesTest, DividesArenaPointsEvenlyWhereThereIsRoom) {
    // All cases divide 7 points. The first two skills share them, the odd point going to the
    // first: 4 and 3. What one of them can't hold goes to the other, so room for 2 gives 5 and 2.
    // The third gets something once both are full: 7 - 1 - 2 = 4.
    const struct {
        const char* name;
        std::array<int, 3> rooms;  // 0: no such skill
        std::array<int, 3> divided;
        int left;
    } cases[] = {
        {"room everywhere", {50, 50, 50}, {4, 3, 0}, 0},
        {"little for the second", {50, 2, 50}, {5, 2, 0}, 0},
        {"the third takes the rest", {1, 2, 50}, {1, 2, 4}, 0},
        {"more than one skill can take", {4, 0, 0}, {4, 0, 0}, 3},
    };
    for (const auto& [name, rooms, divided, left] : cases) {
        SCOPED_TRACE(name);
        std::array<ArenaPointDivision::Skill, 3> skills;
        for (size_t i = 0; i < skills.size(); ++i) {
            // A skill without room keeps its default value, which stands for a skill the character
            // doesn't have.
            if (rooms[i] > 0) {
                skills[i].levels = {0, rooms[i]};
            }
        }
        ArenaPointDivision division(skills, 7);
        EXPECT_FALSE(division.canDecide());
        division.divide();
        EXPECT_EQ(division.getDivided(), divided);
        EXPECT_EQ(division.getLeft(), left);
        // Points may be left over when no skill can take them, as the 3 in the last case. Waiting
        // for zero would leave the player stuck there.
        EXPECT_TRUE(division.canDecide());
    }
}

// ---- limit breaks -------------------------------------------------------------------------------

TEST_F(GrowthRulesTest, ChoosesARunOfCells) {
    std::string cells;
    // Six cells of one character, each worth 10 stamina. The fifth begins 99 after the time the
    // board is given; the others have long begun.
    for (int i = 1; i <= 6; ++i) {
        cells += (i > 1 ? ",(" : "(") + std::to_string(i) + ",1," + std::to_string(i) +
                 ",'LimitBreak::Stamina','{\"plus_stamina\":10}'," +
                 std::to_string(i == 5 ? kNow + 99 : 1) + ")";
    }
    addRows<masterdb2::MstLimitBreak>(
        "uniqueId, characterId, sequence, limitBreakType, effectsJson, startTimestamp", cells);
    addRows<masterdb2::MstLimitBreakRecipe>("uniqueId, limitBreakId, requireMoney",
                                            "(1,1,0),(2,2,0),(3,3,100),(4,4,200),(5,5,0),(6,6,0)");
    addRows<masterdb2::MstLimitBreakMaterial>("limitBreakRecipeId, itemId, quantity",
                                              "(3,2001,2),(4,2001,1),(4,2002,1)");
    CharacterDataDetail character;
    character.characterId = 1;
    character.limitBreakSequence = 2;
    character.limitBreakCount = 6;
    // Two cells are opened already. The third costs 100 coins and 2 of item 2001, which the player
    // has. The fourth asks for item 2002, of which he has none, so it is Closed. The fifth hasn't
    // begun and locks the sixth behind it, though that one costs nothing.
    LimitBreakBoard board(
        character, {.coins = 250, .countItem = [](int64_t id) { return id == 2001 ? 3 : 0; }},
        kNow);
    std::vector<State> states;
    for (const auto& cell : board.getCells()) {
        states.push_back(cell.state);
    }
    EXPECT_THAT(states, ElementsAre(State::Opened, State::Opened, State::Openable, State::Closed,
                                    State::Locked, State::Locked));
    // Taps count cells from 0, so this is the fifth cell.
    EXPECT_FALSE(board.tap(4)) << "a lock";
    // A tap chooses the run from the first unopened cell up to the tapped one: 100 + 200 coins, 2
    // + 1 of item 2001 and 10 + 10 stamina. Against 250 coins and no item 2002, both are short.
    EXPECT_TRUE(board.tap(3));
    EXPECT_TRUE(board.isChosen(2));
    EXPECT_EQ(board.getPrice().coins, 300);
    EXPECT_EQ(board.getPrice().items[2001], 3);
    EXPECT_EQ(board.getGain().plusStamina, 20);
    EXPECT_EQ(board.getShortage(), LimitBreakBoard::COINS | LimitBreakBoard::ITEMS);
    // A tap on the last chosen cell takes back that cell alone. Cell 2 stays chosen and can be
    // paid, until a tap on it empties the choice.
    EXPECT_TRUE(board.tap(3));
    EXPECT_EQ(board.getChosen(), 2u);
    EXPECT_EQ(board.getShortage(), 0);
    EXPECT_TRUE(board.tap(2));
    EXPECT_FALSE(board.getChosen());
}

TEST_F(GrowthRulesTest, AsksForProficiencyStepByStep) {
    addRows<masterdb::MstCharacter>("serverId, versusChildCharacterIds", "(1, '[2]'), (2, '')");
    // The cells belong to character 1 alone; 2 is one of his forms and has to find them through
    // him. The third cell begins later than now.
    addRows<masterdb2::MstLimitBreak>(
        "uniqueId, characterId, sequence, limitBreakType, startTimestamp",
        "(1,1,1,'LimitBreak::Stamina',1), (2,1,2,'LimitBreak::Stamina',1), "
        "(3,1,3,'LimitBreak::Stamina',4102444800)");
    addRows<masterdb2::MstLimitBreakRecipe>("uniqueId, limitBreakId, requireProficiency",
                                            "(1,1,50), (2,2,100), (3,3,900)");
    const struct {
        const char* name;
        int id, done;
        std::vector<ProficiencyStep> steps;
    } cases[] = {
        {"the extension is still to come", 1, 1, {{50}, {100}}},
        {"one of two forms", 2, 1, {{50}, {100}}},
        {"on the extension, whose step hasn't begun", 1, 3, {{50}, {100}, {900, false}}},
    };
    for (const auto& row : cases) {
        CharacterDataDetail character;
        character.characterId = row.id;
        character.limitBreakSequence = row.done;
        // Two ordinary cells and three with the extension, so the third cell is the extension. It
        // is listed for the character who has done 3, marked as not begun, and left out for those
        // who have done 1.
        character.limitBreakCount = 2;
        character.extensionLimitBreakCount = 3;
        EXPECT_EQ(getProficiencySteps(character), row.steps) << row.name;
    }
}

TEST_F(GrowthRulesTest, RaisesTheSkillsOfBothForms) {
    // The ability takes 20 turns at first and one less for each further level: 20 - (10 - 1) = 11
    // at level 10.
    addRows<masterdb::MstAbility>("serverId, maxLevel, turn", "(5, 10, 20)");
    addRows<masterdb::MstCharacter>("serverId, versusChildCharacterIds, abilityId, maxLevel",
                                    "(1, '[2,3]', 5, 99), (2, '', 5, 99), (3, '', 5, 99)");
    const auto highest = createCharacterFinalReinforce(1);
    // Without both forms the loop below would check nothing and still pass.
    ASSERT_TRUE(highest && highest->childCharacters.size() == 2);
    EXPECT_EQ(highest->abilityTurn, 11);
    for (const CharacterDataDetail& form : highest->childCharacters) {
        EXPECT_EQ(form.abilityTurn, 11);
    }
}

TEST_F(GrowthRulesTest, AsksForStonesOfAllAttributesForTheArena) {
    addRows<masterdb2::MstPiratesLimitBreakAbility>("serverId, piratesLimitBreakId",
                                                    "(1, 1), (2, 2), (3, 3)");
    addRows<masterdb2::MstPiratesLimitBreakRecipe>(
        "piratesLimitBreakId, requireItemLimitBreakFragment, requireItemLimitBreakCrystal, "
        "requireItemLimitBreakJewel",
        "(1, 8, 8, 8), (2, 6, 6, 6), (3, 3, 3, 3)");
    CharacterDataDetail one;
    one.attribute = 2;
    one.piratesLimitBreakAbilityId = 1;
    auto items = getArenaLimitBreakPrice(one);
    // Three kinds of stone for five attributes, and one entry more. Of the 8 asked for, index 3
    // gets 4 and index 0 gets 1.
    ASSERT_EQ(items.size(), 16u);
    EXPECT_EQ(items[0].count, 1);
    EXPECT_EQ(items[3].id, 2004);
    EXPECT_EQ(items[3].count, 4);
    EXPECT_EQ(items.back().id, 1003);

    CharacterDataDetail two = one;
    two.piratesLimitBreakAbilityId = 2;
    // With two forms of different attributes and 6 of a kind, the same entry falls from 4 to 1,
    // but the list stays as long. With 3 there isn't one for each attribute, and a single entry is
    // left.
    two.childCharacters.resize(2);
    two.childCharacters[0].attribute = 2;
    two.childCharacters[1].attribute = 5;
    items = getArenaLimitBreakPrice(two);
    EXPECT_EQ(items.size(), 16u);
    EXPECT_EQ(items[3].count, 1);
    two.piratesLimitBreakAbilityId = 3;
    EXPECT_EQ(getArenaLimitBreakPrice(two).size(), 1u) << "less than one of each";
}

// ---- evolution ----------------------------------------------------------------------------------

// A limit of the arena that is broken stays so; else the new form may have one to break.
TEST_F(GrowthRulesTest, showsTheArenaLimitOfTheNewForm) {
    // Each row holds the status of the base, that of the new form and the one to be shown. DONE is
    // carried over; READY is not, so the second row shows NONE.
    constexpr std::array<PIRATES_LIMIT_BREAK_STATUS, 3> cases[] = {
        {PIRATES_LIMIT_BREAK_NONE, PIRATES_LIMIT_BREAK_LEVEL_TOO_LOW,
         PIRATES_LIMIT_BREAK_LEVEL_TOO_LOW},
        {PIRATES_LIMIT_BREAK_READY, PIRATES_LIMIT_BREAK_NONE, PIRATES_LIMIT_BREAK_NONE},
        {PIRATES_LIMIT_BREAK_DONE, PIRATES_LIMIT_BREAK_LEVEL_TOO_LOW, PIRATES_LIMIT_BREAK_DONE},
    };
    for (const auto& [before, ofNewForm, shown] : cases) {
        CharacterDataDetail base;
        base.piratesLimitBreakStatus = before;
        const auto after = std::make_shared<CharacterDataDetail>();
        after->piratesLimitBreakStatus = ofNewForm;
        EvolutionPattern pattern;
        pattern.afterCharacter = after;
        EXPECT_EQ(createEvolutionPreview(base, pattern)->piratesLimitBreakStatus, shown) << before;
    }
}

}  // namespace
