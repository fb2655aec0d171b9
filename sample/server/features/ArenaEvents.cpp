/*
 * Runs a boss fight that can be tried a few times a day, with a boss that grows with the player's
 * level. The record lies under "event" inside the arena's one and is reached through standing(),
 * which also turns it to a new day, so callers needn't. A fight goes from open(), which spends a
 * challenge and sets up both teams, to reward(), which scores it, keeps the best score and raises
 * the level after a win. settle() gives up a fight that was left.
 */
#include "sample/server/features/ArenaEvents.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "framework/core/UtilityForDateTime.h"
#include "sample/server/Dates.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Alliances.h"
#include "sample/server/features/Arena.h"
#include "sample/server/features/Rankings.h"

namespace sample {

namespace {

constexpr int64_t kEvent = 1;
constexpr int64_t kBoss = 1;
constexpr int64_t kMostChallenges = 3;
constexpr int64_t kMostLevel = 10;

Json& standing(Player& player) {
    Json& event = Arena::standing(player)["event"];
    if (event.is_null()) {
        event = {{"used", 0}, {"day", 0}, {"level", 1}, {"best", 0}};
    }
    const int64_t today = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    // Only the count of challenges starts afresh each day; level and best score stay.
    if (event.at("day") != today) {
        event.update({{"day", today}, {"used", 0}});
    }
    return event;
}

Json home(Player& player, const Request&) {
    const Json& event = standing(player);
    // A best of 0 means no score yet, which is told as rank 0 without asking for a place.
    const int64_t best = event.at("best");
    return {
        {"assault_rumble_event_id", kEvent},
        {"server_time", dateText(Clock::wallSeconds())},
        {"user_assault_rumble_event",
         {{"total_max_score", best},
          {"rank", best == 0 ? 0 : Rankings::placeOf(player)},
          {"daily_challenge_count", event.at("used")},
          {"level", event.at("level")}}},
        {"user_assault_rumble_event_boss",
         {{"assault_rumble_boss_id", kBoss}, {"level", event.at("level")}, {"max_score", best}}}};
}

Json showMembers(Player& player, const Request&) {
    Json members = Json::array();
    for (Json& member : Alliances::membersFor(player)) {
        // This goes through the member's own record, so it is created or turned to the new day for
        // him as well, though he didn't ask.
        const Json& event = standing(player.world.player(member.at("id")));
        member["code"] = member.at("user_code");
        members.push_back({{"user", member},
                           {"rank", -1},
                           {"user_assault_rumble_event",
                            {{"total_max_score", event.at("best")},
                             {"level", event.at("level")},
                             {"win_count", event.value("wins", 0)}}}});
    }
    return {{"members", members}};
}

Json settle(Player& player, const Request&) {
    // The challenge stays spent, as open() counted it at the start. The fields are those of the
    // arena's own settle, null here because neither points nor tickets are at stake.
    ArenaFights::giveUp(player, {ArenaFights::EVENT});
    return {{"zurovez_eraro_stage_id", nullptr},
            {"pirates_add_ranking_point", nullptr},
            {"pirates_add_ticket", nullptr}};
}

Json renew(Player& player, const Request&) {
    player.pay("dpoint", 1);
    standing(player)["used"] = 0;
    return {{"current_user", player.figures}};
}

}  // namespace

int64_t ArenaEvents::usedToday(Player& player) {
    // Through standing(), so a count of yesterday isn't told for today.
    return standing(player).at("used");
}

int64_t ArenaEvents::bestScore(Player& player) {
    return standing(player).at("best");
}

ArenaFights::Opening ArenaEvents::open(Player& player, const Json& crew) {
    constexpr int64_t kStrength = 60;
    constexpr int64_t kPerLevel = 10;
    Json& event = standing(player);
    if (event.at("used") >= kMostChallenges) {
        throw Refusal{400, "no challenges left"};
    }
    // The team is built before the challenge is counted, so if the crew makes this throw, it costs
    // him none.
    FightTeam own = FightTeam::of(player, crew);
    event["used"] = event.at("used").get<int64_t>() + 1;
    std::vector<int64_t> members;
    for (const Json& member : masterRows("MstPiratesNpcUserCharacter")) {
        members.push_back(member.at("characterId"));
    }
    // The strength is 70 at level 1 and grows by 10 a level to 160 at level 10, where reward()
    // stops raising. The members are all the characters of the table, at level 20.
    const FightTeam boss =
        FightTeam::madeUp(masterRow("MstPiratesNpcUser", "serverId", 1).at("nickname"), members, 20,
                          kStrength + kPerLevel * event.at("level").get<int64_t>());
    // The rule and the effects go out as JSON written into a string, not as nested objects.
    return {
        own,
        boss,
        "assault_rumble_event",
        {{"rule_json",
          R"({"rule_type":8,"description":"時間いっぱい戦い抜こう！","limit_time":60,"trigger_time":20})"},
         {"effects_json", "{}"},
         {"background_ssd_file_name", "zurovez_eraro_cpu_far_01.ssd"},
         {"distant_view_ssd_file_name", "zurovez_eraro_cpu_middle_01.ssd"},
         {"foreground_ssd_file_name", "zurovez_eraro_cpu_near_01.ssd"},
         {"battle_bgm_file_name", "bgm_zurovez_eraro_single_match_normal.ogg"}}};
}

void ArenaEvents::reward(Player& player, const Request& request, Json& answer) {
    const Json score = request.body.value("assault_rumble_score", Json::object());
    // The caller must have put "result_type" into the answer already; 1 is a win. Scores that the
    // client leaves out count as 0.
    const bool isWon = answer.at("result_type") == 1;
    const int64_t damage = score.value("damage", int64_t{0});
    const int64_t health = score.value("stamina", int64_t{0});
    const double factor = isWon ? 1.5 : 1.0;
    // A win counts half as much again, cut to a whole number: 1000 damage and 201 stamina make
    // 1801 when won and 1201 otherwise.
    const auto total = static_cast<int64_t>(static_cast<double>(damage + health) * factor);
    Json& event = standing(player);
    // Of this fight; the next one may be harder.
    const int64_t level = event.at("level");
    answer["ally"]["before_ranking"] = event.at("best") == 0 ? 0 : Rankings::placeOf(player);
    answer["ally"]["after_ranking"] = Rankings::placeOf(player);
    // Compared before "best" is overwritten, or no score could ever be a new record. Equalling the
    // old best isn't one.
    const bool isRecord = total > event.at("best");
    event["best"] = std::max(event.at("best").get<int64_t>(), total);
    if (isWon) {
        event["level"] = std::min(kMostLevel, level + 1);
    }
    answer["assault_rumble_score"] = {{"damage_score", damage},
                                      {"stamina_score", health},
                                      {"total_score", total},
                                      {"level_bonus_coefficient", 1.0},
                                      {"character_coefficient", 1.0},
                                      {"defeat_bonus_coefficient", factor},
                                      {"new_record", isRecord},
                                      {"level", level},
                                      {"assault_rumble_event_id", kEvent}};
}

ArenaEvents::ArenaEvents(World& world) {
    world.requests.add("GET /assault_rumble_event", home);
    world.requests.add("GET /assault_rumble_event/alliance/members", showMembers);
    world.requests.add("POST /assault_rumble_event/battles/lose_unfinished", settle);
    world.requests.add("GET /assault_rumble_event/battles/exist",
                       [](Player& player, const Request& request) {
                           ArenaFights::checkExistence(player, request);
                           return Json::object();
                       });
    world.requests.add("POST /assault_rumble_event/recover_challenge_count/execute", renew);
}

}  // namespace sample
