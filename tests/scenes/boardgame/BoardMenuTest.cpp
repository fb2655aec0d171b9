/*
 * Opens the menu of a board voyage and checks that its question about quitting lies above it and
 * is closed before it by the back key.
 */
#include "scenes/boardgame/BoardMenu.h"

#include "data/boardgame/BoardGame.h"
#include "engine/Director.h"
#include "engine/TextLabel.h"
#include "tests/kit/Screens.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/mapgame_map_scene.h"

namespace {

using namespace rzresource::mapgame_map_scene;

struct BoardMenuTest : FrameTest {};

TEST_F(BoardMenuTest, whatItAsksLiesAboveIt) {
    auto* const screen = show(new Screen(HEADER_MAP_GAME));
    // The menu needs a game, but nothing is asked of it here, so its callback does nothing.
    const BoardGame game([](const auto&, const auto&) {});
    BoardMenu::open(*screen, game, {});
    phone.run(1);
    tap(MENU_BUTTON_TITLE_RETIRE);
    look("board-menu-quit");
    std::vector<std::string> texts;
    // The order in which the labels are found in the scene stands for the order in which they lie:
    // the question must come after the menu.
    for (const auto* const label :
         findAll<engine::TextLabel>(*engine::Director::instance().getRunningScene())) {
        texts.push_back(label->getString());
    }
    const auto menu = std::ranges::find(texts, MENU_BUTTON_TITLE_OPTION.get());
    const auto question = std::ranges::find(texts, MENU_RETIRE_POPUP_ASK.get());
    ASSERT_NE(menu, texts.end());
    ASSERT_NE(question, texts.end());
    EXPECT_LT(menu, question);
}

TEST_F(BoardMenuTest, theBackKeyEndsWhatLiesOnTop) {
    auto* const screen = show(new Screen(HEADER_MAP_GAME));
    const BoardGame game([](const auto&, const auto&) {});
    int closed = 0;
    BoardMenu::open(*screen, game, {.closed = [&closed] { ++closed; }});
    phone.run(1);
    tap(MENU_BUTTON_TITLE_RETIRE);
    ASSERT_TRUE(screen->popups().isOpen());
    // The first back key closes the question only, so closed stays 0; the second reaches the menu.
    goBack();
    EXPECT_FALSE(screen->popups().isOpen());
    EXPECT_EQ(closed, 0);
    phone.backKey();
    EXPECT_EQ(closed, 1);
}

}  // namespace
