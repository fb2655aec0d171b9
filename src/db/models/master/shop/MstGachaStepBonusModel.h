#pragma once

#include "db/master/MstGachaStepBonus.h"
#include "db/models/Rows.h"

// What certain steps of a gacha give in addition.
class MstGachaStepBonusModel : public masterdb6::MstGachaStepBonus {
public:
    using MstGachaStepBonus::MstGachaStepBonus;

    static std::optional<MstGachaStepBonusModel> createBonusFromId(int64_t parentGashaId,
                                                                   int step) {
        return findRows<MstGachaStepBonusModel>(ParentGachaId == parentGashaId && Step == step)
            .first();
    }
    // The next one from a step on.
    static std::optional<MstGachaStepBonusModel> createBonusFromIdByStepRange(int64_t parentGashaId,
                                                                              int step) {
        return findRows<MstGachaStepBonusModel>(ParentGachaId == parentGashaId && Step >= step)
            .orderBy(Step)
            .first();
    }
    // Of this very step, in spite of its name.
    static bool existsConfirmGachaStepBonusByStepRange(int64_t parentGashaId, int step) {
        return createBonusFromId(parentGashaId, step).has_value();
    }
};
