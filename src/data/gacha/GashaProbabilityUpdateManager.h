#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <map>

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// From when on gachas give other characters than before.
class GashaProbabilityUpdateManager final : private AccountCache {
public:
    static GashaProbabilityUpdateManager& getInstance();

    void syncGashaProbability(RZHttpAgent& agent, AsyncCallback done);
    void setGashaProbabilityStartTimeData(yajl_val changes);
    // -1 for a gacha without a change.
    int64_t getStartTimeOfGashaProbability(int64_t gashaId) const;

private:
    void empty() override { m_startTimes.clear(); }

    std::map<int64_t, int64_t> m_startTimes;
};
