/*
 * Answers requests about a player's characters: listing them by pages, showing one, selling some
 * and making room for more. Each handler works on the player it is given and keeps nothing itself.
 * Those that change something check the request first, and answer with the player's new figures.
 */
#include "sample/server/Characters.h"

#include "sample/server/World.h"

namespace sample {

namespace {

constexpr int64_t kPageSize = 500;
constexpr int64_t kPlacesMore = 5;

Json list(Player& player, const Request& request) {
    const auto total = static_cast<int64_t>(player.characters().size());
    // Pages count from 1: page 2 begins at place 500 and ends with 999.
    const int64_t first = (request.number("page", 1) - 1) * kPageSize;
    Json page = Json::array();
    int64_t place = 0;
    for (const auto& [id, character] : player.characters()) {
        if (place >= first && place < first + kPageSize) {
            page.push_back(character);
        }
        ++place;
    }
    // Rounded up, so 1001 characters make 3 pages; a player without any still has one, empty page.
    return {{"user_characters", page},
            {"page_total", std::max<int64_t>(1, (total + kPageSize - 1) / kPageSize)}};
}

Json show(Player& player, const Request& request) {
    return {{"user_character", player.character(request.id())}};
}

Json sell(Player& player, const Request& request) {
    // Added up by character, so that one named twice is checked against the sum and not piece by
    // piece.
    std::map<int64_t, int64_t> sold;
    for (const Json& one : request.body.at("user_characters")) {
        sold[one.at("id")] += one.at("quantity").get<int64_t>();
    }
    int64_t money = 0;
    for (const auto& [id, quantity] : sold) {
        const Json& character = player.character(id);
        if (quantity < 1 || quantity > character.value("quantity", 1)) {
            throw Refusal{404, "not so many of them"};
        }
        money += quantity * character.value("price", 0);
    }
    // Begins only when all have been checked and priced, so a refusal leaves every character in
    // place.
    for (const auto& [id, quantity] : sold) {
        const int64_t left = player.character(id).value("quantity", 1) - quantity;
        if (left > 0) {
            player.changeCharacter(id, {{"quantity", left}});
        } else {
            player.takeCharacter(id);
        }
    }
    player.gain("current_money", money);
    return {{"gain_money", money}, {"current_user", player.figures}};
}

Json enlargeBox(Player& player, const Request&) {
    if (player.figure("max_character_total") + kPlacesMore >
        player.figure("max_character_total_upper_limit")) {
        throw Refusal{400, "the box can't get larger"};
    }
    player.pay("dpoint", 1);
    player.gain("max_character_total", kPlacesMore);
    return {{"current_user", player.figures}};
}

}  // namespace

Characters::Characters(World& world) {
    world.requests.add("GET /user_characters.json", list);
    world.requests.add("GET /user_characters/*", show);
    world.requests.add("POST /user_characters/sell", sell);
    world.requests.add("POST /increase_max_character_totals/execute.json", enlargeBox);
}

}  // namespace sample
