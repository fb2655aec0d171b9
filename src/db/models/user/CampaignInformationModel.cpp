/*
 * Mirrors the server's popup list in a table and decides which popups are due. A sync rebuilds the
 * table but carries over the switch, the last popup time and the creation time of campaigns
 * already known. The queries for active and expired campaigns then compare those times with a
 * window of days.
 */
#include "db/models/user/CampaignInformationModel.h"

#include <map>

#include "db/models/PhoneNote.h"
#include "db/models/Rows.h"
#include "db/models/user/AppInformationModel.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"

namespace {

// Six days in seconds, 518,400.
constexpr int64_t kShownFor = 6 * 24 * 3600;

}  // namespace

void CampaignInformationModel::syncCampaignInformaiton(yajl_val popups, int64_t now) {
    // Anything but an array leaves the old rows alone, while an empty array clears the table.
    if (!YAJL_IS_ARRAY(popups)) {
        return;
    }
    // Read before the delete below, because the server's array does not contain the values to be
    // kept.
    std::map<int, CampaignInformation> known;
    for (const CampaignInformation& campaign : litesql::select<CampaignInformation>().all()) {
        known.insert_or_assign(campaign.appInformationId, campaign);
    }
    litesql::Transaction transaction(Database::current.get());
    litesql::deleteFrom<CampaignInformation>();
    for (const yajl_val popup : arrayItems(popups)) {
        const ServerObject json(popup);
        CampaignInformation campaign;
        campaign.appInformationId = json.integer("id");
        campaign.bannerName = json.text("image");
        campaign.resourceuri = json.text("uri");
        campaign.enable = 1;
        campaign.lastPopupAt = 1;  // long ago, so it is due at once
        campaign.createAt = now;
        // Keeping createAt stops each sync from starting the six days anew, and keeping
        // lastPopupAt prevents a second popup on the same day.
        if (const auto old = known.find(campaign.appInformationId); old != known.end()) {
            campaign.enable = old->second.enable;
            campaign.lastPopupAt = old->second.lastPopupAt;
            campaign.createAt = old->second.createAt;
        }
        campaign.update();
    }
    transaction.commit();
}

std::vector<CampaignInformationModel> CampaignInformationModel::getActiveCampaigns(int64_t now) {
    const int64_t dayStart = UtilityForDateTime::getGameDayStart(now);
    // A campaign is due when its last popup came before the current game day. Created half a day
    // into game day 1, it still passes on day 7, which starts 5.5 days later, but not on day 8,
    // after 6.5.
    auto campaigns = findRows<CampaignInformationModel>(Enable == 1 && LastPopupAt < dayStart &&
                                                        CreateAt >= dayStart - kShownFor)
                         .all();
    std::erase_if(campaigns, [](const CampaignInformation& campaign) {
        return !AppInformationModel::isAppInformationExist(campaign.appInformationId);
    });
    return campaigns;
}

std::vector<CampaignInformationModel> CampaignInformationModel::getExpiredCampaign() {
    return findRows<CampaignInformationModel>(CreateAt <
                                              UtilityForDateTime::getTodaySecond() - kShownFor)
        .all();
}

bool CampaignInformationModel::isCampaignExist(int appInformationId) {
    return findRows<CampaignInformation>(AppInformationId == appInformationId).isExist();
}

void CampaignInformationModel::disableCampaign(int appInformationId) {
    // The row stays with its switch off, so the next sync can carry the choice over.
    if (auto campaign =
            findRows<CampaignInformation>(AppInformationId == appInformationId).first()) {
        campaign->enable = 0;
        keepNote([&campaign] { campaign->update(); });
    }
}
