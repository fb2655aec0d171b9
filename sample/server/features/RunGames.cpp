/*
 * Lets a player run a few times a day and keeps his best score, all in notes["run"], which the
 * handlers reach through stateOf, so a new day is noticed first. A run goes start, execute,
 * finish: start hands out a number, execute takes one try for it, and finish needs the same
 * number, records the score and closes the run. Meat brings tries back, but not above the daily
 * number.
 */
#include "sample/server/features/RunGames.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "framework/core/UtilityForDateTime.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr int64_t kEvent = 902;
constexpr int64_t kStage = 0;
constexpr int64_t kMostTries = 3;
constexpr int64_t kSmallMeat = 1012;
constexpr int kNoTry = 206;

Json& stateOf(Player& player) {
    Json& run = player.notes["run"];
    if (run.is_null()) {
        run = {{"tries", kMostTries}, {"day", 0}, {"best", 0}, {"open", 0}, {"paid", false}};
    }
    // The day is 0 at first, so a new player passes through the update too. Only the tries begin
    // anew: an open run and the best score outlive the day.
    const int64_t today = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    if (run.at("day") != today) {
        run.update({{"day", today}, {"tries", kMostTries}});
    }
    return run;
}

Json current(Player& player, const Request&) {
    const Json& run = stateOf(player);
    return {{"run_game_event_id", kEvent},
            {"run_game_event_stage_num", kStage},
            {"stamina", run.at("tries")},
            {"max_score", run.at("best")}};
}

Json start(Player& player, const Request& request) {
    Json& run = stateOf(player);
    // The game must name the number of tries kept here, so one that has fallen behind is refused.
    // No try is taken yet.
    if (run.at("tries") < 1 || run.at("tries") != request.number("stamina")) {
        throw Refusal{400, "he has another number of tries", kNoTry};
    }
    run["open"] = player.world.newTransaction();
    run["paid"] = false;
    return {{"user_run_game_id", run.at("open")}};
}

Json& openRun(Player& player, const Request& request) {
    Json& run = stateOf(player);
    // 0 stands for no open run; without the first test a request with the number 0 would pass
    // after finish.
    if (run.at("open") == 0 || run.at("open") != request.number("user_run_game_id")) {
        throw Refusal{400, "no such run"};
    }
    return run;
}

Json execute(Player& player, const Request& request) {
    Json& run = openRun(player, request);
    // A repeated execute takes no second try: begun with 3 tries, both answers tell 2.
    if (!run.at("paid")) {
        run["paid"] = true;
        run["tries"] = run.at("tries").get<int64_t>() - 1;
    }
    return {{"stamina", run.at("tries")}, {"started_at", Clock::wallSeconds()}};
}

Json finish(Player& player, const Request& request) {
    Json& run = openRun(player, request);
    run["best"] = std::max(run.at("best").get<int64_t>(), request.number("score"));
    run["open"] = 0;
    return {{"cheated", false}, {"free_invitee_count", 0}, {"invitation_code", ""}};
}

Json eat(Player& player, const Request& request) {
    Json& run = stateOf(player);
    int64_t gained = 0;
    for (const Json& dish : request.body.at("items")) {
        const int64_t count = dish.at("quantity");
        gained += (dish.at("item_id") == kSmallMeat ? 1 : 2) * count;
    }
    // The sum is tested before any dish is paid. With 2 tries left, one small dish makes 3 and
    // passes; one other dish makes 4 and is refused.
    if (gained < 1 || run.at("tries").get<int64_t>() + gained > kMostTries) {
        throw Refusal{400, "too many", kNoTry};
    }
    for (const Json& dish : request.body.at("items")) {
        player.payItem(dish.at("item_id"), dish.at("quantity"));
    }
    run["tries"] = run.at("tries").get<int64_t>() + gained;
    return {{"stamina", run.at("tries")}};
}

}  // namespace

int64_t RunGames::bestScore(Player& player) {
    return stateOf(player).at("best");
}

RunGames::RunGames(World& world) {
    Requests& requests = world.requests;
    requests.addForEachTime("GET /run_game_events/current", current);
    requests.addToReply("GET /app_informations.json", [](Player&, Json& reply) {
        for (Json& notice : reply["app_informations"]) {
            if (notice.contains("run_game_event_id")) {
                notice["event_end_at"] =
                    masterRow("MstRunGameEvent", "serverId", kEvent).at("endAt");
            }
        }
    });
    requests.add("POST /run_games/start", start);
    requests.add("POST /run_games/execute", execute);
    requests.add("POST /run_games/finish", finish);
    requests.addForEachTime("POST /run_game_events/recover_stamina", eat);
}

}  // namespace sample
