#include "framework/json/UtilityForJson.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <limits>

namespace {

using UtilityForJson::json2vector;

TEST(UtilityForJson, KeepsThePlaceOfEveryElement) {
    EXPECT_EQ(json2vector<int>(R"([1, 2.7, -3.9, "x", 3000000000, 1e99])"),
              (std::vector<int>{1, 2, -3, 0, std::numeric_limits<int>::max(),
                                std::numeric_limits<int>::max()}));
    EXPECT_EQ(json2vector<int64_t>("[9007199254740993]"),
              std::vector<int64_t>{9'007'199'254'740'993});
    EXPECT_EQ(json2vector<uint64_t>("[18446744073709551615]"),
              std::vector<uint64_t>{std::numeric_limits<uint64_t>::max()});
    EXPECT_EQ(json2vector<float>("[1, 0.5]"), (std::vector<float>{1, 0.5f}));
    EXPECT_EQ(json2vector<std::string>(R"(["a", 1])"), (std::vector<std::string>{"a", ""}));
    EXPECT_TRUE(json2vector<int>("5").empty());
    EXPECT_TRUE(json2vector<int>("").empty());
}

}  // namespace
