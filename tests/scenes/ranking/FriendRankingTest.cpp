/*
 * Plays the friend rankings against a server with prepared answers, once with two running rankings
 * and once with none, and checks separately how the reached target score is picked. The fixture
 * brings the player and his friends up to date first, because the prepared ranks are built from
 * their ids. A test that wants rankings has to add their rows and the server's answer before it
 * shows the opening scene. That scene leads through the new rankings, one tap each, to the list
 * with its pages.
 */
#include "scenes/ranking/FriendRankingScene.h"

#include <gmock/gmock.h>

#include "data/social/FriendSync.h"
#include "data/social/KnownPlayers.h"
#include "db/models/user/RankingDataModel.h"
#include "framework/core/TextFormat.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"

namespace {

struct FriendRankingTest : BoxTest {
    FriendRankingTest() : BoxTest(Kinds::OfTheTryOut) {
        addCharacters(3);
        synchronise();
        EXPECT_EQ(
            run([this](const AsyncCallback& done) { FriendSync::bringUpToDate(agent, done); }), 0);
        // Read only after the friends have been brought up to date: answerRanks() needs their ids
        // and the first test a nickname.
        friends = KnownPlayers::findFriends();
        own = KnownPlayers::createSelf().userId;
    }
    static void addRankings() {
        // Start, end and end of display in Unix seconds, from the first second of 1970 to the last
        // day of 9999, so that the rankings run whatever the clock says.
        constexpr const char* kPeriod = "1, 253402214400, 253402214400";
        addRows<MstFellowRankModel>(
            "serverId, questId, title, description, descriptionDetail, ascSort, scoreCategory, "
            "startAt, endAt, displayEndAt",
            formatText(
                "(11, 1, '最高スコア決戦', '力のかぎり戦え！', '一番高いスコアで競おう。', 0, 1, "
                "%s),"
                "(12, 1, '合計スコア決戦', '何度でも挑め！', 'スコアの合計で競おう。', 0, 2, %s)",
                kPeriod, kPeriod));
        // The steps belong to ranking 11 alone. The third has the bonus rank 4, and the first test
        // expects that it isn't listed.
        addRows<MstFellowRankScoreModel>(
            "serverId, fellowRankId, targetScore, description, bonusDescription, bonusRank, "
            "totalBounty",
            "(1, 11, 100, '100点', '宝石1個', 3, '1000'), (2, 11, 500, '500点', '宝石5個', 1, "
            "'5000'), (3, 11, 700, '700点', 'なし', 4, '7000')");
    }
    // Places in the first ranking; somebody whom the player doesn't know is among them.
    void answerRanks() {
        std::string entries;
        // Each place is 200 points below the one before, and the score serves as the row's id too,
        // so the ids differ. With three friends the scores are 900, 700, 500 and 300, and the
        // player's own 100 still reaches the lowest step.
        int64_t score = 900;
        std::vector<int64_t> ids{987654321};
        for (size_t i = 0; i < std::min<size_t>(friends.size(), 3); ++i) {
            ids.push_back(friends[i].userId);
        }
        ids.push_back(own);
        for (const int64_t id : ids) {
            entries += (entries.empty() ? "" : ",") +
                       formatText(R"({"id":%d,"user_id":%d,"fellow_rank_id":11,)"
                                  R"("last_fellow_rank_score_id":1,"score":%d})",
                                  score, id, score);
            score -= 200;
        }
        server.answer("/fellows/ranks",
                      {200, R"({"page_total":1,"user_fellow_ranks":[)" + entries + "]}"});
    }
    static RZNormalScene* screen() { return RZScene<RZNormalScene>::current(); }

    std::vector<FriendData> friends;
    int64_t own = 0;
};

TEST_F(FriendRankingTest, TellsOfNewOnesAndLeadsThroughTheirPages) {
    addRankings();
    answerRanks();
    ASSERT_GE(friends.size(), 1u);
    show(new FriendRankingOpeningScene);
    phone.run(2);
    look("friend-ranking-talk");
    phone.tap(160, 240);
    ASSERT_TRUE(comesToShow("最高スコア決戦", 0.5));
    look("friend-ranking-new");
    phone.tap(160, 240);
    ASSERT_TRUE(comesToShow("合計スコア決戦", 0.5));
    phone.tap(160, 240);
    // On the first visit the help lies over the list and keeps the screen busy. The goBack() below
    // closes it.
    ASSERT_TRUE(
        phone.runUntil([&] { return isShown("フレンドランキング") && screen()->isBusy(); }, 20));
    phone.run(1);
    look("friend-ranking-help");
    goBack();
    lookTidy("friend-ranking");
    EXPECT_TRUE(isShown(friends[0].nickname));
    EXPECT_TRUE(RankingDataModel::isHelpShowed());

    tap(160, 345);
    lookTidy("friend-ranking-long");
    EXPECT_TRUE(isShown("一番高いスコアで競おう。"));
    EXPECT_TRUE(isShown("500点"));
    EXPECT_FALSE(isShown("700点")) << "without a medal";
    // The button to the quest stands where the footer is at other times.
    tap(259, 33);
    look("friend-ranking-quest");
    EXPECT_TRUE(isShown("このランキングには参加できません"));
    // Two steps back: from the quest's view, then from the long description, whose text has to be
    // gone.
    goBack();
    goBack();
    EXPECT_FALSE(isShown("一番高いスコアで競おう。"));
    // Beside the arrow's picture.
    tap(281, 354);
    lookTidy("friend-ranking-second");
    EXPECT_TRUE(isShown("合計スコア決戦"));
    EXPECT_FALSE(isShown("スコアの合計で競おう。"));
}

TEST_F(FriendRankingTest, SaysWhenThereIsNone) {
    show(new FriendRankingOpeningScene);
    ASSERT_TRUE(comesToShow("次回のランキング開始をお待ち下さい", 1));
    lookTidy("friend-ranking-none");
}

TEST(FriendRankingSteps, TheBestOneThatWasReachedCounts) {
    std::vector<MstFellowRankScoreModel> steps(3);
    for (size_t i = 0; i < steps.size(); ++i) {
        steps[i].targetScore = static_cast<int64_t>(i + 1) * 100;
    }
    // Normally the highest target that isn't above the score counts: 250 gives 200, and 99 gives
    // none. Ascending, a lower score is better, so it is the lowest target that isn't below the
    // score: 150 gives 200, and 301 gives none.
    const struct {
        int64_t score;
        bool isAscending;
        int64_t target;
    } cases[] = {{99, false, 0}, {100, false, 100}, {250, false, 200}, {900, false, 300},
                 {301, true, 0}, {300, true, 300},  {150, true, 200},  {1, true, 100}};
    for (const auto& [score, isAscending, target] : cases) {
        const auto* found = FriendRankingPage::findReached(score, isAscending, steps);
        // No step has the target 0, so 0 can stand for a null result in the table.
        EXPECT_EQ(found ? found->targetScore.value() : 0, target) << score;
    }
}

}  // namespace
