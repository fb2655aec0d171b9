#include "data/errand/Gifts.h"

#include <gtest/gtest.h>

#include "data/growth/UserLimitBreakItemManager.h"
#include "data/user/UserDataManager.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

struct GiftsTest : NewPlayer {
    MasterDatabases master;
    UserLimitBreakItemManager& items = UserLimitBreakItemManager::getInstance();
};

TEST_F(GiftsTest, belongToThePlayerOnceWithTheReply) {
    const Json reply(
        "{'errand_bonuses':{'7':[{'dpoint/present':{'quantity':3}},"
        "{'errand_bonus':{'content_type':'item_limit_break','content_id':5,'quantity':2}}]}}");
    ASSERT_EQ(takeGifts(reply).size(), 2u);
    EXPECT_EQ(items.getLimitBreakItemQuantity(5), 2);
    EXPECT_EQ(takeGifts(reply, true).size(), 2u);
    EXPECT_EQ(items.getLimitBreakItemQuantity(5), 2);
}

TEST_F(GiftsTest, areKnownByAllTheirNames) {
    for (const char* name :
         {"item_limit_break", "Item::LimitBreak", "GiftItem::ItemLimitBreak", "GiftItem::Money"}) {
        BonusParser::creditItem(name, 6, 1);
    }
    BonusParser::creditItem("item_limit_break", 6, -5);
    EXPECT_EQ(items.getLimitBreakItemQuantity(6), 3);
}

}  // namespace
