#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <map>

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// How many pencils of each kind the player has, which colour a character's effects.
class UserEffectPencilItemManager final : private AccountCache {
public:
    static constexpr int MOST = 999;  // of each

    static UserEffectPencilItemManager& getInstance();

    void syncUserEffectPencilItemData(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
    // From an array of items with their quantities; the others stay.
    void updateEffectPencilItems(yajl_val items);

    int getEffectPencilItemQuantity(int64_t itemId) const;
    void setEffectPencilItems(int64_t itemId, int64_t quantity);
    void addEffectPencilItems(int64_t itemId, int amount);

private:
    void empty() override { m_items.clear(); }

    std::map<int64_t, int> m_items;
};
