/*
 * Lists the advertised characters of one gacha, highest priority first; it checks no period, so
 * the caller has to know that the gacha is current.
 */
#pragma once

#include "db/master/MstRecommendedGachaCharacter.h"
#include "db/models/Rows.h"

// The characters that a gacha advertises.
class MstRecommendedGachaCharacterModel : public masterdb6::MstRecommendedGachaCharacter {
public:
    using MstRecommendedGachaCharacter::MstRecommendedGachaCharacter;

    static std::vector<MstRecommendedGachaCharacterModel> getCurrentGachaRecommendedCharacterModels(
        int gashaId) {
        return findRows<MstRecommendedGachaCharacterModel>(GachaId == gashaId)
            .orderByDescending(Priority)
            .all();
    }
};
