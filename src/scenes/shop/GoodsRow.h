#pragma once

#include "engine/Node.h"

struct ShopGoods;

// Goods in the list of the shop. Null when there is no plate for them.
namespace GoodsRow {

engine::Node* create(const ShopGoods& goods);

}  // namespace GoodsRow

// In yen, or as the store writes it.
std::string priceText(const ShopGoods& goods);
// How long goods are still on sale; empty while that is more than two days.
std::string saleEndText(const ShopGoods& goods);
