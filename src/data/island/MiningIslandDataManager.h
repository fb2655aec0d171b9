#pragma once

#include <vector>

#include "data/errand/BonusParser.h"
#include "data/island/FacilityData.h"
#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// The facilities on the player's island.
class MiningIslandDataManager final : private AccountCache {
public:
    static MiningIslandDataManager& getInstance();

    // "skipsErrand" at the start, which asks for the errands by itself.
    void syncUserFacilities(RZHttpAgent& agent, bool skipsErrand, AsyncCallback done);

    // What that brought besides, to be shown; once.
    std::vector<QuestResult::Bonus> takeGifts() { return std::exchange(m_gifts, {}); }
    bool hasGifts() const { return !m_gifts.empty(); }
    void keepGifts(const JsonTree& reply);

    // Null for an unknown one.
    FacilityData* getFacilityData(int64_t facilityId);
    // In the order in which lists show them.
    const std::vector<FacilityData>& getFacilities() const { return m_facilities; }
    // Whether the player can collect something.
    bool isAcceptableFacilityItem() const;
    // Of all facilities together: now, and at best.
    int getTotalLevel() const;
    int getHighestTotalLevel() const;

private:
    void empty() override { m_facilities.clear(); }
    // By the master data. What is known of the player's stays, since an answer may leave it out.
    void initAllFacilityData();
    // As a reply tells of one, which leaves out what hasn't changed.
    void update(yajl_val userFacility);

    std::vector<FacilityData> m_facilities;
    std::vector<QuestResult::Bonus> m_gifts;
};
