/*
 * Puts one dimmed picture behind the overlay's content and swaps it with the loading animation:
 * showing it hides the animation, removing it brings the animation back. The picture is found
 * again by its tag on the overlay, so nobody keeps a pointer to it.
 */
#include "app/boot/BootBackground.h"

#include "app/boot/AttentionCommunicationLayer.h"
#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "ui/animation/UIAnimation.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForScene.h"

namespace {

constexpr int kTag = 4100;

}  // namespace

void showBootBackground(AttentionCommunicationLayer* overlay, std::function<void()> then) {
    constexpr float kDelay = 0.75f;
    if (overlay->getChildByTag(kTag)) {
        // The picture is shown already, so the caller goes on at once, within this call. Otherwise
        // "then" runs later, with a delay of 0.75 seconds in front of it, so callers must cope
        // with both.
        then();
        return;
    }
    overlay->hideLoadingAnim();
    engine::Node* const background = engine::Node::create();
    engine::Sprite* sea = UtilityForLayout::safeCreateForCCSprite("errand_login_bonus_bg.png");
    sea->setPosition(UtilityForKorvel::getGameWindowCenter());
    sea->setScale(1.3f);
    background->addChild(sea);
    background->addChild(UtilityForScene::createBlackBackground(0.6f));
    overlay->addChild(background, 0, kTag);
    UIAnimation::fadeInAll(
        background, engine::Sequence::create(
                        {engine::Delay::create(kDelay), engine::Call::create(std::move(then))}));
}

void removeBootBackground(AttentionCommunicationLayer* overlay) {
    overlay->removeChildByTag(kTag);
    overlay->showLoadingAnim();
}
