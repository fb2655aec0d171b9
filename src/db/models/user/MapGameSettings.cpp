/*
 * Remembers on the device what the player has seen of the board game: the event notice, the
 * exchange period and the tutorials. Each fact is a StoredValue, which is read by calling it and
 * written with set(). For the notice, checkDisplayEventPop() is asked first and
 * setDisplayedEventPop() records what was shown.
 */
#include "db/models/user/MapGameSettings.h"

#include "db/models/user/TutorialContentLockUtility.h"
#include "framework/core/UtilityForDateTime.h"

namespace {

constexpr StoredValue<int> kShownEvent("map_game_display_pop_event_id", -1);
const StoredValue<std::string> kShownDay("map_game_display_pop_day");
constexpr StoredValue<bool> kIsTurnedOff("map_game_display_pop_disable");
constexpr const char* kSeenExchange = "map_game_update_exchange";

// Ordered like TUTORIAL_FLAG, which starts at 1, so flag n is found at index n - 1:
// TUTORIAL_FLAG_BOSS is 5 and uses entry 4.
constexpr StoredValue<bool> kTutorials[] = {StoredValue<bool>("map_game_tutorial_top"),
                                            StoredValue<bool>("map_game_tutorial_ranking"),
                                            StoredValue<bool>("map_game_tutorial_totalpoint"),
                                            StoredValue<bool>("map_game_tutorial_map"),
                                            StoredValue<bool>("map_game_tutorial_bossbattle", true),
                                            StoredValue<bool>("map_game_tutorial_encounter", true),
                                            StoredValue<bool>("map_game_tutorial_exchange", true)};

}  // namespace

void MapGameSettings::setCurrentEvent(int eventId, int leagueId) {
    // Despite its name this is a stored value, not a function that returns one.
    getCurrentEventId.set(eventId);
    getCurrentLeagueId.set(leagueId);
}

bool MapGameSettings::checkDisplayEventPop(int eventId, const std::string& limitDay) {
    using Lock = TutorialContentLockUtility;
    if (!Lock::isUnlockContentCategory(MstUnlockLevelModel::UNLOCK_CATEGORY_MAP_GAME)) {
        return false;
    }
    // Another event forgets the day and the player's refusal of the previous one. The event id
    // itself is recorded only by setDisplayedEventPop(), so a refusal made before that call is
    // undone by the next check.
    if (eventId != kShownEvent()) {
        kIsTurnedOff.set(false);
        kShownDay.set("");
    }
    // Without a limit day the answer depends only on whether a shown day is on record; the
    // player's refusal isn't consulted.
    if (limitDay.empty()) {
        return !kShownDay().empty();
    }
    // A prefix is enough, so a recorded "day2 10:00" counts as shown for the limit day "day2".
    return !kIsTurnedOff() && !kShownDay().starts_with(limitDay);
}

void MapGameSettings::setDisplayedEventPop(int eventId, const std::string& limitDay) {
    kShownEvent.set(eventId);
    kShownDay.set(limitDay);
}

void MapGameSettings::setDisableEventPop() {
    kIsTurnedOff.set(true);
}

bool MapGameSettings::isExchangeListUpdate(int64_t periodStart) {
    // Before the first visit the stored value is the unset time, so a real period start counts as
    // an update.
    return StoredValue<int64_t>(kSeenExchange, UtilityForDateTime::getUnsetTime())() != periodStart;
}

void MapGameSettings::updateExchangeList(int64_t periodStart) {
    StoredValue<int64_t>(kSeenExchange).set(periodStart);
}

bool MapGameSettings::isTutorialFlag(TUTORIAL_FLAG flag) {
    // The range is checked before the table is indexed. TUTORIAL_FLAG_ALL lies outside it and
    // gives false.
    return flag >= TUTORIAL_FLAG_TOP && flag <= TUTORIAL_FLAG_EXCHANGE && kTutorials[flag - 1]();
}

bool MapGameSettings::takeTutorial(TUTORIAL_FLAG flag) {
    // Read before it is cleared, so the first call returns true and the next one false until the
    // flag is set again.
    const bool isDue = isTutorialFlag(flag);
    if (isDue) {
        setTutorialFlag(flag, false);
    }
    return isDue;
}

void MapGameSettings::setTutorialFlag(TUTORIAL_FLAG flag, bool isDue) {
    // TUTORIAL_FLAG_ALL writes all entries, a single flag only its own, and a value outside the
    // enum changes nothing.
    for (int i = TUTORIAL_FLAG_TOP; i <= TUTORIAL_FLAG_EXCHANGE; ++i) {
        if (i == flag || flag == TUTORIAL_FLAG_ALL) {
            kTutorials[i - 1].set(isDue);
        }
    }
}
