/*
 * Runs the round of a balloon by timers, while subclasses do the drawing. wait() leads to open(),
 * the subclass answers with opened(), goAway() leads to close(), and the subclass's closed()
 * starts the next wait. pauseAndHide() breaks this circle, and showAndPlay() starts it again.
 */
#include "scenes/home/MyPageBalloonLayer.h"

#include "engine/Sprite.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace {

constexpr float kPause = 2;

}  // namespace

void MyPageBalloonLayer::setUp(Callbacks callbacks, const engine::Size& size,
                               const engine::Point& middle, int priority) {
    m_callbacks = std::move(callbacks);
    engine::Sprite* area = engine::Sprite::create();
    area->setContentSize(size);
    RZMenuItemSprite* button = RZMenuItemSprite::create(area);
    button->setTapGuardEnabled(false);
    button->setPosition(middle);
    // The area stays in the menu all the time, so a tap counts only while the balloon stands.
    button->setCallback([this] {
        if (m_isOpen && isTappable()) {
            m_callbacks.tapped();
        }
    });
    addChild(UtilityForLayout::packageCommonButton(button, priority), 1);
    if ((m_tapMark = RZSSPlayer::create("mypage_speech_balloon_tap.ssd", 0))) {
        m_tapMark->setPosition(middle + engine::Point{-3, 10 - size.height / 2});
        addChild(m_tapMark, 2);
    }
    setTappable(false);
}

void MyPageBalloonLayer::setTappable(bool isTappable) {
    if (m_tapMark) {
        m_tapMark->setVisible(isTappable);
    }
}

void MyPageBalloonLayer::showAndPlay() {
    // A second call while playing changes nothing; it would otherwise start a second wait beside
    // the first.
    if (!std::exchange(m_isPlaying, true)) {
        setVisible(true);
        wait();
    }
}

void MyPageBalloonLayer::pauseAndHide() {
    m_isPlaying = m_isOpen = false;
    stopAllActions();
    setTappable(false);
    hide();
    setVisible(false);
}

void MyPageBalloonLayer::wait() {
    after(this, kPause, [this] { open(); });
}

void MyPageBalloonLayer::opened(float seconds) {
    m_isOpen = true;
    setTappable(isTappable());
    if (seconds > 0) {
        after(this, seconds, [this] { goAway(); });
    }
}

void MyPageBalloonLayer::goAway() {
    m_isOpen = false;
    setTappable(false);
    close();
}

void MyPageBalloonLayer::closed(bool isRoundOver) {
    // The wait begins before the callback: if that pauses this balloon, pauseAndHide() stops the
    // new wait too.
    wait();
    if (isRoundOver && m_callbacks.ended) {
        m_callbacks.ended();
    }
}
