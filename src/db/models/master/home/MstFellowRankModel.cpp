/*
 * Picks friend rankings out of the master table by copying the rows that meet a condition. Most
 * lookups go through shown, which also drops rankings without a score category; getCountedRankings
 * uses find directly and so keeps them. The moment to judge by comes from the caller.
 */
#include "db/models/master/home/MstFellowRankModel.h"

#include <iterator>

#include "db/models/MasterTable.h"
#include "db/models/user/UserFellowRankModel.h"

using Model = MstFellowRankModel;

template <class Condition>
static std::vector<Model> find(const Condition& condition) {
    std::vector<Model> found;
    std::ranges::copy_if(masterTable<Model>().all(), std::back_inserter(found), condition);
    return found;
}

template <class Condition>
static std::vector<Model> shown(const Condition& condition) {
    return find(
        [&](const Model& ranking) { return ranking.scoreCategory != 0 && condition(ranking); });
}

// The start belongs to the period and the end doesn't: from 100 to 200, a ranking runs at 100 but
// no longer at 200.
static bool isRunning(const Model& ranking, int64_t now) {
    return ranking.startAt.value() <= now && ranking.endAt.value() > now;
}

std::vector<Model> Model::getCurrentRankings(int64_t now) {
    return shown([&](const Model& ranking) { return isRunning(ranking, now); });
}

std::vector<Model> Model::getCountedRankings(int questId, int64_t now) {
    return find([&](const Model& ranking) {
        return ranking.questId == questId && isRunning(ranking, now);
    });
}

std::vector<Model> Model::getCurrentVisibleRankings(int64_t now) {
    std::vector<Model> rankings = shown([&](const Model& ranking) {
        return ranking.startAt.value() <= now && ranking.displayEndAt.value() > now;
    });
    // The partition moves the running rankings to the front and returns the range of the ended
    // ones, whose beginning is the border. Only the part before it is sorted; the ended ones keep
    // the table's order. At 100, ends of 50, 300 and 200 become 200, 300, 50.
    const auto ended = std::ranges::stable_partition(
        rankings, [&](const Model& ranking) { return ranking.endAt.value() > now; });
    std::ranges::stable_sort(rankings.begin(), ended.begin(), {},
                             [](const Model& ranking) { return ranking.endAt.value(); });
    return rankings;
}

std::vector<Model> Model::getNewRankings(int64_t now) {
    std::vector<Model> rankings = getCurrentRankings(now);
    // An own entry in the ranking is what makes it no longer new, whatever its score.
    std::erase_if(rankings, [](const Model& ranking) {
        return UserFellowRankModel::getSelfFellowRank(ranking.serverId).has_value();
    });
    return rankings;
}

// Gives an empty list for an unknown id, and by default for a hidden ranking as well; pass false
// to get that one too.
std::vector<Model> Model::queryById(int64_t fellowRankId, bool isDroppingHidden) {
    const auto rows = masterTable<Model>().of(fellowRankId);
    std::vector<Model> rankings(rows.begin(), rows.end());
    std::erase_if(rankings, [&](const Model& ranking) {
        return isDroppingHidden && ranking.scoreCategory == 0;
    });
    return rankings;
}

// A quest whose only running ranking is hidden gives false here, though getCountedRankings would
// return that ranking.
bool Model::isRankingOpenQuest(int questId, int64_t now) {
    for (const Model& ranking : getCurrentRankings(now)) {
        if (ranking.questId == questId) {
            return true;
        }
    }
    return false;
}
