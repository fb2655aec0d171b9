#pragma once

#include <yajl/yajl_tree.h>

#include <memory>
#include <optional>

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

class TinyResourceController;

// What a login tells the player: the operators' notices, with their pictures, and what he got since
// the last time. It stays until a screen has shown it.
class AppInformationDataManager final : private AccountCache {
public:
    struct LoginBonusInformation {
        int totalLogin = 0;  // days
        int64_t increaseMoney = 0;
        int increaseFellowshipPoint = 0;
        int increaseJewel = 0;
    };
    // How often others fought with the player's captain, and what he got for that.
    struct QuestSupportInformation {
        int supportFellowCount = 0;
        int supportAdventurerCount = 0;
        int increaseFellowshipPoint = 0;
    };

    static AppInformationDataManager& getInstance();
    ~AppInformationDataManager();

    void syncAppInformations(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
    void saveLoginBonus(yajl_val reply);
    void saveQuestSupportInfo(yajl_val reply);

    std::optional<LoginBonusInformation> loginBonus;
    std::optional<QuestSupportInformation> questSupportInfo;

    // What is still to be shown once after a login.
    bool appInformationPending = false;
    bool campaignPending = true;
    bool errandPopupPending = true;
    bool newErrandsPending = true;  // home looks for them once
    bool hideoutPopupPending = true;
    bool unreadMailPending = true;

private:
    AppInformationDataManager();
    void empty() override;
    void downloadPictures(RZHttpAgent& agent, AsyncCallback done, int batchTag);

    std::unique_ptr<TinyResourceController> m_pictures;  // while they are fetched
};
