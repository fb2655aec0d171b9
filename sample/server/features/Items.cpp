/*
 * Shows what a player has in his bag and turns jewels or food into stamina. The three listing
 * routes send the same bag under different names. Both ways to recover take their price first and
 * then meet in recoverStamina, which adds a share of the full stamina.
 */
#include "sample/server/features/Items.h"

#include <algorithm>
#include <cmath>

#include "data/user/UserDataObject.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"

namespace sample {

namespace {

Json list(const Player& player) {
    Json items = Json::array();
    for (const auto& [id, count] : player.items.items()) {
        // The bag has its ids as text keys, while replies carry them as numbers.
        items.push_back({{"item_id", std::atoll(id.c_str())}, {"quantity", count}});
    }
    return items;
}

// A share of what he has when he is rested comes on top of what he has now.
Json recoverStamina(Player& player, double share) {
    player.payStamina("stamina", 0);
    player.gain("stamina", std::llround(share * static_cast<double>(player.figure("max_stamina"))));
    // The bound is STAMINA_LIMIT and not "max_stamina", so recovering can lift a player above his
    // own maximum.
    player.figures["stamina"] =
        std::min<int64_t>(player.figure("stamina"), UserDataObject::STAMINA_LIMIT);
    return {{"current_user", player.figures}};
}

Json eat(Player& player, const Request& request) {
    std::map<int64_t, int64_t> meal;
    for (const Json& dish : request.body.at("items")) {
        // Dishes named twice are added up, so 2 and 3 of one item are checked against the bag as
        // 5. Zeros are left out here, as a count of 0 would have the whole meal refused below.
        if (const int64_t count = dish.at("quantity"); count != 0) {
            meal[dish.at("item_id")] += count;
        }
    }
    double share = 0;
    for (const auto& [id, count] : meal) {
        const Json& row = masterRow("MstLimitBreakItem", "uniqueId", id);
        const Json options = Json::parse(row.value("optionsJson", "{}"));
        if (count < 1 || !options.contains("coefficient") || player.itemCount(id) < count) {
            throw Refusal{400, "that can't be eaten"};
        }
        // Three dishes with a coefficient of 0.5 make a share of 1.5, which is 150 stamina for a
        // maximum of 100.
        share += options.at("coefficient").get<double>() * static_cast<double>(count);
    }
    // Paying waits until every dish has passed, so a refused meal takes nothing from the bag.
    for (const auto& [id, count] : meal) {
        player.payItem(id, count);
    }
    return recoverStamina(player, share);
}

}  // namespace

Items::Items(World& world) {
    world.requests.add("GET /user_items", [](Player& player, const Request&) {
        return Json{{"user_items", list(player)}};
    });
    world.requests.add("GET /user_limit_break_items.json", [](Player& player, const Request&) {
        return Json{{"user_limit_break_items", list(player)}, {"page_total", 1}};
    });
    world.requests.add("GET /user_items/effect_pencils", [](Player& player, const Request&) {
        return Json{{"user_effect_pencil_items", list(player)}};
    });
    world.requests.add("POST /stamina_recoveries/execute", [](Player& player, const Request&) {
        player.pay("dpoint", 1);
        return recoverStamina(player, 1);
    });
    // Who is hungry eats twice.
    world.requests.addForEachTime("POST /stamina_recoveries/execute_by_meat", eat);
}

}  // namespace sample
