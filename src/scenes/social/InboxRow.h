#pragma once

#include "db/models/user/MessageModel.h"
#include "ui/social/PlateRow.h"

// A mail or a friend request in the inbox.
class InboxRow : public PlateRow {
public:
    static constexpr float TOP_MARGIN = 4;

    // What of it is tapped.
    enum class Part { None, Gift, Sender, Approval, Refusal };

    static InboxRow* create(const MessageModel& message);
    static const engine::Size& size();

    Part partAt(const engine::Point& place) const;

private:
    void addMail(const MessageModel& message);
    void addMailIcon(const MessageModel& message);
    void addExpiry(const MessageModel& message);
    void addRequest(const MessageModel& message);

    // Children; null where the row has none.
    engine::Node* m_gift = nullptr;
    engine::Node* m_sender = nullptr;
    engine::Node* m_approval = nullptr;
    engine::Node* m_refusal = nullptr;
};
