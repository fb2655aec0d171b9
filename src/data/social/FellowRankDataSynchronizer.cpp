/*
 * Downloads how the friends stand in the rankings visible at the moment, page by page, and
 * replaces the stored rows with them. The state goes to not synced before the first request and to
 * synced only in the last handler given to callPages, so a download that breaks off leaves
 * isNeedSync() true.
 */
#include "data/social/FellowRankDataSynchronizer.h"

#include "db/models/master/home/MstFellowRankModel.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "litesql/DataSource.h"
#include "net/http/PagedCall.h"

using rizud::alt_json::JsonMember;

void FellowRankDataSynchronizer::syncUserFellowRanks(RZHttpAgent& agent, AsyncCallback done) {
    std::vector<int64_t> ids;
    for (const MstFellowRankModel& ranking :
         MstFellowRankModel::getCurrentVisibleRankings(Clock::wallSeconds())) {
        ids.push_back(ranking.serverId);
    }
    // The ids are written out once, when the closure is made; from page to page only the number
    // differs.
    const auto body = [ids = rizud::alt_json::writeIds(ids)](size_t page) {
        return rizud::alt_json::jsonObject(
            {JsonMember::json("fellow_rank_ids", ids), {"page", static_cast<int64_t>(page)}});
    };
    UserFellowRankModel::setSyncState(UserFellowRankModel::SYNC_STATE_NOT_SYNCED);
    callPages(
        agent,
        {.path = "/fellows/ranks",
         .listName = "user_fellow_ranks",
         .body = body,
         .errorHandling = HTTPERROR_HANDLING_SELECT},
        {[] { litesql::deleteFrom<UserFellowRankModel>(); }, UserFellowRankModel::insertFromJson,
         [](const std::vector<JsonTree>&) {
             UserFellowRankModel::setSyncState(UserFellowRankModel::SYNC_STATE_SYNCED);
         }},
        std::move(done));
}
