#pragma once

#include "data/event/EventStanding.h"
#include "ui/reward/RewardGroups.h"

// What the events give, as groups for a list. Each asks its table once.
namespace RewardTables {

using Groups = std::vector<RewardGroup>;

// ---- the arena ----
// What a challenge asks for; nothing for one of a kind that isn't known.
std::string describeChallenge(int type, int64_t count);
Groups arenaChallenges(int64_t seasonId, int entries, int wins);
// Who doesn't fight in such a stage has no standing there.
Groups arenaPlaces(int64_t seasonId, const std::string& stageType, const Standing& own,
                   int64_t missingPoints);
Groups grandParty(int64_t partyId, int wins);

// ---- raids and the alliances' arena event ----
Groups allianceRanks(const EventStanding& standing);
Groups players(const EventStanding& standing);
Groups raidAlliances(const EventStanding& standing);
// What an alliance gets for so many won fights, or for helping so often. The open ones come first.
Groups raidBattles(int64_t eventId, int count);
Groups raidRescues(int64_t eventId, int count);

// ---- the board game: the player's figures count only in his own league ----
struct LeagueFigures {
    Standing own;
    int64_t points = 0;
    int64_t missingForPlace = 0;
    int64_t missingForRate = 0;
};
Groups leaguePlaces(int leagueId, const LeagueFigures& own);
Groups leagueRates(int leagueId, const LeagueFigures& own);
Groups leaguePoints(int leagueId, const LeagueFigures& own);

// ---- others ----
Groups festival(int64_t festivalId);
Groups trail(int64_t eventId, int defeatLevel);
// With the points from which on a rank is reached, by its id.
Groups runGame(int64_t eventId, int64_t rankId, const std::map<int64_t, int64_t>& borders);

}  // namespace RewardTables
