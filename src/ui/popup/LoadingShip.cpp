/*
 * Creates the ship animations shown while something loads, in a small and a large form.
 * ShipDataManager is asked at each creation which ship applies, so one already on screen keeps its
 * animation if the answer changes.
 */
#include "ui/popup/LoadingShip.h"

#include "data/ship/ShipDataManager.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace words = rzresource::common;

engine::Node* createLoadingShip() {
    const auto& file = ShipDataManager::hasSolwynShip() ? words::LOADING_GENERAL_SOLWYN_ANIM
                                                        : words::LOADING_WORLD_ANIM;
    return RZSSPlayer::create(file.get(), 0);
}

engine::Node* createLargeLoadingShip() {
    const auto& file = ShipDataManager::hasSolwynShip() ? words::LOADING_TITLE_ATTENTION_SOLWYN_ANIM
                                                        : words::LOADING_TITLE_ATTENTION_ANIM;
    return RZSSPlayer::create(file.get(), 0);
}

engine::Node* createLoadingLayer() {
    RZTouchStopLayer* const layer = RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP);
    // Without its animation the layer still comes back, so touches are held back even when there
    // is no ship to see.
    if (engine::Node* const ship = createLoadingShip()) {
        UtilityForKorvel::addChildAt(layer, ship, UtilityForKorvel::getGameWindowCenter());
    }
    return layer;
}
