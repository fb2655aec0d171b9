/*
 * Replaces the one shared list with the reply's entries, which have no store product and so take
 * the server's price.
 */
#include "data/shop/RecommendedGoods.h"

RecommendedGoods& RecommendedGoods::getInstance() {
    static RecommendedGoods instance;
    return instance;
}

void RecommendedGoods::take(const ServerObject& reply) {
    clear();
    for (const yajl_val entry : reply.items("recommended_goods")) {
        m_goods.emplace_back(ServerObject(entry), nullptr, ShopGoods::Gifts());
    }
}
