/*
 * Stores when the player started an event, one row for each schedule id, and answers that time.
 * Saving the same schedule again replaces its start.
 */
#include "db/models/user/UserTimeLimitEventModel.h"

#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

void UserTimeLimitEventModel::saveFromJSON(yajl_val entry) {
    if (YAJL_IS_NULL(entry)) {
        return;
    }
    const ServerObject json(entry);
    const int64_t id = json.integer("event_schedule_id", -1);
    auto model = litesql::select<UserTimeLimitEvent>(EventScheduleId == id).firstOrNew();
    model.eventScheduleId = id;
    model.startAt = json.time("start_at");
    model.update();
}

int64_t UserTimeLimitEventModel::getStartedTime(int scheduleId) {
    const auto model = litesql::select<UserTimeLimitEvent>(EventScheduleId == scheduleId).first();
    // An absent row answers 0, which isAlreadyStarted() takes as not started.
    return model ? model->startAt->timeStamp() : 0;
}
