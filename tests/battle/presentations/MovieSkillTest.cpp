/*
 * Plays skills with a movie on the battle screen, in time that moves only as the phone is told to
 * run, and judges the player's score by the health an enemy loses. The fixture opens the battle,
 * begin() readies the skill and starts it, touches are sent at reckoned moments, and waitForEnd()
 * must pass before the loss is read. Two tests leave that path: one rebuilds the screen from the
 * kept battle, the other packs a movie into a container and needs no skill at all.
 */
#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Saving.h"
#include "battle/flow/TapRequests.h"
#include "battle/presentations/movie/MovieScreen.h"
#include "db/models/user/UserConfigModel.h"
#include "framework/core/Clock.h"
#include "framework/core/Directory.h"
#include "framework/core/SafeFile.h"
#include "sample/resources/Containers.h"
#include "tests/battle/BattleScreen.h"
#include "tests/kit/DeviceStorage.h"
#include "tests/kit/Screens.h"

namespace Quest {
namespace {

// The first ally's skill has a movie to tap; it strikes harder for a good score.
class MovieSkillTest : public BattleScreen {
protected:
    // Both strikes hit all enemies, and the second depends on a score above 80 through its
    // effect_index of 1. So a battle ends with 100 lost or with 100 + 300 = 400, which lets the
    // tests read the score from the damage.
    MovieSkillTest() {
        open(battleAnswer(skill(R"({"type":2,"value":100,"location":"all"},)"
                                R"({"type":2,"value":300,"location":"all"})",
                                0,
                                R"(,"is_action_skill":true,"conditions":[)"
                                R"({"type":0,"effect_index":"0"},)"
                                R"({"type":34,"effect_index":"1","greater_than":"80"}])")));
    }

    // Can be called again within a test, since it sets both the skill's wait and the enemies'
    // health back. The 1000 must match the one in lost(). A failed assertion leaves only this
    // method, not the test, so tests that need the movie ask isPlaying() themselves.
    void begin() {
        ally(0).skill.remainingTurns = 0;
        battle().field.enemies.each([](Actor& each) { each.setHealth(1000); });
        ASSERT_TRUE(run().taps->skill(ally(0)));
        phone.run(0.1);
    }
    bool isPlaying() { return run().elements->find<MovieScreen>(); }
    int64_t lost() { return 1000 - enemy(2).parameter.health; }
};

TEST_F(MovieSkillTest, StrikesHarderTheBetterItsNotesAreTapped) {
    begin();
    ASSERT_TRUE(isPlaying());
    // By the tags of the sample movie, in thirtieths of a second.
    phone.run(40 / 30.0 - 0.15);
    look("movie-tap");
    // begin() has already run 0.1 s, so by the waits alone this tap comes at 0.1 + 40/30 - 0.15 =
    // 1.283 s, 0.05 s before frame 40.
    tap(100, 300, 25 / 30.0 - 0.05);
    phone.touchBegan(0, 220, 240);
    phone.run(0.4);
    look("movie-hold");
    // The picture splits the hold without making it longer: 0.4 and 20/30 - 0.4 add up to the 20
    // frames between touch and release.
    phone.run(20 / 30.0 - 0.4);
    phone.touchEnded(0, 220, 240);
    phone.run(30 / 30.0 - 0.05);
    look("movie-flick");
    // A flick is a touch that ends elsewhere: 100 points to the right within 0.1 s.
    phone.touchBegan(0, 120, 160);
    phone.run(0.1);
    phone.touchEnded(0, 220, 160);
    phone.run(0.1);
    ASSERT_TRUE(phone.runUntil([&] { return !isPlaying(); }, 10));
    phone.run(0.3);
    look("movie-score");
    ASSERT_TRUE(waitForEnd());
    // 100 + 300, so the score was above 80.
    EXPECT_EQ(lost(), 400);
    EXPECT_EQ(ally(0).status.actionState, ActionState::Idle);
}

TEST_F(MovieSkillTest, EndsWheneverItIsSkippedAndWhateverIsMissing) {
    // Skips at every tenth frame of the first three seconds. With the 0.1 s of begin(), frame 80
    // is tapped at 2.77 s, while the button is there, and frame 90 at 3.1 s, when it has gone and
    // the movie must play on.
    for (int frame = 0; frame <= 90; frame += 10) {
        SCOPED_TRACE(frame);
        begin();
        phone.run(frame / 30.0);
        phone.tap(270, 460);
        // The button is gone after three seconds.
        EXPECT_EQ(phone.run(0.5, [&] { return !isPlaying(); }), frame < 90);
        ASSERT_TRUE(waitForEnd());
        // A skipped movie may score on either side of 80, so both totals pass. No loss, or 300
        // alone, would mean that a strike was dropped.
        EXPECT_TRUE(lost() == 100 || lost() == 400) << lost();
        phone.run(0.5);
    }
    // Players who want only the points leave it with two taps, and see it once a day.
    UserConfigModel::writeSetting("user_config_tap_skip_movie_action_skill", true);
    // The first begin() below uses up the day's showing, the second must go without, so their
    // order matters.
    UserConfigModel::writeSetting("user_config_movie_action_skill_movie_once_a_day", true);
    begin();
    EXPECT_TRUE(isPlaying());
    tapTwice();
    EXPECT_TRUE(phone.run(0.5, [&] { return !isPlaying(); }));
    ASSERT_TRUE(waitForEnd());
    phone.run(0.5);
    begin();
    EXPECT_FALSE(isPlaying());
    ASSERT_TRUE(waitForEnd());
    phone.run(0.5);

    UserConfigModel::writeSetting("user_config_movie_action_skill_movie_once_a_day", false);
    // The daily limit is lifted first, or it would hide the movie before the missing resources
    // could matter. Then only the unconditional strike can be relied on.
    m_resources.reset();
    begin();
    ASSERT_TRUE(waitForEnd());
    EXPECT_GE(lost(), 100);
}

TEST_F(MovieSkillTest, WaitsForWhoIsCalledWhileHeHoldsANote) {
    begin();
    phone.run(65 / 30.0 - 0.15);
    phone.touchBegan(0, 220, 240);
    phone.run(0.2);
    // The finger is still down here, and the test never sends its release. The pause itself has to
    // end the hold, which is why one miss is expected afterwards.
    phone.pause();
    constexpr int64_t kMinute = 60'000'000;
    // A whole minute passes on the clock, in microseconds, while the game is paused. If the movie
    // counted it, it would be over by the time of the next check.
    Clock::advance(kMinute);
    phone.resume();
    phone.run(0.1);
    look("movie-after-call");
    ASSERT_TRUE(isPlaying());
    // His finger was taken off the note too early.
    EXPECT_EQ(countPlaying("gion_timing_miss_action.ssd"), 1);
    phone.run(35 / 30.0);
    phone.touchBegan(0, 120, 160);
    phone.run(0.1);
    phone.touchEnded(0, 220, 160);
    phone.run(0.1);
    look("movie-flick-after-call");
    ASSERT_TRUE(waitForEnd());
    // The first note wasn't tapped and the hold was missed, so the score stays too low for the
    // second strike.
    EXPECT_EQ(lost(), 100);
}

// A bad one can't be tried again, but nobody loses his skill by a crash.
TEST_F(MovieSkillTest, WhoLeavesTheGameAmidTheMovieHasSkippedIt) {
    begin();
    ASSERT_TRUE(isPlaying());
    // Must be read while the movie plays and before the director is reset, for the new scene is
    // made from it alone.
    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    engine::Director::instance().reset();
    m_scene = new QuestScene(*save);
    runScreen(m_scene);
    // Waits for either of the two, so that a movie that wrongly starts again ends the wait and is
    // caught by the next line.
    ASSERT_TRUE(phone.runUntil([&] { return playsSkill() || isPlaying(); }, 20));
    EXPECT_FALSE(isPlaying());
    // A score is kept although no movie was played this time, so leaving the game can't be used to
    // get another try.
    EXPECT_TRUE(phone.runUntil([&] { return keptMovieScore(*loadKeptBattle()) > 0; }, 10));
    ASSERT_TRUE(waitForEnd());
    EXPECT_TRUE(lost() == 100 || lost() == 400) << lost();
}

// As a server packs it: in a container that comes in parts.
TEST_F(MovieSkillTest, AMovieIsTakenFromItsOwnContainer) {
    const std::string cache = lussetBase::IO::Directory::getIMP()->getCachePath() + "/";
    const std::string name = "0777_skill_movie";
    Container container(cache + "packed");
    // The movie gets a name that differs from that of the sample it is copied from, so it can't be
    // found by way of the sample.
    container.add(name + ".usm", readFile("sample/resources/ui/0001_skill_movie.usm"));
    ASSERT_TRUE(container.commit());
    const std::string contents = readFile(cache + "packed");
    // Half the size plus one gives two parts for odd sizes too: 1001 bytes make 501 and 500, where
    // parts of 500 would leave a third with a single byte.
    for (const auto& [ending, part] : splitFile(contents, contents.size() / 2 + 1, 1)) {
        ASSERT_TRUE(writeFileSafely(cache + name + ".DAT" + ending, part));
    }
    EXPECT_TRUE(SkillMovie::isThere(name + ".usm"));
    const engine::Ref<SkillMovie> movie(SkillMovie::create(name + ".usm"));
    EXPECT_TRUE(movie->isShown());
}

}  // namespace
}  // namespace Quest
