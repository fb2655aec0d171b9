/*
 * Builds the buttons of a footer panel; a tap either closes the overlay or replaces the scene.
 */
#include "app/home/FooterPanel.h"

#include "sound/SoundManager.h"
#include "ui/frame/FooterMenu.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

RZMenu* FooterPanel::addButton(const rzlayout::Layout& layout, std::function<void()> action) {
    const auto press = [this, action = std::move(action)] {
        // Asked at the tap and not when the button is made, so a tap on a panel that isn't
        // standing gives neither sound nor action.
        if (isStanding()) {
            SoundManager::playTapSE();
            action();
        }
    };
    RZMenu* menu = UtilityForLayout::createCCMenuFromRZLayout(layout, press, -1, BUTTON_PRIORITY);
    addChild(menu, 1);
    return menu;
}

RZMenu* FooterPanel::addWay(const rzlayout::Layout& layout, WayOut way) {
    return addButton(layout, [this, way] { leave(way); });
}

void FooterPanel::addCloseButton(const rzlayout::Layout& layout) {
    addButton(layout, [this] { getFooter().getOverlays().close(); });
}

void FooterPanel::leave(WayOut way) {
    // Without a scene for this way the present one stays.
    if (RZSceneBase* next = WaysOut::create(way)) {
        getFooter().replaceScene(next);
    }
}
