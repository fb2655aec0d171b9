/*
 * Shows the cards for an intruder on the board and presses their buttons, then plays his speech.
 * Each callback made by noting() adds its word to pressed, so one string at the end tells which
 * buttons answered, how often and in which order. Cards are shown one at a time through put().
 */
#include "scenes/boardgame/BoardIntruderCards.h"

#include <gmock/gmock.h>

#include "resources/HeldResources.h"
#include "scenes/boardgame/BoardSpeech.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/common.h"
#include "text/mapgame_map_scene.h"

namespace {

using namespace rzresource;

struct BoardIntruderCardsTest : FrameTest {
    BoardIntruderCardsTest() {
        addSampleRows();
        screen = show(new Screen(HEADER_MAP_GAME));
        // boss has its values before this body runs, as members are initialised first. The picture
        // is loaded here so that the cards can use it as soon as they are created.
        pictures.add(RESOURCE_CHARACTERS, boss.characterId);
        EXPECT_TRUE(pictures.loadNow());
    }
    // Gives the card 1.5 seconds to settle before the picture is taken and buttons are pressed.
    void put(engine::Node* card, const std::string& name) {
        screen->popups().show(card, [] {});
        phone.run(1.5);
        lookTidy(name);
    }
    // The word is copied into the callback, because the string passed in may be gone when the
    // button is pressed. The callback also holds the fixture, so it must not be called after the
    // test.
    std::function<void()> noting(const std::string& word) {
        return [this, word] { pressed += word; };
    }

    const BoardBoss boss{.id = 1, .characterId = 112, .questId = 8004, .isIntruder = true};
    HeldResources pictures;
    Screen* screen;
    std::string pressed;
};

TEST_F(BoardIntruderCardsTest, theirButtonsAnswer) {
    put(BoardIntruderCards::createArrival(boss, noting("arrived ")), "board-intruder-comes");
    tap(common::OK_STR, 0.5);
    // Takes the card away so that the next one is alone on the screen and a tap by text can't
    // reach an old button.
    screen->popups().removeAll();

    put(BoardIntruderCards::createQuestion(boss, {.points = 600,
                                                  .lapLevel = 3,
                                                  .fight = noting("fights "),
                                                  .flee = noting("flees "),
                                                  .showQuest = noting("asks "),
                                                  .priority = ScreenPopups::BUTTON_PRIORITY}),
        "board-intruder-asks");
    // Both answers are pressed on the same card, which therefore has to stay open after the first.
    for (const std::string text : {mapgame_map_scene::INTRUSION_BATTLE_POPUP_BATTLE_BUTTON.get(),
                                   mapgame_map_scene::INTRUSION_BATTLE_POPUP_GIVEUP_BUTTON.get()}) {
        tap(text, 0.5);
    }
    screen->popups().removeAll();

    put(BoardIntruderCards::createVictory(boss, 3, 1.5, noting("beaten")), "board-intruder-beaten");
    tap(common::OK_STR, 0.5);
    // "asks" is missing because the button for the quest isn't pressed; a callback that ran twice
    // would repeat its word.
    EXPECT_EQ(pressed, "arrived fights flees beaten");
}

TEST_F(BoardIntruderCardsTest, whatHeSaysCrossesTheScreen) {
    bool hasEnded = false;
    BoardSpeech::play(screen->getBaseLayer(), boss.characterId, "お宝はもらった！",
                      [&hasEnded] { hasEnded = true; });
    // The words must be there within 0.3 seconds, long before the speech is over and calls back.
    EXPECT_TRUE(comesToShow("お宝はもらった！", 0.3));
    look("board-intruder-speaks");
    EXPECT_TRUE(phone.runUntil([&] { return hasEnded; }, 20));
}

}  // namespace
