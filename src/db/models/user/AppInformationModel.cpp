#include "db/models/user/AppInformationModel.h"

#include <algorithm>
#include <set>

#include "db/models/user/CampaignInformationModel.h"
#include "litesql/DataSource.h"

std::vector<AppInformationModel> AppInformationModel::getAppInformations() {
    std::set<int> expired;
    for (const auto& campaign : CampaignInformationModel::getExpiredCampaign()) {
        expired.insert(campaign.appInformationId);
    }
    auto notices = litesql::select<AppInformationModel>(Category == CATEGORY_NUMBER_NORMAL).all();
    std::ranges::stable_partition(notices, [&](const AppInformation& notice) {
        return !expired.contains(notice.inforamtionId);
    });
    return notices;
}

bool AppInformationModel::isAppInformationExist(int informationId) {
    return litesql::select<AppInformation>(InforamtionId == informationId).isExist();
}

bool AppInformationModel::isAppInformationExistByEventId(int eventId) {
    return litesql::select<AppInformation>(EventId == eventId).isExist();
}

bool AppInformationModel::isAppInformationExistByEventFolderId(int folderId) {
    return litesql::select<AppInformation>(EventFolderId == folderId).isExist();
}
