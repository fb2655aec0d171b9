#pragma once

#include "data/errand/UserErrandDataManager.h"
#include "ui/reward/RewardPopupLayer.h"

class RewardPopupHelper;

// How the popups look that tell what errands have brought: each kind of errand has a title of its
// own.
namespace ErrandRewards {

bool isPremium(const QuestResult::Bonus& gift);
// One gift, under the title of its errand. Gifts for anything else have the plain look.
RewardPopupContent of(const QuestResult::Bonus& gift);
// Those of premium errands one by one, all others in one list by their errands.
void add(RewardPopupHelper& popups, std::vector<QuestResult::Bonus> gifts, int priority);
// Nothing for anything but a grade.
std::optional<RewardPopupContent> completed(ERRAND_GRADE grade);

}  // namespace ErrandRewards
