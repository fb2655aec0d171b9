/*
 * Remembers which explanations of the trail the player has seen, and answers questions about its
 * lesson. The flags lie together in one stored JSON object, which wasShown reads and setShown
 * writes anew as a whole. isInLesson is not stored with them: it is set from outside, and empty
 * puts it back to false.
 */
#include "data/trail/TrailGuides.h"

#include "data/trail/TrailTop.h"
#include "data/user/UserDataManager.h"
#include "db/models/StoredValue.h"
#include "db/models/master/home/MstUnlockLevelModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::JsonMember;

namespace {

constexpr StoredValue<std::string> kShown{"trail_showed_guide", {}, Store::Main};

// By TrailGuide.
constexpr const char* kNames[] = {"force_transition_trail_popup",
                                  "start_beginner_tutorial_popup",
                                  "trail_tutorial_help",
                                  "trail_top_guide",
                                  "grid_treasure",
                                  "grid_favorite",
                                  "grid_tap_battle",
                                  "grid_zurovez_eraro_battle",
                                  "grid_chara_event",
                                  "grid_bonus_event",
                                  "grid_boss",
                                  "trail_map_in",
                                  "trail_map_clear",
                                  "trail_map_battle_lose"};

// The value of the enum is the index, so a new guide needs its name at the same position. The
// names are also the keys in the stored object: under a changed name an old flag is no longer
// found.
constexpr const char* nameOf(TrailGuide guide) {
    return kNames[static_cast<int>(guide)];
}

bool isTrailOpen() {
    return MstUnlockLevelModel::isUnlockLevelOver(
        MstUnlockLevelModel::UNLOCK_CATEGORY(1),
        UserDataManager::getInstance().createUserData().getRank());
}

}  // namespace

TrailGuides& TrailGuides::getInstance() {
    static TrailGuides guides;
    return guides;
}

bool TrailGuides::wasShown(TrailGuide guide) const {
    return ServerObject(JsonTree(kShown())).flag(nameOf(guide));
}

void TrailGuides::setShown(TrailGuide guide, bool isShown) {
    const JsonTree before(kShown());
    std::vector<JsonMember> flags;
    for (const char* name : kNames) {
        // Both pointers come from kNames, so comparing the addresses is enough to find the guide.
        // The other flags are copied from the old object, since the new one replaces it. A member
        // that is not in kNames is dropped by this.
        flags.emplace_back(name, name == nameOf(guide) ? isShown : ServerObject(before).flag(name));
    }
    kShown.set(rizud::alt_json::jsonObject(flags));
}

bool TrailGuides::isAtLessonsTop() const {
    const auto event = isInLesson ? TrailTop::getInstance().findEvent() : std::nullopt;
    return event && event->trailEventType == "TrailEvent::Tutorial";
}

bool TrailGuides::needsWayToTrail() const {
    return isInLesson && !wasShown(TrailGuide::WayToTrail) && isTrailOpen();
}
