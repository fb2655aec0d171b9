#pragma once

#include "db/user/SettingAchievement.h"

// The title that the player shows, made of two achievements and a word between them.
class SettingAchievementModel : public korveldb::SettingAchievement {
public:
    using SettingAchievement::SettingAchievement;

    static SettingAchievementModel getSetting();
    static void resetSetting();
};
