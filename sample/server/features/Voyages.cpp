/*
 * Raises a quest's cleared level and gives the rewards that this newly reaches, both those of the
 * quest and those for the player's points. The points are not stored but summed from the quest
 * records, once before and once after the change.
 */
#include "sample/server/features/Voyages.h"

#include <algorithm>

#include "sample/server/Rows.h"

namespace sample {

namespace {

constexpr const char* kCleared = "cleared_voyage_quest_mission_level";

int64_t countPoints(const Player& player) {
    int64_t points = 0;
    for (const auto& [quest, record] : player.quests.items()) {
        points += record.value(kCleared, int64_t{0});
    }
    return points;
}

void give(Player& player, const Json& reward) {
    const std::string type = reward.value("contentType", "");
    const int64_t quantity = reward.value("quantity", int64_t{1});
    if (type == "Jewel") {
        player.gain("dpoint", quantity);
    } else if (type == "GiftItem::Money") {
        player.gain("current_money", quantity);
    }
}

}  // namespace

// The record must be the quest's own entry in the player's quests: otherwise both sums are equal
// and no point reward is given.
Json Voyages::clear(Player& player, int64_t quest, int64_t level, Json& record) {
    if (level <= 0) {
        return nullptr;
    }
    const int64_t before = record.value(kCleared, int64_t{0});
    const int64_t pointsBefore = countPoints(player);
    // A replay at a lower level keeps the higher one, and then neither loop finds a reward.
    record[kCleared] = std::max(before, level);
    const int64_t points = countPoints(player);
    Json missions = Json::array();
    for (const Json& reward : masterRows("MstVoyageQuestMissionReward")) {
        // Going from level 1 to 3 gives the rewards of levels 2 and 3, not that of 1 again.
        if (reward.at("questId") == quest && reward.at("level") > before &&
            reward.at("level") <= level) {
            missions.push_back(reward.at("serverId"));
            give(player, reward);
        }
    }
    Json totals = Json::array();
    for (const Json& reward : masterRows("MstVoyagePointReward")) {
        // Points rising from 9 to 11 pass a reward set at 10; one set at 9 was reached before.
        if (reward.at("totalPoints") > pointsBefore && reward.at("totalPoints") <= points) {
            totals.push_back(reward.at("serverId"));
            give(player, reward);
        }
    }
    return {{kCleared, record.at(kCleared)},
            {"area_initial_clear", false},
            {"voyage_quest_mission_reward_ids", missions},
            {"voyage_point_reward_ids", totals},
            {"user_characters", Json::array()}};
}

}  // namespace sample
