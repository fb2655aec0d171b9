#include "db/models/user/SettingAchievementModel.h"

#include "framework/core/KorvelCommon.h"
#include "litesql/DataSource.h"

static void reset(SettingAchievementModel& model) {
    model.achievementFront = KorvelCommon::m_achievement_front_default;
    model.achievementBack = KorvelCommon::m_achievement_back_default;
    model.achievementConjunction = KorvelCommon::m_achievement_conjunction_default;
    model.update();
}

SettingAchievementModel SettingAchievementModel::getSetting() {
    if (auto model = litesql::select<SettingAchievementModel>().first()) {
        return std::move(*model);
    }
    SettingAchievementModel model;
    reset(model);
    return model;
}

void SettingAchievementModel::resetSetting() {
    auto model = litesql::select<SettingAchievementModel>().firstOrNew();
    reset(model);
}
