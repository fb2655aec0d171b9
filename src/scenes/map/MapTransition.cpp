/*
 * Plays an animation to its end on a layer that stops touches, then runs the callback and removes
 * the layer.
 */
#include "scenes/map/MapTransition.h"

#include "ui/animation/RZSSPlayer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZTouchStopLayer.h"

bool MapTransition::play(RZNormalScene& screen, const char* animation, std::function<void()> ended,
                         const engine::Point& place) {
    constexpr int kPriority = TouchPriority::FOOTER - 1;
    RZSSPlayer* player = RZSSPlayer::create(animation, 1);
    // Tested before the cover exists, so a missing animation leaves the screen as it was. "ended"
    // is not called then, and the caller must go on by itself.
    if (!player) {
        return false;
    }
    RZTouchStopLayer* cover = RZTouchStopLayer::createTouchStopLayer(kPriority);
    player->setPosition(place);
    cover->addChild(player);
    screen.addLayerAboveAllFront(cover);
    playToEnd(player, [cover, ended = std::move(ended)](engine::Node*) {
        // On the way out it hides the change of screens.
        if (ended) {
            ended();
        }
        cover->removeFromParent();
    });
    return true;
}
