#include "scenes/menu/DataRepairmentScene.h"

#include "scenes/menu/TitleMenuScene.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/data_repairment.h"
#include "ui/animation/UIAnimation.h"
#include "ui/scene/BootEntry.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr engine::Size kSize{310, 300};
constexpr engine::Point kBelowTitle{0, -10};

enum Button { REPAIR, CANCEL };

}  // namespace

void DataRepairmentScene::initAppearance() {
    using namespace rzresource::data_repairment;
    setDimBackground();
    setSceneTitleWithBackButton(TITLE);
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, kSize);
    popup->setPosition(popup->getPosition() + kBelowTitle);
    popup->addButtonGrid({{.label = REPAIR_BUTTON_CAPTION, .tag = REPAIR},
                          {.label = CANCEL_BUTTON_CAPTION, .tag = CANCEL}},
                         [this](engine::MenuItem* button) {
                             button->getTag() == REPAIR ? repair() : backButtonPressed();
                         });
    popup->addHeight(RZPopupWindow::MARGIN);
    std::string explanation;
    for (const char* part : {EXPLANATION_1.get(), EXPLANATION_2.get(), EXPLANATION_3.get()}) {
        explanation += std::string(part) + rzresource::common::LINE_BREAK.get();
    }
    popup->addTextArea(explanation + EXPLANATION_4.get());
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    getBaseLayer()->addChild(popup);
    UIAnimation::sliding(popup);
    startFade();
}

void DataRepairmentScene::repair() {
    SoundManager::playTapSE();
    topScene(BootEntry::create(BootEntry::LAUNCH_AFTER_REPAIR));
}

void DataRepairmentScene::backButtonPressed() {
    SoundManager::playTapSE();
    endFade([this] { replaceScene(new TitleMenuScene); });
}
