/*
 * Lists the things to draw on an area's map: those that always stand there and those of events
 * that run now. findEventEnds() first works out which events count and when each ends;
 * getAreaMapObjectList() then keeps the rows whose event is among them and copies the end into
 * each object. isVisible() compares that end with the clock later, so an object can vanish without
 * a new list.
 */
#include "data/world/AreaMapObjectInfo.h"

#include "data/colosseum/ColosseumScheduleManager.h"
#include "data/quest/RunningEvents.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/world/MstAreaMapObjectModel.h"
#include "framework/core/UtilityForDateTime.h"

using masterdb3::MstEventQuestRelation;
using Object = MstAreaMapObjectModel;

namespace {

// The event id in a row that belongs to no event.
constexpr int kAlwaysThere = -1;

// When the events of an area end whose things stand on its map.
std::map<int64_t, int64_t> findEventEnds(int areaId, const std::vector<QuestInfo>& quests) {
    const auto relations =
        findRows<MstEventQuestRelation>(MstEventQuestRelation::AreaId == areaId &&
                                        MstEventQuestRelation::Enable > 0)
            .all();
    // An area without event relations shows nothing of events, not even of the colosseum or the
    // event opening, which are added below.
    if (relations.empty()) {
        return {};
    }
    std::map<int64_t, int64_t> ends;
    if (const auto schedule = ColosseumScheduleManager::getInstance().createNowSchedule()) {
        for (const ColosseumGroup& group : schedule->groups) {
            ends[group.eventId] = schedule->endTime;
        }
    }
    // An end of -1 means no end, so these things stay visible.
    ends[Object::getEventOpenEventId()] = -1;

    std::vector<int> eventIds;
    for (const MstEventQuestRelation& relation : relations) {
        // A relation counts only if the player sees its quest; an event whose quests are all
        // hidden brings nothing onto the map by this way.
        if (std::ranges::find(quests, relation.questId.value(), &QuestInfo::questId) !=
            quests.end()) {
            eventIds.push_back(relation.eventId);
        }
    }
    for (const MstEventScheduleModel& schedule : getRunningSchedules(eventIds)) {
        // An end that was set above, by the colosseum or the event opening, wins over the event's
        // own schedule.
        ends.try_emplace(schedule.eventId, schedule.getFinishTime());
    }
    // Grouped events show nothing of their own.
    for (const int eventId :
         findRows<MstEventModel>(MstEventModel::EventGroupId > 0).all(&MstEventModel::eventId)) {
        // Has to come last, since it also takes out grouped events that were added above.
        ends.erase(eventId);
    }
    return ends;
}

}  // namespace

bool AreaMapObjectInfo::isVisible() const {
    return endTime <= 0 || UtilityForDateTime::getCurrentSecond() < endTime;
}

std::vector<AreaMapObjectInfo> AreaMapObjectInfo::getAreaMapObjectList(
    int areaId, const std::vector<QuestInfo>& quests) {
    const std::map<int64_t, int64_t> ends = findEventEnds(areaId, quests);
    std::vector<AreaMapObjectInfo> objects;
    for (const Object& row : findRows<Object>(Object::AreaId == areaId && Object::Enable > 0)
                                 .orderBy(Object::EventId)
                                 .orderBy(Object::SeqNo)
                                 .all()) {
        const auto end = ends.find(row.eventId);
        // These keep the defaults of 0 for event and end, which isVisible() takes as no end.
        if (row.eventId == kAlwaysThere) {
            objects.push_back({row.fileName, row.x, row.y});
        } else if (end != ends.end()) {
            objects.push_back({row.fileName, row.x, row.y, row.eventId, end->second});
        }
    }
    return objects;
}
