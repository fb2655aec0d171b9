/*
 * Checks the sums and searches that a crew makes over its places, and how team skills add up. A
 * place holds a member and a supporter behind him, who counts only while somebody stands in front.
 * A plain crew uses the places 0 to 4.
 */
#include "data/deck/Deck.h"

#include "data/deck/TeamSkills.h"
#include "db/master/MstTeamSkill.h"
#include "tests/data/deck/MadeCharacter.h"
#include "tests/kit/MasterTest.h"

namespace {

class DeckTest : public MasterTest {
protected:
    struct Member {
        int groupId = 1;
        int cost = 0;
        int heal = 0;
    };
    static DeckCharacter member(int id, const Member& member) {
        const auto character = makeCharacter(id, member.cost);
        character->groupId = member.groupId;
        character->restoration = member.heal;
        return character;
    }
};

TEST_F(DeckTest, CountsWhoIsInUse) {
    Deck deck;
    deck.setCharacterData(0, member(1, {1, 20, -5}));
    deck.setSupportCharacterData(0, member(2, {2, 5}));
    deck.setCharacterData(1, member(3, {3, 10, 3}));
    deck.setSupportCharacterData(3, member(4, {4, 100}));
    deck.setCharacterData(5, member(5, {5, 100}));
    // 20 + 5 + 10 = 35, without the supporter at the empty place 3 and whoever is at place 5.
    // Leaving out place 0 leaves out its supporter too, so 10 remain. Healing comes to -5 + 3 = -2
    // and is given as 0.
    EXPECT_EQ(deck.getSumOfCost(), 35);
    EXPECT_EQ(deck.getSumOfCost(0), 10);
    EXPECT_EQ(deck.getSumOfHeal(), 0) << "never below";
    EXPECT_EQ(deck.getCharacterPosition(0), 2) << "the first empty one";
    EXPECT_EQ(deck.getCharacterPosition(0, 2), 3);
    EXPECT_TRUE(deck.isSameCharacterInDeck(2));
    EXPECT_FALSE(deck.isSameCharacterInDeck(4)) << "there is nobody to support";
    EXPECT_FALSE(deck.isSameCharacterInDeck(5)) << "only co-op crews have six places";
    // Place 5 is out of reach, so nobody moves.
    deck.exchangeCharacterPosition(0, 5);
    EXPECT_EQ(deck.getCharacterPosition(1), 0);
    deck.exchangeCharacterPosition(0, 4);
    EXPECT_EQ(deck.getCharacterPosition(1), 4);
    EXPECT_FALSE(deck.isSameCharacterInDeck(2)) << "supporters stay behind their place";
}

TEST_F(DeckTest, FindsTheSameCharacterTwice) {
    Deck deck;
    deck.setCharacterData(0, member(1, {1}));
    deck.setCharacterData(1, member(2, {2}));
    deck.setSupportCharacterData(1, member(3, {3}));
    EXPECT_FALSE(deck.isContainSameCharacter());
    // Whoever would be replaced isn't compared. Group 1 may follow itself as member at place 0,
    // but not support itself there; group 3 may follow itself as supporter at place 1, but not
    // become the member in front.
    const std::tuple<int, int, bool, bool> kCases[] = {{1, 1, true, true},  {1, 0, true, false},
                                                       {1, 0, false, true}, {3, 1, false, false},
                                                       {3, 1, true, true},  {9, 1, true, false}};
    for (const auto& [group, slot, isMain, isTaken] : kCases) {
        EXPECT_EQ(deck.isSameGroupCharacterInDeck(*member(9, {group}), slot, isMain), isTaken)
            << group << " " << slot << " " << isMain;
    }
    deck.setSupportCharacterData(1, member(3, {1}));
    EXPECT_TRUE(deck.isContainSameCharacter());
}

TEST_F(DeckTest, AddsUpTeamSkills) {
    addRows<masterdb9::MstTeamSkill>(
        "optionSkillId, level, requiredPlus, effectsJson",
        R"((3, 3, 5, '{"value":3}'), (3, 1, 1, '{"value":1}'), (3, 2, 3, '{"value":2}'),
           (1, 1, 1, '{"coefficient":0.25}'), (10, 1, 1, '['))");
    TeamSkills skills;
    CharacterDataLite character;
    character.optionSkills = {{3, 2}, {1, 1}, {10, 4}, {77, 5}};
    EXPECT_EQ(skills.getBindTurnAfterResist(5), 5);
    skills.add(character);
    // 2 points are enough for level 1, which needs 1, but not for level 2, which needs 3.
    EXPECT_EQ(skills.getSkillLevel(3), 1);
    character.unlockedOptionSkillCount = 1;
    skills.add(character);
    // With one skill unlocked only the first is added: 2 + 2 = 4 points make level 2, short of the
    // 5 for level 3. It takes off 2 turns, so 5 become 3, and 1 stops at 0.
    EXPECT_EQ(skills.getSkillLevel(3), 2);
    EXPECT_EQ(skills.getBindTurnAfterResist(5), 3);
    EXPECT_EQ(skills.getBindTurnAfterResist(1), 0);
    EXPECT_EQ(skills.getEffect(TEAM_SKILL_DAMAGE_CUT), 0.25) << "locked ones don't count";
    EXPECT_EQ(skills.getEffect(TEAM_SKILL_GUTS), 0) << "only this one can't be read";
    EXPECT_EQ(skills.getSkillPlus(11), -1);
}

}  // namespace
