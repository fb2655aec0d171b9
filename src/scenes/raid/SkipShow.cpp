/*
 * Shows one blow in a decorated window above a darkened screen, and calls back when it is over.
 * init builds the window and asks for updates; from then on update watches the animation, takes
 * the layer away at its end and makes the call last.
 */
#include "scenes/raid/SkipShow.h"

#include "ui/raid/VinclaBattlePopupAnimation.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZPopupWindow.h"

SkipShow* SkipShow::create(int64_t bossCharacterId, std::function<void()> ended) {
    return engine::make<SkipShow>(bossCharacterId, std::move(ended));
}

bool SkipShow::init(int64_t bossCharacterId, std::function<void()> ended) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_ended = std::move(ended);
    setTouchPriority(TouchPriority::ABOVE_ALL);
    setKeyEnabled(true);
    addBlackLayer();
    m_blow = VinclaBattlePopupAnimation::create(bossCharacterId, {1, 1, 0}, true);
    if (m_blow) {
        // The animation's place is its lower left corner, and it is larger than the window.
        engine::Node* const stage = engine::Node::create();
        stage->setContentSize({260, 180});
        m_blow->setPosition({-20, -100});
        stage->addChild(m_blow);
        RZPopupWindow* const window = RZPopupWindow::createDecorationPopup({288, 240});
        window->addItem(stage);
        window->resizeHeight();
        window->setPosition(UtilityForKorvel::getGameWindowCenter());
        addChild(window);
    }
    scheduleUpdate();
    return true;
}

void SkipShow::update(float) {
    if (!m_blow || m_blow->isAnimationFinished()) {
        // The callback is moved into a local first, because removeFromParent can destroy this
        // layer and its members before the call is made. When no animation could be created, the
        // very first update ends the show.
        const auto ended = std::exchange(m_ended, {});
        removeFromParent();
        ended();
    }
}

void SkipShow::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
}
