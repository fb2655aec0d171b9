/*
 * Checks which animations are chosen for a newly gained character and that their show comes to an
 * end by itself. The first test compares file names from a table and needs no screen; the second
 * runs the layer on a screen and counts the calls of its end callback.
 */
#include "tests/ui/frame/FrameTest.h"
#include "ui/character/NewCharacterLayer.h"

namespace {

using Mode = NewCharacterShow::Mode;

class NewCharacterTest : public FrameTest {};

TEST_F(NewCharacterTest, theGradeChoosesTheAnimations) {
    // In the rows without a wanted animation, rarity 2 gives the 0 file and no sign, 3 gives the 1
    // files, and 4 and 6 give the 2 files. The row that is one of many gets the 10rare picture but
    // the usual sign.
    const struct {
        int rarity;
        Mode mode;
        bool isLarge, isOfMany;
        // A wanted animation is played in its large form, normal becoming large and sp becoming
        // sp_large, with no sign.
        std::string wanted, whole, sign;
    } cases[] = {
        {2, Mode::NewCharacter, false, false, "", "common_getcharacter_0_anim.ssd", ""},
        {3, Mode::NewCharacter, true, false, "", "common_getcharacter_1_large.ssd",
         "common_getcharacter_grade_txt_1_anim.ssd"},
        {6, Mode::NewCharacter, true, true, "", "common_getcharacter_2_10rare_large.ssd",
         "common_getcharacter_grade_txt_2_anim.ssd"},
        {4, Mode::Evolution, false, false, "", "evolution_getcharacter_2_anim.ssd",
         "common_getcharacter_grade_txt_2_anim.ssd"},
        {1, Mode::NewCharacter, true, false, "common_pickup_character_get_normal.ssd",
         "common_pickup_character_get_large.ssd", ""},
        {1, Mode::NewCharacter, true, false, "common_pickup_character_get_sp.ssd",
         "common_pickup_character_get_sp_large.ssd", ""},
    };
    for (const auto& test : cases) {
        CharacterDataDetail character;
        character.rarity = test.rarity;
        const auto files = NewCharacterAnimations::choose({.character = character,
                                                           .mode = test.mode,
                                                           .appearance = {.animation = test.wanted},
                                                           .isOfMany = test.isOfMany},
                                                          test.isLarge);
        EXPECT_EQ(files.whole, test.whole);
        EXPECT_EQ(files.sign, test.sign);
    }
}

// A missing animation holds nobody up.
TEST_F(NewCharacterTest, endsWithoutItsAnimations) {
    CharacterDataDetail character;
    character.characterId = 1;
    // Counted, not flagged, so that a second end would show: none after half a second, exactly one
    // after 4.5.
    int ends = 0;
    auto* screen = show(new Screen);
    NewCharacterLayer* layer = NewCharacterLayer::create({.character = character}, [&] { ++ends; });
    screen->addLayerAboveAllFront(layer);
    phone.run(0.5);
    look("new-character");
    EXPECT_EQ(ends, 0);
    phone.run(4);
    EXPECT_EQ(ends, 1);
}

}  // namespace
