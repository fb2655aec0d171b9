#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "data/errand/BonusParser.h"
#include "ui/reward/RewardPopupLayer.h"

// The popups for what fights of the arena give besides gifts for errands.
namespace ArenaRewards {

// For challenges that the player has fulfilled, by the ids of their rewards. Nothing without any.
std::vector<RewardPopupContent> challenges(const std::vector<int64_t>& rewardIds);
int countTickets(const std::vector<int64_t>& rewardIds);
int countTickets(const std::vector<QuestResult::Bonus>& gifts);

// For wins in the grand party, by the ids of their bonuses.
std::vector<RewardPopupContent> partyWins(const std::vector<int64_t>& bonusIds);

// For a win against a computer opponent, with what it opens.
struct ComputerWin {
    std::string opponent;
    std::vector<int64_t> rewardIds;
    bool opensRivalMatches = false;
    bool opensIsland = false;
};
// The island opens with its first facility, which is explained then.
std::vector<RewardPopupContent> win(const ComputerWin& win,
                                    const std::function<void()>& explainFacility = {});
// The facility that the win opens; 0 for none. It is shown in place of the list of rewards.
int64_t findFacility(const ComputerWin& win);

}  // namespace ArenaRewards
