#include <gtest/gtest.h>

#include "data/coop/CoopEvent.h"
#include "scenes/coop/CoopTopScene.h"
#include "tests/kit/LessonTaps.h"
#include "tests/scenes/deck/CrewTest.h"
#include "text/common.h"
#include "ui/scene/ScreenEntries.h"

namespace {

struct CoopGuideTest : CrewTest {
    bool followsUntil(const std::function<bool()>& mark) {
        return followLessonsUntil(phone, mark, [this] {
            tapText(phone, rzresource::common::YES_STR) ||
                tapText(phone, rzresource::common::OK_STR) || tapText(phone, "閉じる");
        });
    }
    int step() { return server.player()->notes.value("coop_lesson", 5); }
};

// From the event's top to a captain for two, to the crews, and back to the first departure.
TEST_F(CoopGuideTest, leadsANewPlayerThroughTheEvent) {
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

TEST_F(CoopGuideTest, endsWhereTheServerRefusesIt) {
    struct Home : Screen {
        explicit Home(ScreenEntries::CREATE_FROM) {}
    };
    ScreenEntries::home.leadTo<Home>();
    server.player()->notes["coop_lesson"] = -1;
    show(new CoopTopScene);
    ASSERT_TRUE(followsUntil([] { return lessonSays("ここから解放してみろ"); }));
    constexpr int kNewsFirst = 450;
    server.answer("/coop_adventures/tutorial_progress", {.status = kNewsFirst, .body = "{}"});
    EXPECT_TRUE(followsUntil([] { return dynamic_cast<Home*>(RZNormalScene::current()); }));
}

}  // namespace
