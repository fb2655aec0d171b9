#pragma once

#include "data/errand/BonusParser.h"
#include "net/http/ServerCall.h"

using PanelGiftsCallback =
    std::function<void(RZHttpAgent&, ASYNC_RESULT, const std::vector<QuestResult::Bonus>&)>;

// Asks for what a whole panel of errands gives. The errand is the panel's end. A request that
// nobody has answered may have been carried out, so the errands are fetched anew then.
void receivePanelGifts(int64_t errandId, RZHttpAgent& agent, PanelGiftsCallback done);
