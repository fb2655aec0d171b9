/*
 * Runs the board event for a player: his league, his points with the gifts at their goals, and
 * expeditions that turn stamina into points. The constructor ties the handlers to their requests,
 * and they share one record in the player's notes, which eventOf makes at first use. A league is
 * confirmed first, because goals and expedition terms are looked up by it. An expedition then goes
 * through start, execute and finish, and finish pays its points through gainPoints, which hands
 * out the gifts of the goals passed.
 */
#include "sample/server/features/Boards.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "sample/server/Dates.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/BoardVoyages.h"
#include "sample/server/features/Prizes.h"
#include "sample/server/features/Rankings.h"

namespace sample {

namespace {

// Under this name a player's event is kept.
constexpr const char* kEvent = "board event";

// Stands in the record until a league is confirmed, and is told to the client as it is.
constexpr int64_t kNoLeague = -1;

// Reading may write here: a missing note comes back as null and is filled with the starting
// values. Callers change the record through the returned reference.
Json& eventOf(Player& player) {
    Json& event = player.notes[kEvent];
    if (event.is_null()) {
        event = {{"points", 0},
                 {"league", kNoLeague},
                 {"laps", Json::object()},
                 {"expedition", nullptr}};
    }
    return event;
}

// Of several ids the last one counts. A missing or empty list gives 0, which isOpenTo takes as
// closed.
int64_t eventId(const Player& player) {
    const Json ids = player.figures.value("displayable_map_game_event_ids", Json::array());
    return ids.empty() ? 0 : ids.back().get<int64_t>();
}

// The next goal of his league above so many points.
const Json& nextGoal(int64_t league, int64_t points) {
    // Static, so that the returned reference outlives the call. Callers test for empty to learn
    // that no goal is left.
    static const Json none = Json::object();
    const Json* next = &none;
    for (const Json& goal : masterRows("MstMapGamePoint")) {
        // The rows may come in any order, since the lowest target above the points is kept. The
        // comparison is strict: with goals at 100 and 300, a player at exactly 100 gets 300.
        if (goal.at("mapGameLeagueId") == league && goal.at("targetPoint") > points &&
            (next->empty() || goal.at("targetPoint") < next->at("targetPoint"))) {
            next = &goal;
        }
    }
    return *next;
}

Json openLeagues(const Player& player) {
    Json leagues = Json::array();
    for (const Json& league : masterRows("MstMapGameLeague")) {
        // The highest one has to be earned.
        if (league.at("mapGameEventId") == eventId(player) && league.at("leagueNumber") < 3) {
            leagues.push_back(league.at("serverId"));
        }
    }
    return leagues;
}

Json tellEvent(Player& player, const Request&) {
    Json reply = Boards::state(player);
    reply["current_user"] = player.figures;
    reply["current_treasure_ticket"] = player.figure("current_treasure_ticket");
    reply["previous_map_game_league_id"] = player.notes.value("league before", kNoLeague);
    return reply;
}

Json confirmLeague(Player& player, const Request& request) {
    const int64_t league = request.number("map_game_league_id");
    const Json open = openLeagues(player);
    // The refusal comes before the record is touched, so a wrong choice leaves the old league in
    // place.
    if (std::ranges::find(open, Json(league)) == open.end()) {
        throw Refusal{400, "that league isn't open"};
    }
    eventOf(player)["league"] = league;
    return tellEvent(player, request);
}

// ---- expeditions ----

const Json& termsOf(Player& player) {
    const int64_t league = eventOf(player).at("league");
    return masterRow("MstMapGameExpedition", "mapGameLeagueId", league);
}

// Also added to the mydata reply, so it has to cope with a player who has no expedition: he is
// told null, and no end.
void tellExpedition(Player& player, Json& reply) {
    const Json& expedition = eventOf(player).at("expedition");
    reply["user_map_game_expedition"] = expedition;
    if (!expedition.is_null()) {
        reply["user_expedition_end_at"] = dateText(expedition.at("end").get<int64_t>());
    }
}

// Nothing is stored yet. The client gets an id, and executeExpedition keeps the one that its
// request brings.
Json startExpedition(Player& player, const Request&) {
    if (termsOf(player).empty() || !eventOf(player).at("expedition").is_null()) {
        throw Refusal{400, "no expedition now"};
    }
    return {{"user_map_game_expedition_id", 500 + player.world.newTransaction()}};
}

Json executeExpedition(Player& player, const Request& request) {
    const Json& terms = termsOf(player);
    player.payStamina("map_game_stamina", 0);  // what has come back meanwhile counts
    const int64_t stamina = player.figure("map_game_stamina");
    if (terms.empty() || stamina < 1) {
        throw Refusal{400, "no expedition now"};
    }
    // The whole stamina is staked at once; finishExpedition gives back what wasn't used.
    player.payStamina("map_game_stamina", stamina);
    const int64_t now = Clock::wallSeconds();
    // Each point of stamina buys one stretch of time: 5 stamina at 600 seconds end 3000 seconds
    // from now. Begin and end stay in seconds because they are reckoned with later.
    eventOf(player)["expedition"] = {
        {"id", request.number("user_map_game_expedition_id")},
        {"had_stamina", stamina},
        {"started_at", dateText(now)},
        {"begin", now},
        {"end", now + stamina * terms.at("baseExpeditionSecond").get<int64_t>()}};
    Json reply = {{"current_user", player.figures}};
    tellExpedition(player, reply);
    return reply;
}

Json finishExpedition(Player& player, const Request& request) {
    // A copy, because the stored expedition is cleared below while the reply still needs its
    // values.
    Json expedition = eventOf(player).at("expedition");
    if (expedition.is_null() ||
        expedition.at("id") != request.number("user_map_game_expedition_id")) {
        throw Refusal{400, "no such expedition"};
    }
    const Json& terms = termsOf(player);
    const int64_t had = expedition.at("had_stamina");
    // Only full stretches count, and never more than were staked. With 5 stamina at 600 seconds,
    // coming back after 1500 seconds uses 2 and returns 3.
    const int64_t used = std::min((Clock::wallSeconds() - expedition.at("begin").get<int64_t>()) /
                                      terms.at("baseExpeditionSecond").get<int64_t>(),
                                  had);
    const int64_t points = used * terms.at("baseTreasurePoint").get<int64_t>();
    player.gain("map_game_stamina", had - used);
    // Once cleared, a second finish with the same id is refused, and a new expedition can start.
    eventOf(player)["expedition"] = nullptr;
    expedition["treasure_point"] = points;
    expedition["recovery_stamina"] = had - used;
    // Has to come before the reply is built, so that the figures in it include the gifts.
    Json gifts = Boards::gainPoints(player, points);
    return {{"user_map_game_expedition", expedition},
            {"total_point_bonuses", gifts},
            {"current_user", player.figures}};
}

}  // namespace

bool Boards::isOpenTo(const Player& player) {
    return eventId(player) > 0;
}

Json Boards::state(Player& player) {
    const Json& event = eventOf(player);
    const int64_t points = event.at("points");
    const Json& goal = nextGoal(event.at("league"), points);
    // Without points there is no place, so the rank is -1 and the rate empty. With 120 points and
    // a goal at 300, 180 are still required; past the last goal the id is -1 and the requirement
    // 0.
    Json state = {
        {"current_map_game_league_id", event.at("league")},
        {"available_map_game_league_ids", openLeagues(player)},
        {"current_treasure_point", points},
        {"current_map_game_league_rank", points > 0 ? Rankings::placeOf(player) : -1},
        {"current_map_game_league_rank_rate", points > 0 ? "12.5" : ""},
        {"next_rank_range_point", 1'200},
        {"next_rank_rate_range_point", 300},
        {"next_map_game_total_point_id", goal.value("serverId", -1)},
        {"next_bonus_required_point",
         goal.empty() ? 0 : goal.at("targetPoint").get<int64_t>() - points},
        {"in_aggregate", false},
        {"result_announced", false},
        {"map_game_lap_levels", BoardVoyages::laps(player)},
        {"current_map_game_league_rank_top_user",
         {{{"rank", 1}, {"user", {{"nickname", "ギンジ"}, {"achievement", "海図の王"}}}},
          {{"rank", 2}, {"user", {{"nickname", "モモ"}, {"achievement", "風を読む者"}}}},
          {{"rank", 3}, {"user", {{"nickname", "ハヤテ"}, {"achievement", "宝さがし名人"}}}}}},
        {"next_map_game_bonus_map_infos", Json::object()}};
    return state;
}

Json Boards::gainPoints(Player& player, int64_t points) {
    Json& event = eventOf(player);
    const int64_t before = event.at("points");
    event["points"] = before + points;
    Json gifts = Json::object();
    // Walks from the old total over the goals that the new one reaches. Going from 50 to 350 with
    // goals at 100, 300 and 500 gives the first two. Each step looks strictly above the last
    // target, so no goal comes twice and the loop ends.
    for (const Json* goal = &nextGoal(event.at("league"), before);
         !goal->empty() && goal->at("targetPoint") <= before + points;
         goal = &nextGoal(event.at("league"), goal->at("targetPoint"))) {
        const int64_t id = goal->at("serverId");
        // Made before the gifts are sought, so a goal without any still appears, with an empty
        // list.
        Json& given = gifts[std::to_string(id)] = Json::array();
        for (const Json& gift : masterRows("MstMapGamePointBonus")) {
            if (gift.at("mapGameTotalPointId") == id) {
                given.push_back(
                    giveOnBoard(player, gift.at("contentType"), gift.value("contentId", int64_t{0}),
                                gift.value("quantity", int64_t{1}), "map_game_total_point_bonus"));
            }
        }
    }
    // Taken after the loop, so that the figures show what the gifts changed.
    gifts["current_user"] = player.figures;
    return gifts;
}

Boards::Boards(World& world) {
    Requests& requests = world.requests;
    requests.add("GET /map_game_events/*", tellEvent);
    requests.add("POST /map_game_events/*/confirm_league", confirmLeague);
    requests.add("POST /map_game_expeditions/start", startExpedition);
    requests.add("POST /map_game_expeditions/execute", executeExpedition);
    requests.add("POST /map_game_expeditions/finish", finishExpedition);
    // This one adds to a reply that is answered elsewhere, so a running expedition is told with
    // the player's data too.
    requests.addToReply("POST /users/mydata.json", tellExpedition);
}

}  // namespace sample
