/*
 * Saves the player's mission progress from server entries, either as a new object or over the row
 * that has the same mission id.
 */
#include "db/models/user/UserMissionModel.h"

#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

void UserMissionModel::fill(yajl_val entry) {
    const ServerObject json(entry);
    missionId = json.integer("mission_id", -1);
    counter = json.integer("counter", -1);
    total = json.integer("total", -1);
    clearTimestamp = json.time("finished_at");
    insertTimestamp = json.time("created_at");
    updateTimestamp = json.time("updated_at");
    // Filling also saves, so callers have nothing left to do.
    update();
}

void UserMissionModel::insertFromJson(yajl_val entry) {
    UserMissionModel().fill(entry);
}

void UserMissionModel::updateOrInsertFromJson(yajl_val entry) {
    const int64_t id = ServerObject(entry).integer("mission_id", -1);
    // An entry without a mission id yields -1 and is passed over, before any row is looked up.
    if (id != -1) {
        litesql::select<UserMissionModel>(MissionId == id).firstOrNew().fill(entry);
    }
}
