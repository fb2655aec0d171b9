/*
 * Answers requests for rankings of players and alliances by computing the entries from their place
 * numbers and the player's own figures, rather than reading a stored list. The constructor ties
 * paths to handlers; many come from answer(), which joins a range, top() or around(), with an
 * entry maker, and createList() walks the places. The shared state is the player's "rankings"
 * note: "place" says where he stands, "results" names the finished events he hasn't been told of.
 * A result handler strikes the event from that list with tellOnce() before reward() picks table
 * rows and mails their gifts, so a repeated request pays nothing more.
 */
#include "sample/server/features/Rankings.h"

#include <algorithm>
#include <map>

#include "framework/core/Clock.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Arena.h"
#include "sample/server/features/ArenaEvents.h"
#include "sample/server/features/Boards.h"
#include "sample/server/features/Mails.h"
#include "sample/server/features/RunGames.h"

namespace sample {

namespace {

constexpr int64_t kTop = 100;
// Counted on either side of the player, so a list around him has at most 41 entries.
constexpr int64_t kAround = 20;
// Used when the notes hold no place. figureAt() also measures from it when the player's place is
// below 1.
constexpr int64_t kOwnPlace = 345;
// Keep this a multiple of kPage: the number of pages is a whole-number division, here 10, and
// would drop a last page that is only partly filled.
constexpr int64_t kLeaguePlaces = 10'000;
constexpr int64_t kPage = 1'000;

int64_t placeOf(Player& player) {
    return Rankings::placeOf(player);
}

// ---- entries ----

// They are made up, the same each time. All rankings read what they know of one.
Json describe(int64_t place) {
    constexpr const char* kNames[] = {"アンナ", "ブルーノ", "クララ",   "ダリオ", "エルザ",
                                      "フィン", "グレタ",   "ヒューゴ", "イルマ", "ヨナス"};
    constexpr const char* kTitles[] = {"波の友", "嵐を越えし者", "宝の番人"};
    // Remainders pick from the short lists, so neighbours differ and a place looks the same on
    // every request. Place 345 gives captain 4, the sixth name, the first title, level 300 - 8 =
    // 292 and grade 21 - 17 = 4.
    const int64_t captain = 1 + place % 9;
    const std::string name = kNames[place % std::size(kNames)];
    Json entry = {{"id", 900'000 + place},
                  {"code", std::to_string(800'000'000 + place)},
                  {"nickname", name},
                  {"achievement", kTitles[place % std::size(kTitles)]},
                  {"character_id", captain},
                  {"profile_character_id", captain},
                  {"level", std::max<int64_t>(300 - place / 40, 1)},
                  {"pirates_grade_id", std::clamp<int64_t>(21 - place / 20, 1, 21)}};
    return entry;
}

// Starts from the made-up entry of place 0, so the player's entry has the same keys as the others.
// What isn't overwritten stays, such as the pirates_grade_id of 21. The captain is the first of
// crew 0, which must not be empty.
Json describe(const Player& player) {
    Json entry = describe(0);
    entry["id"] = player.id();
    entry["code"] = player.code();
    entry["nickname"] = player.figures.value("nickname", "");
    entry["achievement"] = player.figures.value("achievement", "");
    entry["level"] = player.figures.value("level", 1);
    entry["character_id"] = entry["profile_character_id"] =
        player.character(player.crew(0).front()).at("character_id");
    return entry;
}

// What somebody at that place has: more than the player if he stands before him.
int64_t figureAt(Player& player, int64_t place, int64_t own, int64_t step) {
    // Somebody without a place still needs a point to measure from, or the figures of the top
    // would hardly differ from his own.
    const int64_t ownPlace = placeOf(player) > 0 ? placeOf(player) : kOwnPlace;
    // With own = 1,000, step = 5 and the player at 345, place 340 has 1,025, place 345 exactly
    // 1,000 and place 365 only 900. Far behind him the figure stops at 0 instead of turning
    // negative.
    return std::max<int64_t>(own + (ownPlace - place) * step, 0);
}

// The place must be at least 1, since the points are divided by it; createList() sees to that. For
// the same reason a player whose place is below 1 is never taken for one of the entries.
Json createEntry(Player& player, int64_t place) {
    constexpr int64_t kScoreStep = 500;
    const bool isOwn = place == placeOf(player);
    Json user = isOwn ? describe(player) : describe(place);
    // The bounty is kept and sent as text, so it is turned into a number only for the sum.
    const int64_t bounty = std::atoll(player.figures.value("current_bounty", "0").c_str());
    user["bounty"] = std::to_string(figureAt(player, place, bounty, 10'000));
    // The user's fields stand both at the top level and under "user", so a ranking can read them
    // from either.
    Json entry = user;
    // Falls with the place and needs nothing of the player: place 1 has 2,000,000, place 345 has
    // 5,797 and from there 115 consumed and 57 battles. Beyond place 200,000 the lower limit of 10
    // applies.
    const int64_t points = std::max<int64_t>(2'000'000 / place, 10);
    const int64_t captain = user.at("character_id");
    entry.update(
        {{"user", user},
         {"rank", place},
         {"ranking", place},
         {"rank_difference", place % 3 - 1},
         {"ranking_point", figureAt(player, place, Arena::standing(player).at("points"), 5)},
         {"ranking_score", points},
         {"consumed_count", points / 50},
         {"score", figureAt(player, place, RunGames::bestScore(player), kScoreStep)},
         {"treasure_point", points},
         {"vincla_battle_point", points},
         {"battle_count", points / 100},
         {"rescue_count", place % 40},
         {"leader_character_id", captain},
         {"zurovez_eraro_deck", {captain, 2, 3, 0, 4, 5, 6, 0}},
         {"user_assault_rumble_event",
          {{"total_max_score",
            figureAt(player, place, ArenaEvents::bestScore(player), kScoreStep)}}},
         {"map_game_result", {{"league_number", 3}, {"rank", place}}},
         {"vincla_alliance_rank_id", 1 + place % 20},
         {"alliance_name", place % 4 == 0 ? "" : "蒼海同盟"}});
    // Has to follow the update, which has just put an invented alliance name there. A player
    // without an alliance gets an empty one.
    if (isOwn) {
        entry["alliance_name"] =
            player.notes.value("alliance", Json::object()).value("name", std::string());
    }
    return entry;
}

// Builds on a player's entry and replaces the "id" at its top level with the alliance's. The
// nested "user" keeps his own id, and the alliance's invented name comes from his nickname.
Json createAlliance(Player& player, int64_t place) {
    Json entry = createEntry(player, place);
    // The fifth one doesn't exist any more.
    entry.update({{"id", place == 5 ? 0 : 700'000 + place},
                  {"name", entry.at("user").at("nickname").get<std::string>() + "同盟"},
                  {"description", "毎日みんなで航海しよう！"},
                  {"member_count", 1 + place % 10},
                  {"total_bounty", entry.at("bounty")}});
    const Json own = player.notes.value("alliance", Json::object());
    // Comes last so that the player's real alliance wins over the invented one, even at place 5,
    // where the id would otherwise be 0. Without an alliance in his notes the invented one stays.
    if (place == placeOf(player) && own.contains("id")) {
        entry.update({{"id", own.at("id")}, {"name", own.at("name")}});
    }
    return entry;
}

using Create = Json (*)(Player&, int64_t);

// Both ends are included. A first place below 1 is raised to 1, and a last place before the first
// gives an empty list.
Json createList(Player& player, int64_t first, int64_t last, Create create = createEntry) {
    Json entries = Json::array();
    for (int64_t place = std::max<int64_t>(first, 1); place <= last; ++place) {
        entries.push_back(create(player, place));
    }
    return entries;
}

Json top(Player& player, Create create = createEntry) {
    return createList(player, 1, kTop, create);
}

// Who has no place has nobody around him.
Json around(Player& player, Create create = createEntry) {
    // Place 345 gives 325 to 365. Place 5 gives 1 to 25, because createList() cuts off what would
    // lie before the first.
    const int64_t place = placeOf(player);
    return place < 1 ? Json::array() : createList(player, place - kAround, place + kAround, create);
}

// Makes a handler out of a range and an entry maker. The maker is passed on explicitly because
// default arguments are lost when top() or around() is called through a pointer. The handler keeps
// the pointer to the list's name, not a copy of the text, so the name has to outlive it, as a
// literal does.
Requests::Handler answer(const char* list, Json (*entries)(Player&, Create),
                         Create create = createEntry) {
    return [=](Player& player, const Request&) -> Json {
        return {{list, entries(player, create)},
                {"current_rank", placeOf(player)},
                {"current_ranking", placeOf(player)},
                {"current_score", Arena::standing(player).at("points")},
                {"next_ranking_aggregate_start_at", Clock::wallSeconds() + 3'000}};
    };
}

// A page is long: only what the board game reads.
Json createLeagueEntry(Player& player, int64_t place) {
    // The whole entry is built and then cut down, so its figures agree with those of the other
    // rankings.
    const Json entry = createEntry(player, place);
    const Json& user = entry.at("user");
    return {{"rank", place},
            {"treasure_point", entry.at("treasure_point")},
            {"leader_character_id", entry.at("leader_character_id")},
            {"user",
             {{"id", user.at("id")},
              {"nickname", user.at("nickname")},
              {"achievement", user.at("achievement")},
              {"level", user.at("level")}}}};
}

Json leaguePage(Player& player, const Request& request) {
    // A page below 1 counts as the first. Page 2 covers the places 1,001 to 2,000.
    const int64_t page = std::max<int64_t>(request.number("page", 1), 1);
    return {
        {"max_page", kLeaguePlaces / kPage},
        {"rank_data", createList(player, (page - 1) * kPage + 1, page * kPage, createLeagueEntry)}};
}

Json leagueAround(Player& player, const Request&) {
    return {{"max_page", 1}, {"rank_data", around(player)}};
}

Json standing(Player& player) {
    return {{"rank", placeOf(player)}, {"rank_rate", 12.5}};
}

Json allianceStanding(Player& player) {
    Json alliance = standing(player);
    alliance["vincla_alliance_rank_id"] = alliance["assault_rumble_alliance_rank_id"] = 6;
    return alliance;
}

// ---- results ----

// Of whoever has taken part in an event that is over, and only once.
bool tellOnce(Player& player, const char* event) {
    // Asking for the list creates it as null if it is missing, and "rankings" with it.
    // Rankings::placeOf() copes with that, since a note without "place" gives the default.
    Json& results = player.notes["rankings"]["results"];
    const auto found = std::ranges::find(results, event);
    // The check for a list matters even when something was found: a single JSON text is iterated
    // as a range of one, so it could match without being a list.
    if (!results.is_array() || found == results.end()) {
        return false;
    }
    // Striking the name is what makes it happen once. From ["festival", "run"], asking for "run"
    // answers true and leaves ["festival"]; asking again answers false.
    results.erase(found);
    return true;
}

// Rows tell of their gift in columns or in one text.
Json giftOf(const Json& row) {
    static const std::map<std::string, std::string> kNames{
        {"GiftItem::Jewel", "dpoint"},
        {"GiftItem::Money", "money"},
        {"GiftItem::ExchangePoint", "exchange_point"},
        {"GiftItem::FellowshipPoint", "fellowship_point"},
        {"Item::QuestKey", "item_quest_key"}};
    // Only the type differs between the two kinds of row; the quantity is a column in both. A
    // jewel row with quantity 5 becomes ["dpoint", 0, 5]. A type that isn't in the map throws, so
    // a new kind of gift has to be added there first.
    const std::string type = row.contains("giftItemJson")
                                 ? Json::parse(row.at("giftItemJson").get<std::string>()).at("type")
                                 : row.at("contentType");
    return {kNames.at(type), 0, row.at("quantity")};
}

// Sends what a place has won, and answers the rewards' ids.
Json reward(Player& player, const char* event, const char* table, const char* column, int64_t value,
            int64_t place = 0) {
    Json ids = Json::array();
    Json gives = Json::array();
    for (const Json& row : masterRows(table)) {
        // Tables name these columns in two ways. A row with neither gets 0 for both ends and so
        // matches no place above 0.
        const int64_t first = row.value("rankTop", row.value("rankingTop", int64_t{0}));
        const int64_t last = row.value("rankBottom", row.value("rankingBottom", int64_t{0}));
        // The column has to hold the value, and the place has to lie within the row's range, ends
        // included: place 3 fits a row from 1 to 10. A place of 0 skips the range, for tables
        // whose rows are chosen by the column alone.
        if (row.at(column) == value && (place == 0 || (first <= place && place <= last))) {
            ids.push_back(row.at("serverId"));
            gives.push_back(giftOf(row));
        }
    }
    // All gifts go out in one mail after the loop, and no mail is sent if no row matched.
    if (!gives.empty()) {
        Mails::send(player, {{"title", "ランキング報酬"}, {"message", event}, {"gives", gives}});
    }
    return ids;
}

Json leagueResult(Player& player, const Request&) {
    constexpr int64_t kLeague = 1;
    constexpr int64_t kPlace = 12;
    Json reply = {{"current_map_game_league_id", 2},
                  {"current_map_game_league_rank", placeOf(player)},
                  {"current_map_game_league_rank_rate", "12.5"},
                  {"current_treasure_point", 5'000},
                  {"next_rank_range_point", 1'200},
                  {"next_rank_rate_range_point", 300}};
    // Replaces the whole reply, so the fixed figures above reach only a player to whom the board
    // isn't open. The past result must be added after this or it would be lost.
    if (Boards::isOpenTo(player)) {
        reply = Boards::state(player);
    }
    if (tellOnce(player, "board game")) {
        reply.update({{"previous_map_game_league_id", kLeague},
                      {"reward_map_game_league_number", 1},
                      {"reward_map_game_league_rank", kPlace},
                      {"reward_map_game_league_rank_rate", "0.5"},
                      {"given_league_rank_reward_ids",
                       reward(player, "ボードゲームの順位報酬です。", "MstMapGameLeagueRankRewards",
                              "leagueId", kLeague, kPlace)}});
    }
    return reply;
}

Json festivalResult(Player& player, const Request&) {
    constexpr int64_t kFestival = 901;
    constexpr int64_t kPlace = 3;
    // Asked before anything is paid, because reward() itself doesn't remember what it has sent. An
    // empty object means there is nothing to tell.
    if (!tellOnce(player, "festival")) {
        return Json::object();
    }
    return {{"great_feast_id", kFestival},
            {"rank", kPlace},
            {"great_feast_ranking_reward_ids",
             reward(player, "大宴の順位報酬です。", "MstGreatFeastRankingReward", "greatFeastId",
                    kFestival, kPlace)}};
}

Json arenaEventResult(Player& player, const Request&) {
    if (!tellOnce(player, "arena event")) {
        return Json::object();
    }
    constexpr int64_t kEvent = 901;
    constexpr int64_t kPlace = 7;
    // The ids are dropped here: the reply only says that the reward was received, while the gifts
    // arrive by mail.
    reward(player, "アリーナイベントの順位報酬です。", "MstAssaultRumbleEventRankReward",
           "assaultRumbleEventId", kEvent, kPlace);
    return {{"assault_rumble_event_id", kEvent},
            {"reward_received", true},
            {"user", {{"rank", kPlace}, {"rank_rate", "0.5"}}},
            {"alliance",
             {{"rank", 40}, {"rank_rate", "12.5"}, {"assault_rumble_alliance_rank_id", 6}}}};
}

Json runResult(Player& player, const Request&) {
    constexpr int64_t kEvent = 901;
    constexpr int64_t kRank = 1;
    if (!tellOnce(player, "run")) {
        return Json::object();
    }
    // The value is a list holding a single object, hence the additional braces. reward() gets no
    // place, so the rows are chosen by runGameRankId alone and the rank of 88 is only shown.
    return {{"run_game_event_stage_reward_infos",
             {{{"run_game_event_id", kEvent},
               {"run_game_event_stage_num", 1},
               {"status", "received"},
               {"rank", 88},
               {"rank_rate", "2.5"},
               {"run_game_rank_id", kRank},
               {"run_game_event_rank_reward_ids",
                reward(player, "ランの順位報酬です。", "MstRunGameEventRankReward", "runGameRankId",
                       kRank)}}}}};
}

}  // namespace

// It is among his notes.
int64_t Rankings::placeOf(Player& player) {
    // Null is checked first because value() throws on anything but an object. A stored place below
    // 1 is returned as it is and means that the player has no place.
    return player.notes["rankings"].is_null() ? kOwnPlace
                                              : player.notes["rankings"].value("place", kOwnPlace);
}

Rankings::Rankings(World& world) {
    Requests& requests = world.requests;
    requests.add("GET /bounty_rankings/user_around", answer("rankings", around));
    requests.add("GET /bounty_rankings/user_top", answer("rankings", top));
    requests.add("GET /bounty_rankings/user_rising_rankers", answer("rankings", top));
    requests.add("GET /bounty_rankings/alliance_around",
                 answer("rankings", around, createAlliance));
    requests.add("GET /bounty_rankings/alliance_top", answer("rankings", top, createAlliance));
    requests.add("GET /bounty_rankings/alliance_rising_rankers",
                 answer("rankings", top, createAlliance));

    requests.add("GET /zurovez_eraro_stages/around_rankings", answer("ranking_datas", around));
    requests.add("GET /zurovez_eraro_stages/*/rankings", answer("ranking_datas", top));
    requests.add("GET /zurovez_eraro_stages/previous_rankings/*", answer("ranking_datas", top));

    requests.add("GET /assault_rumble_event/rank", [](Player& player, const Request&) -> Json {
        // Until the player has a score he is shown with rank 0, whatever place his notes hold; the
        // alliance's standing is sent either way.
        const bool hasFought = ArenaEvents::bestScore(player) > 0;
        return {{"user", hasFought ? standing(player) : Json{{"rank", 0}, {"rank_rate", 0}}},
                {"alliance", allianceStanding(player)}};
    });
    requests.add("GET /assault_rumble_event/rank/user/around", answer("ranked_records", around));
    requests.add("GET /assault_rumble_event/rank/user/top", answer("ranked_records", top));
    requests.add("GET /assault_rumble_event/result", arenaEventResult);

    requests.add("GET /vincla_battle_events/*/rank", [](Player& player, const Request&) -> Json {
        return {{"user_rank", standing(player)}, {"alliance_rank", allianceStanding(player)}};
    });
    requests.add("GET /vincla_battle_events/*/user_around_ranks", answer("ranked_records", around));
    requests.add("GET /vincla_battle_events/*/user_top_ranks", answer("ranked_records", top));
    requests.add("GET /vincla_battle_events/*/alliance_around_ranks",
                 answer("ranked_records", around, createAlliance));
    requests.add("GET /vincla_battle_events/*/alliance_top_ranks",
                 answer("ranked_records", top, createAlliance));

    requests.add("GET /great_feasts/rankings", answer("ranking_datas", top));
    requests.add("GET /great_feasts/around_rankings", answer("ranking_datas", around));
    requests.add("GET /great_feasts/my_ranking", [](Player& player, const Request&) -> Json {
        const int64_t place = placeOf(player);
        // Without a place the reply is an empty object. createEntry() must not be reached with 0,
        // as it divides by the place.
        return place < 1 ? Json::object() : Json{{"ranking_data", createEntry(player, place)}};
    });
    requests.add("POST /great_feasts/receive_ranking_reward", festivalResult);

    requests.add("GET /map_game_leagues/around_ranks", leagueAround);
    requests.add("GET /map_game_leagues/*/ranks", leaguePage);
    requests.add("GET /user_map_game_leagues", leagueResult);

    requests.add("GET /run_game_events/ranking_around_user",
                 [](Player& player, const Request& request) {
                     // Makes the common handler and calls it at once, then adds the fields that
                     // only this ranking sends.
                     Json reply = answer("ranking_datas", around)(player, request);
                     reply["current_rank_id"] = 2;
                     reply["current_rank_rate"] = "15";
                     reply["rank_border_scores"] = {{{"rank_id", 1}, {"score", 10'000}},
                                                    {{"rank_id", 2}, {"score", 1'000}}};
                     return reply;
                 });
    requests.add("GET /run_game_events/ranking_top", answer("ranking_datas", top));
    requests.add("POST /run_game_events/receive_rewards", runResult);
}

}  // namespace sample
