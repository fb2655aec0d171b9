#pragma once

#include <cstdint>
#include <vector>

class UserDataObject;

// Reminders that the phone shows while the game is not running. At night they wait for the morning.
class UtilityForLocalPush {
public:
    // When the stamina for the board game will be full; replaces the one that was planned.
    static void setMapGameStaminaRecover(const UserDataObject& user);

    // When an automatic voyage ends in its event, and before the event ends without it.
    static void reserveMapGameAutoVoyageDone(int64_t voyageEnd, int64_t eventEnd);
    static void cancelMapGameAutoVoyageDone();
    // On the day before medals for gachas expire; these are their times.
    static void reserveLimitedGashaMedalExpirationNotice(const std::vector<int64_t>& expiries);
    // When the island has jewels again, in so many seconds; replaces the one that was planned.
    static void setIslandJewels(int64_t seconds);
    // An invitation for tomorrow evening, after the tutorial.
    static void set2DaysComeback();
    // The player has come back.
    static void cancelComeback();

    static void cancelLocalPush(const char* key);
    static void cancelAllLocalPush();
};
