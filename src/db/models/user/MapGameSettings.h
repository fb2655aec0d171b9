#pragma once

#include <string>

#include "db/models/StoredValue.h"

// Small facts about the board-game event that the device remembers.
class MapGameSettings {
public:
    // Of the event that was last entered; -1 before.
    static constexpr StoredValue<int> getCurrentEventId{"map_game_event_id_key", -1};
    static constexpr StoredValue<int> getCurrentLeagueId{"map_game_league_id_key", -1};
    static void setCurrentEvent(int eventId, int leagueId);

    static constexpr StoredValue<bool> isBoostListUpdate{"map_game_boost_list_update"};
    static constexpr StoredUpdate<bool> setBoostListUpdateFlag{isBoostListUpdate};

    // The result of an automatic voyage is being shown.
    static constexpr StoredValue<bool> isDoingAutoVoyageDoneAnim{
        "map_game_doing_auto_voyage_done_anim"};
    static constexpr StoredUpdate<bool> setDoingAutoVoyageDoneAnim{isDoingAutoVoyageDoneAnim};

    // The notice of an event is due once for each of its limit days, until the player turns it off.
    // Whoever has not unlocked the board game gets none.
    static bool checkDisplayEventPop(int eventId, const std::string& limitDay);
    static void setDisplayedEventPop(int eventId, const std::string& limitDay);
    static void setDisableEventPop();

    // Whether the exchange shows another period than the player has seen; by the period's start.
    static bool isExchangeListUpdate(int64_t periodStart);
    static void updateExchangeList(int64_t periodStart);

    // Tutorials that can be due. Those for boss, encounter and exchange are until they were shown.
    enum TUTORIAL_FLAG {
        TUTORIAL_FLAG_TOP = 1,
        TUTORIAL_FLAG_RANKING,
        TUTORIAL_FLAG_TOTALPOINT,
        TUTORIAL_FLAG_MAP,
        TUTORIAL_FLAG_BOSS,
        TUTORIAL_FLAG_ENCOUNTER,
        TUTORIAL_FLAG_EXCHANGE,
        TUTORIAL_FLAG_ALL,
    };
    static bool isTutorialFlag(TUTORIAL_FLAG flag);
    static void setTutorialFlag(TUTORIAL_FLAG flag, bool isDue);
    // Whether one is due; from then on it isn't.
    static bool takeTutorial(TUTORIAL_FLAG flag);
};
