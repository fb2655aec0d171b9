/*
 * Takes the player into a room for two and out of it again, each as one question to the server
 * with a chain of steps inside. Entering signs in, saves the crews, sends the caller's request and
 * then joins the live room; a step that fails ends the chain. The steps run in callbacks, which
 * therefore hold copies of what they need.
 */
#include "scenes/coop/CoopEntrance.h"

#include "data/deck/DeckManager.h"
#include "data/social/LiveRoom.h"
#include "ui/scene/AskServer.h"

void CoopEntrance::enter(engine::Node& asker, const Request& request, const Done& done) {
    using Answer = std::function<void(RZHttpAgent&, ASYNC_RESULT, bool, std::optional<CoopRoom>)>;
    const auto ask = [request](RZHttpAgent& agent, Answer answer) {
        const auto end = inOneBracket(agent, std::move(answer));
        const auto entered = [end](RZHttpAgent& same, ASYNC_RESULT result,
                                   std::optional<CoopRoom> room) {
            // Only a room that was granted is joined live. The notice for a lost connection is set
            // after entering, as it belongs to that room.
            if (room) {
                LiveRoom& live = LiveRoom::getInstance();
                live.enter(RoomKind::CoopRoom, room->realtimeDatabaseUrl(),
                           std::to_string(room->entry().id));
                live.tellWhenGone();
            }
            end(same, result, true, std::move(room));
        };
        // The crews are saved first: the partner shall see them as they are.
        const auto saved = [request, entered, end](RZHttpAgent& same, ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                request(same, entered);
            } else {
                // The request isn't sent if saving fails. The caller gets the result of the
                // saving, with isSignedIn true.
                end(same, result, true, std::nullopt);
            }
        };
        LiveRoom::getInstance().signIn([&agent, saved, end](bool isSignedIn) {
            if (isSignedIn) {
                DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT).saveDecks(agent, saved);
            } else {
                end(agent, ASYNC_RESULT_FAILURE, false, std::nullopt);
            }
        });
    };
    askServer(&asker, ask, done);
}

void CoopEntrance::leave(engine::Node& asker, uint64_t roomId, const std::function<void()>& done) {
    // The player waits for the answer: a room that he got into meanwhile would be left as well.
    const auto ask = [roomId](RZHttpAgent& agent, AsyncCallback end) {
        CoopRequests::ask(
            CoopLobby::Call::Leave, roomId, 0, agent,
            [&agent, end = std::move(end)](CoopLobby::Answer answer, const JsonTree&,
                                           const std::string&) {
                // For other answers the notice stays set, as the server may still count the player
                // among those in the room. The live room is left in either case.
                if (answer == CoopLobby::Answer::Done || answer == CoopLobby::Answer::Refused) {
                    LiveRoom::getInstance().cancelTellWhenGone();
                }
                LiveRoom::getInstance().leave();
                // Success is reported whatever the answer was, so a failed request doesn't keep
                // the player here.
                end(agent, ASYNC_RESULT_SUCCESS);
            });
    };
    askServer(&asker, ask, [done](ASYNC_RESULT) { done(); });
}
