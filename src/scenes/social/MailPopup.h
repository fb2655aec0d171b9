#pragma once

#include <string>

#include "db/models/user/MessageModel.h"
#include "ui/popup/Popup.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZPopupWindow.h"

// A mail, with its buttons.
struct MailPopup {
    enum Button { OK = 4, SEARCH = 5, DELETE = 6, PROTECT = 7 };

    const MessageModel& message;
    // Gets the tapped button, with its tag.
    TapAction action;
    // The gift has just come, so the note for who reads the mail again is left out.
    bool hasJustReceived = false;
    int priority = TouchPriority::POPUP;

    RZPopupWindow* create() const;
    // A ticket, which leads to its gacha as long as it is unread.
    RZPopupWindow* createForTicket() const;
    // The player takes one of several gifts, whose buttons stand in the text.
    using Chosen = std::function<void(const std::string& code, const std::string& label)>;
    RZPopupWindow* createForCampaign(const Chosen& chosen) const;

private:
    RZPopupWindow* begin(bool isDeletable, bool leadsOn) const;
    std::string withNote(const std::string& text) const;
    RZPopupWindow* finish(RZPopupWindow* popup, const std::string& text) const;
};

// Tells that a mail is safe from deletion now, or no longer.
Popup createProtectionPopup(bool isProtected, std::function<void()> closed = {});
