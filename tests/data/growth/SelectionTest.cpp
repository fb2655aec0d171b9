/*
 * Checks the choice of materials and what surrounds it: who can raise what, what a selection gives
 * and costs, how stacks are opened, how the list is sorted and which characters belong together. A
 * selection compares each material with its base, so most tests set the base first and then ask
 * about or add materials. Some bases come with a second character, the form they are growing into,
 * whose skills count as well. The lineage tests build their families from evolution rows and from
 * lists of matching characters in the master data.
 */
#include "data/character/CharacterStacks.h"
#include "data/character/CollectionBook.h"
#include "data/character/EvolutionaryLineageTable.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstEvolution.h"
#include "db/master/MstExtraSkillUpCharacter.h"
#include "db/master/MstPotentialSkill.h"
#include "db/master/MstPotentialSkillGroup.h"
#include "db/user/UserCharacterDictionary.h"
#include "tests/kit/MasterTest.h"
#include "ui/character/MaterialOrder.h"

namespace {

using Selection = ReinforceSelectedCharacterData;

class SelectionTest : public MasterTest {
protected:
    // Makes a character with a number of his own and lets the test fill in the members it cares
    // about; the others keep their defaults.
    template <class Change>
    static Selection::Character character(uint64_t id, const Change& change) {
        auto made = std::make_shared<CharacterDataDetail>();
        made->userCharacterId = id;
        change(*made);
        return made;
    }
    static Selection::Character ofGroup(int group) {
        return character(2, [group](CharacterDataDetail& c) { c.groupId = group; });
    }
};

TEST_F(SelectionTest, KnowsWhatRaisesASkill) {
    addRows<masterdb8::MstExtraSkillUpCharacter>("characterId, abilityId", "(70, 5), (71, 6)");
    // A cho-vantra blade fighter of rarity 6 and the attribute of speed.
    Selection selection;
    selection.addBaseCharacter(character(1, [](CharacterDataDetail& c) {
        c.characterId = 9;
        c.abilityId = 5;
        c.rarity = 6;
        c.exchangePoint = 5000;
        c.typesForFilter = 0b10;
        c.attributesForFilter = 0b100;
    }));
    // What a book works on is told by its group number. In 101006 the last digit is the rarity,
    // which fits the base of rarity 6, while 101005 does not. Books for both a type and an
    // attribute have to fit in both.
    const std::pair<int, bool> kBooks[] = {
        {100001, true},                                                      // for everybody
        {102002, true},  {102001, false}, {102008, false},                   // types
        {101006, true},  {101005, false},                                    // rarities
        {103002, true},  {103001, false},                                    // attributes
        {103005, true},  {103006, false}, {103008, true},  {103007, false},  // and both
        {103016, false}, {103025, true},  {103024, false}, {103030, false}, {100100, false},
    };
    for (const auto& [group, isRaising] : kBooks) {
        EXPECT_EQ(selection.isSameSkillToBaseCharacter(*ofGroup(group)), isRaising) << group;
    }
    // The books for the level limit are judged by another method, with groups of their own.
    for (const auto& [group, isRaising] : {std::pair{103050, true},
                                           {103049, false},
                                           {103055, false},
                                           {103131, true},
                                           {103132, false}}) {
        EXPECT_EQ(selection.isSameLevelLimitBreakToBaseCharacter(*ofGroup(group)), isRaising)
            << group;
    }
    const auto named = [](int id) {
        return character(3, [id](CharacterDataDetail& c) { c.characterId = id; });
    };
    // These two have no group and are found by the master rows: 70 raises ability 5, which the
    // base has, and 71 raises ability 6.
    EXPECT_TRUE(selection.isSameSkillToBaseCharacter(*named(70)));
    EXPECT_FALSE(selection.isSameSkillToBaseCharacter(*named(71)));
    // A second call replaces the base, here with one who has no ability. Then even the book for
    // everybody has nothing to raise.
    selection.addBaseCharacter(character(1, [](CharacterDataDetail&) {}));
    EXPECT_FALSE(selection.isSameSkillToBaseCharacter(*ofGroup(100001))) << "it has no skill";
}

TEST_F(SelectionTest, RaisesPotentialSkillsUpToTheirHighestLevel) {
    // Skill 11 is of group 27, which has no stone row of its own: the stones of groups 25 and 100
    // fit it, as the first two cases show. Skill 12 is of group 3 and takes stone 503. Nobody here
    // has a skill of group 4.
    addRows<masterdb2::MstPotentialSkill>("uniqueId, groupId, maxLevel", "(11, 27, 5), (12, 3, 5)");
    addRows<masterdb9::MstPotentialSkillGroup>("uniqueId, stoneId",
                                               "(25, 501), (100, 502), (3, 503), (4, 504)");
    const auto stone = [](int id) {
        return character(id, [id](CharacterDataDetail& c) {
            c.characterId = id;
            c.groupId = 100300;
        });
    };
    const struct {
        int stone;
        int firstLevel;
        bool isMatching;
        bool isRaising;
    } kCases[] = {{501, 4, true, true},
                  {502, 5, true, false},
                  {503, 1, true, true},
                  {504, 1, false, false},
                  {999, 1, false, false}};
    for (const auto& [id, level, isMatching, isRaising] : kCases) {
        Selection selection;
        selection.addBaseCharacter(character(1, [level = level](CharacterDataDetail& c) {
            // The last entry is a place without a skill. Stone 999 has no group, and the two must
            // not be taken for a match.
            c.potentialSkills = {PotentialSkill{11, level}, {12, 2}, {}};
        }));
        // Two different questions: whether the stone fits one of the skills at all, and whether
        // the chosen stones can still raise something. Stone 502 fits, but skill 11 is at 5 of 5.
        EXPECT_EQ(selection.isSamePotentialSkillToBaseCharacter(*stone(id)), isMatching) << id;
        EXPECT_TRUE(selection.addCharacter(stone(id), 1));
        EXPECT_EQ(selection.hasSamePotentialSkillToBaseCharacter(), isRaising) << id;
    }
}

TEST_F(SelectionTest, RaisesAPotentialSkillThatIsStillToBeLearned) {
    addRows<masterdb2::MstPotentialSkill>("uniqueId, groupId, maxLevel", "(12, 3, 5)");
    addRows<masterdb9::MstPotentialSkillGroup>("uniqueId, stoneId", "(3, 503)");
    const auto grown = character(5, [](CharacterDataDetail& c) {
        c.potentialSkills = {PotentialSkill{12, 1}};
    });
    const auto stone = character(503, [](CharacterDataDetail& c) {
        c.characterId = 503;
        c.groupId = 100300;
    });
    Selection selection;
    // The base has no potential skill yet. The stone fits because of the second character, who has
    // learned skill 12.
    selection.addBaseCharacter(character(1, [](CharacterDataDetail&) {}), grown);
    EXPECT_TRUE(selection.isSamePotentialSkillToBaseCharacter(*stone));
}

TEST_F(SelectionTest, RaisesASupportSkillThatIsStillToCome) {
    for (const bool isToCome : {true, false}) {
        Selection selection;
        selection.addBaseCharacter(character(1, [](CharacterDataDetail&) {}),
                                   character(5, [isToCome](CharacterDataDetail& c) {
                                       // Either one support skill or none; the base himself has
                                       // none in both cases.
                                       c.supportSkills.resize(isToCome ? 1 : 0, {7});
                                   }));
        EXPECT_TRUE(selection.addCharacter(ofGroup(100400), 1));
        EXPECT_EQ(selection.hasGrowthPossibility(), isToCome);
    }
}

TEST_F(SelectionTest, CountsUnitsAndWhatTheyGive) {
    Selection selection;
    // The limit counts different characters, not units: three units of one and one of another fill
    // it.
    selection.materialLimit = 2;
    const auto base = character(1, [](CharacterDataDetail& c) {
        c.attributesForFilter = 0b1;
        c.reinforceBasePrice = 100;
        c.limitExp = 1000;
        c.currentExperience = 800;
    });
    const auto related = character(2, [](CharacterDataDetail& c) {
        c.attributesForFilter = 0b1;
        c.reinforceExperience = 101;
        c.zurovezEraroPoint = 7;
    });
    const auto stranger = character(3, [](CharacterDataDetail& c) { c.reinforceExperience = 101; });
    // Added as a material first and then made the base, he has to drop out of the materials.
    // Afterwards he is refused.
    EXPECT_TRUE(selection.addCharacter(base, 1));
    selection.addBaseCharacter(base);
    EXPECT_TRUE(selection.getMaterials().empty()) << "nobody is spent on himself";
    EXPECT_FALSE(selection.addCharacter(base, 1));
    EXPECT_TRUE(selection.addCharacter(related, 3));
    // Whoever is chosen already can't be added again, not even with another number of units.
    EXPECT_FALSE(selection.addCharacter(related, 1));
    EXPECT_TRUE(selection.addCharacter(stranger, 1));
    EXPECT_FALSE(selection.addCharacter(character(4, [](CharacterDataDetail&) {}), 1)) << "full";
    EXPECT_EQ(selection.getMaterialIds(), std::vector<uint64_t>({2, 2, 2, 3}));
    // The relative shares the attribute of the base and gives half as much again, rounded down for
    // each unit: 101 becomes 151. The stranger gives his plain 101, which makes 554. The points
    // follow the same rule: 7 becomes 10, three times.
    EXPECT_EQ(selection.getAllMaterialsExp(), 3 * 151 + 101);
    EXPECT_EQ(selection.getOverExp(), 800 + 554 - 1000);
    EXPECT_EQ(selection.getAllMaterialsZurovezEraroPoint(), 30);
    // Each of the four units costs the base price of 100.
    EXPECT_EQ(selection.getNeedCrellin(), 400);
    // Takes out all three units at once.
    selection.unSelectCharacter(*related);
    EXPECT_EQ(selection.getMaterialIds(), std::vector<uint64_t>({3}));
}

TEST_F(SelectionTest, OpensAndClosesStacks) {
    const auto stack = character(1, [](CharacterDataDetail& c) { c.quantity = 5; });
    const auto other = character(2, [](CharacterDataDetail& c) { c.quantity = 1; });
    // A stack of 5 opened for 10 units becomes five single ones. Opened for 3, it keeps 2 together
    // and puts three single ones behind them. The last 1 in both lists is the other character.
    for (const auto& [units, expected] :
         {std::pair{10, std::vector{1, 1, 1, 1, 1, 1}}, {3, std::vector{2, 1, 1, 1, 1}}}) {
        LiteCharacterList list{stack, other};
        CharacterStacks::deployOverlapCharacterData(list, *stack, units);
        std::vector<int> quantities;
        for (const auto& character : list) {
            quantities.push_back(character->quantity);
        }
        EXPECT_EQ(quantities, expected);
        // The mark sits on the last copy of the stack, right before the other character.
        EXPECT_TRUE(list[expected.size() - 2]->isFirstDeployedCopy);
        // Puts the copies back into one entry with the full quantity, so that opening and closing
        // leaves the list as it was.
        CharacterStacks::resetOverlapCharacterData(list, 1);
        ASSERT_EQ(list.size(), 2u);
        EXPECT_EQ(list[0]->quantity, 5);
        EXPECT_FALSE(list[0]->isDeployed());
    }
    LiteCharacterList list{stack};
    // Splits the stack in two: 2 units are taken, and the remaining 3 follow as an entry of their
    // own. The list gets new objects, as the old one is shared.
    CharacterStacks::deployQuantitySelectCharacterData(list, *stack, 2);
    ASSERT_EQ(list.size(), 2u);
    EXPECT_EQ(list[1]->quantity, 3);
    EXPECT_EQ(stack->quantity, 5) << "others that show it see no change";
}

TEST_F(SelectionTest, PutsUsefulMaterialsFirstAndTheBaseLast) {
    LiteCharacterList list;
    // The numbers run from 1 in this order, so 2, 4 and 5 are the useful ones.
    for (const int group : {0, 100100, 0, 100100, 100100}) {
        list.push_back(
            character(list.size() + 1, [group](CharacterDataDetail& c) { c.groupId = group; }));
    }
    Selection selection;
    selection.addBaseCharacter(character(1, [](CharacterDataDetail&) {}));
    // Sorts the first four entries and returns how many of them are useful. Those come first in
    // their old order, then the rest, and the base goes to the end of the four.
    EXPECT_EQ(putMaterialsFirst(list, 4, REINFORCE_STATUS, selection), 2u);
    std::vector<uint64_t> ids;
    for (const auto& character : list) {
        ids.push_back(character->userCharacterId);
    }
    EXPECT_EQ(ids, std::vector<uint64_t>({2, 4, 3, 1, 5})) << "the fifth is not shown";
}

TEST_F(SelectionTest, FindsLineages) {
    // The rows are out of order on purpose: the chain from 1 to 4 has to be found whichever link
    // is read first. Just the step from 3 to 4 is of recipe type 1, which makes 4 the super
    // evolution, not 3.
    addRows<masterdb2::MstEvolution>("beforeCharacterId, afterCharacterId, recipeType",
                                     "(3, 4, 1), (1, 2, 0), (2, 3, 0), (7, 8, 0)");
    addRows<masterdb::MstCharacter>("serverId, matchingIdsJSON", "(20, '[10]'), (21, '')");
    auto& table = EvolutionaryLineageTable::getInstance();
    EXPECT_EQ(table.getMembers(table.getEvolutionaryLineage(4)), std::set({1, 2, 3, 4}));
    EXPECT_TRUE(table.existsEvolutionLineage(1, 4));
    EXPECT_FALSE(table.existsEvolutionLineage(1, 7));
    // No evolution joins these two; the list of matching characters of 20 does. Character 21 has
    // an empty list and forms a lineage of his own.
    EXPECT_TRUE(table.existsEvolutionLineage(10, 20));
    EXPECT_EQ(table.getMembers(table.getEvolutionaryLineage(21)), std::set({21}));
    EXPECT_TRUE(table.isSuperEvolutionCharacter(4));
    EXPECT_FALSE(table.isSuperEvolutionCharacter(3));
}

// 20 is called a relative of 1, though 10 and 11 are his, too.
TEST_F(SelectionTest, KnowsWhomThePlayerHadFromAllHisLineages) {
    addRows<masterdb2::MstEvolution>("beforeCharacterId, afterCharacterId, recipeType",
                                     "(1, 20, 0), (10, 11, 0)");
    addRows<masterdb::MstCharacter>("serverId, matchingIdsJSON", "(11, '[20]'), (20, '[11]')");
    // The player has had 20 and nobody else. He still counts as having 1, who evolves into 20, and
    // 11, who is matched with 20. Character 30 has no tie to them.
    addRows<korveldb::UserCharacterDictionary>("characterId", "(20)");
    const ObtainedCharacters obtained;
    for (const auto& [id, isThere] : {std::pair{1, true}, {11, true}, {20, true}, {30, false}}) {
        EXPECT_EQ(obtained.contains(id), isThere) << id;
    }
}

}  // namespace
