/*
 * Draws eleven characters at a time for festival stones and keeps them in a stock until the player
 * receives or discards it. Stocks, points and the count of draws lie in the player's notes under
 * one key, which notesOf sets up on first use. A draw pays, picks and appends a stock; receiving
 * turns its ids into characters of the player and marks it, while discarding removes it. The
 * picking itself is left to Gachas, so both use up the same kept luck.
 */
#include "sample/server/features/Festival.h"

#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Gachas.h"

namespace sample {

namespace {

constexpr const char* kNotes = "festival";
constexpr const char* kStones = "great_feast_stones";
constexpr int64_t kDraws = 11;

Json& notesOf(Player& player) {
    Json& notes = player.notes[kNotes];
    if (!notes.is_object()) {
        notes = {{"draws", 0}, {"next", 1}, {"points", 0}, {"stocks", Json::array()}};
    }
    return notes;
}

Json counters(Player& player) {
    const Json& notes = notesOf(player);
    return {{"draw_times", notes.at("draws")},
            {"draw_times_as_continuous", notes.at("draws")},
            {"great_feast_stone_quantity",
             {{"type", "Item::GreatFeastStone::Summer"}, {"quantity", player.figure(kStones)}}}};
}

// Steps follow each other in table order and start over after the last: with 3 steps and 4 draws
// made, 4 % 3 = 1 picks the second. Without steps, or where the step has no price above 0, the
// gacha's own price counts.
int64_t priceOf(Player& player, int64_t gachaId) {
    std::vector<int64_t> steps;
    for (const Json& row : masterRows("MstGreatFeastGachaGroup")) {
        if (row.at("parentGreatFeastGachaId") == gachaId) {
            steps.push_back(row.at("greatFeastGachaId"));
        }
    }
    const auto price = [](int64_t id) {
        return masterRow("MstGreatFeastGacha", "uniqueId", id).value("requiredPoint", int64_t{0});
    };
    const size_t draws = notesOf(player).at("draws");
    const int64_t own = steps.empty() ? 0 : price(steps[draws % steps.size()]);
    return own > 0 ? own : price(gachaId);
}

Json top(Player& player, const Request&) {
    Json reply = counters(player);
    // The first row is the current festival, so the table must not be empty.
    reply["great_feast_gacha_id"] = masterRows("MstGreatFeastGacha").front().at("uniqueId");
    reply["user_great_feast_info"] = {{"stock_count", notesOf(player).at("stocks").size()},
                                      {"ranking_score", notesOf(player).at("points")},
                                      {"current_rank", 12}};
    return reply;
}

Json execute(Player& player, const Request& request) {
    // The client names the stones it believes the player has. Once a draw has cost some, that
    // number is out of date, so the same request sent again is refused instead of paying twice.
    if (request.number("current_quantity") != player.figure(kStones)) {
        throw Refusal{400, "he has another number of stones"};
    }
    // Paid first, so if this throws, no stock has been noted.
    player.pay(kStones, priceOf(player, request.id()));
    Json& notes = notesOf(player);
    const std::vector<int64_t> ids = Gachas::pick(player, kDraws);
    const int64_t id = notes.at("next");
    // The points grow with the number of the stock: the first brings 100, the third 300, which
    // makes 600 after three.
    const Json stock{{"id", id},
                     {"great_feast_point", 100 * id},
                     {"is_received", false},
                     {"character_ids", ids}};
    notes["next"] = id + 1;
    notes["draws"] = notes.at("draws").get<int64_t>() + 1;
    notes["points"] = notes.at("points").get<int64_t>() + 100 * id;
    notes["stocks"].push_back(stock);
    Json reply = counters(player);
    reply["user_great_feast_gacha_stock"] = stock;
    reply["stock_count"] = notes.at("stocks").size();
    reply["appear_effects"] = Gachas::appearances(ids);
    return reply;
}

Json& findStock(Player& player, int64_t id) {
    for (Json& stock : notesOf(player)["stocks"]) {
        // A received stock stays in the list but isn't found here, so it can be neither received
        // again nor discarded.
        if (stock.at("id") == id && !stock.at("is_received")) {
            return stock;
        }
    }
    throw Refusal{404, "no such stock"};
}

Json discard(Player& player, const Request& request) {
    Json& stocks = notesOf(player)["stocks"];
    const Json& found = findStock(player, request.id());
    // erase takes an index, which is the distance from the first element. found must therefore
    // refer into this very array and not to a copy.
    stocks.erase(static_cast<size_t>(&found - &stocks[0]));
    return Json::object();
}

Json receive(Player& player, const Request& request) {
    Json& stock = findStock(player, request.id());
    Json characters = Json::array();
    for (const int64_t id : stock.at("character_ids")) {
        // Asked before addCharacter, so it tells of the logbook as it was before this character
        // came.
        const bool isNew = !player.notes["logbook"].contains(std::to_string(id));
        characters.push_back(player.character(player.addCharacter(id)));
        characters.back()["new_character"] = isNew;
    }
    stock["is_received"] = true;
    return {{"user_great_feast_gacha_stock_id", request.id()}, {"user_characters", characters}};
}

}  // namespace

Festival::Festival(World& world) {
    world.requests.addForEachTime("GET /great_feasts/top", top);
    // Two draws differ by the stones that are left.
    world.requests.add("POST /great_feast_gachas/*/execute", execute);
    world.requests.addForEachTime(
        "GET /user_great_feast_gacha_stocks", [](Player& player, const Request&) -> Json {
            return {{"user_great_feast_gacha_stocks", notesOf(player).at("stocks")}};
        });
    world.requests.add("DELETE /user_great_feast_gacha_stocks/*", discard);
    world.requests.add("POST /user_great_feast_gacha_stocks/*/receive", receive);
}

}  // namespace sample
