#include "ui/stamina/MagicStoneEmptyWindow.h"

#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/widgets/RZPopupWindow.h"

RZPopupWindow* MagicStoneEmptyWindow::create(RZSceneBase& screen, const FastDelegate0& returned,
                                             int buttonPriority) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(buttonPriority);
    popup->addYesButton([&screen, returned] { openShop(screen, returned); });
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(rzresource::common::GO_TO_JEWEL_SHOP);
    popup->addTitle(rzresource::common::NO_JEWEL);
    popup->resizeHeight();
    return popup;
}

void MagicStoneEmptyWindow::openShop(RZSceneBase& screen, const FastDelegate0& returned) {
    SoundManager::playTapSE();
    if (!screen.pushScene(ScreenEntries::jewelShop.create(returned))) {
        returned();
    }
}
