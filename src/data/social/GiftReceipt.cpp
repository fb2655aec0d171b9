/*
 * Takes in gifts from the player's messages: a single one, one by code, or many at once. Each way
 * makes a shared Outcome, which the reader of the reply or the judge of the error fills in and
 * which handOver gives to "done". Where a reply brings gifts, they are credited first, then the
 * messages are marked as read, and then the bonuses are taken. Since handOver takes back a receipt
 * when the call fails after all, callers can go by Outcome::end alone.
 */
#include "data/social/GiftReceipt.h"

#include <algorithm>
#include <memory>

#include "data/character/CharacterDataManager.h"
#include "data/errand/BonusResults.h"
#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "db/models/RZAppConfig.h"
#include "db/models/Rows.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/core/Log.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"
#include "litesql/Errors.h"
#include "litesql/Transaction.h"
#include "net/http/HttpStatus.h"
#include "text/RZLanguage.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

using GiftReceipt::Gift;
using GiftReceipt::Outcome;
using End = Outcome::End;

// When a gift has members of several types, the first type says what it is.
MessageModel::GIFT_TYPE findType(const ServerObject& members) {
    // Tries the codes upward until one has no name. They must therefore follow each other without
    // a gap, or the types behind it would never be found.
    for (int code = MessageModel::GIFT_TYPE_USER_CHARACTER;; ++code) {
        const auto type = static_cast<MessageModel::GIFT_TYPE>(code);
        const std::string name = MessageModel::giftType2Name(type);
        if (name.empty()) {
            return MessageModel::GIFT_TYPE_NONE;
        }
        if (YAJL_IS_OBJECT(members.member(name.c_str()))) {
            return type;
        }
    }
}

Gift credit(yajl_val entry) {
    const ServerObject members(entry);
    const MessageModel::GIFT_TYPE type = findType(members);
    const std::string name = MessageModel::giftType2Name(type);
    const yajl_val value = members.member(name.c_str());
    const ServerObject gift(value);
    // A quantity below 1 is told as 1.
    Gift taken{type, gift.integer("content_id"),
               std::max(static_cast<int>(gift.integer("quantity")), 1)};
    if (type == MessageModel::GIFT_TYPE_USER_CHARACTER) {
        if (!UserCharacterModel::getImmersiveIllustCharacterIds(
                 gift.text("immersive_illust_character_ids_json"))
                 .empty()) {
            // Changes only what the player is told; creditAsset below still gets the name under
            // which the gift was found.
            taken.type = MessageModel::GIFT_TYPE_IMMERSIVE_ILLUST_CHARACTER;
        }
        // For characters the id stands in a member of its own, which replaces the content id read
        // above.
        taken.contentId = gift.integer("character_id");
        taken.quantity = std::max(CharacterDataManager::getIncreasedQuantity(value), 1);
    }
    creditAsset(name, value);
    return taken;
}

void creditAll(const ServerObject& reply, const char* name, std::vector<Gift>& gifts) {
    for (const yajl_val entry : reply.items(name)) {
        const Gift gift = credit(entry);
        // The gift has been credited by now in any case. This decides only whether it is listed,
        // so the list may be shorter than what the player got.
        if (MessageModel::canBulkReceiveGift(gift.type) &&
            gift.type != MessageModel::GIFT_TYPE_NONE) {
            gifts.push_back(gift);
        }
    }
}

// Whoever asks for what is gone can only begin anew: an earlier try may have taken it.
std::optional<ASYNC_RESULT> judgeGone(const RZHttpError& error) {
    return error.getStatusCode() == HTTP_STATUS_GONE ? std::nullopt
                                                     : std::optional(ASYNC_RESULT_FAILURE);
}

using OutcomeHolder = std::shared_ptr<Outcome>;

// CodeRefused and Maintenance outlast a failure, since the judges set them for just that case.
// Only an end that claims a receipt is replaced by an empty outcome.
AsyncCallback handOver(const OutcomeHolder& outcome, GiftReceipt::Done done) {
    return [outcome, done = std::move(done)](RZHttpAgent& agent, ASYNC_RESULT result) {
        // What was read may still have failed to be stored.
        if (result != ASYNC_RESULT_SUCCESS &&
            (outcome->end == End::Received || outcome->end == End::Expired)) {
            *outcome = {};
        }
        done(agent, *outcome);
    };
}

void markRead(const std::vector<uint64_t>& mails) {
    for (const uint64_t id : mails) {
        MessageModel::setReadState(id, true);
    }
}

void markGiftsRead(const std::vector<uint64_t>& gifts) {
    // The server names gifts, not messages, so the messages are looked up by gift, and each one
    // that holds such a gift is marked.
    for (MessageModel& mail : litesql::select<MessageModel>(MessageModel::GiftId.in(gifts)).all()) {
        mail.setReadState(true);
    }
}

std::vector<uint64_t> readGiftIds(const ServerObject& reply, const char* name) {
    std::vector<uint64_t> ids;
    for (const int64_t id : rizud::alt_json::readIds(reply.member(name))) {
        // 0 stands for a message without a gift; let through, it would make markGiftsRead mark
        // such messages too.
        if (id != 0) {
            ids.push_back(static_cast<uint64_t>(id));
        }
    }
    return ids;
}

}  // namespace

bool Outcome::hasJewels() const {
    return std::ranges::count(gifts, MessageModel::GIFT_TYPE_MAGIC_STONE, &Gift::type) > 0;
}

// ---- one ----------------------------------------------------------------------------------------

void GiftReceipt::receive(RZHttpAgent& agent, uint64_t messageId, Done done) {
    const auto mail = MessageModel::find(messageId);
    const auto outcome = std::make_shared<Outcome>();
    // There is nothing to ask the server for, so "done" gets the untouched outcome, and that
    // before receive returns.
    if (!mail || mail->giftId == uint64_t{0}) {
        done(agent, *outcome);
        return;
    }
    const auto read = [outcome, messageId](const JsonTree& reply) {
        // Looked up anew, as the message may have changed or gone while the reply was under way.
        // The gifts are credited even without it.
        auto message = MessageModel::find(messageId);
        creditAll(ServerObject(reply), "gifts", outcome->gifts);
        // An empty list alone doesn't mean expired: the stored message must be an expiration
        // message as well. Otherwise the end is Received, with no gifts.
        const bool hasExpired =
            ServerObject(reply).items("gifts").empty() && message && message->isExpirationMessage();
        if (message) {
            message->setReadState(true);
            if (hasExpired) {
                message->setGiftReceiveFailedByExpiredState(true);
            }
        }
        outcome->bonuses = takeGifts(reply);
        outcome->received = 1;
        outcome->end = hasExpired ? End::Expired : End::Received;
        return ASYNC_RESULT_SUCCESS;
    };
    const auto judge = [messageId](const RZHttpError& error) {
        if (error.getStatusCode() == HTTP_STATUS_GONE) {
            // Nothing was credited here, but the server no longer has the gift. Left unread, the
            // message could be picked by chooseAll again and again.
            MessageModel::setReadState(messageId, true);
        }
        return judgeGone(error);
    };
    callServerForGifts(agent,
                       {.path = "/gifts/" + std::to_string(mail->giftId.value()) + "/receive.json",
                        .body = "",
                        .checksWebStoreSession = true,
                        .judge = judge},
                       read, handOver(outcome, std::move(done)));
}

void GiftReceipt::useCode(RZHttpAgent& agent, const std::string& code, uint64_t messageId,
                          Done done) {
    const auto outcome = std::make_shared<Outcome>();
    // The reply isn't searched for gifts, so the outcome tells only that the code was taken.
    const auto read = [outcome, messageId](const JsonTree&) {
        MessageModel::setReadState(messageId, true);
        outcome->end = End::Received;
        return ASYNC_RESULT_SUCCESS;
    };
    const auto judge = [outcome, messageId](const RZHttpError& error) {
        if (error.getStatusCode() == HTTP_STATUS_GONE) {
            MessageModel::setReadState(messageId, true);
        } else if (error.getStatusCode() == HTTP_STATUS_WRONG) {
            // The call still counts as failed, but handOver keeps this end, so the caller can tell
            // a refused code from a broken connection.
            outcome->end = End::CodeRefused;
        }
        return judgeGone(error);
    };
    callServer(agent,
               {.path = "/serial_campaigns/use.json",
                .body = jsonObject({{"code", code}}),
                .checksWebStoreSession = true,
                .needsReply = false,
                .judge = judge},
               ReplyReader(read), handOver(outcome, std::move(done)));
}

// ---- many ---------------------------------------------------------------------------------------

int GiftReceipt::getMostAtOnce() {
    // At least 1, so that a configured 0 can't bring receiving to a halt.
    return std::max(RZAppConfig::getInstance().maxBulkReceiveGift, 1);
}

GiftReceipt::Choice GiftReceipt::chooseAll() {
    Choice choice;
    for (const MessageModel& mail :
         findRows<MessageModel>(MessageModel::IsRead == false).orderBy(MessageModel::Id).all()) {
        // Sorted out here and not by the query, so a limit in the query would also count messages
        // that are passed over.
        if (!mail.canBulkReceiveGiftMessage()) {
            continue;
        }
        mail.giftId == uint64_t{0} ? choice.mailsWithoutGift.push_back(mail.messageId)
                                   : choice.giftIds.push_back(mail.giftId);
        // Checked after adding, which is enough because the limit is at least 1.
        if (choice.size() >= static_cast<size_t>(getMostAtOnce())) {
            break;
        }
    }
    return choice;
}

void GiftReceipt::receiveAll(RZHttpAgent& agent, const Choice& choice, Done done) {
    const auto outcome = std::make_shared<Outcome>();
    // Without gifts no request is needed: the messages are only marked as read, on the device.
    if (choice.giftIds.empty()) {
        try {
            // All or none: if marking one fails, the transaction isn't committed, and the outcome
            // stays as it was made.
            litesql::Transaction transaction(MessageModel::Database::current.get());
            markRead(choice.mailsWithoutGift);
            transaction.commit();
            // Filled in only after the commit, so that a failed one isn't reported as received.
            outcome->received = static_cast<int>(choice.size());
            outcome->end = End::Received;
        } catch (const litesql::Except& fault) {
            logMessage(LogLevel::Error, "GiftReceipt", "%s", fault.what());
        }
        done(agent, *outcome);
        return;
    }
    // Takes a copy of the choice, since the caller's own may be gone when the reply comes.
    const auto read = [outcome, choice](const JsonTree& json) {
        const ServerObject reply(json);
        creditAll(reply, "receiving_success_gifts", outcome->gifts);
        const auto taken = readGiftIds(reply, "receiving_success_gift_ids");
        // Only what the server confirms is marked. Gifts that failed stay unread, and chooseAll
        // can find them again.
        markGiftsRead(taken);
        markRead(choice.mailsWithoutGift);
        outcome->bonuses = takeGifts(json);
        // Counts confirmed ids, not listed gifts: 3 ids and 2 messages without a gift make 5, even
        // if creditAll listed fewer.
        outcome->received = static_cast<int>(taken.size() + choice.mailsWithoutGift.size());
        outcome->failed = static_cast<int>(readGiftIds(reply, "receiving_failure_gift_ids").size());
        outcome->end = End::Received;
        return ASYNC_RESULT_SUCCESS;
    };
    const auto judge = [outcome](const RZHttpError& error) {
        if (error.getStatusCode() == HTTP_STATUS_CLOSED) {
            const ErrorReply reply = RZHttpAgent::parseErrorResponse(error);
            outcome->end = End::Maintenance;
            const std::string& own = reply.translations[RZLanguage::getCurrentLanguage()];
            // The general text steps in where the reply has none in the player's language.
            outcome->message = own.empty() ? reply.message : own;
            // A status of 503 with a reply code of 12, for instance, would read "503(12)".
            outcome->code =
                std::to_string(error.getStatusCode()) + "(" + std::to_string(reply.code) + ")";
        }
        // For a closed server this gives a failure, which handOver passes on with the Maintenance
        // end, its message and its code intact.
        return judgeGone(error);
    };
    callServerForGifts(
        agent,
        {.path = "/gifts/bulk_receive",
         .body =
             jsonObject({JsonMember::json("gift_ids", rizud::alt_json::writeIds(choice.giftIds))}),
         .statusHandling = {{HTTP_STATUS_CLOSED, HTTPERROR_HANDLING_CALLBACK}},
         .checksWebStoreSession = true,
         .judge = judge},
        read, handOver(outcome, std::move(done)));
}
