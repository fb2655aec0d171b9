#pragma once

#include <functional>
#include <string>

#include "data/shop/ShopGoods.h"
#include "net/http/ServerCall.h"

// What the shop offers for a while to a player who has reached a level.
struct ShopOffer {
    std::string name;
    std::string message;
    std::string image;
    int64_t endAt = 0;
    ShopGoods::Gifts gifts;

    // Nothing when there is no offer, or the server can't be asked.
    using Callback = std::function<void(RZHttpAgent&, std::optional<ShopOffer> offer)>;
    static void ask(RZHttpAgent& agent, Callback done);
};
