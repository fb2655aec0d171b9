#include "framework/core/TextTools.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

using namespace UtilityForKorvel;
using Parts = std::vector<std::string>;

TEST(TextTools, CutsAndReplaces) {
    std::string text = "aaa";
    strReplace(text, "a", "aa");
    EXPECT_EQ(text, "aaaaaa");
    EXPECT_EQ(SplitString("a,,b,", ","), (Parts{"a", "", "b", ""}));
    EXPECT_EQ(SplitString("", ","), Parts{""});
    EXPECT_EQ(TrimString("  x y "), "x y");
    EXPECT_EQ(TrimString("   "), "");
    EXPECT_EQ(stripFilenameFromURL("http://x/y.nty"), "y.nty");
    EXPECT_EQ(stripFilenameFromURL("y.nty"), "");
    EXPECT_EQ(convertFilenameOgg2Awb("bgm_01.ogg"), "bgm_01.awb");
    EXPECT_EQ(convertFilenameOgg2Awb(".ogg"), ".ogg");
}

TEST(TextTools, ComparesWhatPlayersType) {
    EXPECT_EQ(toNormalizeStr("Ａｂ１　ひらがな漢\xe3\x81"), "Ab1 ヒラガナ漢");
    EXPECT_EQ(getUTF8StrLenSingleByte("\xef\xbb\xbf"
                                      "abひ"),
              2);
}

TEST(TextTools, ReadsNumbers) {
    const struct {
        const char* text;
        int number;
        int64_t big;
    } kCases[] = {
        {"12.9", 12, 12},   {"-3.5x", -3, -3},
        {"1e3", 1000, 1},   {"abc", 0, 0},
        {"nan", 0, 0},      {"3000000000", std::numeric_limits<int>::max(), 3'000'000'000},
        {"  42abc", 42, 42}};
    for (const auto& given : kCases) {
        EXPECT_EQ(stringToInteger(given.text), given.number) << given.text;
        EXPECT_EQ(stringToBigint(given.text), given.big) << given.text;
    }
    EXPECT_EQ(integerToZenkakuString(-10), "-１０");
    EXPECT_FALSE(isDigits(""));
    EXPECT_FALSE(isDigits("12a"));
}

}  // namespace
