/*
 * Stores earned achievements, either from the server's list or one at a time, and answers whether
 * one is earned.
 */
#include "db/models/user/UserAchievementsModel.h"

#include "framework/core/Log.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

void UserAchievementsModel::insertFromJson(yajl_val entry) {
    const ServerObject json(entry);
    const uint64_t id = json.id("id");
    // Looking the row up by its server id lets the same entry arrive twice without a second row.
    auto model = litesql::select<UserAchievements>(ServerId == id).firstOrNew();
    model.serverId = id;
    model.achievementId = json.integer("achievement_id");
    model.insertTimestamp = json.time("created_at");
    model.updateTimestamp = json.time("updated_at");
    model.update();
}

void UserAchievementsModel::insert(uint64_t serverId, int64_t achievementId, int64_t insertTime,
                                   int64_t updateTime) {
    // An id of 0 names no record of the server, so nothing is stored.
    if (!serverId) {
        return;
    }
    try {
        UserAchievements model;
        model.serverId = serverId;
        model.achievementId = achievementId;
        model.insertTimestamp = insertTime;
        model.updateTimestamp = updateTime;
        model.update();
    } catch (const litesql::Except& error) {
        logMessage(LogLevel::Error, "UserAchievementsModel", "%s", error.what());
        setDirty();
    }
}

bool UserAchievementsModel::isOpenAchievement(int64_t achievementId) {
    // Asks for the achievement's own id, not for the server id of the player's record.
    return litesql::select<UserAchievements>(AchievementId == achievementId).isExist();
}
