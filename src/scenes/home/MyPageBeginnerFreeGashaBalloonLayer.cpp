/*
 * Shows a balloon for free draws, in one form while draws are left and in another with a countdown
 * to the next day change. init() chooses the form once from the user's schedules, and the base
 * class then drives open(), close() and hide(). The animation's own marks "open" and "close" steer
 * the timing where they exist; without "close" a fixed time decides. The countdown is a separate
 * node that pops in and out beside the animation.
 */
#include "scenes/home/MyPageBeginnerFreeGashaBalloonLayer.h"

#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/LiveText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"

namespace {

constexpr engine::Size kBalloonSize{172, 61};
constexpr engine::Point kPlace{-10, 61};
constexpr engine::Point kBalloonMiddle{-90, 16.5f};
constexpr engine::Point kCountdownPlace{-96, -6};
// How long the balloon stays if its animation has no mark for the end.
constexpr float kSecondsOpen = 5;
constexpr float kPopTime = 0.1f;

}  // namespace

MyPageBeginnerFreeGashaBalloonLayer* MyPageBeginnerFreeGashaBalloonLayer::create(
    Callbacks callbacks, int priority) {
    return engine::make<MyPageBeginnerFreeGashaBalloonLayer>(std::move(callbacks), priority);
}

bool MyPageBeginnerFreeGashaBalloonLayer::init(Callbacks callbacks, int priority) {
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const int64_t schedule = user.getBeginnerFreeGashaScheduleId("current_term");
    const bool isRunning = schedule != -1;
    // A schedule of -1 means none. A running term with 0 draws left counts as no draws, and then
    // the balloon still comes if there is a next term.
    m_hasDraws = isRunning && user.getBeginnerFreeGachaRemainCount("current_term", schedule) > 0;
    if (!m_hasDraws && user.getBeginnerFreeGashaScheduleId("next_term") == -1) {
        return false;
    }
    m_balloon = RZSSPlayer::create(
        m_hasDraws ? "mypage_balloon_free_gasha.ssd" : "mypage_balloon_free_gasha_off.ssd", 1);
    if (!m_balloon) {
        return false;
    }
    m_balloon->setPosition(kPlace);
    addChild(m_balloon);
    setUp(std::move(callbacks), kBalloonSize, kBalloonMiddle, priority);
    if (!m_hasDraws) {
        addCountdown(isRunning);
    }
    // Comes last, as it needs m_balloon and must find the countdown to hide it too.
    hide();
    return true;
}

void MyPageBeginnerFreeGashaBalloonLayer::addCountdown(bool isRunning) {
    using namespace rzresource::common;
    engine::Sprite* frame =
        UtilityForLayout::safeCreateForCCSprite("home_balloon_free_gasha_frame.png");
    frame->setScale(0.85f);
    // The flag is copied into the function, which outlives this call.
    engine::Node* text = LiveText::createSliding(136, FontCodes::FONT_PATTERN_8, [isRunning] {
        return formatText(
            isRunning ? BEGINNER_FREE_GASHA_NEXT_TIME.get() : BEGINNER_FREE_GASHA_FIRST_TIME.get(),
            UtilityForDateTime::getTimeLabelNextDayChange(Login::getServerTime()));
    });
    text->setPosition(UtilityForKorvel::getNodeCenter(frame->getContentSize()));
    frame->addChild(m_time = text);
    // popIn() ends at full size, so the smaller frame lies in a node of its own.
    m_countdown = Node::create();
    m_countdown->setPosition(kCountdownPlace);
    m_countdown->addChild(frame);
    addChild(m_countdown, 1);
}

// The frame pops in under a flash; the time shows after that.
void MyPageBeginnerFreeGashaBalloonLayer::showCountdown() {
    // Hidden first, because the time would otherwise be seen growing with the frame around it.
    m_time->setVisible(false);
    m_countdown->setVisible(true);
    UIAnimation::popIn(m_countdown, kPopTime,
                       engine::Call::create([this] { m_time->setVisible(true); }));
    if (RZSSPlayer* flash = RZSSPlayer::create("mypage_balloon_free_gasha_off_effect.ssd", 1)) {
        flash->setPosition(kCountdownPlace);
        addChild(flash, 2);
        playToEnd(flash, [](Node* ended) { ended->removeFromParent(); });
    }
}

void MyPageBeginnerFreeGashaBalloonLayer::open() {
    const bool saysWhenToClose = m_balloon->getFrameNoOfTag("close") >= 0;
    // Runs when the balloon stands. With a "close" mark the animation plays on and that mark calls
    // goAway(), so opened() gets no time; without it the animation halts here and the timer of 5
    // seconds ends the stay.
    const auto stand = [this, saysWhenToClose](Node*) {
        if (m_countdown) {
            showCountdown();
        }
        if (saysWhenToClose) {
            opened();
        } else {
            m_balloon->pause();
            opened(kSecondsOpen);
        }
    };
    if (saysWhenToClose) {
        m_balloon->setCallbackWithTag("close", [this](Node*) { goAway(); });
    }
    // Each round starts from the beginning, since the one before ran the film to its end.
    m_balloon->head();
    m_balloon->setVisible(true);
    if (m_balloon->getFrameNoOfTag("open") < 0) {
        stand(m_balloon);
        return;
    }
    m_balloon->setCallbackWithTag("open", stand);
    m_balloon->play();
}

void MyPageBeginnerFreeGashaBalloonLayer::close() {
    if (m_countdown) {
        m_time->setVisible(false);
        UIAnimation::popOut(m_countdown, kPopTime, nullptr);
    }
    // Plays on from where it stands. Each showing is a whole round here, so closed() gets true and
    // "ended" is called every time.
    playToEnd(m_balloon, [this](Node*) {
        hide();
        closed(true);
    });
    m_balloon->play();
}

void MyPageBeginnerFreeGashaBalloonLayer::hide() {
    m_balloon->stop();
    m_balloon->setVisible(false);
    if (m_countdown) {
        m_countdown->setVisible(false);
    }
}
