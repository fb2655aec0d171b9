/*
 * Counts four kinds of progress in stored values and reports each one when its count crosses a
 * threshold. Both entry points check first whether the account is still being counted, then read
 * the stored count and leave comparing and storing to save(). One adds to the count, the other
 * keeps the highest value.
 */
#include "data/user/RZAdTrackingCountManager.h"

#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/StoredValue.h"
#include "framework/core/Clock.h"
#include "framework/core/RZSecret.h"
#include "framework/platform/Attribution.h"
#include "framework/platform/FirebaseAnalytics.h"

namespace {

constexpr int64_t kWeek = 7 * 86400;

struct Milestone {
    const char* name;  // also of the stored count
    const char* tokenName;
    int threshold;
};

// AD_TRACKING_COUNT_TYPE is the index into this table, so the order of the rows must follow the
// enum.
constexpr Milestone kMilestones[] = {
    {"beginner_execute_gasha_57", "m_attribution_gasha_event_token", 57},
    {"beginner_reinforce_8", "m_attribution_reinforce_event_token", 8},
    {"beginner_level_12", "m_attribution_level_event_token", 12},
    {"beginner_play_quest_4", "m_attribution_quest_event_token", 4},
};

bool isCounting() {
    const int64_t created = UserDataManager::getInstance().getUserCreatedAt();
    // An account whose time of creation isn't known, 0, is not counted. The last second of the
    // week still is.
    return !TutorialProgress::isInTutorial() && created > 0 &&
           Clock::wallSeconds() <= created + kWeek;
}

void save(const Milestone& milestone, int64_t before, int64_t count) {
    // Only the step over the threshold reports: for 57, going from 55 to 58 does, going on from 58
    // to 60 doesn't. This relies on the stored count never being lowered.
    if (before < milestone.threshold && count >= milestone.threshold) {
        Attribution::trackEvent(RZSecret::text(milestone.tokenName));
        FirebaseAnalytics::sharedInstance()->logEvent(milestone.name);
    }
    StoredValue<int64_t>(milestone.name).set(count);
}

}  // namespace

void RZAdTrackingCountManager::addCountAndCheckAchievement(AD_TRACKING_COUNT_TYPE type, int add) {
    if (isCounting()) {
        const int64_t count = StoredValue<int64_t>(kMilestones[type].name)();
        save(kMilestones[type], count, count + add);
    }
}

void RZAdTrackingCountManager::checkAchievement(AD_TRACKING_COUNT_TYPE type, int value) {
    if (isCounting()) {
        const int64_t highest = StoredValue<int64_t>(kMilestones[type].name)();
        // A value that is not higher is dropped, so the stored one remains a maximum: after 13, a
        // 12 changes nothing.
        if (highest < value) {
            save(kMilestones[type], highest, value);
        }
    }
}
