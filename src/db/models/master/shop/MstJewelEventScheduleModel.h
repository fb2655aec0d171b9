#pragma once

#include <cstdint>
#include <vector>

#include "db/master/MstJewelEventSchedule.h"

// When the events run that are opened with jewels: once, or in cycles of so many seconds.
class MstJewelEventScheduleModel : public masterdb8::MstJewelEventSchedule {
public:
    using MstJewelEventSchedule::MstJewelEventSchedule;

    // Of the cycle that holds a moment. The finish doesn't belong to it any more.
    int64_t getStartTime(int64_t now) const;
    int64_t getFinishTime(int64_t now) const;

    static std::vector<int64_t> getCurrentJewelGroupId(int64_t now);
};
