/*
 * Covers a story while its files load, with a gauge, the size of the download and a button to
 * skip. The owner passes numbers in through the two setters and hears of skipping only through the
 * function given to overwrapLayer. The button doesn't skip at once: askToSkip opens a question,
 * and only a yes calls that function. The gauge and the size label exist from
 * createCommunicatingPopup on, so the setters do nothing before it.
 */
#include "scenes/story/AdvCommunicationLayer.h"

#include "data/tutorial/TutorialProgress.h"
#include "framework/core/TextFormat.h"
#include "scenes/story/ScriptLayer.h"
#include "scenes/story/StorySkipButton.h"
#include "sound/SoundManager.h"
#include "text/adv_scene.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/adv_scene.h"
#include "ui/util/NumberText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZLoadingGuage.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

AdvCommunicationLayer* AdvCommunicationLayer::overwrapLayer(engine::Node* node,
                                                            std::function<void()> skip) {
    auto* const layer = engine::make<AdvCommunicationLayer>(std::move(skip));
    // Without a layer nothing is attached and the caller gets null.
    if (layer) {
        attach(layer, node, TOPMOST, TOPMOST);
    }
    return layer;
}

bool AdvCommunicationLayer::init(std::function<void()> skip) {
    if (!RZCommunicationLayer::init()) {
        return false;
    }
    m_skip = std::move(skip);
    // The story's layer below brings its own darkness, half or none, and this one adds nothing to
    // it.
    setDimmed(false);
    // During the tutorial there is no button, so the download can't be skipped.
    RZMenu* const button =
        TutorialProgress::isInTutorial()
            ? nullptr
            : createStorySkipButton([this] { askToSkip(); }, ScriptLayer::TOUCH_PRIORITY);
    if (button) {
        // Drawn above the question, which has order 1. A press while that is open is ignored in
        // askToSkip.
        addChild(button, 2);
    }
    return true;
}

engine::Node* AdvCommunicationLayer::createCommunicatingPopup() {
    using namespace rzlayout::adv_scene;
    engine::Node* const popup = engine::Node::create();
    if (auto* const ship = RZSSPlayer::create(rzresource::common::LOADING_WORLD_ANIM.get(), 0)) {
        popup->addChild(ship);
    }
    // The layout counts from the corner of the screen, the popup's children from its middle. With
    // the middle at {160, 240}, a centre of {160, 200} becomes {0, -40}.
    const engine::Point center = UtilityForKorvel::getGameWindowCenter();
    m_gauge = RZLoadingGuage::create("%0.0f%%");
    m_gauge->setPosition(COMMUNICATION_GUAGE.getCenterPoint() - center);
    m_gauge->setProgressLabelPosition(COMMUNICATION_LABEL.getCenterPoint());
    m_gauge->setBarScale(0.5f);
    popup->addChild(m_gauge);
    m_size = RZLabelTTF::createNormalFont("", FontCodes::FONT_PATTERN_12);
    m_size->setPosition(DOWNLOAD_SIZE_LABEL.getCenterPoint() - center);
    popup->addChild(m_size);
    return popup;
}

void AdvCommunicationLayer::setProgressPercentage(int percent) {
    if (m_gauge) {
        m_gauge->setProgressPercentage(percent);
    }
}

void AdvCommunicationLayer::setDownloadSize(int64_t bytes) {
    // A size of 0 or less leaves the label as it is, which is empty at first.
    if (m_size && bytes > 0) {
        m_size->setString(
            formatText("(%s)", UtilityForKorvel::convertFileSizeStringWithUnit(bytes)));
    }
}

void AdvCommunicationLayer::askToSkip() {
    // One question at a time, and none while a message popup is showing.
    if (m_question || isShowingMessagePopup()) {
        return;
    }
    constexpr int MARGIN = 8;
    constexpr engine::Color4 BOTTOM{14, 12, 5, 224};
    constexpr engine::Color4 TOP{79, 65, 28, 224};
    SoundManager::playTapSE();
    m_question = RZPopupWindow::createDecorationPopup({260, 120}, BOTTOM, TOP);
    m_question->setPosition({160, 280});
    // The same priority as the skip button, so that the answers are reached ahead of the story
    // below.
    m_question->setMenuButtonPriority(ScriptLayer::TOUCH_PRIORITY);
    m_question->addHeight(MARGIN);
    m_question->addYesNoButton(
        [this] {
            SoundManager::playTapSE();
            // The call takes this layer away.
            const auto skip = m_skip;
            // The local copy keeps the function alive when m_skip is destroyed along with the
            // layer during the call. Nothing after it may touch a member.
            skip();
        },
        [this] {
            SoundManager::playTapSE();
            closeQuestion();
        });
    m_question->addHeight(MARGIN);
    m_question->addLabel(rzresource::adv_scene::SKIP_PLAY, FontCodes::FONT_COLOR_NORMAL,
                         FontCodes::FONT_PATTERN_12);
    m_question->addHeight(MARGIN);
    m_question->resizeHeight();
    addChild(m_question, 1);
    UIAnimation::showPopup(m_question);
}

void AdvCommunicationLayer::closeQuestion() {
    m_question->removeFromParent();
    // Has to be null again, or askToSkip would never open another question.
    m_question = nullptr;
}
