/*
 * Answers the requests around arena fights: it lists computers and rivals, starts a fight, and
 * settles it once the game reports the result. A fight lives in the player's standing under
 * "fights", keyed by its kind, from open until finish or giveUp removes it. The callback given to
 * open builds both teams and an "about" note, which is stored with the fight and read by the
 * reward code at its end. The answer to a report is stored too, so that a repeated report gets it
 * back without a second reward.
 */
#include "sample/server/features/ArenaFights.h"

#include <algorithm>
#include <sstream>

#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Arena.h"
#include "sample/server/features/ArenaCourse.h"
#include "sample/server/features/ArenaEvents.h"

namespace sample {

namespace {

constexpr int64_t kWon = 1;
// Rivals per search, and the base of their numbering: number = search * kRivals + index. openRival
// undoes this with / and %, so both have to use the same constant.
constexpr int kRivals = 3;

// ---- who can be fought ----

const std::vector<Json>& computers() {
    return rowsOf("sample/server/opponents.tsv");
}

std::vector<int64_t> membersOf(const Json& computer) {
    std::vector<int64_t> members;
    std::istringstream list(computer.at("members").get<std::string>());
    for (std::string each; std::getline(list, each, ',');) {
        members.push_back(std::stoll(each));
    }
    return members;
}

FightTeam teamOf(const Json& computer) {
    return FightTeam::madeUp(computer.at("name"), membersOf(computer), computer.at("level"),
                             computer.at("strength"));
}

bool isBeaten(Player& player, int64_t computer) {
    return holds(Arena::standing(player).value("beaten", Json::array()), computer);
}

Json tellComputers(Player& player, const Request&) {
    Json& arena = Arena::standing(player);
    Json told = Json::array();
    for (const Json& row : computers()) {
        // The computer that has to be beaten before this one; 0 means that it is open from the
        // start. Here it just sets "locked", and openComputer enforces the same rule when a fight
        // starts.
        const int64_t after = row.at("after");
        told.push_back({{"id", row.at("id")},
                        {"priority", row.at("priority")},
                        {"category", row.at("category")},
                        {"user_code", row.at("code")},
                        {"user_name", row.at("name")},
                        {"cleared", isBeaten(player, row.at("id"))},
                        {"locked", after != 0 && !isBeaten(player, after)},
                        {"end_at", 0},
                        {"unlock_condition", row.at("condition")},
                        {"user_pirates_deck", teamOf(row).deck()}});
    }
    // rewardComputer leaves the id of a newly opened computer here. It is taken out as it is read,
    // so the game hears of it once and later lists carry null.
    Json unlocked = arena.value("unlocked", Json());
    arena.erase("unlocked");
    return {{"pirates_cpus", told}, {"unlocked_pirates_cpu_id", unlocked}};
}

// Makes up a rival from these two numbers alone, so that none has to be stored: tellRivals and
// openRival get the same team for the same pair. For search 2 and index 1, number is 7: the
// members are 12, 1, 2, 3, 4 and 5, the name is names[1], the level 8, the strength 21 and the
// ranking 440.
FightTeam rival(int64_t search, int64_t index) {
    static const char* const names[]{"みなと",   "ナギサ", "黒帆のゲン",
                                     "ユウナギ", "しおり", "カモメ"};
    constexpr int64_t kPeople = 12;
    constexpr int64_t kMembers = 6;
    const int64_t number = search * kRivals + index;
    std::vector<int64_t> members;
    for (int64_t i = 0; i < kMembers; ++i) {
        members.push_back((number * 5 + i) % kPeople + 1);
    }
    FightTeam team = FightTeam::madeUp(names[number % std::ssize(names)], members, 3 + 5 * index,
                                       6 + 15 * index);
    team.ranking = 300 + 20 * number;
    return team;
}

Json tellRivals(Player& player, const Request&) {
    const int64_t search = Arena::standing(player).value("search", int64_t{0});
    Json rivals = Json::array();
    for (int64_t i = 0; i < kRivals; ++i) {
        const FightTeam team = rival(search, i);
        rivals.push_back({{"user_code", "rival" + std::to_string(search * kRivals + i)},
                          {"user_name", team.name},
                          {"win_ranking_point", 20 + 10 * i},
                          {"lose_ranking_point", Arena::kPointsOfALoss},
                          {"ranking", team.ranking},
                          {"user_pirates_deck", team.deck()}});
    }
    return {{"pirates_opponents", rivals}};
}

Json searchRivals(Player& player, const Request& request) {
    Json& arena = Arena::standing(player);
    // Moves all three rivals on at once: after numbers 0, 1 and 2 come 3, 4 and 5.
    arena["search"] = arena.value("search", int64_t{0}) + 1;
    return tellRivals(player, request);
}

// ---- fights ----

Json stageOf(Player& player) {
    const Json stage = Arena::currentStage(player);
    // The rule is text within JSON. It is parsed, its two times are set, and it goes out as text
    // again; a stage without a rule gets rule_type 2.
    Json rule = Json::parse(stage.value("ruleJson", R"({"rule_type":2})"));
    rule["limit_time"] = 90;
    rule["trigger_time"] = 30;
    return {{"stage_num", stage.at("stageNum")},
            {"rule_json", rule.dump()},
            {"effects_json", "{}"},
            {"background_ssd_file_name", "zurovez_eraro_cpu_far_01.ssd"},
            {"distant_view_ssd_file_name", "zurovez_eraro_cpu_middle_01.ssd"},
            {"foreground_ssd_file_name", "zurovez_eraro_cpu_near_01.ssd"},
            {"battle_bgm_file_name", "bgm_zurovez_eraro_single_match_normal.ogg"}};
}

// Opens a fight against the rival whose number stands behind "rival" in the code: "rival7" is
// index 1 of search 2 and worth 30 points, the same that tellRivals promised.
ArenaFights::Opening openRival(Player& player, const Json& crew, const std::string& code) {
    constexpr int64_t kMostBattles = 3;
    Json& arena = Arena::standing(player);
    Arena::beginDay(player);
    if (arena.at("used") >= kMostBattles) {
        throw Refusal{400, "no battles left today"};
    }
    const int64_t number = std::stoll(code.substr(std::string("rival").size()));
    FightTeam own = FightTeam::of(player, crew);
    own.ranking = arena.at("ranking");
    // Counted after the code is parsed and the own team is built, so if either throws, no battle
    // is used up.
    arena["used"] = arena.at("used").get<int>() + 1;
    return {own,
            rival(number / kRivals, number % kRivals),
            "zurovez_eraro_stage",
            stageOf(player),
            {{"points", 20 + 10 * (number % kRivals)}}};
}

ArenaFights::Opening openComputer(Player& player, const Json& crew, const std::string& code) {
    for (const Json& row : computers()) {
        if (row.at("code") == code) {
            const int64_t after = row.at("after");
            if (after != 0 && !isBeaten(player, after)) {
                throw Refusal{400, "still locked"};
            }
            // At the first fight of the course both sides come from ArenaCourse: a lent crew, and
            // an opponent with the row's name and members. is_first goes into "about", because
            // rewardComputer settles that fight differently.
            const bool isFirst = ArenaCourse::isAtFirstFight(player);
            return {
                isFirst ? ArenaCourse::lendCrew(player) : FightTeam::of(player, crew),
                isFirst ? ArenaCourse::findOpponent(row.at("name"), membersOf(row)) : teamOf(row),
                "zurovez_eraro_stage",
                stageOf(player),
                {{"computer", row.at("id")}, {"is_first", isFirst}}};
        }
    }
    throw Refusal{404, "no such opponent"};
}

Json start(Player& player, const Request& request) {
    const int64_t position = request.number("activate_deck_position", 1);
    const Json crew = Arena::crew(player, position);
    const std::string code = request.body.value("user_code", "");
    // An npc id in the request makes it an event, whatever the code says. A code beginning with
    // "rival" means a rival, and all else counts as a computer, where an unknown or empty code
    // ends in a refusal unless the table has it.
    const auto kind = request.body.contains("pirates_npc_user_id") ? ArenaFights::EVENT
                      : code.starts_with("rival")                  ? ArenaFights::RIVAL
                                                                   : ArenaFights::COMPUTER;
    const Json& fight = ArenaFights::open(player, kind, [&] {
        return kind == ArenaFights::EVENT   ? ArenaEvents::open(player, crew)
               : kind == ArenaFights::RIVAL ? openRival(player, crew, code)
                                            : openComputer(player, crew, code);
    });
    Arena::activate(player, position);
    return {{"user_zurovez_eraro_battle_id", fight.at("id")}, {"current_user", player.figures}};
}

Json execute(Player& player, const Request& request) {
    return ArenaFights::find(player, ArenaFights::numberIn(request)).at("description");
}

// ---- what comes of them ----

void give(Player& player, const Json& reward) {
    const std::string type = reward.at("contentType");
    const int64_t quantity = reward.at("quantity");
    if (type == "Item::PiratesTicket") {
        Json& tickets = Arena::standing(player)["tickets"];
        tickets = tickets.get<int64_t>() + quantity;
    } else {
        player.gain(type == "Jewel" ? "dpoint" : "current_money", quantity);
    }
}

void rewardComputer(Player& player, const Json& fight, Json& answer) {
    Json& arena = Arena::standing(player);
    const int64_t computer = fight.at("about").at("computer");
    // The first fight is settled by ArenaCourse and returns early: the computer is not added to
    // "beaten" here, and the rewards listed for it further down are not paid.
    if (answer.at("result_type") == kWon && fight.at("about").value("is_first", false)) {
        // Opens the island with its first facility.
        constexpr int64_t kFacility = 5;
        answer["rewards"]["pirates_cpu_reward_ids"].push_back(kFacility);
        ArenaCourse::firstFightWon(player);
        return;
    }
    // A computer pays for the first win alone; a defeat or a second win leaves the answer as it
    // is.
    if (answer.at("result_type") != kWon || isBeaten(player, computer)) {
        return;
    }
    arena["beaten"].push_back(computer);
    for (const Json& reward : masterRows("MstPiratesCpuReward")) {
        if (reward.at("piratesCpuId") == computer) {
            answer["rewards"]["pirates_cpu_reward_ids"].push_back(reward.at("serverId"));
            give(player, reward);
        }
    }
    if (arena.value("is_locked", false)) {
        arena["is_locked"] = false;
        arena["unlocks_rivals"] = true;
        answer["rival_match_unlocked"] = true;
        ArenaCourse::rivalsUnlocked(player);
    }
    // Keeps the computer that waited for this one, for tellComputers to announce. If several
    // waited, the last in the table is kept.
    for (const Json& row : computers()) {
        if (row.at("after") == computer) {
            arena["unlocked"] = row.at("id");
        }
    }
}

// Settles a fight against a rival. With one worth 30, a first win brings 30 points and 30 tickets;
// a second win in a row adds the bonus, so 40 of each. A defeat ends the row, brings no tickets
// and gives Arena::kPointsOfALoss.
void rewardRival(Player& player, const Json& fight, Json& answer) {
    constexpr int64_t kBonus = 10;
    constexpr int64_t kPlaces = 40;
    Json& arena = Arena::standing(player);
    const bool isWon = answer.at("result_type") == kWon;
    const int64_t row = isWon ? arena.value("wins_in_a_row", int64_t{0}) + 1 : 0;
    const int64_t bonus = row > 1 ? kBonus : 0;
    // A win brings as many tickets as points.
    const int64_t tickets = isWon ? fight.at("about").at("points").get<int64_t>() + bonus : 0;
    const int64_t points = isWon ? tickets : Arena::kPointsOfALoss;
    arena["wins_in_a_row"] = row;
    arena["wins"] = arena.at("wins").get<int64_t>() + (isWon ? 1 : 0);
    Arena::gain(player, points, tickets);
    const int64_t before = arena.at("ranking");
    // A smaller number is the better rank: a win takes off 40 but stops at 1, so 30 becomes 1, and
    // a defeat adds 40.
    arena["ranking"] = std::max<int64_t>(1, before + (isWon ? -kPlaces : kPlaces));
    answer["ally"]["before_ranking"] = before;
    answer["ally"]["after_ranking"] = arena.at("ranking");
    answer["pirates_add_ranking_point"] = points;
    answer["pirates_add_ticket"] = tickets;
    answer["consecutive_win_bonus"] = bonus;
    answer["consecutive_win_count"] = row;
    // Each win fulfils a challenge.
    const Json stage = Arena::currentStage(player);
    // "wins" already includes this fight. The required count must be met exactly, so a reward for
    // 5 wins is given at the fifth and not again at the sixth.
    for (const Json& reward : masterRows("MstZurovezEraroChallengeReward")) {
        if (isWon && reward.at("zurovezEraroId") == stage.at("zurovezEraroId") &&
            reward.at("conditionType") == 2 &&
            reward.at("requiredConditionCount") == arena.at("wins")) {
            answer["rewards"]["zurovez_eraro_challenge_reward_ids"].push_back(
                reward.at("serverId"));
            give(player, reward);
        }
    }
}

Json takeReport(Player& player, const Request& request) {
    return ArenaFights::finish(player, request, [&player, &request](Json& fight, Json& answer) {
        const int64_t kind = fight.at("kind");
        if (kind == ArenaFights::EVENT) {
            ArenaEvents::reward(player, request, answer);
        } else if (kind == ArenaFights::RIVAL) {
            rewardRival(player, fight, answer);
            ArenaCourse::rivalFightEnded(player);
        } else {
            rewardComputer(player, fight, answer);
        }
        const Json& arena = Arena::standing(player);
        answer["pirates_ticket"] = arena.at("tickets");
        answer["pirates_ranking_point"] = arena.at("points");
        answer["pirates_grade_id"] = arena.at("grade");
        answer["current_user"] = player.figures;
    });
}

}  // namespace

// Returns the open fight of this kind, whoever was chosen now, or makes one. begin runs in the
// second case only, so what it charges, such as the battle counted by openRival, is charged once
// per fight. If it throws a Refusal, nothing has been stored yet.
Json& ArenaFights::open(Player& player, Kind kind, const std::function<Opening()>& begin) {
    Json& fights = Arena::standing(player)["fights"];
    const std::string key = std::to_string(kind);
    if (!fights.contains(key)) {
        const Opening opening = begin();
        const int64_t id = player.world.newTransaction();
        Json description =
            describeFight(opening.own, opening.other, opening.stageKey, opening.stage);
        description["user_zurovez_eraro_battle_id"] = id;
        description["battle_type"] = kind;
        Arena::standing(player)["fights"][key] = {{"id", id},
                                                  {"kind", kind},
                                                  {"about", opening.about},
                                                  {"ally", opening.own.result()},
                                                  {"enemy", opening.other.result()},
                                                  {"description", description}};
    }
    return Arena::standing(player)["fights"][key];
}

// Fights are keyed by kind and not by number, so this goes through them. The reference points into
// the player's standing and ends when the fight is removed.
Json& ArenaFights::find(Player& player, int64_t number) {
    for (auto& [kind, fight] : Arena::standing(player)["fights"].items()) {
        if (fight.at("id") == number) {
            return fight;
        }
    }
    throw Refusal{400, "no such fight"};
}

void ArenaFights::checkExistence(Player& player, const Request& request) {
    find(player, numberIn(request));
}

// Settles a fight and closes it. A stored answer is looked for first, because after the first
// report the fight is gone and find would refuse. If the reward throws, nothing is stored and the
// fight stays open, so it can be reported again.
Json ArenaFights::finish(Player& player, const Request& request, const Reward& reward) {
    const std::string number = std::to_string(numberIn(request));
    Json& answers = Arena::standing(player)["answers"];
    if (answers.contains(number)) {
        return answers.at(number);
    }
    Json& fight = find(player, numberIn(request));
    Json answer = {{"battle_type", fight.at("kind")},
                   {"result_type", request.number("result_type")},
                   {"in_battle_period", true},
                   {"ally", fight.at("ally")},
                   {"enemy", fight.at("enemy")},
                   {"rewards",
                    {{"zurovez_eraro_challenge_reward_ids", Json::array()},
                     {"pirates_cpu_reward_ids", Json::array()}}}};
    markFallen(answer["ally"], request.body.value("ally_dead_character_ids", Json::array()));
    markFallen(answer["enemy"], request.body.value("enemy_dead_character_ids", Json::array()));
    // Completes the answer before it is stored, so a repeated report gets the same rewards and
    // totals.
    reward(fight, answer);
    // Only the last few can be asked for again.
    Arena::standing(player)["answers"] = {{number, answer}};
    // Copied out first, because fight refers into the very entry that is erased next.
    const std::string kind = std::to_string(fight.at("kind").get<int64_t>());
    Arena::standing(player)["fights"].erase(kind);
    return answer;
}

// Counts instead of stopping at the first hit: count_if visits every kind, so all the given ones
// are removed. The is_object check covers a player without fights yet, as erasing by key from null
// would throw.
bool ArenaFights::giveUp(Player& player, const std::vector<Kind>& kinds) {
    Json& fights = Arena::standing(player)["fights"];
    return std::ranges::count_if(kinds, [&fights](Kind kind) {
               return fights.is_object() && fights.erase(std::to_string(kind)) > 0;
           }) > 0;
}

ArenaFights::ArenaFights(World& world) {
    world.requests.add("GET /pirates_cpus.json", tellComputers);
    world.requests.add("GET /pirates_opponents.json", tellRivals);
    world.requests.addForEachTime("POST /pirates_opponents/matching", searchRivals);
    world.requests.addForEachTime("POST /zurovez_eraro_battles/start", start);
    world.requests.addForEachTime("POST /zurovez_eraro_battles/execute", execute);
    world.requests.addForEachTime("POST /zurovez_eraro_battles/finish", takeReport);
    world.requests.add("GET /zurovez_eraro_battles/exist",
                       [](Player& player, const Request& request) {
                           checkExistence(player, request);
                           return Json::object();
                       });
}

}  // namespace sample
