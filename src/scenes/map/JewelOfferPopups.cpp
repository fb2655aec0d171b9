/*
 * Builds the two popups around paying jewels for an event, one to confirm the price and one to
 * offer the shop. Both are only put together here; showing them and acting on the answers is left
 * to the caller and the actions passed in.
 */
#include "scenes/map/JewelOfferPopups.h"

#include "data/quest/JewelOffers.h"
#include "framework/core/TextFormat.h"
#include "text/areamap.h"
#include "ui/util/RewardContent.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::areamap;

// The parts are added in reverse reading order, buttons first and title last, so a new line has to
// be put in from the bottom up. Minutes are rounded down: 5400 seconds give 90, 5430 also 90.
RZPopupWindow* JewelOfferPopups::createConfirmation(const JewelOffer& offer, const TapAction& yes,
                                                    const TapAction& no, int priority) {
    const int minutes = offer.seconds / 60;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesNoButton(yes, no);
    popup->addHeight(RZPopupWindow::MARGIN);
    const std::string notes[] = {
        text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_4,
        text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_3,
        formatText(text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_2.get(), minutes),
        text::JEWEL_EVENT_CONFIRMATION_POPUP_ATTENTION_1, offer.warning};
    for (const std::string& note : notes) {
        // An offer without a warning gets no empty text area.
        if (!note.empty()) {
            popup->addTextAreaLeft(note, FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_10);
        }
    }
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(RewardContent{.type = "Jewel", .quantity = offer.price}.getName());
    popup->addTextArea(formatText(text::JEWEL_EVENT_CONFIRMATION_POPUP_TITLE.get(), minutes));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* JewelOfferPopups::createShopQuestion(const TapAction& buy, const TapAction& cancel,
                                                    int priority) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addTwoButton(text::JEWEL_EVENT_PURCHASE, buy, text::JEWEL_EVENT_CANCEL, cancel);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(text::JEWEL_EVENT_JEWELS_NOT_ENOUGH);
    popup->addHeight(RZPopupWindow::MARGIN);
    // Comes last, when the parts that make up the height are in.
    popup->resizeHeight();
    return popup;
}
