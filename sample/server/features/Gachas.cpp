/*
 * Runs the gachas: it prices draws, takes payment, picks characters and keeps count of limits and
 * steps. A draw takes two requests: the confirming one checks what is asked for and notes it under
 * a new transaction, and the executing one looks that up, charges or uses up a free draw, and
 * gives the characters. All state lies in the player's notes under one key, including the luck
 * from which the next picks follow. Picking and the pictures that announce a character are also
 * open to other features. The login reply is extended with the steps and the remaining draws.
 */
#include "sample/server/features/Gachas.h"

#include <algorithm>
#include <random>

#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "sample/server/Dates.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr const char* kNotes = "gachas";
constexpr const char* kMedals = "limited_gacha_medal";
constexpr int64_t kLastPlayable = 50;  // the rest are enemies
// Added before dividing by the length of a day, this makes the game's day change at 15:00 UTC,
// which is midnight in Japan.
constexpr int64_t kGameDayInUtc = 9 * kHour;

// An unknown id yields an empty row, which becomes a refusal here, so callers can count on a
// filled one.
const Json& gachaRow(int64_t id) {
    const Json& row = masterRow("MstGasha", "uniqueId", id);
    if (row.empty()) {
        throw Refusal{404, "no such gacha"};
    }
    return row;
}

// ---- what has a limit ----

std::string today() {
    return std::to_string((Clock::wallSeconds() + kGameDayInUtc) / kDay);
}

// Schedules of free or cheaper draws, which come again each day.
struct Schedules {
    const char* table;
    const char* idName;
    const char* limit;
};
// The same functions serve both kinds, since table, id and limit are looked up by the names given
// here.
constexpr Schedules kFree{"MstFreeGashaSchedule", "gacha_free_schedule_id", "freeDrawLimit"};
constexpr Schedules kCheaper{"MstGashaDiscountSchedule", "gacha_discount_schedule_id", "drawLimit"};

// Both tables count from 1.
std::string keyOf(const Schedules& kind, const Json& schedule) {
    // The name of the table in front keeps schedule 1 of the free draws apart from schedule 1 of
    // the cheaper ones, as both are counted in the same object of the day.
    return kind.table + std::to_string(schedule.at("uniqueId").get<int64_t>());
}

int64_t drawsLeft(Player& player, const Schedules& kind, const Json& schedule) {
    // Reading with [] leaves a null for a day without draws, which counts as none used. A schedule
    // without a limit column allows no draws.
    const Json& used = player.notes[kNotes]["days"][today()];
    return schedule.value(kind.limit, 0) -
           (used.is_object() ? used.value(keyOf(kind, schedule), 0) : 0);
}

void useDraw(Player& player, const Schedules& kind, const Json& schedule) {
    Json& days = player.notes[kNotes]["days"];
    const std::string day = today();
    // A copy, because days is replaced as a whole below.
    Json used = days[day].is_object() ? days[day] : Json::object();
    const std::string key = keyOf(kind, schedule);
    used[key] = used.value(key, 0) + 1;
    // Keeps today alone. Counts of earlier days are dropped here, so the notes don't grow with
    // each day played.
    days = {{day, std::move(used)}};
}

std::string remainingDraws(Player& player, const Schedules& kind) {
    Json remaining = Json::array();
    for (const Json& schedule : masterRows(kind.table)) {
        remaining.push_back({{kind.idName, schedule.at("uniqueId")},
                             {"remain_draw_count", drawsLeft(player, kind, schedule)}});
    }
    // The list goes out as JSON text, so in the reply it is a string and not an array.
    return remaining.dump();
}

// Takes the first schedule in table order that still has draws today. The pointer is null when the
// normal price applies.
const Json* findDiscount(Player& player, int64_t gachaId) {
    for (const Json& schedule : masterRows(kCheaper.table)) {
        if (schedule.at("gashaId") == gachaId && drawsLeft(player, kCheaper, schedule) > 0) {
            return &schedule;
        }
    }
    return nullptr;
}

// ---- steps ----

struct Steps {
    // Draws made in the current round, so the next step is draws + 1. loops counts the rounds
    // completed.
    int64_t draws = 0;
    int64_t loops = 0;
    int64_t last = 0;  // 0 without steps
    const Json* gacha = nullptr;
};

Steps stepsOf(Player& player, int64_t gachaId) {
    const Json& kept = player.notes[kNotes]["steps"][std::to_string(gachaId)];
    Steps steps;
    if (kept.is_object()) {
        // Assigning the whole struct resets last and gacha, so this has to come before the loop
        // that finds them.
        steps = {kept.at("draws"), kept.at("loops")};
    }
    for (const Json& row : masterRows("MstGashaGroup")) {
        if (row.at("parentGashaId") == gachaId) {
            steps.last = std::max(steps.last, row.at("step").get<int64_t>());
            // The row of the step that comes next. It stays null if the group has no such step,
            // and the gacha itself then serves.
            if (row.at("step") == steps.draws + 1) {
                steps.gacha = &gachaRow(row.at("gashaId"));
            }
        }
    }
    return steps;
}

// Changes the caller's steps as well as the notes, so the reply can tell the new state. With 5
// steps and 4 draws made, the fifth brings draws back to 0 and adds a loop.
void goOn(Player& player, int64_t gachaId, Steps& steps) {
    ++steps.draws;
    if (steps.draws >= steps.last) {
        steps.draws = 0;
        ++steps.loops;
    }
    player.notes[kNotes]["steps"][std::to_string(gachaId)] = {{"draws", steps.draws},
                                                              {"loops", steps.loops}};
}

Json stepsForLogin(Player& player) {
    Json all = Json::array();
    for (const auto& [id, kept] : player.notes[kNotes]["steps"].items()) {
        // stepsOf leaves a null behind for a gacha it was merely asked about, and such entries are
        // passed over.
        if (kept.is_object()) {
            all.push_back({{"gacha_id", std::stoll(id)},
                           {"draw_times_as_continuous", kept.at("draws")},
                           {"draw_loop", kept.at("loops")}});
        }
    }
    return all;
}

// ---- paying ----

int64_t priceOf(Player& player, const Json& gacha, int64_t total) {
    const int64_t one = gacha.value("requiredPoint", 0);
    // A single draw can be discounted but takes no part in the steps. Several cost what the
    // current step says, even if that is 0, and without a step the gacha's price for many. If that
    // is missing, the single price is multiplied: 50 for one makes 500 for ten.
    if (total == 1) {
        const Json* const discount = findDiscount(player, gacha.at("uniqueId"));
        return discount ? discount->value("requiredPoint", one) : one;
    }
    if (const Steps steps = stepsOf(player, gacha.at("uniqueId")); steps.gacha) {
        return steps.gacha->value("continuousTryRequiredPoint", 0);
    }
    const int64_t many = gacha.value("continuousTryRequiredPoint", 0);
    return many > 0 ? many : one * total;
}

void payWithMedals(Player& player, int64_t price) {
    // Medals go first and jewels cover the rest: with 30 medals, a price of 100 takes 30 medals
    // and 70 jewels. The jewels are charged before the medals, so if that throws, the medals are
    // still there.
    const int64_t medals = std::min(player.figure(kMedals), price);
    player.pay("dpoint", price - medals);
    player.pay(kMedals, medals);
}

void pay(Player& player, const Json& gacha, int64_t total) {
    const std::string currency = gacha.value("pointName", "");
    if (currency == "FELLOWSHIP") {
        // Fellowship points are charged for each draw at the single price, without discounts or
        // steps.
        player.pay("current_fellowship_point", gacha.value("requiredPoint", 0) * total);
    } else if (currency == "SUPERJEWEL") {
        player.pay("current_super_jewel", priceOf(player, gacha, total));
    } else {
        payWithMedals(player, priceOf(player, gacha, total));
    }
}

// ---- drawing ----

// Neither enemies nor the halves of those who are two, and nobody below the promised rarity.
bool canBeDrawn(const Json& character) {
    constexpr int kPromised = 3;
    // A character without a logbookId or a rarity in its row fails here, because the defaults lie
    // below what is asked.
    return character.at("serverId") <= kLastPlayable && character.value("logbookId", 0) > 0 &&
           character.value("rarity", 1) >= kPromised;
}

int64_t rarityOf(int64_t characterId) {
    return masterRow("MstCharacter", "serverId", characterId).value("rarity", 1);
}

Json draw(Player& player, const Json& gacha, int64_t count) {
    const std::vector<int64_t> ids = Gachas::pick(player, count);
    Json characters = Json::array();
    std::map<int64_t, Json> counted;
    for (const int64_t id : ids) {
        // Must be read before addCharacter, so that it tells whether the logbook knew the
        // character until now.
        const bool isNew = !player.notes["logbook"].contains(std::to_string(id));
        Json character = player.character(player.addCharacter(id));
        character["new_character"] = isNew;
        characters.push_back(character);
        // A null at first, then the tally so far. The new value is built in full before it
        // replaces the old one, so quantity can count on, and a character that was new the first
        // time stays marked as new when it comes again.
        Json& one = counted[id];
        one = {{"character_id", id},
               {"quantity", one.is_object() ? one.at("quantity").get<int64_t>() + 1 : 1},
               {"new_character", isNew || (one.is_object() && one.at("new_character"))}};
    }
    // Coins are given for each character, those of the bonus included: 10 and 1 extra at a
    // coinQuantity of 1 bring 11. Type 1 is red, any other above 0 silver.
    const int64_t coinType = gacha.value("coinType", 0);
    if (coinType > 0) {
        player.gain(coinType == 1 ? "current_gacha_coin_red" : "current_gacha_coin_silver",
                    gacha.value("coinQuantity", 0) * count);
    }
    Json reply{{"user_characters", characters},
               {"appear_effects", Gachas::appearances(ids)},
               {"reliability_effects", {{"cutin", Json::array()}}}};
    // Large draws for fellowship points also get a summary, with one entry for each character in
    // the order of the ids.
    if (gacha.value("pointName", "") == "FELLOWSHIP" && count > 10) {
        reply["gacha_result"] = Json::array();
        for (const auto& [id, one] : counted) {
            reply["gacha_result"].push_back(one);
        }
    }
    return reply;
}

Json giftsOf(Player& player, int64_t gachaId, int64_t step) {
    Json gifts = Json::array();
    for (const Json& gift : masterRows("MstGachaStepBonus")) {
        if (gift.at("parentGachaId") == gachaId && gift.at("step") == step) {
            player.gain("current_money", gift.value("quantity", 0));
            gifts.push_back(
                {{"gacha_step_bonus",
                  {{"content_type", gift.at("contentType")}, {"quantity", gift.at("quantity")}}}});
        }
    }
    return gifts;
}

// The result refers into the notes. An id other than that of the latest confirmation is refused,
// since confirm keeps one at a time.
Json& confirmed(Player& player, const Request& request) {
    Json& all = player.notes[kNotes]["confirmed"];
    const std::string transaction = std::to_string(request.number("transaction_id"));
    if (!all.is_object() || !all.contains(transaction)) {
        throw Refusal{404, "nothing confirmed"};
    }
    return all[transaction];
}

Json confirm(Player& player, Json what) {
    const int64_t transaction = player.world.newTransaction();
    // Replaces the whole object, so a new confirmation makes the one before it void.
    player.notes[kNotes]["confirmed"] = {{std::to_string(transaction), std::move(what)}};
    return {{"transaction_id", transaction}, {"transaction_type", 1}};
}

Json confirmPaid(Player& player, const Request& request) {
    const int64_t total = request.number("total");
    const Json& gacha = gachaRow(request.id());
    const int64_t many = gacha.value("continuousTryCount", 1);
    const bool isForPoints = gacha.value("pointName", "") == "FELLOWSHIP";
    // For fellowship points 1 to 100 draws are allowed. Otherwise it must be a single draw or
    // exactly the gacha's continuousTryCount: with 10 there, 1 and 10 pass and 5 is refused.
    // Nothing is charged yet.
    if (total < 1 || (isForPoints ? total > 100 : total != 1 && total != many)) {
        throw Refusal{400, "nobody draws so many"};
    }
    return confirm(player, {{"gacha", request.id()}, {"total", total}});
}

Json executePaid(Player& player, const Request& request) {
    // What is drawn comes from the confirmation and not from this request, so the number checked
    // there is the number paid for.
    const Json what = confirmed(player, request);
    const int64_t id = what.at("gacha");
    const int64_t total = what.at("total");
    const Json& gacha = gachaRow(id);
    const std::string currency = gacha.value("pointName", "");
    const int64_t limit = gacha.value("drawLimit", 0);
    Json& limited = player.notes[kNotes]["limited"][std::to_string(id)];
    const int64_t drawn = limited.is_number() ? limited.get<int64_t>() : 0;
    // Counts executions and not characters, so a draw of ten uses up one. It stands before pay, so
    // a refusal costs nothing.
    if (limit > 0 && drawn >= limit) {
        throw Refusal{511, "それ以上は探せない。"};
    }
    // Read before paying and moved on after the gifts, so that price, characters and gifts all
    // belong to the same step.
    Steps steps = stepsOf(player, id);
    pay(player, gacha, total);
    // pay has looked up the same discount for the price. Using it up must wait until after that,
    // or the last discounted draw of a day would no longer be found when the price is worked out.
    const Json* const discount = total == 1 ? findDiscount(player, id) : nullptr;
    if (discount) {
        useDraw(player, kCheaper, *discount);
    }
    const bool isMany = total > 1 && currency != "FELLOWSHIP";
    // Bonus draws come on top and are not paid for: 10 with a bonus of 1 give 11 characters at the
    // price of 10.
    const int64_t bonus = isMany ? gacha.value("continuousBonusAdditionTryCount", 0) : 0;
    // The row of the step decides about the coins, while payment and limit go by the gacha that
    // was asked for.
    const Json& giver = isMany && steps.gacha ? *steps.gacha : gacha;
    Json reply = draw(player, giver, total + bonus);
    if (limit > 0) {
        limited = drawn + 1;
        reply["user_limited_count_gacha"] = {{"gacha_id", id}, {"count", drawn + 1}};
    }
    if (isMany && steps.last > 0) {
        // Gifts are listed by steps counted from 1, hence the + 1. After goOn this would name the
        // following step.
        reply["gacha_step_bonus"] = giftsOf(player, id, steps.draws + 1);
        goOn(player, id, steps);
    }
    if (steps.last > 0) {
        reply["draw_times_as_continuous"] = steps.draws;
        reply["draw_loop"] = steps.loops;
    }
    // Taken last, so the figures include the payment, the coins and the gifts.
    reply["current_user"] = player.figures;
    return reply;
}

Json confirmFree(Player& player, const Request& request) {
    const int64_t id = request.number("gacha_free_schedule_id");
    // A free schedule has its limit for each game day, so a refusal here holds until the day
    // changes.
    if (drawsLeft(player, kFree, masterRow(kFree.table, "uniqueId", id)) < 1) {
        throw Refusal{511, "今日はもう探せない。"};
    }
    return confirm(player, {{"schedule", id}});
}

Json executeFree(Player& player, const Request& request) {
    const Json what = confirmed(player, request);
    const Json& schedule = masterRow(kFree.table, "uniqueId", what.at("schedule").get<int64_t>());
    // One use counts for the schedule, however many characters its tryCount gives.
    useDraw(player, kFree, schedule);
    Json reply = draw(player, gachaRow(schedule.at("gashaId")), schedule.value("tryCount", 1));
    reply["current_user"] = player.figures;
    return reply;
}

// ---- chances ----

struct ChanceGroup {
    const char* name;
    // The shares of the groups in chances add up to 100.
    double percent;                                               // together
    std::map<int64_t, std::vector<const Json*>> characters = {};  // by rarity
};

Json percentText(double percent) {
    // Three decimals, so 0.5 becomes 0.500%.
    return formatText("%.3f%%", percent);
}

// Within a group each rarity has the same share, and in it each character.
Json chances(const std::string& title) {
    ChanceGroup groups[] = {{"silver", 80}, {"gold", 10}, {"red", 10}};
    for (const Json& character : masterRows("MstCharacter")) {
        if (canBeDrawn(character)) {
            const int64_t rarity = character.value("rarity", 1);
            // Rarity 3 goes to silver, 4 to gold, 5 and above to red.
            groups[std::clamp<int64_t>(rarity - 3, 0, 2)].characters[rarity].push_back(&character);
        }
    }
    Json byRarity;
    Json byCharacter;
    std::map<int64_t, double> trademarks;
    for (const ChanceGroup& group : groups) {
        byRarity[group.name]["probability"] = percentText(group.percent);
        for (const auto& [rarity, characters] : group.characters) {
            // If red has the rarities 5 and 6, each gets 10 / 2 = 5 per cent, and with ten
            // characters of rarity 5 each of them gets 0.5. The divisions can't meet a 0, because
            // a rarity has an entry only once a character was put in it.
            const double share = group.percent / static_cast<double>(group.characters.size());
            const double each = share / static_cast<double>(characters.size());
            Json probabilities = Json::array();
            for (const Json* const character : characters) {
                probabilities.push_back({{"character_id", character->at("serverId")},
                                         {"probability", percentText(each)}});
                // Summed over all groups, so an attribute's chance is that of all its characters
                // together.
                trademarks[character->value("attributeId", 1)] += each;
            }
            const Json kind = {{"rarity_id", rarity}, {"is_rarity_plus", false}};
            Json row = kind;
            row.update(
                {{"probability", percentText(share)}, {"character_count", characters.size()}});
            byRarity[group.name]["data"].push_back(row);
            row = kind;
            row["probabilities"] = probabilities;
            byCharacter[group.name]["data"].push_back(row);
        }
    }
    Json byTrademark = Json::array();
    for (const auto& [id, percent] : trademarks) {
        byTrademark.push_back({{"trademark_id", id}, {"probability", percentText(percent)}});
    }
    return {{"title", title},
            {"rarity_probabilities", byRarity},
            {"trademark_probabilities", byTrademark},
            {"character_probabilities", byCharacter}};
}

Json showChances(Player&, const Request& request) {
    // A continuous draw is shown as two lists, one for the first ten and one for the eleventh.
    // They are worked out alike and differ in their titles. The id in the path plays no part.
    return {{"probabilities",
             request.query.find("continuous=true") == std::string::npos
                 ? Json{{"single", chances("1回")}}
                 : Json{{"continuous", chances("1～10回目")}, {"bonus", chances("11回目")}}}};
}

}  // namespace

std::vector<int64_t> Gachas::pick(Player& player, int64_t count) {
    std::vector<int64_t> all;
    for (const Json& character : masterRows("MstCharacter")) {
        if (canBeDrawn(character) && character.value("groupId", 0) < 100) {
            all.push_back(character.at("serverId"));
        }
    }
    // Each world begins with the same luck.
    Json& luck = player.notes[kNotes]["luck"];
    // The generator's output is also its state, so starting it with the number kept last time
    // continues the same series. A player without a kept number starts from 1, which makes the
    // first picks repeatable.
    std::minstd_rand random(luck.is_number() ? luck.get<uint32_t>() : 1);
    std::vector<int64_t> picked;
    for (int64_t i = 0; i < count; ++i) {
        // Rather from the end, where the rare ones are.
        const size_t place = std::min(random() % all.size(), random() % all.size());
        // The lower of two throws is counted back from the end, so late rows come up more often.
        // With 30 characters, throws of 20 and 4 give place 4 and thus index 25. The list must not
        // be empty, since its size is the divisor.
        picked.push_back(all[all.size() - 1 - place]);
    }
    // Kept for the next call. Without this each draw would bring the same characters again.
    luck = random();
    return picked;
}

// One entry for each id in the same order, so it can be matched with the characters drawn. Below
// rarity 4 the name is empty.
Json Gachas::appearances(const std::vector<int64_t>& characterIds) {
    Json all = Json::array();
    for (const int64_t id : characterIds) {
        all.push_back(
            {{"bounties_image_file_name", rarityOf(id) >= 5   ? "gacha_effect_wanted_11.png"
                                          : rarityOf(id) == 4 ? "gacha_effect_wanted_6.png"
                                                              : ""}});
    }
    return all;
}

Gachas::Gachas(World& world) {
    Requests& requests = world.requests;
    // The three paths share their handlers, because the currency is decided by the gacha's row and
    // not by the path.
    for (const std::string path : {"/payment_gachas", "/super_jewel_gachas", "/gachas"}) {
        // Two draws in a row look alike.
        requests.addForEachTime("POST " + path + "/*/confirm.json", confirmPaid);
        requests.add("POST " + path + "/*/execute.json", executePaid);
    }
    requests.addForEachTime("POST /limited_free_gachas/*/confirm.json", confirmFree);
    requests.add("POST /limited_free_gachas/*/execute.json", executeFree);
    requests.addForEachTime("GET /limited_free_gachas/remain_count",
                            [](Player& player, const Request&) -> Json {
                                return {{"limited_free_gachas", remainingDraws(player, kFree)}};
                            });
    requests.addForEachTime(
        "GET /limited_discount_gachas/remain_count", [](Player& player, const Request&) -> Json {
            return {{"limited_discount_gachas", remainingDraws(player, kCheaper)}};
        });
    requests.add("GET /gacha_probabilities/*", showChances);
    requests.addForEachTime(
        "GET /limited_gacha_medals/available", [](Player& player, const Request&) -> Json {
            // Dividing and multiplying by the day rounds down to midnight UTC, so the date stays
            // the same through a UTC day and lies 10 days after its start.
            return {{"limited_gacha_medals",
                     {{{"quantity", player.figure(kMedals)},
                       {"expire_at", Clock::wallSeconds() / kDay * kDay + 10 * kDay}}}}};
        });
    requests.addForEachTime(
        "GET /prize_exchange/current_gacha_coin", [](Player& player, const Request&) -> Json {
            return {{"current_gacha_coin_red", player.figure("current_gacha_coin_red")},
                    {"current_gacha_coin_silver", player.figure("current_gacha_coin_silver")}};
        });

    // The login tells of them, besides all else.
    Request login{"POST", "/users/mydata.json"};
    // Wraps the login handler registered so far, so the feature that adds it has to be set up
    // before this one. Otherwise nothing is found and the login goes without the gacha fields.
    if (const Requests::Entry* const entry = requests.find(login)) {
        requests.addForEachTime(
            "GET,POST /users/mydata.json",
            [tellAll = entry->handler](Player& player, const Request& request) {
                // tellAll is a copy of the earlier handler, made when the lambda was, so it
                // doesn't depend on the entry staying in place. Its reply comes first, and the
                // fields below are added to it.
                Json reply = tellAll(player, request);
                reply["gacha_steps"] = stepsForLogin(player);
                reply["limited_free_gachas"] = remainingDraws(player, kFree);
                reply["limited_discount_gachas"] = remainingDraws(player, kCheaper);
                reply["user_limited_count_gachas"] = Json::array();
                for (const auto& [id, count] : player.notes[kNotes]["limited"].items()) {
                    reply["user_limited_count_gachas"].push_back(
                        {{"gacha_id", std::stoll(id)}, {"count", count}});
                }
                return reply;
            });
    }
}

}  // namespace sample
