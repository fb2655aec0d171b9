#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <map>
#include <vector>

#include "db/models/AccountCache.h"
#include "db/models/master/shop/MstPrizeExchangeInformationModel.h"

// What the exchange stores know of the player, and what their entrance advertises.
class ItemExchangeManager final : private AccountCache {
public:
    static ItemExchangeManager& getInstance();

    // ---- the entrance: other items in the morning and after noon ----
    void setFeaturedItemIfNeeded();
    // The highly recommended one, or any; null without one.
    const MstPrizeExchangeInformationModel* getFeaturedItem() const;
    // -1 when none is highly recommended.
    int getRecommendedItemId() const;
    bool isFeaturedItem(int prizeExchangeId) const;
    // When the newest one came; -1 without one.
    int64_t getLastStartedFeaturedItemTime() const;

    // ---- how often the player may still have what is limited; -1 for what isn't ----
    void setExchangedItemRemainCount(yajl_val counts);
    void setExchangedItemRemainCount(int prizeExchangeId, int count);
    int getExchangedItemRemainCount(int prizeExchangeId) const;

    int64_t currentTreasureTicket = 0;

private:
    void empty() override;

    std::vector<MstPrizeExchangeInformationModel> m_featured;
    int64_t m_featuredSince = -1;
    std::map<int, int> m_remaining;
};
