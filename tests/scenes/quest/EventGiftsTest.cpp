/*
 * Hands gifts of an event boss to takeEventGifts() and compares the player's stock of one item
 * before and after, for several spellings of the kind and for gifts that aren't fresh.
 */
#include "scenes/quest/EventGifts.h"

#include "data/user/UserDataManager.h"
#include "db/models/master/trail/MstTrailEventBossRewardModel.h"
#include "tests/kit/NewPlayer.h"

namespace {

struct EventGiftsTest : NewPlayer {};

TEST_F(EventGiftsTest, AreThePlayersAtOnceHoweverTheirKindIsWritten) {
    const auto count = [] {
        return UserDataManager::getInstance().getUserStaminaRecoveryMeatItem(1012);
    };
    const struct {
        const char* kind;
        bool isFresh;
        int added;
    } cases[] = {
        {"Item::StaminaRecoverMeat", true, 2},
        {"GiftItem::ItemStaminaRecoverMeat", true, 2},
        {"GiftItem::ItemStaminaRecoverMeat", false, 0},  // told once more
        {"GiftItem::Character", true, 0},
    };
    for (const auto& row : cases) {
        // The stock carries over between the rows: the third one begins 4 above the first. So the
        // difference is compared, not the stock itself.
        const int before = count();
        std::vector<MstTrailEventBossRewardModel> gifts(1);
        gifts[0].contentType = row.kind;
        gifts[0].contentId = 1012;
        gifts[0].quantity = 2;
        ::QuestResult::FinishReply reply;
        takeEventGifts(gifts, reply, row.isFresh);
        EXPECT_EQ(count() - before, row.added) << row.kind;
    }
}

}  // namespace
