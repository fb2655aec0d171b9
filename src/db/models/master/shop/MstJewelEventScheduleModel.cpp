/*
 * Works out which cycle of a schedule holds a moment and collects the groups whose cycle hasn't
 * finished.
 */
#include "db/models/master/shop/MstJewelEventScheduleModel.h"

#include <algorithm>

#include "db/models/Rows.h"
#include "framework/core/UtilityForDateTime.h"

// With start 1000, interval 300 and now 1750, the cycle starts at 1600 and finishes at 1900, or at
// 1800 if that is the schedule's end.
int64_t MstJewelEventScheduleModel::getStartTime(int64_t now) const {
    const int64_t start = startAt->timeStamp();
    return interval > 0 && now > start ? now - (now - start) % interval : start;
}

int64_t MstJewelEventScheduleModel::getFinishTime(int64_t now) const {
    const int64_t end = endAt->timeStamp();
    if (interval <= 0) {
        return end;
    }
    const int64_t cycleEnd = getStartTime(now) + interval;
    return end == UtilityForDateTime::getUnsetTime() ? cycleEnd : std::min(end, cycleEnd);
}

std::vector<int64_t> MstJewelEventScheduleModel::getCurrentJewelGroupId(int64_t now) {
    std::vector<int64_t> groupIds;
    for (const auto& schedule : findRows<MstJewelEventScheduleModel>(StartAt <= now).all()) {
        if (now < schedule.getFinishTime(now)) {
            groupIds.push_back(schedule.groupId);
        }
    }
    return groupIds;
}
