/*
 * Finds the grand party that is running, next or previous, and tells whether one is running now.
 * The searches by time are left to the season helpers, and serverIdOf reduces what they find to an
 * id.
 */
#pragma once

#include "db/master/MstZurovezEraroGp.h"
#include "db/models/Rows.h"
#include "db/models/master/event/Season.h"

// The grand parties, events of the arena.
class MstZurovezEraroGpModel : public masterdb10::MstZurovezEraroGp {
public:
    using MstZurovezEraroGp::MstZurovezEraroGp;

    // 0 for none.
    static int64_t findCurrentId(int64_t now) {
        return serverIdOf(currentSeason<MstZurovezEraroGpModel>(now));
    }
    static int64_t findNextId(int64_t now) {
        return serverIdOf(nextSeason<MstZurovezEraroGpModel>(now));
    }
    static int64_t findBeforeId(int64_t now) {
        return serverIdOf(previousSeason<MstZurovezEraroGpModel>(now));
    }

    static std::optional<MstZurovezEraroGpModel> createZurovezEraroGpModel(int64_t eventId) {
        return findRows<MstZurovezEraroGpModel>(ServerId == eventId).first();
    }
    static std::optional<MstZurovezEraroGpModel> createBeingHeldZurovezEraroGpModel(int64_t now) {
        return currentSeason<MstZurovezEraroGpModel>(now);
    }
    // Relies on findCurrentId giving 0 when nothing runs, so 0 must not be used as an event's id.
    static bool isAnyHeld(int64_t now) { return findCurrentId(now) != 0; }
    static bool isBeingHeld(int64_t eventId, int64_t now) {
        // The id goes in as a filter instead of being compared with findCurrentId, so another
        // event running at the same moment does not hide this one.
        return currentSeason<MstZurovezEraroGpModel>(
                   now, [eventId](const auto& event) { return event.serverId == eventId; })
            .has_value();
    }
    // Tests the period of this row itself and needs no search.
    bool isBeingHeld(int64_t now) const { return isOpen(now, *this); }
};
