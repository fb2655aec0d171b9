/*
 * Plays a newly begun trail map and checks what touches do on it: holding and swiping, choosing a
 * grid, losing the connection, and using the header during a choice. The fixture brings the map to
 * its first Select step, and the tests go on from there. comesTo taps the walk forward to a wanted
 * kind of step, while choose picks a grid and makes sure that the Select step was left.
 */
#include <gtest/gtest.h>

#include "data/trail/TrailGuides.h"
#include "data/trail/TrailTop.h"
#include "phone/Screen.h"
#include "scenes/trail/TrailMapScene.h"
#include "tests/kit/Buttons.h"
#include "tests/scenes/deck/CrewTest.h"

namespace {

// A trail that has just begun.
struct TrailMapTest : CrewTest {
    static constexpr int kStatue = 2;
    static constexpr int kQuest = 4;

    TrailMapTest() {
        // Counts through the guides by number up to and including BattleLost, so that no
        // explanation covers the map. A guide placed behind BattleLost would not be reached.
        for (int guide = 0; guide <= static_cast<int>(TrailGuide::BattleLost); ++guide) {
            TrailGuides::getInstance().setShown(TrailGuide(guide));
        }
        runToEnd([this](const AsyncCallback& done) { TrailTop::getInstance().fetch(agent, done); });
        map = show(new TrailMapScene(true));
        EXPECT_TRUE(comesTo(TrailStep::Select));
        phone.run(1);
    }

    bool comesTo(TrailStep::Kind kind) {
        return phone.runUntil(
            [&] {
                // Taps only while the wanted step isn't there. A tap after that could already
                // answer the choice that the test wants to look at.
                if (!map->getWalk() || map->getWalk()->step().kind != kind) {
                    phone.tap(160, 100);
                    return false;
                }
                return true;
            },
            60);
    }
    // The map may still be gliding there.
    void choose(int grid) {
        phone.run(2);
        // Asked for after the wait, since a place read while the map glides would be out of date
        // at the tap.
        const engine::Point place = map->getPlaceOf(grid);
        tap(place, 0.3);
        EXPECT_NE(map->getWalk()->step().kind, TrailStep::Select) << grid;
    }

    TrailMapScene* map;
};

TEST_F(TrailMapTest, explainsWhatIsHeldButNotWhatASwipeBeginsOn) {
    // With 60 the finger slides left in ten moves of 6 each; with 0 it rests on the same spot for
    // as long. Only the resting finger may bring up something over the map.
    for (const float way : {60.0f, 0.0f}) {
        const engine::Point place = map->getPlaceOf(kQuest);
        phone.touchBegan(0, place.x, place.y);
        for (int i = 1; i <= 10; ++i) {
            phone.run(0.1);
            phone.touchMoved(0, place.x - way * static_cast<float>(i) / 10, place.y);
        }
        phone.run(0.1);
        look("trail-held-" + std::to_string(static_cast<int>(way)));
        EXPECT_EQ(isScreenFree(), way > 0);
        phone.touchEnded(0, place.x - way, place.y);
        phone.run(1);
    }
}

// The map tells how far the crew got. But a line that never brings an answer leads home.
TEST_F(TrailMapTest, goesOnUntilTheSameAnswerIsLostAgain) {
    using Connection = GameServer::Answer::Connection;
    for (const std::string step : {"arrive", "finish"}) {
        server.answer("/user_trail_event_grids/2,1/" + step,
                      {.connection = Connection::BreaksHalfway, .times = 1});
    }
    choose(kStatue);
    ASSERT_TRUE(comesTo(TrailStep::Select));

    server.answer("/user_trail_event_grids/3,1/arrive", {.status = 500});
    // The server keeps answering 500. The first failure passes without a message, and only the
    // second in a row tells the player.
    for (const bool isLostAgain : {false, true}) {
        phone.run(2);
        tap(map->getPlaceOf(kQuest), 3);
        EXPECT_EQ(isShown("通信に失敗しました。"), isLostAgain);
    }
}

// He may look at his bonuses, or leave, before he binds himself to an enemy's level.
TEST_F(TrailMapTest, theHeaderIsHeardWhileTheTrailOffersAChoice) {
    choose(kStatue);
    ASSERT_TRUE(comesTo(TrailStep::Select));
    choose(kQuest);
    ASSERT_TRUE(comesTo(TrailStep::LevelChoice));
    phone.run(1);
    tap(42, 24);
    look("trail-bonuses-before-an-enemy");
    EXPECT_TRUE(map->popups().isOpen());
    // Buttons under the open popup are touched one by one, and none may show itself as pressed.
    for (const Button& covered : findCoveredButtons()) {
        phone.touchBegan(0, covered.place.x, covered.place.y);
        EXPECT_FALSE(covered.item && covered.item->isSelected()) << covered.name;
        phone.touchEnded(0, covered.place.x, covered.place.y);
    }
}

}  // namespace
