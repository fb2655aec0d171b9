/*
 * Builds the on/off rows for battle options. createOptionSwitch first asks the app's configuration
 * whether the option is offered, then pairs the stored PlayerOption with its caption. The row
 * starts at the option's present value and writes each new one straight back. Turning off one of
 * the two once-a-day options also clears the matching record in UserDataManager.
 */
#include "ui/options/OptionSwitches.h"

#include "data/user/UserDataManager.h"
#include "db/models/RZAppConfig.h"
#include "db/models/user/PlayerOptions.h"
#include "text/option.h"
#include "ui/layout/option.h"

namespace {

struct Setting {
    // A reference, so that the row's callback writes the option itself and not a copy.
    const PlayerOption& option;
    std::string caption;
};

Setting settingOf(OptionSwitch which) {
    using namespace PlayerOptions;
    using namespace rzresource::option;
    switch (which) {
    case OptionSwitch::SkillMoviesOnceADay: return {areSkillMoviesDaily, SKILL_MOVIE_ONCE_A_DAY};
    case OptionSwitch::ActionSkillMoviesOnceADay:
        return {areActionSkillMoviesDaily, MOVIE_ACTION_SKILL_ONCE_A_DAY};
    case OptionSwitch::ActionSkillsJudgeThemselves:
        return {doActionSkillsJudgeThemselves, MOVIE_ACTION_SKILL_TAP_SKIP};
    case OptionSwitch::ActionOrder: return {isActionOrderShown, ACTION_ORDER};
    case OptionSwitch::SkillGauges: return {areSkillGaugesShown, SKILL_GAUGE_BAR};
    // Stands for SupportEffects. A new OptionSwitch without a case of its own would end up here
    // too and change the wrong option.
    default: return {areSupportersShown, SUPPORT_EFFECT};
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
    // The callback outlives this function and so the local setting. Capturing setting.option by
    // reference binds to the PlayerOption behind it, which stays, and not to the member of the
    // local.
    const auto change = [which, &option = setting.option](bool isOn) {
        option.set(isOn);
        if (!isOn) {
            forgetMovies(which);
        }
    };
    return TwoButtonRow::createOnOff(setting.caption, setting.option(), change,
                                     getOptionLook(width, priority));
}
