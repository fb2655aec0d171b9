/*
 * Checks the progress towards the next co-op level and the figures of a captain in co-op play.
 */
#include "data/coop/CoopAbilities.h"

#include <gtest/gtest.h>

#include "data/coop/CoopFigures.h"
#include "db/models/master/coop/MstCoopStatusModel.h"
#include "tests/kit/MasterTest.h"

namespace {

class CoopAbilitiesTest : public MasterTest {};

TEST_F(CoopAbilitiesTest, TellHowFarTheNextLevelIs) {
    // The count at which each level begins. 5 is halfway from 0 to 10; 30 is exactly the start of
    // level 3, so 0 percent with 30 left to 60; at 100 no level follows, which reads as 100
    // percent with nothing left.
    const std::vector<int> levels{0, 10, 30, 60, 100};
    const struct {
        int count;
        int level;
        int percent;
        int remaining;
    } rows[] = {{5, 1, 50, 5}, {30, 3, 0, 30}, {100, 5, 100, 0}};
    for (const auto& row : rows) {
        const CoopAbilities::Progress progress = CoopAbilities::getProgress(levels, row.count);
        EXPECT_EQ(progress.level, row.level);
        EXPECT_EQ(progress.percent, row.percent);
        EXPECT_EQ(progress.remaining, row.remaining);
    }
}

TEST_F(CoopAbilitiesTest, GiveACaptainHisFigures) {
    addRows<MstCoopStatusModel>("piratesStyle, level, stamina, attack, healing",
                                "(1, 99, 1000, 500, 100)");
    CharacterDataDetail character;
    character.piratesStyle = 1;
    character.level = 99;
    // These two bonuses raise the health from the row's 1000 to 1510. No bonus is set for the
    // attack, which stays at 500.
    character.healthPlus = 100;
    character.coopPlusStamina = 25;
    const auto figures = getCoopFigures(character, character);
    ASSERT_TRUE(figures);
    EXPECT_EQ(figures->health, 1510);
    EXPECT_EQ(figures->attack, 500);
}

}  // namespace
