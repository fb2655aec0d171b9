#pragma once

#include "data/errand/UserErrandDataManager.h"
#include "ui/reward/RewardPopupLayer.h"

// How the popups look that tell what errands have brought: each kind of errand has a title of its
// own.
namespace ErrandRewards {

// One gift, under the title of its errand. Gifts for anything else have the plain look.
RewardPopupContent of(const QuestResult::Bonus& gift);
// Many of them at once, by their errands.
RewardPopupContent list(std::vector<QuestResult::Bonus> gifts);
// Nothing for anything but a grade.
std::optional<RewardPopupContent> completed(ERRAND_GRADE grade);

// Those that are told one by one, also where all others come in a list.
bool isPremium(const QuestResult::Bonus& gift);

}  // namespace ErrandRewards
