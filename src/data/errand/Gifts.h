#pragma once

#include <vector>

#include "data/errand/BonusParser.h"

// Credits all that a reply gives besides what was asked for: gifts for errands that the player has
// just done, his figures, and what the errands have opened. The gifts are his when this returns; a
// GiftsLayer tells him of them. A kept reply, which is read again after a restart, credits nothing.
std::vector<QuestResult::Bonus> takeGifts(const JsonTree& reply, bool isKept = false);

// The same without the errands themselves, which a login fetches as a whole.
std::vector<QuestResult::Bonus> takeGiftsAlone(const JsonTree& reply, bool isKept = false);
