/*
 * Runs the event of co-op quests: its front page, the lesson, the abilities that characters gain
 * for it and what a won quest pays. The event comes from the master table by the clock. Great
 * feast stones and the step of the lesson are kept in the player's notes, medals among his
 * figures, and ability levels on the character itself. Raising an ability checks every cost first,
 * then spends, and writes the character back at the end. The public methods serve other features
 * that need the period, the progress or the pay of a quest.
 */
#include "sample/server/features/CoopAdventures.h"

#include <algorithm>
#include <map>

#include "framework/core/Clock.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr int kClosed = 511;
constexpr const char* kLesson = "coop_lesson";
constexpr const char* kStones = "great_feast_stone_quantity";
constexpr const char* kMedals = "current_coop_medal";
constexpr int64_t kMedalsWon = 20;

const Json& currentEvent() {
    // Static, because a reference to it is handed out and has to outlive the call.
    static const Json none = Json::object();
    const int64_t now = Clock::wallSeconds();
    const auto& events = masterRows("MstCoopAdventure");
    const auto found = std::ranges::find_if(events, [now](const Json& event) {
        // An event is found until its display ends, which can be later than its end. So the front
        // page can still show one that checkPeriod refuses.
        return event.at("startAt") <= now && now <= event.at("displayEndAt");
    });
    return found == events.end() ? none : *found;
}

bool isCleared(const Player& player, int64_t quest) {
    const auto record = player.quests.find(std::to_string(quest));
    return record != player.quests.end() && record->at("clear_counter") > 0;
}

Json top(Player& player, const Request&) {
    const Json& event = currentEvent();
    std::map<int64_t, int64_t> groups;
    int64_t main = 0;
    bool hasCleared = false;
    for (const Json& row : masterRows("MstCoopQuest")) {
        const int64_t quest = row.at("questId");
        if (!isCleared(player, quest)) {
            continue;
        }
        hasCleared = true;
        const int64_t number = masterRow("MstQuest", "questId", quest).value("sortNo", 0);
        // Category 1 has one common maximum, the other quests one for each group. A group appears
        // in the map with 0 at its first cleared quest, so groups without any are left out of the
        // answer.
        int64_t& furthest = row.at("category") == 1 ? main : groups[row.at("coopQuestGroupId")];
        furthest = std::max(furthest, number);
    }
    Json sequences = Json::array();
    for (const auto& [group, sequence] : groups) {
        sequences.push_back({{"coop_quest_group_id", group}, {"sequence", sequence}});
    }
    return {{"id", event.value("serverId", 0)},
            {"campaign_id", 1},
            {"coop_badge", false},
            {kStones, player.notes.value(kStones, 0)},
            {"tutorial_progress", player.notes.value(kLesson, 5)},
            {"coop_quest_cleared_once", hasCleared},
            {"cleared_quest_max_sequence", main},
            {"cleared_coop_quest_group_max_sequences", sequences}};
}

// With the first step he is shown who shall lead, with the second that one can.
Json guide(Player& player, const Request& request) {
    constexpr int64_t kSawCaptains = 1;
    constexpr int64_t kHasCaptain = 2;
    const int64_t step = request.number("progress");
    // Kept so that the front page can tell the game where the lesson stands.
    player.notes[kLesson] = step;
    if (step == kSawCaptains) {
        return {{"user_characters", Json::array({player.characters().begin()->second})}};
    }
    if (step == kHasCaptain) {
        const int64_t id = request.number("user_character_id");
        player.changeCharacter(id, {{"coop_skill_level", 1}, {"coop_leader_skill_level", 1}});
        return {{"user_characters", Json::array({player.character(id)})}};
    }
    return Json::object();
}

// ---- abilities ----------------------------------------------------------------------------------

constexpr int64_t kHighestLevel = 150;
constexpr int64_t kSupportMaterial = 9088;
constexpr int64_t kLuckDrop = 12011;
constexpr int64_t kMedalsForEach = 100;
constexpr int64_t kPointsForEach = 10;

Json unlock(Player& player, const Request& request) {
    const int64_t id = request.number("user_character_id");
    const Json& character = player.character(id);
    if (character.value("coop_skill_level", 0) > 0) {
        throw Refusal{400, "共闘能力はすでに解放されています。"};
    }
    // Below level 150 the unlocking costs one item, which the request names. From 150 on it is
    // free.
    if (character.value("level", 1) < kHighestLevel) {
        player.payItem(request.number("item_id"), 1);
    }
    player.changeCharacter(id, {{"coop_skill_level", 1}, {"coop_leader_skill_level", 1}});
    return Json::object();
}

// Levels follow from what was given so far.
int64_t levelOf(const char* table, const char* column, int64_t kind, int64_t count) {
    const auto& rows = masterRows(table);
    // Counts the rows of the kind whose need is met. If they ask for 0, 10 and 30, then 12 given
    // make level 2. The need in each row is therefore the sum from the beginning, not the step
    // from the level before. The level is at least 1, even without a matching row.
    return std::max<int64_t>(1, std::ranges::count_if(rows, [&](const Json& row) {
                                 return row.at(column) == kind && row.at("consumption") <= count;
                             }));
}

// Of a stack of a kind; 0 for none.
int64_t findStack(const Player& player, int64_t kind) {
    // Answers the first stack in the order of the box; others of the same kind aren't looked at.
    for (const auto& [id, character] : player.characters()) {
        if (character.at("character_id") == kind) {
            return id;
        }
    }
    return 0;
}

Json raise(Player& player, const Request& request) {
    // The price was shown to the player against a certain number of medals. If that has changed
    // since, he is refused before anything is spent.
    if (request.number("current_coop_medal") != player.figure(kMedals)) {
        throw Refusal{400, "情報が更新されています。", 200};
    }
    const int64_t id = request.number("master_user_character_id");
    // A copy on purpose: the counts and levels below are gathered in it and reach the player only
    // with changeCharacter at the end.
    Json character = player.character(id);
    const Json& master = masterRow("MstCharacter", "serverId", character.at("character_id"));
    const int64_t attribute = master.value("attributeId", 1);
    const int64_t materials = request.number("coop_support_material_count");
    const int64_t books = request.number("coop_skill_book_count");
    const int64_t drops = request.number("luck_drop_count");
    constexpr const char* kPlus[] = {"stamina", "attack", "healing"};
    int64_t units = materials + books + drops;
    for (const char* const plus : kPlus) {
        const int64_t points = request.number(std::string("coop_plus_") + plus);
        // Each material, book and drop is one unit, and so are ten plus points. 2 materials, 1
        // book and 30 points make 6 units, which cost 600 medals.
        units += points / kPointsForEach;
        if (points < 0 || player.figure(std::string("stock_plus_") + plus) < points) {
            throw Refusal{400, "ポイントが足りません。"};
        }
    }
    const int64_t price = units * kMedalsForEach;
    const int64_t materialStack = findStack(player, kSupportMaterial);
    // There is a book for each attribute, and their kinds follow one another: attribute 3 needs
    // kind 9217.
    const int64_t bookStack = findStack(player, 9214 + attribute);
    const auto countOf = [&player](int64_t stack) {
        // Stack 0 means that he has none, so asking for even one from it is refused below.
        return stack == 0 ? 0 : player.character(stack).value("quantity", int64_t{1});
    };
    // A negative count would pass the comparisons that follow, so the smallest of the three is
    // looked at first. This is the last check; from here on things are spent.
    if (std::min({materials, books, drops}) < 0 || countOf(materialStack) < materials ||
        countOf(bookStack) < books || player.itemCount(kLuckDrop) < drops ||
        player.figure(kMedals) < price) {
        throw Refusal{400, "素材が足りません。"};
    }
    player.pay(kMedals, price);
    player.payItem(kLuckDrop, drops);
    // Filled after the payment, since the game takes these as what is left.
    Json consumable = {{"coop_medal", player.figure(kMedals)},
                       {"luck_drop_count", player.itemCount(kLuckDrop)}};
    const auto spend = [&](const char* name, int64_t stack, int64_t count) {
        if (stack == 0) {
            return;
        }
        // Worked out before the stack is changed or taken. A stack of which nothing is used is
        // still reported, with its quantity unchanged.
        const int64_t left = countOf(stack) - count;
        consumable[name] = {{"quantity", left}, {"user_character_id", stack}};
        if (left > 0) {
            player.changeCharacter(stack, {{"quantity", left}});
        } else {
            player.takeCharacter(stack);
        }
    };
    spend("support_material", materialStack, materials);
    spend("skill_book", bookStack, books);
    const auto add = [&character](const std::string& name, int64_t count) {
        return character[name] = character.value(name, int64_t{0}) + count;
    };
    // The new sums, not just what was added now, decide the levels below.
    const int64_t allMaterials = add("coop_support_material_count", materials);
    const int64_t allBooks = add("coop_skill_book_count", books);
    add("luck_drop_count", drops);
    // The captain's ability grows with materials and goes by attribute; the other grows with books
    // and goes by piratesStyle.
    character["coop_leader_skill_level"] =
        levelOf("MstCoopLeaderSkill", "trademarkId", attribute, allMaterials);
    character["coop_skill_level"] =
        levelOf("MstCoopSkill", "piratesStyle", master.value("piratesStyle", 0), allBooks);
    for (const char* const plus : kPlus) {
        const std::string stock = std::string("stock_plus_") + plus;
        const int64_t points = request.number(std::string("coop_plus_") + plus);
        // Points move from the player's stock to the character, each sort by itself, and the game
        // is told what remains of the stock.
        player.pay(stock, points);
        add(std::string("coop_plus_") + plus, points);
        consumable[stock] = player.figure(stock);
    }
    player.changeCharacter(id, character);
    return {{"user_character", player.character(id)}, {"consumable", consumable}};
}

}  // namespace

void CoopAdventures::checkPeriod() {
    const Json& event = currentEvent();
    // Also refused between the end of the event and the end of its display, when currentEvent
    // still finds it.
    if (event.empty() || event.at("endAt") < Clock::wallSeconds()) {
        throw Refusal{kClosed, "イベントは終了しました。"};
    }
}

int64_t CoopAdventures::furthestQuest(const Player& player) {
    int64_t furthest = 0;
    for (const Json& row : masterRows("MstCoopQuest")) {
        if (isCleared(player, row.at("questId"))) {
            // Goes by the highest id, whatever the order of the table.
            furthest = std::max<int64_t>(furthest, row.at("questId"));
        }
    }
    return furthest;
}

Json CoopAdventures::reward(Player& player, int64_t quest, const std::vector<int64_t>& crew) {
    if (crew.empty()) {
        return {};
    }
    constexpr int64_t kLevelsForLuck = 5;
    int64_t luck = 0;
    for (const int64_t id : crew) {
        // Empty places are 0, and a character may have left the box in the meantime; neither adds
        // luck.
        if (id != 0 && player.characters().contains(id)) {
            const Json& member = player.character(id);
            // One for each drop given and one for every five levels: level 99 with 3 drops makes
            // 19 + 3 = 22.
            luck += member.value("luck_drop_count", int64_t{0}) +
                    member.value("level", int64_t{1}) / kLevelsForLuck;
        }
    }
    const int64_t stones =
        masterRow("MstCoopQuest", "questId", quest).value("rewardGreatFeastStone", 0);
    player.notes[kStones] = player.notes.value(kStones, int64_t{0}) + stones;
    // The same 20 medals for each win. Luck is told to the game but changes neither medals nor
    // stones, so both bonuses stay 0.
    player.gain(kMedals, kMedalsWon);
    return {{"available_great_feast_stone", stones},
            {"great_feast_stone_luck_bonus", 0},
            {"available_coop_medal", kMedalsWon},
            {"coop_medal_luck_bonus", 0},
            {"current_season_code", currentEvent().value("seasonCode", 1)},
            {"total_luck", luck},
            {"has_money_bonus", false},
            {"has_exp_bonus", false}};
}

CoopAdventures::CoopAdventures(World& world) {
    world.requests.addForEachTime("GET /coop_adventures", top);
    world.requests.addForEachTime("POST /coop_adventures/tutorial_progress", guide);
    world.requests.add("POST /coops/abilities/unlock", unlock);
    world.requests.add("POST /compositions/coop_ability_execute", raise);
}

}  // namespace sample
