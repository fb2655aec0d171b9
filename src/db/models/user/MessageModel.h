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
        MESSAGE_TYPE_FRIEND_REQUEST_AFTER_QUEST = 100,
        MESSAGE_TYPE_FRIEND_REQUEST_BY_CODE = 101,
    };
    // Codes of gift types; the server names them (giftType2Name).
    enum GIFT_TYPE {
        GIFT_TYPE_NONE = 0,
        GIFT_TYPE_USER_CHARACTER,
        GIFT_TYPE_MAGIC_STONE,
        GIFT_TYPE_SHIP_ENHANCE,
        GIFT_TYPE_FELLOWSHIP_POINT,
        GIFT_TYPE_MONEY,
        GIFT_TYPE_QUEST_KEY,
        GIFT_TYPE_GACHA_TICKET,
        GIFT_TYPE_SERIAL_CAMPAIGN,
        GIFT_TYPE_EXCHANGE_POINT,
        GIFT_TYPE_LIMIT_BREAK,
        GIFT_TYPE_PROFICIENCY,
        GIFT_TYPE_TREASURE_TICKET_POINT,
        GIFT_TYPE_VINCLA_BOSS_TICKET,
        GIFT_TYPE_VINCLA_EVENT_GACHA_TICKET,
        GIFT_TYPE_VINCLA_BATTLE_STAMINA_RECOVER,
        GIFT_TYPE_LIMIT_BREAK_EXTENSION,
        GIFT_TYPE_PIRATES_TICKET,
        GIFT_TYPE_EFFECT_PENCIL,
        GIFT_TYPE_GACHA_COIN_RED,
        GIFT_TYPE_GACHA_COIN_SILVER,
        GIFT_TYPE_EVENT_OPEN_POINT_RECOVER,
        GIFT_TYPE_VINCLA_PROOF,
        GIFT_TYPE_STAMINA_RECOVER_MEAT,
        GIFT_TYPE_BOUNTY,
        GIFT_TYPE_VINCLA_SUPER_BOSS_TICKET,
        GIFT_TYPE_USER_ACHIEVEMENT,
        GIFT_TYPE_TRAIL_TICKET,
        GIFT_TYPE_LUCK_DROP,
        GIFT_TYPE_COOP_MEDAL,
        GIFT_TYPE_COOP_BOOK,
        GIFT_TYPE_GREAT_FEAST_STONE,
        GIFT_TYPE_IMMERSIVE_ILLUST_CHARACTER,
        GIFT_TYPE_VINCLA_BOSS_LEVEL_UP,
        GIFT_TYPE_LIMITED_GACHA_MEDAL,
        GIFT_TYPE_SUPER_JEWEL,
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

    // ---- the two lists of the inbox ----
    enum class List { Mails, FriendRequests };
    // Unread ones first, and among them what the player hasn't seen yet.
    static std::vector<MessageModel> getList(List list);
    static std::optional<MessageModel> find(uint64_t messageId);
    static void protect(uint64_t messageId, bool isProtected);
    // Deletes a message that was read and isn't protected, also a friend request; 0: all such.
    static void deleteRead(uint64_t messageId = 0);
    static bool hasDeletable();
    // Deletes a friend request that was answered.
    static void deleteFriendRequest(int64_t requestId);

    Age getReceiveTime(int64_t now) const;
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
    // The message no longer counts among them, until the next start.
    static void passOverNews(uint64_t messageId);

    static GIFT_TYPE giftTypeName2type(std::string_view name);
    static std::string giftType2Name(GIFT_TYPE type);
    // The types of all gifts of the message, which may carry a group of them.
    std::vector<GIFT_TYPE> getGiftTypes() const;
    bool hasGift(GIFT_TYPE type) const;
    bool isGashaTicket() const { return hasOwnType(GIFT_TYPE_GACHA_TICKET); }
    bool isSerial() const { return hasOwnType(GIFT_TYPE_SERIAL_CAMPAIGN); }
    bool isImmersiveCharacter() const { return hasOwnType(GIFT_TYPE_IMMERSIVE_ILLUST_CHARACTER); }
    int getGiftCharacterCount() const;

    // Which gifts can be received together with others.
    bool canBulkReceivableGiftMessageType() const;
    bool canBulkReceiveGiftMessage() const;
    static bool canBulkReceiveGift(GIFT_TYPE type);

    static bool isExpirationMessage(GIFT_TYPE type);
    static bool isExpirationMessage(uint64_t messageId);
    bool isExpirationMessage() const { return hasGift(GIFT_TYPE_LIMITED_GACHA_MEDAL); }
    // Whether an unread gift is of a kind that doesn't last.
    static bool hasUnreadExpirationMessage();
    static bool isNearingExpiration(int64_t expireAt, int64_t now);
    bool hasExpired(int64_t now) const;
    void setGiftReceiveFailedByExpiredState(bool hasFailed);

private:
    bool hasOwnType(GIFT_TYPE type) const { return giftTypeName2type(giftType.value()) == type; }
    void saveChange();
};
