/*
 * Ends a visit by the way it came.
 */
#include "scenes/shop/ShopVisit.h"

#include "engine/Director.h"
#include "scenes/gacha/BarLook.h"
#include "ui/scene/RZNormalScene.h"

void ShopVisit::leave(RZNormalScene& screen) const {
    if (engine::Director::instance().getSceneCount() > 1) {
        // Copied first, because popping the screen may destroy this visit with it.
        const FastDelegate0 tell = returned;
        screen.popScene();
        tell();
    } else {
        screen.topScene(BarLook::gachas().createBar());
    }
}
