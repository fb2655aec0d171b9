/*
 * Decides from the stored event and the history of cleared maps which lessons and which opening
 * the player gets; once remember has stored an event, neither lessons nor that event's opening
 * come up again.
 */
#include "data/boardgame/BoardVisits.h"

#include "data/boardgame/MapGameEventDataManager.h"
#include "db/models/user/MapGameSettings.h"
#include "db/models/user/UserMapGameLibraryModel.h"

using Settings = MapGameSettings;

void BoardVisits::prepareLessons() {
    if (Settings::getCurrentEventId() > 0) {
        return;
    }
    constexpr int kAnyEvent = -1;
    // Since then bosses are met as they are now.
    constexpr int kFirstWithBosses = 7;
    // Without any cleared map every lesson is due. With some, ranking and total points are taught
    // anyway, and the two boss lessons depend on whether the history reaches event 7.
    if (!UserMapGameLibraryModel::hasUserMapGameClearHistory(kAnyEvent)) {
        Settings::setTutorialFlag(Settings::TUTORIAL_FLAG_ALL, true);
        return;
    }
    const bool isNewToBosses =
        !UserMapGameLibraryModel::hasUserMapGameClearHistory(kFirstWithBosses);
    Settings::setTutorialFlag(Settings::TUTORIAL_FLAG_RANKING, true);
    Settings::setTutorialFlag(Settings::TUTORIAL_FLAG_TOTALPOINT, true);
    Settings::setTutorialFlag(Settings::TUTORIAL_FLAG_BOSS, isNewToBosses);
    Settings::setTutorialFlag(Settings::TUTORIAL_FLAG_ENCOUNTER, isNewToBosses);
}

bool BoardVisits::isOpeningDue() {
    const auto& event = MapGameEventDataManager::getInstance();
    return event.isEventActive() && event.getCurrentTreasurePoint() == 0 &&
           event.getEventId() != Settings::getCurrentEventId();
}

void BoardVisits::remember() {
    const auto& event = MapGameEventDataManager::getInstance();
    // Both ids must be above zero; otherwise what was stored before stays, and the opening can
    // still be due.
    if (event.getEventId() > 0 && event.getMapGameEventUserLeagueId() > 0) {
        Settings::setCurrentEvent(event.getEventId(), event.getMapGameEventUserLeagueId());
    }
}
