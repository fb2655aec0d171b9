/*
 * Plays the lesson on cooperative adventures, once to its end and then again with one request
 * refused on the way. The tests tap along until a mark is reached, which is either a phrase of the
 * lesson or the progress that the server's player has noted. For the refusals a home screen of the
 * test's own is put in, and arriving there shows that the lesson was given up.
 */
#include <gtest/gtest.h>

#include "data/coop/CoopEvent.h"
#include "scenes/coop/CoopTopScene.h"
#include "tests/kit/LessonTaps.h"
#include "tests/scenes/deck/CrewTest.h"
#include "text/common.h"
#include "ui/scene/ScreenEntries.h"

namespace {

struct CoopGuideTest : CrewTest {
    // The callback tries yes, then OK, then close, and stops at the first one that could be
    // tapped, so a call presses at most one button.
    bool followsUntil(const std::function<bool()>& mark) {
        return followLessonsUntil(phone, mark, [this] {
            tapText(phone, rzresource::common::YES_STR) ||
                tapText(phone, rzresource::common::OK_STR) || tapText(phone, "閉じる");
        });
    }
    // A missing note counts as 5, the value that the full walk ends on, so a test has to set the
    // note before it opens the event.
    int step() { return server.player()->notes.value("coop_lesson", 5); }
};

// From the event's top to a captain for two, to the crews, and back to the first departure.
TEST_F(CoopGuideTest, leadsANewPlayerThroughTheEvent) {
    // The note tells how far the lesson has come: -1 before it starts, 2 after the release of a
    // captain, 5 at its end.
    server.player()->notes["coop_lesson"] = -1;
    show(new CoopTopScene);
    ASSERT_TRUE(followsUntil([] { return lessonSays("ここから先は共闘冒険だ"); }));
    phone.run(0.6);
    look("coop-guide-top");
    ASSERT_TRUE(followsUntil([] { return lessonSays("を解放するぞ"); }));
    phone.run(0.6);
    look("coop-guide-captains");
    ASSERT_TRUE(followsUntil([] { return lessonSays("ここから解放してみろ"); }));
    phone.run(0.6);
    look("coop-guide-release");
    ASSERT_TRUE(followsUntil([this] { return step() == 2; }));
    ASSERT_TRUE(followsUntil([] { return lessonSays("専用の"); }));
    phone.run(0.6);
    look("coop-guide-crews");
    ASSERT_TRUE(followsUntil([] { return lessonSays("共闘船長になると"); }));
    phone.run(0.6);
    look("coop-guide-crew");
    ASSERT_TRUE(followsUntil([] { return lessonSays("挑戦してみてくれ"); }));
    phone.run(0.6);
    look("coop-guide-departure");
    ASSERT_TRUE(followsUntil([this] { return step() == 5; }));
    const auto leader = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT)
                            .getActiveDeck()
                            .getMultiBattleLeaderCharacterData();
    ASSERT_TRUE(leader);
    EXPECT_GT(leader->coopSkillLevel, 0);
}

// Nothing but the lesson leads away from its screens.
struct Refusal {
    int step;           // from which the lesson goes on
    const char* words;  // from then on the server refuses
    const char* path;
};
struct RefusedCoopGuideTest : CoopGuideTest,
                              testing::WithParamInterface<std::tuple<Refusal, int>> {};

TEST_P(RefusedCoopGuideTest, leadsHome) {
    // Takes the place of the usual home in ScreenEntries, so that a dynamic_cast can tell that the
    // player has arrived.
    struct Home : Screen {
        explicit Home(ScreenEntries::CREATE_FROM) {}
    };
    ScreenEntries::home.leadTo<Home>();
    // The news can't be read.
    ScreenEntries::importantNews.leadBy(nullptr);
    const auto& [refusal, status] = GetParam();
    server.player()->notes["coop_lesson"] = refusal.step;
    show(new CoopTopScene);
    ASSERT_TRUE(followsUntil([&words = refusal.words] { return lessonSays(words); }));
    // Set only after the words have appeared, so that reports made before them still succeed. The
    // second case depends on it: it starts at -1 like the first, but fails at a later report.
    server.answer(refusal.path, {.status = status, .body = "{}"});
    EXPECT_TRUE(followsUntil([] { return dynamic_cast<Home*>(RZNormalScene::current()); }));
}

constexpr const char* kReport = "/coop_adventures/tutorial_progress";
constexpr int kNewsFirst = 450;
constexpr int kRefused = 400;
// Six refusals with two statuses each give twelve runs. Two of them wait for the same words and
// differ in the path, as the crews are saved and the progress is reported by separate requests.
INSTANTIATE_TEST_SUITE_P(
    , RefusedCoopGuideTest,
    testing::Combine(testing::Values(Refusal{-1, "ここから先は共闘冒険だ", kReport},
                                     Refusal{-1, "ここから解放してみろ", kReport},
                                     Refusal{2, "専用の", kReport},
                                     Refusal{2, "共闘船長になると", "/decks/bulk_update"},
                                     Refusal{2, "共闘船長になると", kReport},
                                     Refusal{4, "挑戦してみてくれ", kReport}),
                     testing::Values(kNewsFirst, kRefused)));

}  // namespace
