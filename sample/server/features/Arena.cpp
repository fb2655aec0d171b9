/*
 * Answers the requests about the arena's seasons, its daily fights and the crews, and keeps what
 * it knows of a player in one record, his notes under "arena". Handlers reach it by reference
 * through standing(), so what they set there stays. The running stage isn't stored but picked from
 * the master rows by the clock; the record holds the last stage the player was told of, and
 * tellChange and confirmChange lead him from that one to the running one. home and showMenu call
 * beginDay before they read the day's figures, since that call turns the record to a new day.
 */
#include "sample/server/features/Arena.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "framework/core/UtilityForDateTime.h"
#include "sample/server/Dates.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/ArenaCourse.h"
#include "sample/server/features/ArenaEvents.h"
#include "sample/server/features/ArenaFights.h"
#include "sample/server/features/GrandParties.h"

namespace sample {

namespace {

constexpr const char* kStages = "MstZurovezEraroStage";
// A player gets to see just one of these two stages: currentStage passes over 4 for those with
// "in_final" and over 5 for the rest.
constexpr int64_t kExhibition = 4;
constexpr int64_t kFinal = 5;

// 0 stands beside these for "nothing to tell". A change takes two answers in a row, first an END
// with the result of the old stage, then a START for the new one. SEASON is told when the season
// differs, PHASE when only the stage does.
enum Status { SEASON_END = 1, PHASE_END, SEASON_START, PHASE_START };

Json& standing(Player& player) {
    return Arena::standing(player);
}

Json currentStage(Player& player) {
    return Arena::currentStage(player);
}

// ---- what a player is told of the season ----

std::vector<Json> listPlaceRewards(const Json& stage) {
    const int64_t number = stage.at("stageNum");
    const char* const type = number == kFinal        ? "ZurovezEraroStage::Final"
                             : number == kExhibition ? "ZurovezEraroStage::Exhibition"
                                                     : "ZurovezEraroStage::Qualifying";
    std::vector<Json> rewards;
    for (const Json& reward : masterRows("MstZurovezEraroStageRankingReward")) {
        if (reward.at("zurovezEraroId") == stage.at("zurovezEraroId") &&
            reward.at("zurovezEraroStageType") == type) {
            rewards.push_back(reward);
        }
    }
    return rewards;
}

Json rewardsFor(const Json& stage, int64_t ranking) {
    Json ids = Json::array();
    for (const Json& reward : listPlaceRewards(stage)) {
        // Both ends count: a row from 301 to 400 pays places 301 and 400 too. A place in no row
        // gets an empty list.
        if (reward.at("minRanking") <= ranking && ranking <= reward.at("maxRanking")) {
            ids.push_back(reward.at("serverId"));
        }
    }
    return ids;
}

// To the last place of the next better reward.
int64_t countMissingPoints(const Json& stage, int64_t ranking) {
    constexpr int64_t kPointsPerPlace = 5;
    // Seeks the largest maxRanking that is still better than the player's place, whatever the
    // order of the rows. At place 345, with rewards ending at 100, 300 and 500, it becomes 300 and
    // the answer is (345 - 300) * 5 = 225. It stays 0 for one who is in the best reward already,
    // or when the stage has none.
    int64_t next = 0;
    for (const Json& reward : listPlaceRewards(stage)) {
        const int64_t last = reward.at("maxRanking");
        next = last < ranking ? std::max(next, last) : next;
    }
    return next > 0 ? (ranking - next) * kPointsPerPlace : 0;
}

// Who comes for the first time has nothing behind him.
Json tellChange(Player& player) {
    Json& arena = standing(player);
    const Json stage = currentStage(player);
    const int64_t current = stage.at("serverId");
    const int64_t last = arena.value("stage", current);
    // Without this the default would equal the running stage on each call, and no change would
    // ever be noticed.
    arena["stage"] = last;
    Json change = {{"current_zurovez_eraro_stage_id", current},
                   {"last_zurovez_eraro_stage_id", last},
                   {"effect_status", 0},
                   {"final_entry_rights", arena.value("in_final", false)},
                   {"pirates_grade_id", arena.at("grade")},
                   {"pre_highest_pirates_grade_id", arena.at("grade")}};
    if (last == current) {
        return change;
    }
    const Json& lastStage = masterRow(kStages, "serverId", last);
    const bool isNewSeason = lastStage.value("zurovezEraroId", 0) != stage.at("zurovezEraroId");
    // Set once the player has confirmed the result, so just the START is left to tell. Between two
    // stages of one season the status goes 2, 4, 0.
    if (arena.value("is_result_told", false)) {
        change["effect_status"] = isNewSeason ? SEASON_START : PHASE_START;
        return change;
    }
    change["effect_status"] = isNewSeason ? SEASON_END : PHASE_END;
    change["ranking"] = arena.at("ranking");
    change["zurovez_eraro_stage_ranking_reward_ids"] = rewardsFor(lastStage, arena.at("ranking"));
    if (isNewSeason) {
        // The higher grade is only announced here; confirmChange stores it from this answer, so
        // asking repeatedly doesn't raise it further.
        change["pirates_grade_id"] = arena.at("grade").get<int64_t>() + 1;
        change["surpass_highest_pirates_grade"] = true;
    }
    return change;
}

// The client sends back the status it was told, and the record moves on only if that one is still
// due. A repeated END finds a START due and changes nothing, so the grade can't rise twice for one
// season. The answer is worked out anew at the end and thus holds the next step.
Json confirmChange(Player& player, const Request& request) {
    Json& arena = standing(player);
    const Json change = tellChange(player);
    const int64_t status = change.at("effect_status");
    if (status != 0 && request.number("effect_status") == status) {
        if (status == SEASON_END || status == PHASE_END) {
            arena["is_result_told"] = true;
            arena["grade"] = change.at("pirates_grade_id");
        } else {
            // Goes together with moving "stage": were the flag left set, the next change would
            // skip its END and the result with it.
            arena["is_result_told"] = false;
            arena["stage"] = change.at("current_zurovez_eraro_stage_id");
        }
    }
    return tellChange(player);
}

// ---- the home ----

Json current(Player& player, const Request&) {
    const Json stage = currentStage(player);
    return {{"server_time", dateText(Clock::wallSeconds())},
            {"stage_num", stage.at("stageNum")},
            {"zurovez_eraro_id", stage.at("zurovezEraroId")},
            {"highest_pirates_grade_id", standing(player).at("grade")}};
}

Json home(Player& player, const Request&) {
    Json& arena = standing(player);
    Arena::beginDay(player);
    const Json stage = currentStage(player);
    Json defences = Json::object();
    if (arena.contains("defences")) {
        // The rate is a whole percentage, cut off: 3 wins of 5 fights make 300 / 5 = 60. "fights"
        // must not be 0; beginDay writes 5.
        const Json& won = arena.at("defences");
        defences = {{"zurovez_eraro_stage_id", stage.at("serverId")},
                    {"defense_battle_win_count", won.at("wins")},
                    {"defense_battle_total_count", won.at("fights")},
                    {"defense_battle_total_win_rate",
                     100 * won.at("wins").get<int>() / won.at("fights").get<int>()},
                    {"added_ranking_point", won.at("points")},
                    {"add_pirates_ticket", won.at("tickets")}};
    }
    // Read and cleared in one go, so the effect is told once and not again until the flag is set
    // anew.
    const bool isUnlockNew = arena.value("unlocks_rivals", false);
    arena["unlocks_rivals"] = false;
    return {{"server_time", dateText(Clock::wallSeconds())},
            {"final_entry_rights", arena.value("in_final", false)},
            {"rival_match_unlocked_effect", isUnlockNew},
            {"pirates_ticket", arena.at("tickets")},
            {"user_zurovez_eraro_stage",
             {{"zurovez_eraro_id", stage.at("zurovezEraroId")},
              {"zurovez_eraro_stage_id", stage.at("serverId")},
              {"ranking_point", arena.at("points")},
              {"ranking", arena.at("ranking")},
              {"required_score_for_next_upper_ranking_reward",
               countMissingPoints(stage, arena.at("ranking"))},
              {"win_count", arena.at("wins")},
              {"daily_battle_count", arena.at("used")},
              {"battle_count", 9},
              {"consecutive_win_count", arena.value("wins_in_a_row", 0)}}},
            {"user_pirates_record",
             {{"pirates_grade_id", arena.at("grade")},
              {"highest_pirates_grade_id", arena.at("grade")},
              {"rival_match_unlocked", !arena.value("is_locked", false)},
              {"defense_battle_win_info", defences}}},
            {"user_zurovez_eraro", {{"battle_count", 20}, {"win_count", 11}}}};
}

// The tickets, and only once. The points count from the fights on.
Json collectDefences(Player& player, const Request&) {
    Json& arena = standing(player);
    if (arena.contains("defences")) {
        arena["tickets"] = arena.at("tickets").get<int>() + arena["defences"]["tickets"].get<int>();
        // Erasing what was paid keeps a repeated request from paying twice: 12 and 2 tickets make
        // 14, and the next call just tells 14 again.
        arena.erase("defences");
    }
    return {{"pirates_ticket", arena.at("tickets")}};
}

// "left" is a fight that he never came back to. Only rivals win anything by that.
Json settle(Player& player, const Request&) {
    Json& arena = standing(player);
    // What this call returns is ignored, as leaving the computer costs neither points nor the row
    // of wins. Leaving a rival notes a loss of 5 points, ends the row and counts as a fight for
    // the lessons.
    ArenaFights::giveUp(player, {ArenaFights::COMPUTER});
    if (ArenaFights::giveUp(player, {ArenaFights::RIVAL})) {
        arena["left"] = {{"points", Arena::kPointsOfALoss}, {"tickets", 0}};
        arena["wins_in_a_row"] = 0;
        ArenaCourse::rivalFightEnded(player);
    }
    if (!arena.contains("left")) {
        return {{"zurovez_eraro_stage_id", nullptr},
                {"pirates_add_ranking_point", nullptr},
                {"pirates_add_ticket", nullptr}};
    }
    // A copy, because the entry is erased before its figures are used. With the entry gone, a
    // second request answers nulls and takes no more points.
    const Json left = arena.at("left");
    arena.erase("left");
    Arena::gain(player, left.at("points"), left.at("tickets"));
    return {{"zurovez_eraro_stage_id", currentStage(player).at("serverId")},
            {"pirates_add_ranking_point", left.at("points")},
            {"pirates_add_ticket", left.at("tickets")},
            {"result_type", 2}};
}

Json renewBattles(Player& player, const Request&) {
    player.pay("dpoint", 1);
    standing(player)["used"] = 0;
    return {{"current_user", player.figures}, {"current_daily_battle_count", 0}};
}

// What the footer's menus tell of the arena.
Json showMenu(Player& player, const Request&) {
    Arena::beginDay(player);
    const Json& arena = standing(player);
    return {{"zurovez_eraro",
             {{"stage_num", currentStage(player).at("stageNum")},
              {"daily_battle_count", arena.at("used")}}},
            {"zurovez_eraro_gp", {{"daily_challenge_count", GrandParties::usedToday(player)}}},
            {"assault_rumble_event", {{"daily_challenge_count", ArenaEvents::usedToday(player)}}},
            {"pirates_record",
             {{"current_tutorial_progress", arena.value("lesson", Json())},
              {"rival_match_unlocked", !arena.value("is_locked", false)}}}};
}

// ---- crews ----

constexpr int64_t kLastPosition = 48;

Json emptyCrew(int64_t position) {
    // Positions 1 to 8 are of type 1, 9 to 16 of type 2, 17 to 40 of type 3 and 41 to 48 of type
    // 4. The first of a type starts out active, thus 1, 9 and 41; type 3 has no active crew, and
    // activate() leaves it out as well.
    const int64_t type = position < 9 ? 1 : position < 17 ? 2 : position < 41 ? 3 : 4;
    return {{"position", position},
            {"deck_type", type},
            {"active", type != 3 && position % 8 == 1},
            {"user_pirates_deck_characters", Json::array()}};
}

Json crewOf(Player& player, int64_t position) {
    return Arena::crew(player, position);
}

Json tellCrews(Player& player, const Request& request) {
    Json crews = Json::array();
    if (request.body.is_object() && request.body.contains("positions")) {
        for (const Json& position : request.body.at("positions")) {
            crews.push_back(crewOf(player, position));
        }
    } else {
        for (int64_t position = 1; position <= kLastPosition; ++position) {
            crews.push_back(crewOf(player, position));
        }
    }
    return {{"user_pirates_decks", crews}};
}

Json keepCrews(Player& player, const Request& request) {
    // Goes through the whole request before anything is written, so that one refused here leaves
    // the crews as they were. An empty place in a crew has a null id.
    for (const Json& crew : request.body.at("user_pirates_decks")) {
        const int64_t position = crew.at("position");
        if (position < 1 || position > kLastPosition) {
            throw Refusal{400, "no such crew"};
        }
        for (const Json& member : crew.at("user_pirates_deck_characters")) {
            const Json& id = member.at("user_character_id");
            if (!id.is_null()) {
                player.character(id);
            }
        }
    }
    for (const Json& crew : request.body.at("user_pirates_decks")) {
        standing(player)["crews"][std::to_string(crew.at("position").get<int64_t>())] = crew;
    }
    // Runs after all crews are stored, because activate() reads and rewrites the crews of the same
    // type. If two of one type are sent as active, the later one in the list wins.
    for (const Json& crew : request.body.at("user_pirates_decks")) {
        if (crew.value("active", false)) {
            Arena::activate(player, crew.at("position"));
        }
    }
    return {{"status", "ok"}};
}

Json chooseCrew(Player& player, const Request& request) {
    Arena::activate(player, request.number("activate_deck_position"));
    return {{"status", "ok"}};
}

}  // namespace

Json& Arena::standing(Player& player) {
    // A new player gets a null entry here, which is then filled with first figures. Day 0 makes
    // the first beginDay() count as a new day. "in_final", "is_locked" and "lesson" aren't filled
    // in, so whoever reads them has to give a default.
    Json& arena = player.notes["arena"];
    if (arena.is_null()) {
        arena = {{"tickets", 12},     {"points", 120}, {"ranking", 345}, {"wins", 4},
                 {"grade", 6},        {"used", 0},     {"day", 0},       {"crews", Json::object()},
                 {"wins_in_a_row", 2}};
    }
    return arena;
}

void Arena::gain(Player& player, int64_t points, int64_t tickets) {
    Json& arena = standing(player);
    // A loss stops at zero: 3 points and -5 leave 0, not -2. Tickets have no such floor.
    arena["points"] = std::max<int64_t>(0, arena.at("points").get<int64_t>() + points);
    arena["tickets"] = arena.at("tickets").get<int64_t>() + tickets;
}

Json Arena::currentStage(Player& player) {
    const int64_t now = Clock::wallSeconds();
    const int64_t excluded = standing(player).value("in_final", false) ? kExhibition : kFinal;
    for (const Json& stage : masterRows(kStages)) {
        // The start belongs to the stage and the end doesn't, so where one stage ends in the
        // second the next begins, only the next one matches.
        if (stage.at("startAt") <= now && now < stage.at("endAt") &&
            stage.at("stageNum") != excluded) {
            return stage;
        }
    }
    // Between stages callers still find the three keys they read, all 0.
    return {{"serverId", 0}, {"zurovezEraroId", 0}, {"stageNum", 0}};
}

void Arena::beginDay(Player& player) {
    Json& arena = standing(player);
    const int64_t today = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    // The rest happens once per game day, however often this is called. The points of the defences
    // are credited at once, while the tickets wait in "defences" for collectDefences.
    if (arena.at("day") != today) {
        arena["day"] = today;
        arena["used"] = 0;
        // Others attack him every day, once he can attack them.
        if (!arena.value("is_locked", false)) {
            const int64_t points = 30;
            arena["defences"] = {{"wins", 3}, {"fights", 5}, {"points", points}, {"tickets", 2}};
            gain(player, points, 0);
        }
    }
}

// Who isn't his any more is in none.
Json Arena::crew(Player& player, int64_t position) {
    // A copy, so emptying a place below changes what is told and not the record; activate() is
    // what writes such a crew back. A position never stored gives an empty crew.
    Json crew = standing(player).at("crews").value(std::to_string(position), emptyCrew(position));
    for (Json& member : crew["user_pirates_deck_characters"]) {
        const Json& id = member.at("user_character_id");
        if (!id.is_null() && !player.characters().contains(id.get<int64_t>())) {
            member["user_character_id"] = nullptr;
        }
    }
    return crew;
}

void Arena::activate(Player& player, int64_t position) {
    const Json chosen = crew(player, position);
    for (int64_t other = 1; other <= kLastPosition; ++other) {
        Json each = crew(player, other);
        // With the types of emptyCrew, choosing 10 stores 9 to 16 with just 10 active and leaves
        // the other types alone. Choosing one of type 3 changes nothing.
        if (each.at("deck_type") == chosen.at("deck_type") && each.at("deck_type") != 3) {
            each["active"] = other == position;
            standing(player)["crews"][std::to_string(other)] = each;
        }
    }
}

Json Arena::positionsOf(const Player& player, int64_t character) {
    Json positions = Json::array();
    // The player is const here, and standing() would add a record, so missing notes are read as
    // empty ones.
    const Json arena = player.notes.value("arena", Json::object());
    const Json crews = arena.value("crews", Json::object());
    for (const auto& [position, crew] : crews.items()) {
        const Json& members = crew.at("user_pirates_deck_characters");
        if (std::ranges::any_of(members, [character](const Json& member) {
                return member.at("user_character_id") == character;
            })) {
            positions.push_back(std::stoll(position));
        }
    }
    return positions;
}

Arena::Arena(World& world) {
    world.requests.add("GET /zurovez_eraro/current", current);
    world.requests.add("GET /zurovez_eraro", home);
    world.requests.add("GET /adventure_menu", showMenu);
    world.requests.add("GET /zurovez_eraro_stages/changing_effect",
                       [](Player& player, const Request&) { return tellChange(player); });
    world.requests.addForEachTime("POST /zurovez_eraro_stages/update_changing_effect",
                                  confirmChange);
    world.requests.add("POST /zurovez_eraro/add_defense_battle_win_pirates_ticket",
                       collectDefences);
    world.requests.add("POST /zurovez_eraro/lose_unfinished", settle);
    world.requests.add("POST /pirates_daily_battle_count_recoveries/execute", renewBattles);
    world.requests.addForEachTime("POST /user_pirates_decks.json", tellCrews);
    world.requests.add("POST /user_pirates_decks/bulk_update", keepCrews);
    world.requests.add("POST /user_pirates_decks/change_attack_deck_active.json", chooseCrew);
}

}  // namespace sample
