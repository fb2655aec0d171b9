/*
 * Fetches the squares of one sheet, which campaign and step identify together.
 */
#pragma once

#include "db/master/MstLoginStampSquare.h"
#include "db/models/Rows.h"

// The squares on the sheets of daily rewards.
class MstLoginStampSquareModel : public masterdb8::MstLoginStampSquare {
public:
    using MstLoginStampSquare::MstLoginStampSquare;

    // The query sets no order, so a caller that needs the squares in sequence has to sort them.
    // Without a match the list is empty.
    static std::vector<MstLoginStampSquareModel> getSquaresFromCampaignIdAndStep(int64_t campaignId,
                                                                                 int step) {
        return findRows<MstLoginStampSquareModel>(LoginStampCampaignId == campaignId &&
                                                  Step == step)
            .all();
    }
};
