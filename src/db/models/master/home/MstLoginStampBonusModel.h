/*
 * Fetches what a square gives and numbers the kinds of content, the shared ones as in other reward
 * tables and its own after them.
 */
#pragma once

#include "db/master/MstLoginStampBonus.h"
#include "db/models/Rows.h"
#include "db/models/master/home/RewardContentType.h"

// What a square of daily rewards gives.
class MstLoginStampBonusModel : public masterdb8::MstLoginStampBonus {
public:
    using MstLoginStampBonus::MstLoginStampBonus;

    // The order must match the names in getContentType, as the number is REWARD_CONTENT_OTHERS
    // plus the position there: "GiftItem::LimitedGachaMedal" at index 3 gives 12 + 3 = 15.
    enum {
        CONTENT_TYPE_VINCLA_STAMINA_RECOVER = REWARD_CONTENT_OTHERS,
        CONTENT_TYPE_EVENT_OPEN_POINT_RECOVER,
        CONTENT_TYPE_STAMINA_RECOVER_MEAT,
        CONTENT_TYPE_LIMITED_GACHA_MEDAL,
        CONTENT_TYPE_SUPER_JEWEL,
    };

    int getContentType() const {
        return rewardContentType(contentType.value(),
                                 {"Item::VinclaBattleStaminaRecover", "Item::EventOpenPointRecover",
                                  "Item::StaminaRecoverMeat", "GiftItem::LimitedGachaMedal",
                                  "GiftItem::ItemSuperJewel"});
    }
    static std::vector<MstLoginStampBonusModel> getModelsFromSquareId(int64_t squareId) {
        return findRows<MstLoginStampBonusModel>(LoginStampSquareId == squareId).all();
    }
    // A square may have several bonuses. This takes the first that the query returns, with no
    // order set; use getModelsFromSquareId to get them all.
    static std::optional<MstLoginStampBonusModel> getModelFromSquareId(int64_t squareId) {
        return findRows<MstLoginStampBonusModel>(LoginStampSquareId == squareId).first();
    }
};
