#pragma once

#include <optional>

#include "data/event/EventStanding.h"
#include "scenes/ranking/RewardsScene.h"

// Which tab of the arena's rewards opens; by their order.
enum class ArenaRewardsTab { Challenges, Qualifying, Exhibition, Final, Running };

// The rewards of the events that have a screen for them.
namespace RewardPages {

RewardsPage arena(ArenaRewardsTab first);
RewardsPage grandParty(int64_t partyId, int wins);
// Raids and the alliances' arena event; with the tabs of its ranking. Without "tab" the last one
// opens, that of the players; where places give nothing, only the first one is open.
RewardsPage event(const EventStanding& standing, std::optional<size_t> tab = {});
RewardsPage festival(int64_t festivalId);
RewardsPage leagueRanking(int leagueId);
RewardsPage leaguePoints(int leagueId);
RewardsPage runGame();

}  // namespace RewardPages
