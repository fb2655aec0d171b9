/*
 * Builds one popup over a dimmed background, with an explanation and two buttons. The repair
 * button makes the boot entry the top scene; the cancel button and the back key both end in leave,
 * which fades out before the title menu takes over.
 */
#include "scenes/menu/DataRepairmentScene.h"

#include "scenes/menu/TitleMenuScene.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/data_repairment.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/Popup.h"
#include "ui/scene/BootEntry.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr engine::Point kRepairmentBelowTitle{0, -10};

}  // namespace

void DataRepairmentScene::initAppearance() {
    using namespace rzresource::data_repairment;
    setDimBackground();
    setSceneTitleWithBackButton(TITLE);
    std::string explanation;
    // The first three parts each get a line break and the fourth is added without one, so the
    // popup receives a single row of text.
    for (const char* part : {EXPLANATION_1.get(), EXPLANATION_2.get(), EXPLANATION_3.get()}) {
        explanation += std::string(part) + rzresource::common::LINE_BREAK.get();
    }
    // Nothing is fetched here: the argument tells the boot entry what kind of launch this is.
    const auto repair = [this] { topScene(BootEntry::create(BootEntry::LAUNCH_AFTER_REPAIR)); };
    const Popup popup{
        .rows = {explanation + EXPLANATION_4.get()},
        .width = 310,
        .buttons = {{REPAIR_BUTTON_CAPTION, repair}, {CANCEL_BUTTON_CAPTION, [this] { leave(); }}}};
    RZPopupWindow* const window = popup.create(RZPopupWindow::DEFAULT_BUTTON_PRIORITY);
    window->setPosition(window->getPosition() + kRepairmentBelowTitle);
    getBaseLayer()->addChild(window);
    UIAnimation::sliding(window);
    startFade();
}

void DataRepairmentScene::leave() {
    endFade([this] { replaceScene(new TitleMenuScene); });
}

void DataRepairmentScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave();
}
