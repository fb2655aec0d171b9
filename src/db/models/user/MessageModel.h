#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "db/user/Message.h"
#include "db/user/MessageUserLeader.h"

// A message of the player's inbox: a notice, a gift or a friend request.
class MessageModel : public korveldb::Message {
public:
    enum MESSAGE_TYPE {
        MESSAGE_TYPE_GIFT = 1,
        MESSAGE_TYPE_FRIEND_REQUEST = 2,
        MESSAGE_TYPE_IMPORTANT = 3,
        MESSAGE_TYPE_IMPORTANT_GIFT = 4,
        MESSAGE_TYPE_FRIEND_REQUEST_SENT = 100,
        MESSAGE_TYPE_FRIEND_REQUEST_ANSWERED = 101,
    };
    // Codes of gift types; the server names them (giftType2Name).
    enum GIFT_TYPE {
        GIFT_TYPE_NONE = 0,
        GIFT_TYPE_USER_CHARACTER = 1,
        GIFT_TYPE_GACHA_TICKET = 7,
        GIFT_TYPE_SERIAL_CAMPAIGN = 8,
        GIFT_TYPE_IMMERSIVE_ILLUST_CHARACTER = 32,
        GIFT_TYPE_LIMITED_GACHA_MEDAL = 34,
    };
    // What a message has waited, in the unit to be shown.
    struct Age {
        enum class Unit { Minutes, Hours, Days } unit;
        int64_t count;

        static Age of(int64_t seconds);
    };

    MessageModel() = default;
    MessageModel(litesql::Database* database) : Message(database) {}
    MessageModel(litesql::Database* database, const litesql::Record& row);

    static void updateOrInsertFromJson(yajl_val message);
    // Whether the message, or another one with its gift, is there already.
    static bool isDuplicated(yajl_val message);
    static int getCount();
    // Gifts and friend requests that wait for the player.
    static int getUnreadMailCount();
    static int getUnapprovedFriendRequestCount();
    static void setReadState(uint64_t messageId, bool isRead);
    void setReadState(bool isRead);

    Age getReceiveTime() const;
    // The character that the sender shows.
    std::optional<korveldb::MessageUserLeader> getLeaderCharacter() const;

    // New is what came after the message list was last shown.
    bool isNewMessage() const;
    bool isOldFriendRequestMessage() const;
    static bool isNewMessageAmongAll();
    static bool isNewFriendMessageAmongAll();
    static int64_t messageListLastShownTime();
    static void updateMessageListShownTime(int64_t time);

    // Important messages that were not read yet, oldest first.
    static bool isImportantMessageExist();
    static std::vector<MessageModel> getImportantMessage();

    static int giftTypeName2type(std::string_view name);
    static std::string giftType2Name(int type);
    // The types of all gifts of the message, which may carry a group of them.
    std::vector<int> getGiftTypes() const;
    bool hasGift(int type) const;
    bool isGashaTicket() const { return hasOwnType(GIFT_TYPE_GACHA_TICKET); }
    bool isSerial() const { return hasOwnType(GIFT_TYPE_SERIAL_CAMPAIGN); }
    bool isImmersiveCharacter() const { return hasOwnType(GIFT_TYPE_IMMERSIVE_ILLUST_CHARACTER); }
    int getGiftCharacterCount() const;

    // Which gifts can be received together with others.
    bool canBulkReceivableGiftMessageType() const;
    bool canBulkReceiveGiftMessage() const;
    static bool canBulkReceiveGift(int type);

    static bool isExpirationMessage(int giftType);
    static bool isExpirationMessage(uint64_t messageId);
    bool isExpirationMessage() const { return hasGift(GIFT_TYPE_LIMITED_GACHA_MEDAL); }
    static bool isNearingExpiration(int64_t expireAt);
    bool hasExpired() const;
    void setGiftReceiveFailedByExpiredState(bool hasFailed);

private:
    bool hasOwnType(int type) const { return giftTypeName2type(giftType.value()) == type; }
    void saveChange();
};
