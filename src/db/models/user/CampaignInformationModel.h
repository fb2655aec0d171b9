#pragma once

#include <yajl/yajl_tree.h>

#include <vector>

#include "db/user/CampaignInformation.h"

// The campaign popups that the server announces. Each is shown once a day for six days, unless the
// player turned it off.
class CampaignInformationModel : public korveldb::CampaignInformation {
public:
    using CampaignInformation::CampaignInformation;

    // Replaces the campaigns by the server's array, when there is one. Known ones stay as the
    // player left them.
    static void syncCampaignInformaiton(yajl_val popups, int64_t now);

    static std::vector<CampaignInformationModel> getActiveCampaigns(int64_t now);
    static std::vector<CampaignInformationModel> getExpiredCampaign();
    static bool isCampaignExist(int appInformationId);
    static void disableCampaign(int appInformationId);
};
