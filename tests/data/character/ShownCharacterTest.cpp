/*
 * Checks which record is shown for each form of a character, where 0 is the whole and higher
 * numbers are its parts. Every test builds a ShownCharacter from a record and a form number and
 * reads the result; the sample rows supply the characters.
 */
#include "data/character/ShownCharacter.h"

#include "data/character/CharacterDataFactory.h"
#include "tests/kit/MasterTest.h"

namespace {

struct ShownCharacterTest : MasterTest {
    ShownCharacterTest() { addSampleRows(); }

    static ShownCharacter::Record character(int id) {
        std::shared_ptr<CharacterDataDetail> made =
            CharacterDataFactory::createCharacterDataFromMasterData(id);
        // What the player has raised is set on the whole, so that the tests can see it arrive in a
        // form. 5 is the ability's level and 2 its limit breaks.
        made->level = 70;
        made->healthPlus = 12;
        made->setAbility(made->abilityId, 5, 2);
        return made;
    }
    static constexpr int kPair = 21;
    static constexpr int kVersus = 24;
};

TEST_F(ShownCharacterTest, aFormHasItsOwnSkillsAndWhatThePlayerDidForTheWhole) {
    const ShownCharacter first(character(kVersus), 1);
    EXPECT_EQ(first.record->name, "シグレ");
    EXPECT_EQ(first.record->cost, 40);
    EXPECT_EQ(first.record->level, 70);
    EXPECT_EQ(first.record->healthPlus, 12);
    // 20 turns, four levels above the first and two less by limit breaks.
    EXPECT_EQ(first.record->ability->turn, 14);
    EXPECT_FALSE(first.isVersusWhole());
    EXPECT_TRUE(ShownCharacter(character(kVersus), 0).isVersusWhole());
}

TEST_F(ShownCharacterTest, theFormsGoRound) {
    int form = 0;
    std::vector<int> seen;
    // Character 21 has forms 0 to 2. The fourth step shows that 1 follows again after 0.
    for (int i = 0; i < 4; ++i) {
        form = ShownCharacter(character(kPair), form).getNextForm();
        seen.push_back(form);
    }
    EXPECT_EQ(seen, (std::vector<int>{1, 2, 0, 1}));
    EXPECT_EQ(ShownCharacter(character(1), 0).getNextForm(), 0);
    EXPECT_EQ(ShownCharacter(character(1), 2).form, 0) << "a form that isn't there";
}

TEST_F(ShownCharacterTest, membersOfAUnitShareItsSkillUnlessTheyHaveTwo) {
    // A copy, as the test changes one of its members.
    auto pair = std::make_shared<CharacterDataDetail>(*character(kPair));
    EXPECT_EQ(ShownCharacter(pair, 2).record->ability->name, "追い風の一撃");
    // Once the second member has an ability as well, form 2 shows that one instead of the unit's.
    pair->childCharacters[1].setAbility(pair->childCharacters[0].abilityId, 1, 0);
    EXPECT_EQ(ShownCharacter(pair, 2).record->ability->name, "双刃・大しけ");
}

}  // namespace
