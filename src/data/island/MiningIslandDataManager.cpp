/*
 * Keeps the island's facilities in one list, built from the master tables and overlaid with what
 * the server says about the player. A sync rebuilds the list first and then applies the reply
 * entry by entry through update(). Totals and the question whether anything can be collected are
 * worked out from that list on demand. Rebuilding it invalidates pointers from getFacilityData(),
 * so they must be fetched anew after a sync.
 */
#include "data/island/MiningIslandDataManager.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "db/models/master/home/MstFacilityLevelModel.h"
#include "framework/json/ServerObject.h"

MiningIslandDataManager& MiningIslandDataManager::getInstance() {
    static MiningIslandDataManager instance;
    return instance;
}

void MiningIslandDataManager::initAllFacilityData() {
    // Emptied first, so that the search in the loop sees just the rows added so far and drops a
    // repeated id. The old list then hands over what the server had told of a facility, and
    // setLevelUpData() reads the rest from the tables.
    const std::vector<FacilityData> known = std::exchange(m_facilities, {});
    for (const auto& row : findRows<MstFacilityModel>().orderBy(MstFacilityModel::Priority).all()) {
        if (getFacilityData(row.serverId)) {
            continue;
        }
        FacilityData& facility = m_facilities.emplace_back(row);
        const auto before =
            std::ranges::find(known, facility.facilityId, &FacilityData::facilityId);
        if (before != known.end() && before->userFacilityId != 0) {
            facility.userFacilityId = before->userFacilityId;
            facility.maxStockTime = before->maxStockTime;
            facility.setLevelUpData(before->level);
        }
    }
}

void MiningIslandDataManager::syncUserFacilities(RZHttpAgent& agent, bool skipsErrand,
                                                 AsyncCallback done) {
    const auto read = [this, skipsErrand](const JsonTree& reply) {
        // update() skips ids that are not in the list, so it must be filled first. A facility the
        // reply leaves out keeps its earlier values.
        initAllFacilityData();
        const ServerObject root(reply);
        for (const yajl_val facility : root.items("user_facilities")) {
            update(facility);
        }
        if (!skipsErrand) {
            keepGifts(reply);
        }
        return ASYNC_RESULT_SUCCESS;
    };
    // Skipping the errand changes the path, the way of calling and the gifts together; gifts kept
    // earlier then stay as they are.
    const auto call = skipsErrand ? callServerMarking<> : callServerForGifts<>;
    call(agent,
         {.path = skipsErrand ? "/facilities?skip_errand=true" : "/facilities", .judge = judgeNews},
         read, std::move(done));
}

void MiningIslandDataManager::keepGifts(const JsonTree& reply) {
    m_gifts = ::takeGifts(reply);
}

void MiningIslandDataManager::update(yajl_val userFacility) {
    const ServerObject json(userFacility);
    FacilityData* const facility = getFacilityData(json.integer("facility_id"));
    if (!facility) {
        return;
    }
    // A missing member leaves its field alone, so an entry may carry just what has changed.
    if (json.has("id")) {
        facility->userFacilityId = json.id("id");
    }
    if (json.has("max_stock_at")) {
        facility->maxStockTime = json.time("max_stock_at");
    }
    if (json.has("level")) {
        facility->setLevelUpData(static_cast<int>(json.integer("level")));
    }
}

FacilityData* MiningIslandDataManager::getFacilityData(int64_t facilityId) {
    const auto found = std::ranges::find(m_facilities, facilityId, &FacilityData::facilityId);
    return found == m_facilities.end() ? nullptr : &*found;
}

bool MiningIslandDataManager::isAcceptableFacilityItem() const {
    return std::ranges::any_of(m_facilities, [](const FacilityData& facility) {
        return facility.isBuilt() && facility.isAcceptable();
    });
}

int MiningIslandDataManager::getTotalLevel() const {
    return std::accumulate(
        m_facilities.begin(), m_facilities.end(), 0,
        [](int sum, const FacilityData& facility) { return sum + facility.level; });
}

int MiningIslandDataManager::getHighestTotalLevel() const {
    // Facilities outside the list are not counted, and one without level rows adds 0, since
    // operator[] creates it. Two facilities with top levels of 35 and 20 give 55.
    std::map<int64_t, int> highest;
    for (const auto& row : findRows<MstFacilityLevelModel>().all()) {
        int& level = highest[row.facilityId];
        level = std::max<int>(level, row.level);
    }
    return std::accumulate(
        m_facilities.begin(), m_facilities.end(), 0,
        [&](int sum, const FacilityData& facility) { return sum + highest[facility.facilityId]; });
}
