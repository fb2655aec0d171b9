/*
 * Wraps menu items in a single menu at the origin with the caller's touch priority.
 */
#include "ui/widgets/ListButtons.h"

#include "ui/widgets/RZMenu.h"

engine::Node* packageListButtons(const std::vector<engine::MenuItem*>& items, int touchPriority) {
    RZMenuEX* menu = RZMenuEX::create(items);
    menu->setPosition({0, 0});
    menu->setTouchPriority(touchPriority);
    return menu;
}
