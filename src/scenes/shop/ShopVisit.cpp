#include "scenes/shop/ShopVisit.h"

#include "engine/Director.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"

void ShopVisit::leave(RZNormalScene& screen) const {
    if (engine::Director::instance().getSceneCount() > 1) {
        const FastDelegate0 tell = returned;
        screen.popScene();
        tell();
    } else {
        screen.topScene(ScreenEntries::gashaBar.create());
    }
}
