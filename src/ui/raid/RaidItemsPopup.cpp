#include "ui/raid/RaidItemsPopup.h"

#include "data/shop/HeldTickets.h"
#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"
#include "ui/widgets/RZPopupWindow.h"

RZPopupWindow* createRaidItemsPopup(const TapAction& close, int priority) {
    using namespace rzresource::common;
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addCloseButton(close);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(
        formatText(VINCLA_BATTLE_RECOVERYITEM.get(), user.getVinclaStaminaRecoveryItemNum()) +
        formatText(VINCLA_BATTLE_RECOVERYITEM_APPEND.get(),
                   static_cast<int>(HeldTickets::raidLevelUps().count())));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    return popup;
}
