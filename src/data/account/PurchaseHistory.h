#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "net/http/ServerCall.h"

// What the player has bought for money.
namespace PurchaseHistory {

struct Purchase {
    std::string date;
    std::string name;  // none for jewels
    int jewels = 0;
    int price = 0;
};
// The purchases of this month.
using Callback = std::function<void(RZHttpAgent&, ASYNC_RESULT, const std::vector<Purchase>&)>;
void fetch(RZHttpAgent& agent, Callback done);

// The jewels that he has, by where they came from.
struct Jewels {
    int free = 0;
    int paid = 0;
};
using JewelsCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, std::optional<Jewels>)>;
void fetchJewels(RZHttpAgent& agent, JewelsCallback done);

}  // namespace PurchaseHistory
