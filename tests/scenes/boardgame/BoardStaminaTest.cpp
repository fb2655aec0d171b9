/*
 * Offers stamina to a player without jewels, sends him to the shop and back, and checks that the
 * popup is gone.
 */
#include "scenes/boardgame/BoardStamina.h"

#include "phone/Screen.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/common.h"
#include "text/mapgame_map_scene.h"
#include "ui/scene/ScreenEntries.h"

namespace {

struct BoardStaminaTest : FrameTest {
    // Where nobody buys anything.
    struct Shop : Screen {
        // Has to accept a delegate to be opened by leadTo<Shop>(), but leaves it unused.
        explicit Shop(const FastDelegate0&) {}
    };
};

// From there he can also go on without a jewel.
TEST_F(BoardStaminaTest, thePopupIsGoneAfterTheVisitToTheShop) {
    ScreenEntries::jewelShop.leadTo<Shop>();
    // With no jewels, the tap on RECOVER must lead to the shop's question and not to the callback,
    // which would fail the test.
    saveUser({{"dpoint", 0}});
    auto* const screen = show(new Screen(HEADER_MAP_GAME));
    offerBoardStamina(*screen, "", [] { ADD_FAILURE() << "he has no jewel"; });
    phone.run(1);
    tap(rzresource::mapgame_map_scene::RECOVER);
    ASSERT_TRUE(isShown(rzresource::common::NO_JEWEL));
    look("board-no-jewel");
    tap(rzresource::common::OK_STR);
    auto* const shop = dynamic_cast<Shop*>(RZNormalScene::current());
    ASSERT_TRUE(shop);
    shop->popScene();
    phone.run(1);
    EXPECT_EQ(RZNormalScene::current(), screen);
    EXPECT_FALSE(screen->popups().isOpen());
}

}  // namespace
