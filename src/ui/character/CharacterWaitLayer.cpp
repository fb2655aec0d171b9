/*
 * Runs the work at once if the box is loaded; otherwise a dark layer with a ship goes over the
 * screen, and its end() runs the work later.
 */
#include "ui/character/CharacterWaitLayer.h"

#include <utility>

#include "data/character/CharacterBox.h"
#include "ui/popup/LoadingShip.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"

void CharacterWaitLayer::cover(RZNormalScene& screen, std::function<void()> then) {
    if (CharacterBox::isLoaded()) {
        then();
        return;
    }
    CharacterWaitLayer* layer = engine::make<CharacterWaitLayer>();
    layer->setTouchPriority(TouchPriority::POPUP);
    layer->addBlackLayer();
    layer->m_then = std::move(then);
    if (engine::Node* ship = createLoadingShip()) {
        ship->setPosition(UtilityForKorvel::getGameWindowCenter());
        layer->addChild(ship);
    }
    screen.popups().add(layer);
    CharacterBox::waitUntilLoaded({layer, &CharacterWaitLayer::end});
}

void CharacterWaitLayer::end() {
    // Taken out first, since leaving the parent may destroy the layer and m_then with it.
    const auto then = std::exchange(m_then, {});
    removeFromParent();
    then();
}

void CharacterWaitLayer::keyBackClicked() {
    // Marks the key as dealt with, while the layer stays.
    BackKeyExecuteStatus::instance()->setIsDone(true);
}
