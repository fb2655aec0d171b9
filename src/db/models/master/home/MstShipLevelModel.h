#pragma once

#include <cstdint>
#include <optional>

#include "db/master/MstShipLevel.h"

// The levels of ships. Only those that have started count.
class MstShipLevelModel : public masterdb9::MstShipLevel {
public:
    using MstShipLevel::MstShipLevel;

    static std::optional<MstShipLevelModel> getMaxLevelModel(int64_t shipId, int64_t now);
    // The first level that needs ship parts of the second kind, or the last one.
    static std::optional<MstShipLevelModel> getNormalMaxLevelModel(int64_t shipId, int64_t now);
};
