#pragma once

#include <map>
#include <vector>

#include "db/master/MstColosseumGroup.h"
#include "db/models/master/colosseum/ColosseumSchedule.h"

// The floors of the colosseum. They come with the player's progress; those without a boss are left
// out.
class MstColosseumGroupModel : public masterdb8::MstColosseumGroup {
public:
    using MstColosseumGroup::MstColosseumGroup;

    // The bosses of a schedule, in their order.
    static std::vector<ColosseumGroup> getBossGroups(int64_t scheduleId);
    // The bosses that the player opened, by their ids with the time when that ends; latest first.
    static std::vector<ColosseumGroup> getBossGroups(
        const std::map<int64_t, int64_t>& openFinishTimes);

    // -1 for an area without a floor.
    static int64_t getGroupIdFromAreaId(int64_t areaId);
};
