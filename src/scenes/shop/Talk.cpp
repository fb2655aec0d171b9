/*
 * Puts a tap-through animation on a touch-stopping black cover and removes both when it ends.
 */
#include "scenes/shop/Talk.h"

#include "ui/animation/TapTalk.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/RZTouchStopLayer.h"

void talkOver(RZNormalScene& screen, const std::string& animation, std::function<void()> done) {
    RZTouchStopLayer* cover = RZTouchStopLayer::createBlackTouchStopLayer(TouchPriority::POPUP);
    TapTalk* talk = TapTalk::create(animation, [cover, done = std::move(done)] {
        // Copied first: removing the cover can destroy the talk and this closure with it.
        const auto then = done;
        cover->removeFromParent();
        then();
    });
    talk->setTouchPriority(TouchPriority::POPUP);
    cover->addChild(talk);
    screen.popups().add(cover);
}
