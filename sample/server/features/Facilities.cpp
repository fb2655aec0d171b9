/*
 * Fills a player's facilities with rewards as time passes, hands out what has ripened and raises
 * levels for arena tickets. No stock is counted: the notes keep for a facility its level and
 * full_at, the second at which it will be full, and the amount ripe now is worked out backwards
 * from that. Requests reach this state through stateOf, which sets it up on first use. Receiving
 * moves full_at into the future, and raising a level may draw it nearer.
 */
#include "sample/server/features/Facilities.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "sample/server/Dates.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Arena.h"
#include "sample/server/features/ArenaCourse.h"

namespace sample {

namespace {

// Levels above this read the table row of level 2.
constexpr int kLevels = 2;

bool isDaily(const Json& row) {
    return row.value("facilityType", "") == "Facility::Daily";
}

Json levelRow(int64_t facility, int64_t level) {
    for (const Json& row : masterRows("MstFacilityLevel")) {
        if (row.at("facilityId") == facility &&
            row.at("level") == std::min<int64_t>(level, kLevels)) {
            return row;
        }
    }
    // Without a row the callers fall back on their defaults: a quantity of 1, an interval of one
    // hour and a price of 0.
    return Json::object();
}

// From nothing on.
int64_t secondsToFill(const Json& row, int64_t level) {
    // The number of intervals is rounded up, since a last, smaller portion still takes a whole
    // one: a maxStock of 10 at 3 each hour needs 4 hours. A quantity below 1 counts as 1, which
    // also keeps the division from failing.
    const Json values = levelRow(row.at("serverId"), level);
    const int64_t quantity = std::max<int64_t>(values.value("quantity", int64_t{1}), 1);
    const int64_t most = row.value("maxStock", int64_t{1});
    return isDaily(row) ? kDay : (most + quantity - 1) / quantity * values.value("interval", kHour);
}

// The first call notes every facility of the table at once, full from the start because full_at is
// now. Those with a lockCpuNickname begin at level 0, the others at 1. The result refers into the
// player's notes, so writing to it changes the state.
Json& stateOf(Player& player, int64_t facility) {
    Json& states = player.notes["facilities"];
    if (states.is_null()) {
        states = Json::object();
        for (const Json& row : masterRows("MstFacility")) {
            const int64_t id = row.at("serverId");
            states[std::to_string(id)] = {
                {"level", row.value("lockCpuNickname", "").empty() ? 1 : 0},
                {"full_at", Clock::wallSeconds()}};
        }
    }
    const auto state = states.find(std::to_string(facility));
    if (state == states.end()) {
        throw Refusal{404, "no such facility"};
    }
    return *state;
}

Json tell(Player& player, int64_t facility) {
    const Json& state = stateOf(player, facility);
    // levelUp takes this 1000 off again, so both must change together.
    return {{"id", 1000 + facility},
            {"facility_id", facility},
            {"level", state.at("level")},
            {"max_stock_at", dateText(state.at("full_at"))}};
}

Json list(Player& player, const Request&) {
    Json all = Json::array();
    for (const Json& row : masterRows("MstFacility")) {
        all.push_back(tell(player, row.at("serverId")));
    }
    return {{"user_facilities", all}, {"errand_bonuses", Json::array()}};
}

// Jewels and money are credited without an entry in bonuses. Characters are added one by one, each
// with its own entry, and other rewards get one entry for the whole quantity.
void give(Player& player, const Json& reward, int64_t quantity, Json& bonuses) {
    const std::string type = reward.value("contentType", "");
    const int64_t id = reward.value("contentId", int64_t{0});
    if (type == "Jewel") {
        player.gain("dpoint", quantity);
    } else if (type == "GiftItem::Money") {
        player.gain("current_money", quantity);
    } else if (type == "Character") {
        for (int64_t i = 0; i < quantity; ++i) {
            bonuses.push_back(player.character(player.addCharacter(id)));
        }
    } else {
        type == "Item::QuestKey" ? player.gain("current_item_quest_key_quantity", quantity)
                                 : player.gainItem(id, quantity);
        bonuses.push_back({{"content_type", type}, {"content_id", id}, {"quantity", quantity}});
    }
}

Json receiveOne(Player& player, int64_t facility) {
    const Json& row = masterRow("MstFacility", "serverId", facility);
    Json& state = stateOf(player, facility);
    const int64_t level = state.at("level");
    const Json values = levelRow(facility, level);
    const int64_t now = Clock::wallSeconds();
    const int64_t left = std::max<int64_t>(state.at("full_at").get<int64_t>() - now, 0);
    const Json effects = Json::parse(values.value("effectsJson", "{}"));
    const int64_t rewardId = effects.at("facility_reward_ids").at(0);
    const Json& reward = masterRow("MstFacilityReward", "serverId", rewardId);
    Json bonuses = Json::array();
    Json reply;
    if (isDaily(row)) {
        if (left > 0) {
            throw Refusal{400, "not today"};
        }
        give(player, reward, 2, bonuses);
        reply["daily_facility_info"] = {
            {"result_category", 2},
            {"facility_rewards", {{{"facility_reward_id", rewardId}, {"quantity", 2}}}}};
        // The next one comes a full day after this one was taken, not at midnight.
        state["full_at"] = now + kDay;
    } else {
        const int64_t interval = std::max<int64_t>(values.value("interval", kHour), 1);
        const int64_t whole = secondsToFill(row, level) / interval;
        // A started interval yields nothing yet, so the time left is rounded up. With 4 intervals
        // of 3600 seconds and 5000 seconds left, 2 are still missing and 2 are ripe.
        const int64_t ripe = std::max<int64_t>(whole - (left + interval - 1) / interval, 0);
        const int64_t quantity =
            std::min<int64_t>(ripe * values.value("quantity", int64_t{1}), row.at("maxStock"));
        // With nothing ripe, full_at stays as it is, so asking early loses no time.
        if (quantity > 0) {
            give(player, reward, quantity, bonuses);
            // Time already spent on the started interval is credited: with 5000 seconds left of 4
            // times 3600, 2200 are spent, and the facility is full again in 14400 - 2200 = 12200
            // seconds. Waiting on after it is full earns nothing.
            state["full_at"] = now + secondsToFill(row, level) -
                               (left > 0 ? (interval - left % interval) % interval : 0);
        }
        reply["receive_stock_count"] = ripe;
    }
    reply["max_stock_at"] = dateText(state.at("full_at"));
    reply["bonuses"] = bonuses;
    return reply;
}

Json receive(Player& player, const Request& request) {
    Json facilities = Json::array();
    for (const Json& id : request.body.at("facility_ids")) {
        facilities.push_back(receiveOne(player, id));
    }
    return {{"user_facilities", facilities}, {"current_user", player.figures}};
}

// The price stands in the row of the level to be reached. full_at can only come nearer: with 3
// hours left and a new filling time of 2 hours it is full in 2, while with 1 hour left it stays.
Json levelUp(Player& player, const Request& request) {
    const int64_t facility = request.number("user_facility_id") - 1000;
    Json& state = stateOf(player, facility);
    const int64_t next = state.at("level").get<int64_t>() + 1;
    const int64_t price = levelRow(facility, next).value("requiredZurovezEraroTicket", int64_t{0});
    Json& arena = Arena::standing(player);
    // Checked before either record changes, so a refusal costs no tickets and leaves the level
    // alone.
    if (arena.at("tickets") < price) {
        throw Refusal{400, "too few tickets"};
    }
    arena["tickets"] = arena.at("tickets").get<int64_t>() - price;
    state["level"] = next;
    // What is quicker now is full sooner.
    state["full_at"] = std::min<int64_t>(
        state.at("full_at").get<int64_t>(),
        Clock::wallSeconds() + secondsToFill(masterRow("MstFacility", "serverId", facility), next));
    ArenaCourse::facilityRaised(player);
    return {{"user_facility", tell(player, facility)},
            {"pirates_ticket_count", arena.at("tickets")},
            {"current_user", player.figures}};
}

}  // namespace

Facilities::Facilities(World& world) {
    world.requests.add("GET /facilities", list);
    world.requests.addForEachTime("POST /facilities/receive", receive);
    world.requests.addForEachTime("POST /facilities/level_up", levelUp);
}

}  // namespace sample
