/*
 * Makes a friend the leader of a score ranking and checks that the home greeting names him. The
 * fixture signs in a player with friends and clears the other login news. The test then stores the
 * player's own rank, syncs a ranking from the server in which the friend is ahead, and starts the
 * greetings, whose callback counts how often they end.
 */
#include <gmock/gmock.h>

#include "data/news/AppInformationDataManager.h"
#include "data/social/FellowNews.h"
#include "data/social/FriendSync.h"
#include "data/social/KnownPlayers.h"
#include "db/models/master/home/MstFellowRankModel.h"
#include "db/models/user/UserFellowRankModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/greetings/Greetings.h"
#include "tests/scenes/character/BoxTest.h"

namespace {

struct FellowNewsPopupTest : BoxTest {
    FellowNewsPopupTest() : BoxTest(Kinds::OfTheTryOut) {
        addCharacters(3);
        synchronise();
        EXPECT_EQ(
            run([this](const AsyncCallback& done) { FriendSync::bringUpToDate(agent, done); }), 0);
        AppInformationDataManager& login = AppInformationDataManager::getInstance();
        login.appInformationPending = login.campaignPending = login.errandPopupPending =
            login.unreadMailPending = false;
        login.loginBonus.reset();
        login.questSupportInfo.reset();
    }
};

TEST_F(FellowNewsPopupTest, tellsOnArrivalWhoIsTheFirstNow) {
    constexpr const char* kRank =
        R"({"id":%d,"user_id":%lld,"fellow_rank_id":11,"last_fellow_rank_score_id":-1,"score":%d})";
    // The row's id 11 is the fellow_rank_id in kRank. It starts at 1 and ends far in the future,
    // so the ranking is open whatever the clock says.
    addRows<MstFellowRankModel>("serverId, title, scoreCategory, startAt, endAt, displayEndAt",
                                "(11, '最高スコア決戦', 1, 1, 253402214400, 253402214400)");
    const FriendData best = KnownPlayers::findFriends().at(0);
    const int64_t own = KnownPlayers::createSelf().userId;
    // Own rank is stored before the sync, which then brings the friend's 900 points against the
    // player's 100.
    UserFellowRankModel::insertFromJson(JsonTree(formatText(kRank, 1, own, 100)));
    server.answer("/fellows/ranks_overview",
                  {200, R"({"user_fellow_ranks":[)" + formatText(kRank, 1, own, 100) + "," +
                            formatText(kRank, 2, best.userId, 900) + "]}"});
    run([this](const AsyncCallback& done) { FellowNews::sync(agent, done, 0); });
    Screen* const screen = show(new Screen);
    int ended = 0;
    Greetings::start(*screen, GREET_HOME, [&ended] { ++ended; });
    phone.run(1);
    lookTidy("greeting-friend");
    EXPECT_TRUE(comesToShow("最高スコア決戦"));
    EXPECT_TRUE(comesToShow(best.nickname + "さんが1位になりました!"));
    tap("ＯＫ");
    EXPECT_EQ(ended, 1);
}

}  // namespace
