#pragma once

#include "db/master/MstGreatFeast.h"
#include "db/models/master/event/Season.h"

// The gacha festivals.
class MstGreatFeastModel : public masterdb8::MstGreatFeast {
public:
    using MstGreatFeast::MstGreatFeast;

    // 0 when none runs.
    static int64_t getAvailableModelId(int64_t now) {
        return serverIdOf(currentSeason<MstGreatFeast>(now));
    }
};
