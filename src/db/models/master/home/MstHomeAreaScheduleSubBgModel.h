#pragma once

#include "db/master/MstHomeAreaScheduleSubBg.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// Backgrounds and music that the home screen has for a time.
class MstHomeAreaScheduleSubBgModel : public masterdb9::MstHomeAreaScheduleSubBg {
public:
    using MstHomeAreaScheduleSubBg::MstHomeAreaScheduleSubBg;

    static std::optional<MstHomeAreaScheduleSubBgModel> getModel(int64_t now) {
        return findRows<MstHomeAreaScheduleSubBgModel>(isOpen<MstHomeAreaScheduleSubBg>(now))
            .orderByDescending(Priority)
            .first();
    }
};
