#include "ui/options/OptionSwitches.h"

#include "data/user/UserDataManager.h"
#include "db/models/RZAppConfig.h"
#include "db/models/user/UserConfigModel.h"
#include "text/option.h"
#include "ui/layout/option.h"

namespace {

struct Setting {
    const char* key;
    const char* oldKey;
    bool fallback;
    std::string caption;
};

Setting settingOf(OptionSwitch which) {
    using namespace rzresource::option;
    switch (which) {
    case OptionSwitch::SkillMoviesOnceADay:
        return {"user_config_skill_movie_once_a_day", "skill_movie_once_a_day", false,
                SKILL_MOVIE_ONCE_A_DAY};
    case OptionSwitch::ActionSkillMoviesOnceADay:
        return {"user_config_movie_action_skill_movie_once_a_day",
                "movie_action_skill_movie_once_a_day", false, MOVIE_ACTION_SKILL_ONCE_A_DAY};
    case OptionSwitch::ActionSkillsJudgeThemselves:
        return {"user_config_tap_skip_movie_action_skill", "tap_skip_movie_action_skill", false,
                MOVIE_ACTION_SKILL_TAP_SKIP};
    case OptionSwitch::ActionOrder:
        return {"user_config_action_order", "action_order", false, ACTION_ORDER};
    case OptionSwitch::SkillGauges:
        return {"user_config_skill_gauge_bar", "skill_gauge_bar", false, SKILL_GAUGE_BAR};
    default: return {"user_config_support_effect", "support_effect", true, SUPPORT_EFFECT};
    }
}

bool isOffered(OptionSwitch which) {
    const RZAppConfig& config = RZAppConfig::getInstance();
    return which == OptionSwitch::SkillMoviesOnceADay ? config.enableOptionSkillMovieOnceADay
           : which == OptionSwitch::ActionSkillMoviesOnceADay
               ? config.enableOptionMovieActionSkillMovieOnceADay
               : true;
}

// Who switches back sees today's movies again.
void forgetMovies(OptionSwitch which) {
    UserDataManager& user = UserDataManager::getInstance();
    if (which == OptionSwitch::SkillMoviesOnceADay) {
        user.clearDisableMovieSkillId();
    } else if (which == OptionSwitch::ActionSkillMoviesOnceADay) {
        user.clearDisableMovieActionSkillSkillId();
    }
}

}  // namespace

TwoButtonRow::Look getOptionLook(float width, int priority) {
    return {.width = width,
            .priority = priority,
            .pattern = FontCodes::FONT_PATTERN_12,
            .firstShift = rzlayout::option::ON_BUTTON_OFFSET.getPoint().x};
}

TwoButtonRow* createOptionSwitch(OptionSwitch which, float width, int priority) {
    if (!isOffered(which)) {
        return nullptr;
    }
    const Setting setting = settingOf(which);
    const auto change = [which, key = setting.key](bool isOn) {
        UserConfigModel::writeSetting(key, isOn);
        if (!isOn) {
            forgetMovies(which);
        }
    };
    return TwoButtonRow::createOnOff(
        setting.caption,
        UserConfigModel::loadSetting(setting.key, setting.oldKey, setting.fallback), change,
        getOptionLook(width, priority));
}
