#include "data/notification/UtilityForLocalPush.h"

#include "data/user/UserDataObject.h"
#include "db/models/user/UserConfigModel.h"
#include "framework/core/LTDateTime.h"
#include "framework/platform/LTNotificationManager.h"
#include "text/common.h"

using lussetBase::util::LTDateTime;
using Notification::LTNotificationManager;

namespace {

constexpr const char* kMapGameStamina = "mapgame-stamina-recover";
constexpr const char* kKeys[] = {
    "2days-comeback",           kMapGameStamina,
    "mapgame-auto-voyage-done", "mapgame-auto-voyage-not-complete",
    "miningisland_jewel",       "limited_gasha_medal_expiration_notice",
};
constexpr int kMorning = 7;

int64_t afterTheNight(int64_t time) {
    const LTDateTime planned(time);
    return planned.hour() >= kMorning
               ? time
               : LTDateTime(planned.year(), planned.month(), planned.day(), kMorning, 0, 0)
                     .timeStamp();
}

}  // namespace

void UtilityForLocalPush::setMapGameStaminaRecover(const UserDataObject& user) {
    if (!UserConfigModel::loadSetting("user_config_localpush", true)) {
        return;
    }
    cancelLocalPush(kMapGameStamina);
    const Stamina stamina = user.getMapStamina();
    if (!stamina.isMax() && stamina.interval > 0) {
        const int64_t wait = (stamina.maximum - stamina.current()) * stamina.interval;
        LTNotificationManager::getInstance()->registLocalNotification(
            afterTheNight(LTDateTime().timeStamp() + wait), kMapGameStamina,
            rzresource::common::LOCALPUSH_MAPGAME_STAMINA_RECOVER_ANDROID.get(), nullptr, nullptr,
            0);
    }
}

void UtilityForLocalPush::cancelLocalPush(const char* key) {
    LTNotificationManager::getInstance()->cancelLocalNotification(key);
}

void UtilityForLocalPush::cancelAllLocalPush() {
    for (const char* const key : kKeys) {
        cancelLocalPush(key);
    }
}
