/*
 * Builds the window in which one mail is read, in a general, a ticket and a campaign variant. The
 * window is filled in a fixed order: begin creates it with its three buttons, then the text goes
 * in, then the height is settled by resizeHeight. The general and ticket variants share finish for
 * text and title, while the campaign builds its own scroll view because images in its text can be
 * tapped. Nothing is shown here; the caller gets the window, and button taps reach it through
 * action.
 */
#include "scenes/social/MailPopup.h"

#include "text/bar.h"
#include "text/common.h"
#include "text/message_list.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/richtext/TextAreaImageObject.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupBoxSprite.h"

namespace text = rzresource::message_list;

namespace {

constexpr int kTextWidth = 249;
constexpr float kHighestText = 180;
constexpr int kNoBackground = 0;

}  // namespace

// Delete needs both the caller's leave and an unprotected mail. leadsOn switches label, tag and
// colour of the middle button together, so the tag that comes back matches what was read. For a
// protected mail, begin(true, false) gives a disabled delete, a brown OK and the unprotect label.
RZPopupWindow* MailPopup::begin(bool isDeletable, bool leadsOn) const {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->setLineBreakType(RZTextParser::getCurrentLanguageAutoLineBreakType());
    const auto small = RZCommonButton::BUTTON_SMALL;
    const std::string middle = leadsOn ? rzresource::bar::SEARCH : rzresource::common::OK_STR;
    const std::vector<RZPopupWindow::ButtonInfo> infos{
        {.label = text::DELETE,
         .tag = DELETE,
         .isEnabled = isDeletable && !message.isProtected,
         .fontColor = FontCodes::FONT_COLOR_RED,
         .sizeType = small},
        {.label = middle,
         .tag = leadsOn ? SEARCH : OK,
         .colorType = leadsOn ? RZCommonButton::BUTTON_ORANGE : RZCommonButton::BUTTON_BROWN,
         .sizeType = small},
        {.label = message.isProtected ? text::UNPROTECT : text::PROTECT,
         .tag = PROTECT,
         .fontColor = FontCodes::FONT_COLOR_YELLOW,
         .sizeType = small},
    };
    RZPopupWindow::Buttons buttons;
    for (const auto& info : infos) {
        buttons.push_back(RZPopupWindow::createButton(info, action));
    }
    popup->addThreeButtons(buttons);
    popup->addHeight(RZPopupWindow::MARGIN);
    return popup;
}

// The colour tag stands after the body, so the body keeps its own colour and the note takes the
// new one.
std::string MailPopup::withNote(const std::string& body) const {
    return body + "<col=2>" + std::string(text::NOTE_MARK) +
           message.additiomalMessageAfterRead.value();
}

RZPopupWindow* MailPopup::finish(RZPopupWindow* popup, const std::string& body) const {
    popup->addScrollText(body, kHighestText, FontCodes::FONT_COLOR_BLACK, kNoBackground,
                         kTextWidth);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addSlideText(message.messageTitle, kTextWidth, FontCodes::FONT_COLOR_NORMAL,
                        FontCodes::FONT_PATTERN_16_B);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    return popup;
}

// Expiry wins over the note, and the note needs a gift that did not come just now. With giftId 0,
// or with hasJustReceived set, the body is shown as it is.
RZPopupWindow* MailPopup::create() const {
    const std::string body = message.messageBody;
    const bool hasGift = message.giftId != uint64_t{0};
    std::string shown = body;
    if (message.isGiftReceiveFailedByExpired) {
        shown = std::string(text::RECEIPT_EXPIRED_RECEIVE_FAILED_ADDITIONAL_MESSAGE) +
                "\n\n\n<col=2>" + body;
    } else if (hasGift && !hasJustReceived) {
        shown = withNote(body);
    }
    return finish(begin(true, false), shown);
}

// Unread gives begin(false, true): no deletion yet, and a search button. Once read it is
// begin(true, false), with OK and the note.
RZPopupWindow* MailPopup::createForTicket() const {
    const bool isUnread = !message.isRead;
    return finish(begin(!isUnread, isUnread),
                  isUnread ? message.messageBody.value() : withNote(message.messageBody));
}

RZPopupWindow* MailPopup::createForCampaign(const Chosen& chosen) const {
    const bool isUnread = !message.isRead;
    RZPopupWindow* popup = begin(!isUnread, false);
    const std::string body = isUnread ? message.messageBody.value()
                                      : "<col=2>" + std::string(text::NOTE_MARK_WITHOUT_NEW_LINE) +
                                            message.additiomalMessageAfterRead.value() + "\n\n" +
                                            message.messageBody.value();
    // The width is fixed and the height starts at 0, so it has to be fitted to the text before the
    // scroll view is built around it.
    RZPopupBoxSprite* box = RZPopupBoxSprite::create(
        body, {kTextWidth, 0}, {.breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()});
    box->resizeHeightForLabel();
    LTScrollView* view = popup->buildScrollView(box, kHighestText);
    popup->addChild(view);
    UtilityForList::addVerticalScrollBar(popup, view);
    // In a read mail the images stay in the text but get no tap areas, so no second gift can be
    // chosen from it.
    if (isUnread) {
        std::vector<ScrolledTaps::Area> areas;
        for (const TextAreaImageObject& gift : box->getImageObjects()) {
            if (gift.kind == TextAreaImageObject::SERIAL) {
                areas.push_back({gift.node, [chosen, code = gift.target, label = gift.comment] {
                                     chosen(code, label);
                                 }});
            }
        }
        ScrolledTaps::addTo(*view, std::move(areas));
    }
    // The view was added as a plain child, so its height is added to the window by hand before the
    // final resize.
    popup->addHeight(static_cast<int>(view->getContentSize().height) + RZPopupWindow::MARGIN);
    popup->resizeHeight();
    return popup;
}

Popup createProtectionPopup(bool isProtected, std::function<void()> closed) {
    return {.title = text::MAIL_PROTECT,
            .rows = {isProtected ? text::MAIL_PROTECTED_2 : text::MAIL_UNPROTECTED,
                     isProtected ? text::MAIL_PROTECTED_1.get() : ""},
            .buttons = {Popup::ok(std::move(closed))}};
}
