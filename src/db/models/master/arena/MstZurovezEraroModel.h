/*
 * Finds the running, next and previous arena season by time, and loads a season by its id.
 */
#pragma once

#include "db/master/MstZurovezEraro.h"
#include "db/models/Rows.h"
#include "db/models/master/event/Season.h"

// The seasons of the arena.
class MstZurovezEraroModel : public masterdb10::MstZurovezEraro {
public:
    using MstZurovezEraro::MstZurovezEraro;

    // 0 for none.
    static int64_t findCurrentId(int64_t now) {
        // The plain row type is enough for these three searches, because just the id is taken from
        // the row that they find.
        return serverIdOf(currentSeason<MstZurovezEraro>(now));
    }
    static int64_t findNextId(int64_t now) { return serverIdOf(nextSeason<MstZurovezEraro>(now)); }
    static int64_t findBeforeId(int64_t now) {
        return serverIdOf(previousSeason<MstZurovezEraro>(now));
    }
    static std::optional<MstZurovezEraroModel> loadZurovezEraro(int64_t seasonId) {
        return findRows<MstZurovezEraroModel>(ServerId == seasonId).first();
    }
};
