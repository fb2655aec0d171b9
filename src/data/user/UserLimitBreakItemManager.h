#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <map>

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// How many the player has of the items that limit breaks use up. The list comes with each start;
// until the next one gifts and the replies to limit breaks change it.
class UserLimitBreakItemManager final : private AccountCache {
public:
    static constexpr int MOST = 99'999;  // of each

    static UserLimitBreakItemManager& getInstance();

    void syncUserLimitBreakItemData(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);

    int getLimitBreakItemQuantity(int64_t itemId) const;
    // Replies leave out what they don't tell: 0 changes nothing.
    void setLimitBreakItems(int64_t itemId, int quantity);
    void addLimitBreakItems(int64_t itemId, int amount);
    // An array of the server's items.
    void updateLimitBreakItems(yajl_val items);

private:
    void empty() override { m_quantities.clear(); }

    std::map<int64_t, int> m_quantities;
};
