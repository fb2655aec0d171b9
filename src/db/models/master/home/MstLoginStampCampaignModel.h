#pragma once

#include "db/master/MstLoginStampCampaign.h"
#include "db/models/Rows.h"

// Daily rewards, on sheets with a square for each day.
class MstLoginStampCampaignModel : public masterdb8::MstLoginStampCampaign {
public:
    using MstLoginStampCampaign::MstLoginStampCampaign;

    static std::optional<MstLoginStampCampaignModel> getModelFromCampaignId(int64_t campaignId) {
        return findRows<MstLoginStampCampaignModel>(ServerId == campaignId).first();
    }
};
