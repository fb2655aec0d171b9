#include "battle/presentations/movie/MovieScreen.h"

#include <cstdlib>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/presentations/SkillFiles.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserConfigModel.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {
namespace {

std::string movieOf(const Actor& user) {
    return user.skillFileKey() + "_skill_movie.usm";
}

int numberOf(const Actor& user) {
    return std::atoi(user.skillFileKey().c_str());
}

}  // namespace

MovieScreen::MovieScreen(BattleRun& run, const engine::Ref<SkillMovie>& movie)
    : BaseScreenElement(run), m_movie(movie), m_wait(run.waits->hold(Wait::Story)) {
    place(m_movie, ScreenDepth::Story);
}

void MovieScreen::tick() {
    if (m_movie->hasEnded()) {
        end();
    }
}

engine::Ref<SkillMovie> showMovie(BattleRun& run, const Actor& user) {
    const bool isEnemy = user.team == Team::Enemies;
    const Skill& skill = isEnemy ? user.actSkill : user.skill;
    UserDataManager& player = UserDataManager::getInstance();
    const int number = numberOf(user);
    if (!run.hasPlayer || run.battle->isCoop() || skill.skipsCutin ||
        (isEnemy && !skill.isUnique) || player.isDisableMovieSkillId(number) ||
        !UtilityForFile::isExistFile(motionFile(user, "skill")) ||
        !UtilityForFile::isExistFile(movieOf(user))) {
        return {};
    }
    if (UserConfigModel::loadSetting("user_config_skill_movie_once_a_day", "skill_movie_once_a_day",
                                     false)) {
        player.addDisableMovieSkillId(number);
    }
    const engine::Ref<SkillMovie> movie(SkillMovie::create(movieOf(user)));
    run.elements->add<MovieScreen>(movie);
    return movie;
}

engine::Ref<TappedMovie> showTappedMovie(BattleRun& run, const Actor& user) {
    UserDataManager& player = UserDataManager::getInstance();
    const int number = numberOf(user);
    const bool isOnceADay = run.hasPlayer && UserConfigModel::loadSetting(
                                                 "user_config_movie_action_skill_movie_once_a_day",
                                                 "movie_action_skill_movie_once_a_day", false);
    const bool isShown =
        run.hasPlayer && !(isOnceADay && player.isDisableMovieActionSkillSkillId(number));
    const bool hasNotes =
        run.hasPlayer && !UserConfigModel::loadSetting("user_config_tap_skip_movie_action_skill",
                                                       "tap_skip_movie_action_skill", false);
    const engine::Ref<TappedMovie> movie(
        TappedMovie::create(user.skillFileKey(), isShown, hasNotes));
    if (isOnceADay && isShown) {
        player.addDisableMovieActionSkillSkillId(number);
    }
    if (movie->isShown()) {
        run.elements->add<MovieScreen>(movie);
    }
    return movie;
}

}  // namespace Quest
