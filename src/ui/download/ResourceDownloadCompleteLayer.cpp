/*
 * Closes a download in one of two ways, chosen by whether the bonus count is above zero. With a
 * bonus, a tap inside the layout's rectangle moves the state from Button to Effect, the gift's end
 * brings up the board, and a tap anywhere in state Board finishes. Without one, a tap in the
 * rectangle or a ten second timer finishes directly. Both ways end in finish(), which takes the
 * layer away before it reports.
 */
#include "ui/download/ResourceDownloadCompleteLayer.h"

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/initialize.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/initialize.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzresource::initialize;
namespace layout = rzlayout::initialize;

namespace {

constexpr int kPriority = TouchPriority::POPUP;

}  // namespace

ResourceDownloadCompleteLayer* ResourceDownloadCompleteLayer::create(int bonusCount,
                                                                     Events events) {
    return engine::make<ResourceDownloadCompleteLayer>(bonusCount, std::move(events));
}

bool ResourceDownloadCompleteLayer::init(int bonusCount, Events events) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_bonusCount = bonusCount;
    m_events = std::move(events);
    setTouchPriority(kPriority);
    m_shown = RZSSPlayer::create(
        bonusCount > 0 ? LOADING_COMPLETE_WITH_BONUS_TOUCH_ANIM : LOADING_COMPLETE_TOUCH_ANIM, 0);
    if (bonusCount < 1) {
        constexpr float kShowTime = 10;
        addBlackLayer();
        after(this, kShowTime, [this] { finish(); });
    }
    if (m_shown) {
        addChild(m_shown);
    } else {
        // Without a picture that asks for the tap, none is waited for.
        m_shown = engine::Node::create();
        // The empty node lets press() remove m_shown without a null check.
        addChild(m_shown);
        // Run as an action because init() is still inside create(): a direct press() without a
        // bonus would reach finish() before the layer has a parent, and report the end before the
        // caller even holds the layer.
        runAction(engine::Call::create([this] { press(); }));
    }
    return true;
}

bool ResourceDownloadCompleteLayer::ccTouchBegan(engine::Touch* touch) {
    const engine::Rect button = m_bonusCount > 0
                                    ? layout::DOWNLOAD_COMPTLETE_WITH_BONUS_TOUCH_RECT.getRect()
                                    : layout::DOWNLOAD_COMPTLETE_TOUCH_RECT.getRect();
    // Taps during Effect match neither branch, so the gift can't be skipped or started twice.
    if (m_state == State::Button && button.contains(touch->getLocation())) {
        SoundManager::playTapSE();
        press();
    } else if (m_state == State::Board) {
        SoundManager::playTapSE();
        finish();
    }
    return true;
}

// Marks the back key as handled and does nothing else, so it doesn't close the layer.
void ResourceDownloadCompleteLayer::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
}

void ResourceDownloadCompleteLayer::press() {
    if (m_bonusCount < 1) {
        finish();
        return;
    }
    m_state = State::Effect;
    m_shown->removeFromParent();
    m_shown = nullptr;
    if (m_events.buttonPressed) {
        m_events.buttonPressed();
    }
    RZSSPlayer* const gift = RZSSPlayer::create(DOWNLOAD_BONUS_GET_ANIM, 1);
    if (gift) {
        addChild(gift);
    }
    playToEnd(gift, [this](Node*) { showBoard(); });
}

void ResourceDownloadCompleteLayer::showBoard() {
    constexpr engine::Point kNextIcon{-30, 25};
    addBlackLayer();
    engine::Sprite* const board = UtilityForLayout::safeCreateForCCSprite(DOWNLOAD_BONUS_GET_BG);
    const engine::Size& size = board->getContentSize();
    // Centres a line on the board; fromTop is turned into a height above the bottom edge, so
    // larger values stand lower.
    const auto addLine = [&](const std::string& text, RZLabelTTF::FONT_PATTERN pattern,
                             float fromTop) {
        RZLabelTTF* line = RZLabelTTF::createWithColor(text, pattern, RZLabelTTF::FONT_COLOR_BLACK);
        line->setPosition({size.width / 2, size.height - fromTop});
        board->addChild(line);
    };
    const bool isJapanese = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
    addLine(DOWNLOAD_BONUS_GET_TITLE, RZLabelTTF::FONT_PATTERN_16, 40);
    // For a bonus of 5 the middle part is " x5 " in Japanese and " 5 " otherwise.
    addLine(DOWNLOAD_BONUS_GET_MSG_1.get() +
                formatText(isJapanese ? " x%d " : " %d ", m_bonusCount) +
                DOWNLOAD_BONUS_GET_MSG_2.get(),
            RZLabelTTF::FONT_PATTERN_16, 60);
    addLine(DOWNLOAD_BONUS_GET_MSG_3, RZLabelTTF::FONT_PATTERN_10, 80);
    board->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(board, 1);
    // The width is captured by value, since the lambda can outlive this function's reference to
    // the size. Until it runs the state stays Effect, so a tap can't close a board that is still
    // opening.
    UIAnimation::showPopup(
        board, engine::Call::create([this, board, width = size.width] {
            m_state = State::Board;
            if (RZSSPlayer* next = RZSSPlayer::create(DOWNLOAD_BONUS_GET_NEXT_ICON, 0)) {
                next->setPosition(engine::Point{width, 0} + kNextIcon);
                board->addChild(next);
            }
        }));
}

void ResourceDownloadCompleteLayer::finish() {
    // Copied out first, because removing the layer may destroy it together with m_events. Unlike
    // buttonPressed, this one is called unchecked and has to be set.
    const auto finished = m_events.finished;
    removeFromParent();
    finished();
}
