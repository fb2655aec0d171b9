#pragma once

#include <cstdint>
#include <limits>
#include <vector>

#include "db/master/MstCharacterLevelLimitBreak.h"

// The skills that get stronger when a character goes beyond its highest level.
class MstCharacterLevelLimitBreakModel : public masterdb2::MstCharacterLevelLimitBreak {
public:
    using MstCharacterLevelLimitBreak::MstCharacterLevelLimitBreak;

    // What a row replaces.
    enum TYPE {
        TYPE_SKILL = 1,
        TYPE_LEADER_SKILL = 2,
        TYPE_MEMBER_SKILL = 3,
        TYPE_PIRATES_ACTIVE_SKILL = 4,
        TYPE_PIRATES_PASSIVE_SKILL = 5,
        TYPE_PIRATES_ABILITY = 6,
        TYPE_PIRATES_GP_ABILITY = 7,
        TYPE_PIRATES_SUPER_ACTIVE_SKILL = 8,
        TYPE_UNKNOWN = 9,
    };

    TYPE getCharacterLevelLimitBreakType() const;

    static constexpr int ALL_STEPS = std::numeric_limits<int>::max();
    // What has started by then, up to a step.
    static std::vector<MstCharacterLevelLimitBreakModel> getCharacterLevelLimitBreakModels(
        int64_t characterId, int step, int64_t now);
};
