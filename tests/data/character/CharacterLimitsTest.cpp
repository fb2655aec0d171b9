/*
 * Checks which quest conditions keep a character out. One character is held against a table of
 * conditions, each written as the single row of quest 8 and read by a new CharacterLimits.
 */
#include "data/character/CharacterLimits.h"

#include "data/character/CharacterDataDetail.h"
#include "db/master/MstQuestCondition.h"
#include "tests/kit/MasterTest.h"

namespace {

class CharacterLimitsTest : public MasterTest {};

TEST_F(CharacterLimitsTest, keepOutWhomAQuestDoesntWant) {
    // Cost 20 passes a limit of 20 but not 19. The lists of types 6 and 7 name who may come, while
    // that of type 21 names who may not, and then only with main_character true.
    const struct {
        const char* condition;  // conditionType, effectsJson
        bool isAllowed;
    } cases[] = {
        {"1, '{}'", true},
        {"9, '{\"limit\":20}'", true},
        {"9, '{\"limit\":19}'", false},
        {"6, '[1,2]'", true},
        {"6, '[1,3]'", false},
        {"7, '[5]'", true},
        {"7, '[6]'", false},
        {"21, '{\"main_character\":true,\"character_ids\":[3]}'", false},
        {"21, '{\"main_character\":true,\"character_ids\":[4]}'", true},
        {"21, '{\"main_character\":false,\"character_ids\":[3]}'", true},
    };
    CharacterDataDetail character;
    character.characterId = 3;
    character.cost = 20;
    character.attribute = 2;
    character.subCharacterType = 5;
    for (const auto& [condition, isAllowed] : cases) {
        // Without this, a refusing row such as the limit of 19 would stay and spoil the cases
        // after it.
        masterdb3::MstQuestCondition::Database::current->execute("DELETE FROM MstQuestCondition_");
        addRows<masterdb3::MstQuestCondition>("questId, conditionType, effectsJson",
                                              "(8, " + std::string(condition) + ")");
        EXPECT_EQ(CharacterLimits(8).allow(character), isAllowed) << condition;
        EXPECT_TRUE(CharacterLimits(9).allow(character)) << "another quest";
    }
}

}  // namespace
