/*
 * Checks that refresh() changes the one RZAppConfig object in place, so a reference taken before
 * the file exists shows its values afterwards.
 */
#include <gtest/gtest.h>

#include "db/models/RZAppConfig.h"
#include "tests/kit/DeviceStorage.h"

namespace {

TEST(RZAppConfig, FollowsItsFile) {
    const DeviceStorage device;
    RZAppConfig::dispose();
    const RZAppConfig& config = RZAppConfig::getInstance();
    EXPECT_FALSE(config.enableCri);
    EXPECT_EQ(config.questFriendTimeCoefficient, 0);

    device.put("assets/app_config.json",
               R"({"serial_code_input_mode":3,"enable_mat":1,"label_min_value":7,
                             "reprint_colosseum_day_of_week":[0,6]})");
    // The second load shows that the day list is replaced and not appended to. The mode 3 in the
    // file comes out as 0 both times.
    for (int loads = 0; loads < 2; ++loads) {
        RZAppConfig::refresh();
        EXPECT_EQ(config.serialCodeInputMode, 0);
        EXPECT_TRUE(config.enableCri);
        EXPECT_TRUE(config.enableMat);
        EXPECT_EQ(config.labelMinValue, 7);
        EXPECT_EQ(config.questFriendTimeCoefficient, 1);
        EXPECT_EQ(config.reprintColosseumDayOfWeek, (std::vector<int64_t>{0, 6}));
    }
    // Text that can't be parsed leaves the last values standing.
    device.put("assets/app_config.json", "{");
    RZAppConfig::refresh();
    EXPECT_EQ(config.labelMinValue, 7);
    RZAppConfig::dispose();
}

}  // namespace
