/*
 * Fetches the announced events of the colosseum and turns the JSON reply into nested records.
 * request hands the reply to readAll, which calls readEvent for each event; that in turn reads its
 * periods and groups, and a group its champions.
 */
#include "data/colosseum/ColosseumTimetable.h"

#include "framework/json/ServerObject.h"

using namespace ColosseumTimetable;

namespace {

// The objects of an array, each read by the same function.
template <class Record>
std::vector<Record> readAll(const ServerObject& parent, const char* name,
                            Record (*read)(const ServerObject&)) {
    // Record follows from the reader that is passed in. The records keep the order of the array.
    std::vector<Record> records;
    for (const yajl_val item : parent.items(name)) {
        records.push_back(read(ServerObject(item)));
    }
    return records;
}

Period readPeriod(const ServerObject& period) {
    return {.term = period.text("term"), .hasEnded = period.flag("ended")};
}

Champion readChampion(const ServerObject& boss) {
    // Without an id in the reply it becomes -1, the same as in a fresh Champion.
    return {.characterId = boss.integer("character_id", -1),
            .isNew = boss.flag("new_boss"),
            .isChaosOnly = boss.flag("chaos_only"),
            .isHidden = boss.flag("hidden")};
}

Group readGroup(const ServerObject& group) {
    return {.id = group.integer("colosseum_group", -1),
            .description = group.text("description"),
            .champions = readAll(group, "bosses", readChampion)};
}

Event readEvent(const ServerObject& event) {
    return {.hasStarted = event.flag("event_started"),
            .periods = readAll(event, "schedules", readPeriod),
            .groups = readAll(event, "colosseum_group_informations", readGroup)};
}

}  // namespace

void ColosseumTimetable::request(RZHttpAgent& agent, Callback done) {
    // Shared by both lambdas, as the reply is read after this function has returned: the first
    // fills the list, the second moves it out to the caller.
    const auto events = std::make_shared<std::vector<Event>>();
    const auto read = [events](const JsonTree& reply) {
        *events = readAll(ServerObject(reply), "colosseum_informations", readEvent);
    };
    callServer(agent, {.path = "/colosseum_informations.json"}, read,
               [events, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                   // The callback is called whatever the result; the list is empty if no reply has
                   // been read.
                   done(same, result, std::move(*events));
               });
}
