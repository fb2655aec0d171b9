#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "data/shop/ShopGoods.h"
#include "data/user/Birthdate.h"
#include "framework/core/WeakPointer.h"
#include "net/http/ServerCall.h"

// All that the shop sells now: the game server knows the goods, the phone's store their prices.
class ShopStock : public WeakTarget {
public:
    // What the server sells; "done" may get that there are important news.
    void fetch(RZHttpAgent& agent, AsyncCallback done);
    // Leaves out what the store doesn't know. It may never answer.
    void fetchPrices(std::function<void(bool isSuccess)> done);

    const std::vector<ShopGoods>& getGoods() const { return m_goods; }
    // What is sold from another level on.
    const std::optional<ShopGoods>& getNextLevelGoods() const { return m_nextLevelGoods; }
    bool isEmpty() const { return m_entries.empty(); }

    // By how much the price is more than a player of that age may still spend this month; 0 for
    // what he may buy.
    int getExcess(const ShopGoods& goods, BirthdateStatus age) const;

private:
    struct Entry {
        yajl_val json;
        std::string productId;
        bool isNextLevel = false;
    };
    void take(const JsonTree& reply);
    void askStore(size_t first, const std::function<void(bool)>& done);
    void build();

    JsonTree m_reply;  // keeps the entries
    std::vector<Entry> m_entries;
    std::multimap<int, ShopGift> m_furtherGifts;  // by goods
    int m_spentThisMonth = 0;
    lussetBase::payment::LTPaymentProducts m_products;
    std::vector<ShopGoods> m_goods;
    std::optional<ShopGoods> m_nextLevelGoods;
};
