#pragma once

#include <vector>

#include "data/social/GiftReceipt.h"
#include "ui/scene/RZNormalScene.h"

class InboxRow;
class RZCommonButton;
class RZLabelTTF;
class RZMenuItemSprite;
class RowList;
struct FriendData;

// The player's mails with their gifts, or the friend requests to him. As long as there are too many
// he can't leave.
class InboxScene : public RZNormalScene {
public:
    using List = MessageModel::List;

    explicit InboxScene(List list = List::Mails) : m_kind(list) {}

    void initAppearance() override;
    void termScene() override;

protected:
    void backButtonPressed() override;

private:
    void showTitle();
    void synchronise();
    void showMessages();
    void afterNews();
    void build();
    void addCounts();
    void addButtons();
    void switchList();

    void reload(bool slidesIn);
    // After a mail was opened: the rows stay where they are.
    void refresh();
    void refreshCounts();
    void refreshButtons();
    void warnOfFullInbox();

    void tapped(const MessageModel& message, const InboxRow& row, const engine::Point& place);
    void askAboutRequest(const MessageModel& message, bool accepts);

    void askDeletion();
    void askForGifts();
    void takeGifts();
    void showTaken(const GiftReceipt::Outcome& outcome);

    List m_kind;
    std::vector<MessageModel> m_messages;
    bool m_isSwitching = false;
    // Children.
    RowList* m_rows = nullptr;
    engine::Node* m_emptyNotice = nullptr;
    RZLabelTTF* m_mailCount = nullptr;
    RZLabelTTF* m_requestCount = nullptr;
    RZMenuItemSprite* m_toRequests = nullptr;
    RZMenuItemSprite* m_toMails = nullptr;
    RZCommonButton* m_deleteButton = nullptr;
    RZMenuItemSprite* m_takeAllButton = nullptr;
    engine::Node* m_takeAllPlate = nullptr;
};

// Opened from the friend menu.
class FriendRequestsScene : public InboxScene {
public:
    FriendRequestsScene() : InboxScene(List::FriendRequests) {}
};
