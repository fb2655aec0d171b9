/*
 * Runs a ship's voyage over a board of spots joined by one-way edges. Its state is one JSON object
 * in the player's notes, made by start and set to null when the voyage is finished, left or given
 * up; tries, clears and laps per area are in a second note that outlasts it. After start and
 * execute, a move takes confirm, which gives out a number, and roll, which spends it; at a fork,
 * selectNode goes on with the steps left. Both move the ship through Mover, while addResult brings
 * in the results of quests.
 */
#include "sample/server/features/BoardVoyages.h"

#include <algorithm>
#include <cmath>
#include <fstream>

#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Boards.h"
#include "sample/server/features/Errands.h"
#include "sample/server/features/Prizes.h"

namespace sample {

namespace {

constexpr const char* kBoards = "sample/server/boards.json";
constexpr const char* kVoyage = "board voyage";
constexpr const char* kProgress = "board progress";
constexpr const char* kWheel = "board wheel";
// When this note holds a map, start uses it instead of the area's own board.
constexpr const char* kMap = "board map";

constexpr int64_t kTreasure = 100;
// From here to kGrowing these are resource_type numbers of spots, as kindOf returns them.
constexpr int64_t kLastBoss = 6;
constexpr int64_t kBossOnTheWay = 5;
constexpr int64_t kBuff = 7;
constexpr int64_t kDebuff = 8;
constexpr int64_t kIntruderCalled = 11;
constexpr int64_t kRouteBlock = 13;
constexpr int64_t kGrowing = 19;
constexpr int64_t kMostCards = 3;
// With it everybody's crew gets more of bosses on the way.
constexpr double kBoost = 1.1;

const Json& boards() {
    static const Json all = Json::parse(std::ifstream(kBoards));
    return all;
}

// ---- what a player has on the board ----

Json& progressOf(Player& player) {
    Json& progress = player.notes[kProgress];
    return progress.is_null() ? progress = Json::object() : progress;
}

// Makes an area's record on first use, so callers can read all three keys without checking. The
// reference points into the player's notes, and changes through it are kept.
Json& progressIn(Player& player, int64_t area) {
    Json& progress = progressOf(player)[std::to_string(area)];
    if (progress.is_null()) {
        progress = {{"tries", 0}, {"clears", 0}, {"lap", 0}};
    }
    return progress;
}

// Refused when he has none.
Json& voyageOf(Player& player, const Request& request) {
    Json& voyage = player.notes[kVoyage];
    // The number has to match as well: a request that still names an earlier voyage is refused
    // instead of moving the present one.
    if (voyage.is_null() || voyage.at("id") != request.number("user_map_game_id")) {
        throw Refusal{404, "that voyage is over"};
    }
    return voyage;
}

const Json& nodeOf(const Json& map, int64_t id) {
    return findRow(map.at("nodes").get_ref<const Json::array_t&>(), "id", id);
}

int64_t kindOf(const Json& map, int64_t id) {
    return nodeOf(map, id).value("resource_type", int64_t{1});
}

int64_t number(const Json& object, const char* name) {
    return object.value(name, int64_t{0});
}

bool contains(const Json& list, int64_t value) {
    return std::ranges::find(list, Json(value)) != list.end();
}

// Finds the group of the first spot that has one, or 0 when nothing on the map grows. The voyage
// keeps a single "growth" level, so this counts on one group per map.
int64_t growthGroup(const Json& map) {
    for (const Json& node : map.at("nodes")) {
        if (const int64_t group = number(node, "map_game_square_growth_group_id")) {
            return group;
        }
    }
    return 0;
}

Json growthLevels(const Json& voyage) {
    const int64_t group = growthGroup(voyage.at("map"));
    return group ? Json{{std::to_string(group), voyage.at("growth")}} : Json::object();
}

Json handOf(const Json& voyage) {
    return {{"cards", voyage.at("hand")}, {"limit", kMostCards}, {"boosts", Json::array()}};
}

Json summary(const Json& voyage) {
    Json map = voyage.at("map");
    map["user_map_game_id"] = voyage.at("id");
    map["lap_level"] = voyage.at("lap");
    map["treasure_card_deck"] = handOf(voyage);
    map["square_growth_levels"] = growthLevels(voyage);
    return map;
}

// Each lap after the first adds the coefficient's share of the points. With 1000 points, lap 3 and
// a coefficient of 0.1 this is 1000 + 2 * 1000 * 0.1 = 1200; laps 0 and 1 give the plain 1000.
int64_t pointsOfQuest(const Json& voyage, int64_t quest) {
    const int64_t points =
        number(masterRow("MstQuest", "questId", quest), "availableTreasurePoint");
    const int64_t lap = voyage.at("lap");
    const double factor = masterRow("MstMapGame", "serverId", voyage.at("area"))
                              .value("treasurePointCoefficient", 0.0);
    // The 0.0001 makes up for rounding in doubles: 0.29 * 100 comes out just below 29 and would be
    // cut to 28.
    return points +
           static_cast<int64_t>(
               static_cast<double>(std::max<int64_t>(lap - 1, 0) * points) * factor + 0.0001);
}

// ---- moves ----

// Lets the ship sail, and tells what comes of it.
class Mover {
public:
    Mover(Player& player, Json& voyage, Json& reply)
        : m_player(player), m_voyage(voyage), m_map(voyage.at("map")), m_reply(reply) {}

    // "way" is the first spot, if it was chosen.
    void sail(int64_t steps, int64_t way = 0) {
        // Goes step by step, as a fork, a boss, the intruder or a dead end can end the move early.
        // Steps left over at a fork are stored; in the other cases they are lost.
        m_reply["from_node_id"] = m_voyage.at("spot");
        m_reply["branch_node_id"] = 0;
        int64_t catPoints = 0;
        while (steps > 0) {
            const std::vector<int64_t> ways = openWays();
            // The ship pauses at the fork. If a roll of 4 gets there after one step, rest is 3,
            // and selectNode later calls this again with 3 steps and the chosen way. Steps stay
            // above 0, so what belongs to the end of a move is skipped below.
            if (way == 0 && ways.size() > 1) {
                m_voyage["branch"] = m_voyage.at("spot");
                m_voyage["rest"] = steps;
                m_reply["branch_node_id"] = m_voyage.at("spot");
                break;
            }
            if (ways.empty()) {
                steps = 0;
                break;
            }
            // A chosen way holds for the first step alone; it is cleared so that the next fork
            // asks again.
            m_voyage["spot"] = way ? way : ways.front();
            way = 0;
            --steps;
            if (m_voyage.at("cat") > 0) {
                m_voyage["cat"] = m_voyage.at("cat").get<int64_t>() - 1;
                catPoints += kTreasure / 2;
            }
            // A growing spot that is passed adds one amount here; where the move ends, stop() adds
            // another instead, so a spot doesn't count both ways.
            if (isStopped()) {
                steps = 0;
            } else if (steps > 0 && kind() == kGrowing) {
                grow("throughGrowthLevel");
            }
        }
        m_reply["to_node_id"] = m_voyage.at("spot");
        Json cards = Json::array();
        // Paid on each call, also when the ship pauses at a fork, because catPoints is not stored
        // in the voyage.
        if (catPoints > 0) {
            cards.push_back({{"available_treasure_point", catPoints},
                             {"total_point_bonuses", Boards::gainPoints(m_player, catPoints)}});
        }
        m_reply["card_effects"] = cards;
        m_reply["node_effects"] = Json::array();
        // No steps left means that the move has ended and not paused: the stored fork is cleared,
        // the spot takes effect, and the intruder makes his move.
        if (steps == 0) {
            m_voyage["branch"] = 0;
            m_voyage["rest"] = 0;
            stop();
            moveIntruder();
        }
        m_reply["square_growth_levels"] = growthLevels(m_voyage);
        m_reply["map_game"] = Boards::state(m_player);
        m_reply["current_user"] = m_player.figures;
    }

private:
    int64_t kind() const { return kindOf(m_map, m_voyage.at("spot")); }

    // A way into a route block stays closed until the intruder has come onto one, which sets
    // "broken".
    std::vector<int64_t> openWays() const {
        std::vector<int64_t> ways;
        for (const Json& edge : m_map.at("edges")) {
            const int64_t to = edge.at("to_node_id");
            if (edge.at("from_node_id") == m_voyage.at("spot") &&
                (kindOf(m_map, to) != kRouteBlock || m_voyage.at("broken") == true)) {
                ways.push_back(to);
            }
        }
        return ways;
    }

    // The boss character of the spot's quest, or the spot's own enemy_character_id when the quest
    // names none. These are the ids that "weakened" holds.
    int64_t bossHere() const {
        const Json& node = nodeOf(m_map, m_voyage.at("spot"));
        return masterRow("MstQuest", "questId", number(node, "quest_id"))
            .value("bossCharacterId", number(node, "enemy_character_id"));
    }

    // The last boss ends the move each time, a boss on the way just until he is weakened, and the
    // intruder when the ship comes onto his spot. An intruder of 0 means that none is about.
    bool isStopped() const {
        return kind() == kLastBoss ||
               (kind() == kBossOnTheWay && !contains(m_voyage.at("weakened"), bossHere())) ||
               (m_voyage.at("intruder") != 0 && m_voyage.at("intruder") == m_voyage.at("spot"));
    }

    void grow(const char* how) {
        const Json& group =
            masterRow("MstMapGameSquareGrowthGroup", "serverId", growthGroup(m_map));
        m_voyage["growth"] = std::min(m_voyage.at("growth").get<int64_t>() + number(group, how),
                                      group.value("maxLevel", int64_t{1}));
    }

    void tellPoints(Json& effect, int64_t base, double factor) {
        const auto points = static_cast<int64_t>(static_cast<double>(base) * factor + 0.0001);
        effect["available_treasure_point"] = points;
        effect["base_available_treasure_point"] = base;
        effect["treasure_point_coefficient"] = factor;
        effect["total_point_bonuses"] = Boards::gainPoints(m_player, points);
    }

    void stop() {
        const Json& node = nodeOf(m_map, m_voyage.at("spot"));
        Json effect = {{"type", kind()}};
        switch (kind()) {
        // Grows first and then falls through, so the points use the new level: from level 1, with
        // 2 levels added, it pays 300.
        case kGrowing: grow("stopGrowthLevel"); [[fallthrough]];
        case 2: tellPoints(effect, kTreasure * m_voyage.at("growth").get<int64_t>(), 1); break;
        case 10: tellPoints(effect, 2 * kTreasure, 1.5); break;
        case 15: tellPoints(effect, 5 * kTreasure, 1); break;
        case kBossOnTheWay:
            if (contains(m_voyage.at("weakened"), bossHere())) {
                return;
            }
            // Marked now, so that he neither stops the ship nor pays again. The factor is 1.1, or
            // 1.32 while trigger is 1.2 because of the intruder; std::max covers the 0 that
            // trigger starts with.
            m_voyage["weakened"].push_back(bossHere());
            tellPoints(effect, pointsOfQuest(m_voyage, number(node, "quest_id")),
                       kBoost * std::max(m_voyage.at("trigger").get<double>(), 1.0));
            break;
        case 3: {
            constexpr double kShare = 0.3;
            const int64_t most = m_player.figure("max_map_game_stamina");
            const auto gain = static_cast<int64_t>(static_cast<double>(most) * kShare);
            m_player.payStamina("map_game_stamina", 0);
            // Adds 30 percent of the maximum, up to twice the maximum, but never lowers what is
            // there. With a maximum of 100, 190 becomes 200, while 230 stays 230.
            m_player.figures["map_game_stamina"] =
                std::max(std::min(m_player.figure("map_game_stamina") + gain, 2 * most),
                         m_player.figure("map_game_stamina"));
            effect["coefficient"] = kShare;
            break;
        }
        case 4:
            effect["rewards"] =
                giveOnBoard(m_player, "Item::LimitBreak", 1001, 2, "map_game_square/reward");
            break;
        case 9:
            effect["rewards"] =
                giveOnBoard(m_player, "GiftItem::Jewel", 0, 5, "map_game_square/reward/premium");
            break;
        case 14:
            effect["rewards"] =
                giveOnBoard(m_player, "GiftItem::Character", 7, 1, "map_game_square/reward/super");
            break;
        case 16:
        case 17:
        case 18: {
            const int64_t card = kind() - 15;
            m_voyage["hand"].push_back(card);
            effect["treasure_card_id"] = card;
            break;
        }
        case kBuff:
        case kDebuff: {
            const Json values = Json::parse(node.value("effects_json", "{}"));
            effect["status_id"] = number(values, "status_id");
            effect["value"] = number(values, "value");
            effect["duration"] = 2;
            // Kept in the voyage for the next rolls; a newer one of the same sort replaces the
            // older. roll counts the duration down for effects on the ship's steps.
            m_voyage[kind() == kBuff ? "buff" : "debuff"] = {
                {"type", kind()},
                {"status_id", number(values, "status_id")},
                {"value", number(values, "value")},
                {"duration", 2},
                {"coefficient", values.value("coefficient", 0.0)},
                {"character_types", values.value("character_types", Json::array())}};
            break;
        }
        case kIntruderCalled: {
            m_voyage["trigger"] = 1.2;
            m_reply["intrusion_trigger_effect"] = {{"treasure_point_bonus_coefficient", 1.2}};
            break;
        }
        default: return;
        }
        m_reply["node_effects"].push_back(effect);
    }

    // He comes when he is called, and then sails against the ship, a spot with each move.
    void moveIntruder() {
        int64_t& to = *m_voyage.at("intruder").get_ptr<int64_t*>();
        const int64_t ship = m_voyage.at("spot");
        int64_t next = 0;
        // "met" lets him come once in a voyage, even if the ship stops at such a spot again.
        if (to == 0 && kind() == kIntruderCalled && m_voyage.at("met") == false) {
            m_voyage["met"] = true;
            next = number(m_map, "intruder_node_id");
        } else if (to != 0 && to != ship) {
            // He follows an edge backwards, taking the first in the map that leads to his spot.
            // With edges from 4 to 7 and from 5 to 7, listed in this order, he goes from 7 to 4.
            // On the ship's spot he stays where he is.
            for (const Json& edge : m_map.at("edges")) {
                if (edge.at("to_node_id") == to) {
                    next = edge.at("from_node_id");
                    break;
                }
            }
            if (next != 0 && kindOf(m_map, next) == kRouteBlock) {
                m_voyage["broken"] = true;
            }
        }
        if (next != 0) {
            to = next;
            m_reply["intrusion_enemy_to_node_id"] = next;
        }
        m_reply["route_block_broken"] = m_voyage.at("broken");
        m_reply["intrusion_warning"] = to != 0;
    }

    Player& m_player;
    Json& m_voyage;
    const Json m_map;
    Json& m_reply;
};

// Nothing is random here: the numbers are taken from the front, and an empty list is refilled with
// the same eight. The list is a note of its own, so a new voyage goes on where the last one
// stopped.
int64_t turnWheel(Player& player) {
    Json& numbers = player.notes[kWheel];
    if (!numbers.is_array() || numbers.empty()) {
        numbers = {2, 3, 1, 4, 2, 1, 3, 5};
    }
    const int64_t number = numbers.front();
    numbers.erase(0);
    return number;
}

// ---- requests ----

Json start(Player& player, const Request& request) {
    const int64_t area = request.number("id");
    const Json own = player.notes.value(kMap, Json());
    const Json map = own.is_null() ? boards().value(std::to_string(area), Json()) : own;
    if (map.is_null() || masterRow("MstMapGame", "serverId", area).empty()) {
        throw Refusal{400, "no such area"};
    }
    Json& voyage = player.notes[kVoyage];
    // Every key is set here, so that later code can use at() without checks. "confirmed" is a roll
    // given out but not made, and "roll" the last one made; "branch" and "rest" describe a move
    // paused at a fork, with 0 for none. "card_roll" is a number that a card set for the next
    // roll, and "cat" the steps that still pay points. A voyage already under way is replaced.
    voyage = {{"id", 7000 + player.world.newTransaction()},
              {"area", area},
              {"lap", progressIn(player, area).at("lap")},
              {"map", map},
              {"is_begun", false},
              {"spot", map.at("start_node_id")},
              {"roll", 0},
              {"confirmed", 0},
              {"branch", 0},
              {"rest", 0},
              {"hand", Json::array()},
              {"growth", 1},
              {"cat", 0},
              {"card_roll", 0},
              {"trigger", 0.0},
              {"clear", 0.0},
              {"intruder", 0},
              {"met", false},
              {"broken", false},
              {"buff", nullptr},
              {"debuff", nullptr},
              {"used", Json::array()},
              {"beaten", Json::array()},
              {"weakened", Json::array()}};
    Json reply = summary(voyage);
    reply["current_user"] = player.figures;
    return reply;
}

// Counts the try here and not in start, so a voyage that is made but not begun doesn't count. The
// flag keeps a second call from counting again, and confirm requires it.
Json execute(Player& player, const Request& request) {
    Json& voyage = voyageOf(player, request);
    if (voyage.at("is_begun") == true) {
        throw Refusal{400, "it has begun"};
    }
    voyage["is_begun"] = true;
    Json& progress = progressIn(player, voyage.at("area"));
    progress["tries"] = progress.at("tries").get<int64_t>() + 1;
    return Json::object();
}

Json exists(Player& player, const Request& request) {
    voyageOf(player, request);
    return Json::object();
}

Json rollExists(Player& player, const Request& request) {
    const Json& voyage = voyageOf(player, request);
    const int64_t id = request.number("transaction_id");
    if (voyage.at("roll") != id && voyage.at("confirmed") != id) {
        throw Refusal{404, "no such roll"};
    }
    return Json::object();
}

Json fighters(const Json& voyage) {
    return {{"used_character_ids_at_boss", voyage.at("used")},
            {"cleared_boss_ids", voyage.at("beaten")},
            {"weakened_character_ids", voyage.at("weakened")}};
}

Json synchronise(Player& player, const Request& request) {
    const Json& voyage = voyageOf(player, request);
    Json reply = fighters(voyage);
    reply.update(
        {{"map_game_summary", summary(voyage)},
         {"map_game_id", voyage.at("area")},
         {"current_node_id", voyage.at("spot")},
         {"intrusion_trigger_effect", {{"treasure_point_bonus_coefficient", voyage.at("trigger")}}},
         {"intrusion_enemy_effect", {{"coefficient", voyage.at("clear")}}},
         {"intrusion_enemy_current_node_id", voyage.at("intruder")},
         {"intrusion_enemy_to_node_id", voyage.at("intruder")},
         {"route_block_broken", voyage.at("broken")},
         {"intrusion_warning", voyage.at("intruder") != 0},
         {"met_intrusion_enemy", voyage.at("met")}});
    if (request.number("transaction_id") != 0) {
        reply["transaction"] = {{"transaction_id", voyage.at("roll")},
                                {"branch_node_id", voyage.at("branch")},
                                {"roulette_rest", voyage.at("rest")}};
    }
    reply["duration_effects"] = Json::array();
    for (const char* const name : {"buff", "debuff"}) {
        if (!voyage.at(name).is_null()) {
            reply["duration_effects"].push_back(voyage.at(name));
        }
    }
    return reply;
}

// Gives out the number that roll has to name. No stamina is paid yet. While a fork is open it is
// refused, because the earlier move isn't over.
Json confirm(Player& player, const Request& request) {
    Json& voyage = voyageOf(player, request);
    if (voyage.at("is_begun") == false || voyage.at("branch") != 0) {
        throw Refusal{400, "no roll now"};
    }
    voyage["confirmed"] = player.world.newTransaction();
    return {{"transaction_id", voyage.at("confirmed")}, {"current_user", player.figures}};
}

// Steps that a spot gave the ship for this roll; its last one ends them.
int64_t useShipEffect(Json& effect, Json& told) {
    // Effects with another status give 0 steps and keep their duration. One that lasts 2 is told
    // with 1 left at the first roll and with 0 at the second, when it is removed from the voyage.
    // The steps may be negative.
    constexpr int64_t kShip = 5;
    if (effect.is_null() || effect.at("status_id") != kShip) {
        return 0;
    }
    const int64_t steps = effect.at("value");
    effect["duration"] = effect.at("duration").get<int64_t>() - 1;
    told.push_back(effect);
    if (effect.at("duration") < 1) {
        effect = nullptr;
    }
    return steps;
}

// Makes the confirmed roll. Its number and the ship's spot must both match, so a request from an
// outdated state is refused. With a number from a card, the roll costs no stamina, leaves the
// wheel alone and passes over the ship effects.
Json roll(Player& player, const Request& request) {
    Json& voyage = voyageOf(player, request);
    if (request.number("transaction_id") != voyage.at("confirmed") ||
        request.number("current_node_id") != voyage.at("spot")) {
        throw Refusal{400, "no such roll"};
    }
    const int64_t byCard = voyage.at("card_roll");
    if (byCard == 0) {
        player.payStamina("map_game_stamina",
                          number(masterRow("MstMapGame", "serverId", voyage.at("area")),
                                 "requiredMapGameStamina"));
    }
    // Comes after the payment: if that throws, the confirmed number stays valid. It then moves to
    // "roll", where selectNode and rollExists look for it, and "confirmed" is free for the next
    // one.
    voyage["roll"] = voyage.at("confirmed");
    voyage["confirmed"] = 0;
    voyage["card_roll"] = 0;
    const int64_t number = byCard ? byCard : turnWheel(player);
    Json reply = {{"transaction_id", voyage.at("roll")},
                  {"roulette", number},
                  {"duration_effects", Json::array()}};
    int64_t steps = number;
    if (byCard == 0) {
        // A buff can only add steps and a debuff only take them away, and the ship still makes at
        // least one. A wheel of 2 and a debuff of -3 give -1, which becomes 1.
        steps += std::max<int64_t>(useShipEffect(voyage["buff"], reply["duration_effects"]), 0);
        steps += std::min<int64_t>(useShipEffect(voyage["debuff"], reply["duration_effects"]), 0);
        steps = std::clamp<int64_t>(steps, 1, 99);
    }
    Mover(player, voyage, reply).sail(steps);
    return reply;
}

Json selectNode(Player& player, const Request& request) {
    Json& voyage = voyageOf(player, request);
    const int64_t to = request.number("select_node_id");
    const Json& edges = voyage.at("map").at("edges");
    const bool isWay = std::ranges::any_of(edges, [&](const Json& edge) {
        return edge.at("from_node_id") == voyage.at("branch") && edge.at("to_node_id") == to;
    });
    if (!isWay || request.number("transaction_id") != voyage.at("roll")) {
        throw Refusal{400, "no such way"};
    }
    // Read and cleared before sailing, because sail may store a new fork with fewer steps left.
    const int64_t rest = voyage.at("rest");
    voyage["branch"] = 0;
    Json reply = Json::object();
    Mover(player, voyage, reply).sail(rest, to);
    return reply;
}

int64_t takeCard(Json& voyage, const Request& request) {
    Json& hand = voyage["hand"];
    // A missing or negative index turns into a huge size_t, so one comparison refuses it along
    // with those past the end.
    const auto place = static_cast<size_t>(request.number("card_index", -1));
    if (place >= hand.size()) {
        throw Refusal{400, "no such card"};
    }
    const int64_t card = hand.at(place);
    hand.erase(place);
    return card;
}

// All bosses on the way that still stand, up to so many.
Json beatBosses(Player& player, Json& voyage, int64_t count, double multiple) {
    // Weakens them without a fight, so that they no longer stop the ship, and pays for all at
    // once: 300 and 500 points with a multiple of 1.5 bring 1200. Neither kBoost nor trigger
    // counts here.
    Json bosses = Json::array();
    int64_t sum = 0;
    for (const Json& boss : masterRows("MstMapGameBoss")) {
        const int64_t character = boss.at("characterId");
        if (boss.at("mapGameId") == voyage.at("area") && boss.at("lastBoss") == 0 &&
            !contains(voyage.at("weakened"), character) && std::ssize(bosses) < count) {
            const int64_t points = pointsOfQuest(voyage, boss.at("questId"));
            voyage["weakened"].push_back(character);
            bosses.push_back(
                {{"map_game_boss_id", boss.at("serverId")}, {"available_treasure_point", points}});
            sum += points;
        }
    }
    const auto points = static_cast<int64_t>(static_cast<double>(sum) * multiple);
    Json result = fighters(voyage);
    result["boss_result"] = bosses;
    result["available_treasure_point"] = points;
    result["total_point_bonuses"] = Boards::gainPoints(player, points);
    return result;
}

Json activate(Player& player, const Request& request) {
    Json& voyage = voyageOf(player, request);
    const Json& card = masterRow("MstMapGameCard", "serverId", takeCard(voyage, request));
    const Json effect = Json::parse(card.value("effectsJson", "{}"));
    const std::string type = card.value("cardType", "");
    Json result = Json::object();
    if (type == "MapGameCard::Roulette") {
        voyage["card_roll"] = number(effect, "roulette");
    } else if (type == "MapGameCard::TreasurePoint") {
        // The greater count wins; they don't add up. With 3 steps left, a card of 5 makes it 5.
        voyage["cat"] = std::max(number(effect, "node_count"), voyage.at("cat").get<int64_t>());
    } else if (type == "MapGameCard::Boss") {
        result = beatBosses(player, voyage, number(effect, "count"), effect.value("multiple", 1.0));
    }
    result["activation_result"] = true;
    return {{"activation_result", result}, {"treasure_card_deck", handOf(voyage)}};
}

Json discard(Player& player, const Request& request) {
    Json& voyage = voyageOf(player, request);
    takeCard(voyage, request);
    return {{"treasure_card_deck", handOf(voyage)}};
}

Json trade(Player& player, const Request& request) {
    Json& voyage = voyageOf(player, request);
    if (voyage.at("intruder") == 0 || voyage.at("intruder") != voyage.at("spot")) {
        throw Refusal{400, "nobody to flee from"};
    }
    // "met" stays true, so he doesn't come back in this voyage, and with trigger at 0 bosses pay
    // without his bonus again.
    voyage["intruder"] = 0;
    voyage["trigger"] = 0.0;
    return Json::object();
}

// Costs a lap level, but for the first.
Json giveUp(Player& player, const Request& request) {
    // Laps 0 and 1 stay as they are, while 3 becomes 2. The area is read from the voyage before
    // the note is cleared.
    Json& lap = progressIn(player, voyageOf(player, request).at("area"))["lap"];
    lap = lap > 1 ? lap.get<int64_t>() - 1 : lap.get<int64_t>();
    player.notes[kVoyage] = nullptr;
    return {{"current_user", player.figures}};
}

// The common end of finish and leaveArea: both count as a clear, and laps is added with a floor of
// 0, so a lap of 1 with a penalty of 2 becomes 0. The voyage must be a copy, as the note it came
// from is cleared here.
Json end(Player& player, const Json& voyage, int64_t laps) {
    Json& progress = progressIn(player, voyage.at("area"));
    progress["clears"] = progress.at("clears").get<int64_t>() + 1;
    progress["lap"] = std::max<int64_t>(progress.at("lap").get<int64_t>() + laps, 0);
    player.notes[kVoyage] = nullptr;
    Json reply = {{"current_user", player.figures}};
    Errands::count(player, "Errand::MapGameClear", reply);
    return reply;
}

Json finish(Player& player, const Request& request) {
    const Json voyage = voyageOf(player, request);
    // Needs every last boss of the area in "beaten", which addResult fills with their serverId.
    for (const Json& boss : masterRows("MstMapGameBoss")) {
        if (boss.at("mapGameId") == voyage.at("area") && boss.at("lastBoss") == 1 &&
            !contains(voyage.at("beaten"), boss.at("serverId"))) {
            throw Refusal{400, "its last boss still stands"};
        }
    }
    return end(player, voyage, 1);
}

Json leaveArea(Player& player, const Request& request) {
    const Json voyage = voyageOf(player, request);
    // Leaving needs no victory, but the ship has to stand at the last boss.
    if (kindOf(voyage.at("map"), voyage.at("spot")) != kLastBoss) {
        throw Refusal{400, "not there yet"};
    }
    return end(player, voyage,
               -number(masterRow("MstMapGame", "serverId", voyage.at("area")), "penaltyOfExit"));
}

Json listLibraries(Player& player, const Request&) {
    Json libraries = Json::array();
    const Json ids = player.figures.value("displayable_map_game_event_ids", Json::array());
    for (const auto& [area, progress] : progressOf(player).items()) {
        libraries.push_back({{"map_game_event_id", ids.empty() ? Json(0) : ids.back()},
                             {"map_game_id", std::atoll(area.c_str())},
                             {"counter", progress.at("tries")},
                             {"clear_counter", progress.at("clears")}});
    }
    return {{"user_map_game_libraries", libraries}, {"page_total", 1}};
}

Json listBoosts(Player&, const Request&) {
    Json boosts = Json::array();
    for (const Json& boss : masterRows("MstMapGameBoss")) {
        boosts.push_back({{"map_game_boss_id", boss.at("serverId")},
                          {"coefficient", kBoost},
                          {"character_ids", {1, 2}}});
    }
    return {{"boss_boosts", boosts}};
}

}  // namespace

// Adds what a quest's result means for the voyage to the quest's reply. Without a voyage, or for a
// quest whose areaId is not 8000, the reply stays untouched.
void BoardVoyages::addResult(Player& player, int64_t quest, Json& reply) {
    Json& voyage = player.notes[kVoyage];
    if (voyage.is_null() || number(masterRow("MstQuest", "questId", quest), "areaId") != 8000) {
        return;
    }
    const Json& intruder = masterRow("MstMapGameIntrusionEnemy", "mapGameId", voyage.at("area"));
    const int64_t points = pointsOfQuest(voyage, quest);
    // Comes before Boards::state, so that the state is taken after these points are booked.
    Json gifts = Boards::gainPoints(player, points);
    Json result = Boards::state(player);
    // The intruder's quest takes him off the map and sets the 1.3 that synchronise tells later.
    // For a boss his serverId is noted, unlike in "weakened", which holds character ids.
    if (number(intruder, "questId") == quest) {
        voyage["intruder"] = 0;
        voyage["clear"] = 1.3;
        result["intrusion_enemy_effects"] = {{"coefficient", 1.3}};
    } else {
        for (const Json& boss : masterRows("MstMapGameBoss")) {
            if (boss.at("mapGameId") == voyage.at("area") && boss.at("questId") == quest) {
                voyage["beaten"].push_back(boss.at("serverId"));
            }
        }
    }
    result.update(fighters(voyage));
    result.update({{"available_treasure_point", points},
                   {"base_available_treasure_point", points},
                   {"total_point_bonuses", gifts}});
    reply["map_game"] = result;

    // Whoever can still grow has learned something.
    constexpr int64_t kLearned = 120;
    // Collected first and changed afterwards, because changeCharacter may alter the list being
    // walked. With a maximum of 300, 250 becomes 300 and not 370; whoever has reached the maximum
    // is left out.
    std::vector<std::pair<int64_t, int64_t>> learners;
    for (const auto& [id, character] : player.characters()) {
        const int64_t most = number(
            masterRow("MstCharacter", "serverId", character.at("character_id")), "maxProficiency");
        const int64_t has = character.value("proficiency", int64_t{0});
        if (has < most) {
            learners.emplace_back(id, std::min(has + kLearned, most));
        }
    }
    reply["user_characters"] = Json::array();
    for (const auto& [id, proficiency] : learners) {
        player.changeCharacter(id, {{"proficiency", proficiency}});
        reply["user_characters"].push_back(player.character(id));
    }
}

Json giveOnBoard(Player& player, const std::string& type, int64_t id, int64_t quantity,
                 const char* name) {
    // The reply takes one of three shapes: a character, jewels under a fixed key, or other things
    // under the given name, which the first two don't use.
    const Json character = givePrize(player, type, id, quantity);
    if (!character.is_null()) {
        Json told = character;
        told["new_character"] = true;
        return {{"user_character", told}};
    }
    if (type == "GiftItem::Jewel") {
        return {{"dpoint/present", {{"quantity", quantity}}}};
    }
    // Turns a type into the spelling of the reply: "Item::LimitBreak" becomes "item_limit_break".
    // Colons are dropped, and a capital gets an underscore before it unless it comes first.
    std::string kind;
    for (const char letter : type) {
        const bool isCapital = letter >= 'A' && letter <= 'Z';
        kind += isCapital && !kind.empty() && kind.back() != '_' ? "_" : "";
        kind += letter == ':' ? "" : std::string(1, static_cast<char>(std::tolower(letter)));
    }
    return {{name, {{"content_type", kind}, {"content_id", id}, {"quantity", quantity}}}};
}

Json BoardVoyages::laps(const Player& player) {
    Json laps = Json::object();
    const Json areas = player.notes.value(kProgress, Json::object());
    for (const auto& [area, progress] : areas.items()) {
        laps[area] = progress.at("lap");
    }
    return laps;
}

BoardVoyages::BoardVoyages(World& world) {
    Requests& requests = world.requests;
    requests.add("POST /map_games/start", start);
    requests.add("POST /map_games/execute", execute);
    requests.add("GET /map_games/exist", exists);
    requests.add("GET /map_games/exist.json", exists);
    requests.add("GET /map_games/sync", synchronise);
    requests.add("GET /map_game_roulettes/exist", rollExists);
    requests.add("POST /map_game_roulettes/confirm", confirm);
    requests.add("POST /map_game_roulettes/execute", roll);
    requests.addForEachTime("POST /map_game_roulettes/select_node", selectNode);
    requests.addForEachTime("POST /map_game_cards/activate", activate);
    requests.addForEachTime("POST /map_game_cards/discard", discard);
    requests.add("POST /map_games/trade", trade);
    requests.add("POST /map_games/give_up", giveUp);
    requests.add("POST /map_games/finish", finish);
    requests.add("POST /map_games/exit", leaveArea);
    requests.add("GET /user_map_game_libraries.json", listLibraries);
    requests.add("GET /map_game_boosts/boss_boosts", listBoosts);
}

}  // namespace sample
