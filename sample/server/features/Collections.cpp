/*
 * Lists the collections page by page, and hands out jewels for the characters of the special class
 * that a player has. What is due is worked out anew from his box on each request; only the number
 * already taken is stored, in his notes under the reward's type. The list of rewards, the badge in
 * the menu and the taking all go through describe, so they agree on what is left.
 */
#include "sample/server/features/Collections.h"

#include <set>
#include <sstream>

#include "sample/server/Rows.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr size_t kPageSize = 3;
constexpr int kSpecialClass = 1;
constexpr int kPerReward = 1;
constexpr int kJewels = 5;

// For whom there are rewards, in the order of their numbers; by attribute but for the last one.
constexpr const char* kRewards[] = {
    "CollectionReward::Trademark::Str", "CollectionReward::Trademark::Qck",
    "CollectionReward::Trademark::Dex", "CollectionReward::Trademark::Psy",
    "CollectionReward::Trademark::Int", "CollectionReward::Trademark::None",
    "CollectionReward::Level",
};
// The attributes' numbers among characters: power, technique, speed, heart, intellect.
constexpr int kAttributes[] = {1, 3, 2, 4, 5, 0};
// The last reward counts characters from this level on, whatever their attribute.
constexpr int kHighLevel = 150;

Json list(Player&, const Request& request) {
    const int64_t last = request.number("last_priority");
    Json page = Json::array();
    for (const Json& row : rowsOf("sample/server/collections.tsv")) {
        // Takes the first three rows below the last priority that the game has seen; 0 asks for
        // the first page. Rows are taken in the order of the table, so it has to run from high
        // priority to low, or paging would pass some over.
        if (page.size() == kPageSize || (last > 0 && row.at("priority") >= last)) {
            continue;
        }
        Json characters = Json::array();
        const Json& ids = row.at("characters");
        // A cell with a single id may be read as a number and one with several as text. Both
        // become text here, with the ids parted by spaces.
        std::istringstream stream(ids.is_string() ? ids.get<std::string>() : ids.dump());
        for (int id = 0; stream >> id;) {
            characters.push_back(id);
        }
        page.push_back({{"id", row.at("id")},
                        {"effect", row.at("effect") == 1},
                        {"copyright_file_name", ""},
                        {"priority", row.at("priority")},
                        {"character_ids", characters}});
    }
    return {{"collections", page}};
}

// How many kinds of the special class count for the reward.
int64_t countFor(const Player& player, size_t reward) {
    // A set, so several characters of the same kind count once.
    std::set<int64_t> kinds;
    for (const auto& [id, character] : player.characters()) {
        const Json& row = masterRow("MstCharacter", "serverId", character.at("character_id"));
        const Json categories = Json::parse(row.value("characterCategoryIdsJson", "[]"));
        const bool isSpecial = std::ranges::count(categories, Json(kSpecialClass)) > 0;
        // The first six rewards go by attribute, so kAttributes must keep the order of kRewards:
        // reward 1 looks for attribute 3. The seventh lies beyond that table and goes by level.
        const bool counts = reward < std::size(kAttributes)
                                ? row.value("attributeId", 0) == kAttributes[reward]
                                : character.value("level", 1) >= kHighLevel;
        if (isSpecial && counts) {
            kinds.insert(character.at("character_id").get<int64_t>());
        }
    }
    return static_cast<int64_t>(kinds.size());
}

Json describe(Player& player, size_t reward) {
    const int64_t count = countFor(player, reward);
    const int64_t taken =
        player.notes.value("collections", Json::object()).value(kRewards[reward], int64_t{0});
    // Characters may be gone since their reward was taken. With 4 taken and 3 still there the rest
    // would be -1, so it is held at 0.
    return {{"character_count", count},
            {"recieved_count", taken},
            {"remaining_count", std::max<int64_t>(0, count / kPerReward - taken)},
            {"collection_reward",
             {{"type", kRewards[reward]},
              {"required_character_count", kPerReward},
              {"content_type", "dpoint"},
              {"content_id", 0},
              {"quantity", kJewels}}}};
}

Json listRewards(Player& player, const Request&) {
    Json rewards = Json::array();
    for (size_t reward = 0; reward < std::size(kRewards); ++reward) {
        rewards.push_back(describe(player, reward));
    }
    return {{"user_collection_rewards", rewards}};
}

// How many rewards wait, for the sign at the way there.
Json showMenu(Player& player, const Request&) {
    int64_t waiting = 0;
    for (size_t reward = 0; reward < std::size(kRewards); ++reward) {
        waiting += describe(player, reward).at("remaining_count").get<int64_t>();
    }
    return {{"collection_badge_count", waiting}};
}

Json take(Player& player, const Request& request) {
    // The game counts rewards from 1, so 1 means the first entry of kRewards and 7 the one for the
    // level.
    const int64_t number = request.number("collection_reward_id");
    if (number < 1 || number > std::ssize(kRewards)) {
        throw Refusal{404, "no such reward"};
    }
    const auto reward = static_cast<size_t>(number - 1);
    const int64_t left = describe(player, reward).at("remaining_count");
    if (left == 0) {
        throw Refusal{400, "nothing left to take"};
    }
    // Everything that waits is taken at once: 3 left bring 15 jewels.
    player.gain("dpoint", left * kJewels);
    Json& taken = player.notes["collections"][kRewards[reward]];
    // Null before the first taking, which counts as 0.
    taken = (taken.is_number() ? taken.get<int64_t>() : 0) + left;
    const Json total = {{"total", player.figure("dpoint")}};
    const Json jewels = {{"user_asset_type", "dpoint"}, {"sync_data", Json::array({total})}};
    // Described again after the notes have changed, so the game sees 0 remaining.
    return {{"bonus_results", Json::array({jewels})},
            {"user_collection_reward", describe(player, reward)}};
}

}  // namespace

Collections::Collections(World& world) {
    world.requests.add("GET /collections", list);
    world.requests.add("GET /user_collection_rewards", listRewards);
    world.requests.add("GET /crew_menu", showMenu);
    world.requests.addForEachTime("POST /user_collection_rewards/receive", take);
}

}  // namespace sample
