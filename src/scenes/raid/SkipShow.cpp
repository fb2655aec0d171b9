#include "scenes/raid/SkipShow.h"

#include "ui/raid/VinclaBattlePopupAnimation.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"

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
        m_blow->setPosition(UtilityForKorvel::getGameWindowCenter());
        addChild(m_blow);
    }
    scheduleUpdate();
    return true;
}

void SkipShow::update(float) {
    if (!m_blow || m_blow->isAnimationFinished()) {
        const auto ended = std::exchange(m_ended, {});
        removeFromParent();
        ended();
    }
}

void SkipShow::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
}
