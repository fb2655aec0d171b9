/*
 * Sends the requests about rooms for two and turns the replies into rooms, lists or lobby answers.
 * The three ways into a room share enter(), which differs between them just in path, body and the
 * side the player takes. A request has a step that reads the reply and a step that ends it, so
 * what the first finds is kept in a shared pointer that both lambdas hold. ask() stands apart: its
 * errors go to callbacks, and its outcome travels as a CoopLobby::Answer instead of the
 * ASYNC_RESULT.
 */
#include "data/coop/CoopRequests.h"

#include <algorithm>
#include <memory>

#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using rizud::alt_json::writeIds;

namespace {

// A closed status is told apart first, so that it ends as an ended event; other errors are left to
// judgeNews().
ASYNC_RESULT judge(const RZHttpError& error) {
    return error.getStatusCode() == HTTP_STATUS_CLOSED ? ASYNC_RESULT_EVENT_ENDED
                                                       : judgeNews(error);
}

const std::map<int, HTTPERROR_HANDLING_TYPE> kNewsAndEnd{
    {HTTP_STATUS_NEWS_FIRST, HTTPERROR_HANDLING_CALLBACK},
    {HTTP_STATUS_CLOSED, HTTPERROR_HANDLING_CALLBACK}};

void enter(const std::string& path, const std::string& body, bool isHost, RZHttpAgent& agent,
           CoopRequests::Entered done) {
    // Stays without a value until a reply has been read as a room, so a failed request hands
    // nullopt to done.
    const auto room = std::make_shared<std::optional<CoopRoom>>();
    callServer(
        agent, {.path = path, .body = body, .statusHandling = kNewsAndEnd, .judge = judge},
        [room, isHost](const JsonTree& reply) {
            CoopRoom read(reply, isHost);
            // A reply whose room has id 0 is a failure even though the request itself went
            // through, and the optional is left empty.
            if (read.entry().id == 0) {
                return ASYNC_RESULT_FAILURE;
            }
            *room = std::move(read);
            return ASYNC_RESULT_SUCCESS;
        },
        [room, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, std::move(*room));
        });
}

}  // namespace

void CoopRequests::fetchRooms(std::optional<int64_t> questId, RZHttpAgent& agent,
                              std::function<void(RZHttpAgent&, ASYNC_RESULT, Entries)> done) {
    const auto rooms = std::make_shared<Entries>();
    // Quest 12 asks for "/coops/rooms?quest_id=12"; without a quest the other list is asked for.
    // The rooms are passed on whatever the result, and the list is empty if no reply was read.
    callServer(
        agent,
        {.path = questId ? "/coops/rooms?quest_id=" + std::to_string(*questId)
                         : "/coops/rooms/only_fellows_and_alliance_members"},
        [rooms](const JsonTree& reply) {
            for (const yajl_val room : ServerObject(reply).items("user_coop_rooms")) {
                rooms->push_back(CoopRoomEntry::read(room));
            }
        },
        [rooms, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, std::move(*rooms));
        });
}

void CoopRequests::make(int64_t questId, int publishScope, std::vector<int64_t> purposes,
                        RZHttpAgent& agent, Entered done) {
    // Sorts the method's own copy, so the same choice gives the same body in whatever order it was
    // made: 3, 1 and 1, 3 both go out as 1, 3.
    std::ranges::sort(purposes);
    enter("/coops/rooms",
          jsonObject({{"quest_id", questId},
                      {"publish_scope", publishScope},
                      JsonMember::json("purposes", writeIds(purposes))}),
          true, agent, std::move(done));
}

void CoopRequests::join(uint64_t roomId, RZHttpAgent& agent, Entered done) {
    enter("/coops/rooms/join", jsonObject({{"user_coop_room_id", roomId}}), false, agent,
          std::move(done));
}

void CoopRequests::joinByPasscode(const std::string& passcode, RZHttpAgent& agent, Entered done) {
    enter("/coops/rooms/join_with_passcode", jsonObject({{"passcode", passcode}}), false, agent,
          std::move(done));
}

void CoopRequests::ask(CoopLobby::Call call, uint64_t roomId, int deckPosition, RZHttpAgent& agent,
                       Answered done) {
    using Call = CoopLobby::Call;
    using Answer = CoopLobby::Answer;
    const std::string query = "?user_coop_room_id=" + std::to_string(roomId);
    // Errors, both special statuses and communication trouble are all routed to callbacks, because
    // the caller has to learn of them through done.
    ServerCall request{.errorHandling = HTTPERROR_HANDLING_CALLBACK,
                       .statusHandling = {{HTTP_STATUS_NO_SESSION, HTTPERROR_HANDLING_CALLBACK},
                                          {HTTP_STATUS_MAINTENANCE, HTTPERROR_HANDLING_CALLBACK}},
                       .communicationHandling = HTTPERROR_HANDLING_CALLBACK};
    switch (call) {
    case Call::Status: request.path = "/coops/rooms/status" + query; break;
    case Call::Crews: request.path = "/coops/rooms/guest_decks" + query; break;
    case Call::Ready:
        request.path = "/coops/rooms/ready";
        request.body = jsonObject({{"user_coop_room_id", roomId}, {"deck_index", deckPosition}});
        request.needsReply = false;
        break;
    case Call::Leave:
        request.path = "/coops/rooms/leave";
        request.body = jsonObject({{"user_coop_room_id", roomId}});
        request.needsReply = false;
        break;
    // Returns without calling done, so nobody may wait for an answer to None.
    case Call::None: return;
    }
    // Begins as Fault, so an end that neither the judge nor the reader has touched is still
    // reported as one.
    const auto answer = std::make_shared<Answer>(Answer::Fault);
    const auto reply = std::make_shared<JsonTree>();
    const auto reason = std::make_shared<std::string>();
    request.judge = [answer, reason](const RZHttpError& error) {
        // A negative status means no connection, 404 is a refusal and 500 a fault.
        // HTTP_STATUS_CLOSED is compared by itself, so it is a refusal whatever its number.
        const int status = error.getStatusCode();
        *answer = status < 0                                     ? Answer::NoConnection
                  : status < 500 || status == HTTP_STATUS_CLOSED ? Answer::Refused
                                                                 : Answer::Fault;
        *reason = RZHttpAgent::parseErrorResponse(error).message;
        // The last step ignores this result. What counts is the answer and the reason noted above.
        return ASYNC_RESULT_FAILURE;
    };
    callServer(
        agent, request,
        [answer, reply](const JsonTree& read) {
            *answer = Answer::Done;
            *reply = read;
        },
        [answer, reply, reason, done = std::move(done)](RZHttpAgent&, ASYNC_RESULT) {
            done(*answer, *reply, *reason);
        });
}
