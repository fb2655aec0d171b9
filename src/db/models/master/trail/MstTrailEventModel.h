/*
 * Looks up trail events by id or by the season that runs at a given moment. The caller passes the
 * moment in, so lookups that have to agree should share one value.
 */
#pragma once

#include "db/master/MstTrailEvent.h"
#include "db/models/Rows.h"
#include "db/models/master/event/Season.h"

// The trail events: the regular ones, and the one of the tutorial.
class MstTrailEventModel : public masterdb8::MstTrailEvent {
public:
    using MstTrailEvent::MstTrailEvent;

    static std::optional<MstTrailEventModel> createModelById(int eventId) {
        return findRows<MstTrailEventModel>(ServerId == eventId).first();
    }
    static std::optional<MstTrailEventModel> createNormalModelByTime(int64_t now) {
        return currentSeason<MstTrailEventModel>(
            now, [](const auto& event) { return event.trailEventType == "TrailEvent::Normal"; });
    }
    // 0 for none.
    static int64_t getTrailEventId(int64_t now, bool isTutorial) {
        // With isTutorial false, each type other than the tutorial one matches, not just the
        // normal one that createNormalModelByTime asks for.
        return serverIdOf(currentSeason<MstTrailEventModel>(now, [=](const auto& event) {
            return (event.trailEventType == "TrailEvent::Tutorial") == isTutorial;
        }));
    }
};
