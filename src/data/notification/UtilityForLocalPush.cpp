/*
 * Plans and cancels the reminders that the phone shows, each kind under a fixed key. Apart from
 * the comeback invitation, planning first checks the player's option and cancels the older
 * reminder of that key. Then a time in seconds is worked out, for some kinds shifted to a fitting
 * hour, and plan registers it with the platform.
 */
#include "data/notification/UtilityForLocalPush.h"

#include <algorithm>
#include <set>

#include "data/user/UserDataObject.h"
#include "db/models/user/PlayerOptions.h"
#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "framework/platform/LTNotificationManager.h"
#include "text/common.h"
#include "text/mining_island.h"
#include "text/tutorial.h"

using lussetBase::util::LTDateTime;
using Notification::LTNotificationManager;
using namespace rzresource::common;

namespace {

// The key is what ties a planned reminder to its cancel, so changing a text here leaves reminders
// planned under the old one out of reach.
constexpr const char* kComeback = "2days-comeback";
constexpr const char* kMapGameStamina = "mapgame-stamina-recover";
constexpr const char* kVoyageDone = "mapgame-auto-voyage-done";
constexpr const char* kVoyageNotComplete = "mapgame-auto-voyage-not-complete";
constexpr const char* kIslandJewels = "miningisland_jewel";
constexpr const char* kMedals = "limited_gasha_medal_expiration_notice";
// cancelAllLocalPush goes by this list; a new key has to be added here too.
constexpr const char* kKeys[] = {
    kComeback, kMapGameStamina, kVoyageDone, kVoyageNotComplete, kIslandJewels, kMedals,
};

constexpr int kMorning = 7;
constexpr int kNoon = 12;
constexpr int kEvening = 19;
constexpr int64_t kDay = 24 * 60 * 60;

bool isWanted() {
    return PlayerOptions::areNotificationsOn();
}

int64_t atHour(int64_t day, int hour) {
    const LTDateTime date(day);
    return LTDateTime(date.year(), date.month(), date.day(), hour, 0, 0).timeStamp();
}

// Only the hours from midnight to seven are moved: 03:00 becomes 07:00 of the same day, while
// 23:30 stays.
int64_t afterTheNight(int64_t time) {
    return std::max(time, atHour(time, kMorning));
}

void plan(const char* key, int64_t time, const rzresource::Resource& text) {
    LTNotificationManager::getInstance()->registLocalNotification(time, key, text.get(), nullptr,
                                                                  nullptr, 0);
}

}  // namespace

void UtilityForLocalPush::setMapGameStaminaRecover(const UserDataObject& user) {
    if (!isWanted()) {
        return;
    }
    cancelLocalPush(kMapGameStamina);
    const Stamina stamina = user.getMapStamina();
    // Full stamina, or an interval that gives no time, leaves the old reminder cancelled and plans
    // none. With 70 of 100 and an interval of 180, the wait is 30 * 180 = 5400 seconds.
    if (!stamina.isMax() && stamina.interval > 0) {
        const int64_t wait = (stamina.maximum - stamina.current()) * stamina.interval;
        plan(kMapGameStamina, afterTheNight(Clock::wallSeconds() + wait),
             LOCALPUSH_MAPGAME_STAMINA_RECOVER_ANDROID);
    }
}

void UtilityForLocalPush::reserveMapGameAutoVoyageDone(int64_t voyageEnd, int64_t eventEnd) {
    constexpr int64_t kHalfAnHour = 30 * 60;
    if (!isWanted()) {
        return;
    }
    cancelMapGameAutoVoyageDone();
    if (voyageEnd < eventEnd) {
        const int64_t time = afterTheNight(voyageEnd);
        plan(kVoyageDone, time,
             time == voyageEnd ? LOCALPUSH_MAPGAME_AUTO_VOYAGE_DONE_NORMAL
                               : LOCALPUSH_MAPGAME_AUTO_VOYAGE_DONE_MIDNIGHT);
    }
    if (Clock::wallSeconds() < eventEnd - kHalfAnHour) {
        plan(kVoyageNotComplete, eventEnd - kHalfAnHour,
             LOCALPUSH_MAPGAME_AUTO_VOYAGE_NOT_COMPLETE_MSG);
    }
}

void UtilityForLocalPush::cancelMapGameAutoVoyageDone() {
    cancelLocalPush(kVoyageDone);
    cancelLocalPush(kVoyageNotComplete);
}

void UtilityForLocalPush::reserveLimitedGashaMedalExpirationNotice(
    const std::vector<int64_t>& expiries) {
    if (!isWanted()) {
        return;
    }
    cancelLocalPush(kMedals);
    const bool isJapanese = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
    std::set<int64_t> times;
    for (const int64_t expiry : expiries) {
        const int64_t time = atHour(expiry - kDay, isJapanese ? kNoon : kEvening);
        // Medals that expire on the same day share a reminder: expiries at 10:00 and 23:00 on the
        // 10th both give noon on the 9th in Japanese, and the set lets only the first through.
        // Times already past are skipped.
        if (time >= Clock::wallSeconds() && times.insert(time).second) {
            plan(kMedals, time, LOCALPUSH_LIMITED_GASHA_MEDAL_EXPIRATION_NOTICE_MSG);
        }
    }
}

void UtilityForLocalPush::setIslandJewels(int64_t seconds) {
    if (!isWanted()) {
        return;
    }
    cancelLocalPush(kIslandJewels);
    // Zero or less only takes the old reminder away.
    if (seconds > 0) {
        plan(kIslandJewels, Clock::wallSeconds() + seconds,
             rzresource::mining_island::NOTIFICATION_JEWEL);
    }
}

void UtilityForLocalPush::set2DaysComeback() {
    // Until five in the morning the evening before counts.
    constexpr int64_t kNight = 5 * 60 * 60;
    // At 02:00 on the 6th, five hours less is the 5th and a day more the 6th, so it comes at 19:00
    // the same day; at 10:00 on the 6th it comes on the 7th.
    plan(kComeback, atHour(Clock::wallSeconds() - kNight + kDay, kEvening),
         rzresource::tutorial::LOCALPUSH_2DAYS_COMEBACK_ANDROID);
}

void UtilityForLocalPush::cancelComeback() {
    cancelLocalPush(kComeback);
}

void UtilityForLocalPush::cancelLocalPush(const char* key) {
    LTNotificationManager::getInstance()->cancelLocalNotification(key);
}

void UtilityForLocalPush::cancelAllLocalPush() {
    for (const char* const key : kKeys) {
        cancelLocalPush(key);
    }
}
