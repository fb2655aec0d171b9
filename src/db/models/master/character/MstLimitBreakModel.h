#pragma once

#include <cstdint>

#include "db/master/MstLimitBreak.h"
#include "framework/core/UtilityForDateTime.h"

// The nodes on the board of a character's limit break.
class MstLimitBreakModel : public masterdb2::MstLimitBreak {
public:
    using MstLimitBreak::MstLimitBreak;

    static constexpr int CATEGORY_NORMAL = 0;
    static constexpr int CATEGORY_EXTENSION = 1;

    bool isCategoryNormal() const { return limitBreakCategory == CATEGORY_NORMAL; }
    bool isCategoryExtension() const { return limitBreakCategory == CATEGORY_EXTENSION; }

    // Whether it is on the board by then, where those of an extension come later, and whether it
    // can be opened.
    bool isThere(int64_t now) const {
        return !isCategoryExtension() ||
               UtilityForDateTime::inPeriodTimeStamp(now, availableTimestamp->timeStamp());
    }
    bool hasBegun(int64_t now) const {
        return UtilityForDateTime::inPeriodTimeStamp(now, startTimestamp->timeStamp());
    }
};
