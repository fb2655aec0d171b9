#include "ui/scene/Shield.h"

#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/RZTouchStopLayer.h"

std::function<void()> shieldUntil(RZNormalScene& screen, std::function<void()> then) {
    RZTouchStopLayer* shield = RZTouchStopLayer::createTouchStopLayer(TouchPriority::ABOVE_ALL);
    screen.popups().add(shield);
    return [kept = engine::Ref(shield), then = std::move(then)] {
        kept->removeFromParent();
        then();
    };
}
