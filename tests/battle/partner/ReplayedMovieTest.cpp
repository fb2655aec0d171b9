/*
 * Feeds a replay by hand with the log of a partner's movie skill and checks what this phone shows.
 * The fixture opens a battle, gives the partner a copy of the player's own deck and adds the entry
 * that starts the movie; each test then adds what the partner did in it. Time passes only through
 * playUntil(), which drives the replay along with the phone.
 */
#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/PartnerField.h"
#include "battle/partner/replay/Replay.h"
#include "battle/presentations/movie/MovieScreen.h"
#include "tests/battle/BattleScreen.h"

namespace Quest {
namespace {

// The partner uses a skill with a movie to tap.
class ReplayedMovieTest : public BattleScreen {
protected:
    ReplayedMovieTest() {
        open(battleAnswer(
            skill(R"({"type":2,"value":100,"location":"all"})", 0, R"(,"is_action_skill":true)")));
        // The partner gets the same deck, so his actor 0 has the movie skill, too.
        battle().quest.multiBattleData.partnerDeck = battle().quest.allyDeck;
        addPartnersCrew(battle());
        m_replay.emplace(run());
        m_replay->begin();
        m_replay->add({.kind = LogKind::MovieSkillStart, .actor = 0});
    }

    bool isPlaying() { return run().elements->find<MovieScreen>(); }
    bool playUntil(const std::function<bool()>& isDone) {
        // The replay isn't ticked by the phone here, so it gets one tick before each look at the
        // condition.
        return phone.runUntil(
            [&] {
                m_replay->tick();
                return isDone();
            },
            30);
    }

    std::optional<Replay> m_replay;
};

TEST_F(ReplayedMovieTest, ShowsWhatHeTapsAndNothingOfOurs) {
    m_replay->add({.kind = LogKind::MovieSkillTap, .actor = 0, .timing = 5, .movieStep = 40});
    m_replay->add(
        {.kind = LogKind::MovieSkillTap, .actor = 0, .timing = 77, .act = -5, .movieStep = 41});
    m_replay->add({.kind = LogKind::MovieSkillResult, .actor = 0, .timing = 4});
    ASSERT_TRUE(playUntil([&] { return isPlaying(); }));
    int ticks = 0;
    // Lets about a second and a half of ticks go by, so that the movie is well under way for the
    // picture and the taps.
    playUntil([&] { return ++ticks > 1.5 * BattleRun::TICKS_PER_SECOND; });
    look("movie-partner");
    phone.tap(270, 460);
    phone.tap(270, 460);
    // Two taps by the player here must neither end the movie nor count in it.
    EXPECT_TRUE(isPlaying());
    EXPECT_FALSE(m_replay->isDone()) << "the result is shown after the movie";
    ASSERT_TRUE(playUntil([&] { return !isPlaying(); }));
    EXPECT_TRUE(playUntil([&] { return m_replay->isDone(); }));
}

TEST_F(ReplayedMovieTest, LeavesItAfterHim) {
    m_replay->add({.kind = LogKind::MovieSkillSkip, .actor = 0});
    ASSERT_TRUE(playUntil([&] { return isPlaying(); }));
    constexpr int kMostFrames = 4 * 60;
    int frames = 0;
    // The increment comes first and is never zero, so each look counts as a frame and the result
    // rests on the movie alone.
    ASSERT_TRUE(playUntil([&] { return ++frames && !isPlaying(); }));
    EXPECT_LT(frames, kMostFrames);
    EXPECT_TRUE(playUntil([&] { return m_replay->isDone(); }));
}

}  // namespace
}  // namespace Quest
