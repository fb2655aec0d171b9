#pragma once

#include "db/master/MstZurovezEraro.h"
#include "db/models/Rows.h"
#include "db/models/master/event/Season.h"

// The seasons of the arena.
class MstZurovezEraroModel : public masterdb10::MstZurovezEraro {
public:
    using MstZurovezEraro::MstZurovezEraro;

    // 0 for none.
    static int64_t findCurrentId() {
        return serverIdOf(currentSeason<MstZurovezEraro>(Clock::wallSeconds()));
    }
    static int64_t findNextId() {
        return serverIdOf(nextSeason<MstZurovezEraro>(Clock::wallSeconds()));
    }
    static int64_t findBeforeId() {
        return serverIdOf(previousSeason<MstZurovezEraro>(Clock::wallSeconds()));
    }
    static std::optional<MstZurovezEraroModel> loadZurovezEraro(int64_t seasonId) {
        return findRows<MstZurovezEraroModel>(ServerId == seasonId).first();
    }
};
