#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <utility>
#include <vector>

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// The medals that pay for gachas in place of jewels. They come in batches, each of which expires.
class LimitedGashaMedalDataManager final : private AccountCache {
public:
    struct LimitedGachaMedal {
        int64_t expireAt = -1;
        int quantity = 0;
    };

    static LimitedGashaMedalDataManager& getInstance();

    void syncUserLimitedGashaMedalAvailable(RZHttpAgent& agent, AsyncCallback done);
    // Lets the server take away what has expired, and takes over what is left.
    void execLimitedGashaMedalExpirationProcess(RZHttpAgent& agent, AsyncCallback done);
    // Those that have expired; asked for once after each time that the server took some away.
    void syncUserLimitedGashaMedalExpired(RZHttpAgent& agent, AsyncCallback done);

    const std::vector<LimitedGachaMedal>& getAvailableMedals() const { return m_available; }
    const std::vector<LimitedGachaMedal>& getExpiredMedals() const { return m_expired; }

    // Whether some of the player's medals expire within a day.
    bool hasNearingExpirationLimitedGashaMedal() const;
    // The player got or spent some since these lists came.
    bool hasUserMedalNumChangedFromLastSync() const;

    struct Price {
        int64_t jewels;
        int64_t medals;
    };
    // Medals go first.
    static Price calcToBeConsumedJewelAndMedalNum(int64_t price);

private:
    void empty() override;
    void takeAvailable(const std::vector<LimitedGachaMedal>& medals);

    std::vector<LimitedGachaMedal> m_available;
    std::vector<LimitedGachaMedal> m_expired;
    bool m_isExpiredSynced = false;
    int m_total = 0;
};
