/*
 * Turns the server's notices into table rows and answers queries on them. The import gives absent
 * fields a fallback and packs the layers of a banner into one text column. The queries filter by
 * category, id, event or folder. The list of ordinary notices also asks the campaign table which
 * of them belong to expired campaigns.
 */
#include "db/models/user/AppInformationModel.h"

#include <algorithm>
#include <set>

#include "db/models/Rows.h"
#include "db/models/user/CampaignInformationModel.h"
#include "db/models/user/ComposedBanner.h"
#include "framework/json/ServerObject.h"

namespace {

// Ids of 0 and below never reach the table. Rows without an event or folder carry -1 in that
// column, so a search for -1 would otherwise return an unrelated notice.
int firstIdOf(const litesql::FieldType& column, int id) {
    const auto notice = id > 0 ? findRows<AppInformationModel>(column == id).first() : std::nullopt;
    return notice ? notice->inforamtionId.value() : 0;
}

}  // namespace

void AppInformationModel::insertFromJson(yajl_val entry) {
    const ServerObject json(entry);
    // Narrows to int; the fallback is 0 unless the call names another.
    const auto number = [&json](const char* name, int fallback = 0) {
        return static_cast<int>(json.integer(name, fallback));
    };
    AppInformationModel notice;
    notice.inforamtionId = number("id", -1);
    notice.category = number("category", -1);
    notice.title = json.text("title");
    notice.caption = json.text("caption");
    notice.description = json.text("description");
    notice.destination = number("destination");
    notice.zurovezEraroId = number("zurovez_eraro_id");
    notice.zurovezEraroGpId = number("zurovez_eraro_gp_id");
    notice.assaultRumbleEventId = number("assault_rumble_event_id");
    notice.runGameEventId = number("run_game_event_id");
    notice.eventId = number("event_id", -1);
    notice.eventFolderId = number("event_folder_id", -1);
    notice.url = json.text("url");
    notice.bannerTappable = json.flag("banner_tappable");
    notice.bannerName = json.text("banner_name");
    notice.resourceuri = json.text("resource_uri");
    notice.snsPostEnabled = json.flag("sns_post_enabled");
    notice.planeDescription = json.text("plane_description");
    notice.mainImageFileName = json.text("main_image_file_name");
    notice.areaId = number("area_id", -1);
    notice.displayGashaIdsJson = json.text("display_gacha_ids_json");
    notice.displayGreatFeastGashaIdsJson = json.text("display_great_feast_gacha_ids_json");
    notice.eventEndAt = litesql::DateTime(json.integer("event_end_at"));
    // The layers become one text, which unpackBanner() reads back.
    notice.autoCreateBannerInfo = packBanner(json.member("composition_banner"));
    notice.update();
}

std::vector<AppInformationModel> AppInformationModel::getAppInformations() {
    std::set<int> expired;
    for (const auto& campaign : CampaignInformationModel::getExpiredCampaign()) {
        expired.insert(campaign.appInformationId);
    }
    auto notices = findRows<AppInformationModel>(Category == CATEGORY_NUMBER_NORMAL).all();
    // A stable partition keeps the query's order inside both groups: of notices 1, 2, 3, 4 with 2
    // expired, the result is 1, 3, 4, 2.
    std::ranges::stable_partition(notices, [&](const AppInformation& notice) {
        return !expired.contains(notice.inforamtionId);
    });
    return notices;
}

std::optional<AppInformationModel> AppInformationModel::find(int informationId) {
    return findRows<AppInformationModel>(InforamtionId == informationId).first();
}

std::string AppInformationModel::getImportantText() {
    std::string text;
    for (const AppInformationModel& notice :
         findRows<AppInformationModel>(Category == int{CATEGORY_NUMBER_SERIOUS}).all()) {
        // The separator depends on the text so far, so empty descriptions at the start add no
        // blank lines. "A" and "B" give "A", a blank line and "B".
        text += (text.empty() ? "" : "\n\n") + notice.description.value();
    }
    return text;
}

// Campaigns ask this to drop popups whose notice is gone.
bool AppInformationModel::isAppInformationExist(int informationId) {
    return findRows<AppInformation>(InforamtionId == informationId).isExist();
}

bool AppInformationModel::isAppInformationExistByEventId(int eventId) {
    return findRows<AppInformation>(EventId == eventId).isExist();
}

bool AppInformationModel::isAppInformationExistByEventFolderId(int folderId) {
    return findRows<AppInformation>(EventFolderId == folderId).isExist();
}

int AppInformationModel::findAppInfoIdByEventId(int eventId) {
    return firstIdOf(EventId, eventId);
}

int AppInformationModel::findAppInfoIdByEventFolderId(int folderId) {
    return firstIdOf(EventFolderId, folderId);
}
