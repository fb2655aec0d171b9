#include "data/arena/ChallengeRewards.h"

#include <algorithm>
#include <string>

#include "data/growth/UserLimitBreakItemManager.h"
#include "db/models/Rows.h"
#include "db/models/master/arena/MstZurovezEraroChallengeRewardModel.h"

void fetchRewardedItems(const std::vector<int64_t>& rewardIds, RZHttpAgent& agent,
                        AsyncCallback done) {
    using Reward = MstZurovezEraroChallengeRewardModel;
    const bool bringsItems = std::ranges::any_of(rewardIds, [](int64_t id) {
        const std::string type =
            findRows<Reward>(Reward::ServerId == id).first(&Reward::contentType, std::string());
        return type.find("LimitBreak") != std::string::npos ||
               type.find("Proficiency") != std::string::npos;
    });
    if (!bringsItems) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    UserLimitBreakItemManager::getInstance().syncUserLimitBreakItemData(agent, std::move(done));
}
