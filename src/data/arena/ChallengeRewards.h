#pragma once

#include <cstdint>
#include <vector>

#include "net/http/ServerCall.h"

// Replies grant rewards of challenges and of computers by their numbers. Of most the reply tells
// the new totals; items for growth are fetched, where one of these brings some. "done" is called in
// any case.
void fetchRewardedItems(const std::vector<int64_t>& challengeRewardIds,
                        const std::vector<int64_t>& computerRewardIds, RZHttpAgent& agent,
                        AsyncCallback done);
