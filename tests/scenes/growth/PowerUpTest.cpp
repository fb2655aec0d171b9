/*
 * Fills a box with characters, shows the scene that picks the base for reinforcing, and hands this
 * screen and the one after a tap to look.
 */
#include <gmock/gmock.h>

#include "db/models/user/ShownFlags.h"
#include "scenes/growth/ReinforceBaseSelectScene.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"

namespace {

struct PowerUpTest : BoxTest {
    PowerUpTest() : BoxTest(Kinds::OfTheTryOut) {
        // The 3900 lies halfway between min_exp 3800 and max_exp 4000.
        base = addCharacter(51, R"({"level":20,"exp":3900,"min_exp":3800,"max_exp":4000})");
        for (const int kind : {1, 2, 3, 4}) {
            addCharacter(kind);
        }
        barrels = addCharacter(20001, R"({"quantity":25})");
        book = addCharacter(7002);
        synchronise();
    }

    int64_t base = 0;
    int64_t barrels = 0;
    int64_t book = 0;
};

TEST_F(PowerUpTest, Looks) {
    show(new ReinforceBaseSelectScene());
    phone.run(2);
    look("growth-base");
    phone.tap(158, 275);
    phone.run(2);
    look("growth-menu");
}

}  // namespace
