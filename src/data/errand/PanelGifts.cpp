/*
 * Requests a panel's gifts and passes them to the caller along with the result. On success the
 * reply's gifts are credited and the errand is marked as received. Otherwise the errands are
 * synced and the gifts found there are passed on, still with the failed result.
 */
#include "data/errand/PanelGifts.h"

#include "data/errand/ErrandBook.h"
#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "data/user/UserDataSync.h"
#include "db/models/user/UserErrandModel.h"
#include "framework/json/JsonText.h"
#include "litesql/DataSource.h"

using rizud::alt_json::jsonObject;

namespace {

void noteAsReceived(int64_t errandId) {
    for (auto& row :
         litesql::select<UserErrandModel>(UserErrandModel::ErrandId == errandId).all()) {
        row.bonusReceived = true;
        row.update();
    }
    // takeGifts() may have rebuilt the book already, when takeReply() asked it for the friend
    // groups, and that was before these rows changed.
    ErrandBook::getInstance().outdate();
}

}  // namespace

void receivePanelGifts(int64_t errandId, RZHttpAgent& agent, PanelGiftsCallback done) {
    // Shared, because read fills the list and end, a separate callback, passes it on.
    const auto gifts = std::make_shared<std::vector<QuestResult::Bonus>>();
    const auto read = [gifts, errandId](const JsonTree& reply) {
        *gifts = takeGifts(reply);
        noteAsReceived(errandId);
        return ASYNC_RESULT_SUCCESS;
    };
    const auto end = [gifts, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            done(same, result, *gifts);
            return;
        }
        UserDataSync::syncUserErrands(same, [done, result](RZHttpAgent& again, ASYNC_RESULT) {
            auto& errands = UserErrandDataManager::getInstance();
            // A copy, since finish() clears the list that getBonuses() refers to.
            const std::vector<QuestResult::Bonus> late = errands.getBonuses();
            errands.finish();
            done(again, result, late);
        });
    };
    callServerForGifts(agent,
                       {.path = "/errands/receive_panel_complete_bonuses",
                        .body = jsonObject({{"errand_id", errandId}})},
                       read, end);
}
