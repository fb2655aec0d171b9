/*
 * Finds the board-game event that is running at a given moment, or nothing when there is none.
 */
#pragma once

#include "db/master/MstMapGameEvent.h"
#include "db/models/master/event/Season.h"

// The board-game events.
class MstMapGameEventModel : public masterdb5::MstMapGameEvent {
public:
    using MstMapGameEvent::MstMapGameEvent;

    static std::optional<MstMapGameEventModel> getAvailableModel(int64_t now) {
        return currentSeason<MstMapGameEventModel>(now);
    }
};
