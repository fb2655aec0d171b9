#pragma once

#include "db/master/MstTrailGridEvent.h"
#include "db/models/Rows.h"

// The characters that stand on the map of a trail event.
class MstTrailGridEventModel : public masterdb8::MstTrailGridEvent {
public:
    using MstTrailGridEvent::MstTrailGridEvent;

    // The one who likes something; 0 for none.
    static int64_t getEventIdByFavoriteId(int favoriteId) {
        return findRows<MstTrailGridEvent>(TrailFavoriteId == favoriteId)
            .first(&MstTrailGridEvent::serverId, 0);
    }
};
