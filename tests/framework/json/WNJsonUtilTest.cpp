#include "framework/json/WNJsonUtil.h"

#include <gtest/gtest.h>

namespace {

using namespace lussetApp::util::WNJsonUtil;

TEST(WNJsonUtilTest, writesWhatItReadInTheOrderOfTheKeys) {
    WNJsonValue value;
    ASSERT_TRUE(jsonToWNJsonValue(value, R"({"b":1,"a":[true,null,1.5,"x",{"c":[]}]})"));
    EXPECT_EQ(value.serialize(), R"({"a":[true,null,1.5,"x",{"c":[]}],"b":1})");
}

TEST(WNJsonUtilTest, leavesOutWhatWasNeverSet) {
    WNJsonValue text;
    text.setString("x");
    EXPECT_EQ(text.serialize(), "");
    WNJsonValue object;
    object.setObject({{"set", text}, {"unset", {}}});
    EXPECT_EQ(object.serialize(), R"({"set":"x"})");
}

TEST(WNJsonUtilTest, readsOnlyObjects) {
    WNJsonValue value;
    for (const char* text : {"[1]", "1", "{", ""}) {
        EXPECT_FALSE(jsonToWNJsonValue(value, text)) << text;
    }
    EXPECT_EQ(value.getInteger(), 0);
}

}  // namespace
