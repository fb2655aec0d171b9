/*
 * Picks the card boosts of a board-game event that are of one card type and among the given ids.
 */
#pragma once

#include "db/master/MstMapGameCardBoost.h"
#include "db/models/Rows.h"

// Which cards are stronger in one board-game event.
class MstMapGameCardBoostModel : public masterdb5::MstMapGameCardBoost {
public:
    using MstMapGameCardBoost::MstMapGameCardBoost;

    static std::vector<MstMapGameCardBoostModel> getMapGameCardBoosts(
        int eventId, const std::vector<int64_t>& boostIds, const std::string& cardType) {
        // The three conditions must hold together, so a boost id that belongs to another event is
        // left out.
        return findRows<MstMapGameCardBoostModel>(MapGameEventId == eventId &&
                                                  CardType == cardType && ServerId.in(boostIds))
            .all();
    }
};
