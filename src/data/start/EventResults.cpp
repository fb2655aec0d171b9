/*
 * Asks the server how events have ended for the player and queues the results until they are
 * shown. Each sync method hands ask() a reader that turns the reply into an EventResult and adds
 * it to the one shared list if there is something to show. takeNext() then draws from that list in
 * the order of EventResult::Of, however the replies arrived.
 */
#include "data/start/EventResults.h"

#include <algorithm>

#include "data/boardgame/MapGameEventDataManager.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using Of = EventResult::Of;
using rizud::alt_json::readIds;

namespace {

// Sends one call of the batch. The judge decides what an error means for the batch, and isPost
// shows only in whether a body is set.
void ask(RZHttpAgent& agent, const char* path, bool isPost, int batchTag,
         const std::function<void(const JsonTree&)>& read, AsyncCallback done) {
    ServerCall call{.path = path,
                    .batchTag = batchTag,
                    .errorHandling = HTTPERROR_HANDLING_CALLBACK,
                    .judge = [](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
                        // An answer with an error status counts as success, so one event's trouble
                        // doesn't fail the whole batch. Other errors, where no such answer came,
                        // still fail it.
                        return error.getType() == HTTP_ERROR_STATUS ? ASYNC_RESULT_SUCCESS
                                                                    : ASYNC_RESULT_FAILURE;
                    }};
    if (isPost) {
        // Empty, but set: without isPost the body keeps its default.
        call.body = "";
    }
    callServer(agent, call, read, std::move(done));
}

}  // namespace

EventResults& EventResults::getInstance() {
    static EventResults instance;
    return instance;
}

// The list must not be empty, so ask isEmpty() first. Among equals the first one added wins:
// RunGame A, BoardGame, RunGame B come out as BoardGame, A, B.
EventResult EventResults::takeNext() {
    // Replies come in any order.
    const auto next = std::ranges::min_element(m_results, {}, &EventResult::of);
    EventResult result = std::move(*next);
    m_results.erase(next);
    return result;
}

void EventResults::syncBoardGame(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](const JsonTree& tree) {
        // The same reply has his present place, which the header shows.
        MapGameEventDataManager::getInstance().parseEventUserData(tree);
        const ServerObject reply(tree);
        EventResult result{
            .of = Of::BoardGame,
            .eventId = reply.integer("previous_map_game_league_id"),
            .league = static_cast<int>(reply.integer("reward_map_game_league_number")),
            .own = Standing::ofBoardGame(reply.integer("reward_map_game_league_rank"),
                                         reply.text("reward_map_game_league_rank_rate")),
            .rewardIds = readIds(reply.member("given_league_rank_reward_ids")),
            .rateRewardIds = readIds(reply.member("given_league_rank_rate_reward_ids"))};
        // Here only gifts make a result worth showing; one of the two lists is enough. A place
        // without gifts is dropped.
        if (!result.rewardIds.empty() || !result.rateRewardIds.empty()) {
            getInstance().add(std::move(result));
        }
    };
    ask(agent, "/user_map_game_leagues", false, batchTag, read, std::move(done));
}

void EventResults::syncFestival(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](const JsonTree& tree) {
        const ServerObject reply(tree);
        EventResult result{.of = Of::Festival,
                           .eventId = reply.integer("great_feast_id"),
                           .own = Standing::of(reply.integer("rank", -1)),
                           .rewardIds = readIds(reply.member("great_feast_ranking_reward_ids"))};
        if (!result.rewardIds.empty()) {
            getInstance().add(std::move(result));
        }
    };
    ask(agent, "/great_feasts/receive_ranking_reward", true, batchTag, read, std::move(done));
}

void EventResults::syncArenaEvent(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](const JsonTree& tree) {
        const ServerObject reply(tree);
        const ServerObject alliance = reply.object("alliance");
        EventResult result{.of = Of::ArenaEvent,
                           .eventId = reply.integer("assault_rumble_event_id"),
                           .own = Standing::read(reply.object("user")),
                           .alliance = Standing::read(alliance),
                           .rankId = alliance.integer("assault_rumble_alliance_rank_id")};
        constexpr auto kNoPart = Standing::State::NotTakenPart;
        // It is enough that either the player or his alliance took part; gifts don't matter for
        // this.
        if (result.own.state != kNoPart || result.alliance.state != kNoPart) {
            // Copied here and moved only below, since the same result may be needed twice. With
            // "reward_received" the list gets an ArenaEvent and an ArenaEventGifts that differ
            // only in their kind, and the player sees them in that order.
            getInstance().add(result);
            if (reply.flag("reward_received")) {
                result.of = Of::ArenaEventGifts;
                getInstance().add(std::move(result));
            }
        }
    };
    ask(agent, "/assault_rumble_event/result", false, batchTag, read, std::move(done));
}

void EventResults::syncRunGame(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [](const JsonTree& tree) {
        const ServerObject reply(tree);
        for (const yajl_val item : reply.items("run_game_event_stage_reward_infos")) {
            const ServerObject stage(item);
            // Each stage makes a result of its own, but only if its rewards were given with this
            // call or before: of three stages with two "received", two are added.
            if (stage.text("status") == "received") {
                getInstance().add({.of = Of::RunGame,
                                   .eventId = stage.integer("run_game_event_id"),
                                   .stage = stage.integer("run_game_event_stage_num"),
                                   .own = Standing::read(stage),
                                   .rankId = stage.integer("run_game_rank_id")});
            }
        }
    };
    ask(agent, "/run_game_events/receive_rewards", true, batchTag, read, std::move(done));
}

void EventResults::receiveRaidRewards(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    // The reply is not read, so nothing enters the list; the call matters only for what it does on
    // the server.
    ask(
        agent, "/vincla_battle_events/receive_rewards", true, batchTag, [](const JsonTree&) {},
        std::move(done));
}
