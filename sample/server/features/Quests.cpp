/*
 * Leads a quest through its requests: start() answers enemies and allies, execute() takes the
 * price, and finish() gives the rewards. Between them the quest lives in the player's note
 * "quest", one at a time, and its id goes back to 0 when it is finished. The records in
 * player.quests count starts and clears, and from them follow which quests are open and which are
 * free. Raids, voyages, trails, errands and fights for two hook into these steps, and several of
 * them write into the reply of finish().
 */
#include "sample/server/features/Quests.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "framework/core/UtilityForDateTime.h"
#include "sample/server/Dates.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Battles.h"
#include "sample/server/features/BoardVoyages.h"
#include "sample/server/features/CoopAdventures.h"
#include "sample/server/features/CoopLobbies.h"
#include "sample/server/features/Errands.h"
#include "sample/server/features/People.h"
#include "sample/server/features/Raids.h"
#include "sample/server/features/Trails.h"
#include "sample/server/features/Voyages.h"

namespace sample {

namespace {

constexpr const char* kQuests = "sample/server/quests.tsv";
// Under this name a player's running quest is kept.
constexpr const char* kRunning = "quest";
// Lower ones are those of tests that answer the start themselves.
constexpr int64_t kFirstId = 1000;
constexpr int64_t kMeat = 1012;
// It has a crew of its own, with a new player's first friends.
constexpr int64_t kFirstBattle = 90003;
// The position of the crew that start() takes for the first battle in place of the one asked for.
constexpr int64_t kFirstCrew = 18;

// What a quest brings of which no table says more.
constexpr int64_t kMoney = 100;
constexpr int64_t kExperience = 5;
// From one level of the player to the next.
constexpr int64_t kFirstSpan = 100;
// Multiplied by the level just reached, so each span is 10 longer than the one before.
constexpr int64_t kSpanMore = 10;
// The length of the day in a date such as "2024/01/31 12:00:00".
constexpr size_t kDateLength = 10;
// Its enemies stand in for those of a quest that has none of its own.
constexpr int64_t kFirstQuest = 101;

// What its chips may draw, by the codes of skills; most quests have none.
Json slotsOf(int64_t quest) {
    Json slots = Json::array();
    for (const Json& row : rowsOf("sample/server/slots.tsv")) {
        if (row.at("quest") == quest) {
            slots.push_back({{"type", row.at("slot")}, {"frequency", row.at("frequency")}});
        }
    }
    return slots;
}

// What the player has done in a quest so far.
Json& recordOf(Player& player, int64_t quest) {
    // Looking a quest up here creates its record with counts of 0. isCleared() works on a const
    // player and uses find(), so asking leaves no record behind.
    Json& record = player.quests[std::to_string(quest)];
    if (record.is_null()) {
        record = {{"quest_id", quest},
                  {"counter", 0},
                  {"clear_counter", 0},
                  {"clear_counter_per_day", 0}};
    }
    return record;
}

// Compares the day at the front of the date text, not the game day that thankHelper() goes by. A
// quest never cleared has an empty date, which starts with no day.
bool wasClearedToday(const Json& record) {
    const std::string today = dateText(Clock::wallSeconds()).substr(0, kDateLength);
    return record.value("last_cleared_started_at", "").starts_with(today);
}

bool isCleared(const Player& player, int64_t quest) {
    const auto record = player.quests.find(std::to_string(quest));
    return record != player.quests.end() && record->at("clear_counter") > 0;
}

// Of a quest that can be repeated each day's first one counts.
bool isClearedNow(const Player& player, int64_t quest) {
    // A quest without a row in the table counts as one that can't be repeated. For a repeatable
    // one, yesterday's clear no longer counts, so its next run is free again.
    if (masterRow("MstQuest", "questId", quest).value("repeatable", 0) == 0) {
        return isCleared(player, quest);
    }
    // isCleared() has to come first: at() would throw for a quest without a record.
    return isCleared(player, quest) && wasClearedToday(player.quests.at(std::to_string(quest)));
}

// The first clear costs nothing, but for voyages.
int64_t priceOf(const Player& player, int64_t quest, int64_t coefficient, bool isVoyage) {
    // A cleared quest of 10 stamina costs 30 with a coefficient of 3; before its first clear it
    // costs 0. A voyage always has its price.
    return isVoyage || isClearedNow(player, quest)
               ? masterRow("MstQuest", "questId", quest).value("stamina", 0) * coefficient
               : 0;
}

Json start(Player& player, const Request& request) {
    const int64_t quest = request.number("id");
    const int64_t required =
        masterRow("MstQuestOpen", "questId", quest).value("requiredQuestId", 0);
    Json waves = makeEnemies(quest);
    if (waves.empty()) {
        waves = makeEnemies(kFirstQuest);  // nobody has told who waits there
    }
    if (required != 0 && !isCleared(player, required)) {
        throw Refusal{400, "that quest isn't open"};
    }
    const int64_t coefficient =
        std::max<int64_t>(1, request.number("increased_result_coefficient"));
    const Json friendUser = request.body.value("friend_user", Json::object());
    // Null when the game names nobody whom the world knows; it is then kept as helper 0.
    const Player* const helper = player.world.find(friendUser.value("id", int64_t{0}));
    const int64_t level = request.body.value("voyage_quest_mission_level", int64_t{0});
    const int64_t room = request.number("user_coop_room_id");
    // Has to run before the waves go into the reply, since it gives a raid's boss his present
    // level and health. It may also throw, and up to here nothing is noted of the new quest.
    const Json raid = Raids::begin(player, request, waves);
    // The offset keeps these ids apart from the low ones, for which runningQuest() makes up a
    // quest.
    const int64_t id = kFirstId + player.world.newTransaction();
    const Json lent = makeLentAllies(quest);
    const int64_t position = quest == kFirstBattle ? kFirstCrew : request.number("deck_position");
    // Replaces a quest still running, whose id is refused from now on. The price is settled here
    // and not in execute(), so a clear in between doesn't change it.
    player.notes[kRunning] = {{"id", id},
                              {"quest", quest},
                              {"helper", helper ? helper->id() : 0},
                              {"coefficient", coefficient},
                              {"price", priceOf(player, quest, coefficient, level > 0)},
                              {"voyage_level", level},
                              {"room", room},
                              {"crew", position},
                              {"raid", raid},
                              {"is_paid", false}};
    // Allies lent by the quest itself come before all others. Failing those, a room brings the
    // crew for two, and otherwise the player's crew fights with his helper.
    return {
        {"user_quest_id", id},
        {"background",
         {{"file_list",
           {findRow(rowsOf(kQuests), "quest", quest).value("ground", "sample_battle_sea.ssd")}}}},
        {"sounds", {{"normal", ""}, {"boss", ""}}},
        {"allies", !lent.empty() ? lent
                   : room > 0    ? makeAlliesForTwo(player, position)
                                 : makeAllies(player, position, helper)},
        {"enemies", waves},
        {"chance_slot_rate", slotsOf(quest)}};
}

// Refused when it is over. One that the server never started is a test's own.
Json& runningQuest(Player& player, int64_t id) {
    Json& running = player.notes[kRunning];
    // A player who has never started a quest gets id 0, so the lookups below find an object.
    if (running.is_null()) {
        running = {{"id", 0}};
    }
    if (id < kFirstId && running.value("id", int64_t{0}) != id) {
        running = {{"id", id},         {"quest", 0}, {"helper", 0},
                   {"coefficient", 1}, {"price", 5}, {"is_paid", false}};
    }
    // Reached with an id from start() that was finished or replaced by a newer quest.
    if (running.value("id", int64_t{0}) != id) {
        throw Refusal{404, "that quest is over"};
    }
    return running;
}

Json execute(Player& player, const Request& request) {
    Json& running = runningQuest(player, request.number("user_quest_id"));
    Json& record = recordOf(player, running.at("quest"));
    // A repeated request finds the quest paid, so the price is taken once and the start counted
    // once. If paying throws, "is_paid" stays false and nothing is counted.
    if (!running.at("is_paid")) {
        // A raid has prices of its own, so the stamina noted in "price" isn't touched for it.
        if (const Json raid = running.value("raid", Json()); raid.is_object()) {
            Raids::pay(player, raid);
        } else {
            player.payStamina("stamina", running.at("price"));
        }
        running["is_paid"] = true;
        Trails::begin(player, running.at("quest"));
        record["counter"] = record.at("counter").get<int64_t>() + 1;
        record["last_started_at"] = dateText(Clock::wallSeconds());
    }
    return {{"current_user", player.figures}, {"user_quest_library", record}};
}

// Adds it to his figures. Answers them as they were, then for each level that he counts in: the one
// that he has, and those that he reaches.
Json gainExperience(Player& player, const Json& before, int64_t experience) {
    // Two copies to begin with: the figures as they were, and the level that the player has now.
    // Each level reached adds one more.
    Json states = Json::array({before, before});
    player.gain("exp", experience);
    // A level includes its "max_exp", so the next begins one above it. At "max_level" the loop
    // ends, and experience goes on growing without a new level.
    while (player.figure("exp") > player.figure("max_exp") &&
           player.figure("level") < player.figure("max_level")) {
        // Taken before "max_exp" changes. With "max_exp" 500 and 520 experience, a player of level
        // 4 gets level 5, "min_exp" 501 and "max_exp" 501 + 100 + 10 * 5 = 651.
        const int64_t next = player.figure("max_exp") + 1;
        // The level rises first, because the new span is reckoned from it.
        player.gain("level", 1);
        player.gain("max_stamina", 1);
        player.gain("max_deck_cost", 1);
        // A new level fills the stamina up, to the maximum that was just raised.
        player.figures["stamina"] = player.figure("max_stamina");
        player.figures["min_exp"] = next;
        player.figures["max_exp"] = next + kFirstSpan + kSpanMore * player.figure("level");
        states.push_back(player.figures);
    }
    // Without a new level the second entry shows the experience gained; with one it stays as it
    // was before, and the last entry has the present figures.
    if (player.figure("level") == before.at("level")) {
        states.back() = player.figures;
    }
    return states;
}

// Somebody who comes along for the first time today brings friendship. Answers whether he did.
bool thankHelper(Player& player, const Player* helper) {
    constexpr int64_t kFriend = 20;
    constexpr int64_t kOther = 5;
    constexpr int64_t kMost = 20000;
    constexpr const char* kPoints = "current_fellowship_point";
    const int64_t today = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    Json& helpers = player.notes["helpers"];
    // The list of those thanked begins anew with each game day.
    if (helpers.is_null() || helpers.at("day") != today) {
        helpers = {{"day", today}, {"ids", Json::array()}};
    }
    Json& ids = helpers["ids"];
    // A quest without a helper ends here too, so the caller may pass null.
    if (!helper || std::ranges::find(ids, Json(helper->id())) != ids.end()) {
        return false;
    }
    ids.push_back(helper->id());
    // What is missing to the limit: with 19990 points a friend brings 10 instead of 20, and at
    // 20000 nothing. The helper still counts as thanked.
    const int64_t room = std::max<int64_t>(kMost - player.figure(kPoints), 0);
    player.gain(kPoints, std::min(isFriend(player, *helper) ? kFriend : kOther, room));
    return true;
}

Json finish(Player& player, const Request& request) {
    // A copy, so that changes to the notes further down don't alter what this quest pays.
    const Json running = runningQuest(player, request.number("user_quest_id"));
    const int64_t quest = running.at("quest");
    const Json& reward = findRow(rowsOf(kQuests), "quest", quest);
    const int64_t coefficient = running.at("coefficient");
    // Has to be asked before the record's clear counter rises, or no clear would be the first.
    const bool isFirst = !isCleared(player, quest);
    // The figures before any gain; gainExperience() compares the level with them and shows them
    // first.
    const Json before = player.figures;

    Json& record = recordOf(player, quest);
    // Read before the date below is overwritten, which would make every clear one of the same day.
    // After two clears today the count becomes 3; the first of a new day sets it to 1.
    const bool isSameDay = wasClearedToday(record);
    record["clear_counter"] = record.at("clear_counter").get<int64_t>() + 1;
    record["clear_counter_per_day"] =
        isSameDay ? record.at("clear_counter_per_day").get<int64_t>() + 1 : 1;
    record["last_cleared_started_at"] = dateText(Clock::wallSeconds());

    // Quests of which the table says nothing bring the defaults: with a coefficient of 3 that is
    // 300 money and 15 experience. The meat below isn't multiplied.
    const int64_t money = reward.value("money", kMoney) * coefficient;
    const int64_t experience = reward.value("experience", kExperience) * coefficient;
    player.gain("current_money", money);
    player.gainItem(kMeat, 1);
    Json drops = {{{"quest_drop",
                    {{"content_type", "item_stamina_recover_meat"},
                     {"content_id", kMeat},
                     {"quantity", 1}}}}};
    // Each quest has somebody who comes along once it is cleared.
    if (const int64_t character = reward.value("companion", 0); isFirst && character != 0) {
        drops.push_back({{"user_character", player.character(player.addCharacter(character))}});
    }
    const Json voyage =
        Voyages::clear(player, quest, running.value("voyage_level", int64_t{0}), record);
    const Json trail = Trails::win(player, quest);
    const int64_t room = running.value("room", int64_t{0});
    const Player* const partner = player.world.get<CoopLobbies>().partnerOf(player, room);
    // In a fight for two the partner takes the place of the helper chosen at the start, also for
    // the thanks and for the card in the reply.
    const Player* const helper = partner ? partner : player.world.find(running.at("helper"));
    const bool isThanked = thankHelper(player, helper);
    // Comes after the money and the helper's points, so the figures noted for each new level
    // contain them.
    const Json levels = gainExperience(player, before, experience);

    // The game expects all of them.
    Json reply = {{"user", levels},
                  {"available_money", money},
                  {"available_exp", experience},
                  {"user_quest_library", record},
                  {"quest_initial_clear", isFirst},
                  {"quest_drops", drops},
                  {"increased_quest_drops", Json::array()},
                  {"friend", helper ? cardOf(*helper) : Json()},
                  {"friend_fellow", helper && isFriend(player, *helper)},
                  {"quest_support_point", isThanked ? 1 : 0},
                  {"last_bounty", player.figures.at("current_bounty")},
                  {"coop_quest_reward",
                   CoopAdventures::reward(
                       player, quest,
                       room > 0 ? player.crew(running.value("crew", 0)) : std::vector<int64_t>())},
                  {"trail", trail},
                  {"voyage", voyage}};
    // Sent as null instead of being left out.
    for (const char* const nothing :
         {"user_fellow_ranks", "fellow_rank_data", "area_clear_bonuses", "user_characters",
          "result_leader_skill_effects", "bonus_drop_effects", "quest_clear_bonuses",
          "colosseum_quest_bonuses", "fellow_rank_bonuses", "user_achievements",
          "bounty_user_achievements", "errand_bonuses", "user_errands"}) {
        reply[nothing] = nullptr;
    }
    if (partner) {
        reply["coop_user"] = reply.at("friend");
        reply["coop_friend"] = reply.at("friend_fellow");
    }
    if (const Json raid = running.value("raid", Json()); raid.is_object()) {
        Raids::finish(player, raid, reply);
    }
    // Nobody has told the player of errands yet when he learns to fight.
    if (quest != kFirstBattle) {
        Errands::count(player, "Errand::QuestClearTotal", reply);
    }
    // It tells what the player has, also what errands gave just now.
    BoardVoyages::addResult(player, quest, reply);
    // They differ by the level; all that was won is in each, also what errands gave just now.
    for (Json& state : reply["user"]) {
        for (const char* const won : {"current_money", "dpoint"}) {
            state[won] = player.figures.at(won);
        }
    }
    // The last step, so a quest counts as over only when all rewards are given. A second finish
    // with an id from start() is then refused, and nothing is given twice.
    player.notes[kRunning]["id"] = 0;
    return reply;
}

Json list(Player& player, const Request&) {
    Json records = Json::array();
    for (const auto& [quest, record] : player.quests.items()) {
        records.push_back(record);
    }
    return {{"user_quest_libraries", records}, {"page_total", 1}};
}

Json exists(Player& player, const Request& request) {
    // Called for its refusal alone; the empty answer means that the quest is still running.
    runningQuest(player, request.number("user_quest_id"));
    return Json::object();
}

Json goOn(Player& player, const Request& request) {
    // Checked before paying, so going on with a quest that is over costs nothing.
    runningQuest(player, request.number("user_quest_id"));
    player.pay("dpoint", 1);
    return {{"current_user", player.figures}};
}

}  // namespace

Quests::Quests(World& world) {
    world.requests.add("GET /user_quest_libraries.json", list);
    world.requests.add("GET /quests/exist.json", exists);
    world.requests.add("POST /quests/start.json", start);
    world.requests.add("POST /quests/execute.json", execute);
    world.requests.add("POST /quests/finish", finish);
    world.requests.add("POST /quest_continues/execute", goOn);
}

}  // namespace sample
