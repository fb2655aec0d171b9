#pragma once

#include <optional>
#include <vector>

#include "db/master/MstGashaGroup.h"

// The steps of a gacha that changes from draw to draw. Each is a gacha of its own. A step may have
// another gacha for the first time through all steps.
class MstGashaGroupModel : public masterdb6::MstGashaGroup {
public:
    using MstGashaGroup::MstGashaGroup;

    // The steps for a player who has been through all of them "loops" times.
    static std::vector<MstGashaGroupModel> getSteps(int64_t parentGashaId, int loops);
    // The first of these steps from "step" on.
    static std::optional<MstGashaGroupModel> createStepUpGashaFromId(int64_t parentGashaId,
                                                                     int step, int loops);
    static std::optional<MstGashaGroupModel> createCurrentStepUpGashaFromId(int64_t parentGashaId,
                                                                            int step);
    // The first step.
    static std::optional<MstGashaGroupModel> createStepUpGashaFromParentGashaId(
        int64_t parentGashaId);

    // Set by createStepUpGashaFromId().
    int lastStep = -1;
};
