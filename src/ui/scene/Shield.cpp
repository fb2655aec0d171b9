/*
 * Lays a layer over the screen's popups that takes touches before the rest, and returns a function
 * that removes it and then goes on.
 */
#include "ui/scene/Shield.h"

#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace {

struct Shield : RZTouchStopLayer {
    void keyBackClicked() override { BackKeyExecuteStatus::instance()->setIsDone(true); }
};

}  // namespace

std::function<void()> shieldUntil(RZNormalScene& screen, std::function<void()> then) {
    auto* const shield = engine::make<Shield>();
    shield->setTouchPriority(TouchPriority::ABOVE_ALL);
    screen.popups().add(shield);
    // The reference keeps the shield alive for as long as the function exists.
    return [kept = engine::Ref(shield), then = std::move(then)] {
        kept->removeFromParent();
        then();
    };
}
