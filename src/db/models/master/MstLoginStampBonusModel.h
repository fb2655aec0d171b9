/*
 * Finds the bonuses of a square, either all of them or a single one.
 */
#pragma once

#include "db/master/MstLoginStampBonus.h"
#include "db/models/Rows.h"

// What a square of daily rewards gives.
class MstLoginStampBonusModel : public masterdb8::MstLoginStampBonus {
public:
    using MstLoginStampBonus::MstLoginStampBonus;

    static std::vector<MstLoginStampBonusModel> getModelsFromSquareId(int64_t squareId) {
        return findRows<MstLoginStampBonusModel>(LoginStampSquareId == squareId).all();
    }
    // No order is asked for, so with several bonuses on a square nothing here settles which one
    // comes back.
    static std::optional<MstLoginStampBonusModel> getModelFromSquareId(int64_t squareId) {
        return findRows<MstLoginStampBonusModel>(LoginStampSquareId == squareId).first();
    }
};
