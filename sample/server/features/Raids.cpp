/*
 * Runs a raid event: bosses that grow with each defeat, calls for help, bonds between players,
 * skips, and boxes that tickets are drawn from. Quests.cpp calls begin(), pay() and finish() as a
 * fight is started, paid and won; a fight that isn't won ends in hurt(). What a player has lies in
 * his note "raid", while calls and the bosses of an alliance lie in the notes of the world. A
 * fight or call names its boss by owner, quest and "life", a number that rises with each defeat,
 * so whatever was begun against an earlier life no longer matches.
 */
#include "sample/server/features/Raids.h"

#include <algorithm>
#include <random>

#include "framework/core/Clock.h"
#include "sample/server/Dates.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Alliances.h"
#include "sample/server/features/People.h"

namespace sample {

namespace {

constexpr const char* kQuests = "MstVinclaBattleEventQuest";
constexpr const char* kNormal = "VinclaBattleEventQuest::Normal";
constexpr const char* kSuper = "VinclaBattleEventQuest::SuperBoss";
constexpr int64_t kTurbo = 3001;

constexpr int64_t kHealth = 50000;
// Added for each level above the first, so level 3 has 56000.
constexpr int64_t kHealthMore = 3000;  // with each level
constexpr int64_t kTickets = 30;
constexpr int64_t kCallLasts = kHour;
constexpr int64_t kTurboLevels = 5;
constexpr int64_t kBondPoints = 2;

// Somebody else has beaten him, or the call is over.
Refusal tooLate() {
    return {513, "他のプレイヤーによって更新されました。", 174};
}

// Throws for an unknown quest, so callers can read the row with at() at once.
const Json& questRow(int64_t eventQuest) {
    const Json& row = masterRow(kQuests, "serverId", eventQuest);
    if (row.empty()) {
        throw Refusal{400, "that raid has no such quest"};
    }
    return row;
}

bool isSuper(const Json& row) {
    return row.at("questType") == kSuper;
}

// What is kept of a player.
Json& raidOf(Player& player) {
    Json& raid = player.notes["raid"];
    // Names that the note lacks get these values at each call, and those present are left alone;
    // hence at() works for them everywhere. "alliance", "skips", "draw", "reset" and "to_thank"
    // aren't among them and may be absent.
    const Json beginning = {{"coins", 0},
                            {"super_coins", 0},
                            {"tickets", 0},
                            {"bosses", Json::object()},
                            {"helps", Json::array()},
                            {"thanks", Json::array()},
                            {"beaten", nullptr},
                            {"bonds", Json::object()},
                            {"cleared", Json::object()},
                            {"wins", 0},
                            {"rescues", 0},
                            {"boxes", Json::object()}};
    for (const auto& [name, value] : beginning.items()) {
        if (!raid.contains(name)) {
            raid[name] = value;
        }
    }
    return raid;
}

// ---- bosses -------------------------------------------------------------------------------------

void raise(Json& boss, int64_t levels) {
    // Sets the health anew from the level and fills it up: level 1 has 50000, level 6 has 50000 +
    // 3000 * 5 = 65000. Damage done so far is gone afterwards.
    const int64_t level = boss.at("level").get<int64_t>() + levels;
    const int64_t health = kHealth + kHealthMore * (level - 1);
    boss["level"] = level;
    boss["max_hp"] = boss["current_hp"] = health;
}

Json createBoss(World& world, int64_t eventQuest) {
    Json boss = {
        {"id", world.newTransaction()},
        {"vincla_battle_event_quest_id", eventQuest},
        {"level", 1},
        {"life", 1},
        {"send_request_expired_at", 0},
        {"vincla_requested_at", 0},
        {"all_vincla_request_lose", false},
        {"all_vincla_request_expired", false},
        {"reward_super_boss_ticket_count", 1},
        {"additional_level", 0},
        {"after_level_up_boss_trademark", 2},
        {"damages", Json::object()},
        {"stamina_trademarks", {{{"trademark_id", 3}, {"rate_bottom", 0.0}, {"rate_top", 0.4}}}}};
    // Raising by 0 levels fills in the health of level 1, so the formula stands in one place.
    raise(boss, 0);
    return boss;
}

// The alliance has its super bosses in common.
Json& bossOf(Player& player, int64_t eventQuest) {
    // Alliance 0 means that the boss belongs to the player himself, also a super boss while he has
    // no alliance.
    const int64_t alliance = isSuper(questRow(eventQuest)) ? Alliances::of(player) : 0;
    Json& bosses = alliance == 0 ? raidOf(player)["bosses"]
                                 : player.world.notes["raids"][std::to_string(alliance)];
    Json& boss = bosses[std::to_string(eventQuest)];
    // A boss comes into being when somebody first looks for him, so callers needn't create him.
    if (boss.is_null()) {
        boss = createBoss(player.world, eventQuest);
    }
    return boss;
}

// Setting the time of the call to 0 is what closes it: isOpen() compares that time with the one in
// the call.
void endCall(Json& boss) {
    boss["send_request_expired_at"] = boss["vincla_requested_at"] = 0;
    boss["all_vincla_request_lose"] = boss["all_vincla_request_expired"] = false;
}

// The same boss, with the same id, comes back one level higher with full health. The new "life"
// ends all fights and calls against the old one, and "additional_level" 0 lets useTurbo() work
// again. Cards about the defeat have to be written before, as level and health change here.
void beat(Json& boss) {
    endCall(boss);
    boss["life"] = boss.at("life").get<int64_t>() + 1;
    boss["additional_level"] = 0;
    boss["damages"] = Json::object();
    raise(boss, 1);
}

// What a fight is about.
Json& target(Player& player, const Json& fight) {
    // Goes through the owner, because a helper's own boss of that quest is another one. A fight
    // with owner 0 has no boss; finish() returns before it comes here with one.
    return bossOf(player.world.player(fight.at("owner")), fight.at("quest"));
}

bool isStillThere(Player& player, const Json& fight) {
    // False once somebody has beaten the boss since the fight began, even though his successor has
    // the same id.
    return target(player, fight).at("life") == fight.at("life");
}

// ---- calls --------------------------------------------------------------------------------------

Json& callsOf(World& world) {
    // Calls that are over stay in this list; isOpen() tells which still count.
    Json& calls = world.notes["raid_calls"];
    if (calls.is_null()) {
        calls = Json::array();
    }
    return calls;
}

// Open as long as the boss lives the same life, no newer call has replaced this one, and its time
// isn't up. After calls at 1000 and 1500 the boss holds 1500, so the first is closed.
bool isOpen(World& world, const Json& call) {
    const Json& boss = bossOf(world.player(call.at("owner")), call.at("quest"));
    return boss.at("life") == call.at("life") && boss.at("vincla_requested_at") == call.at("at") &&
           call.at("until").get<int64_t>() > Clock::wallSeconds();
}

Json callForHelp(Player& player, const Request& request) {
    const int64_t id = request.number("user_vincla_battle_event_boss_id");
    // Looks through the player's own bosses alone, so the boss of an alliance, kept with the
    // world, isn't found here.
    for (auto& [quest, boss] : raidOf(player)["bosses"].items()) {
        if (boss.at("id") != id) {
            continue;
        }
        const int64_t now = Clock::wallSeconds();
        // The boss and the call get the same time, which isOpen() needs to be equal.
        boss["vincla_requested_at"] = now;
        boss["send_request_expired_at"] = now + kCallLasts;
        callsOf(player.world)
            .push_back({{"id", player.world.newTransaction()},
                        {"owner", player.id()},
                        {"quest", boss.at("vincla_battle_event_quest_id")},
                        {"life", boss.at("life")},
                        {"at", now},
                        {"until", now + kCallLasts}});
        return {{"expired_at", now + kCallLasts}};
    }
    throw Refusal{404, "that boss is gone"};
}

int64_t bondPoints(Player& player, const Player& other) {
    return raidOf(player)["bonds"].value(std::to_string(other.id()), int64_t{0});
}

int64_t bondRank(int64_t points) {
    // The highest rank whose minimum is reached, whatever the order of the rows; 0 if there is
    // none. With minimums 0, 10 and 30 for ranks 1 to 3, 12 points make rank 2.
    int64_t rank = 0;
    for (const Json& row : masterRows("MstVinclaRank")) {
        if (row.at("minVinclaPoint") <= points) {
            rank = std::max(rank, row.at("rank").get<int64_t>());
        }
    }
    return rank;
}

// Adds the points on both sides, so that two players see the same bond.
void bind(Player& player, Player& other, int64_t points) {
    raidOf(player)["bonds"][std::to_string(other.id())] = bondPoints(player, other) + points;
    raidOf(other)["bonds"][std::to_string(player.id())] = bondPoints(other, player) + points;
}

// The test for 0 is needed: two players without an alliance would otherwise count as members of
// the same one.
bool isAlly(const Player& player, const Player& other) {
    return Alliances::of(player) != 0 && Alliances::of(player) == Alliances::of(other);
}

Json listCalls(Player& player, const Request&) {
    Json requests = Json::array();
    for (const Json& call : callsOf(player.world)) {
        Player& owner = player.world.player(call.at("owner"));
        // His own calls are left out, as they are meant for others.
        if (owner.id() != player.id() && isOpen(player.world, call)) {
            const int64_t points = bondPoints(player, owner);
            requests.push_back(
                {{"id", call.at("id")},
                 {"from_user_name", owner.figures.at("nickname")},
                 {"from_fellow", isFriend(player, owner)},
                 {"from_alliance_member", isAlly(player, owner)},
                 {"expired_at", call.at("until")},
                 {"vincla_rank", bondRank(points)},
                 {"vincla_point", points},
                 {"user_vincla_battle_event_boss", bossOf(owner, call.at("quest"))}});
        }
    }
    return {{"user_vincla_battle_event_requests", requests}};
}

Json listBonds(Player& player, const Request&) {
    Json bonds = Json::array();
    for (const auto& [id, points] : raidOf(player)["bonds"].items()) {
        // The bonds are keyed by the other player's id as text, so it is turned back into a
        // number.
        Player& other = player.world.player(std::atoll(id.c_str()));
        bonds.push_back(
            {{"user",
              {{"nickname", other.figures.at("nickname")},
               {"level", other.figure("level")},
               {"achievement", other.figures.value("achievement", "")},
               {"fellow", isFriend(player, other)},
               {"alliance_member", isAlly(player, other)},
               {"character_id", other.character(other.crew(0).front()).at("character_id")}}},
             {"vincla_rank", bondRank(points)},
             {"vincla_point", points}});
    }
    return {{"user_vincla_ranks", bonds}};
}

Json thank(Player& player, const Request& request) {
    // Maps a boss's id to the player who helped last, as tellOwner() noted it.
    Json& thanked = raidOf(player)["to_thank"];
    const std::string boss = std::to_string(request.number("user_vincla_battle_event_boss_id"));
    if (!thanked.contains(boss)) {
        throw Refusal{404, "nobody has helped against that boss"};
    }
    Player& helper = player.world.player(thanked.at(boss));
    // Removed before the points are given, so each rescue is thanked for once. With the point from
    // tellOwner() a rescue and its thanks make 3 points for the bond.
    thanked.erase(boss);
    raidOf(helper)["thanks"].push_back(player.figures.at("nickname"));
    bind(player, helper, kBondPoints);
    return Json::object();
}

// ---- the raid itself ----------------------------------------------------------------------------

Json countsOf(Player& player) {
    // The names differ from those in the note: "coins" pay for ordinary bosses, "super_coins" for
    // super bosses, and "tickets" for the boxes.
    const Json& raid = raidOf(player);
    return {{"vincla_boss_ticket_count", raid.at("coins")},
            {"vincla_super_boss_ticket_count", raid.at("super_coins")},
            {"vincla_event_gacha_ticket_count", raid.at("tickets")}};
}

Json show(Player& player, const Request& request) {
    Json& raid = raidOf(player);
    Json own = Json::array();
    Json common = Json::array();
    Json skippable = Json::array();
    for (const Json& row : masterRows(kQuests)) {
        const int64_t id = row.at("serverId");
        if (row.at("vinclaBattleEventId") != request.id()) {
            continue;
        }
        // Normal quests have no boss. Once cleared they can be skipped, except those whose id ends
        // in 1: quest 12 can, quest 11 can't.
        if (row.at("questType") == kNormal) {
            // The first one is always worth a fight.
            if (raid.at("cleared").contains(std::to_string(id)) && id % 10 != 1) {
                skippable.push_back(row.at("questId"));
            }
            continue;
        }
        Json& boss = bossOf(player, id);
        const int64_t until = boss.at("send_request_expired_at");
        // A time of 0 means that nobody was called, which isn't the same as a call that ran out.
        boss["all_vincla_request_expired"] = until > 0 && until <= Clock::wallSeconds();
        (isSuper(row) ? common : own).push_back(boss);
    }
    const int64_t alliance = Alliances::of(player);
    // True once after the player enters or changes an alliance: it is compared with the one seen
    // last time, which the next line then replaces.
    const bool hasJoined = alliance != 0 && raid.value("alliance", int64_t{0}) != alliance;
    raid["alliance"] = alliance;
    // Copies the news, so "beaten" can be cleared below and is told once. "helps" and "thanks"
    // stay until the game reports in hear() that they were read.
    const Json reply = {
        {"user_vincla_battle_event", countsOf(player)},
        {"user_vincla_battle_event_bosses", own},
        {"alliance_vincla_battle_event_bosses", common},
        {"skippable_quest_ids", skippable},
        {"sync_vincla_request_interval_time", 10},
        {"next_request_battle_enable_at", 0},
        {"alliance_name", player.notes.value("alliance", Json::object()).value("name", "")},
        {"joined_alliance", hasJoined},
        {"defeated_alliance_vincla_battle_event_boss", raid.at("beaten")},
        {"defeated_vincla_battle_requests", raid.at("helps")},
        {"received_vincla_thanks_user_nicknames", raid.at("thanks")},
        {"received_request_vincla_battle_event_ids",
         listCalls(player, {}).at("user_vincla_battle_event_requests").empty()
             ? Json::array()
             : Json::array({request.id()})},
        {"user_items", {{{"item_id", kTurbo}, {"quantity", player.itemCount(kTurbo)}}}}};
    // This also lets begin() start a fight against a super boss again, which it refuses while this
    // news is untold.
    raid["beaten"] = nullptr;
    return reply;
}

// The game reports which news the player has seen. Any kind but "thanks" and "defeated" ends the
// call for his own boss with that id, and does nothing if he has none.
Json hear(Player& player, const Request& request) {
    Json& raid = raidOf(player);
    const std::string kind = request.body.value("popup_kind", "");
    const int64_t boss = request.number("user_vincla_battle_event_boss_id");
    if (kind == "thanks") {
        raid["thanks"] = Json::array();
    } else if (kind == "defeated") {
        Json& helps = raid["helps"];
        const auto told = std::ranges::find_if(helps, [boss](const Json& help) {
            return help.at("user_vincla_battle_event_boss_id") == boss;
        });
        if (told == helps.end()) {
            throw Refusal{404, "that was told before"};
        }
        // With this entry gone begin() no longer refuses the player's own boss of that quest,
        // unless another entry names it.
        helps.erase(told);
    } else {
        for (auto& [quest, one] : raid["bosses"].items()) {
            if (one.at("id") == boss) {
                endCall(one);
            }
        }
    }
    return Json::object();
}

Json hurt(Player& player, const Request& request) {
    // The same note in which Quests.cpp keeps the running quest.
    Json& running = player.notes["quest"];
    const Json fight = running.is_object() ? running.value("raid", Json()) : Json();
    if (!fight.is_object() || running.at("id") != request.number("user_quest_id")) {
        throw Refusal{404, "that fight is over"};
    }
    // If somebody has beaten the boss meanwhile, the damage is dropped, since it would hit his
    // successor. The fight ends all the same.
    if (isStillThere(player, fight)) {
        Json& boss = target(player, fight);
        const int64_t damage = request.number("boss_damage");
        // At least 1 health is left, because a defeat goes through finish() and beat(). With 800
        // left, a damage of 1000 leaves 1, and the sum below still grows by 1000.
        boss["current_hp"] = std::max<int64_t>(boss.at("current_hp").get<int64_t>() - damage, 1);
        Json& sum = boss["damages"][std::to_string(player.id())];
        sum = (sum.is_null() ? 0 : sum.get<int64_t>()) + damage;
    }
    // Ends the quest, so the same damage isn't counted twice and finish() refuses this fight.
    running["id"] = 0;
    return Json::object();
}

Json useTurbo(Player& player, const Request& request) {
    for (auto& [quest, boss] : raidOf(player)["bosses"].items()) {
        // The bosses are keyed by the event's quest, and the request names the boss by his id in
        // the table, not by the "id" that createBoss() gave him.
        if (questRow(std::atoll(quest.c_str())).at("vinclaBattleEventBossId") == request.id()) {
            // Raising fills the health up, so it is allowed just for a boss nobody has hurt, and
            // once in each life.
            if (boss.at("additional_level") != 0 || boss.at("current_hp") != boss.at("max_hp")) {
                throw Refusal{400, "that boss can't be raised"};
            }
            // Taken after the checks, so a refusal costs no item. From level 1 the boss goes to 6
            // and has 65000 health.
            player.payItem(kTurbo, 1);
            raise(boss, kTurboLevels);
            boss["additional_level"] = kTurboLevels;
            return Json::object();
        }
    }
    throw Refusal{404, "that boss is gone"};
}

// ---- skips --------------------------------------------------------------------------------------

Json coinDrop(int64_t count) {
    return {
        {"quest_drop",
         {{"content_type", "item_vincla_boss_ticket"}, {"content_id", 0}, {"quantity", count}}}};
}

Json beginSkips(Player& player, const Request& request) {
    Json ids = Json::array();
    for (int64_t i = 0; i < request.number("try_count"); ++i) {
        ids.push_back(player.world.newTransaction());
    }
    // finishSkips() compares with this list; a new one replaces it, and the ids handed out before
    // are refused.
    raidOf(player)["skips"] = ids;
    return {{"user_quest_ids", ids}};
}

Json finishSkips(Player& player, const Request& request) {
    Json& raid = raidOf(player);
    const Json ids = request.body.at("user_quest_ids");
    // The ids have to come back complete and in the same order.
    if (raid.value("skips", Json()) != ids) {
        throw Refusal{404, "those quests are over"};
    }
    // Paid for all skips together: three of a quest that needs 2 cost 6.
    player.payStamina("vincla_battle_stamina",
                      static_cast<int64_t>(ids.size()) *
                          questRow(request.id()).at("requiredVinclaStamina").get<int64_t>());
    // Clears the list, so the same skips can't be finished again. Each of them has brought one
    // coin.
    raid["skips"] = nullptr;
    raid["coins"] = raid.at("coins").get<int64_t>() + static_cast<int64_t>(ids.size());
    Json results = Json::array();
    for (size_t i = 0; i < ids.size(); ++i) {
        results.push_back({{"quest_drops", Json::array({coinDrop(1)})}});
    }
    // Given once for the whole request, however many skips it has.
    player.gain("current_money", 10);
    // The figures go with the last result alone, when all gains are in them.
    results.back()["user"] = Json::array({player.figures});
    return {{"user_vincla_battle_event", countsOf(player)}, {"results", results}};
}

// ---- boxes --------------------------------------------------------------------------------------

Json& boxesOf(Player& player, int64_t gacha) {
    Json& boxes = raidOf(player)["boxes"][std::to_string(gacha)];
    // On first use the player gets the gacha's box with sequence 1; the box stays 0 if the table
    // has none.
    if (boxes.is_null()) {
        boxes = {{"box", 0}, {"drawn", Json::array()}};
        for (const Json& box : masterRows("MstVinclaGashaBox")) {
            if (box.at("vinclaGachaId") == gacha && box.at("sequence") == 1) {
                boxes["box"] = box.at("serverId");
            }
        }
    }
    return boxes;
}

// A line for each piece that is left.
std::vector<const Json*> piecesIn(const Json& boxes) {
    // The pointers lead into the rows of the table and not into copies, so they are meant for use
    // at once.
    std::vector<const Json*> pieces;
    for (const Json& content : masterRows("MstVinclaGashaContent")) {
        if (content.at("vinclaGachaBoxId") != boxes.at("box")) {
            continue;
        }
        // A content with a "maxAmount" of 5 that was drawn twice appears three times. The number
        // drawn must not exceed the maximum, or the cast below would turn a negative count into a
        // huge one.
        const int64_t drawn = std::ranges::count(boxes.at("drawn"), content.at("serverId"));
        pieces.insert(pieces.end(),
                      static_cast<size_t>(content.at("maxAmount").get<int64_t>() - drawn),
                      &content);
    }
    return pieces;
}

Json showBoxes(Player& player, const Request& request) {
    const Json& boxes = boxesOf(player, request.id());
    return {{"ticket_count", raidOf(player).at("tickets")},
            {"user_vincla_gacha",
             {{"vincla_gacha_id", request.id()},
              {"current_vincla_gacha_box_id", boxes.at("box")},
              {"discharged_vincla_gacha_contents_json", boxes.at("drawn").dump()}}}};
}

Json confirmDraw(Player& player, const Request& request) {
    const Json& boxes = boxesOf(player, request.id());
    const int64_t total = request.number("total");
    const int64_t price =
        masterRow("MstVinclaGasha", "serverId", request.id()).value("requiredTicketCount", 1);
    // Refuses when the game shows another box than the server has, when fewer pieces are left than
    // asked for, or when tickets lack: 5 draws at 2 tickets need 10.
    if (request.number("box_id") != boxes.at("box") || total < 1 ||
        total > static_cast<int64_t>(piecesIn(boxes).size()) ||
        total * price > raidOf(player).at("tickets").get<int64_t>()) {
        throw Refusal{511, "お宝の情報が更新されました。"};
    }
    const int64_t transaction = player.world.newTransaction();
    // No ticket is taken yet. draw() takes the price noted here, and a newer confirmation replaces
    // this one.
    raidOf(player)["draw"] = {{"id", transaction}, {"price", total * price}};
    return {{"transaction_id", transaction}};
}

// Checks and changes nothing, in spite of its name: callers set the entry to null once they are
// done. That null is why is_object() is asked before "id" is read.
void takeTransaction(Json& raid, const char* name, const Request& request) {
    if (!raid.value(name, Json()).is_object() ||
        raid.at(name).at("id") != request.number("transaction_id")) {
        throw Refusal{511, "そのお取引は終わっています。"};
    }
}

Json draw(Player& player, const Request& request) {
    // Seeded once and then shared by all draws.
    static std::minstd_rand chance(std::random_device{}());
    Json& raid = raidOf(player);
    takeTransaction(raid, "draw", request);
    Json& boxes = boxesOf(player, request.id());
    std::vector<const Json*> pieces = piecesIn(boxes);
    // Every piece left is an entry of its own, so taking from the front after the shuffle favours
    // what is plentiful: 3 of 10 entries mean three chances in ten for the first piece.
    std::ranges::shuffle(pieces, chance);
    pieces.resize(std::min(pieces.size(), static_cast<size_t>(request.number("total"))));
    Json ids = Json::array();
    Json bonuses = Json::array();
    for (const Json* const piece : pieces) {
        const std::string type = piece->at("contentType");
        const int64_t quantity = piece->at("quantity");
        // Stays empty for all but characters, so that "bonuses" and "content_ids" match place by
        // place.
        Json bonus = Json::object();
        if (type == "Character") {
            const int64_t character = piece->at("contentId");
            // Has to be asked before the character is added, or he would never be new.
            const bool isNew = std::ranges::none_of(player.characters(), [&](const auto& own) {
                return own.second.at("character_id") == character;
            });
            bonus = player.character(player.addCharacter(character));
            bonus["new_character"] = isNew;
        } else if (type == "Jewel") {
            player.gain("dpoint", quantity);
        } else if (type == "GiftItem::Money") {
            player.gain("current_money", quantity);
        } else {
            // Whatever has no case above is paid out as exchange points.
            player.gain("current_exchange_point", quantity);
        }
        ids.push_back(piece->at("serverId"));
        bonuses.push_back(bonus);
        // From now on piecesIn() leaves this piece out.
        boxes["drawn"].push_back(piece->at("serverId"));
    }
    raid["tickets"] =
        raid.at("tickets").get<int64_t>() - raid.at("draw").at("price").get<int64_t>();
    // The tickets are paid, and a repeated request with this transaction is refused.
    raid["draw"] = nullptr;
    return {{"content_ids", ids}, {"bonuses", bonuses}};
}

Json confirmReset(Player& player, const Request&) {
    const int64_t transaction = player.world.newTransaction();
    raidOf(player)["reset"] = {{"id", transaction}};
    return {{"transaction_id", transaction}};
}

// The last box comes again.
Json reset(Player& player, const Request& request) {
    Json& raid = raidOf(player);
    takeTransaction(raid, "reset", request);
    raid["reset"] = nullptr;
    Json& boxes = boxesOf(player, request.id());
    // Emptied in every case, so a box without a successor starts full again.
    boxes["drawn"] = Json::array();
    // The box after the present one has a sequence one higher: from 2 it goes to 3. If no row has
    // that, the box stays.
    const int64_t sequence =
        masterRow("MstVinclaGashaBox", "serverId", boxes.at("box")).value("sequence", 1);
    for (const Json& box : masterRows("MstVinclaGashaBox")) {
        if (box.at("vinclaGachaId") == request.id() && box.at("sequence") == sequence + 1) {
            boxes["box"] = box.at("serverId");
        }
    }
    return Json::object();
}

// ---- the end of a fight -------------------------------------------------------------------------

Json beatenCard(const Json& boss, const Player& winner) {
    // Copies level and health as they are, so it has to be made before beat() changes them.
    return {{"vincla_battle_event_quest_id", boss.at("vincla_battle_event_quest_id")},
            {"level", boss.at("level")},
            {"max_hp", boss.at("max_hp")},
            {"before_hp", boss.at("current_hp")},
            {"ticket_base_count", kTickets},
            {"ticket_boost_count", kTickets},
            {"ticket_boost_coefficient", "1.0"},
            {"vincla_battle_point", 100},
            {"vincla_point", 1},
            {"nickname", winner.figures.at("nickname")}};
}

// For a boss beaten by a helper. The owner gets 30 tickets and a super coin, a card that stays
// until he has read it, and one point for the bond with the helper.
void tellOwner(Player& player, Player& owner, const Json& boss) {
    Json card = beatenCard(boss, player);
    card["user_vincla_battle_event_boss_id"] = boss.at("id");
    card["super_boss_ticket_base_count"] = card["super_boss_ticket_boost_count"] = 1;
    card["super_boss_ticket_boost_coefficient"] = "1.0";
    Json& raid = raidOf(owner);
    raid["helps"].push_back(card);
    // Lets the owner thank the helper later in thank(). The boss keeps his id through all lives,
    // so a newer helper takes the place of one not yet thanked.
    raid["to_thank"][std::to_string(boss.at("id").get<int64_t>())] = player.id();
    raid["tickets"] = raid.at("tickets").get<int64_t>() + kTickets;
    raid["super_coins"] = raid.at("super_coins").get<int64_t>() + 1;
    bind(player, owner, 1);
}

// Leaves the news with each other member of the alliance. There is room for one card, so a later
// defeat replaces one that show() hasn't told yet.
void tellMembers(Player& player, const Json& boss) {
    for (const auto& [id, other] : player.world.players()) {
        if (id != player.id() && isAlly(player, *other)) {
            Json card = beatenCard(boss, player);
            card["alliance_vincla_battle_event_boss_id"] = boss.at("id");
            card["defeat_user_nickname"] = card["max_damage_user_nickname"] =
                player.figures.at("nickname");
            raidOf(*other)["beaten"] = card;
        }
    }
}

}  // namespace

// Answers null for a quest that is no raid, otherwise the fight that Quests.cpp keeps until it
// ends. A normal quest gets owner 0 and no "life". The waves are changed in place.
Json Raids::begin(Player& player, const Request& request, Json& waves) {
    const int64_t quest = request.number("vincla_battle_event_quest_id");
    if (quest == 0) {
        return nullptr;
    }
    const Json& row = questRow(quest);
    if (row.at("questType") == kNormal) {
        return {{"quest", quest}, {"owner", 0}};
    }
    int64_t owner = player.id();
    if (const int64_t id = request.number("user_vincla_battle_event_request_id"); id != 0) {
        const Json& calls = callsOf(player.world);
        const auto call =
            std::ranges::find_if(calls, [id](const Json& one) { return one.at("id") == id; });
        // The call may have run out or its boss been beaten since the player saw the list.
        if (call == calls.end() || !isOpen(player.world, *call)) {
            throw tooLate();
        }
        owner = call->at("owner");
    } else {
        const Json& raid = raidOf(player);
        const Json& helps = raid.at("helps");
        // Without a call he fights his own boss or that of his alliance. While he hasn't been told
        // that somebody else beat it, he is refused; show() clears that news for super bosses,
        // hear() for the others.
        if (isSuper(row) ? !raid.at("beaten").is_null()
                         : std::ranges::any_of(helps, [quest](const Json& help) {
                               return help.at("vincla_battle_event_quest_id") == quest;
                           })) {
            throw tooLate();
        }
    }
    Json& boss = bossOf(player.world.player(owner), quest);
    if (owner == player.id()) {
        // Whoever takes up the fight himself no longer needs help, so calls for this boss close.
        endCall(boss);
    }
    for (Json& wave : waves) {
        for (Json& enemy : wave["characters"]) {
            if (enemy.at("unique_id") != row.at("bossQuestEnemyId")) {
                continue;
            }
            enemy["level"] = boss.at("level");
            // With 20000 of 50000 left, an ordinary boss enters with 20000 as his health. A super
            // boss keeps 50000 and gets the 20000 as "init_health".
            enemy["health"] = isSuper(row) ? boss.at("max_hp") : boss.at("current_hp");
            if (isSuper(row)) {
                enemy["ai"]["init_health"] = boss.at("current_hp");
            }
        }
    }
    // The life at the start, by which isStillThere() later notices that the boss has been beaten.
    return {{"quest", quest}, {"owner", owner}, {"life", boss.at("life")}};
}

void Raids::pay(Player& player, const Json& fight) {
    const Json& row = questRow(fight.at("quest"));
    // A normal quest costs raid stamina and the player's own boss costs coins. Helping somebody
    // else matches neither case and is free.
    if (fight.at("owner") == 0) {
        player.payStamina("vincla_battle_stamina", row.at("requiredVinclaStamina"));
    } else if (fight.at("owner") == player.id()) {
        Json& coins = raidOf(player)[isSuper(row) ? "super_coins" : "coins"];
        const int64_t price =
            row.at(isSuper(row) ? "requiredVinclaSuperBossTicket" : "requiredVinclaBossTicket");
        // Checked before anything is taken, so the coins don't fall below 0 and a refused fight
        // stays unpaid in execute().
        if (coins.get<int64_t>() < price) {
            throw Refusal{400, "コインが足りません。"};
        }
        coins = coins.get<int64_t>() - price;
    }
}

void Raids::finish(Player& player, const Json& fight, Json& reply) {
    Json& raid = raidOf(player);
    const int64_t quest = fight.at("quest");
    // show() offers cleared normal quests for skipping.
    raid["cleared"][std::to_string(quest)] = true;
    // A normal quest brings one coin, which replaces the drops that the quest put into the reply,
    // and has no boss to deal with.
    if (fight.at("owner") == 0) {
        raid["coins"] = raid.at("coins").get<int64_t>() + 1;
        reply["quest_drops"] = Json::array({coinDrop(1)});
        reply["vincla_battle"] = Json::object();  // the game expects it all the same
        return;
    }
    Player& owner = player.world.player(fight.at("owner"));
    const bool isOwn = owner.id() == player.id();
    const bool isCommon = isSuper(questRow(quest));
    // Has to be read before beat() raises the life, since the reply at the end needs it too.
    const bool wasThere = isStillThere(player, fight);
    // A super coin comes from beating an ordinary boss of his own; for a helped one it goes to the
    // owner, in tellOwner().
    const int64_t superCoins = isOwn && !isCommon ? 1 : 0;
    // Tickets and the count of wins or rescues are given even if somebody else was faster.
    raid["tickets"] = raid.at("tickets").get<int64_t>() + kTickets;
    raid["super_coins"] = raid.at("super_coins").get<int64_t>() + superCoins;
    raid[isOwn ? "wins" : "rescues"] = raid.at(isOwn ? "wins" : "rescues").get<int64_t>() + 1;
    // If the boss is gone already, his successor must not be beaten in his place. Otherwise the
    // cards are written first, while level and health are still those of the beaten one.
    if (wasThere) {
        Json& boss = target(player, fight);
        if (!isOwn) {
            tellOwner(player, owner, boss);
        } else if (isCommon) {
            tellMembers(player, boss);
        }
        beat(boss);
    }
    // "vincla_point" is 1 just for a helper who was in time, the case in which tellOwner() has
    // added a point to the bond.
    reply["vincla_battle"] = {
        {"vincla_boss_gacha_ticket_base_count", kTickets},
        {"vincla_boss_gacha_ticket_boost_count", kTickets},
        {"vincla_boss_gacha_ticket_boost_coefficient", "1.0"},
        {"vincla_super_boss_ticket_base_count", superCoins},
        {"vincla_super_boss_ticket_boost_count", superCoins},
        {"vincla_super_boss_ticket_boost_coefficient", "1.0"},
        {"vincla_battle_point", 100},
        {"vincla_point", isOwn || !wasThere ? 0 : 1},
        {"defeat_user_nickname", player.figures.at("nickname")},
        {"max_damage_user_nickname", player.figures.at("nickname")},
        {"alliance_name", player.notes.value("alliance", Json::object()).value("name", "")},
        {"is_first_clear_vincla_request", wasThere},
        {"is_defeated", !wasThere}};
}

Raids::Raids(World& world) {
    Requests& requests = world.requests;
    requests.addForEachTime("GET /vincla_battle_events/*", show);
    requests.add("POST /vincla_battle_events/popup_noticed", hear);
    // finish() raises both counts: "wins" in fights for bosses of his own or his alliance,
    // "rescues" in those for other owners.
    requests.add("GET /vincla_battle_events/*/alliance_mission",
                 [](Player& player, const Request&) {
                     return Json{{"battle_count", raidOf(player).at("wins")},
                                 {"rescue_count", raidOf(player).at("rescues")}};
                 });
    requests.add("POST /vincla_battle_event_quests/*/boss_damage", hurt);
    requests.add("POST /vincla_battle_event_quests/*/auto_start", beginSkips);
    requests.add("POST /vincla_battle_event_quests/*/auto_finish", finishSkips);
    requests.add("POST /vincla_battle_event_bosses/*/use_level_up_item", useTurbo);
    requests.add("POST /user_vincla_battle_event_requests/send_requests", callForHelp);
    requests.add("GET /user_vincla_battle_event_requests", listCalls);
    requests.add("GET /user_vincla_ranks", listBonds);
    requests.add("POST /user_vincla_ranks/thanks", thank);

    requests.add("GET /vincla_gachas/*", showBoxes);
    requests.addForEachTime("POST /vincla_gachas/*/confirm", confirmDraw);
    requests.add("POST /vincla_gachas/*/execute", draw);
    requests.addForEachTime("POST /vincla_gachas/*/reset_confirm", confirmReset);
    requests.add("POST /vincla_gachas/*/reset", reset);
}

}  // namespace sample
