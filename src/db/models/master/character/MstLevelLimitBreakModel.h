#pragma once

#include <optional>
#include <vector>

#include "db/master/MstLevelLimitBreak.h"

// The steps in which characters go beyond their highest level. Only those that have started count.
class MstLevelLimitBreakModel : public masterdb2::MstLevelLimitBreak {
public:
    using MstLevelLimitBreak::MstLevelLimitBreak;

    // The step that a number of compositions reaches.
    static std::optional<MstLevelLimitBreakModel> getLevelLimitBreakModelFromCount(int count,
                                                                                   int64_t now);
    static std::optional<MstLevelLimitBreakModel> getLevelLimitBreakModelFromStep(int step,
                                                                                  int64_t now);
    static std::optional<MstLevelLimitBreakModel> getMaxLevelLimitBreakModel(int64_t now);
    static std::vector<MstLevelLimitBreakModel> getLevelLimitBreakModelAll(int64_t now);
};
