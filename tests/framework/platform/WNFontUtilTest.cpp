/*
 * Checks that WNFontUtil measures text just as TextLabel lays it out, and that unusable input
 * gives no size.
 */
#include "framework/platform/WNFontUtil.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/TextLabel.h"
#include "tests/kit/TestPhone.h"

namespace {

using lussetApp::util::WNFontUtil;

TEST(WNFontUtilTest, measuresWhatALabelDraws) {
    testPhone();
    constexpr float kNoLimit = std::numeric_limits<float>::max();
    engine::Size size;
    unsigned lines = 0;
    // The second text is one character outside the 16-bit range, which takes two units in UTF-16
    // and must still be measured as one glyph.
    for (const char* text : {"海賊王 Captain 123", "𠮷"}) {
        ASSERT_TRUE(WNFontUtil::getDrawSize(size, lines, text, "none", 15, kNoLimit));
        EXPECT_EQ(size, engine::TextLabel::create(text, "none", 15)->getContentSize()) << text;
        EXPECT_EQ(lines, 1u);
    }
    ASSERT_TRUE(WNFontUtil::getDrawSize(size, lines, "海賊海賊海賊", "none", 15, 40));
    EXPECT_GT(lines, 1u);
    EXPECT_LE(size.width, 40);
}

TEST(WNFontUtilTest, hasNoSizeForNothing) {
    // Starts from values other than zero to show that a failed call resets both results.
    engine::Size size{1, 1};
    unsigned lines = 1;
    EXPECT_FALSE(WNFontUtil::getDrawSize(size, lines, nullptr, "none", 15, 100));
    EXPECT_FALSE(WNFontUtil::getDrawSize(size, lines, "text", "none", 0, 100));
    EXPECT_EQ(size, engine::Size());
    EXPECT_EQ(lines, 0u);
}

}  // namespace
