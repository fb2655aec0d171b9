/*
 * Pins the results of the text helpers, mostly through tables of input and expected output. The
 * cases dwell on the edges: empty texts, broken UTF-8, numbers out of range and format strings
 * that don't fit their arguments. The tests share no state, so each can run alone.
 */
#include "framework/core/TextTools.h"

#include <gtest/gtest.h>

#include <limits>

#include "framework/core/Base64.h"
#include "framework/core/LT_UUID.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UrlEncode.h"
#include "framework/core/Utf8.h"

namespace {

using namespace UtilityForKorvel;
using lussetBase::Data::LT_UUID;
using Parts = std::vector<std::string>;

TEST(TextTools, CutsAndReplaces) {
    std::string text = "aaa";
    // The search goes on behind the inserted text. Three letters become six; searching the
    // inserted "aa" again would never end.
    strReplace(text, "a", "aa");
    EXPECT_EQ(text, "aaaaaa");
    // Empty parts are kept, also behind a trailing separator, and an empty text is one empty part
    // rather than none.
    EXPECT_EQ(SplitString("a,,b,", ","), (Parts{"a", "", "b", ""}));
    EXPECT_EQ(SplitString("", ","), Parts{""});
    EXPECT_EQ(TrimString("  x y "), "x y");
    EXPECT_EQ(TrimString("   "), "");
    EXPECT_EQ(stripFilenameFromURL("http://x/y.nty"), "y.nty");
    EXPECT_EQ(stripFilenameFromURL("y.nty"), "");
    EXPECT_EQ(convertFilenameOgg2Awb("bgm_01.ogg"), "bgm_01.awb");
    // A bare extension has no name to convert and stays as it is.
    EXPECT_EQ(convertFilenameOgg2Awb(".ogg"), ".ogg");
}

TEST(TextTools, ComparesWhatPlayersType) {
    // Full-width letters, digits and the wide space become ASCII, hiragana becomes katakana, and
    // the sequence cut off at the end is dropped.
    EXPECT_EQ(toNormalizeStr("Ａｂ１　ひらがな漢\xe3\x81"), "Ab1 ヒラガナ漢");
    EXPECT_EQ(getUTF8StrLenSingleByte("\xef\xbb\xbf"
                                      "abひ"),
              2);
}

TEST(TextTools, ReadsNumbers) {
    // The two readers differ: stringToInteger understands exponents and stops at the largest int,
    // while stringToBigint ends at the "e" of "1e3" and has room for 3000000000.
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

TEST(Utf8Test, leavesOutWhatIsNoText) {
    // Dropped are a stray continuation byte, an overlong slash (C0 AF), a surrogate (ED A0 80), a
    // value above U+10FFFF, a five-byte form and sequences cut short. The valid character that
    // follows must survive, as the "z" does.
    const std::pair<std::string, std::string> cases[] = {
        {"aé海😀", "aé海😀"}, {"a\x80z", "az"},       {"\xC0\xAF/", "/"},
        {"\xE6\xB5z", "z"}, {"\xED\xA0\x80z", "z"}, {"\xF4\x90\x80\x80z", "z"},
        {"\xE6", ""},       {"\xF0\x9F\x98", ""},   {"\xF8\x88\x80\x80\x80z", "z"},
    };
    for (const auto& [text, clean] : cases) {
        EXPECT_EQ(utf8Clean(text), clean);
        EXPECT_EQ(utf16ToUtf8(utf8ToUtf16(text)), clean);
    }
    EXPECT_EQ(utf8Length("aé海😀"), 4u);
    EXPECT_EQ(utf8Prefix("海賊王", 2), "海賊");
    // The limit is in bytes: each character takes three, so the second would end at 6 and is left
    // out whole.
    EXPECT_EQ(utf8Truncate("海賊王", 5), "海");
    EXPECT_EQ(utf16ToUtf8(u"a\xD800z"), "az");
}

TEST(TextFormatTest, fillsConversionsByTheirArgumentsType) {
    // The argument's own type decides how it is shown, so a wrong conversion can't misread memory.
    // A missing argument leaves nothing behind, and unknown conversions stay as written.
    const std::pair<std::string, std::string> cases[] = {
        {formatText("%d/%02d %s%%", 7, 3, "x"), "7/03 x%"},
        {formatText("%.1f|%5d|%-3d|", 1.25, 42, 1), "1.2|   42|1  |"},
        {formatText("%2$s%1$s", "a", std::string("b")), "ba"},
        {formatText("%s", 12), "12"},  // a misfit is shown plainly
        {formatText("%d", "text"), "text"},
        {formatText("%d and %s", 1), "1 and "},
        {formatText("%n%q 100%"), "%n%q 100%"},
        {formatText("%999999999d", 1).substr(0, 2), "  "},
        {formatText("%llu", int64_t{1} << 40), "1099511627776"},
    };
    for (const auto& [shown, expected] : cases) {
        EXPECT_EQ(shown, expected);
    }
    EXPECT_TRUE(hasFormat("%s は %d 個", "sd"));
    // The second text lists the expected conversions in order; a different kind, one too many or a
    // lone "%" is a mismatch.
    EXPECT_FALSE(hasFormat("%s", "d"));
    EXPECT_FALSE(hasFormat("%d%d", "d"));
    EXPECT_FALSE(hasFormat("100%", ""));
}

TEST(TextFormatTest, putsNamedValuesIn) {
    const std::map<std::string, std::string> values = {{"A", "[B]"}, {"B", "b"}};
    // Inserted values aren't searched again: [A] gives "[B]", which stays. The unknown [C] and the
    // unpaired bracket stay too.
    EXPECT_EQ(formatNamedValues("[A]/x?[B]=[C][[B]][", values), "[B]/x?b=[C][b][");
    EXPECT_EQ(formatNamedValues("", values), "");
}

TEST(UuidTest, printsItsDigitsInGroups) {
    const LT_UUID uuid{1, 2};
    EXPECT_EQ(uuid.toGuidString(), "00000000-0000-0001-0000-000000000002");
    EXPECT_EQ(uuid.toString(), "00000000000000010000000000000002");
    EXPECT_NE(LT_UUID::create().toString(), LT_UUID::create().toString());
}

TEST(Base64Test, usesItsOwnThreeCharacters) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {std::string(1, '\0'), "AA__"}, {"\xFB\xEF\xFF", "..,,"}, {"ab", "YWI_"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(LT_rb64_encode(bytes), text);
        EXPECT_EQ(LT_rb64_decode(text), bytes);
    }
    std::string all;
    for (int i = 0; i < 1000; ++i) {
        all += static_cast<char>(i * 7);
        ASSERT_EQ(LT_rb64_decode(LT_rb64_encode(all)), all);
    }
    // Line breaks within the text and after it are skipped.
    EXPECT_EQ(LT_rb64_decode("YW\nI_\r\n"), "ab");
    for (const char* broken : {"YWI", "Y", "%%%%", "_AAA"}) {
        EXPECT_EQ(LT_rb64_decode(broken), "") << broken;
    }
}

TEST(UrlEncodeTest, keepsFewCharacters) {
    EXPECT_EQ(urlEncode("a-b c~!*()'.海"), "a%2db%20c~!*()'%2e%e6%b5%b7");
}

}  // namespace
