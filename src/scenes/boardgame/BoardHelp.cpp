#include "scenes/boardgame/BoardHelp.h"

#include "db/models/master/event/MstEventHelpModel.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/mapgame_map_scene.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;
constexpr int kBoardCategory = 4;
constexpr int kCardCategory = 3;
enum Content { HowToSail = 1, Spots = 2, Battles = 4 };

void showText(RZNormalScene& screen, int category, int content,
              const std::function<void()>& closed) {
    using namespace UtilityForHelp;
    const auto help = content == 0
                          ? MstEventHelpModel::getOneHelpFromCategory(category)
                          : MstEventHelpModel::getOneHelpFromFilterCondition(category, content);
    if (!help) {
        closed();
        return;
    }
    screen.popups().add(HelpPopupLayer::create(*help, kPriority, closed, {}));
}

}  // namespace

void BoardHelp::show(RZNormalScene& screen, const std::function<void()>& closed) {
    using namespace rzresource::mapgame_map_scene;
    SoundManager::playTapSE();
    const auto close = screen.popups().closing(closed);
    const auto open = [&screen](Content content) {
        return [&screen, content] {
            SoundManager::playTapSE();
            showText(screen, kBoardCategory, content, [] {});
        };
    };
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(kPriority, {290, 0});
    popup->addButton(OK_BUTTON, close);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addButton(MAPGAME_WHAT_HELP_BUTTON, open(Spots), RZPopupWindow::kNoTag,
                     RZCommonButton::BUTTON_LARGE);
    popup->addButton(MAPGAME_HOWTO_HELP_BUTTON, open(HowToSail), RZPopupWindow::kNoTag,
                     RZCommonButton::BUTTON_LARGE);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addItem(UtilityForLayout::safeCreateForCCSprite("mapgame_help_03.png"));
    popup->resizeHeight();
    screen.popups().show(popup, close);
}

void BoardHelp::showBattles(RZNormalScene& screen, const std::function<void()>& closed) {
    showText(screen, kBoardCategory, Battles, closed);
}

void BoardHelp::showCards(RZNormalScene& screen, const std::function<void()>& closed) {
    showText(screen, kCardCategory, 0, closed);
}
