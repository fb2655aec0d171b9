#pragma once

#include "data/errand/BonusParser.h"
#include "ui/reward/RewardPopupLayer.h"
#include "ui/util/RewardContent.h"

// The popups for what voyages, the board game and festivals give, many things at a time.
namespace EventRewards {

using Rewards = std::vector<RewardContent>;

// A gift of a reply among others, as an icon with its number.
RewardContent contentOf(const QuestResult::Bonus& gift);

RewardPopupContent voyagePoints(int points, int mostPoints, const Rewards& rewards);
// A node for each mission, the hardest first.
RewardPopupContent voyageMissions(const std::vector<std::function<engine::Node*()>>& missions,
                                  const Rewards& rewards);
// Treasures come at certain points; those of several may come together.
RewardPopupContent treasures(int64_t points, bool areOfSeveral, const Rewards& rewards);
// Of the boss at a trail's goal, by his level; 0 leaves that out.
RewardPopupContent trailBoss(int level, const Rewards& rewards);

struct League {
    int league = 0;
    int rank = 0;
    std::string rate;  // "0.5": among the best so many percent
    int64_t startAt = 0;
    int64_t finishAt = 0;
    Rewards forRank;
    Rewards forRate;
};
RewardPopupContent league(const League& result);

struct Festival {
    int season = 0;
    int64_t rank = 0;
    int64_t startAt = 0;
    int64_t finishAt = 0;
    Rewards rewards;
};
RewardPopupContent festival(const Festival& result);

}  // namespace EventRewards
