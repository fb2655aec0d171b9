/*
 * Leads a player's crew over a map of grids, column by column, until the goal in column 7. begin
 * takes one stamina and lays the map; then arrive, a fight where the grid has one, and finish with
 * the chosen rewards repeat for one grid per column. Quests tell their outcome through
 * Trails::begin and Trails::win, arena fights through executeFight and finishFight. Both write
 * battle_result into the grid, and report must confirm it before finish. Everything is kept in
 * notes["trail"] and reached through stateOf, which also notices a new day.
 */
#include "sample/server/features/Trails.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "framework/core/UtilityForDateTime.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Arena.h"
#include "sample/server/features/ArenaFights.h"

namespace sample {

namespace {

constexpr int64_t kEvent = 901;
constexpr int64_t kLessonsEvent = 904;
constexpr int64_t kStamina = 5;
constexpr int64_t kMostStamina = 9;
constexpr int64_t kSmallMeat = 1012;
// The column whose grid ends the run. Column 1 is the start and has no grid, so a run is six grids
// long.
constexpr int64_t kGoal = 7;
// These two are values of battle_result, where -1 means that nobody has fought yet.
constexpr int kWon = 1;
constexpr int kLost = 2;
constexpr int kTooLate = 422;
constexpr size_t kPage = 8;

// Handlers call this again while they hold references to grids. That works because it replaces
// nothing but stamina, day and recovered once the notes exist; the grids are exchanged in begin
// alone.
Json& stateOf(Player& player) {
    Json& trail = player.notes["trail"];
    if (trail.is_null()) {
        trail = {{"stamina", kStamina},
                 {"recovered", 0},
                 {"day", 0},
                 {"on", false},
                 {"grids", Json::array()},
                 {"food", Json::object()},
                 {"friends", Json::object()},
                 {"events", Json::array()},
                 {"levels", Json::object()},
                 {"defeated", 0}};
    }
    const int64_t today = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    if (trail.at("day") != today) {
        // A new player has day 0 and gets no rest, so he starts with 5 and not 6. Later a new day
        // gives 1, however many days have passed: 8 becomes 9, and 9 stays.
        const int64_t rested = trail.at("day") == 0 ? 0 : 1;
        trail["stamina"] = std::min(trail.at("stamina").get<int64_t>() + rested, kMostStamina);
        trail.update({{"day", today}, {"recovered", 0}});
    }
    return trail;
}

// A missing count is taken as 0, and none falls below 0: 3 with an amount of -5 gives 0.
void add(Json& counts, int64_t id, int64_t amount) {
    Json& count = counts[std::to_string(id)];
    count = std::max<int64_t>((count.is_null() ? 0 : count.get<int64_t>()) + amount, 0);
}

// The notes keep counts as an object with the ids as text keys; the game gets a list of pairs,
// with the ids as numbers again.
Json listCounts(const Json& counts, const char* id, const char* count) {
    Json list = Json::array();
    for (const auto& [key, value] : counts.items()) {
        list.push_back({{id, std::stoll(key)}, {count, value}});
    }
    return list;
}

// What the id means depends on the type, and give is where that is decided.
Json reward(const char* type, int64_t id, int64_t quantity) {
    return {{"content_type", type}, {"content_id", id}, {"quantity", quantity}};
}

// ---- the map ----

Json createGrid(const char* type, int64_t id, int64_t column, int64_t row, const Json& rewards) {
    // Both -1 values mean not yet: no fight and no level chosen. Grids other than quests have no
    // levels, so startQuest refuses whatever level is asked for there.
    return {{"trail_grid_type", type},
            {"trail_grid_id", id},
            {"position_x", column},
            {"position_y", row},
            {"arrived", false},
            {"finished", false},
            {"battle_result", -1},
            {"battle_finished", false},
            {"quest_levels", std::string(type) == "TrailGridQuest" ? Json{1, 2, 3} : Json::array()},
            {"quest_level_index", -1},
            {"rewards", rewards},
            {"reward_indices", Json::array()}};
}

// The grids must stand in the order of their columns, for currentGrid and isUsedUp take the last
// match as the furthest. No column from 2 to 7 may be left out either, as arrive moves by exactly
// one. Treasure and favorite grids need three rewards, since arrive may set the indices 0, 1 and 2
// on them.
Json createMap() {
    const Json statues{reward("TrailStatue", 11, 1), reward("TrailStatue", 21, 1),
                       reward("Item::ShipEnhance", 1, 5)};
    const Json food{reward("TrailFavorite", 1, 1), reward("TrailFavorite", 2, 1),
                    reward("TrailFavorite", 3, 1)};
    const Json treasures{reward("Jewel", 0, 1), reward("Item::StaminaRecoverMeat", kSmallMeat, 2),
                         reward("Item::TrailTicket", 0, 30)};
    return {
        createGrid("TrailGridTreasure", 1, 2, 1, statues),
        createGrid("TrailGridFavorite", 1, 2, 2, food),
        createGrid("TrailGridQuest", 1, 3, 1, treasures),
        createGrid("TrailGridEvent", 1, 3, 2,
                   {reward("TrailCharacterEvent", 11, 1), reward("TrailCharacterEvent", 12, 1)}),
        createGrid("TrailGridTreasure", 2, 3, 3, treasures),
        createGrid("TrailGridZurovezEraro", 1, 4, 1,
                   {reward("TrailStatue", 12, 1), reward("TrailStatue", 32, 1),
                    reward("TrailFavorite", 1, 2)}),
        createGrid("TrailGridBonus", 1, 4, 2, Json::array()),
        createGrid("TrailGridFavorite", 2, 5, 1, food),
        createGrid("TrailGridEvent", 5, 5, 2,
                   {reward("TrailCharacterEvent", 51, 1), reward("TrailCharacterEvent", 52, 1)}),
        createGrid("TrailGridQuest", 2, 5, 3, treasures),
        createGrid("TrailGridTreasure", 3, 6, 1,
                   {reward("TrailStatue", 13, 1), reward("Item::EffectPencil", 1007, 1),
                    reward("Item::TrailTicket", 0, 50)}),
        createGrid("TrailGridZurovezEraro", 2, 6, 2, treasures),
        createGrid("TrailGridQuest", 3, kGoal, 1, Json::array())};
}

// The first one has nothing but battles, each with a crew that is lent.
Json createLessonsMap() {
    // Two rewards are enough here: the map has no event grids and begin clears the events, so
    // AllOrNothing can't be in force and ask for a third.
    const Json food{reward("TrailFavorite", 1, 1), reward("TrailFavorite", 2, 1)};
    // Favorite grid 1 occurs twice, in columns 2 and 6. A grid is therefore known by its position,
    // not by type and id.
    return {createGrid("TrailGridFavorite", 1, 2, 1, food),
            createGrid("TrailGridQuest", 11, 3, 1, food),
            createGrid("TrailGridFavorite", 2, 4, 1, food),
            createGrid("TrailGridQuest", 12, 5, 1, food),
            createGrid("TrailGridFavorite", 1, 6, 1, food),
            createGrid("TrailGridQuest", 13, kGoal, 1, Json::array())};
}

bool isInLesson(const Player& player) {
    return player.notes.value("trail_lesson", false);
}

// tellGrid shows this team and startFight fights it; as both ask here, the player meets the one he
// was shown. Grid 2 has the stronger one, with 8 and 30 in place of 1 and 3.
FightTeam enemyOn(const Json& grid) {
    const bool isStrong = grid.at("trail_grid_id") == 2;
    return FightTeam::madeUp(isStrong ? "荒くれ者の頭" : "荒くれ者", {107, 108, 101, 104},
                             isStrong ? 8 : 1, isStrong ? 30 : 3);
}

bool isArena(const Json& grid) {
    return grid.at("trail_grid_type") == "TrailGridZurovezEraro";
}

Json tellGrid(const Json& grid) {
    Json told = grid;
    // An arena grid keeps its rewards hidden until it has a result, the others just until the crew
    // arrives. The hiding is done in the copy, so the stored rewards stay whole.
    const bool isShown = grid.at("battle_result") == -1 ? !isArena(grid) : true;
    if (!grid.at("arrived") || !isShown) {
        told["rewards"] = Json::array();
    }
    if (isArena(grid)) {
        const FightTeam enemy = enemyOn(grid);
        told["pirates_opponent"] = {
            {"user_name", enemy.name}, {"user_code", "trail"}, {"user_pirates_deck", enemy.deck()}};
    }
    return told;
}

Json begin(Player& player, const Request&) {
    Json& trail = stateOf(player);
    // A run must be over before the next begins, or its grids would be overwritten halfway.
    if (trail.at("on") || trail.at("stamina") < 1) {
        throw Refusal{kTooLate, "no new run now"};
    }
    trail["stamina"] = trail.at("stamina").get<int64_t>() - 1;
    trail["on"] = true;
    trail["grids"] = isInLesson(player) ? createLessonsMap() : createMap();
    // Events, food and friends belong to one run and start empty. The beaten levels and the
    // defeated one are left alone and last from run to run.
    trail["events"] = Json::array();
    trail["food"] = Json::object();
    trail["friends"] = Json::object();
    return Json::object();
}

Json top(Player& player, const Request&) {
    const Json& trail = stateOf(player);
    return {{"trail_event_id", isInLesson(player) ? kLessonsEvent : kEvent},
            {"trail_tutee", isInLesson(player)},
            {"stamina", trail.at("stamina")},
            {"daily_stamina_recovery_count", trail.at("recovered")},
            {"defeat_level", trail.at("defeated")},
            {"adventure_ticket", player.figures.value("trail_ticket", 0)},
            {"on_adventure", trail.at("on")}};
}

Json list(Player& player, const Request& request) {
    const Json& grids = stateOf(player).at("grids");
    const auto page = static_cast<size_t>(request.number("page", 1));
    Json told = Json::array();
    // Pages count from 1. The usual map has 13 grids: page 1 tells 0 to 7, page 2 tells 8 to 12,
    // and a later page is empty.
    for (size_t i = (page - 1) * kPage; i < std::min(page * kPage, grids.size()); ++i) {
        told.push_back(tellGrid(grids[i]));
    }
    return {{"user_trail_event_grids", told},
            {"page", page},
            {"page_total", (grids.size() + kPage - 1) / kPage}};
}

Json figures(Player& player, const Request&) {
    const Json& trail = stateOf(player);
    return {{"user_quest_levels", listCounts(trail.at("levels"), "trail_grid_quest_id", "level")},
            {"trail_character_event_ids", trail.at("events")},
            {"user_trail_event_favorites",
             listCounts(trail.at("food"), "trail_favorite_id", "quantity")},
            {"user_trail_event_characters",
             listCounts(trail.at("friends"), "trail_grid_event_id", "exp")}};
}

// ---- on the way ----

// Where the crew stands; null at the start.
Json* currentGrid(Player& player) {
    Json* current = nullptr;
    for (Json& grid : stateOf(player)["grids"]) {
        // Passed grids stay marked as arrived, so the last one in the list is where the crew is
        // now.
        current = grid.at("arrived") ? &grid : current;
    }
    // After the goal the old grids keep their marks until the next begin; without this test the
    // crew would still seem to stand there.
    return stateOf(player).at("on") ? current : nullptr;
}

Json& gridIn(Player& player, const Request& request) {
    for (Json& grid : stateOf(player)["grids"]) {
        // The star in the path holds column and row as one text, such as 3,1.
        if (grid.at("position_x").dump() + "," + grid.at("position_y").dump() ==
            request.stars.at(0)) {
            return grid;
        }
    }
    throw Refusal{404, "no such grid"};
}

Json& crewsGrid(Player& player, const Request& request) {
    Json& grid = gridIn(player, request);
    // Compared by address, since type and id can occur twice on a map. A finished grid is refused
    // so that its rewards can't be taken again; between runs currentGrid is null and nothing
    // passes.
    if (&grid != currentGrid(player) || grid.at("finished")) {
        throw Refusal{kTooLate, "the crew stands somewhere else"};
    }
    return grid;
}

bool isUsedUp(const Json& trail, const std::string& type, int64_t character) {
    // The column where this character's event grid was finished; 1, the start, if there was none.
    int64_t since = 1;
    for (const Json& grid : trail.at("grids")) {
        if (grid.at("finished") && grid.at("trail_grid_type") == "TrailGridEvent" &&
            grid.at("trail_grid_id") == character) {
            since = grid.at("position_x");
        }
    }
    // Only grids after that column count. An event won in column 3 still works while the crew
    // stands on a favorite grid in column 5, and is used up once that grid is finished.
    return std::ranges::any_of(trail.at("grids"), [&](const Json& grid) {
        return grid.at("finished") && grid.at("trail_grid_type") == type &&
               grid.at("position_x") > since;
    });
}

// An event of a character, which works on grids of that type.
bool isInForce(const Json& trail, const std::string& type, const std::string& way) {
    // Put together with the way, this is the text to look for in the event's type: a treasure grid
    // with Multiple searches for GetTreasure::Multiple. Types other than these two search with the
    // word nothing in front.
    const std::string kind = type == "TrailGridTreasure"   ? "GetTreasure::"
                             : type == "TrailGridFavorite" ? "GetFavorite::"
                                                           : "nothing";
    // A finished grid of that kind has used up what was won before it.
    return std::ranges::any_of(trail.at("events"), [&](const Json& id) {
        const Json& row = masterRow("MstTrailCharacterEvent", "serverId", id);
        return row.value("trailCharacterEventType", "").find(kind + way) != std::string::npos &&
               !isUsedUp(trail, type, row.at("trailGridEventId"));
    });
}

Json arrive(Player& player, const Request& request) {
    Json& grid = gridIn(player, request);
    const Json* const current = currentGrid(player);
    // Arriving again where the crew already stands changes nothing and tells the grid once more,
    // so a repeated request does no harm.
    if (&grid != current) {
        // At the start the crew counts as being in column 1, so the first step leads to column 2.
        // Any row of the next column will do, but the present grid must be finished.
        const int64_t column = current ? current->at("position_x").get<int64_t>() : 1;
        if (!stateOf(player).at("on") || (current && !current->at("finished")) ||
            grid.at("position_x") != column + 1) {
            throw Refusal{kTooLate, "no way there"};
        }
        grid["arrived"] = true;
        // Fixed on arrival: finish then takes these three in place of what the player asks for.
        if (isInForce(stateOf(player), grid.at("trail_grid_type"), "AllOrNothing")) {
            grid["reward_indices"] = {0, 1, 2};
        }
    }
    return {{"user_trail_event_grid", tellGrid(grid)}};
}

Json startQuest(Player& player, const Request& request) {
    Json& grid = crewsGrid(player, request);
    const int64_t level = request.number("quest_level_index", -1);
    // The request names an index, not a level: 0 is level 1. It can be chosen once per grid, and
    // Trails::win later reads the level through it.
    if (grid.at("quest_level_index") != -1 || level < 0 ||
        level >= static_cast<int64_t>(grid.at("quest_levels").size())) {
        throw Refusal{kTooLate, "no such level now"};
    }
    grid["quest_level_index"] = level;
    return Json::object();
}

Json report(Player& player, const Request& request) {
    Json& grid = crewsGrid(player, request);
    if (grid.at("battle_result") == -1) {
        throw Refusal{kTooLate, "nobody has fought"};
    }
    grid["battle_finished"] = true;
    // The rewards are removed for good, so after a defeat finish succeeds only with an empty
    // choice, and the crew moves on with nothing.
    if (grid.at("battle_result") == kLost) {
        grid["rewards"] = Json::array();
    }
    return {{"rewards", grid.at("rewards")}, {"battle_result", grid.at("battle_result")}};
}

void give(Player& player, const Json& reward) {
    Json& trail = stateOf(player);
    const std::string type = reward.at("content_type");
    const int64_t id = reward.at("content_id");
    const int64_t quantity = reward.at("quantity");
    if (type == "TrailStatue") {
        const Json& statue = masterRow("MstTrailStatue", "serverId", id);
        // A statue isn't kept as such: it turns into exp for its character, times the quantity.
        add(trail["friends"], statue.at("trailGridEventId"),
            statue.at("exp").get<int64_t>() * quantity);
    } else if (type == "TrailFavorite") {
        add(trail["food"], id, quantity);
    } else if (type == "TrailCharacterEvent") {
        const Json& event = masterRow("MstTrailCharacterEvent", "serverId", id);
        trail["events"].push_back(id);
        // The event is paid for with the food stored under its character's number. add stops at 0
        // instead of failing, so checkPrice has to come first.
        add(trail["food"], event.at("trailGridEventId"), -event.at("favoriteCount").get<int64_t>());
    } else if (type == "Item::StaminaRecoverMeat" || type == "Item::EffectPencil") {
        player.gainItem(id, quantity);
    } else {
        // Whatever type isn't named here or above is counted as tickets, so a new kind of reward
        // needs its own branch.
        player.gain(type == "Jewel"               ? "dpoint"
                    : type == "Item::ShipEnhance" ? "current_item_ship_enhance_quantity"
                                                  : "trail_ticket",
                    quantity);
    }
}

void checkPrice(Player& player, const Json& reward) {
    if (reward.at("content_type") == "TrailCharacterEvent") {
        const Json& event =
            masterRow("MstTrailCharacterEvent", "serverId", reward.at("content_id"));
        const Json& food = stateOf(player).at("food");
        const std::string key = event.at("trailGridEventId").dump();
        // Food he never got has no entry and counts as 0. Rewards other than events cost nothing
        // and pass.
        if ((food.contains(key) ? food.at(key).get<int64_t>() : 0) < event.at("favoriteCount")) {
            throw Refusal{kTooLate, "not enough food"};
        }
    }
}

Json finish(Player& player, const Request& request) {
    Json& grid = crewsGrid(player, request);
    Json& trail = stateOf(player);
    const std::string type = grid.at("trail_grid_type");
    const bool isFight = isArena(grid) || type == "TrailGridQuest";
    // battle_finished is set by report alone, so a fight that was won but not reported doesn't
    // open the rewards yet.
    if (isFight && !grid.at("battle_finished")) {
        throw Refusal{kTooLate, "the fight isn't reported"};
    }
    Json indices = request.body.value("reward_indices", Json::array());
    if (isInForce(trail, type, "AllOrNothing")) {
        indices = grid.at("reward_indices");
    }
    constexpr size_t kMany = 3;
    // More than one reward needs either the indices set on arrival or an event of the Multiple
    // kind, and then at most three. One or none is allowed without either.
    if (indices.size() > 1 && grid.at("reward_indices").empty() &&
        (indices.size() > kMany || !isInForce(trail, type, "Multiple"))) {
        throw Refusal{kTooLate, "too many"};
    }
    Json given = Json::array();
    // Two passes: a wrong index or a missing price throws here, before the second loop has given
    // anything.
    for (const Json& index : indices) {
        given.push_back(grid.at("rewards").at(index.get<size_t>()));
        checkPrice(player, given.back());
    }
    for (const Json& reward : given) {
        give(player, reward);
    }
    grid["finished"] = true;
    // Leaving the goal ends the run, even after a defeat, and the lesson with it, so the next
    // begin lays the usual map.
    if (grid.at("position_x") == kGoal) {
        trail["on"] = false;
        player.notes["trail_lesson"] = false;
    }
    return {{"rewards", given}, {"bonus_results", Json::array()}};
}

Json eat(Player& player, const Request& request) {
    constexpr int64_t kMostToday = 3;
    Json& trail = stateOf(player);
    int64_t gained = 0;
    for (const Json& dish : request.body.at("items")) {
        const int64_t count = dish.at("quantity");
        // Two small dishes make one stamina, halved for each entry by itself: 3 give 1, and 4 give
        // 2.
        gained += dish.at("item_id") == kSmallMeat ? count / 2 : count;
    }
    // Refused as a whole and before anything is paid: with 2 recovered today, a gain of 2 would
    // make 4.
    if (trail.at("recovered").get<int64_t>() + gained > kMostToday) {
        throw Refusal{400, "enough for today"};
    }
    for (const Json& dish : request.body.at("items")) {
        player.payItem(dish.at("item_id"), dish.at("quantity"));
    }
    // Stamina stops at 9, while the day's count takes the full gain: 8 and 3 give 9, with 3 more
    // recovered.
    trail["stamina"] = std::min(trail.at("stamina").get<int64_t>() + gained, kMostStamina);
    trail["recovered"] = trail.at("recovered").get<int64_t>() + gained;
    return {{"trail_event_stamina", trail.at("stamina")},
            {"daily_stamina_recovery_count", trail.at("recovered")}};
}

// ---- fights of the arena ----

Json startFight(Player& player, const Request& request) {
    const int64_t position = request.number("activate_deck_position", 1);
    const Json* const grid = currentGrid(player);
    // A fight can be opened until executeFight has set a result; after that this grid gives no
    // second chance.
    if (!grid || !isArena(*grid) || grid->at("battle_result") != -1) {
        throw Refusal{400, "nobody to fight here"};
    }
    // The rules and effects are JSON written as text inside the stage, not nested objects.
    const Json stage = {{"stage_num", 1},
                        {"rule_json", R"({"rule_type":2,"limit_time":90,"trigger_time":30})"},
                        {"effects_json", "{}"},
                        {"background_ssd_file_name", "zurovez_eraro_cpu_far_01.ssd"},
                        {"distant_view_ssd_file_name", "zurovez_eraro_cpu_middle_01.ssd"},
                        {"foreground_ssd_file_name", "zurovez_eraro_cpu_near_01.ssd"},
                        {"battle_bgm_file_name", "bgm_zurovez_eraro_single_match_normal.ogg"}};
    const Json& fight = ArenaFights::open(player, ArenaFights::TRAIL, [&] {
        return ArenaFights::Opening{FightTeam::of(player, Arena::crew(player, position)),
                                    enemyOn(*grid), "zurovez_eraro_stage", stage};
    });
    return {{"user_zurovez_eraro_battle_id", fight.at("id")}, {"current_user", player.figures}};
}

Json executeFight(Player& player, const Request& request) {
    const Json description =
        ArenaFights::find(player, ArenaFights::numberIn(request)).at("description");
    // Counted as lost from the moment it begins, so that a fight broken off stays a defeat unless
    // finishFight reports a victory.
    if (Json* const grid = currentGrid(player); grid && isArena(*grid)) {
        (*grid)["battle_result"] = kLost;
    }
    return description;
}

Json finishFight(Player& player, const Request& request) {
    return ArenaFights::finish(player, request, [&player](Json&, Json& answer) {
        Json* const grid = currentGrid(player);
        // Any other result leaves the defeat that executeFight has written.
        if (grid && isArena(*grid) && answer.at("result_type") == kWon) {
            (*grid)["battle_result"] = kWon;
        }
        answer["current_user"] = player.figures;
    });
}

Json* questGrid(Player& player, int64_t quest) {
    Json* const grid = currentGrid(player);
    const bool isMeant =
        grid && grid->at("trail_grid_type") == "TrailGridQuest" &&
        masterRow("MstTrailGridQuest", "serverId", grid->at("trail_grid_id")).at("questId") ==
            quest;
    return isMeant ? grid : nullptr;
}

}  // namespace

void Trails::begin(Player& player, int64_t quest) {
    // As in the arena, the defeat stands until win replaces it.
    if (Json* const grid = questGrid(player, quest)) {
        (*grid)["battle_result"] = kLost;
    }
}

Json Trails::win(Player& player, int64_t quest) {
    Json* const grid = questGrid(player, quest);
    // Null tells the caller that this quest had nothing to do with the trail.
    if (!grid) {
        return nullptr;
    }
    Json& trail = stateOf(player);
    (*grid)["battle_result"] = kWon;
    // Needs the index from startQuest: the initial -1 turns into a huge size_t, and at throws.
    const int64_t level = grid->at("quest_levels").at(grid->at("quest_level_index").get<size_t>());
    Json& beaten = trail["levels"][grid->at("trail_grid_id").dump()];
    // The highest level beaten is kept for each quest grid: after 2, a victory at 1 changes
    // nothing, and one at 3 is new.
    const bool isNew = beaten.is_null() || beaten < level;
    beaten = isNew ? level : beaten.get<int64_t>();
    Json ids = Json::array();
    // The goal's rewards are paid once per new best level, and just the rows of that very level:
    // going from 1 to 3 pays the rows of 3 but not those of 2.
    if (grid->at("position_x") == kGoal && isNew) {
        trail["defeated"] = level;
        for (const Json& row : masterRows("MstTrailEventBossReward")) {
            if (row.at("trailEventId") == kEvent && row.at("level") == level) {
                const std::string type = row.at("contentType");
                ids.push_back(row.at("serverId"));
                // A type that isn't named here is paid as money.
                player.gain(type == "GiftItem::Jewel"           ? "dpoint"
                            : type == "GiftItem::ExchangePoint" ? "current_exchange_point"
                            : type == "Item::QuestKey"          ? "current_item_quest_key_quantity"
                            : type == "GiftItem::FellowshipPoint" ? "current_fellowship_point"
                                                                  : "current_money",
                            row.at("quantity"));
            }
        }
    }
    return {{"trail_event_boss_reward_ids", ids}, {"user_characters", Json::array()}};
}

Trails::Trails(World& world) {
    Requests& requests = world.requests;
    requests.addForEachTime("GET /trail_event", top);
    // Within this class a plain begin would mean Trails::begin, which takes a quest; the handler
    // needs the namespace in front.
    requests.addForEachTime("POST /trail_event/map", sample::begin);
    requests.addForEachTime("GET /user_trail_event_grids", list);
    requests.addForEachTime("GET /trail_event/map/bonuses", figures);
    requests.addForEachTime("POST /user_trail_event_grids/*/arrive", arrive);
    requests.addForEachTime("POST /user_trail_event_grids/*/start_quest", startQuest);
    // Quests and arena fights share report, because both leave their outcome in battle_result.
    requests.addForEachTime("POST /user_trail_event_grids/*/finish_quest", report);
    requests.addForEachTime("POST /user_trail_event_grids/*/finish_zurovez_eraro", report);
    requests.addForEachTime("POST /user_trail_event_grids/*/finish", finish);
    requests.addForEachTime("POST /trail_event_stamina_recoveries/execute", eat);
    requests.addForEachTime("POST /trail_event_zurovez_eraro_battles/start", startFight);
    requests.addForEachTime("POST /trail_event_zurovez_eraro_battles/execute", executeFight);
    requests.addForEachTime("POST /trail_event_zurovez_eraro_battles/finish", finishFight);
    requests.add("GET /trail_event_zurovez_eraro_battles/exist",
                 [](Player& player, const Request& request) {
                     ArenaFights::checkExistence(player, request);
                     return Json::object();
                 });
    requests.addToReply("POST /users/mydata.json", [](Player& player, Json& reply) {
        // Going through stateOf adds the new day's rest before the number is shown.
        reply["trail_event_stamina"] = stateOf(player).at("stamina");
    });
}

}  // namespace sample
