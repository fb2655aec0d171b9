/*
 * Reads and resets the player's title, falling back on the defaults of KorvelCommon when there is
 * no row. getSetting does not save those defaults, so asking for the title leaves isChosen false.
 */
#include "db/models/user/SettingAchievementModel.h"

#include "framework/core/KorvelCommon.h"
#include "litesql/DataSource.h"

static void setDefaults(SettingAchievementModel& model) {
    model.achievementFront = KorvelCommon::m_achievement_front_default;
    model.achievementBack = KorvelCommon::m_achievement_back_default;
    model.achievementConjunction = KorvelCommon::m_achievement_conjunction_default;
}

SettingAchievementModel SettingAchievementModel::getSetting() {
    if (auto model = litesql::select<SettingAchievementModel>().first()) {
        return std::move(*model);
    }
    SettingAchievementModel model;
    setDefaults(model);
    return model;
}

void SettingAchievementModel::resetSetting() {
    // An existing row is reused, so a reset overwrites the title instead of adding a second one.
    auto model = litesql::select<SettingAchievementModel>().firstOrNew();
    setDefaults(model);
    model.update();
}

bool SettingAchievementModel::isChosen() {
    return litesql::select<SettingAchievementModel>().first().has_value();
}
