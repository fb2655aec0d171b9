/*
 * Reads events by their id, their group or their score type. Lookups by id share one table keyed
 * by event id, while the others query the database.
 */
#include "db/models/master/event/MstEventModel.h"

#include "db/models/MasterTable.h"
#include "db/models/Rows.h"

using Model = MstEventModel;

// The static table is set up on the first call and then serves all later ones. Ids of 0 and below
// get no rows without a lookup.
static KeyedRows<Model> eventsOf(int eventId) {
    static MasterTable<Model, &Model::eventId> table;
    return eventId > 0 ? table.of(eventId) : KeyedRows<Model>();
}

std::vector<Model> Model::getRecords(int eventId) {
    const auto events = eventsOf(eventId);
    return {events.begin(), events.end()};
}

std::vector<Model> Model::getScoreEventRecords(int scoreEventType) {
    return findRows<Model>(ScoreEventType == scoreEventType).all();
}

std::string Model::getEventType(int eventId) {
    const auto events = eventsOf(eventId);
    return events.empty() ? "" : events.front().eventType.value();
}

std::string Model::getEventCategory(int eventId) {
    const auto events = eventsOf(eventId);
    return events.empty() ? "" : events.front().category.value();
}

int Model::getEventGroupId(int eventId) {
    const auto events = eventsOf(eventId);
    // A group of 0 in the row means no group and becomes -1, the same as an unknown event.
    return events.empty() || events.front().eventGroupId == 0 ? -1
                                                              : events.front().eventGroupId.value();
}

int Model::getGroupLabelType(int eventGroupId) {
    return findRows<Model>(EventGroupId == eventGroupId && LabelType > 0)
        .first(&Model::labelType, 0);
}
