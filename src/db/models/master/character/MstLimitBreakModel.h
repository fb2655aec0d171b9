#pragma once

#include "db/master/MstLimitBreak.h"

// The nodes on the board of a character's limit break.
class MstLimitBreakModel : public masterdb2::MstLimitBreak {
public:
    using MstLimitBreak::MstLimitBreak;

    static constexpr int CATEGORY_NORMAL = 0;
    static constexpr int CATEGORY_EXTENSION = 1;

    bool isCategoryNormal() const { return limitBreakCategory == CATEGORY_NORMAL; }
    bool isCategoryExtension() const { return limitBreakCategory == CATEGORY_EXTENSION; }
};
