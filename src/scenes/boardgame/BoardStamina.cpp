#include "scenes/boardgame/BoardStamina.h"

#include "data/user/UserDataManager.h"
#include "text/mapgame_map_scene.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/stamina/MagicStoneEmptyWindow.h"
#include "ui/widgets/RZPopupWindow.h"

void offerBoardStamina(RZNormalScene& screen, const std::string& words,
                       const std::function<void()>& recover) {
    using namespace rzresource::mapgame_map_scene;
    constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;
    const auto pay = [&screen, recover] {
        if (UserDataManager::getInstance().createUserData().getMagicStone() >= 1) {
            recover();
        } else {
            screen.popups().show(MagicStoneEmptyWindow::create(screen, {}, kPriority),
                                 screen.popups().closing());
        }
    };
    const auto back = screen.popups().closing();
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(kPriority);
    popup->addTwoButton(RECOVER, screen.popups().closing(pay), BACK, back);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(words);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    screen.popups().show(popup, back);
}
