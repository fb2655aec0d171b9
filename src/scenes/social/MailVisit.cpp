/*
 * Leads the player through one opened mail, from reading or receiving its gift to protecting or
 * deleting it. open picks the path by the mail's kind and state, and the popups report their
 * buttons back to tapped, which chooses the next step. Callbacks hold a copy of the visit, and
 * steps that need the mail look it up again by id, since it may have changed or gone while a popup
 * or request was pending. The copies share one reference to the screen, which must outlive them.
 * changed is called after the stored mail was altered, so that the list can follow.
 */
#include "scenes/social/MailVisit.h"

#include "scenes/gacha/GashaScene.h"
#include "scenes/social/MailPopup.h"
#include "sound/SoundManager.h"
#include "text/message_list.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"

namespace text = rzresource::message_list;

namespace {

// Empty if the mail is gone, which callers treat just like a ticket without an offer.
std::optional<OfferedGasha> gachaOf(uint64_t id) {
    const auto ticket = MessageModel::find(id);
    return ticket ? GashaOffers::findForTicket(ticket->giftItemTargetId, ticket->giftId)
                  : std::nullopt;
}

RZSceneBase* createList() {
    return ScreenEntries::messages.create();
}

}  // namespace

// The order of the tests matters: room for characters comes first, then tickets and serials, which
// need a popup even with a gift waiting, and then the direct request for the gift.
void MailVisit::open() const {
    const auto message = MessageModel::find(id);
    // The list still showed a mail that no longer exists, so it is told to refresh and nothing is
    // opened.
    if (!message) {
        changed();
        return;
    }
    // An unread mail with giftId 12 waits; once it is read, or with giftId 0, it does not.
    const bool waits = !message->isRead && message->giftId != uint64_t{0};
    if (waits && message->getGiftCharacterCount() > 0 &&
        leaveForRoom(screen, {BoxRules::gift, createList})) {
        return;
    }
    if (message->isGashaTicket()) {
        showTicket();
    } else if (message->isSerial()) {
        showCampaign();
    } else if (waits) {
        receive();
    } else {
        // Marked before show looks the mail up again, so the popup gets the mail in its read
        // state.
        MessageModel::setReadState(id, true);
        changed();
        show(false);
    }
}

// ---- what is shown ------------------------------------------------------------------------------

void MailVisit::show(bool hasJustReceived) const {
    if (const auto message = MessageModel::find(id)) {
        const auto tap = [visit = *this](engine::MenuItem* item) { visit.tapped(item->getTag()); };
        RZPopupWindow* popup =
            MailPopup{.message = *message, .action = tap, .hasJustReceived = hasJustReceived}
                .create();
        // The second callback acts as a tap on OK, so leaving the window that way runs the same
        // checks in tapped.
        screen.popups().show(popup, [visit = *this] { visit.tapped(MailPopup::OK); });
    }
}

void MailVisit::showTicket() const {
    if (const auto message = MessageModel::find(id)) {
        const auto tap = [visit = *this](engine::MenuItem* item) { visit.tapped(item->getTag()); };
        screen.popups().show(MailPopup{.message = *message, .action = tap}.createForTicket(),
                             [visit = *this] { visit.tapped(MailPopup::OK); });
    }
}

// There are two ways out of this popup: its buttons go to tapped, a gift in the text goes to
// choose.
void MailVisit::showCampaign() const {
    if (const auto message = MessageModel::find(id)) {
        const auto tap = [visit = *this](engine::MenuItem* item) { visit.tapped(item->getTag()); };
        const auto chosen = [visit = *this](const std::string& code, const std::string& label) {
            visit.choose(code, label);
        };
        screen.popups().show(
            MailPopup{.message = *message, .action = tap}.createForCampaign(chosen),
            [visit = *this] { visit.tapped(MailPopup::OK); });
    }
}

// The box is checked before the button is acted on. If leaveForRoom takes over, the tapped button
// has no further effect; a search is measured by the ticket rule, the other buttons by the general
// one.
void MailVisit::tapped(int button) const {
    SoundManager::playTapSE();
    FullBox box{BoxRules::anything, createList};
    if (button == MailPopup::SEARCH) {
        box.rule = BoxRules::ticket;
        // With a few characters too many he may draw all the same.
        if (const auto gacha = gachaOf(id)) {
            box.draw = [gacha] { return new TicketGashaScene(*gacha); };
        }
    }
    if (leaveForRoom(screen, box)) {
        return;
    }
    switch (button) {
    case MailPopup::SEARCH: leadToGacha(); break;
    case MailPopup::DELETE: askDeletion(true); break;
    // protect runs once the mail's window has closed, so its own popup does not lie over a mail
    // with an outdated button.
    case MailPopup::PROTECT: screen.popups().close([visit = *this] { visit.protect(); }); break;
    default: screen.popups().close(changed); break;
    }
}

// Flips the stored state, not the one the popup was built with. A mail stored as unprotected is
// saved as protected, and the popup is told the new state, true.
void MailVisit::protect() const {
    const auto message = MessageModel::find(id);
    if (!message) {
        return;
    }
    const bool isProtected = !message->isProtected;
    MessageModel::protect(id, isProtected);
    changed();
    screen.popups().show(createProtectionPopup(isProtected));
}

// The offer is looked up again at this point; without one the popup merely closes.
void MailVisit::leadToGacha() const {
    if (const auto gacha = gachaOf(id)) {
        screen.replaceScene(new TicketGashaScene(*gacha));
    } else {
        screen.popups().close();
    }
}

// ---- deletion -----------------------------------------------------------------------------------

void MailVisit::askDeletion(bool liesOverMail) const {
    // With liesOverMail the mail's window is still open below the question and has to close before
    // the mail is erased. After an expired gift no such window is open, so erase runs at once.
    const auto erase = [visit = *this, liesOverMail] {
        const auto end = [visit] { visit.erase(); };
        liesOverMail ? visit.screen.popups().close(end) : end();
    };
    screen.popups().show(
        {.title = text::DO_YOU_DELETE_THIS_MESSAGE, .buttons = {Popup::yes(erase), Popup::no()}});
}

// Protection is tested here, at the last step, so it holds whichever way the deletion was asked
// for.
void MailVisit::erase() const {
    const auto message = MessageModel::find(id);
    if (message && message->isProtected) {
        screen.popups().showNotice(text::NO_FILE_TO_DELETE_PROTECT);
        return;
    }
    // A mail may come here unread, after a failed gift, so it is marked before deleteRead.
    MessageModel::setReadState(id, true);
    MessageModel::deleteRead(id);
    changed();
}

// ---- its gift -----------------------------------------------------------------------------------

void MailVisit::celebrate(RZNormalScene& screen, const GiftReceipt::Outcome& outcome,
                          bool hasJewels) {
    // A screen may have no common menu; then the jewel sign is left out, but the gifts are still
    // shown.
    if (hasJewels && screen.getCommonMenu()) {
        screen.getCommonMenu()->getHeader().playMagicStoneAnimation();
    }
    GiftsLayer::show(screen, outcome.bonuses, [] {});
}

void MailVisit::receive() const {
    // The id is copied, so the request does not depend on this visit still being there.
    const auto request = [id = id](RZHttpAgent& agent, auto done) {
        GiftReceipt::receive(agent, id, done);
    };
    askServer(&screen, request, [visit = *this](const GiftReceipt::Outcome& outcome) {
        using End = GiftReceipt::Outcome::End;
        // Called before the outcome is examined, so the list also follows when the gift had
        // expired.
        visit.changed();
        if (outcome.end == End::Expired) {
            visit.showExpired();
        } else if (outcome.end == End::Received) {
            const auto message = MessageModel::find(visit.id);
            // The mail opens first and the gifts are shown after it; true keeps out the note about
            // an earlier receipt.
            visit.show(true);
            celebrate(visit.screen, outcome,
                      message && message->hasGift(MessageModel::GIFT_TYPE_MAGIC_STONE));
        }
    });
}

void MailVisit::showExpired() const {
    screen.popups().show({.title = text::GIFT_RECEIVE_FAILED_BY_EXPIRATION_DIALOG_TITLE,
                          .rows = {16, text::GIFT_RECEIVE_FAILED_BY_EXPIRATION_DIALOG_MSG},
                          .buttons = {Popup::ok([visit = *this] { visit.askDeletion(false); })}});
}

// ---- one of several gifts -----------------------------------------------------------------------

void MailVisit::choose(const std::string& code, const std::string& label) const {
    // The label is for the player's eyes; the code goes along unseen and is what useCode sends.
    screen.popups().show(
        {.rows = {label + std::string(text::CONFIRM_GIFT)},
         .buttons = {Popup::yes([visit = *this, code] { visit.useCode(code); }), Popup::no()}});
}

void MailVisit::useCode(const std::string& code) const {
    const auto request = [code, id = id](RZHttpAgent& agent, auto done) {
        GiftReceipt::useCode(agent, code, id, done);
    };
    askServer(&screen, request, [visit = *this](const GiftReceipt::Outcome& outcome) {
        using End = GiftReceipt::Outcome::End;
        // A refused code leads to the question of deletion, with the campaign mail still open
        // below, hence true. Outcomes other than these two change nothing here.
        if (outcome.end == End::CodeRefused) {
            visit.askDeletion(true);
        } else if (outcome.end == End::Received) {
            // The gift itself comes with the next mails.
            visit.screen.goHome();
        }
    });
}
