/*
 * Shows the player's mails or friend requests as a list and carries out what he does with them. On
 * entry the messages are synchronised if possible, then important notices are shown, and only then
 * does build() create the list, the counts and the buttons. m_messages is the copy of the data
 * that the rows are made from. reload() fetches it anew and lays out the list again, while
 * refresh() updates the entries in place; both end by bringing counts and buttons up to date. A
 * full inbox locks the footer and the way back until enough has been removed.
 */
#include "scenes/social/InboxScene.h"

#include <algorithm>

#include "data/character/CharacterDataDetail.h"
#include "data/social/FriendRequests.h"
#include "data/social/GiftReceipt.h"
#include "data/social/KnownPlayers.h"
#include "data/social/MessageDataManager.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "scenes/social/GiftIcons.h"
#include "scenes/social/InboxRow.h"
#include "scenes/social/MailVisit.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/message_list.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/CharacterVisit.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/message_list.h"
#include "ui/popup/Popup.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/social/PlayerPopups.h"
#include "ui/social/RowList.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::message_list;
using namespace rzlayout::message_list;
using engine::Node;

namespace {

const engine::Rect kListArea{6, 75, 293, 305};
constexpr float kGap = 7;

// Friend requests that still wait for an answer.
int requestCount() {
    return MessageModel::getUnapprovedFriendRequestCount();
}

// Whatever is not such a request counts as a mail: of 50 messages with 12 open requests, 38 are
// mails.
int mailCount() {
    return MessageModel::getCount() - requestCount();
}

}  // namespace

void InboxScene::initAppearance() {
    // A full inbox opens with the longer list, where there is more to clear. On a tie the list
    // asked for stays.
    if (MessageDataManager::isMessageBoxFull() && mailCount() < requestCount()) {
        m_kind = List::FriendRequests;
    }
    setBackground();
    setInformationBarText(text::MAIL_INFORMATION_BAR);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_HOME);
    startFade();
    showTitle();
    // Both ways lead to showMessages(), directly or once the server has answered. Until build()
    // runs there are no rows, labels or buttons to touch.
    MessageDataManager::isMessageReceivable() ? synchronise() : showMessages();
}

// Short: the button to the other list stands beside it.
void InboxScene::showTitle() {
    setSceneTitleWithBackButton(
        m_kind == List::Mails ? text::SCENE_TITLE_MAIL : text::SCENE_TITLE_FRIEND, false,
        {.band = rzlayout::common::TITLE_SHORT_LABEL, .text = UtilityForScene::title::MINI});
}

void InboxScene::termScene() {
    // Written on leaving, so the time covers all that was shown during the visit.
    MessageModel::updateMessageListShownTime(Clock::wallSeconds());
    RZNormalScene::termScene();
}

void InboxScene::synchronise() {
    // What is here already can be shown in any case.
    askServer(this, MessageDataManager::syncMessages, [this](ASYNC_RESULT) {
        // The counts may have changed, so the choice is made again. Unlike on entry, a tie now
        // goes to the mails, even if the requests were asked for. The title depends on m_kind and
        // has to follow it.
        if (MessageDataManager::isMessageBoxFull()) {
            m_kind = mailCount() >= requestCount() ? List::Mails : List::FriendRequests;
            showTitle();
        }
        showMessages();
    });
}

void InboxScene::showMessages() {
    // The list is built at once if there is no important message or the screen for it couldn't be
    // pushed. Otherwise build() waits for afterNews(), which that screen calls after it has popped
    // itself. If its requests fail it goes home instead, and this list is never built.
    if (!MessageModel::isImportantMessageExist() ||
        !pushScene(ScreenEntries::importantNews.create({this, &InboxScene::afterNews}))) {
        build();
    }
}

void InboxScene::afterNews() {
    // Else he could take a gift here before the server has heard that he knows of it.
    if (MessageModel::isImportantMessageExist()) {
        goHome();
    } else {
        build();
    }
}

void InboxScene::build() {
    // The rows mark a finished build. A second call would add every child again.
    if (m_rows) {
        return;
    }
    // From here on the back key works; before this there is no list to go back from.
    m_isBackKeyEnabled = true;
    // The message is handed over as a copy, because handling the tap can end in reload() or
    // refresh(), which change m_messages. The cast holds since createRow below makes nothing but
    // InboxRow.
    const auto tap = [this](size_t index, Node& row, const engine::Point& place) {
        tapped(MessageModel(m_messages[index]), static_cast<InboxRow&>(row), place);
    };
    m_rows = RowList::create(
        {.area = kListArea,
         .rowSize = InboxRow::size(),
         .gap = kGap,
         .topMargin = 2 * InboxRow::TOP_MARGIN,
         .createRow = [this](size_t index) { return InboxRow::create(m_messages[index]); },
         .tapped = tap});
    getBaseLayer()->addChild(m_rows);
    // Counts and buttons have to exist before reload(), which writes to the labels and switches
    // the buttons through refreshCounts().
    addCounts();
    addButtons();
    reload(true);
    // The footer is locked here only. refreshCounts() unlocks it as soon as the inbox is no longer
    // full.
    if (MessageDataManager::isMessageBoxFull()) {
        getCommonMenu()->getFooter().setEnabled(false);
        warnOfFullInbox();
    }
}

void InboxScene::addCounts() {
    Node* plate = engine::NineSlice::create(MESSAGE_NUM_BG.getFilename());
    plate->setContentSize(MESSAGE_NUM_BG.getRect().size());
    plate->setPosition(MESSAGE_NUM_BG.getRect().origin());
    getBaseLayer()->addChild(plate, 1);
    const auto add = [plate](const rzlayout::Layout& place, const std::string& caption) {
        const engine::Rect box = place.getRect();
        // The edge serves as both anchor and position: 0 puts the left end of the words on the
        // left side of the box, 1 their right end on the right side. In a box 60 wide a number
        // therefore ends at 60 and grows to the left.
        const auto write = [plate, &box](const std::string& words, float edge) {
            RZLabelTTF* label = RZLabelTTF::createNormalFont(words, FontCodes::FONT_PATTERN_12);
            label->setAnchorPoint({edge, 0});
            label->setPosition(box.origin() + engine::Point{box.width * edge, 0});
            plate->addChild(label);
            return label;
        };
        write(caption, 0);
        // Starts empty; refreshCounts() fills in the number.
        return write("", 1);
    };
    m_mailCount = add(MESSAGE_MAIL_LABEL, text::MAIL_NUM_CAPTION);
    m_requestCount = add(MESSAGE_FRIEND_LABEL, text::FRIEND_NUM_CAPTION);
}

void InboxScene::addButtons() {
    constexpr engine::Point kTakeAllPlace{52, 94};
    // Makes a button that leads to the other list, with an animated sign if something new waits
    // there. The sign is decided once, when the buttons are built.
    const auto addFilter = [this](const char* file, bool isNew) {
        auto* button = RZMenuItemSprite::createWithFileName(file);
        button->setCallback([this] { switchList(); });
        button->setPosition(FILTER_BUTTON.getRect().origin());
        if (RZSSPlayer* sign =
                isNew ? RZSSPlayer::create("common_character_new_anim.ssd", 0) : nullptr) {
            sign->setScale(0.8f);
            // The layout gives the sign's place on the screen, but a child is placed from the
            // corner of its button. With the sign 10 to the right of the button's position and a
            // button 40 wide, x becomes 10 + 20 = 30.
            sign->setPosition(FILTER_NEW_ANIMATION.getRect().origin() - button->getPosition() +
                              engine::Point{button->getContentSize().width / 2,
                                            button->getContentSize().height / 2});
            button->addChild(sign, 1);
        }
        return button;
    };
    // Both buttons stand in the same place, and refreshButtons() shows just the one that leads to
    // the list not on view.
    m_toRequests =
        addFilter("friend_list_page_btn_friend.png", MessageModel::isNewFriendMessageAmongAll());
    m_toMails = addFilter("friend_list_page_btn_mail.png", MessageModel::isNewMessageAmongAll());

    m_deleteButton = RZCommonButton::createSmallButton(
        "", RZCommonButton::BUTTON_BROWN, FontCodes::FONT_COLOR_NORMAL, &DELETE_ALL_BUTTON);
    m_deleteButton->setTextLabelSprite(
        UtilityForLayout::safeCreateForCCSprite("friend_list_txt_delete.png"));
    m_deleteButton->setCallback([this] { askDeletion(); });

    // The plate is no part of the button but a node of its own below the menu, so it has to be
    // shown and hidden separately.
    m_takeAllPlate = UtilityForLayout::safeCreateForCCSprite("ui_mail_btn_receive_all_bg.png");
    m_takeAllPlate->setPosition(kTakeAllPlace);
    getBaseLayer()->addChild(m_takeAllPlate, 3);
    m_takeAllButton = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite("ui_mail_btn_receive_all.png"), nullptr,
        UtilityForLayout::safeCreateForCCSprite("ui_mail_btn_receive_all_deactive.png"));
    m_takeAllButton->setPosition(kTakeAllPlace);
    m_takeAllButton->enableTapAnimation();
    m_takeAllButton->setCallback([this] { askForGifts(); });

    RZMenu* menu = RZMenu::create({m_toRequests, m_toMails, m_deleteButton, m_takeAllButton});
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST - 1);
    getBaseLayer()->addChild(menu, 4);
}

void InboxScene::switchList() {
    constexpr float kPause = 0.4F;
    // exchange() sets the flag and returns its old value, so the first tap passes and further ones
    // are dropped until the pause is over: one after 0.3 seconds does nothing, one after 0.5
    // switches back.
    if (std::exchange(m_isSwitching, true)) {
        return;
    }
    after(this, kPause, [this] { m_isSwitching = false; });
    SoundManager::playTapSE();
    m_kind = m_kind == List::Mails ? List::FriendRequests : List::Mails;
    showTitle();
    reload(true);
}

void InboxScene::reload(bool slidesIn) {
    // Must come before show(), since the rows are created from m_messages by index.
    m_messages = MessageModel::getList(m_kind);
    m_rows->show(m_messages.size(), slidesIn);
    // An old notice is removed in any case, so there is at most one, and none over a list with
    // entries.
    if (m_emptyNotice) {
        m_emptyNotice->removeFromParent();
        m_emptyNotice = nullptr;
    }
    if (m_messages.empty()) {
        m_emptyNotice = Popup{.title = text::NO_MESSAGE_TITLE}.create(TouchPriority::LIST);
        getBaseLayer()->addChild(m_emptyNotice, 1);
    }
    refreshCounts();
}

// Brings the shown messages up to date without changing their order or number. If 7, 8 and 9 are
// shown and the data now holds 10, 9, 8 and 7, the rows stay 7, 8, 9 with new contents; 10 appears
// at the next reload().
void InboxScene::refresh() {
    const std::vector<MessageModel> now = MessageModel::getList(m_kind);
    for (MessageModel& message : m_messages) {
        const auto same = std::ranges::find_if(now, [&message](const MessageModel& other) {
            return other.messageId == message.messageId;
        });
        // A shown message is gone, so the rows no longer fit and the list is laid out again. The
        // return must follow at once: reload() replaces the vector this loop runs over, and has
        // refreshed the counts already.
        if (same == now.end()) {
            reload(false);
            return;
        }
        message = *same;
    }
    m_rows->refresh();
    refreshCounts();
}

void InboxScene::refreshCounts() {
    // Requests that were read count only while they are seen.
    const auto shown = static_cast<int>(m_messages.size());
    // The list on view is counted by its rows, the other one by the stored data.
    const bool isMails = m_kind == List::Mails;
    m_mailCount->setString(std::to_string(isMails ? shown : mailCount()));
    m_requestCount->setString(std::to_string(isMails ? requestCount() : shown));
    refreshButtons();
    // Only ever unlocks. This is how the footer comes back after the player has deleted mails or
    // answered requests.
    if (!MessageDataManager::isMessageBoxFull()) {
        getCommonMenu()->getFooter().setEnabled(true);
    }
}

void InboxScene::refreshButtons() {
    const bool isMails = m_kind == List::Mails;
    m_toRequests->setVisible(isMails);
    m_toMails->setVisible(!isMails);
    m_deleteButton->setVisible(isMails);
    m_takeAllPlate->setVisible(isMails);
    m_takeAllButton->setVisible(isMails);
    // Nothing to take at once leaves the button visible but disabled.
    m_takeAllButton->setEnabled(GiftReceipt::chooseAll().size() > 0);
}

void InboxScene::warnOfFullInbox() {
    constexpr int kCapacity = KorvelCommon::m_max_message_capacity;
    std::string excess;
    // Adds a line only for a kind that is over the capacity by itself. If that were 100, then 103
    // mails and 100 requests would give one line with the number 3. With both above it, a line
    // break separates the two.
    const auto addExcess = [&excess](const std::string& format, int count) {
        if (count > kCapacity) {
            excess += (excess.empty() ? "" : "\n") + formatText(format, count - kCapacity);
        }
    };
    addExcess(text::RECEIVED_MESSAGE_FULL_1, mailCount());
    addExcess(text::RECEIVED_MESSAGE_FULL_2, requestCount());
    popups().show({.title = text::RECEIVE_MESSAGE,
                   .rows = {std::string(text::RECEIVED_MESSAGE_FULL_4) +
                                std::string(text::RECEIVED_MESSAGE_FULL_4_2) +
                                std::string(text::RECEIVED_MESSAGE_FULL_3),
                            8, excess},
                   .buttons = {Popup::ok()}});
}

void InboxScene::backButtonPressed() {
    SoundManager::playTapSE();
    // While the inbox is full, the warning appears again in place of going home.
    if (MessageDataManager::isMessageBoxFull()) {
        warnOfFullInbox();
    } else {
        goHome();
    }
}

// ---- a message ----------------------------------------------------------------------------------

void InboxScene::tapped(const MessageModel& message, const InboxRow& row,
                        const engine::Point& place) {
    using Part = InboxRow::Part;
    const Part part = row.partAt(place);
    // Checked before the sound, so a tap beside the parts or during other work stays silent.
    if (isBusy() || part == Part::None) {
        return;
    }
    SoundManager::playTapSE();
    if (part == Part::Gift) {
        // The callback is refresh() and not reload(), which keeps the player's place in the list
        // after he has looked at a mail.
        MailVisit{*this, message.messageId, [this] { refresh(); }}.open();
    } else if (part == Part::Sender) {
        const FriendData sender = KnownPlayers::describeSender(message);
        // The leader can be read here because a row offers its sender as a part only if there is
        // one.
        CharacterVisit::somebodyElses().of(*sender.leader).open(*this);
    } else {
        // Only approval and refusal are left at this point.
        askAboutRequest(message, part == Part::Approval);
    }
}

void InboxScene::askAboutRequest(const MessageModel& message, bool accepts) {
    // Copied out of the message, because the request is sent later, when the reference may no
    // longer hold.
    const int64_t id = message.friendRequestId;
    const FriendData sender = KnownPlayers::describeSender(message);
    const auto send = accepts ? FriendRequests::accept : FriendRequests::refuse;
    const std::vector<std::string> refusal{text::DECLINE_FRIEND_REQUEST_2,
                                           text::DECLINE_FRIEND_REQUEST_1};
    // Both answers share one dialogue and differ in the question and in the function that sends
    // them. The result is ignored at the end: the list is reloaded after a failure too and then
    // shows what is stored.
    const AskDialogue dialogue{
        .questions = {accepts ? AskDialogue::Question{text::REGIST_FRIEND,
                                                      {text::APPROVE_FRIEND_REQUEST}}
                              : AskDialogue::Question{text::FRIEND_REQUEST, refusal}},
        .addDetails = PlayerPopups::addRow(*this, sender),
        .request = [send, id](RZHttpAgent& agent,
                              AsyncCallback done) { send(id, agent, std::move(done)); },
        .then = [this](ASYNC_RESULT) { reload(false); },
        .width = PlayerPopups::WIDTH};
    // Accepting first passes the check for room among the friends. Refusing needs none. The
    // dialogue is captured by copy, as the check may call back after this method has returned.
    if (accepts) {
        PlayerPopups::whenRoomForFriend(*this, [this, dialogue] { dialogue.open(*this); });
    } else {
        dialogue.open(*this);
    }
}

// ---- many mails ---------------------------------------------------------------------------------

void InboxScene::askDeletion() {
    SoundManager::playTapSE();
    // With nothing to delete the player gets a notice instead of a question.
    if (!MessageModel::hasDeletable()) {
        popups().show({.title = text::DELETE_AT_ONES,
                       .rows = {16, lines({text::NO_FILE_TO_DELETE_4, text::NO_FILE_TO_DELETE_3,
                                           text::NO_FILE_TO_DELETE_2, text::NO_FILE_TO_DELETE_1})},
                       .buttons = {Popup::ok()}});
        return;
    }
    // Runs only after a yes. The list is reloaded before the report appears, so the rows behind it
    // already match.
    const auto deleteAll = [this] {
        MessageModel::deleteRead();
        reload(false);
        popups().show(
            {.title = text::DELETE_AT_ONES,
             .rows = {16, lines({text::DELETED_ALL_3, text::DELETED_ALL_2, text::DELETED_ALL_1})},
             .buttons = {Popup::ok()}});
    };
    popups().show({.title = text::DELETE_AT_ONES,
                   .rows = {16, lines({text::CAN_NOT_RECOVER_DELETED_MAIL_4,
                                       text::CAN_NOT_RECOVER_DELETED_MAIL_3,
                                       text::CAN_NOT_RECOVER_DELETED_MAIL_2,
                                       text::CAN_NOT_RECOVER_DELETED_MAIL_1})},
                   .buttons = {Popup::yes(deleteAll), Popup::no()}});
}

void InboxScene::askForGifts() {
    SoundManager::playTapSE();
    // Serves only for the number in the question. takeGifts() chooses again after the yes.
    const auto count = static_cast<int>(GiftReceipt::chooseAll().size());
    popups().show({.title = text::CONFIRM_BULK_RECEIVE_GIFT_TITLE,
                   .rows = {PopupRow::boxed(
                       formatText(text::CONFIRM_BULK_RECEIVE_GIFT_BODY.get(), count) + "\n\n" +
                       formatText(text::CONFIRM_BULK_RECEIVE_GIFT_WARNINGS.get(),
                                  GiftReceipt::getMostAtOnce()))},
                   .buttons = {Popup::yes([this] { takeGifts(); }), Popup::no()}});
}

void InboxScene::takeGifts() {
    // The choice is made once and stored in the request, so sending it doesn't depend on later
    // changes to the messages.
    const auto request = [choice = GiftReceipt::chooseAll()](RZHttpAgent& agent, auto done) {
        GiftReceipt::receiveAll(agent, choice, done);
    };
    askServer(this, request, [this](const GiftReceipt::Outcome& outcome) {
        using End = GiftReceipt::Outcome::End;
        // Maintenance gets its own popup with the server's message and a code; its button and the
        // back key both close it. Any end other than the two handled here changes nothing on this
        // screen.
        if (outcome.end == End::Maintenance) {
            const auto close = popups().closing();
            popups().show(
                UtilityForPopup::createDetailPopup(
                    rzresource::common::ERROR_STR,
                    outcome.message + std::string(rzresource::common::TRACKING_NO) + outcome.code,
                    close, ScreenPopups::BUTTON_PRIORITY),
                close);
        } else if (outcome.end == End::Received) {
            showTaken(outcome);
        }
    });
}

void InboxScene::showTaken(const GiftReceipt::Outcome& outcome) {
    // The rows keep their old state until the player confirms the result; only then is the list
    // reloaded.
    Popup popup{.title = text::BULK_RECEIVE_GIFT_RESULT_TITLE,
                .buttons = {Popup::ok([this] { reload(false); })}};
    // Letters may come without any.
    if (!outcome.gifts.empty()) {
        // The outcome is captured by reference, so the window has to be filled before this method
        // returns.
        popup.add({[&outcome](RZPopupWindow& window) { addGiftIcons(window, outcome.gifts); }});
    }
    popup.add({16, formatText(text::BULK_RECEIVE_GIFT_RESULT_BODY.get(), outcome.received), 8});
    // The line about failures appears only if some gifts couldn't be taken, below the number of
    // those received.
    if (outcome.failed > 0) {
        popup.add({{text::BULK_RECEIVE_GIFT_RESULT_FAILED, FontCodes::FONT_PATTERN_10}, 8});
    }
    popups().show(popup);
    // Comes after show(), so the result is already up when the celebration starts.
    MailVisit::celebrate(*this, outcome, outcome.hasJewels());
}
