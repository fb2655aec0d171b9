/*
 * Builds a menu of a single button from one picture, used twice: as it is, and darkened for the
 * pressed state.
 */
#include "scenes/story/StorySkipButton.h"

#include "engine/Sprite.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

RZMenu* createStorySkipButton(const TapAction& action, int touchPriority) {
    constexpr const char* PICTURE = "scenario_button_skip.png";
    constexpr engine::Color3 PRESSED{166, 166, 166};
    engine::Sprite* const normal = engine::Sprite::create(PICTURE);
    engine::Sprite* const pressed = engine::Sprite::create(PICTURE);
    if (!normal || !pressed) {
        return nullptr;
    }
    pressed->setColor(PRESSED);
    RZMenuItemSprite* const button = RZMenuItemSprite::create(normal, pressed);
    // The button hangs by its own upper right corner from that of the window. This works because
    // the menu is put at the origin, so that it adds no offset.
    button->setAnchorPoint({1, 1});
    const engine::Size window = UtilityForKorvel::getWinSize();
    button->setPosition({window.width, window.height});
    button->setCallback(action);
    RZMenu* const menu = RZMenu::createWithItem(button);
    menu->setPosition({});
    menu->setTouchPriority(touchPriority);
    return menu;
}
