/*
 * Keeps what the server says of invitations in one shared object and sends the player's requests
 * about them. sync fills the flags and counts that the getters read. Somebody new first confirms a
 * code or a request, which stores the inviter, and then accepts, which starts the friend errands
 * and brings gifts. For the inviting side, fetch reads the invitees and stores their ids, and
 * later syncs compare against these to notice new ones. Replies change the members before the
 * caller's callback hears of the result.
 */
#include "data/social/Invitations.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "data/errand/ErrandBook.h"
#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "data/social/FriendRequests.h"
#include "data/social/StatusCall.h"
#include "db/models/StoredValue.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "text/common.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using rizud::alt_json::readIds;

namespace {

// Names both the stored value and the member inside its JSON, so storeSeen and sync have to use
// the same one.
constexpr const char* kSeenKey = "invitee_user_ids_key";
const StoredValue<std::string> kSeen(kSeenKey);

// Replaces the whole list; ids from earlier calls aren't merged in.
void storeSeen(const std::vector<int64_t>& ids) {
    kSeen.set(jsonObject({JsonMember::json(kSeenKey, rizud::alt_json::writeIds(ids))}));
}

Invitee readInvitee(yajl_val entry) {
    // Progress, status and the cheer flag lie in the entry itself, the player's own data one level
    // deeper.
    const ServerObject json(entry);
    const ServerObject user = json.object("invitee_user");
    return {.userId = user.integer("id"),
            .nickname = user.text("nickname"),
            .level = static_cast<int>(user.integer("level", 1)),
            .lastPlay = user.time("accessed_at"),
            .characterId = static_cast<int>(user.integer("character_id")),
            .progress = static_cast<int>(json.integer("friend_mission_progress")),
            .state = static_cast<Invitee::State>(json.integer("friend_mission_status")),
            .canBeCheered = json.flag("cheerable")};
}

// The state is cast from the server's number unchecked, so it can be one without a name. A status
// of 2, for example, keeps the invitee out of the overview.
bool isKnown(const Invitee& invitee) {
    return invitee.state == Invitee::State::Invited || invitee.state == Invitee::State::Busy ||
           invitee.state == Invitee::State::Done;
}

// Without a word on how it went, it went well.
std::optional<Refusal> readRefusal(const JsonTree& reply) {
    const ServerObject json(reply);
    return json.text("status", "ok") == "ok"
               ? std::nullopt
               : std::optional(Refusal{rzresource::common::ERROR_STR, json.text("error_message")});
}

}  // namespace

Invitations& Invitations::getInstance() {
    static Invitations invitations;
    return invitations;
}

// Puts the members back to their initial values. The stored list of seen ids isn't touched here.
void Invitations::empty() {
    m_isOpen = true;
    m_hasFriendErrands = m_hasNewInvitee = false;
    m_codeEndsAt = m_requestExpiresAt = m_invitationId = 0;
    forgetInviter();
    m_cheerable = m_freePlaces = 0;
}

void Invitations::sync(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [this](yajl_val reply) {
        const ServerObject info(reply);
        m_isOpen = info.flag("enabled", true);
        m_hasFriendErrands = info.flag("friend_mission_doing");
        m_codeEndsAt = info.integer("invitation_code_input_end_at");
        m_requestExpiresAt = info.integer("invite_request_expire_at");
        // Without such an object the inviter known so far stays, such as one that askWho has
        // stored.
        if (YAJL_IS_OBJECT(info.member("invite_user"))) {
            m_inviterCode = info.object("invite_user").text("code");
            m_inviterName = info.object("invite_user").text("nickname");
        }
        // Only whether somebody waits is known here, not how many; fetch puts in the real number.
        m_cheerable = info.flag("invitee_users_cheerable") ? 1 : 0;
        m_freePlaces = static_cast<int>(info.integer("free_invitee_count"));
        // With 3 and 8 stored, a reply of 3, 8 and 11 means a new invitee. Without a readable
        // stored list the flag keeps its value.
        if (const JsonTree stored(kSeen()); stored) {
            const auto seen = readIds(ServerObject(stored).member(kSeenKey));
            m_hasNewInvitee =
                std::ranges::any_of(readIds(info.member("invitee_user_ids")),
                                    [&seen](int64_t id) { return !std::ranges::count(seen, id); });
        }
        ErrandBook::getInstance().outdate();
    };
    callServer(agent, {.path = "/invitations/info", .batchTag = batchTag}, read, std::move(done));
}

void Invitations::endFriendErrands() {
    // Only the change from true to false outdates the errands; calling it again does nothing.
    if (std::exchange(m_hasFriendErrands, false)) {
        ErrandBook::getInstance().outdate();
    }
}

// ---- for somebody new ---------------------------------------------------------------------------

bool Invitations::mayEnterCode() const {
    // A confirmed code closes this too, since askWho stores the inviter's code. forgetInviter
    // opens it again while time is left.
    return m_isOpen && !m_hasFriendErrands && m_inviterCode.empty() && getSecondsToEnter() > 0;
}

int64_t Invitations::getSecondsToEnter() const {
    // Never negative: with an end at 1000 and the clock at 1200 it gives 0, as it does when no end
    // is set.
    return std::max<int64_t>(0, m_codeEndsAt - Clock::wallSeconds());
}

void Invitations::forgetInviter() {
    m_inviterCode.clear();
    m_inviterName.clear();
}

bool Invitations::isInvited() const {
    // An expiry of 0 means no request, as the clock is long past it.
    return Clock::wallSeconds() < m_requestExpiresAt;
}

void Invitations::askWho(const ServerCall& call, RZHttpAgent& agent, InviterCallback done) {
    // Shared by the two callbacks below: read fills it, and the last one hands it on after read
    // has gone.
    const auto inviter = std::make_shared<std::optional<FriendData>>();
    const auto read = [this, inviter](const JsonTree& reply) {
        const ServerObject json(reply);
        *inviter = FriendRequests::findPlayer(json.member("user"));
        // An unreadable player counts as a failure and leaves the stored inviter and invitation id
        // as they were.
        if (!*inviter) {
            return ASYNC_RESULT_FAILURE;
        }
        m_inviterCode = (*inviter)->userCode;
        m_inviterName = (*inviter)->nickname;
        // acceptRequest sends this back to the server.
        m_invitationId = json.integer("user_invitation_user_id");
        return ASYNC_RESULT_SUCCESS;
    };
    callRefusable(agent, call, readRefusal, read,
                  [inviter, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                      // Empty unless read has found a player, so the caller has to look at the
                      // result first.
                      done(same, result, *inviter);
                  });
}

void Invitations::confirm(const std::string& code, RZHttpAgent& agent, InviterCallback done) {
    askWho({.path = "/invitations/confirm", .body = jsonObject({{"invitation_code", code}})}, agent,
           std::move(done));
}

void Invitations::confirmRequest(RZHttpAgent& agent, InviterCallback done) {
    askWho({.path = "/invitations/confirm_request"}, agent, std::move(done));
}

void Invitations::take(const ServerCall& call, RZHttpAgent& agent, AcceptCallback done) {
    const auto gifts = std::make_shared<std::vector<QuestResult::Bonus>>();
    const auto read = [this, gifts](const JsonTree& reply) {
        // Set from the accepted reply at once, without waiting for the next sync. Clearing the
        // expiry likewise makes isInvited false straight away.
        m_hasFriendErrands = true;
        m_requestExpiresAt = 0;
        ErrandBook::getInstance().outdate();
        *gifts = takeGifts(reply);
        return ASYNC_RESULT_SUCCESS;
    };
    callRefusableForGifts(agent, call, readRefusal, read,
                          [gifts, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                              // An empty list if the reply never got as far as read.
                              done(same, result, *gifts);
                          });
}

void Invitations::accept(const std::string& code, RZHttpAgent& agent, AcceptCallback done) {
    take({.path = "/invitations/accept", .body = jsonObject({{"invitation_code", code}})}, agent,
         std::move(done));
}

// Needs a confirmRequest before it, which stores the id sent here.
void Invitations::acceptRequest(RZHttpAgent& agent, AcceptCallback done) {
    take({.path = "/invitations/accept_request",
          .body = jsonObject({{"user_invitation_user_id", m_invitationId}})},
         agent, std::move(done));
}

// ---- whom he has brought ------------------------------------------------------------------------

void Invitations::fetch(RZHttpAgent& agent, OverviewCallback done) {
    const auto overview = std::make_shared<Overview>();
    const auto read = [this, overview](yajl_val reply) {
        const ServerObject json(reply);
        overview->code = json.text("invitation_code");
        m_freePlaces = overview->freePlaces = static_cast<int>(json.integer("free_invitee_count"));
        std::vector<int64_t> ids;
        for (const yajl_val entry : json.items("user_invitation_users")) {
            const Invitee invitee = readInvitee(entry);
            // Collected before the filter, so that invitees left out of the overview count as seen
            // too. Otherwise sync would report them as new each time the server lists their ids.
            ids.push_back(invitee.userId);
            if (isKnown(invitee)) {
                overview->invitees.push_back(invitee);
            }
        }
        storeSeen(ids);
        m_hasNewInvitee = false;
        // Counts only the invitees in the overview, and replaces the 0 or 1 that sync has set.
        m_cheerable =
            static_cast<int>(std::ranges::count(overview->invitees, true, &Invitee::canBeCheered));
    };
    callServer(agent, {.path = "/invitations"}, read,
               [overview, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                   done(same, result, *overview);
               });
}

// Reads nothing from the reply: if the server doesn't refuse, the request has succeeded.
void Invitations::inviteInGame(RZHttpAgent& agent, AsyncCallback done) {
    callRefusable(
        agent, {.path = "/invitations/create_request"}, readRefusal,
        [](const JsonTree&) { return ASYNC_RESULT_SUCCESS; }, std::move(done));
}

void Invitations::cheer(int64_t userId, RZHttpAgent& agent, AsyncCallback done) {
    callRefusable(
        agent, {.path = "/invitations/cheer", .body = jsonObject({{"invitee_user_id", userId}})},
        readRefusal,
        [this](const JsonTree&) {
            // Counts down here to spare another fetch: 3 waiting become 2. The lower bound keeps a
            // cheer at a count of 0 from making it negative.
            m_cheerable = std::max(0, m_cheerable - 1);
            return ASYNC_RESULT_SUCCESS;
        },
        std::move(done));
}
