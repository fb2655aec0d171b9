#pragma once

#include <string>
#include <vector>

// The characters that running events make stronger.
namespace EventCharacterBoosts {

enum class Event { MapGame, Score, Raid, Trail };

struct Boost {
    std::string description;
    double coefficient = 1;
    double ticketCoefficient = 1;  // in raids, on the tickets that the strongest enemies leave
    double dropRate = 0;           // on trails: how much more the character finds
    bool hasTrailEffects = false;  // on the way itself
    std::vector<int64_t> characterIds;
    std::vector<int64_t> libraryCharacterIds;  // on trails: they only fight better
};

// By the first running event of the kind that boosts the character. Null for none; the boost stays
// until the master databases are opened again.
const Boost* find(Event event, int characterId);

// The factor in the event, 1 for all others.
double getCoefficient(Event event, int characterId);
// By the first event that boosts the character at all; trails aside.
double getCoefficient(int characterId);
bool isBoosted(int characterId);

// The boost that screens show: on a trail only the trail's. Null for nothing.
const Boost* findTold(int characterId);

// In the arena, where they cost less. -1 for all others.
int getArenaCost(int characterId);
bool isBoostedInArena(int characterId);

// While the news of a board game are open, the boosts of the event that they tell of hold, and no
// others: the player may prepare his crews before it begins.
class BoardGameNews {
public:
    BoardGameNews();
    ~BoardGameNews();
    BoardGameNews(const BoardGameNews&) = delete;

    const int64_t eventId;
};

// All boosts of the trail event that runs, as the master data order them.
std::vector<Boost> getTrailBoosts();
// Of raids, those that hold now.
std::vector<Boost> getRaidBoosts();
bool isBoostedOnTrails(int characterId);
double getTrailDropRate(int characterId);

}  // namespace EventCharacterBoosts
