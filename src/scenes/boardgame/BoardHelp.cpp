/*
 * Opens the help texts of the board as popups. show puts up a menu with a button for each topic,
 * while the other two functions go straight to one text. The texts are looked up in showText by
 * category and content, and "closed" tells the caller that it may go on.
 */
#include "scenes/boardgame/BoardHelp.h"

#include "db/models/master/event/MstEventHelpModel.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/mapgame_map_scene.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForLayout.h"

namespace {

constexpr int kHelpPriority = ScreenPopups::BUTTON_PRIORITY;
constexpr int kBoardCategory = 4;
constexpr int kCardCategory = 3;
// The values are passed on as the filter of the lookup, so they have to agree with the help rows
// in the master data.
enum Content { HowToSail = 1, Spots = 2, Battles = 4 };

void showText(RZNormalScene& screen, int category, int content,
              const std::function<void()>& closed) {
    using namespace UtilityForHelp;
    // Content 0 asks by category alone, as showCards does.
    const auto help = content == 0
                          ? MstEventHelpModel::getOneHelpFromCategory(category)
                          : MstEventHelpModel::getOneHelpFromFilterCondition(category, content);
    // Without a text no popup opens, so "closed" is called here, or the caller would wait for it
    // in vain.
    if (!help) {
        closed();
        return;
    }
    screen.popups().add(HelpPopupLayer::create(*help, kHelpPriority, closed, {}));
}

}  // namespace

void BoardHelp::show(RZNormalScene& screen, const std::function<void()>& closed) {
    using namespace rzresource::mapgame_map_scene;
    SoundManager::playTapSE();
    // The menu stays open under a text, so closing the text calls nothing. The caller's "closed"
    // belongs to the OK button of the menu.
    const auto topic = [&screen](const rzresource::StringResource& label, Content content) {
        return PopupRow::buttons(
            {{.label = label,
              .then = [&screen, content] { showText(screen, kBoardCategory, content, [] {}); },
              .stays = true,
              .size = RZCommonButton::BUTTON_LARGE}});
    };
    screen.popups().show(
        {.rows = {0, UtilityForLayout::safeCreateForCCSprite("mapgame_help_03.png"),
                  lines({topic(MAPGAME_HOWTO_HELP_BUTTON, HowToSail),
                         topic(MAPGAME_WHAT_HELP_BUTTON, Spots)})},
         .width = 290,
         .buttons = {{.label = OK_BUTTON, .then = closed, .isBack = true}}});
}

void BoardHelp::showBattles(RZNormalScene& screen, const std::function<void()>& closed) {
    showText(screen, kBoardCategory, Battles, closed);
}

void BoardHelp::showCards(RZNormalScene& screen, const std::function<void()>& closed) {
    showText(screen, kCardCategory, 0, closed);
}
