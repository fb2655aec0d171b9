/*
 * Reads the contents of a box and interprets a content's type and bonus values. The type goes
 * through the shared rewardContentType(), extended by one name for this kind of gacha.
 */
#pragma once

#include <algorithm>

#include "db/master/MstVinclaGashaContent.h"
#include "db/models/Rows.h"
#include "db/models/master/home/RewardContentType.h"

// What lies in a box.
class MstVinclaGashaContentModel : public masterdb9::MstVinclaGashaContent {
public:
    using MstVinclaGashaContent::MstVinclaGashaContent;

    // Belongs to the extra name that getContentType() passes on; change the two together.
    enum { CONTENT_TYPE_VINCLA_PROOF = REWARD_CONTENT_OTHERS };

    int getContentType() const {
        return rewardContentType(contentType.value(), {"Item::VinclaProof"});
    }

    // In their own order, or the best first.
    static std::vector<MstVinclaGashaContentModel> getContentsFromBoxId(int64_t boxId,
                                                                        bool isBestFirst) {
        auto contents = findRows<MstVinclaGashaContentModel>(VinclaGachaBoxId == boxId);
        return isBestFirst ? contents.orderByDescending(EffectLevel).all() : contents.all();
    }
    static std::optional<MstVinclaGashaContentModel> getContentFromId(int contentId) {
        return findRows<MstVinclaGashaContentModel>(ServerId == contentId).first();
    }
    // Negative values count as 0, so they don't reduce the others: stamina 3, attack -1 and
    // healing 2 give 5.
    int getPlusValue() const {
        return std::max(plusStamina.value(), 0) + std::max(plusAttack.value(), 0) +
               std::max(plusHealing.value(), 0);
    }
};
