#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "db/master/MstTrailCharacterLevel.h"

// How friendly the characters of a trail event get with the player, and what that adds to each
// attribute.
class MstTrailCharacterLevelModel : public masterdb8::MstTrailCharacterLevel {
public:
    using MstTrailCharacterLevel::MstTrailCharacterLevel;

    // By attribute, from the first.
    using Buffs = std::array<int, 5>;

    static bool isLevelup(int64_t characterEventId, int before, int after);
    // 1 when the table has none.
    static int getLevel(int64_t characterEventId, int experience);
    static std::optional<Buffs> getTrademarksBuffDiff(int64_t characterEventId, int before,
                                                      int after);
};
