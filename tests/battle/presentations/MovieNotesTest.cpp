/*
 * Checks how touches on timed notes are judged and scored, with frames and positions handed in
 * directly and no screen involved. The judgements come from press, release and missedAt, which
 * also change the notes and their score, so the order of the calls matters.
 */
#include "battle/presentations/movie/MovieNotes.h"

#include <gtest/gtest.h>

#include <set>

#include "battle/data/BattleRandom.h"

namespace Quest {
namespace {

using Kind = MovieNote::Kind;

// The note marked as last counts twice. The list must not be empty, since back needs an element;
// empty cases build MovieNotes directly.
MovieNotes notesOf(std::vector<MovieNote> notes) {
    notes.back().isLast = true;
    return MovieNotes(std::move(notes));
}

NoteTiming tapAt(int frame) {
    MovieNotes notes = notesOf({{.first = 10, .best = 30, .place = {100, 100}}});
    // This is 45 off on both axes and still hits, while 46 on one axis misses further down, so the
    // area is a square and not a circle.
    const MovieNotes::Judgements judgements = notes.press(frame, 0, {145, 55});
    return judgements.empty() ? NoteTiming::Miss : judgements.front().timing;
}

TEST(MovieNotes, JudgeHowFarFromTheBestFrameTheyAreMet) {
    // With the best frame at 30, hits reach from 8 frames early to 10 late.
    const struct {
        int frame;
        NoteTiming timing;
    } cases[]{{21, NoteTiming::Miss},    {22, NoteTiming::Good},      {23, NoteTiming::Great},
              {26, NoteTiming::Perfect}, {29, NoteTiming::Excellent}, {32, NoteTiming::Excellent},
              {33, NoteTiming::Perfect}, {36, NoteTiming::Great},     {39, NoteTiming::Good},
              {40, NoteTiming::Good},    {41, NoteTiming::Miss}};
    for (const auto& each : cases) {
        EXPECT_EQ(tapAt(each.frame), each.timing) << each.frame;
    }
    MovieNotes notes = notesOf({{.first = 10, .best = 30, .place = {100, 100}}});
    EXPECT_TRUE(notes.press(30, 0, {146, 100}).empty()) << "beside it";
    EXPECT_TRUE(notes.missedAt(39).empty());
    // This closes the note. A press at 40 is still Good in the table above, but here it comes
    // after the miss.
    EXPECT_EQ(notes.missedAt(40).size(), 1);
    EXPECT_TRUE(notes.press(40, 0, {100, 100}).empty());
    EXPECT_EQ(notes.score(), 0);
}

TEST(MovieNotes, GiveAHundredPointsForPerfectPlay) {
    // One tap, one held for 20 frames, and a flick to the right by another finger meanwhile.
    MovieNotes notes = notesOf(
        {{.first = 0, .best = 20},
         {.kind = Kind::Hold, .first = 20, .best = 40, .holdFrames = 20},
         {.kind = Kind::Flick, .first = 30, .best = 50, .place = {50, 50}, .direction = {1, 0}}});
    // The points are five shares of 20: one for the tap, one each for the start and end of the
    // hold, and two for the flick.
    EXPECT_EQ(notes.press(20, 0, {200, 300}).size(), 1);
    EXPECT_EQ(notes.score(), 20);
    const MovieNotes::Judgements held = notes.press(40, 0, {200, 300});
    ASSERT_EQ(held.size(), 1);
    EXPECT_TRUE(held.front().isHeld);
    EXPECT_TRUE(notes.press(50, 1, {50, 50}).empty());
    EXPECT_TRUE(notes.release(52, 1, {20, 50}).empty()) << "the wrong way";
    EXPECT_TRUE(notes.press(52, 1, {50, 50}).empty());
    // The flick is timed by its press at 52, two frames after the best one; the late release only
    // settles the direction.
    EXPECT_EQ(notes.release(70, 1, {150, 60}).size(), 1);
    EXPECT_EQ(notes.score(), 80) << "the last one counts twice";
    EXPECT_TRUE(notes.missedAt(60).empty()) << "a held one";
    EXPECT_EQ(notes.release(60, 0, {0, 0}).size(), 1);
    EXPECT_EQ(notes.score(), 100);
}

TEST(MovieNotes, DrawWhatAPlayerMightHaveReached) {
    EXPECT_EQ(MovieNotes({}).score(), 0);
    BattleRandom random(7);
    EXPECT_EQ(MovieNotes({}).drawScore(random), 0);
    const MovieNotes many = notesOf(std::vector<MovieNote>(30));
    const MovieNotes few = notesOf(std::vector<MovieNote>(4));
    std::set<int> ofFew;
    for (int i = 0; i < 200; ++i) {
        ofFew.insert(few.drawScore(random));
        const int ofMany = many.drawScore(random);
        EXPECT_GE(ofMany, 0);
        EXPECT_LE(ofMany, 100);
    }
    EXPECT_GE(*ofFew.begin(), 0);
    // The set is sorted, so its ends are the lowest and highest draws. Four notes must spread
    // widely over 200 draws.
    EXPECT_LT(*ofFew.begin(), 50);
    EXPECT_GT(*ofFew.rbegin(), 80);
    EXPECT_LE(*ofFew.rbegin(), 100);
}

}  // namespace
}  // namespace Quest
