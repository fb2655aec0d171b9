#include "scenes/boardgame/BoardStamina.h"

#include "data/user/UserDataManager.h"
#include "text/mapgame_map_scene.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/stamina/MagicStoneEmptyWindow.h"

void offerBoardStamina(RZNormalScene& screen, const std::string& words,
                       const std::function<void()>& recover) {
    using namespace rzresource::mapgame_map_scene;
    const auto pay = [&screen, recover] {
        if (UserDataManager::getInstance().createUserData().getMagicStone() >= 1) {
            recover();
        } else {
            screen.popups().show(MagicStoneEmptyWindow::create(
                [&screen] { MagicStoneEmptyWindow::openShop(screen, {}); }));
        }
    };
    screen.popups().show(
        {.rows = {words}, .buttons = {{RECOVER, pay}, {.label = BACK, .isBack = true}}});
}
