/*
 * Lets the artillery fire at two characters, one marked true and one false, and checks that it is
 * still busy after 1.4 seconds and calls back at its end.
 */
#include "scenes/boardgame/BoardArtillery.h"

#include "resources/HeldResources.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

using BoardArtilleryTest = FrameTest;

TEST_F(BoardArtilleryTest, firesAtEachAndEnds) {
    addSampleRows();
    HeldResources pictures;
    for (const int64_t id : {101, 102}) {
        pictures.add(RESOURCE_CHARACTERS, id);
    }
    // Both characters' pictures are loaded before the artillery is created; the ids have to match
    // those it is given below.
    EXPECT_TRUE(pictures.loadNow());
    Screen* const screen = show(new Screen(HEADER_MAP_GAME));
    bool hasEnded = false;
    screen->getBaseLayer()->addChild(
        BoardArtillery::create({.descriptionPicture = "mapgame_card_info_00002.png"},
                               {{101, true}, {102, false}}, [&hasEnded] { hasEnded = true; }));
    phone.run(1.4);
    look("board-artillery");
    EXPECT_FALSE(hasEnded);
    EXPECT_TRUE(phone.runUntil([&] { return hasEnded; }, 20));
}

}  // namespace
