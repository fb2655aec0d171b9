#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/errand/BonusParser.h"
#include "net/http/ServerCall.h"

struct FacilityData;

struct CollectedItem {
    int64_t facilityId = 0;
    std::string type;
    int64_t contentId = -1;
    int quantity = 0;
    // Of a facility that gives several things at once.
    std::string image;
    std::string message;
    int grade = -1;  // of a daily one: 2 great, 1 good, else poor; on its first item
};

// What the player got, whether or not all of it could be fetched.
struct Collection {
    enum class End { Done, News, Refused, Lost };

    std::vector<CollectedItem> items;
    End end = End::Done;

    bool hasAnything() const;
    // Some facilities were emptied in vain: the phone's clock is ahead of the server's.
    bool isPartial() const;
    int grade() const;
    // The daily facility from which all of it came; 0 for others.
    int64_t findWorker() const;
};

// Empties facilities of the mining island, and raises them. For the island and for the home.
class IslandCollector {
public:
    enum class Aim { One, All, BeforeLevelUp };
    enum class Warning { None, NothingThere, Meat, TooMuchMeat, Box, FullBox, CollectsAll };

    struct Plan {
        std::vector<int64_t> together;  // in one request
        std::vector<int64_t> daily;     // each in its own
        bool isEmpty() const { return together.empty() && daily.empty(); }
    };
    static Plan plan(Aim aim, int64_t facilityId = 0);
    // In the order in which the player is asked.
    static std::vector<Warning> warnings(const Plan& plan, Aim aim);

    // Ends once, with all that came until then. What got lost is fetched by whoever asks.
    static void collect(RZHttpAgent& agent, Plan plan,
                        std::function<void(RZHttpAgent&, Collection)> done);

    static bool canLevelUp(const FacilityData& facility);
    // What it brings besides is kept as gifts in MiningIslandDataManager.
    static void levelUp(RZHttpAgent& agent, int64_t facilityId, AsyncCallback done);
};
