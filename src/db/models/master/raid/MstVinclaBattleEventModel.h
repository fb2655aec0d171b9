/*
 * Finds a raid by its id or by the time.
 */
#pragma once

#include "db/master/MstVinclaBattleEvent.h"
#include "db/models/Rows.h"
#include "db/models/master/event/Season.h"

// The raids that alliances fight.
class MstVinclaBattleEventModel : public masterdb9::MstVinclaBattleEvent {
public:
    using MstVinclaBattleEvent::MstVinclaBattleEvent;

    // Finds a raid whether or not it is running, as no time is checked.
    static std::optional<MstVinclaBattleEventModel> FindById(int eventId) {
        return findRows<MstVinclaBattleEventModel>(ServerId == eventId).first();
    }
    // Leaves the choice to currentSeason; empty when that finds no raid for now.
    static std::optional<MstVinclaBattleEventModel> getAvailableModel(int64_t now) {
        return currentSeason<MstVinclaBattleEventModel>(now);
    }
};
