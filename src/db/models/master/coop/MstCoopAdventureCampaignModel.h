#pragma once

#include "db/master/MstCoopAdventureCampaign.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// Better rewards for playing together, for a time.
class MstCoopAdventureCampaignModel : public masterdb8::MstCoopAdventureCampaign {
public:
    using MstCoopAdventureCampaign::MstCoopAdventureCampaign;

    static std::optional<MstCoopAdventureCampaignModel> createModel(int64_t campaignId) {
        return findRows<MstCoopAdventureCampaignModel>(ServerId == campaignId).first();
    }
    bool isPeriodHolding(int64_t now) const { return isOpen(now, *this); }
    // Whether it only runs at certain hours.
    bool isDailyCampaign() const { return campaignType == "CoopAdventureCampaign::Daily"; }
};
