#pragma once

#include <cstdint>
#include <functional>

#include "data/shop/ExchangeStore.h"

// Buys a prize some times over, once, and gives the player all that it brings. "done" gets the
// first character among them whom he had never had, or 0. When the answer is lost nobody knows
// whether it was sold: the store has to open anew.
using PrizeCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, uint64_t newUserCharacterId)>;
void buyPrize(RZHttpAgent& agent, const ExchangeStore& store, const MstPrizeExchangeModel& prize,
              int number, PrizeCallback done);
