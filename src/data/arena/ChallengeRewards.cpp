/*
 * Finds out from the master data whether granted rewards include items for growth, and fetches
 * these items only then.
 */
#include "data/arena/ChallengeRewards.h"

#include <algorithm>
#include <string>

#include "data/user/UserLimitBreakItemManager.h"
#include "db/master/MstPiratesCpuReward.h"
#include "db/models/Rows.h"
#include "db/models/master/arena/MstZurovezEraroChallengeRewardModel.h"

template <class Reward>
static bool bringItems(const std::vector<int64_t>& rewardIds) {
    return std::ranges::any_of(rewardIds, [](int64_t id) {
        // A reward without a row gets an empty type, which holds neither word, so it causes no
        // request.
        const std::string type =
            findRows<Reward>(Reward::ServerId == id).first(&Reward::contentType, std::string());
        return type.find("LimitBreak") != std::string::npos ||
               type.find("Proficiency") != std::string::npos;
    });
}

void fetchRewardedItems(const std::vector<int64_t>& challengeRewardIds,
                        const std::vector<int64_t>& computerRewardIds, RZHttpAgent& agent,
                        AsyncCallback done) {
    // One such reward in either list is enough. Without any, done runs before this function
    // returns, so callers have to be ready for that.
    if (!bringItems<MstZurovezEraroChallengeRewardModel>(challengeRewardIds) &&
        !bringItems<masterdb10::MstPiratesCpuReward>(computerRewardIds)) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    UserLimitBreakItemManager::getInstance().syncUserLimitBreakItemData(agent, std::move(done));
}
