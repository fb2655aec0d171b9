/*
 * Answers what is in a player's character box and logbook, sells characters out of it and makes it
 * larger. Selling checks all that was asked for before it changes anything, then takes the
 * characters and pays out. A larger box needs two requests in order: the first notes the amount
 * under a new transaction, the second looks that transaction up, takes the price and uses it up.
 */
#include "sample/server/features/Characters.h"

#include "framework/core/Clock.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr int64_t kPageSize = 500;
// What a jewel makes the box larger by.
constexpr int64_t kPlacesMore = 5;
constexpr const char* kLargerBoxes = "larger_boxes";

Json list(Player& player, const Request& request) {
    const auto total = static_cast<int64_t>(player.characters().size());
    // Pages count from 1, so page 2 begins at place 500 in the order of the box.
    const int64_t first = (request.number("page", 1) - 1) * kPageSize;
    Json page = Json::array();
    int64_t place = 0;
    for (const auto& [id, character] : player.characters()) {
        if (place >= first && place < first + kPageSize) {
            page.push_back(character);
        }
        ++place;
    }
    // Rounds up, so 500 characters make one page and 501 make two. An empty box still has one
    // page.
    return {{"user_characters", page},
            {"page_total", std::max<int64_t>(1, (total + kPageSize - 1) / kPageSize)}};
}

Json show(Player& player, const Request& request) {
    return {{"user_character", player.character(request.id())}};
}

Json listLogbook(Player& player, const Request&) {
    Json entries = Json::array();
    for (const auto& [id, had] : player.notes["logbook"].items()) {
        // Only the ids are known from the notes, so each entry gets the same date.
        entries.push_back(
            {{"character_id", std::stoll(id)}, {"created_at", "2020/01/01 00:00:00"}});
    }
    return {{"user_character_libraries", entries}};
}

// At times certain characters earn more at the exchange.
double tradeRate(int64_t kind) {
    const int64_t now = Clock::wallSeconds();
    for (const Json& bonus : masterRows("MstExtraditionRateSchedule")) {
        const Json kinds = Json::parse(bonus.at("characterIdsJson").get<std::string>());
        // Both ends of the period count. If several periods fit a character, the first row in the
        // table decides.
        if (bonus.at("startAt") <= now && now <= bonus.at("endAt") &&
            std::find(kinds.begin(), kinds.end(), kind) != kinds.end()) {
            return bonus.at("rate");
        }
    }
    return 1;
}

Json sell(Player& player, const Request& request) {
    std::map<int64_t, int64_t> sold;
    for (const Json& one : request.body.at("user_characters")) {
        // The same id may be listed twice. Adding up first lets the check below see the whole
        // amount against the stack.
        sold[one.at("id")] += one.at("quantity").get<int64_t>();
    }
    std::map<std::string, int64_t> gain;
    for (const auto& [id, quantity] : sold) {
        const Json& character = player.character(id);
        // Refused before anything is taken or paid, so a sale with one bad entry leaves the box as
        // it was.
        if (quantity < 1 || quantity > character.value("quantity", 1)) {
            throw Refusal{404, "not so many of them"};
        }
        const Json& kind = masterRow("MstCharacter", "serverId", character.at("character_id"));
        gain["current_money"] += quantity * character.value("price", 0);
        // The rate is applied to a single piece and cut to a whole number before the quantity
        // counts. With 3 points at a rate of 1.5 a piece brings 4, and two of them bring 8, not 9.
        gain["current_exchange_point"] +=
            quantity * static_cast<int64_t>(kind.value("exchangePoint", 0) *
                                            tradeRate(character.at("character_id")));
        for (const char* const plus : {"plus_attack", "plus_stamina", "plus_healing"}) {
            gain[std::string("stock_") + plus] += quantity * character.value(plus, 0);
        }
    }
    for (const auto& [id, quantity] : sold) {
        // Part of a stack only lowers its quantity; the character goes when nothing is left.
        const int64_t left = player.character(id).value("quantity", 1) - quantity;
        if (left > 0) {
            player.changeCharacter(id, {{"quantity", left}});
        } else {
            player.takeCharacter(id);
        }
    }
    for (const auto& [figure, amount] : gain) {
        player.gain(figure, amount);
    }
    return {{"gain_money", gain["current_money"]},
            {"gain_exchange_points", gain["current_exchange_point"]},
            {"gain_plus_points",
             {{"attack", gain["stock_plus_attack"]},
              {"stamina", gain["stock_plus_stamina"]},
              {"healing", gain["stock_plus_healing"]}}}};
}

// ---- a larger box ----

Json confirmBox(Player& player, const Request& request) {
    const int64_t transaction = player.world.newTransaction();
    // The amount waits in the notes, as the second request brings only the number of the
    // transaction.
    player.notes[kLargerBoxes][std::to_string(transaction)] =
        request.number("increment", kPlacesMore);
    return {{"transaction_id", transaction}};
}

Json enlargeBox(Player& player, const Request& request) {
    const std::string transaction = std::to_string(request.number("transaction_id"));
    const Json& confirmed = player.notes[kLargerBoxes];
    const int64_t places =
        confirmed.contains(transaction) ? confirmed.at(transaction).get<int64_t>() : 0;
    // An unknown transaction has 0 places and ends here, as does an amount that isn't a multiple
    // of five. So 10 places pass and cost 2 dpoint, while 7 are refused.
    if (places < 1 || places % kPlacesMore != 0) {
        throw Refusal{404, "nothing confirmed"};
    }
    if (player.figure("max_character_total") + places >
        player.figure("max_character_total_upper_limit")) {
        throw Refusal{400, "the box can't get so large"};
    }
    player.pay("dpoint", places / kPlacesMore);
    player.gain("max_character_total", places);
    // Each transaction counts once. A repeated request finds no amount and is refused.
    player.notes[kLargerBoxes].erase(transaction);
    return {{"current_user", player.figures}};
}

}  // namespace

Characters::Characters(World& world) {
    world.requests.add("GET /user_characters.json", list);
    world.requests.add("GET /user_characters/*", show);
    world.requests.add("GET /user_character_libraries.json", listLogbook);
    // Two of a stack may be sold one after the other.
    world.requests.addForEachTime("POST /user_characters/sell", sell);
    world.requests.add("GET /increase_max_character_totals/confirm", confirmBox);
    world.requests.add("POST /increase_max_character_totals/execute.json", enlargeBox);
}

}  // namespace sample
