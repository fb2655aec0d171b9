/*
 * Checks how the ids of an island on the story map and on the voyage map turn into each other, and
 * which picture files follow from them.
 */
#include "data/world/AreaInfo.h"

#include <gtest/gtest.h>

namespace {

TEST(AreaInfoTest, KnowsItsIslandOnTheOtherMap) {
    const char* const story = "Area::Story";
    const char* const voyage = "Area::Voyage";
    EXPECT_EQ(AreaInfo::getStoryAreaId(2003, voyage), 3);
    EXPECT_EQ(AreaInfo::getStoryAreaId(2003, story), 2003);
    // Ids without a partner on the other map come back unchanged, here 5000 and 1000.
    EXPECT_EQ(AreaInfo::getStoryAreaId(5000, voyage), 5000);
    EXPECT_EQ(AreaInfo::getVoyageAreaId(3, story), 2003);
    EXPECT_EQ(AreaInfo::getVoyageAreaId(1000, story), 1000);

    AreaInfo area;
    area.areaId = 2003;
    area.areaType = story;
    EXPECT_EQ(area.getIslandIconFileName(), "island_map_2003_l.png");
    area.areaType = voyage;
    // A voyage island uses the picture of its story island: 2003 becomes 3, padded to 0003.
    EXPECT_EQ(area.getIslandIconFileName(), "island_map_0003_l.png");
    EXPECT_EQ(area.getWarpMenuIconFileName(), "island_map_0003_t.png");
    EXPECT_EQ(area.getWorldMapIslandFileName(), "island_map_0003_anim.ssd");
    area.areaId = 12000;
    EXPECT_EQ(area.getIslandIconFileName(), "island_map_12000_l.png");
}

}  // namespace
