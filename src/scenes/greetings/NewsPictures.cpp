/*
 * Makes sprites from picture files in the cache folder of the operators' notices. A file is named
 * directly or found through the stored notices, by destination or by gacha, and both searches end
 * in create().
 */
#include "scenes/greetings/NewsPictures.h"

#include <algorithm>

#include "db/models/Rows.h"
#include "db/models/user/AppInformationModel.h"
#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "resources/TinyResourceController.h"

engine::Sprite* NewsPictures::create(const std::string& file) {
    // The pictures can be read only while their folder is open.
    TinyResourceController pictures;
    pictures.attachCacheDirectry(KorvelCommon::m_appinfo_cache_dir);
    pictures.activateResources();
    return engine::Sprite::create(file);
}

engine::Sprite* NewsPictures::ofEvent(const std::vector<int>& destinations) {
    const auto notice =
        findRows<AppInformationModel>(AppInformationModel::Destination.in(destinations)).first();
    return notice ? create(notice->mainImageFileName) : nullptr;
}

engine::Sprite* NewsPictures::ofGacha(int64_t gachaId) {
    // The first notice that lists the gacha and names a banner wins. One with an empty banner name
    // or an unreadable list of ids is passed over, and the search goes on.
    for (const AppInformationModel& notice : AppInformationModel::getAppInformations()) {
        const JsonTree ids(notice.displayGashaIdsJson.value());
        const auto listed = ids ? rizud::alt_json::readIds(ids) : std::vector<int64_t>();
        if (std::ranges::count(listed, gachaId) > 0 && !notice.bannerName->empty()) {
            return create(notice.bannerName);
        }
    }
    return nullptr;
}
