/*
 * Picks one piece of news from a ranking of the player's fellows, such as a friend who has
 * overtaken him. sync chooses a ranking at random and asks the server for its ranks; read compares
 * them with the stored ones, and choose goes through kinds and players in random order until one
 * fits. The result stays in current() until the next sync or until the account's caches are
 * emptied. Finding no news is a normal outcome.
 */
#include "data/social/FellowNews.h"

#include <algorithm>
#include <array>

#include "data/social/KnownPlayers.h"
#include "data/user/UserDataManager.h"
#include "db/models/AccountCache.h"
#include "db/models/master/home/MstFellowRankModel.h"
#include "db/models/user/FriendModel.h"
#include "db/models/user/RankingDataModel.h"
#include "db/models/user/UserFellowRankModel.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using Ranks = std::vector<FellowRank>;

namespace {

struct Kept final : AccountCache {
    // Clears the news only; the last kind stays, so that the next choice can still avoid it.
    void empty() override { news.reset(); }

    std::optional<FellowNews> news;
    std::optional<FellowNews::Kind> lastKind;
};

Kept g_kept;

std::mt19937& chance() {
    static std::mt19937 numbers{std::random_device()()};
    return numbers;
}

// Points into the given list, so it holds only while that list stays unchanged.
const FellowRank* find(const Ranks& ranks, int64_t userId) {
    const auto rank = std::ranges::find(ranks, userId, &FellowRank::userId);
    return rank == ranks.end() ? nullptr : &*rank;
}

// Among the first places; equal scores at the border belong to them.
bool isAmong(const Ranks& ranks, size_t places, const FellowRank& player) {
    // The place comes from the address, so the player must be an element of this very list, not a
    // copy. The list needs at least "places" entries, and "places" must be 1 or more. With scores
    // 90, 80, 80 and two places the third player belongs to them as well.
    return static_cast<size_t>(&player - ranks.data()) < places ||
           player.score == ranks[places - 1].score;
}

class Chooser {
public:
    // Keeps references only; the tables must outlive it.
    explicit Chooser(const FellowNews::Tables& tables)
        : m_tables(tables), m_now(tables.now.ranks()), m_before(tables.before.ranks()) {}

    bool isNews(FellowNews::Kind kind, const FellowRank& player) const {
        const FellowRank* const before = find(m_before, player.userId);
        switch (kind) {
        case FellowNews::TOP10: return before && hasEntered(0, 10, player, *before);
        case FellowNews::TOP20: return before && hasEntered(10, 20, player, *before);
        case FellowNews::OVERTAKE: return before && hasOvertaken(player, *before);
        case FellowNews::BONUS:
            // A bonus shows in a new score id; -1 never counts as one.
            return before && player.lastFellowRankScoreId != -1 &&
                   player.lastFellowRankScoreId != before->lastFellowRankScoreId &&
                   m_tables.isFriend(player.userId);
        // TOP is for the first entry of the current list. It is known by its address, so callers
        // pass elements and not copies.
        default: return &player == m_now.data();
        }
    }

    // Who was the first before may have beaten himself.
    FellowNews::Kind refine(FellowNews::Kind kind, const FellowRank& player) const {
        if (kind != FellowNews::TOP || m_before.empty() ||
            m_before.front().userId != player.userId) {
            return kind;
        }
        // Where lower is better, going from 100 to 95 gives -5 and thus HISCORE. An equal or worse
        // score that still leads is TOP_KEEP.
        const int64_t more = player.score - m_before.front().score;
        const bool isBetter = m_tables.now.isAscending() ? more < 0 : more > 0;
        return isBetter ? FellowNews::HISCORE : FellowNews::TOP_KEEP;
    }

private:
    bool hasEntered(size_t first, size_t places, const FellowRank& now,
                    const FellowRank& before) const {
        // The earlier list must be longer than the border, or nobody could have been outside it.
        // The current one may be shorter, hence the std::min. For TOP20, going from 25th to 14th
        // is news, but to 8th isn't, as that lies within the first ten. With "first" at 0 the last
        // test must be skipped, since isAmong would read before the list's start.
        return m_before.size() > places && m_now.size() > first && now.score != 0 &&
               m_tables.isFriend(now.userId) && !isAmong(m_before, places, before) &&
               isAmong(m_now, std::min(places, m_now.size()), now) &&
               (first == 0 || !isAmong(m_now, first, now));
    }

    bool hasOvertaken(const FellowRank& player, const FellowRank& before) const {
        const FellowRank* const own = find(m_now, m_tables.userId);
        const FellowRank* const ownBefore = find(m_before, m_tables.userId);
        // A smaller rank is better: from 7 against the player's 6 to 4 against his 5 is
        // overtaking. Equal ranks on either side don't count.
        return own && ownBefore && player.rank < own->rank && before.rank > ownBefore->rank &&
               m_tables.isFriend(player.userId);
    }

    const FellowNews::Tables& m_tables;
    const Ranks& m_now;
    const Ranks& m_before;
};

// The first, in random order, that the player takes part in.
std::optional<MstFellowRankModel> chooseRanking() {
    const int64_t now = Clock::wallSeconds();
    if (!RankingDataModel::isRankingNoticeNeed(now)) {
        return std::nullopt;
    }
    auto rankings = MstFellowRankModel::getCurrentRankings(now);
    // Shuffled first, so that the search below doesn't favour the same ranking each time.
    std::ranges::shuffle(rankings, chance());
    const auto own = std::ranges::find_if(rankings, [](const MstFellowRankModel& ranking) {
        return UserFellowRankModel::getSelfFellowRank(ranking.serverId).has_value();
    });
    return own == rankings.end() ? std::nullopt : std::optional(*own);
}

std::optional<FellowNews> read(yajl_val reply, const MstFellowRankModel& ranking) {
    Ranks ranks;
    for (const yajl_val entry : ServerObject(reply).items("user_fellow_ranks")) {
        ranks.push_back(FellowRank::parseJson(entry));
    }
    const int64_t self = UserDataManager::getInstance().createUserData().getUserId();
    const FellowRankList now(ranking.serverId, std::move(ranks));
    // The stored ranks serve as the earlier state, so they must not have been replaced by the
    // reply's before this comparison.
    auto news = FellowNews::choose({.now = now,
                                    .before = UserFellowRankModel::getFellowRanks(ranking.serverId),
                                    .userId = self,
                                    .isFriend = FriendModel::isExist,
                                    .findPlayer =
                                        [self](int64_t userId) {
                                            return userId == self
                                                       ? KnownPlayers::createSelf()
                                                       : KnownPlayers::findFriend(userId);
                                        }},
                                   chance());
    // choose sees only the tables, so what belongs to the ranking itself is added here.
    if (news) {
        constexpr int kHighScore = 1;
        news->ranking = ranking.title;
        news->isHighScore = ranking.scoreCategory == kHighScore;
    }
    return news;
}

}  // namespace

std::optional<FellowNews>& FellowNews::current() {
    return g_kept.news;
}

std::optional<FellowNews> FellowNews::choose(const Tables& tables, std::mt19937& chance) {
    std::array kinds{TOP, TOP10, TOP20, OVERTAKE, BONUS};
    std::ranges::shuffle(kinds, chance);
    // If the kind shown last comes first, it moves to the end: BONUS, TOP, TOP10 becomes TOP,
    // TOP10, BONUS. It is still tried when nothing else fits.
    if (g_kept.lastKind == kinds.front()) {
        std::ranges::rotate(kinds, kinds.begin() + 1);
    }
    const Chooser chooser(tables);
    // Pointers rather than copies, because Chooser tells places by address.
    std::vector<const FellowRank*> players;
    for (const FellowRank& player : tables.now.ranks()) {
        players.push_back(&player);
    }
    std::ranges::shuffle(players, chance);
    // The kind counts before the player: all players are tried for one kind before the next kind
    // has its turn.
    for (const Kind kind : kinds) {
        for (const FellowRank* player : players) {
            if (!chooser.isNews(kind, *player)) {
                continue;
            }
            const auto known = tables.findPlayer(player->userId);
            // Who isn't known or has no leader can't be shown, so the search goes on with the next
            // player.
            if (known && known->leader) {
                // Notes the kind before refining. HISCORE and TOP_KEEP aren't among the shuffled
                // kinds, so noting them would let TOP come first again.
                g_kept.lastKind = kind;
                return FellowNews{.kind = chooser.refine(kind, *player),
                                  .player = *known,
                                  .score = player->score};
            }
        }
    }
    return std::nullopt;
}

void FellowNews::sync(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    // Cleared before anything else, so that old news doesn't outlast a failed call or a day
    // without a ranking.
    current().reset();
    const auto ranking = chooseRanking();
    if (!ranking) {
        // Here the callback runs before sync returns.
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    const std::string ids = rizud::alt_json::writeIds(std::vector<int64_t>{ranking->serverId});
    callServer(
        agent,
        {.path = "/fellows/ranks_overview",
         .body = rizud::alt_json::jsonObject(
             {rizud::alt_json::JsonMember::json("fellow_rank_ids", ids)}),
         .batchTag = batchTag,
         .errorHandling = HTTPERROR_HANDLING_CALLBACK,
         .communicationHandling = HTTPERROR_HANDLING_CALLBACK},
        [ranking](yajl_val reply) { current() = read(reply, *ranking); },
        [done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT) {
            // A failed call is reported as a success: news can be missing, and its absence
            // shouldn't stop what the caller does next.
            done(same, ASYNC_RESULT_SUCCESS);
        });
}
