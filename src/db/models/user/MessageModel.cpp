/*
 * Stores the messages of the player's inbox, which are gifts, news and friend requests, and
 * answers what is unread, new, deletable or expiring. updateOrInsertFromJson() takes a message
 * from the server and saves it along with the sender's character, which deletion removes again
 * once no message of that sender is left. Whether something is new depends on the time at which
 * the list was last shown, kept on the device. News that was passed over is remembered in memory
 * only, and changes to single messages go through saveChange().
 */
#include "db/models/user/MessageModel.h"

#include <algorithm>
#include <array>
#include <set>

#include "db/models/AccountCache.h"
#include "db/models/PhoneNote.h"
#include "db/models/Rows.h"
#include "db/models/StoredValue.h"
#include "db/models/TextCode.h"
#include "db/models/user/LeaderCharacter.h"
#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/Log.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/JsonTree.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"

using korveldb::MessageUserLeader;
using lussetBase::util::LTDateTime;

namespace {

constexpr int64_t kHour = 3600;
constexpr int64_t kDay = 24 * kHour;
constexpr const char* kGiftGroup = "item_group";

// The position in the table is the GIFT_TYPE code, so the order must match the enum and new names
// belong at the end: "gacha_ticket" stands at 7. The empty entry 0 keeps the real types starting
// at 1.
constexpr const char* kGiftTypeNames[] = {"",
                                          "user_character",
                                          "dpoint",
                                          "item_ship_enhance",
                                          "fellowship_point",
                                          "money",
                                          "item_quest_key",
                                          "gacha_ticket",
                                          "serial_campaign",
                                          "exchange_point",
                                          "item_limit_break",
                                          "item_proficiency",
                                          "treasure_ticket_point",
                                          "item_vincla_boss_ticket",
                                          "item_vincla_event_gacha_ticket",
                                          "item_vincla_battle_stamina_recover",
                                          "item_limit_break_extension",
                                          "item_pirates_ticket",
                                          "item_effect_pencil",
                                          "item_gacha_coin_red",
                                          "item_gacha_coin_silver",
                                          "item_event_open_point_recover",
                                          "item_vincla_proof",
                                          "item_stamina_recover_meat",
                                          "bounty",
                                          "item_vincla_super_boss_ticket",
                                          "user_achievement",
                                          "item_trail_ticket",
                                          "item_luck_drop",
                                          "coop_medal",
                                          "item_coop_book",
                                          "item_great_feast_stone",
                                          "immersive_illust_character",
                                          "item_vincla_boss_level_up",
                                          "limited_gacha_medal",
                                          "item_super_jewel"};

const StoredValue<std::string> kListShownTime("message_list_shown_time");

constexpr std::array kFriendRequests{MessageModel::MESSAGE_TYPE_FRIEND_REQUEST,
                                     MessageModel::MESSAGE_TYPE_FRIEND_REQUEST_AFTER_QUEST,
                                     MessageModel::MESSAGE_TYPE_FRIEND_REQUEST_BY_CODE};

// Plain news without a gift isn't among these, so getList() doesn't return it.
constexpr std::array kMails{MessageModel::MESSAGE_TYPE_GIFT,
                            MessageModel::MESSAGE_TYPE_IMPORTANT_GIFT};

// Shared by deleteRead() and hasDeletable(), so that both mean the same messages.
litesql::Expr isDeletable() {
    return MessageModel::IsRead == true && MessageModel::IsProtected == false;
}

// The sender's character is needed as long as something of his is there.
void deleteWithSender(MessageModel& message) {
    // Copied before the row goes, because it is still needed to look for other messages.
    const int64_t sender = message.senderFriendId;
    message.del();
    // The message is already deleted at this point, so it can't count as a remaining one itself. A
    // sender of 0 means that there is none, and no character is looked for.
    if (sender != 0 &&
        !litesql::select<MessageModel>(MessageModel::SenderFriendId == sender).isExist()) {
        litesql::deleteFrom<MessageUserLeader>(MessageUserLeader::FriendId == sender);
    }
}

void deleteAll(std::vector<MessageModel> messages) {
    keepNote([&messages] {
        // All messages and the characters that go with them are deleted in one transaction,
        // committed after the last one.
        litesql::Transaction transaction(MessageModel::Database::current.get());
        for (MessageModel& message : messages) {
            deleteWithSender(message);
        }
        transaction.commit();
    });
}

// News whose gift can't be taken now.
struct PassedOver final : AccountCache {
    void empty() override { ids.clear(); }
    // Not written to the database: the messages stay unread there and show up again once this set
    // is empty.
    std::set<uint64_t> ids;
};

PassedOver& passedOver() {
    static PassedOver passed;
    return passed;
}

void importSenderLeader(int64_t senderId, yajl_val character) {
    // An id of -1 stands for a missing sender. Otherwise the existing row of this sender is
    // reused, so several messages from one person share a single character, the one that arrived
    // last.
    if (senderId != -1) {
        auto leader = litesql::select<MessageUserLeader>(MessageUserLeader::FriendId == senderId)
                          .firstOrNew();
        leader.friendId = senderId;
        fillLeader(leader, character);
        leader.update();
    }
}

}  // namespace

MessageModel::MessageModel(litesql::Database* database, const litesql::Record& row)
    : Message(database, row) {
    // Rows from before these columns existed hold a missing value.
    if (!migrateFlag) {
        // The missing value appears as the text "NULL" and would otherwise be shown as a name.
        const auto fill = [](auto& text) {
            if (text == "NULL") {
                text = "";
            }
        };
        fill(allianceName);
        fill(senderFriendCode);
        // Set on the object only. Until some later update() saves the row, each load repeats the
        // replacement.
        migrateFlag = true;
    }
}

void MessageModel::updateOrInsertFromJson(yajl_val message) {
    const ServerObject json(message);
    const uint64_t id = json.id("id");
    // A known message is loaded and overwritten instead of being added twice. Fields that aren't
    // assigned below, such as isProtected, keep what the player chose.
    MessageModel model = litesql::select<MessageModel>(MessageId == id).firstOrNew();
    model.messageId = id;
    model.messageType = json.integer("type", -1);
    model.senderTitle = json.text("achievement");
    model.messageTitle = json.text("title");
    model.messageBody = json.text("message");
    model.messageSummary = json.text("message_summary");
    model.additiomalMessageAfterRead = json.text("already_read_message");
    model.adminGiftId = json.integer("admin_gift_id");
    model.giftId = json.id("gift_id");
    model.giftType = json.text("gift_type");
    model.giftItemTargetId = json.integer("gift_item_target_id");
    model.giftExpireAt = json.integer("gift_expire_at");
    model.characterCount = json.integer("character_count");
    model.groupTypes = json.text("group_types");
    model.friendRequestId = json.integer("receive_fellow_request_id");
    // The server sends no flag; a message counts as read as soon as it has a time of receipt. This
    // replaces the local read state too.
    model.isRead = !json.isNull("received_at");
    model.isRecommended = json.flag("recommended");
    model.period = json.time("period");

    // Covers the sender's character and the message, so that one isn't stored without the other.
    litesql::Transaction transaction(MessageModel::Database::current.get());
    // Without a user object the sender's columns stay as they are: defaults for a new message,
    // earlier values for a known one.
    if (!json.isNull("user")) {
        const ServerObject user = json.object("user");
        model.senderFriendId = user.integer("user_id");
        model.senderFriendCode = user.text("user_code");
        model.senderRank = user.integer("level");
        model.senderBounty = user.text("bounty", "0");
        model.senderLastPlaytTimestamp = user.time("accessed_at");
        if (!user.isNull("map_game_result")) {
            const ServerObject result = user.object("map_game_result");
            model.senderMapGameResultLeague = result.integer("league_number", -1);
            model.senderMapGameResultRank = result.integer("rank", -1);
        }
        // Tested for being an object, as the other reads need members to look into. A sender
        // without an alliance leaves both columns untouched.
        if (YAJL_IS_OBJECT(user.member("alliance"))) {
            const ServerObject alliance = user.object("alliance");
            model.allianceName = alliance.text("name");
            model.allianceRank = alliance.integer("vincla_alliance_rank_id");
        }
        // A user object may come without an id, and then there is nothing to file the character
        // under.
        if (!user.isNull("user_id")) {
            importSenderLeader(model.senderFriendId, user.member("user_character"));
        }
    }
    model.update();
    transaction.commit();
}

bool MessageModel::isDuplicated(yajl_val message) {
    const ServerObject json(message);
    litesql::Expr condition = MessageId == json.id("id");
    // A gift id of 0 is left out of the condition, because it would match the messages that carry
    // no gift. With a real id, a message under another number but with the same gift counts as a
    // duplicate.
    if (const uint64_t gift = json.id("gift_id")) {
        condition = std::move(condition) || GiftId == gift;
    }
    return litesql::select<Message>(std::move(condition)).isExist();
}

int MessageModel::getCount() {
    return findRows<Message>().count();
}

int MessageModel::getUnreadMailCount() {
    // Only ordinary gifts are counted here; important gifts are left to getImportantMessage().
    return findRows<MessageModel>(MessageType == MESSAGE_TYPE_GIFT && IsRead == false).count();
}

int MessageModel::getUnapprovedFriendRequestCount() {
    return findRows<MessageModel>(MessageType.in(kFriendRequests) && IsRead == false).count();
}

void MessageModel::setReadState(uint64_t messageId, bool isRead) {
    // The id 0 belongs to no message and is ignored, as is an id that isn't stored.
    if (messageId) {
        if (auto model = litesql::select<MessageModel>(MessageId == messageId).first()) {
            model->setReadState(isRead);
        }
    }
}

std::vector<MessageModel> MessageModel::getList(List list) {
    const bool isMails = list == List::Mails;
    std::vector<MessageModel> messages =
        findRows<MessageModel>(isMails ? MessageType.in(kMails) : MessageType.in(kFriendRequests))
            .orderByDescending(Id)
            .all();
    // Both sorts are stable, so the later one decides first: unread before read, then new requests
    // before old ones, then the higher row id first. Requests 5 (read, new), 4 (unread, new) and 3
    // (unread, old) end up as 4, 3, 5. For mails this first sort changes nothing, since none of
    // them is a friend request.
    std::ranges::stable_sort(messages, {}, &MessageModel::isOldFriendRequestMessage);
    std::ranges::stable_sort(messages, {},
                             [](const MessageModel& message) { return message.isRead.value(); });
    return messages;
}

std::optional<MessageModel> MessageModel::find(uint64_t messageId) {
    return findRows<MessageModel>(MessageId == messageId).first();
}

void MessageModel::protect(uint64_t messageId, bool isProtected) {
    // A message that isn't found is passed over silently.
    if (auto message = find(messageId)) {
        message->isProtected = isProtected;
        message->saveChange();
    }
}

void MessageModel::deleteRead(uint64_t messageId) {
    // An id of 0 means every deletable message. A given id is still checked, so an unread or
    // protected message survives a direct request.
    deleteAll(litesql::select<MessageModel>(messageId ? isDeletable() && MessageId == messageId
                                                      : isDeletable())
                  .all());
}

bool MessageModel::hasDeletable() {
    return findRows<MessageModel>(isDeletable()).isExist();
}

void MessageModel::deleteFriendRequest(int64_t requestId) {
    // Mails have the number 0, as has a request that came without one.
    deleteAll(litesql::select<MessageModel>(FriendRequestId == requestId &&
                                            MessageType.in(kFriendRequests))
                  .all());
}

void MessageModel::setReadState(bool isRead) {
    this->isRead = isRead;
    saveChange();
}

void MessageModel::saveChange() {
    // The change time is taken from the device's clock, not from the server.
    updateTimestamp = Clock::wallSeconds();
    try {
        update();
    } catch (const litesql::Except& error) {
        // A database error ends here. The caller isn't told, and the object keeps the changed
        // value although the row doesn't have it.
        logMessage(LogLevel::Error, "MessageModel", "%s", error.what());
    }
}

MessageModel::Age MessageModel::getReceiveTime(int64_t now) const {
    return Age::of(now - insertTimestamp->timeStamp());
}

MessageModel::Age MessageModel::Age::of(int64_t seconds) {
    // The limits belong to the smaller unit: 3600 seconds are 60 minutes and 3601 are 1 hour,
    // 86400 are 24 hours and 86401 are 1 day. A time in the future, possible when clocks differ,
    // gives 0 minutes.
    if (seconds <= kHour) {
        return {Age::Unit::Minutes, std::max<int64_t>(0, seconds) / 60};
    }
    return seconds <= kDay ? Age{Age::Unit::Hours, seconds / kHour}
                           : Age{Age::Unit::Days, seconds / kDay};
}

std::optional<MessageUserLeader> MessageModel::getLeaderCharacter() const {
    // Empty when the sender's character was never stored, for instance because the user object had
    // no id.
    return findRows<MessageUserLeader>(MessageUserLeader::FriendId == senderFriendId).first();
}

bool MessageModel::isNewMessage() const {
    // Strictly later, so a message that arrived in the very second of the last showing counts as
    // old.
    return insertTimestamp->timeStamp() > messageListLastShownTime();
}

bool MessageModel::isOldFriendRequestMessage() const {
    // Only friend requests can be old in this sense; a mail gives false whatever its age.
    return std::ranges::count(kFriendRequests, messageType.value()) && !isNewMessage();
}

bool MessageModel::isNewMessageAmongAll() {
    // Friend requests are left out and have their own check below, although both compare with the
    // same time.
    return findRows<Message>(InsertTimestamp > messageListLastShownTime() &&
                             MessageType.in({MESSAGE_TYPE_GIFT, MESSAGE_TYPE_IMPORTANT,
                                             MESSAGE_TYPE_IMPORTANT_GIFT}))
        .isExist();
}

bool MessageModel::isNewFriendMessageAmongAll() {
    return findRows<Message>(InsertTimestamp > messageListLastShownTime() &&
                             MessageType.in(kFriendRequests))
        .isExist();
}

int64_t MessageModel::messageListLastShownTime() {
    // The time is stored as text, so this must be able to parse what LTDateTime::toString() writes
    // in updateMessageListShownTime().
    return UtilityForDateTime::timeStrToSecond(kListShownTime());
}

void MessageModel::updateMessageListShownTime(int64_t time) {
    kListShownTime.set(LTDateTime(time).toString());
}

bool MessageModel::isImportantMessageExist() {
    // Asks through the full list, so that news which was passed over doesn't count.
    return !getImportantMessage().empty();
}

void MessageModel::passOverNews(uint64_t messageId) {
    // From now on getImportantMessage() leaves this message out, while its row stays unread.
    passedOver().ids.insert(messageId);
}

std::vector<MessageModel> MessageModel::getImportantMessage() {
    std::vector<MessageModel> messages =
        findRows<MessageModel>(
            MessageType.in({MESSAGE_TYPE_IMPORTANT, MESSAGE_TYPE_IMPORTANT_GIFT}) &&
            IsRead == false)
            .orderBy(MessageId)
            .all();
    // There may be more of them than a question to the database can name.
    std::erase_if(messages, [](const MessageModel& message) {
        // The filter runs on the loaded rows and keeps their order, lowest message id first.
        return passedOver().ids.contains(message.messageId.value());
    });
    return messages;
}

MessageModel::GIFT_TYPE MessageModel::giftTypeName2type(std::string_view name) {
    // Searches the same table that giftType2Name() indexes, so the two stay each other's inverse
    // for the real types.
    return codeOf(name, kGiftTypeNames, GIFT_TYPE_NONE, GIFT_TYPE_NONE);
}

std::string MessageModel::giftType2Name(GIFT_TYPE type) {
    // The check guards the table access. Codes from 1 to 35 have a name; 0, negative and larger
    // ones give an empty text.
    return type > 0 && type < std::ssize(kGiftTypeNames) ? kGiftTypeNames[type] : "";
}

std::vector<MessageModel::GIFT_TYPE> MessageModel::getGiftTypes() const {
    // Any other gift has exactly one type, its own. A group names its contents in groupTypes, a
    // JSON array, so ["money","dpoint"] yields two types.
    if (giftType != kGiftGroup) {
        return {giftTypeName2type(giftType.value())};
    }
    const JsonTree tree(groupTypes);
    std::vector<GIFT_TYPE> types;
    for (const yajl_val name : arrayItems(tree)) {
        // An element that isn't a text still takes its place as GIFT_TYPE_NONE, so the result has
        // as many entries as the array.
        types.push_back(YAJL_IS_STRING(name) ? giftTypeName2type(YAJL_GET_STRING(name))
                                             : GIFT_TYPE_NONE);
    }
    return types;
}

bool MessageModel::hasGift(GIFT_TYPE type) const {
    // Looks inside groups as well, so a group that contains money has the gift type money.
    return std::ranges::count(getGiftTypes(), type) > 0;
}

int MessageModel::getGiftCharacterCount() const {
    // A group brings its number of characters from the server, since its type names don't tell how
    // many there are. A single gift is either one character or none.
    if (giftType == kGiftGroup) {
        return static_cast<int>(characterCount);
    }
    return hasOwnType(GIFT_TYPE_USER_CHARACTER) || isImmersiveCharacter() ? 1 : 0;
}

bool MessageModel::canBulkReceivableGiftMessageType() const {
    return messageType == MESSAGE_TYPE_GIFT || messageType == MESSAGE_TYPE_IMPORTANT_GIFT;
}

bool MessageModel::canBulkReceiveGiftMessage() const {
    // The gift is judged by the message's own type name; what a group contains isn't looked at
    // here.
    return !isRead && canBulkReceivableGiftMessageType() &&
           canBulkReceiveGift(giftTypeName2type(giftType.value()));
}

bool MessageModel::canBulkReceiveGift(GIFT_TYPE type) {
    // These three types have to be taken one at a time; everything else may go into a bulk
    // request.
    return type != GIFT_TYPE_GACHA_TICKET && type != GIFT_TYPE_SERIAL_CAMPAIGN &&
           type != GIFT_TYPE_IMMERSIVE_ILLUST_CHARACTER;
}

bool MessageModel::isExpirationMessage(GIFT_TYPE type) {
    return type == GIFT_TYPE_LIMITED_GACHA_MEDAL;
}

bool MessageModel::isExpirationMessage(uint64_t messageId) {
    const auto model = findRows<MessageModel>(MessageId == messageId).first();
    // An id of 0 gives false even if a row with that number exists.
    return messageId && model && model->hasOwnType(GIFT_TYPE_LIMITED_GACHA_MEDAL);
}

bool MessageModel::hasUnreadExpirationMessage() {
    // The unread rows are loaded and tested one by one, because the decision is made by a method
    // and not by the query.
    const auto unread = findRows<MessageModel>(IsRead == false).all();
    return std::ranges::any_of(
        unread, [](const MessageModel& message) { return message.isExpirationMessage(); });
}

bool MessageModel::isNearingExpiration(int64_t expireAt, int64_t now) {
    const int64_t left = expireAt - now;
    // Covers the last 24 hours including the moment of expiry: 0 and 86399 seconds left count,
    // 86400 don't. Once the time has passed the result is false again.
    return left >= 0 && left < kDay;
}

bool MessageModel::hasExpired(int64_t now) const {
    // The moment of expiry already counts as expired, so at that second isNearingExpiration()
    // holds too. Whether the gift can expire at all isn't checked here.
    return now >= giftExpireAt->timeStamp();
}

void MessageModel::setGiftReceiveFailedByExpiredState(bool hasFailed) {
    // Saved with the message, so the failed attempt is still known when the row is loaded later.
    isGiftReceiveFailedByExpired = hasFailed;
    saveChange();
}
