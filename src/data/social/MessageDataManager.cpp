/*
 * Fetches the player's messages page by page, stores the new ones while there is room, and then
 * reports the ids to the server. Both sync methods run the same Delivery and differ in how much
 * room they give, which messages they take and how errors are handled. The object keeps itself
 * alive through the callbacks of its calls, and its room and list of ids carry over from page to
 * page.
 */
#include "data/social/MessageDataManager.h"

#include "db/models/user/MessageModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"
#include "net/http/TellServer.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

// Friend requests and other messages each have this room.
constexpr int kCapacity = KorvelCommon::m_max_message_capacity;
// No more is fetched than would make this many.
constexpr int kMostStored = 2 * KorvelCommon::m_max_message_receive_capacity;
// Lets important messages in even when the inbox holds kMostStored.
constexpr int kExtraForImportant = 10;

bool isImportant(int64_t type) {
    return type == MessageModel::MESSAGE_TYPE_IMPORTANT ||
           type == MessageModel::MESSAGE_TYPE_IMPORTANT_GIFT;
}

// One page after the other, since the inbox may be full before the last. Then the server hears what
// has arrived.
class Delivery : public std::enable_shared_from_this<Delivery> {
public:
    // The room is the number of messages that may still be inserted; it can be zero or negative,
    // and then none is taken.
    Delivery(RZHttpAgent& agent, int room, bool isImportantOnly, AsyncCallback done)
        : m_agent(agent),
          m_room(room),
          m_isImportantOnly(isImportantOnly),
          m_done(inOneBracket(agent, std::move(done))) {}

    void fetch(int page) {
        // Both callbacks hold the object, as nobody else does once deliver() has returned. It must
        // therefore be owned by a shared_ptr.
        const auto read = [self = shared_from_this(), page](yajl_val reply) {
            self->take(ServerObject(reply), page);
        };
        // Who has to read news can't go on without them; he may give it up.
        const auto handling =
            m_isImportantOnly ? HTTPERROR_HANDLING_SELECT : HTTPERROR_HANDLING_RETRY;
        // For ordinary messages a server error only gives a notice, while a failed communication
        // can be retried.
        callServer(m_agent,
                   {.path = "/messagings.json?page=" + std::to_string(page),
                    .errorHandling = m_isImportantOnly ? handling : HTTPERROR_HANDLING_NOTICE,
                    .communicationHandling = handling,
                    .checksWebStoreSession = true},
                   read, [self = shared_from_this(), page](RZHttpAgent&, ASYNC_RESULT result) {
                       self->goOn(page, result);
                   });
    }

private:
    void take(const ServerObject& reply, int page) {
        for (const yajl_val entry : reply.items("messagings")) {
            const ServerObject message(entry);
            const uint64_t id = message.id("id");
            // Tested before each entry, so the rest of the page is neither stored nor reported.
            // With room for 2 and a stored A before new B, C and D, A to C are reported and D
            // waits.
            if (m_room <= 0) {
                break;
            }
            // A message without a type counts as -1 and so is not important.
            if (id == 0 || (m_isImportantOnly && !isImportant(message.integer("type", -1)))) {
                continue;
            }
            // Noted before the test for duplicates: a message that is here already is reported
            // again, in case the server missed it the last time.
            m_seen.push_back(id);
            if (!MessageModel::isDuplicated(entry)) {
                MessageModel::updateOrInsertFromJson(entry);
                --m_room;
            }
        }
        // Runs even when the inbox is full. Deleting doesn't add to m_room, which was measured at
        // the start.
        for (const yajl_val gift : reply.items("delete_gift_ids")) {
            if (YAJL_IS_INTEGER(gift)) {
                litesql::deleteFrom<MessageModel>(MessageModel::GiftId == YAJL_GET_INTEGER(gift));
            }
        }
        // With page_total 3, pages 1 and 2 lead on and 3 is the last.
        m_hasMore = m_room > 0 && page < reply.integer("page_total");
    }

    void goOn(int page, ASYNC_RESULT result) {
        // Relies on take() having set m_hasMore for this page. After a failure nothing is
        // reported, but the messages of earlier pages stay stored.
        if (result != ASYNC_RESULT_SUCCESS || (!m_hasMore && m_seen.empty())) {
            m_done(m_agent, result);
        } else if (m_hasMore) {
            fetch(page + 1);
        } else {
            const std::string ids = rizud::alt_json::writeIds(m_seen);
            // The messages are here, whether or not the server hears of it.
            tellServer(m_agent,
                       {.path = "/messagings/received.json",
                        .body = jsonObject({JsonMember::json("messaging_ids", ids)})},
                       [done = m_done](RZHttpAgent& same, ASYNC_RESULT) {
                           done(same, ASYNC_RESULT_SUCCESS);
                       });
        }
    }

    RZHttpAgent& m_agent;
    int m_room;
    const bool m_isImportantOnly;
    const AsyncCallback m_done;
    std::vector<uint64_t> m_seen;
    bool m_hasMore = false;
};

void deliver(RZHttpAgent& agent, int room, bool isImportantOnly, AsyncCallback done) {
    // Pages count from 1.
    std::make_shared<Delivery>(agent, room, isImportantOnly, std::move(done))->fetch(1);
}

}  // namespace

void MessageDataManager::syncMessages(RZHttpAgent& agent, AsyncCallback done) {
    deliver(agent, kMostStored - MessageModel::getCount(), false, std::move(done));
}

void MessageDataManager::syncImportantMessages(RZHttpAgent& agent, AsyncCallback done) {
    // With the inbox exactly at kMostStored, the room is 10.
    deliver(agent, kMostStored - MessageModel::getCount() + kExtraForImportant, true,
            std::move(done));
}

bool MessageDataManager::isMessageBoxFull() {
    const int requests = MessageModel::getUnapprovedFriendRequestCount();
    // The count includes the requests, so they are subtracted to measure the other messages alone.
    // Exactly kCapacity of either is not yet full; one more is.
    return requests > kCapacity || MessageModel::getCount() - requests > kCapacity;
}
