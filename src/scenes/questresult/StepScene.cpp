#include "scenes/questresult/StepScene.h"

#include "scenes/questresult/QuestResultParameter.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace {

constexpr int kPopupPriority = -600;

}  // namespace

void StepScene::addHeader() {
    const QuestResultParameter& quest = QuestResultParameter::getInstance();
    setCommonMenu(quest.isMapGameQuest()       ? HEADER_MAP_GAME
                  : quest.isVinclaBattleQuest() ? HEADER_VINCLA
                                                : HEADER_NORMAL);
    getCommonMenu()->getFooter().setVisible(false);
}

void StepScene::update(float) {
    m_popups.checkPopupExecuteEnd();
    m_steps.update(m_tap.take());
}

StepQueue::Step StepScene::showPopups(std::function<void(RewardPopupHelper&)> queue) {
    const auto begin = [this, queue = std::move(queue)] {
        m_popups.setListener(this);
        m_popupLayer = RZTouchStopLayer::createTouchStopLayer(kPopupPriority);
        getCommonMenu()->addLayerAboveHeaderMenu(m_popupLayer);
        queue(m_popups);
        m_popups.showNextPopup();
    };
    return {begin, [this](bool) { return !m_popupLayer; }};
}

void StepScene::addPopup(engine::Node* popup, std::optional<int>) {
    m_popupLayer->addChild(popup);
}

void StepScene::showPopupEnd() {
    std::exchange(m_popupLayer, nullptr)->removeFromParent();
}

void StepScene::backButtonPressed() {
    if (m_popupLayer) {
        m_popups.backKeyPressed();
    }
}

void StepScene::showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) {
    RZSceneBase* detail = ScreenEntries::characterDetail.create(userCharacterId);
    if (detail && pushScene(detail)) {
        m_detailClosed = std::move(closed);
    } else {
        closed();
    }
}

void StepScene::callbackFromPopScene() {
    if (const auto closed = std::exchange(m_detailClosed, {})) {
        closed();
    }
}
