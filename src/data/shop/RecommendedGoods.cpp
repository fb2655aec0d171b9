#include "data/shop/RecommendedGoods.h"

RecommendedGoods& RecommendedGoods::getInstance() {
    static RecommendedGoods instance;
    return instance;
}

void RecommendedGoods::take(const ServerObject& reply) {
    clear();
    for (const yajl_val entry : reply.items("recommended_goods")) {
        ShopGoods goods(ServerObject(entry), nullptr, {});
        if (goods.isComplete() && goods.isContinuous()) {
            m_goods.push_back(std::move(goods));
        }
    }
}
