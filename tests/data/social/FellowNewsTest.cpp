/*
 * Finds out which news FellowNews::choose can bring when one ranking follows another. The choice
 * is left to chance, so newsOf draws once for each of sixty fixed seeds and gathers the results in
 * a set, which the test compares with exactly what it expects.
 */
#include "data/social/FellowNews.h"

#include <gmock/gmock.h>

#include <set>

#include "data/character/CharacterDataDetail.h"

namespace {

using Scores = std::vector<int64_t>;  // of the players 1, 2, 3 …
using News = std::set<std::pair<FellowNews::Kind, int64_t>>;

FellowRankList table(const Scores& scores) {
    std::vector<FellowRank> ranks;
    for (const int64_t score : scores) {
        FellowRank rank;
        // The size before the push plus one, so the first score belongs to player 1. The scores
        // needn't be sorted.
        rank.userId = std::ssize(ranks) + 1;
        rank.score = score;
        ranks.push_back(rank);
    }
    return FellowRankList(1, ranks);
}

// All that chance may bring, the first place left out.
News newsOf(const Scores& before, const Scores& now, int64_t self) {
    const FellowRankList oldRanks = table(before);
    const FellowRankList newRanks = table(now);
    const FellowNews::Tables tables{.now = newRanks,
                                    .before = oldRanks,
                                    .userId = self,
                                    .isFriend = [self](int64_t id) { return id != self; },
                                    .findPlayer = [](int64_t id) -> std::optional<FriendData> {
                                        FriendData player;
                                        player.userId = id;
                                        player.leader = std::make_shared<CharacterDataDetail>();
                                        return player;
                                    }};
    News found;
    for (unsigned seed = 0; seed < 60; ++seed) {
        std::mt19937 chance(seed);
        const auto news = FellowNews::choose(tables, chance);
        if (news && news->kind != FellowNews::TOP && news->kind != FellowNews::HISCORE &&
            news->kind != FellowNews::TOP_KEEP) {
            found.emplace(news->kind, news->player.userId);
        }
    }
    return found;
}

// Twelve players; the 10th and the 11th share a place, and the player himself is the 5th.
TEST(FellowNewsTest, tellsWhoHasComeAmongTheFirst) {
    const Scores before{90, 80, 70, 60, 50, 40, 30, 20, 10, 5, 5, 1};
    Scores now = before;
    EXPECT_EQ(newsOf(before, now, 5), News());
    // Player 11 rises from 5 to 65 and passes the 50 of player 5. His old 5 equalled the 10th
    // score, so coming among the first ten is no news.
    now[10] = 65;  // was among them, by his score
    EXPECT_EQ(newsOf(before, now, 5), (News{{FellowNews::OVERTAKE, 11}}));
    now = before;
    // Player 12 had 1, below the 10th score of 5. With 65 he passes player 5 and also enters the
    // first ten, so either piece of news may be drawn.
    now[11] = 65;
    EXPECT_EQ(newsOf(before, now, 5), (News{{FellowNews::OVERTAKE, 12}, {FellowNews::TOP10, 12}}));
    EXPECT_EQ(newsOf(before, now, 12), News());  // he knows
}

}  // namespace
