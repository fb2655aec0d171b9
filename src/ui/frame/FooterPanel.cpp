#include "ui/frame/FooterPanel.h"

#include "sound/SoundManager.h"
#include "ui/frame/FooterMenu.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

RZMenu* FooterPanel::addButton(const rzlayout::Layout& layout, std::function<void()> action) {
    const auto press = [this, action = std::move(action)] {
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
    return addButton(layout, [this, way] { goTo(way); });
}

RZMenu* FooterPanel::addCloseButton(const rzlayout::Layout& layout) {
    return addButton(layout, [this] { getFooter().getOverlays().close(); });
}

void FooterPanel::goTo(WayOut way) {
    isAt(way) ? void(getFooter().getOverlays().close()) : leave(way);
}

bool FooterPanel::isAt(WayOut way) const {
    return WaysOut::isAt(getFooter().getScene(), way);
}

void FooterPanel::leave(WayOut way, const MapGoal& goal) {
    if (RZSceneBase* next = WaysOut::create(way, getFooter().getScene(), goal)) {
        getFooter().replaceScene(next);
    }
}
