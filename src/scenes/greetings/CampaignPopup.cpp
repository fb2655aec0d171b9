/*
 * Builds the campaign's window from three buttons and a picture, and leaves what each button does
 * to the caller's callbacks.
 */
#include "scenes/greetings/CampaignPopup.h"

#include "engine/Sprite.h"
#include "text/worldmap.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/widgets/RZPopupWindow.h"

RZPopupWindow* createCampaignPopup(engine::Sprite* picture, const std::function<void()>& close,
                                   const std::function<void()>& never,
                                   const std::function<void()>& goToShop) {
    using namespace rzresource::worldmap;
    RZPopupWindow* window =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, {290, 300});
    window->addTwoButtons({RZPopupWindow::createButton(CAMPAIGN_POPUP_BUTTON_CLOSE, close),
                           RZPopupWindow::createButton(CAMPAIGN_POPUP_BUTTON_BAN, never)});
    window->addHeight(RZPopupWindow::MARGIN / 2);
    window->addButton(CAMPAIGN_POPUP_BUTTON_TO_SHOP, goToShop);
    window->addHeight(RZPopupWindow::MARGIN / 2);
    window->addItem(picture);
    window->addHeight(RZPopupWindow::MARGIN / 2);
    // Comes after the last item and gap, so that the final height takes in everything added above
    // instead of the 300 given at the start.
    window->resizeHeight();
    return window;
}
