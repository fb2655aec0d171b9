#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "db/master/MstFacilityLevel.h"

// The levels of the island's facilities, which the player's arena grade unlocks.
class MstFacilityLevelModel : public masterdb9::MstFacilityLevel {
public:
    using MstFacilityLevel::MstFacilityLevel;

    static std::optional<MstFacilityLevelModel> getFacilityLevelModel(int64_t facilityId,
                                                                      int level);
    // The highest level that a grade itself unlocks, and that it or a lower one does.
    static std::optional<MstFacilityLevelModel> getFacilityGradeModel(int64_t facilityId,
                                                                      int gradeId);
    static std::optional<MstFacilityLevelModel> getPrevReinforceLvFacilityGradeModel(
        int64_t facilityId, int gradeId);
    static std::string getFacilityDescription(int64_t facilityId, int level);
    static std::vector<MstFacilityLevelModel> getFacilityAllLevel(int64_t facilityId);
};
