/*
 * Runs matches of up to three decisive fights against rivals who are computed from a number
 * instead of being stored. The phone lists or searches for rivals, starts a match with a rival's
 * code, plays each fight through ArenaFights and reports its end, until one side has won two. The
 * wins are counted at that moment, but their bonuses are paid only on the next visit to the home
 * page. The handlers share one record, "party" within the player's standing in the arena, and
 * reach it through standing(), which begins the new day first.
 */
#include "sample/server/features/GrandParties.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "framework/core/UtilityForDateTime.h"
#include "sample/server/Dates.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Arena.h"
#include "sample/server/features/ArenaFights.h"

namespace sample {

namespace {

// finish() compares these with the result_type that ArenaFights reports and also answers with them
// as the result of the whole match.
constexpr int64_t kWon = 1;
constexpr int64_t kLost = 2;
constexpr int64_t kDecks = 3;
// The player's crews for this mode begin at this position, three for each party: party 1 has 17 to
// 19, party 2 has 20 to 22.
constexpr int64_t kFirstPosition = 17;
constexpr int64_t kSearches = 3;
constexpr int64_t kRivals = 3;

// How he stands in it.
Json& standing(Player& player) {
    // This is a reference into the stored record, so what the callers write to it stays.
    Json& party = Arena::standing(player)["party"];
    if (party.is_null()) {
        party = {{"wins", 0}, {"used", 0}, {"day", 0}, {"searches", 0}, {"is_first", true}};
    }
    const int64_t today = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    // Day 0 in a new record differs from today, so the first call sets the day as well. Wins, an
    // open match and the bonuses already paid outlast the change of day; only the two daily
    // counters go back to zero.
    if (party.at("day") != today) {
        party.update({{"day", today}, {"used", 0}, {"searches", 0}});
    }
    return party;
}

// Answers the first event whose time includes now, with the start counted in and the end left out.
// Without one the answer is an empty object, on which value() still gives its defaults but at()
// would throw, so callers test empty() or use value().
Json currentEvent() {
    const int64_t now = Clock::wallSeconds();
    for (const Json& event : masterRows("MstZurovezEraroGp")) {
        if (event.at("startAt") <= now && now < event.at("endAt")) {
            return event;
        }
    }
    return Json::object();
}

// ---- opponents ----

FightTeam deckOf(int64_t rival, int64_t deck) {
    static const char* const names[]{"大波のゲンゾウ", "ミナヅキ", "三本マストのシン",
                                     "星読みのアヤ"};
    constexpr int64_t kPeople = 12;
    constexpr int64_t kMembers = 4;
    // Three decks of four use each of the twelve people once. Rival 5 has 6 to 9 in deck 0, then
    // 10, 11, 12 and 1 in deck 1, because the remainder wraps around.
    std::vector<int64_t> members;
    for (int64_t i = 0; i < kMembers; ++i) {
        members.push_back((rival + deck * kMembers + i) % kPeople + 1);
    }
    // The last two numbers follow the remainder by three: 5 and 15, 9 and 25, or 13 and 35. Rivals
    // are offered three in a row, so each offer holds one of each sort.
    return FightTeam::madeUp(names[rival % std::ssize(names)], members, 5 + 4 * (rival % kRivals),
                             15 + 10 * (rival % kRivals));
}

// The first member of deck 0 leads the rival's whole party, in whichever deck the fight takes
// place.
int64_t leaderOf(int64_t rival) {
    return deckOf(rival, 0).members.front().character;
}

Json tellRival(int64_t rival) {
    Json decks = Json::array();
    for (int64_t deck = 0; deck < kDecks; ++deck) {
        decks.push_back(deckOf(rival, deck).deck());
    }
    // openMatch() reads the rival's number back from behind "party", so the two must keep the same
    // form.
    return {{"user_code", "party" + std::to_string(rival)},
            {"user_name", deckOf(rival, 0).name},
            {"win_count", 2 + rival},
            {"user_pirates_gp_party",
             {{"leader_character_id", leaderOf(rival)}, {"user_pirates_decks", decks}}}};
}

// Each search moves on by three rivals: none made yet gives 0 to 2, two made gives 6 to 8. The
// same count of searches gives the same rivals again, so nothing about them has to be saved.
Json tellRivals(Player& player, const Request&) {
    const int64_t searches = standing(player).at("searches");
    Json rivals = Json::array();
    for (int64_t i = 0; i < kRivals; ++i) {
        rivals.push_back(tellRival(searches * kRivals + i));
    }
    return {{"pirates_gp_opponents", rivals}, {"remain_matching_count", kSearches - searches}};
}

Json searchRivals(Player& player, const Request& request) {
    Json& party = standing(player);
    if (party.at("searches") >= kSearches) {
        throw Refusal{400, "no searches left"};
    }
    // It has to be counted before tellRivals() reads it, or the same three rivals would be told
    // again.
    party["searches"] = party.at("searches").get<int64_t>() + 1;
    return tellRivals(player, request);
}

// ---- home ----

// A match that he asks for here is one that his phone has lost.
Json home(Player& player, const Request& request) {
    Json& party = standing(player);
    const int64_t lost = request.number("user_zurovez_eraro_gp_match_id");
    // This must be settled before the match is erased below. Zero means that the phone names no
    // match.
    const bool isVoid = lost != 0 && party.contains("match") && party.at("match").at("id") == lost;
    // Coming home ends an open match in either case, along with its fight. The challenge is given
    // back only if the phone named this very match; otherwise it stays used.
    if (party.contains("match")) {
        ArenaFights::giveUp(player, {ArenaFights::GRAND_PARTY});
        party.erase("match");
        if (isVoid) {
            party["used"] = party.at("used").get<int64_t>() - 1;
        }
    }
    const Json event = currentEvent();
    Json bonuses = Json::array();
    Json results = Json::array();
    const int64_t wins = party.at("wins");
    int64_t mostWins = 0;
    for (const Json& bonus : masterRows("MstZurovezEraroGpWinBonus")) {
        if (event.empty() || bonus.at("zurovezEraroGpId") != event.at("serverId")) {
            continue;
        }
        const int64_t at = bonus.at("winCount");
        // The highest win count among the event's bonuses is told as total_win_count, whether or
        // not the player has reached it.
        mostWins = std::max(mostWins, at);
        // Pays what lies above the wins rewarded last time and up to those of now. With 2 rewarded
        // and 5 wins, the bonuses for 3, 4 and 5 are paid.
        if (at <= wins && at > party.value("rewarded", int64_t{0})) {
            bonuses.push_back(bonus.at("serverId"));
            const bool isJewel = bonus.at("contentType") == "Jewel";
            const char* const figure = isJewel ? "dpoint" : "current_money";
            player.gain(figure, bonus.at("quantity"));
            // Read after the gain, so the phone gets the new total and not the amount added.
            const Json total = {{"total", player.figure(figure)}};
            results.push_back({{"user_asset_type", isJewel ? "dpoint" : "money"},
                               {"sync_data", Json::array({total})}});
        }
    }
    // Moves the mark up, so that the next visit doesn't pay the same bonuses again.
    party["rewarded"] = wins;
    return {{"server_time", dateText(Clock::wallSeconds())},
            {"zurovez_eraro_gp",
             event.empty() ? Json()
                           : Json{{"id", event.at("serverId")}, {"total_win_count", mostWins}}},
            {"user_zurovez_eraro_gp",
             {{"win_count", wins},
              {"rank_rate", "12.5"},
              {"daily_challenge_count", party.at("used")},
              {"daily_rechallenge_right_exercise_count", 0},
              {"rechallenge_right_exercised", false}}},
            {"is_first_time", party.at("is_first")},
            {"invalid_battle", isVoid},
            {"zurovez_eraro_gp_win_bonus_ids", bonuses},
            {"bonus_results", results}};
}

// ---- matches ----

int64_t matchIn(const Request& request) {
    return request.number("user_zurovez_eraro_gp_match_id");
}

// The id must be that of the open match; one that is finished or given up is refused, as its
// record is gone.
Json& findMatch(Player& player, const Request& request) {
    Json& party = standing(player);
    if (!party.contains("match") || party.at("match").at("id") != matchIn(request)) {
        throw Refusal{400, "no such match"};
    }
    return party["match"];
}

// With an id, only the open match of that id will do. Without one, a match that is still open goes
// on and costs nothing more, and only if there is none does a new one use up one of the three
// daily challenges.
Json& openMatch(Player& player, const Request& request) {
    constexpr int64_t kMostChallenges = 3;
    Json& party = standing(player);
    if (matchIn(request) != 0) {
        return findMatch(player, request);
    }
    if (!party.contains("match")) {
        if (party.at("used") >= kMostChallenges) {
            throw Refusal{400, "no challenges left"};
        }
        const std::string code = request.body.at("user_code");
        party["used"] = party.at("used").get<int64_t>() + 1;
        party["match"] = {{"id", player.world.newTransaction()},
                          {"rival", std::stoll(code.substr(std::string("party").size()))},
                          {"results", Json::array()}};
    }
    return party["match"];
}

Json start(Player& player, const Request& request) {
    const Json match = openMatch(player, request);
    // Party 2 begins at 17 + 1 * 3 = 20, and its deck_position 3 is crew 22.
    const int64_t first =
        kFirstPosition + (request.number("user_pirates_gp_party_position") - 1) * kDecks;
    const Json& fight = ArenaFights::open(player, ArenaFights::GRAND_PARTY, [&] {
        const Json event = currentEvent();
        // The rules come from the event, or from the default when none is running, but the two
        // times below replace whatever the event says.
        Json rule = Json::parse(event.value("ruleJson", R"({"rule_type":2})"));
        rule["limit_time"] = 90;
        rule["trigger_time"] = 30;
        FightTeam own =
            FightTeam::of(player, Arena::crew(player, first + request.number("deck_position") - 1));
        // The leader belongs to the party and not to the deck, so all three crews are searched,
        // even those that don't fight now.
        for (int64_t deck = 0; deck < kDecks; ++deck) {
            const Json crew = Arena::crew(player, first + deck);
            for (const Json& member : crew.at("user_pirates_deck_characters")) {
                if (member.value("leader", false)) {
                    own.leader =
                        player.character(member.at("user_character_id")).at("character_id");
                }
            }
        }
        const int64_t rival = match.at("rival");
        // The number of results so far chooses the rival's deck: the first fight meets deck 0, the
        // second deck 1, the third deck 2.
        FightTeam other = deckOf(rival, std::ssize(match.at("results")));
        other.leader = leaderOf(rival);
        return ArenaFights::Opening{
            own,
            other,
            "zurovez_eraro_gp",
            {{"rule_json", rule.dump()},
             {"effects_json", event.value("effectsJson", "{}")},
             {"background_ssd_file_name", "zurovez_eraro_cpu_far_01.ssd"},
             {"distant_view_ssd_file_name", "zurovez_eraro_cpu_middle_01.ssd"},
             {"foreground_ssd_file_name", "zurovez_eraro_cpu_near_01.ssd"},
             {"battle_bgm_file_name", "bgm_zurovez_eraro_single_match_normal.ogg"}}};
    });
    return {{"user_zurovez_eraro_battle_id", fight.at("id")},
            {"user_zurovez_eraro_gp_match_id", match.at("id")},
            {"current_user", player.figures}};
}

// ArenaFights ends the fight, and the callback adds to the answer what the match needs. The match
// is decided once either side has two results: won, lost, won makes a won match. Results other
// than these two count for neither side and leave it open.
Json finish(Player& player, const Request& request) {
    return ArenaFights::finish(player, request, [&player](Json&, Json& answer) {
        constexpr int64_t kEnough = 2;
        Json& party = standing(player);
        Json& match = party["match"];
        match["results"].push_back(answer.at("result_type"));
        const auto count = [&match](int64_t result) {
            return std::ranges::count_if(match.at("results"),
                                         [result](const Json& each) { return each == result; });
        };
        const int64_t rival = match.at("rival");
        answer["enemy"] = tellRival(rival);
        // This win count is read before a decided match raises it, so it doesn't include the
        // present one.
        answer["ally"] = {{"user_name", player.figures.value("nickname", "")},
                          {"win_count", party.at("wins")}};
        const bool isWon = count(kWon) >= kEnough;
        if (isWon || count(kLost) >= kEnough) {
            // The answer has this field only when the match is decided.
            answer["gp_match_result_type"] = isWon ? kWon : kLost;
            party["wins"] = party.at("wins").get<int64_t>() + (isWon ? 1 : 0);
            // From here on the reference to the match is dead, so the rival and the results have
            // to be read earlier.
            party.erase("match");
        }
    });
}

}  // namespace

// Goes through standing() so that yesterday's count is cleared before it is read.
int64_t GrandParties::usedToday(Player& player) {
    return standing(player).at("used");
}

GrandParties::GrandParties(World& world) {
    world.requests.add("GET /zurovez_eraro_gp", home);
    world.requests.add("GET /pirates_gp_opponents.json", tellRivals);
    world.requests.add("POST /pirates_gp_opponents/matching", searchRivals);
    world.requests.add("POST /pirates_gp_tutorial/finish", [](Player& player, const Request&) {
        standing(player)["is_first"] = false;
        return Json::object();
    });
    world.requests.add("GET /zurovez_eraro_gp_matches/exist",
                       [](Player& player, const Request& request) {
                           // Called only for its refusal; if the match is still open, an empty
                           // object is answer enough.
                           findMatch(player, request);
                           return Json::object();
                       });
    world.requests.addForEachTime("POST /zurovez_eraro_gp_matches/battle_start", start);
    world.requests.addForEachTime(
        "POST /zurovez_eraro_gp_matches/battle_execute",
        [](Player& player, const Request& request) {
            // The fight was worked out by start(), so this only hands out its stored description.
            return ArenaFights::find(player, ArenaFights::numberIn(request)).at("description");
        });
    world.requests.addForEachTime("POST /zurovez_eraro_gp_matches/battle_finish", finish);
}

}  // namespace sample
