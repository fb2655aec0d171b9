/*
 * Decides whether a skill's movie is shown, puts it over the battle and tells a partner of it. The
 * show functions check options and files, create the movie and hand a shown one to a MovieScreen,
 * which holds the story wait and ends itself in the tick that finds the movie over. The marks for
 * movies already seen are shared through UserDataManager: showMovie sets the one that isSeenShort
 * reads, while mayBeSeen both reads and sets another.
 */
#include "battle/presentations/movie/MovieScreen.h"

#include <cstdlib>

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/PartnerHub.h"
#include "battle/partner/PartnerLog.h"
#include "battle/presentations/CutIns.h"
#include "battle/presentations/SkillFiles.h"
#include "battle/run/BattleRun.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/PlayerOptions.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {
namespace {

std::string movieOf(const Actor& user) {
    return user.skillFileKey() + "_skill_movie.usm";
}

// Takes the leading digits of the key: "12a" gives 12. A key that doesn't begin with a number
// gives 0, so such keys would share one mark.
int numberOf(const Actor& user) {
    return std::atoi(user.skillFileKey().c_str());
}

// Some players want to see such a movie only once a day.
bool mayBeSeen(const Actor& user) {
    UserDataManager& player = UserDataManager::getInstance();
    if (!PlayerOptions::areActionSkillMoviesDaily()) {
        return true;
    }
    // Asking is what sets the mark: the first call answers true, the next one false while the mark
    // lasts. So ask once for each showing.
    const int number = numberOf(user);
    const bool wasSeen = player.isDisableMovieActionSkillSkillId(number);
    if (!wasSeen) {
        player.addDisableMovieActionSkillSkillId(number);
    }
    return !wasSeen;
}

LogEntry movieEntry(const Actor& user, LogKind kind) {
    return {.kind = kind, .actor = user.originalSlotIndex};
}

// The entries are copied into the callbacks, so the actor isn't needed later. The run is kept by
// reference and has to outlive the movie.
TappedMovie::Listener tellingPartner(BattleRun& run, const Actor& user) {
    const LogEntry tap = movieEntry(user, LogKind::MovieSkillTap);
    const LogEntry skip = movieEntry(user, LogKind::MovieSkillSkip);
    return {[&run, tap](int frame, const MovieNotes::Judgement& judgement) {
                LogEntry entry = tap;
                entry.movieStep = frame;
                entry.timing = toldTiming(judgement.timing);
                entry.act = static_cast<int>(judgement.note);
                tellPartner(run, std::move(entry));
            },
            [&run, skip] { tellPartner(run, skip); }};
}

}  // namespace

MovieScreen::MovieScreen(BattleRun& run, const engine::Ref<SkillMovie>& movie)
    : BaseScreenElement(run), m_movie(movie), m_wait(run.waits->hold(Wait::Story)) {
    place(m_movie, ScreenDepth::Story);
}

void MovieScreen::tick() {
    ++m_ticks;
    if (m_movie->hasEnded()) {
        if (m_run.partner) {
            m_run.partner->clocks().addPause(m_ticks / BattleRun::TICKS_PER_SECOND);
        }
        end();
    }
}

bool isSeenShort(const Battle& battle, const Actor& user) {
    const bool isEnemy = user.team == Team::Enemies;
    // An enemy's skill is short unless it is unique, any other if it has large pictures. Only what
    // gets past this can be short for a movie already seen.
    if (isEnemy ? !user.actSkill.isUnique : hasLargePictures(battle, user)) {
        return true;
    }
    // One of the lessons is about a movie.
    constexpr int kLessonOfMovie = 3;
    // In lesson 3 an enemy's movie isn't cut short for having been seen.
    const bool isOfLesson = isEnemy && battle.quest.trailBeginnerTutorial == kLessonOfMovie;
    return !isOfLesson && SkillMovie::isThere(movieOf(user)) &&
           UserDataManager::getInstance().isDisableMovieSkillId(numberOf(user));
}

engine::Ref<SkillMovie> showMovie(BattleRun& run, const Actor& user) {
    const bool isEnemy = user.team == Team::Enemies;
    const Skill& skill = isEnemy ? user.actSkill : user.skill;
    // In coop only enemies get their movie here. These conditions return before the mark below is
    // set, so a movie that wasn't shown doesn't count as seen.
    if (!run.hasPlayer || (run.battle->isCoop() && !isEnemy) || skill.skipsCutin ||
        !UtilityForFile::isExistFile(motionFile(user, "skill")) ||
        !SkillMovie::isThere(movieOf(user))) {
        return {};
    }
    if (PlayerOptions::areSkillMoviesDaily()) {
        UserDataManager::getInstance().addDisableMovieSkillId(numberOf(user));
    }
    const engine::Ref<SkillMovie> movie(SkillMovie::create(movieOf(user)));
    run.elements->add<MovieScreen>(movie);
    return movie;
}

engine::Ref<TappedMovie> showTappedMovie(BattleRun& run, const Actor& user, bool wasLeft) {
    // mayBeSeen has to come last, because it sets the mark: without a player, or if he has left,
    // && stops before it.
    const bool isShown = !wasLeft && run.hasPlayer && mayBeSeen(user);
    const bool hasNotes = run.hasPlayer && !PlayerOptions::doActionSkillsJudgeThemselves();
    const engine::Ref<TappedMovie> movie(TappedMovie::create(
        user.skillFileKey(), isShown, hasNotes ? TappedMovie::Taps::Own : TappedMovie::Taps::None));
    // The start is told before the listener is set, so no tap can be told ahead of it.
    tellPartner(run, movieEntry(user, isShown ? LogKind::MovieSkillStart
                                              : LogKind::MovieSkillStartWithoutMovie));
    if (movie->isShown()) {
        movie->setListener(tellingPartner(run, user));
        run.elements->add<MovieScreen>(movie);
    }
    return movie;
}

void showPartnersMovie(BattleRun& run, const Actor& user) {
    const engine::Ref<TappedMovie> movie(TappedMovie::create(
        user.skillFileKey(), run.hasPlayer && mayBeSeen(user), TappedMovie::Taps::Partners));
    if (movie->isShown()) {
        run.elements->add<MovieScreen>(movie);
    }
}

int showMovieGrade(BattleRun& run, NoteTiming grade) {
    // The best ones are seen a little longer.
    constexpr struct {
        const char* word;
        int ticks;
    } GRADES[]{{"miss", 36}, {"good", 40}, {"great", 40}, {"perfect", 40}, {"excellent", 44}};
    // The rows follow the order of NoteTiming, as the grade is the index: Great is 2 and gives
    // "great" and 40 ticks. A new timing needs its row here.
    const auto& [word, ticks] = GRADES[static_cast<size_t>(grade)];
    playBattleSE("se_actionpad_TotaclScore.awb");
    run.elements->add<Effect>(std::string("effect_action_score_") + word + ".ssd",
                              engine::Point(160, 340), ScreenDepth::CutIn);
    return ticks;
}

}  // namespace Quest
