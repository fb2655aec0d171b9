/*
 * Holds a screen under a touch shield until it is ready, then runs the given function once. wait()
 * hangs the node into the screen's base layer, and update() checks each frame whether the screen
 * is free, ready and has its characters, before a last half second runs down.
 */
#include "ui/tutorial/TutorialStation.h"

#include "data/character/CharacterBox.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZTouchLayer.h"

void TutorialArrival::wait(RZNormalScene& screen, std::function<bool()> isReady,
                           std::function<void()> then) {
    screen.getBaseLayer()->addChild(
        engine::make<TutorialArrival>(screen, std::move(isReady), std::move(then)));
}

bool TutorialArrival::init(RZNormalScene& screen, std::function<bool()> isReady,
                           std::function<void()> then) {
    constexpr float kForTitleToSlideIn = 0.5f;
    m_screen = &screen;
    m_isReady = std::move(isReady);
    m_then = std::move(then);
    m_rest = kForTitleToSlideIn;
    m_shield = RZTouchLayer::create();
    m_shield->setTouchPriority(TouchPriority::ABOVE_ALL);
    addChild(m_shield);
    scheduleUpdate();
    CharacterBox::waitUntilLoaded({this, &TutorialArrival::loaded});
    return Node::init();
}

void TutorialArrival::update(float dt) {
    // The player may have been asked something, as whether a request shall be sent again.
    const bool isBusy = m_screen->isBusy();
    // While the screen is busy the shield lets touches through, so that the player can answer what
    // he is asked.
    if (m_shield->isTouchEnabled() == isBusy) {
        m_shield->setTouchEnabled(!isBusy);
    }
    if (!isBusy && m_isReady() && m_hasCharacters) {
        // The countdown pauses when a condition fails and does not start over.
        m_rest -= dt;
    }
    if (m_rest < 0) {
        // Removal may destroy this node and its members, so the function is moved to a local
        // first.
        const auto then = std::move(m_then);
        if (RZCommonMenu* const menu = m_screen->getCommonMenu()) {
            menu->getFooter().setTouchable(false);
        }
        removeFromParent();
        then();
    }
}
