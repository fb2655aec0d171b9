#pragma once

#include "db/master/MstPiratesCpu.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"
#include "framework/core/UtilityForDateTime.h"

// The opponents that the arena plays itself.
class MstPiratesCpuModel : public masterdb10::MstPiratesCpu {
public:
    using MstPiratesCpu::MstPiratesCpu;

    // Whether there is one now that will go away.
    static bool isLimitedTimeBoss(int64_t now) {
        return findRows<MstPiratesCpu>(isOpen<MstPiratesCpu>(now) &&
                                       EndAt != UtilityForDateTime::getUnsetTime())
            .isExist();
    }
};
