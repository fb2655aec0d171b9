#pragma once

class UserDataObject;

// Reminders that the phone shows while the game is not running. At night they wait for the morning.
class UtilityForLocalPush {
public:
    // When the stamina for the board game will be full; replaces the one that was planned.
    static void setMapGameStaminaRecover(const UserDataObject& user);

    static void cancelLocalPush(const char* key);
    static void cancelAllLocalPush();
};
