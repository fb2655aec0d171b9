/*
 * Finds boxes by gacha or by id. Sequence sets their order within a gacha, so a box is known
 * either by its own id or by gacha and sequence together.
 */
#pragma once

#include "db/master/MstVinclaGashaBox.h"
#include "db/models/Rows.h"

// The boxes of a raid's gacha, one after the other.
class MstVinclaGashaBoxModel : public masterdb9::MstVinclaGashaBox {
public:
    using MstVinclaGashaBox::MstVinclaGashaBox;

    static std::vector<MstVinclaGashaBoxModel> getModelsFromGashaId(int64_t gashaId) {
        return findRows<MstVinclaGashaBoxModel>(VinclaGachaId == gashaId).orderBy(Sequence).all();
    }
    static std::optional<MstVinclaGashaBoxModel> getModelFromBoxId(int64_t boxId) {
        return findRows<MstVinclaGashaBoxModel>(ServerId == boxId).first();
    }
    // Empty when the gacha has no box at that place, such as after the last one.
    static std::optional<MstVinclaGashaBoxModel> getModelFromGashaIdAndSequence(int64_t gashaId,
                                                                                int64_t sequence) {
        return findRows<MstVinclaGashaBoxModel>(VinclaGachaId == gashaId && Sequence == sequence)
            .first();
    }
};
