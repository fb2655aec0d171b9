/*
 * Fetches login stamps from a simulated server, checks what their bonus adds to the user, and taps
 * through the cards. Master rows and the server's answer must be in place before execute() runs,
 * and the cards it leaves in LoginStamps are what the layer shows.
 */
#include "ui/popup/LoginStampLayer.h"

#include "db/master/MstCharacter.h"
#include "db/master/MstLoginStampCampaign.h"
#include "db/master/MstLoginStampSquare.h"
#include "db/models/user/UserCharacterModel.h"
#include "litesql/DataSource.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

// Two cards on one day; the second one has no square for it.
TEST_F(FrameTest, stampsGivePlusPointsAndACardMayLackToday) {
    addRows<masterdb::MstCharacter>("serverId, name, groupId, maxLevel",
                                    "(7002, 'Candy', 100100, 1)");
    addRows<masterdb8::MstLoginStampCampaign>("serverId, titleImageFile, totalStep",
                                              "(1, '', 1), (2, '', 1)");
    // Both campaigns have a square for day 1 only. The server reports day 3 for campaign 2, so its
    // card finds no square for today.
    addRows<masterdb8::MstLoginStampSquare>(
        "serverId, loginStampCampaignId, day, step, thumbnailImageFile, bonusName",
        "(1, 1, 1, 1, 'common_jewele_t.png', 'Candy'), (2, 2, 1, 1, '', 'Gone')");
    server.answer("/user_login_stamp_campaigns/execute",
                  {200, R"({"user_login_stamp_campaigns":[{"id":1,"step":1,"day":1},
                            {"id":2,"step":1,"day":3}],
                            "login_stamp_bonuses":{"user_characters":[
                            {"id":77,"character_id":7002,"plus_attack":2,"quantity":3}]}})"});
    EXPECT_EQ(
        run([this](const AsyncCallback& done) { LoginStamps::getInstance().execute(agent, done); }),
        ASYNC_RESULT_SUCCESS);
    // A plus_attack of 2 with a quantity of 3 adds 2 * 3 = 6 to the stock, and no character is
    // stored for it.
    EXPECT_EQ(UserDataManager::getInstance().createUserData().getStockPlusAttack(), 6);
    EXPECT_EQ(litesql::select<UserCharacterModel>().count(), 0);
    ASSERT_EQ(LoginStamps::getInstance().getCards().size(), 2u);

    Screen* const screen = show(new Screen);
    bool isOver = false;
    screen->getBaseLayer()->addChild(LoginStampLayer::create(LoginStamps::getInstance().getCards(),
                                                             [&isOver] { isOver = true; }));
    // Taps until the callback reports the end. The limit of 40 keeps a layer that never ends from
    // hanging the test.
    for (int taps = 0; taps < 40 && !isOver; ++taps) {
        phone.run(0.5);
        phone.tap(160, 240);
    }
    EXPECT_TRUE(isOver);
}

}  // namespace
