#pragma once

#include <vector>

#include "data/shop/ShopGoods.h"
#include "db/models/AccountCache.h"

// What the server recommends to the player after a login, until he has seen it.
class RecommendedGoods final : private AccountCache {
public:
    static RecommendedGoods& getInstance();

    // Makes the list anew.
    void take(const ServerObject& reply);
    void clear() { m_goods.clear(); }
    const std::vector<ShopGoods>& all() const { return m_goods; }

private:
    void empty() override { clear(); }

    std::vector<ShopGoods> m_goods;
};
