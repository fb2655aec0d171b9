/*
 * Finds the open events in two steps: the schedule model gives the groups whose cycle holds the
 * moment, then the events of those groups are loaded.
 */
#pragma once

#include "db/master/MstJewelEvent.h"
#include "db/models/Rows.h"
#include "db/models/master/shop/MstJewelEventScheduleModel.h"

// Events whose quests the player opens with jewels.
class MstJewelEventModel : public masterdb8::MstJewelEvent {
public:
    using MstJewelEvent::MstJewelEvent;

    static std::vector<MstJewelEventModel> getCurrentJewelEvent(int64_t now) {
        return findRows<MstJewelEventModel>(
                   GroupId.in(MstJewelEventScheduleModel::getCurrentJewelGroupId(now)))
            .all();
    }
};
