/*
 * Builds the server calls around alliances, reads their replies into plain values and hands these
 * to the caller's callback. Fetching goes through fetchValue, plain actions through send, and join
 * has a path of its own because its reply knows three outcomes. Where a reply concerns the
 * player's own alliance, UserAllianceDataManager is updated while the reply is read. A change of
 * the texts also stores its time, from which getMinutesToChange works out the wait.
 */
#include "data/social/AllianceRequests.h"

#include <algorithm>
#include <memory>

#include "data/social/StatusCall.h"
#include "data/social/UserAllianceDataManager.h"
#include "data/user/Login.h"
#include "db/models/StoredValue.h"
#include "framework/core/Clock.h"
#include "framework/core/UrlEncode.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"
#include "text/common.h"

using rizud::alt_json::jsonObject;

namespace {

// A JSON object with the time of the last change and the alliance it was made in; change writes it
// and getMinutesToChange reads it.
const StoredValue<std::string> kLastChange("alliance_last_update_alliance_information_time", {},
                                           Store::Main);

UserAllianceDataManager& own() {
    return UserAllianceDataManager::getInstance();
}

// Sends something whose reply says whether it was done.
void send(const std::string& path, const std::string& body, RZHttpAgent& agent, AsyncCallback done,
          std::function<void()> agreed = {}) {
    // An empty std::function throws when called, so actions without a follow-up need this test.
    const auto read = [agreed = std::move(agreed)](const JsonTree&) {
        if (agreed) {
            agreed();
        }
        return ASYNC_RESULT_SUCCESS;
    };
    callWithStatus(agent, {.path = path, .body = body}, read, std::move(done));
}

// Hands out what the reply has brought.
template <class Value, class Read, class Done>
void fetchValue(RZHttpAgent& agent, const ServerCall& call, Read read, Done done) {
    // The reader and the final callback run after this function has returned, so they share the
    // value. It is moved out at the end and can be handed over just once; after a failure the
    // caller gets whatever the reader had filled in by then, often the empty start value.
    const auto value = std::make_shared<Value>();
    callServer(agent, call, ReplyReader([value, read = std::move(read)](const JsonTree& reply) {
                   return read(reply, *value) ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE;
               }),
               [value, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                   done(same, result, std::move(*value));
               });
}

// Lists can be asked for again at once.
ServerCall listCall(const std::string& path) {
    return {.path = path,
            .errorHandling = HTTPERROR_HANDLING_SELECT,
            .statusHandling = {{HTTP_STATUS_GONE, HTTPERROR_HANDLING_NOTICE},
                               {HTTP_STATUS_CLOSED, HTTPERROR_HANDLING_NOTICE}},
            .communicationHandling = HTTPERROR_HANDLING_SELECT};
}

std::string positionAfter(AllianceRequests::Order order, const AllianceLine& last) {
    using Order = AllianceRequests::Order;
    // The next page starts after the values that the list is sorted by; the id tells apart
    // alliances that agree in them. By members, a last line with 8 members, bounty time 500 and id
    // 42 gives "&member_count=8&total_bounty_updated_at=500&alliance_id=42".
    const std::string id = "&alliance_id=" + std::to_string(last.data.id);
    switch (order) {
    case Order::Founding: return "&created_at=" + std::to_string(last.createdAt);
    case Order::LatestChange: return "&info_updated_at=" + std::to_string(last.textsUpdatedAt) + id;
    default:
        return "&member_count=" + std::to_string(last.memberCount) +
               "&total_bounty_updated_at=" + std::to_string(last.bountyUpdatedAt) + id;
    }
}

}  // namespace

void AllianceRequests::fetch(int64_t allianceId, RZHttpAgent& agent, AllianceCallback done) {
    const auto read = [allianceId](const JsonTree& reply, std::optional<Alliance>& alliance) {
        alliance = Alliance::read(reply);
        // Compares with the id that was asked for. Another alliance's request time mustn't
        // overwrite that of the player's own.
        if (alliance && allianceId == own().getAllianceId()) {
            own().setLatestRequestAppliedAt(alliance->latestRequestAt);
        }
        // A reply that tells of no alliance ends as a failure, so a success comes with a value.
        return alliance.has_value();
    };
    fetchValue<std::optional<Alliance>>(agent, {.path = "/alliances/" + std::to_string(allianceId)},
                                        read, std::move(done));
}

void AllianceRequests::fetchList(const Search& search, const AllianceLine* last, RZHttpAgent& agent,
                                 PageCallback done) {
    // The enum's numbers go to the server as they are, so they can't be renumbered here alone.
    std::string path = "/alliances?order_type=" + std::to_string(static_cast<int>(search.order));
    // The name wins when both are set. Both are encoded, since a sign such as "&" in them would
    // start a new parameter.
    if (!search.name.empty()) {
        path += "&name=" + urlEncode(search.name);
    } else if (!search.userCode.empty()) {
        path += "&user_code=" + urlEncode(search.userCode);
    }
    if (last) {
        path += positionAfter(search.order, *last);
    }
    const auto read = [](const JsonTree& reply, Page& page) {
        const ServerObject json(reply);
        for (const yajl_val line : json.items("alliances")) {
            page.lines.push_back(AllianceLine::read(line));
        }
        // Anything but an object, such as null, leaves "requested" empty.
        if (const yajl_val asked = json.member("requested_alliance"); YAJL_IS_OBJECT(asked)) {
            page.requested = AllianceLine::read(asked);
        }
        // A page without lines is a success too; that is how the end of the list looks.
        return true;
    };
    fetchValue<Page>(agent, listCall(path), read, std::move(done));
}

// ---- members ------------------------------------------------------------------------------------

AllianceRole AllianceRequests::Members::getOwnRole() const {
    // Looks among the members only, so an applicant gets None.
    const auto self = std::ranges::find_if(members, &AllianceMember::isSelf);
    return self == members.end() ? AllianceRole::None : self->role;
}

void AllianceRequests::fetchMembers(int64_t allianceId, RZHttpAgent& agent, MembersCallback done) {
    const auto read = [allianceId](const JsonTree& reply, Members& list) {
        const ServerObject json(reply);
        for (const yajl_val member : json.items("members")) {
            list.members.push_back(AllianceMember::read(member));
        }
        // Applicants are read like members, but their id is that of the request, which is what
        // accept and refuse take; setRole and remove take a member's.
        for (const yajl_val applicant : json.items("requests")) {
            list.applicants.push_back(AllianceMember::read(applicant));
        }
        if (allianceId == own().getAllianceId()) {
            own().setLatestRequestAppliedAt(json.integer("latest_request_applied_at"));
        }
        return true;
    };
    fetchValue<Members>(agent, listCall("/alliances/" + std::to_string(allianceId) + "/members"),
                        read, std::move(done));
}

void AllianceRequests::fetchMembersInRaid(RZHttpAgent& agent, MembersCallback done) {
    const auto read = [](const JsonTree& reply, Members& list) {
        for (const yajl_val member : ServerObject(reply).items("members")) {
            list.members.push_back(AllianceMember::read(member));
        }
        // A place depends on the points of the others, so all members must have been read before.
        placeByRaidPoints(list.members);
        return true;
    };
    fetchValue<Members>(agent, listCall("/vincla_battle_events/alliance_members"), read,
                        std::move(done));
}

void AllianceRequests::fetchMembersInArenaEvent(RZHttpAgent& agent, MembersCallback done) {
    const auto read = [](const JsonTree& reply, Members& list) {
        for (const yajl_val member : ServerObject(reply).items("members")) {
            list.members.push_back(AllianceMember::readOfEvent(member));
        }
        // This also sorts, so the caller gets the list in the order of the scores and not in that
        // of the reply.
        placeByScore(list.members);
        return true;
    };
    fetchValue<Members>(agent, listCall("/assault_rumble_event/alliance/members"), read,
                        std::move(done));
}

// ---- coming and going ---------------------------------------------------------------------------

void AllianceRequests::join(int64_t allianceId, RZHttpAgent& agent, JoinCallback done) {
    // Stays No through refusals and failed calls, so the final callback can pass it on in every
    // case.
    const auto joined = std::make_shared<Joined>(Joined::No);
    // Status "ng" is a refusal, shown with the server's own words; any other status yields nothing
    // here and is left to the reader below.
    const auto readRefusal = [](const JsonTree& reply) {
        const ServerObject json(reply);
        return json.text("status") == "ng" ? std::optional(Refusal{rzresource::common::ERROR_STR,
                                                                   json.text("error_message")})
                                           : std::nullopt;
    };
    const auto read = [joined, allianceId](const JsonTree& reply) {
        const std::string status = ServerObject(reply).text("status");
        // Only "accepted" makes the player a member at once, and his alliance is noted before the
        // caller hears of it. After "requested" an officer still has to agree, so the own id stays
        // as it is.
        if (status == "accepted") {
            own().setAllianceId(allianceId);
            *joined = Joined::Yes;
        } else if (status == "requested") {
            *joined = Joined::Asked;
        }
        // A status that isn't known here leaves No and ends as a failure.
        return *joined == Joined::No ? ASYNC_RESULT_FAILURE : ASYNC_RESULT_SUCCESS;
    };
    callRefusable(
        agent,
        {.path = "/user_alliance_requests", .body = jsonObject({{"alliance_id", allianceId}})},
        readRefusal, read,
        [joined, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, *joined);
        });
}

void AllianceRequests::withdraw(RZHttpAgent& agent, AsyncCallback done) {
    send("/user_alliance_requests/cancel", "", agent, std::move(done));
}

void AllianceRequests::leave(RZHttpAgent& agent, AsyncCallback done) {
    // The own alliance is cleared only when the server has agreed; after a failure the player
    // still counts as a member.
    send("/alliance/member/leave", "", agent, std::move(done), [] { own().setAllianceId(0); });
}

void AllianceRequests::dissolve(RZHttpAgent& agent, AsyncCallback done) {
    send("/alliance/break_up", "", agent, std::move(done), [] { own().setAllianceId(0); });
}

// ---- by officers --------------------------------------------------------------------------------

void AllianceRequests::accept(int64_t requestId, RZHttpAgent& agent, AsyncCallback done) {
    const std::string id = std::to_string(requestId);
    // The id goes into the path and, as a JSON string, into the body.
    send("/user_alliance_requests/" + id + "/accept", jsonObject({{"id", id}}), agent,
         std::move(done));
}

void AllianceRequests::refuse(int64_t requestId, RZHttpAgent& agent, AsyncCallback done) {
    const std::string id = std::to_string(requestId);
    send("/user_alliance_requests/" + id + "/refuse", jsonObject({{"id", id}}), agent,
         std::move(done));
}

void AllianceRequests::setRole(int64_t memberId, AllianceRole role, RZHttpAgent& agent,
                               AsyncCallback done) {
    const std::string id = std::to_string(memberId);
    // The role is sent as its place in the enum: 1 for Captain, 2 for SubCaptain, 3 for Member.
    // Reordering AllianceRole would change what is asked for.
    send("/alliance/members/" + id + "/update_role",
         jsonObject({{"id", id}, {"role", static_cast<int>(role)}}), agent, std::move(done));
}

void AllianceRequests::remove(int64_t memberId, RZHttpAgent& agent, AsyncCallback done) {
    send("/alliance/members/" + std::to_string(memberId) + "/remove_name", "", agent,
         std::move(done));
}

void AllianceRequests::change(const Texts& texts, RZHttpAgent& agent, AsyncCallback done) {
    // Runs only after the server has agreed, so a refused change starts no wait.
    const auto note = [] {
        kLastChange.set(jsonObject(
            {{"updated_at", Clock::wallSeconds()}, {"alliance_id", own().getAllianceId()}}));
    };
    send("/alliance/update",
         jsonObject({{"name", texts.name},
                     {"description", texts.description},
                     {"message", texts.message},
                     {"auto_approval", texts.isOpenToAll}}),
         agent, std::move(done), note);
}

std::optional<int> AllianceRequests::getMinutesToChange() {
    constexpr int64_t kMinutes = 5;
    const JsonTree stored(kLastChange());
    const ServerObject last(stored);
    const int64_t passed = Clock::wallSeconds() - last.integer("updated_at");
    // The wait belongs to the alliance whose texts were changed; after moving to another one the
    // player may change at once.
    const bool isOther =
        last.integer("alliance_id") == 0 || last.integer("alliance_id") != own().getAllianceId();
    // A negative time means that the clock was set back. Without this test the wait could grow far
    // beyond five minutes.
    if (isOther || passed < 0 || passed / 60 >= kMinutes) {
        return std::nullopt;
    }
    // Whole minutes, rounded down: 130 seconds after a change 2 have passed and 5 - 1 - 2 = 2 are
    // told; from 240 seconds on it is 0, and at 300 the test above ends the wait.
    return static_cast<int>(kMinutes - 1 - passed / 60);
}
