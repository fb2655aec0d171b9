/*
 * Raises a player's ships and rolls new bonuses for them, both in steps that are tied together by
 * a transaction number. confirm and begin store the ship's id under a new number in
 * notes["dockyard"]; the later steps send that number and find the ship through it. Raising ends
 * with enhance, which pays and sets the level. Modifying goes on with modify, which pays and
 * stores the results, and choose, which can put one of them on the ship and drops the transaction.
 */
#include "sample/server/features/Ships.h"

#include "sample/server/Rows.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr const char* kParts = "current_item_ship_enhance_quantity";
constexpr const char* kSuperParts = "current_item_super_ship_enhance_quantity";
constexpr std::array kStatuses{"stamina", "attack", "healing"};

// The reference points into player.ships, so what a caller writes to it changes the player's own
// ship.
Json& findShip(Player& player, int64_t id) {
    for (Json& ship : player.ships) {
        if (ship.value("id", 0) == id) {
            return ship;
        }
    }
    throw Refusal{404, "no such ship"};
}

// What was begun by its number, until it is over.
Json& findOpen(Player& player, int64_t transaction) {
    Json& open = player.notes["dockyard"];
    // Before the first transaction the notes are null here; find then gives end, and the request
    // is refused in the same way.
    const auto found = open.find(std::to_string(transaction));
    if (found == open.end()) {
        throw Refusal{404, "no such transaction"};
    }
    return *found;
}

int64_t open(Player& player, const Json& what) {
    const int64_t transaction = player.world.newTransaction();
    player.notes["dockyard"][std::to_string(transaction)] = what;
    return transaction;
}

// Takes the figures as they stand, so it has to come after the payments and after the change to
// the ship.
Json replyOf(Player& player, const Json& ship) {
    return {{"user_ship", ship},
            {"ship_parts", player.figure(kParts)},
            {"ship_parts_2", player.figure(kSuperParts)},
            {"user_money", player.figure("current_money")}};
}

// ---- raising ------------------------------------------------------------------------------------

Json confirm(Player& player, const Request& request) {
    const int64_t id = request.number("id");
    const int64_t level = findShip(player, id).at("level");
    if (request.number("after_level") <= level) {
        throw Refusal{400, "it is there already"};
    }
    // The wanted level isn't kept: enhance takes it from its own request.
    return {{"transaction_id", open(player, {{"ship", id}})}};
}

Json enhance(Player& player, const Request& request) {
    Json& ship = findShip(player, findOpen(player, request.number("transaction_id")).at("ship"));
    const int64_t wanted = request.number("after_level");
    int64_t parts = 0;
    int64_t superParts = 0;
    std::string effect;
    for (const Json& row : masterRows("MstShipLevel")) {
        if (row.at("shipId") != ship.at("ship_id")) {
            continue;
        }
        // A row holds the price of leaving its level. From level 3 to 5 the rows 3 and 4 are
        // summed, and row 5 gives nothing but the text.
        if (row.at("level") >= ship.at("level") && row.at("level") < wanted) {
            parts += row.value("requiredShipParts", 0);
            superParts += row.value("requiredShipParts2", 0);
        } else if (row.at("level") == wanted) {
            effect = row.value("effectDescription", "");
        }
    }
    // Still empty if this ship has no row with a text for the wanted level, such as one past its
    // last.
    if (effect.empty()) {
        throw Refusal{400, "no such level"};
    }
    // Tested before either payment, so this refusal leaves the plain parts untouched.
    if (player.figure(kSuperParts) < superParts) {
        throw Refusal{400, "not enough parts"};
    }
    player.pay(kParts, parts);
    player.pay(kSuperParts, superParts);
    ship["level"] = wanted;
    Json reply = replyOf(player, ship);
    reply["levelup_description"] = effect;
    return reply;
}

// A new player's present, once for each of the two lessons.
Json startLesson(Player& player, const Request& request) {
    const int64_t lesson = request.number("tutorial_id");
    // Null until this lesson's present is given; later calls just tell the number of parts.
    Json& isGiven = player.notes["ship_lessons"][std::to_string(lesson)];
    if (isGiven.is_null()) {
        isGiven = true;
        player.gain(kParts, 3);
    }
    return {{"item_quantity", player.figure(kParts)}};
}

// ---- modifying ----------------------------------------------------------------------------------

// A player's first one is free.
bool isFree(const Player& player) {
    return !player.notes.contains("modified_ship");
}

Json begin(Player& player, const Request& request) {
    const int64_t id = request.number("id");
    // Called for its refusal alone, so that no transaction is opened for a ship he doesn't have.
    findShip(player, id);
    return {{"user_ship_mod_transaction", {{"id", open(player, {{"ship", id}})}}}};
}

// The same number always gives the same results, some of them good.
Json rollResults(int64_t transaction) {
    constexpr int kResults = 5;
    constexpr int kRanks = 5;
    Json results = Json::array();
    for (int i = 0; i < kResults; ++i) {
        Json result;
        for (size_t status = 0; status < kStatuses.size(); ++status) {
            // Ranks run from 1 to 5. Transaction 1 has 7, 8 and 9 for i = 0; the remainders 2, 3
            // and 4 give ranks 3, 4 and 5 with buffs 30, 40 and 50.
            const auto rank = 1 + (transaction * 7 + i * 3 + static_cast<int64_t>(status)) % kRanks;
            result[kStatuses[status]] = {{"rank", rank}, {"buff", rank * 10}};
        }
        results.push_back(result);
    }
    return results;
}

Json modify(Player& player, const Request& request) {
    constexpr int64_t kCoins = 10'000'000;
    constexpr int64_t kNeeded = 50;
    const int64_t transaction = request.number("transaction_id");
    Json& begun = findOpen(player, transaction);
    if (!(request.body.value("free", false) && isFree(player))) {
        // With fewer than 50 plain parts, one super part is taken in place of all 50; the two are
        // never mixed.
        const bool takesSuper = player.figure(kParts) < kNeeded;
        if (player.figure("current_money") < kCoins) {
            throw Refusal{400, "not enough coins"};
        }
        player.pay(takesSuper ? kSuperParts : kParts, takesSuper ? 1 : kNeeded);
        player.pay("current_money", kCoins);
    }
    // Set after a paid one as well, which ends the free offer too.
    player.notes["modified_ship"] = true;
    begun["results"] = rollResults(transaction);
    Json reply = replyOf(player, findShip(player, begun.at("ship")));
    reply["user_ship_mod_transaction"] = {{"id", transaction},
                                          {"buffs_json", begun["results"].dump()}};
    return reply;
}

Json choose(Player& player, const Request& request) {
    constexpr int kGood = 4;
    const int64_t transaction = request.number("transaction_id");
    const Json begun = findOpen(player, transaction);
    Json& ship = findShip(player, begun.at("ship"));
    const Json& choice = request.body.at("buff_index");
    // Anything but a number, such as null, leaves the ship as it was, and the transaction still
    // ends. A number needs the results that modify has stored; without them at throws.
    if (choice.is_number()) {
        const Json& result = begun.at("results").at(choice.get<size_t>());
        int lowest = kGood + 1;
        for (const char* const status : kStatuses) {
            const int rank = result.at(status).at("rank");
            ship[std::string(status) + "_rank"] = rank;
            ship[std::string(status) + "_buff"] = result.at(status).at("buff");
            lowest = std::min(lowest, rank);
        }
        // The weakest of the three ranks decides: 3, 4 and 5 give phase 0, a lowest of 4 would
        // give 1, and three fives 2.
        ship["ship_level_boost_phase"] = std::max(0, lowest - kGood + 1);
    }
    player.notes["dockyard"].erase(std::to_string(transaction));
    return replyOf(player, ship);
}

}  // namespace

Ships::Ships(World& world) {
    world.requests.add("POST /ships/confirm", confirm);
    world.requests.add("POST /ships/enhance", enhance);
    world.requests.add("POST /ships/start_tutorial.json", startLesson);
    world.requests.add("POST /ships/start_mod_transaction", begin);
    world.requests.add("POST /ships/modify", modify);
    world.requests.add("POST /ships/select_mod_buff", choose);
    world.requests.add("GET /user_info/free_ship_mod", [](Player& player, const Request&) {
        return Json{{"available", isFree(player)}};
    });
}

}  // namespace sample
