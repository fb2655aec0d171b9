/*
 * Turns the server's errand entries into rows, with updateValue filling the fields and
 * insertFromJson saving them.
 */
#include "db/models/user/UserErrandModel.h"

#include "framework/core/Clock.h"
#include "framework/json/ServerObject.h"

void UserErrandModel::insertFromJson(yajl_val entry) {
    UserErrandModel model;
    model.updateValue(entry);
    model.update();
}

void UserErrandModel::updateValue(yajl_val entry) {
    const ServerObject json(entry);
    serverId = json.id("id");
    errandId = json.integer("errand_id");
    counter = json.integer("counter");
    total = json.integer("total");
    // The server sends a time, of which only the fact that there is one is kept.
    bonusReceived = !json.isNull("bonus_received_at");
    clearTimestamp = json.time("finished_at");
    // The device's own clock, not a time from the entry.
    insertTimestamp = Clock::wallSeconds();
}
