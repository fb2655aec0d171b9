/*
 * Turns the server's reply to a finished quest into popups queued in a RewardPopupHelper.
 * addQuestRewards passes the helper through one function for each source: clear rewards,
 * achievements, the colosseum bonus, whatever the quest's kind adds, and errands. Each of them
 * picks the rewards it can show, fills in a RewardPopupContent where it needs its own look, and
 * hands over a priority. No state is kept between calls.
 */
#include "scenes/questresult/QuestRewards.h"

#include <algorithm>
#include <functional>

#include "data/user/UserDataManager.h"
#include "db/models/user/UserAchievementsModel.h"
#include "framework/core/Log.h"
#include "framework/core/TextFormat.h"
#include "litesql/DataSource.h"
#include "scenes/quest/QuestKind.h"
#include "scenes/questresult/AchievementPopup.h"
#include "scenes/questresult/FinishReply.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "text/common.h"
#include "ui/errand/ErrandRewards.h"
#include "ui/errand/NewErrands.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/reward/RewardPopupLayer.h"

using namespace QuestResult;

namespace {

// Handed to the helper with each popup; smaller numbers come earlier. That is how premium errand
// gifts, queued with 4, precede the other errand gifts with 8.
enum Priority {
    PRIORITY_BOUNTY = -601,
    PRIORITY_ACHIEVEMENT = 0,
    PRIORITY_JEWEL = 1,
    PRIORITY_CHARACTER = 2,
    PRIORITY_SHIP = 3,
    PRIORITY_COLOSSEUM = 4,
    PRIORITY_ERRAND = 8,
};

// The content is taken by value because the title animation and area name are written into it
// here, over whatever the caller had set.
void add(RewardPopupHelper& popups, const Reward& reward, int priority, const std::string& areaName,
         RewardPopupContent content) {
    content.titleAnimation = "worldmap_reward_logo_dawnmarch_anim.ssd";
    content.areaName = areaName;
    popups.addReward(reward, priority, content);
}

void add(RewardPopupHelper& popups, const Reward& reward, int priority,
         const std::string& areaName) {
    add(popups, reward, priority, areaName, RewardPopupContent::of(reward));
}

// The bounty comes as a text, not as a number.
void addBounty(RewardPopupHelper& popups, const std::string& areaName) {
    // The quantity of 1 is only a placeholder. The popup's lines are replaced with the user's
    // current bounty, so the amount in the server's bonus is not used.
    const Reward bounty(REWARD_BOUNTY, 1);
    RewardPopupContent content = RewardPopupContent::of(bounty);
    content.lines = {formatText(rzresource::common::OBTAINED_BOUNTY.get(),
                                UserModel::getSelf().currentBounty.value())};
    add(popups, bounty, PRIORITY_BOUNTY, areaName, content);
}

void addClearRewards(RewardPopupHelper& popups, const FinishReply& result,
                     const std::string& areaName) {
    // Kinds without a case get no popup from here.
    for (const Bonus& bonus : result.questClearRewards) {
        switch (bonus.kind) {
        case REWARD_BOUNTY: addBounty(popups, areaName); break;
        case REWARD_JEWEL: add(popups, Reward(bonus), PRIORITY_JEWEL, areaName); break;
        case REWARD_CHARACTER: add(popups, Reward(bonus), PRIORITY_CHARACTER, areaName); break;
        case REWARD_SHIP: add(popups, Reward(bonus), PRIORITY_SHIP, areaName); break;
        default: break;
        }
    }
}

void addAchievements(RewardPopupHelper& popups, const FinishReply& result) {
    // Counted once over all stored achievements, so every popup of this reply makes the same
    // choice about the limit.
    const int64_t earned = litesql::select<korveldb::UserAchievements>().count();
    const int maxFriends = UserDataManager::getInstance().createUserData().getMaxFriendNum();
    for (const Achievement& achievement : result.achievements) {
        if (auto popup = AchievementPopup::of(achievement)) {
            // With room for 20 friends the limit is told up to 21 earned achievements, and no
            // longer from 22 on.
            popup->tellsLimit = earned <= maxFriends + 1;
            popups.addCommand(popup->createCommand(PRIORITY_ACHIEVEMENT));
        }
    }
}

void addColosseumReward(RewardPopupHelper& popups, const FinishReply& result,
                        const std::string& title) {
    if (!result.colosseumBonus) {
        return;
    }
    Reward reward(*result.colosseumBonus);
    // Cleared before the content is made from the reward, so that the content is built from one
    // that isn't marked as new.
    reward.isNew = false;
    // Only these kinds have a colosseum popup; for others the function ends without queuing
    // anything.
    switch (reward.kind) {
    case REWARD_MONEY:
    case REWARD_JEWEL:
    case REWARD_SHIP_PARTS:
    case REWARD_CHARACTER:
    case REWARD_CHARACTERS: break;
    default: return;
    }
    RewardPopupContent content = RewardPopupContent::of(reward);
    content.titleAnimation = "reward_logo_colosseum_anim.ssd";
    content.bannerText = title;
    popups.addReward(reward, PRIORITY_COLOSSEUM, content);
}

// What premium errands bring at once comes before everything else that errands have brought.
bool isOfPremiumErrand(const Bonus& gift) {
    // Gifts of these kinds stay with the ordinary errand rewards even if a premium errand brought
    // them.
    static constexpr REWARD_KIND kLater[] = {REWARD_CHARACTER,     REWARD_CHARACTERS,
                                             REWARD_CHARACTER_SET, REWARD_CHARACTERS_SET,
                                             REWARD_GACHA_TICKET,  REWARD_ADMIN_GIFT};
    return std::ranges::find(kLater, gift.kind) == std::end(kLater) &&
           ErrandRewards::isPremium(gift);
}

// Works on its own copy, since gifts are removed, reordered and finally moved away, while the
// reply stays untouched.
void addErrandRewards(RewardPopupHelper& popups, std::vector<Bonus> gifts) {
    // Gifts with nothing to show are dropped first, so neither of the two groups below has to
    // check for them.
    std::erase_if(gifts, [](const Bonus& bonus) {
        const Reward gift(bonus);
        return gift.quantity == 0 || gift.image == "-" || gift.kind == REWARD_BOUNTY ||
               gift.kind == REWARD_SCENARIO || gift.kind == REWARD_PHONE_ACHIEVEMENT;
    });
    // The predicate is negated, so premium gifts move to the back and the returned range covers
    // just them. For premium A, ordinary B, premium C the vector becomes B, A, C, and the range is
    // A, C. Being stable, it keeps the server's order in both groups.
    const auto first = std::ranges::stable_partition(gifts, std::not_fn(isOfPremiumErrand));
    for (const Bonus& gift : first) {
        popups.addReward(Reward(gift), PRIORITY_COLOSSEUM, ErrandRewards::of(gift));
    }
    // The range is the tail of the vector, so only the ordinary gifts remain, still in order.
    gifts.erase(first.begin(), first.end());
    ErrandRewards::add(popups, std::move(gifts), PRIORITY_ERRAND);
}

}  // namespace

void addQuestRewards(RewardPopupHelper& popups, const FinishReply& result) {
    const QuestResultParameter& quest = QuestResultParameter::getInstance();
    const std::string title = quest.getQuestTitle();
    addClearRewards(popups, result, title);
    addAchievements(popups, result);
    addColosseumReward(popups, result, title);
    // A quest kind may have no function of its own; then nothing is added here.
    if (const auto addOwn = quest.kind().addRewards) {
        addOwn(popups, result);
    }
    addErrandRewards(popups, result.errandBonuses);
    // One more than the errand gifts, so the news about errands follows what they have brought.
    addErrandNews(popups, PRIORITY_ERRAND + 1);
}
