/*
 * Steers a ship over two small seas by touches and checks the events that Helm reports. Touches
 * are only handed in; it is update that moves the ship and returns at most one event, so each
 * touch is followed by an update where its effect counts. A scene or an edge holds the ship until
 * sailOn, and Arrived brings it to rest.
 */
#include "data/world/Helm.h"

#include <gtest/gtest.h>

namespace {

using Event = Helm::Event;

std::vector<AreaInfo> islands(std::initializer_list<int> ids) {
    std::vector<AreaInfo> areas;
    for (const int id : ids) {
        areas.push_back({.areaId = id, .areaType = MstAreaModel::AREA_TYPE_STORY});
    }
    return areas;
}

// Two seas with islands 1 to 3, and 4 and 5; the way leads over both.
const WorldMapPaths kPaths(
    {{1, 2, {{1, {0, 0}}, {1, {0, 490}}, {1, {0, 1000}}}, true},
     {2, 3, {{1, {0, 1000}}, {1, {0, 1500}}, {1, {0, 2000}}}, true},
     {3, 4, {{1, {0, 2000}}, {1, {0, 2400}}, {2, {0, 100}}, {2, {0, 500}}}, true},
     {4, 5, {{2, {0, 500}}, {2, {0, 1500}}}, true}});

// The second argument is an index into the islands of that map, not an area id: way(2, 0) starts
// at island 4. With -1 the ship starts on the way that leads in, before the first island.
WorldMapMoveInfo way(int map, int island) {
    WorldMapMoveInfo route;
    route.init(map, map == 1 ? islands({1, 2, 3}) : islands({4, 5}), kPaths);
    route.setCurrentIdx(island);
    return route;
}

// As a finger that goes so far down in its last frame. The ship follows a third of it.
Event fling(Helm& helm, float down) {
    helm.touchBegan({160, 300});
    helm.update(1);
    // Nine points are the least that make a drag instead of a tap, so the rest of the way counts
    // as a pull. A positive value sails on to the next island, a negative one back.
    helm.touchMoved({160, 300 - 9});
    helm.update(1);
    helm.touchEnded({160, 300 - 9 - down}, false);
    return helm.update(1);
}

int stepsUntil(Helm& helm, Event event) {
    for (int steps = 1; steps < 500; ++steps) {
        // The first event that is not Nothing ends the wait, so an unexpected one in between fails
        // the test instead of being passed over. Without any event in 499 updates the result is
        // -1.
        if (const Event now = helm.update(1); now != Event::Nothing) {
            EXPECT_EQ(now, event);
            return steps;
        }
    }
    return -1;
}

TEST(HelmTest, SailsPastABuoyToTheNextIsland) {
    // The buoy stands at step 1 of the path from 1 to 2, which is the point (0, 490).
    Helm helm(way(1, 0), {{1, 2, 1, {}}});
    EXPECT_TRUE(helm.isAtRest());
    EXPECT_EQ(fling(helm, 60), Event::Started);
    EXPECT_FALSE(helm.isAtRest());
    stepsUntil(helm, Event::Scene);
    EXPECT_EQ(helm.getScene()->nextAreaId, 2);
    EXPECT_GE(helm.getWay().getCurrentPoint().y, 490);
    helm.sailOn(1);
    stepsUntil(helm, Event::Arrived);
    EXPECT_TRUE(helm.isAtRest());
    EXPECT_EQ(helm.getIsland(), 1);

    // Back and forth again it has nothing more to tell.
    EXPECT_EQ(fling(helm, -60), Event::Started);
    stepsUntil(helm, Event::Arrived);
    EXPECT_EQ(helm.getIsland(), 0);
    fling(helm, 60);
    stepsUntil(helm, Event::Arrived);
    EXPECT_EQ(helm.getIsland(), 1);
}

TEST(HelmTest, CrossesTheEdgeIntoTheNextSeaAndBack) {
    Helm helm(way(1, 2), {});
    // Island 3 is the last of its sea, so even a small pull leads to the edge. The ship is not at
    // rest there: it waits for sailOn to leave the map.
    EXPECT_EQ(fling(helm, 1), Event::Edge);
    EXPECT_EQ(helm.getNextMap(), 2);
    EXPECT_FALSE(helm.isAtRest());
    helm.sailOn(1);
    stepsUntil(helm, Event::Arrived);

    Helm next(way(2, -1), {});
    next.sailOn(1);
    // The way in runs from y 100 to 500 on map 2. At 20 points an update, 400 points take 20 of
    // them.
    EXPECT_EQ(stepsUntil(next, Event::Arrived), 20);
    EXPECT_EQ(next.getIsland(), 0);
    EXPECT_TRUE(next.isAtRest());
    EXPECT_EQ(fling(next, -1), Event::Started);
    EXPECT_EQ(stepsUntil(next, Event::Edge), 5);
    EXPECT_EQ(next.getNextMap(), 1);
}

TEST(HelmTest, StopsUnderAFingerAndGoesOnWithoutIt) {
    Helm helm(way(1, 0), {});
    fling(helm, 60);
    helm.update(5);
    helm.touchBegan({160, 200});
    helm.update(5);
    // The ship stands still under the finger, yet it is not at rest, because it is still between
    // two islands. Letting go reports Started once more and takes it on to the island it was bound
    // for.
    const float place = helm.getWay().getCurrentRatio();
    helm.update(5);
    EXPECT_EQ(helm.getWay().getCurrentRatio(), place);
    EXPECT_FALSE(helm.isAtRest());
    helm.touchCancelled();
    EXPECT_EQ(helm.update(1), Event::Started);
    stepsUntil(helm, Event::Arrived);
    EXPECT_EQ(helm.getIsland(), 1);
}

TEST(HelmTest, GoesOnWhenTheFingerComesBackWithinAFrame) {
    Helm helm(way(1, 0), {});
    helm.touchBegan({160, 300});
    for (const float y : {240, 180}) {
        helm.touchMoved({160, y});
        helm.update(1);
    }
    helm.touchEnded({160, 180}, false);
    // No update lies between the release and the new touch, so Helm sees both at once. The swing
    // of the first drag must not get lost by that.
    helm.touchBegan({160, 200});
    helm.update(1);
    helm.touchEnded({160, 200}, false);
    stepsUntil(helm, Event::Started);
    stepsUntil(helm, Event::Arrived);
    EXPECT_EQ(helm.getIsland(), 1);
}

TEST(HelmTest, ArrivesWhereAFingerPullsItToTheEnd) {
    Helm helm(way(2, 0), {});
    EXPECT_EQ(fling(helm, 60), Event::Started);
    helm.touchBegan({160, 0});
    Event event = Event::Nothing;
    for (int frame = 1; frame < 200 && event == Event::Nothing; ++frame) {
        // Each frame pulls by 60 points and the ship follows by 20, so the 1000 points to the last
        // island take about 50 frames, well below the limit.
        helm.touchMoved({160, static_cast<float>(-60 * frame)});
        event = helm.update(1);
    }
    EXPECT_EQ(event, Event::Arrived);
    EXPECT_EQ(helm.getIsland(), 1);
    EXPECT_TRUE(helm.isAtRest());
}

TEST(HelmTest, TellsATapFromADrag) {
    struct {
        float moved;
        bool isOnIsland;
        bool isTap;
    } const cases[] = {{8.9f, true, true}, {9, true, false}, {0, false, false}};
    for (const auto& [moved, isOnIsland, isTap] : cases) {
        Helm helm(way(1, 0), {});
        // A tap needs less than 9 points of movement, sideways too, and has to end on an island.
        // Taking it resets it.
        helm.touchBegan({160, 200});
        helm.update(1);
        helm.touchEnded({160 + moved, 200}, isOnIsland);
        EXPECT_EQ(helm.takeTap(), isTap) << moved;
        EXPECT_FALSE(helm.takeTap());
    }
}

TEST(HelmTest, StaysWhereNothingLeadsOn) {
    WorldMapMoveInfo nowhere;
    nowhere.init(1, {}, {});
    Helm helm(nowhere, {});
    fling(helm, 60);
    EXPECT_TRUE(helm.isAtRest());
    helm.sailOn(1);
    EXPECT_EQ(helm.update(1), Event::Arrived) << "whoever waits for it goes on";
}

}  // namespace
