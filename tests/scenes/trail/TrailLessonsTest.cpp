/*
 * Walks through the trail's lessons on the test phone: a lent crew and its battle, the end of the
 * lesson map, and the welcome on the player's own trail. The first test gets on by taps alone,
 * passing from the crew editor over the helper into the quest. The other two write progress into
 * the sample server's notes and set isInLesson on the TrailGuides singleton before they open a
 * scene, so that order has to be kept.
 */
#include <gtest/gtest.h>

#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "data/trail/TrailGrid.h"
#include "data/trail/TrailGuides.h"
#include "scenes/deck/CrewSelectionScene.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/trail/TrailLessons.h"
#include "scenes/trail/TrailMapScene.h"
#include "scenes/trail/TrailTopScene.h"
#include "tests/kit/LessonTaps.h"
#include "tests/scenes/deck/CrewTest.h"
#include "text/common.h"

namespace {

struct TrailLessonsTest : CrewTest {
    // The fallback tries the choice button first, then OK, and taps the bare screen only when
    // neither text was found. A plain tap therefore never takes the place of a button that is
    // there.
    bool followsUntil(const std::function<bool()>& mark) {
        return followLessonsUntil(phone, mark, [this] {
            if (!tapText(phone, "選択") && !tapText(phone, rzresource::common::OK_STR)) {
                phone.tap(160, 340);
            }
        });
    }
    // Taps one chip after the other; what is told beside the battle is closed.
    bool playsUntil(const std::function<bool()>& mark) {
        // Six taps go once over two columns and three rows: i = 0 gives (60, 30), i = 1 gives
        // (260, 30), i = 2 gives (60, 70), and i = 5 ends at (260, 110). The limit keeps a battle
        // that hangs from running forever.
        constexpr int kTaps = 600;
        for (int i = 0; i < kTaps && !mark(); ++i) {
            tap(60 + 200 * static_cast<float>(i % 2), 30 + 40 * static_cast<float>(i / 2 % 3), 0.2);
            tapText(phone, rzresource::common::OK_STR);
        }
        // Asked once more, so that a mark reached by the very last tap still counts and running
        // out of taps gives false.
        return mark();
    }
};

// By way of its crew and its helper into the battle, whose captain speaks.
TEST_F(TrailLessonsTest, lendABeginnerACrewThatExplainsItself) {
    constexpr int kArea = 11000;
    constexpr int kQuest = 11012;
    const TrailGrid grid{.column = 5, .questId = kQuest, .areaId = kArea};
    show(TrailLessons::createCrewEditor(grid, {.questId = kQuest, .areaId = kArea}));
    ASSERT_TRUE(phone.runUntil([] { return findLesson() != nullptr; }, 20));
    phone.run(1);
    look("trail-lesson-crew");
    ASSERT_TRUE(followsUntil([] { return lessonSays("援護ありがとう"); }));
    phone.run(1);
    look("trail-lesson-helper");
    ASSERT_TRUE(followsUntil([] {
        // Stands inside the condition, so it is checked at each poll on the way and not just once
        // the quest is there.
        EXPECT_FALSE(RZScene<CrewSelectionScene>::current()) << "nobody explains it";
        return Quest::QuestScene::current() != nullptr;
    }));
    phone.run(5);
    look("trail-lesson-battle");
    // The enemy has opened the fight.
    ASSERT_TRUE(playsUntil([] { return lessonSays("防御がつえェ"); }));
    phone.run(1);
    look("trail-lesson-armour");
    ASSERT_TRUE(followsUntil([] { return findLesson() == nullptr; }));
    ASSERT_TRUE(playsUntil([] { return Quest::QuestScene::current() == nullptr; }));
}

// The next trail is no lesson any more.
TEST_F(TrailLessonsTest, endsWithItsMap) {
    {
        auto& notes = server.player()->notes;
        notes["trail_lesson"] = true;
    }
    TrailGuides& guides = TrailGuides::getInstance();
    guides.isInLesson = true;
    auto* const first = show(new TrailMapScene(true));
    // The grids changed below belong to a walk under way, so the test waits for it first.
    ASSERT_TRUE(phone.runUntil([&] { return first->getWalk(); }, 20));
    {
        // He has come as far as the last boss, and has beaten him.
        auto& grids = server.player()->notes["trail"]["grids"];
        for (auto& grid : grids) {
            grid["arrived"] = grid["finished"] = true;
        }
        // The last grid is taken back to unfinished with its battle result set, which leaves one
        // step to do when the map is opened again.
        grids.back()["finished"] = false;
        grids.back()["quest_level_index"] = 0;
        grids.back()["battle_result"] = 1;
    }
    show(new TrailMapScene);
    EXPECT_TRUE(press("超進化へ"));
    EXPECT_TRUE(phone.runUntil([&] { return !guides.isInLesson; }, 30));
    look("trail-lesson-end");
}

// What the first real trail explains is still to come.
TEST_F(TrailLessonsTest, welcomesABeginnerToHisOwnTrail) {
    server.player()->notes["trail_lesson"] = true;
    TrailGuides& guides = TrailGuides::getInstance();
    guides.isInLesson = true;
    show(new TrailTopScene);
    ASSERT_TRUE(phone.runUntil([&] { return guides.wasShown(TrailGuide::LessonWelcome); }, 20));
    phone.run(3);
    look("trail-lesson-welcome");
    tap(160, 52, 3);
    tap(160, 52, 2);
    look("trail-lesson-top");
    EXPECT_EQ(findLesson(), nullptr);
    EXPECT_FALSE(guides.wasShown(TrailGuide::Top));
}

}  // namespace
