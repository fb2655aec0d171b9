/*
 * Sells prizes for points, jewels, coins and tickets. The prize's store decides the currency, and
 * the table below says where its balance is kept and how replies name it. Each sale goes through
 * sell, which checks the limit, takes the price, gives the prize and notes how often it was
 * bought. Most stores sell at once, while the jewel requests first note a deal and carry it out
 * when its transaction comes back.
 */
#include "sample/server/features/Exchanges.h"

#include "framework/core/Clock.h"
#include "sample/server/Dates.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Arena.h"
#include "sample/server/features/Prizes.h"

namespace sample {

namespace {

constexpr const char* kNotes = "exchanges";
constexpr int64_t kFirstTickets = 500;

// What each store takes, and the name that replies have for what is left.
struct Currency {
    const char* store;
    // The key of the balance, either among the player's figures or where ticketsOf looks.
    const char* figure;
    const char* member = nullptr;  // "current_user" tells it without one
};
// The order matters: the constructor takes treasure_ticket as number 2 and tickets as number 5.
constexpr Currency kCurrencies[] = {
    {"PrizeExchange::Normal", "current_exchange_point"},
    {"PrizeExchange::Jewel", "dpoint"},
    {"PrizeExchange::MapGame", "treasure_ticket", "current_treasure_ticket"},
    {"PrizeExchange::GachaCoinRed", "current_gacha_coin_red", "current_gacha_coin_red"},
    {"PrizeExchange::GachaCoinSilver", "current_gacha_coin_silver", "current_gacha_coin_silver"},
    {"PrizeExchange::ZurovezEraro", "tickets", "current_pirates_ticket"},
    {"PrizeExchange::VinclaProof", "vincla_proof", "current_vincla_proof"},
    {"PrizeExchange::TrailEvent", "trail_ticket", "current_trail_ticket"},
};

const Currency& currencyOf(const Json& prize) {
    // A prize without a store is refused like one with an unknown store. The result refers to the
    // constant table, so it can be kept.
    const auto* const found =
        std::ranges::find(kCurrencies, prize.value("storeType", ""), &Currency::store);
    if (found == std::end(kCurrencies)) {
        throw Refusal{404, "no such prize"};
    }
    return *found;
}

// Tickets of events are no figures of the player.
Json* ticketsOf(Player& player, const Currency& currency) {
    // Null tells the callers to use the player's figures, as for points, jewels and both gacha
    // coins.
    if (!currency.member || std::string_view(currency.member).starts_with("current_gacha")) {
        return nullptr;
    }
    const bool isArena = std::string_view(currency.figure) == "tickets";
    Json& tickets = (isArena ? Arena::standing(player) : player.notes[kNotes])[currency.figure];
    // The first look at a kind of ticket puts 500 there. Tickets that are used up stand at 0, not
    // null, and are not filled again.
    if (tickets.is_null()) {
        tickets = kFirstTickets;
    }
    return &tickets;
}

int64_t balance(Player& player, const Currency& currency) {
    const Json* const tickets = ticketsOf(player, currency);
    return tickets ? tickets->get<int64_t>() : player.figure(currency.figure);
}

void pay(Player& player, const Currency& currency, int64_t price) {
    // Refuses before anything is taken, so a failed payment changes no balance.
    if (balance(player, currency) < price) {
        throw Refusal{400, "too little"};
    }
    if (Json* const tickets = ticketsOf(player, currency)) {
        *tickets = tickets->get<int64_t>() - price;
    } else {
        player.pay(currency.figure, price);
    }
}

int64_t timesBought(Player& player, int64_t prize) {
    // Looking up a prize that was never bought leaves a null entry behind, which counts as 0.
    const Json& times = player.notes[kNotes]["bought"][std::to_string(prize)];
    return times.is_null() ? 0 : times.get<int64_t>();
}

// -1 for any number.
int64_t remaining(Player& player, int64_t prize) {
    const Json& limit = masterRow("MstPrizeExchangeConstraint", "prizeExchangeId", prize);
    const int64_t most = limit.value("limitCount", 0);
    // With a limit of 3 and 2 bought, 1 is left. A limit of 0 or none at all gives -1.
    return most > 0 ? most - timesBought(player, prize) : -1;
}

Json sell(Player& player, int64_t id, int64_t number) {
    const Json& prize = masterRow("MstPrizeExchange", "serverId", id);
    const Currency& currency = currencyOf(prize);
    const int64_t left = remaining(player, id);
    // A remainder of -1 lets any number from 1 pass, while 0 refuses them all.
    if (number < 1 || (left >= 0 && number > left)) {
        throw Refusal{400, "not so often"};
    }
    // The price comes first, so who has too little gets no prize. Two of a prize that costs 30 and
    // brings 5 take 60 and give 10.
    pay(player, currency, number * prize.value("requiredPoint", int64_t{0}));
    const Json character = givePrize(player, prize.at("contentType"), prize.value("contentId", 0),
                                     number * prize.value("quantity", int64_t{1}),
                                     {{"plus_stamina", prize.value("plusStamina", 0)}});
    // Noted before the reply is built, so that its remain_count already includes this sale.
    player.notes[kNotes]["bought"][std::to_string(id)] = timesBought(player, id) + number;
    Json reply{{"prizes", Json::array()},
               {"prize_exchange_id", id},
               {"remain_count", remaining(player, id)},
               {"current_user", player.figures}};
    // Only a character is listed among the prizes; for others the list stays empty.
    if (!character.is_null()) {
        reply["prizes"].push_back({{"user_character", character}});
    }
    if (currency.member) {
        reply[currency.member] = balance(player, currency);
    }
    return reply;
}

// ---- for jewels: confirmed first ----

Json confirm(Player& player, const Request& request) {
    const int64_t transaction = player.world.newTransaction();
    // Only the wish is noted. Limit and balance are checked when it is carried out.
    player.notes[kNotes]["confirmed"][std::to_string(transaction)] = {
        {"prize", request.id()}, {"number", request.number("number", 1)}};
    return {{"transaction_id", transaction}};
}

Json execute(Player& player, const Request& request) {
    Json& confirmed = player.notes[kNotes]["confirmed"];
    const std::string transaction = std::to_string(request.number("transaction_id"));
    if (!confirmed.contains(transaction)) {
        throw Refusal{400, "nothing confirmed"};
    }
    const Json deal = confirmed.at(transaction);
    Json reply = sell(player, deal.at("prize"), deal.at("number"));
    // Erased only after the sale, so a refused deal stays confirmed and can be tried again, while
    // a completed one can't be repeated.
    confirmed.erase(transaction);
    return reply;
}

}  // namespace

Exchanges::Exchanges(World& world) {
    Requests& requests = world.requests;
    for (const Currency& currency : kCurrencies) {
        if (currency.member && !std::string_view(currency.member).starts_with("current_gacha")) {
            requests.add(std::string("GET /prize_exchange/") + currency.member,
                         [&currency](Player& player, const Request&) {
                             return Json{{currency.member, balance(player, currency)},
                                         {"server_time", dateText(Clock::wallSeconds())}};
                         });
        }
    }
    requests.add("GET /user_points/5", [](Player& player, const Request&) {
        return Json{{"quantity", balance(player, kCurrencies[2])}};
    });
    // The same prize may be wanted twice in a row.
    requests.addForEachTime("POST /prize_exchange/*/execute.json",
                            [](Player& player, const Request& request) {
                                return sell(player, request.id(), request.number("number", 1));
                            });
    requests.add("POST /jewel_prize_exchange/*/confirm.json", confirm);
    requests.add("POST /jewel_prize_exchange/execute.json", execute);
    requests.addToReply("POST /users/mydata.json", [](Player& player, Json& reply) {
        Json& counts = reply["exchanged_limited_prizes"] = Json::array();
        for (const auto& [id, times] : player.notes[kNotes]["bought"].items()) {
            counts.push_back({{"prize_exchange_id", std::stoll(id)},
                              {"remain_count", remaining(player, std::stoll(id))}});
        }
        reply["pirates_ticket"] = balance(player, kCurrencies[5]);
    });
}

}  // namespace sample
