/*
 * Drives a screen as a queue of steps, which gets the player's tap on each frame. Reward popups
 * are one such step: showPopups() puts up a layer, the popups are added to it, and the step lasts
 * until showPopupEnd() has taken the layer away. The pointer to that layer is the shared state
 * which also decides whether the back button does anything.
 */
#include "scenes/questresult/StepScene.h"

#include "scenes/quest/QuestKind.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "ui/character/CharacterVisit.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/questresult.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZTouchStopLayer.h"

void StepScene::addHeader() {
    setCommonMenu(QuestResultParameter::getInstance().kind().header);
    getCommonMenu()->getFooter().setVisible(false);
}

StepScene::Names StepScene::addNames() {
    const auto add = [this](const std::string& text, const rzlayout::Layout& layout,
                            FontCodes::FONT_PATTERN pattern) {
        OneLineText::Look look = OneLineText::Look::of(layout);
        look.pattern = pattern;
        RZSlideText* const label = RZSlideText::create(text, look);
        label->setAnchorPoint({0.5f, 0.5f});
        label->setPosition(layout.getCenterPoint());
        label->startInnerScheduler();
        getBaseLayer()->addChild(label);
        return label;
    };
    using namespace rzlayout::questresult;
    const QuestResultParameter& quest = QuestResultParameter::getInstance();
    return {add(quest.getAreaName(), LABEL_EPISODE, FontCodes::FONT_PATTERN_13),
            add(quest.getQuestTitle(), LABEL_QUEST_SLIDE, FontCodes::FONT_PATTERN_18)};
}

// Popups are checked before the steps, so if that check ends them, the waiting step can finish in
// the same frame. The tap is taken on each frame, whether or not a step uses it.
void StepScene::update(float) {
    m_popups.checkPopupExecuteEnd();
    m_steps.update(m_tap.take());
}

StepQueue::Step StepScene::showPopups(std::function<void(RewardPopupHelper&)> queue) {
    const auto begin = [this, queue = std::move(queue)] {
        m_isBackKeyEnabled = true;
        m_popups.setListener(this);
        // The layer must exist before anything is queued or shown, because addPopup() adds to it
        // unchecked.
        m_popupLayer = RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP);
        getCommonMenu()->addLayerAboveHeaderMenu(m_popupLayer);
        queue(m_popups);
        m_popups.showNextPopup();
    };
    // The tap is ignored here: the step is over only when the layer is gone.
    return {begin, [this](bool) { return !m_popupLayer; }};
}

void StepScene::addPopup(engine::Node* popup, std::optional<int>) {
    m_popupLayer->addChild(popup);
}

void StepScene::showPopupEnd() {
    // Clears the pointer before the removal, so nothing finds a layer that is on its way out.
    std::exchange(m_popupLayer, nullptr)->removeFromParent();
}

void StepScene::backButtonPressed() {
    if (m_popupLayer) {
        m_popups.backKeyPressed();
    }
}

void StepScene::showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) {
    m_detailClosed = std::move(closed);
    CharacterVisit visit = CharacterVisit::justGot();
    visit.header = QuestResultParameter::getInstance().kind().header;
    // If the visit can't be opened, no scene will be popped later, so the callback runs at once
    // and the caller isn't left waiting.
    if (!visit.of(userCharacterId).open(*this)) {
        callbackFromPopScene();
    }
}

void StepScene::callbackFromPopScene() {
    // Emptied before the call, so the callback may itself open another detail and set a new one. A
    // return without a pending callback does nothing.
    if (const auto closed = std::exchange(m_detailClosed, {})) {
        closed();
    }
}
