/*
 * Lists the goods of goods.json for a player, books what he buys and tells him about it
 * afterwards. deliver is the centre: it adds the jewels, sends other gifts by mail and writes
 * price, count and purchase into notes["shop"], from which list, tellMonth and tellJewels later
 * answer. The birth date lies in the same notes and gives the age category. It can be set once,
 * guarded by has_birthday among the figures.
 */
#include "sample/server/features/Shop.h"

#include <algorithm>
#include <ctime>
#include <fstream>
#include <map>

#include "framework/core/Clock.h"
#include "sample/resources/PlayDay.h"
#include "sample/server/Dates.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Mails.h"

namespace sample {

namespace {

const std::vector<Json>& allGoods() {
    // Read at the first call and kept until the process ends, so later changes to the goods don't
    // show. The path is relative to the working directory.
    static const std::vector<Json> goods =
        Json::parse(std::ifstream("sample/server/goods.json")).get<std::vector<Json>>();
    return goods;
}

Json& notesOf(Player& player) {
    Json& notes = player.notes["shop"];
    if (notes.is_null()) {
        // The birth date and the purchases aren't created here: they stay null until they are
        // first written, and their readers have to bear that.
        notes = {{"spent", 0}, {"bought", Json::object()}};
    }
    return notes;
}

int64_t timesBought(Player& player, int64_t goods) {
    return notesOf(player)["bought"].value(std::to_string(goods), 0);
}

// ---- ages ---------------------------------------------------------------------------------------

int age(Player& player) {
    const Json& born = notesOf(player)["born"];
    // Without a birth date he counts as 99 and so falls into category 1, that of the adults.
    if (!born.is_object()) {
        return 99;
    }
    const time_t now = Clock::wallSeconds();
    tm today{};
    gmtime_r(&now, &today);
    // Month and day become one number that can be compared. Born on 1 April 2000, on 15 March 2020
    // he has 315 < 401, so 20 years less one: 19. The day is that of UTC.
    const int day = (today.tm_mon + 1) * 100 + today.tm_mday;
    const int birthday = born.at("month").get<int>() * 100 + born.at("day").get<int>();
    return today.tm_year + 1900 - born.at("year").get<int>() - (day < birthday ? 1 : 0);
}

int category(Player& player) {
    const int years = age(player);
    return years >= 18 ? 1 : years >= 16 ? 2 : 3;
}

Json checkAge(Player& player, const Request&) {
    return {{"birthday", player.figures.value("has_birthday", false)},
            {"age_category", category(player)}};
}

Json noteBirthday(Player& player, const Request& request) {
    if (player.figures.value("has_birthday", false)) {
        throw Refusal{400, "it stands already"};
    }
    // Has to be written before category is called below, which would otherwise still count him as
    // 99.
    notesOf(player)["born"] = request.body.at("birthday");
    player.figures["has_birthday"] = true;
    return {{"age_category", category(player)}};
}

// ---- goods --------------------------------------------------------------------------------------

Json describe(Player& player, const Json& goods) {
    Json shown = goods;
    const int64_t bought = timesBought(player, goods.at("goods_id"));
    if (goods.contains("limit")) {
        shown["rest_count"] = goods.at("limit").get<int64_t>() - bought;
    }
    if (goods.contains("end_at")) {
        shown["end_at"] =
            dateText(PlayDay::valueOf(goods.at("end_at").get<std::string>(), "end_at"));
    }
    // The end is counted from PlayDay::start() and not from the purchase: a term of 30 gives 31
    // days after it.
    if (goods.contains("daily_gifts") && bought > 0) {
        shown["last_received_sequence"] = 0;
        // As many days as it tells before.
        shown["receivable_end_at"] =
            dateText(PlayDay::start() + (goods.at("daily_bonus_term").get<int64_t>() + 1) * kDay);
    }
    return shown;
}

Json list(Player& player, const Request&) {
    Json goods = Json::array();
    Json next = nullptr;
    for (const Json& one : allGoods()) {
        if (player.figure("level") >= one.value("level", 0)) {
            goods.push_back(describe(player, one));
        } else if (next.is_null()) {
            // The first in the order of the file that his level doesn't open yet, which needn't be
            // the one with the lowest level. It stays null once he can see everything.
            next = describe(player, one);
        }
    }
    return {{"goods", goods},
            {"next_level_goods", next},
            {"dpoint_purchase_this_month", notesOf(player).at("spent")}};
}

// The game asks for nothing but the jewels after a purchase: all else comes by a letter.
void sendGifts(Player& player, const Json& goods) {
    static const std::map<std::string, std::string> kNames{
        {"GiftItem::Character", "user_character"},
        {"GiftItem::ItemQuestKey", "item_quest_key"},
        {"GiftItem::ItemStaminaRecoverMeat", "item_stamina_recover_meat"},
        {"GiftItem::Money", "money"}};
    Json gives = Json::array();
    for (const Json& gift : goods.value("gifts", Json::array())) {
        // Each gift becomes a list of name, target, quantity and extras. A type that kNames lacks
        // makes at throw, so a new kind of gift needs a name there first.
        gives.push_back({kNames.at(gift.at("type")),
                         gift.value("target_id", 0),
                         gift.at("quantity"),
                         {{"plus_stamina", gift.value("plus_stamina", 0)}}});
    }
    if (!gives.empty()) {
        Mails::send(
            player,
            {{"title", goods.at("name")}, {"message", goods.at("description")}, {"gives", gives}});
    }
}

Json deliver(Player& player, const Request& request) {
    constexpr int64_t kUsualPrice = 120;
    const Json& goods = findRow(allGoods(), "goods_id", request.id());
    player.gain("dpoint", goods.value("point", 10));
    sendGifts(player, goods);
    const std::string product = goods.value("product_id", "");
    // The price is what follows the last underscore: a product ending in _480 costs 480. Without
    // an underscore, or without a product at all, it is 120.
    const size_t end = product.rfind('_');
    const int64_t price =
        end == std::string::npos ? kUsualPrice : std::stoll(product.substr(end + 1));
    Json& notes = notesOf(player);
    notes["spent"] = notes.at("spent").get<int64_t>() + price;
    // The right side is evaluated first. Were the entry created before it, timesBought would find
    // null there instead of falling back to 0, and throw.
    notes["bought"][std::to_string(request.id())] = timesBought(player, request.id()) + 1;
    // The first push_back turns null into a list.
    notes["purchases"].push_back({{"date", dateText(Clock::wallSeconds())},
                                  // The game itself names plain jewels.
                                  {"name", goods.contains("gifts") ? goods.value("name", "") : ""},
                                  {"initial", goods.value("point", 10)},
                                  {"price", price}});
    return Json::object();
}

// ---- what was bought ----------------------------------------------------------------------------

Json tellMonth(Player& player, const Request&) {
    constexpr size_t kMonthLength = 7;
    constexpr size_t kDayBegin = 5;
    constexpr size_t kDayLength = 5;
    const std::string month = dateText(Clock::wallSeconds()).substr(0, kMonthLength);
    Json purchases = Json::array();
    // A copy, so created_date goes into the reply but not into the notes. For a text that begins
    // 2024-05-17 the month is 2024-05 and created_date is 05-17.
    for (Json purchase : notesOf(player)["purchases"]) {
        const std::string date = purchase.at("date");
        if (date.starts_with(month)) {
            purchase["created_date"] = date.substr(kDayBegin, kDayLength);
            purchases.push_back(purchase);
        }
    }
    return {{"user_currencies", purchases}};
}

// Those that were given are spent first.
Json tellJewels(Player& player, const Request&) {
    int64_t bought = 0;
    for (const Json& purchase : notesOf(player)["purchases"]) {
        bought += purchase.at("initial").get<int64_t>();
    }
    // With 100 bought, 130 left are 100 paid and 30 free; 60 left are 60 paid and none free.
    const int64_t paid = std::min(bought, player.figure("dpoint"));
    return {{"free_point", player.figure("dpoint") - paid}, {"paid_point", paid}};
}

}  // namespace

Shop::Shop(World& world) {
    Requests& requests = world.requests;
    requests.add("GET /users/check_adult", checkAge);
    requests.add("POST /users/update_birthday", noteBirthday);
    requests.add("GET /dpoint/points/android", list);
    requests.add("POST /dpoint/points/*/android/purchase_transactions/*/completion", deliver);
    requests.add("GET /dpoint/user_currencies/monthly.json", tellMonth);
    requests.add("GET /dpoint/user_point_details/android", tellJewels);
    requests.addToReply("POST /users/mydata.json", [](Player& player, Json& reply) {
        if (notesOf(player).value("recommends", false)) {
            reply["recommended_goods"] = {describe(player, findRow(allGoods(), "goods_id", 8))};
        }
    });
}

}  // namespace sample
