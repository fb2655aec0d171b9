/*
 * Checks which voyage missions a crew meets, by its JSON constraints. Each case is tried with one
 * fighter and with two, so that counts and sums can tip between them.
 */
#include "data/voyage/VoyageMissions.h"

#include <gtest/gtest.h>

namespace {

CharacterDataDetail fighter(int attribute, int cost, int group = 0) {
    CharacterDataDetail character;
    character.attribute = attribute;
    character.cost = cost;
    character.groupId = group;
    character.characterType = attribute;
    return character;
}

TEST(VoyageMissionsTest, AskForWhoIsInTheCrew) {
    CharacterDataDetail pair = fighter(1, 50);
    pair.hasChildCharacters = true;
    // For trademarks the children count instead of the pair itself, and together only once. So the
    // pair alone has one fighter of trademark 3 and none of 1. Its type is its own, while a group
    // is also found among the children.
    pair.childCharacters = {fighter(3, 0), fighter(3, 0, 77)};
    const CharacterDataDetail other = fighter(3, 40);
    const CharacterDataDetail* const one[] = {&pair};
    const CharacterDataDetail* const two[] = {&pair, &other};
    const struct {
        const char* type;
        const char* constraints;
        bool byOne;
        bool byTwo;
    } cases[] = {
        {"Trademark", R"([{"trademark_id":3,"min_count":2}])", false, true},
        {"Trademark", R"([{"trademark_id":3}])", false, false},
        {"Trademark", R"([{"trademark_id":1,"max_count":0}])", true, true},
        {"Trademark", R"([{"trademark_id":"all"}])", false, false},
        {"CharacterType", R"([{"character_type_id":1,"min_count":1}])", true, true},
        {"Character", R"([{"character_group_id":77}])", true, true},
        {"CharacterNum", R"([{"max_count":1}])", true, false},
        {"DeckCost", R"([{"min_cost":60,"max_cost":90}])", false, true},
        {"DeckCost", "[]", false, false},
        {"DeckCost", "no list", false, false},
        {"ClearTurn", "", true, true},
    };
    for (const auto& [type, constraints, byOne, byTwo] : cases) {
        SCOPED_TRACE(std::string(type) + " " + constraints);
        const std::string name = std::string("VoyageQuestMission::") + type;
        EXPECT_EQ(VoyageMissions::isMet(name, constraints, one), byOne);
        EXPECT_EQ(VoyageMissions::isMet(name, constraints, two), byTwo);
    }
}

}  // namespace
