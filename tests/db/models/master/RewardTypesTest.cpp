/*
 * Checks the numbers that facility rewards, login stamp bonuses and vincla gasha contents give to
 * the same type name. The numbers can differ between them, so one must not be used in place of
 * another.
 */
#include <gtest/gtest.h>

#include "db/models/master/home/MstFacilityRewardModel.h"
#include "db/models/master/home/MstLoginStampBonusModel.h"
#include "db/models/master/shop/MstVinclaGashaContentModel.h"

namespace {

TEST(RewardTypes, HaveANumberInEachTable) {
    // 0 means that the table has no number for the type. Names must match in case: "Character"
    // gives 1, "character" 0.
    const struct {
        const char* type;
        int facility, loginStamp, box;
    } cases[] = {
        {"Character", 1, 1, 1},
        {"GiftItem::GachaTicket", 10, 10, 10},
        {"Item::LimitBreakExtension", 11, 11, 11},
        {"Item::StaminaRecoverMeat", 12, 14, 0},
        {"Item::VinclaProof", 0, 0, 12},
        {"GiftItem::ItemSuperJewel", 0, 16, 0},
        {"character", 0, 0, 0},
        {"", 0, 0, 0},
    };
    for (const auto& row : cases) {
        MstLoginStampBonusModel bonus;
        bonus.contentType = row.type;
        MstVinclaGashaContentModel content;
        content.contentType = row.type;
        EXPECT_EQ(MstFacilityRewardModel::getContentType(row.type), row.facility) << row.type;
        EXPECT_EQ(bonus.getContentType(), row.loginStamp) << row.type;
        EXPECT_EQ(content.getContentType(), row.box) << row.type;
    }
}

}  // namespace
