/*
 * Checks that after registration each way out has a screen behind it.
 */
#include "app/Screens.h"

#include <gtest/gtest.h>

#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"

namespace {

TEST(ScreensTest, eachWayOutLeadsSomewhere) {
    registerScreens();
    // Walks the enum by number, so Alliance must stay its first value and WorldMap its last.
    for (auto way = WayOut::Alliance; way <= WayOut::WorldMap;
         way = static_cast<WayOut>(static_cast<int>(way) + 1)) {
        // The map needs to know where to.
        EXPECT_TRUE(way == WayOut::QuestMap ? ScreenEntries::areaMap.isThere()
                                            : WaysOut::entry(way).isThere())
            << static_cast<int>(way);
    }
}

}  // namespace
