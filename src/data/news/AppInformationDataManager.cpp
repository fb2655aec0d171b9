/*
 * Fetches the notices and campaign popups for the player, stores them in the database and then
 * downloads their pictures. syncAppInformations loads the lists and, on success, hands over to
 * downloadPictures, which reads the addresses back from the tables, so these must be filled first.
 * The login bonus and the support reward come in through their own save methods and wait in
 * optionals.
 */
#include "data/news/AppInformationDataManager.h"

#include "data/notification/UtilityForLocalPush.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "db/models/Rows.h"
#include "db/models/user/AppInformationModel.h"
#include "db/models/user/CampaignInformationModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/json/ServerObject.h"
#include "net/http/PagedCall.h"
#include "resources/TinyResourceController.h"

// Defined here because the header only declares TinyResourceController, and the unique_ptr needs
// the complete type to destroy it.
AppInformationDataManager::AppInformationDataManager() = default;
AppInformationDataManager::~AppInformationDataManager() = default;

AppInformationDataManager& AppInformationDataManager::getInstance() {
    // Never destroyed: its download belongs to the requests, which may end first.
    static auto& instance = *new AppInformationDataManager;
    return instance;
}

void AppInformationDataManager::empty() {
    m_pictures.reset();
    loginBonus.reset();
    questSupportInfo.reset();
    // Notices have to be fetched before they can be shown, so this one starts false and the sync
    // raises it; the others start true.
    appInformationPending = false;
    campaignPending = errandPopupPending = newErrandsPending = hideoutPopupPending =
        unreadMailPending = true;
}

void AppInformationDataManager::syncAppInformations(RZHttpAgent& agent, AsyncCallback done,
                                                    int batchTag) {
    if (batchTag == 0) {
        // The picture step calls this wrapped done as well, so the wrapping covers the pictures
        // and not just the lists.
        done = inOneBracket(agent, std::move(done));
    }
    const auto end = [this](const std::vector<JsonTree>& pages) {
        for (const JsonTree& page : pages) {
            CampaignInformationModel::syncCampaignInformaiton(ServerObject(page).member("popups"),
                                                              Clock::wallSeconds());
        }
        appInformationPending = true;
    };
    // The old notices are deleted by a handler of the call, so they stay in the table until
    // callPages gets to it.
    callPages(agent, {"/app_informations.json", "app_informations", batchTag},
              {[] { litesql::deleteFrom<AppInformationModel>(); },
               AppInformationModel::insertFromJson, end},
              [this, done = std::move(done), batchTag](RZHttpAgent& same, ASYNC_RESULT result) {
                  if (result == ASYNC_RESULT_SUCCESS) {
                      downloadPictures(same, done, batchTag);
                  } else {
                      done(same, result);
                  }
              });
}

void AppInformationDataManager::downloadPictures(RZHttpAgent& agent, AsyncCallback done,
                                                 int batchTag) {
    m_pictures = std::make_unique<TinyResourceController>();
    m_pictures->attachCacheDirectry(KorvelCommon::m_appinfo_cache_dir);
    for (const auto& notice : findRows<AppInformationModel>().all()) {
        m_pictures->requireResource(notice.resourceuri);
    }
    for (const auto& campaign : findRows<CampaignInformationModel>().all()) {
        m_pictures->requireResource(campaign.resourceuri);
    }
    const auto end = [this, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        // Moving the controller into a local empties the member before done runs and keeps the
        // controller alive until done returns. So done may start another sync, which assigns
        // m_pictures, without destroying this controller while its callback is running.
        const auto kept = std::move(m_pictures);
        done(same, result);
    };
    if (!m_pictures->needUpdateResources()) {
        end(agent, ASYNC_RESULT_SUCCESS);
    } else if (batchTag == 0) {
        m_pictures->updateResources(agent, end);
    } else {
        m_pictures->updateResourcesForMulti(agent, batchTag, end);
    }
}

void AppInformationDataManager::saveLoginBonus(yajl_val reply) {
    const ServerObject bonus(reply);
    const LoginBonusInformation news{
        .totalLogin = static_cast<int>(bonus.integer("total_login")),
        .increaseMoney = bonus.integer("increase_money"),
        .increaseFellowshipPoint = static_cast<int>(bonus.integer("increase_fellowship_point")),
        .increaseJewel = static_cast<int>(bonus.integer("increase_jewel"))};
    if (news.increaseMoney <= 0 && news.increaseFellowshipPoint <= 0 && news.increaseJewel <= 0) {
        return;
    }
    loginBonus = news;
    UserDataManager& user = UserDataManager::getInstance();
    if (news.totalLogin == 2 && user.createUserData().isTutorialCleared()) {
        UtilityForLocalPush::cancelComeback();
    }
    // The increase only decides whether to save; what is stored is the new total. An increase of
    // 100 with a current total of 5100 stores 5100.
    if (news.increaseFellowshipPoint > 0) {
        UserCurrencies::saveFriendPoint(
            static_cast<int>(bonus.integer("current_fellowship_point")));
    }
    if (news.increaseMoney > 0) {
        UserCurrencies::saveCoin(bonus.integer("current_money_point"));
    }
}

void AppInformationDataManager::saveQuestSupportInfo(yajl_val reply) {
    const ServerObject support(reply);
    const auto number = [&support](const char* name) {
        return static_cast<int>(support.integer(name));
    };
    // Counts without points are not kept: 3 fellows and 0 points leave questSupportInfo as it was.
    if (number("increase_fellowship_point") <= 0) {
        return;
    }
    questSupportInfo = {number("support_fellow_count"), number("support_adventurer_count"),
                        number("increase_fellowship_point")};
    UserCurrencies::saveFriendPoint(number("current_fellowship_point"));
}
