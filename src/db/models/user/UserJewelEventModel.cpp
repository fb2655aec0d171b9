/*
 * Stores a jewel event from the server's entry as a row.
 */
#include "db/models/user/UserJewelEventModel.h"

#include "framework/json/ServerObject.h"

void UserJewelEventModel::insertFromJson(yajl_val entry) {
    const ServerObject json(entry);
    UserJewelEvent model;
    // The server's id for this release goes into uniqueId; the event and its schedule have ids of
    // their own below.
    model.uniqueId = json.id("id");
    model.jewelEventId = json.integer("jewel_event_id");
    model.jewelEventScheduleId = json.integer("jewel_event_schedule_id");
    model.scheduleLoop = json.integer("schedule_loop");
    model.releaseCount = json.integer("released_count");
    model.startAt = json.time("started_at");
    model.update();
}
