#pragma once

#include "db/user/SettingAchievement.h"

// The title that the player shows, made of two achievements and a word between them.
class SettingAchievementModel : public korveldb::SettingAchievement {
public:
    using SettingAchievement::SettingAchievement;

    // The first choice of a newcomer as long as nothing was chosen here.
    static SettingAchievementModel getSetting();
    static bool isChosen();
    static void resetSetting();
};
