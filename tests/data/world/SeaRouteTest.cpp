/*
 * Checks how paths are loaded and joined into one route, how the ship moves along it and what the
 * world map remembers. A route is measured in points along its steps, and a ratio is the part of
 * its whole length. It runs from the first island to the last reachable one, with a piece before
 * and after where paths come from or lead to another map. Indexes count the reachable islands from
 * 0.
 */
#include "data/world/WorldMapCondition.h"
#include "data/world/WorldMapMoveInfo.h"
#include "db/master/MstArea.h"
#include "db/master/MstWorldMapPath.h"
#include "tests/kit/MasterTest.h"

namespace {

class SeaRouteTest : public MasterTest {
protected:
    static std::vector<AreaInfo> islands(std::initializer_list<int> ids) {
        std::vector<AreaInfo> areas;
        for (const int id : ids) {
            areas.push_back({.areaId = id, .areaType = MstAreaModel::AREA_TYPE_STORY});
        }
        return areas;
    }
    // Straight to the right, on one map.
    static WorldMapPath way(int from, int to, float x, bool isOpen = true) {
        // Each path is 100 points long with a step after 60, which makes the distances below easy
        // to add up.
        return {from, to, {{1, {x, 0}}, {1, {x + 60, 0}}, {1, {x + 100, 0}}}, isOpen};
    }
};

TEST_F(SeaRouteTest, JoinsIslands) {
    // The steps of the first path are stored in the wrong order on purpose; seqNo has to sort
    // them.
    addRows<masterdb9::MstWorldMapPath>(
        "prevAreaId, nextAreaId, seqNo, mapTypeId, x, y",
        "(11, 12, 2, 3, 30, 40), (11, 12, 1, 3, 0, 0), (12, 13, 1, 4, 5, 5), (21, 22, 1, 9, 0, 0)");
    addRows<masterdb9::MstArea>("areaId, mapTypeId, enable, areaType",
                                "(11, 3, 1, 'StoryArea'), (12, 3, 1, 'StoryArea')");
    const WorldMapPaths paths = WorldMapPaths::load(3);
    // The path from 12 to 13 counts although its step lies on map 4, because island 12 is on map
    // 3. The one from 21 to 22 touches no island of the map.
    EXPECT_EQ(paths.getPathCount(), 2u);
    // From (0, 0) to (30, 40) it is 50, in either direction. Islands without a path of their own
    // between them give -1, even if a third one joins them.
    EXPECT_EQ(paths.getDistance(12, 11), 50);
    EXPECT_EQ(paths.getDistance(11, 13), -1);
    // Asked against its stored direction, a path comes back reversed and begins at its last point.
    EXPECT_EQ(paths.getPositionListFrom2Area(12, 11).front().point, engine::Point(30, 40));
    EXPECT_EQ(paths.getPositionListFromAreaAndDirection(12, true).size(), 1u);
    EXPECT_EQ(paths.getPositionListFromAreaAndDirection(12, false).front().point,
              engine::Point(30, 40));
    EXPECT_TRUE(paths.getPositionListFromAreaAndDirection(13, true).empty());
}

TEST_F(SeaRouteTest, SailsFromIslandToIsland) {
    WorldMapMoveInfo ship;
    ship.init(1, islands({1, 2, 3, 4}),
              WorldMapPaths({way(1, 2, 0), way(2, 3, 100), way(3, 4, 200, false)}));
    EXPECT_EQ(ship.getReachableAreaCount(), 3) << "the fourth is closed";
    EXPECT_EQ(ship.convAreaIdToIdx(3), 2);
    EXPECT_EQ(ship.convIdxToAreaId(3), -1);
    ship.setCurrentIdx(0);
    EXPECT_EQ(ship.getCurrentPoint(), engine::Point(0, 0));
    EXPECT_FALSE(ship.movePosVelStart(-1)) << "nothing lies before the first";
    ASSERT_TRUE(ship.movePosVelStart(1));
    // Starts at 1 so that the update that arrives is counted too: 100 points at 20 each take 5.
    int frames = 1;
    while (!ship.moveUpdate() && frames < 100) {
        ++frames;
    }
    EXPECT_EQ(frames, 5) << "20 points a frame at first";
    EXPECT_EQ(ship.getCurrentIdx(), 1);
    EXPECT_EQ(ship.getCurrentPoint(), engine::Point(100, 0));
    // Step 1 of the second path lies at x 160, and the open route is 200 long, so the ratio is
    // 0.8.
    EXPECT_EQ(ship.getBuoyRatio(1, 1), 0.8f);

    EXPECT_TRUE(ship.addCurPosOfs(15));
    EXPECT_FLOAT_EQ(ship.getCurrentPoint().x, 115);
    EXPECT_EQ(ship.getCurrentIdx(), 1);
    // From 115 five moves of 20 reach the end at 200, where the ship is held. The others change
    // nothing.
    for (int i = 0; i < 10; ++i) {
        ship.addCurPosOfs(20);
    }
    EXPECT_FALSE(ship.addCurPosOfs(20)) << "the end of the way";
    EXPECT_EQ(ship.getCurrentIdx(), 2);
}

TEST_F(SeaRouteTest, EndsAtTheFirstClosedStretch) {
    WorldMapMoveInfo ship;
    ship.init(1, islands({1, 2, 3, 4}),
              WorldMapPaths({way(1, 2, 0), way(2, 3, 100, false), way(3, 4, 200)}));
    EXPECT_EQ(ship.getReachableAreaCount(), 2);
    // The open path from 3 to 4 does not help behind a closed one. An index beyond the reachable
    // islands is held at the last, here index 1 with island 2.
    ship.setCurrentIdx(3);
    EXPECT_EQ(ship.convIdxToAreaId(ship.getCurrentIdx()), 2);
}

TEST_F(SeaRouteTest, ComesFromTheMapBeforeAndLeavesForTheNext) {
    // Only the first step lies on map 7, so on this map the way in begins at x -40. In the same
    // way the way out ends at x 160, since its last step is on map 8.
    WorldMapPath in = way(9, 1, -100);
    in.steps.front().mapTypeId = 7;
    WorldMapPath out = way(2, 5, 100);
    out.steps.back().mapTypeId = 8;
    constexpr float kBeforeItsEnd = 0.99f;  // there the next map's picture takes over
    // The voyage has the story's maps, with numbers of its own.
    for (const int first : {0, MstMapTypeModel::VOYAGE_MAP_TYPE_ID}) {
        WorldMapMoveInfo ship;
        ship.init(first + 1, islands({1, 2}), WorldMapPaths({in, way(1, 2, 0), out}));
        // Paths hold the story's map numbers; on the voyage the neighbours must come out shifted
        // by the same amount as the map itself.
        EXPECT_EQ(ship.getPrevMapTypeId(), first + 7);
        EXPECT_EQ(ship.getNextMapTypeId(), first + 8);
        // 40 points lead in, 100 to the second island, 60 out.
        ship.setCurrentIdx(-1);
        EXPECT_EQ(ship.getCurrentPoint(), engine::Point(-40, 0));
        // The route is 40 + 100 + 60 = 200 points long. The way in ends at 39.6 / 200 = 0.198 and
        // the way out begins at 1 - 59.4 / 200 = 0.703.
        EXPECT_FLOAT_EQ(ship.getLeadInRatio(), 40 * kBeforeItsEnd / 200);
        EXPECT_FLOAT_EQ(ship.getLeadOutRatio(), 1 - 60 * kBeforeItsEnd / 200);
        ship.setCurrentIdx(0);
        EXPECT_EQ(ship.getCurrentPoint(), engine::Point(0, 0));
        // With a way out, an index past the last island means its end and not the island at x 100.
        ship.setCurrentIdx(9);
        EXPECT_EQ(ship.getCurrentPoint(), engine::Point(160, 0));
    }
}

TEST_F(SeaRouteTest, StaysWhereNoIslandIs) {
    WorldMapMoveInfo ship;
    ship.init(1, {}, {});
    EXPECT_TRUE(ship.isEndNode());
    ship.setCurrentIdx(3);
    EXPECT_FALSE(ship.movePosVelStart(1));
    EXPECT_FALSE(ship.moveUpdate());
    EXPECT_EQ(ship.getCurrentPoint(), engine::Point());
}

TEST_F(SeaRouteTest, RemembersWhereThePlayerLooked) {
    using Condition = WorldMapCondition;
    EXPECT_EQ(Condition::getMapId(WorldMap::STORY), 1);
    EXPECT_EQ(Condition::getMapId(WorldMap::VOYAGE), 501);
    Condition::setCondition(WorldMap::VOYAGE, 503, 2);
    // What is stored for the tutorial must not show up in the story or the voyage.
    Condition::setCondition(WorldMap::TUTORIAL, 9, 9);
    EXPECT_EQ(Condition::getMapId(WorldMap::VOYAGE), 503);
    EXPECT_EQ(Condition::getAreaIndex(WorldMap::VOYAGE), 2);
    EXPECT_EQ(Condition::getAreaIndex(WorldMap::STORY), 0);
}

}  // namespace
