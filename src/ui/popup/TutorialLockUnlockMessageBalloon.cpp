/*
 * Shows a list of messages one at a time in a balloon over a darkened screen. init() lays a button
 * over the whole screen and shows the first message; each tap then runs updateProgress(), which
 * replaces the text or, when none is left, removes the layer and calls "finished".
 */
#include "ui/popup/TutorialLockUnlockMessageBalloon.h"

#include "engine/Sprite.h"
#include "ui/layout/tutorial.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

TutorialLockUnlockMessageBalloon* TutorialLockUnlockMessageBalloon::create(
    const std::vector<std::string>& messages, std::function<void()> finished, int priority,
    const engine::Point& textOffset) {
    // An empty list must not reach init(): its call of updateProgress() would take the balloon for
    // finished while it is still being made.
    if (messages.empty()) {
        if (finished) {
            finished();
        }
        return nullptr;
    }
    return engine::make<TutorialLockUnlockMessageBalloon>(messages, std::move(finished), priority,
                                                          textOffset);
}

bool TutorialLockUnlockMessageBalloon::init(const std::vector<std::string>& messages,
                                            std::function<void()> finished, int priority,
                                            const engine::Point& textOffset) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_messages = messages;
    m_finished = std::move(finished);
    m_textOffset = textOffset;
    setTouchPriority(priority);
    setKeyEnabled(true);
    addBlackLayer();
    engine::Sprite* picture =
        UtilityForLayout::createSpriteFromRZLayout(rzlayout::tutorial::TUTORIAL_LOCK_UNLOCK_BALOON);
    // The picture follows only the vertical part of the offset, while the text moves by both
    // parts.
    picture->setPosition(rzlayout::tutorial::TUTORIAL_LOCK_UNLOCK_BALOON.getPoint() +
                         engine::Point{0, textOffset.y});
    addChild(picture, 1);

    // A sprite without a picture, given the size of the window, serves as the area to tap.
    engine::Sprite* screen = engine::Sprite::create();
    screen->setContentSize(UtilityForKorvel::getWinSize());
    RZMenuItemSprite* anywhere = RZMenuItemSprite::create(screen);
    anywhere->setPosition(UtilityForKorvel::getGameWindowCenter());
    anywhere->setTapGuardEnabled(false);
    anywhere->setCallback({this, &TutorialLockUnlockMessageBalloon::updateProgress});
    addChild(UtilityForLayout::packageCommonButton(anywhere, priority - 1), 2);
    updateProgress();
    return true;
}

void TutorialLockUnlockMessageBalloon::updateProgress() {
    constexpr engine::Size kSize{200, 80};
    constexpr engine::Point kPlace{240, 260};
    if (m_next == m_messages.size()) {
        // Moved to a local first, since removing the layer may destroy it together with
        // m_finished. No member is used after that.
        const auto finished = std::exchange(m_finished, {});
        removeFromParent();
        if (finished) {
            finished();
        }
        return;
    }
    if (m_text) {
        m_text->removeFromParent();
    }
    // m_next is the index of the message to show next. With two messages, init() shows number 0,
    // the first tap shows number 1, and the second tap finds m_next at 2 and ends.
    m_text =
        RZTextArea::createTextArea(m_messages[m_next++], kSize,
                                   {.color = FontCodes::FONT_COLOR_BLACK,
                                    .verticalAlignment = FontCodes::FONT_VERTICAL_ALIGNMENT_CENTER,
                                    .lineSpace = 3});
    m_text->setPosition(kPlace + m_textOffset);
    addChild(m_text, 3);
}

void TutorialLockUnlockMessageBalloon::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
}
