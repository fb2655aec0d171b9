/*
 * Checks the search for taboo words, first with a short list and then with the full one, and the
 * text helpers that deal with character widths and counts.
 */
#include "data/social/TabooWordValidator.h"

#include <gtest/gtest.h>

#include "data/social/ChatText.h"
#include "data/social/TabooWords.h"

namespace {

using namespace std::string_view_literals;

TEST(TabooWords, AreFoundInEveryWidth) {
    constexpr std::array words{"bad"sv, ".com"sv, "ガッコウ"sv, "ﾊﾟﾝ"sv, "ｗｅｂ"sv};
    const TabooWordValidator validator(words);
    // The width of a character makes no difference, in the list or in the text: half-width ﾊﾟﾝ
    // finds パン, whose mark is part of the letter, but not ハン. Hiragana isn't taken for katakana,
    // and an emoji fails without any word.
    const struct {
        std::string text;
        bool isAllowed;
    } kCases[] = {
        {"", true},           {"good morning", true}, {"not bad!", false},
        {"Bad", true},                         // the list spells out each case
        {"ｂａｄ", false},    {"acom", true},  // a dot is a dot
        {"a．ｃｏｍ", false}, {"ｶﾞｯｺｳ", false},       {"がっこう", true},
        {"パン", false},      {"ハン", true},         {"my web", false},
        {"海へ😀", false},
    };
    for (const auto& given : kCases) {
        EXPECT_EQ(validator.validate(given.text), given.isAllowed) << given.text;
    }
    EXPECT_TRUE(TabooWordValidator({}).validate("anything"));
    const TabooWordValidator all(TabooWords::all());
    EXPECT_FALSE(all.validate("see <url=x>"));
    for (const char* const harmless :
         {"ケンくんにカフェラテ", "ちびっこのかたわらで", "ながいじかん", "楽しいしね", "シネマ",
          "パチンコ", "めくらまし", "ところすごい", "ピエロいる", "カタワレ", "非人道的", "土人形",
          "潮吹き", "チビッコ", "ガイジン", "エンコード", "答えろいますぐ", "ashita",
          // Parts of two words that meet, or of a longer one.
          "いま仕事中だし", "100まんこえた", "ワンマンコンサート", "うちんこ", "行きちがい",
          "えらぶほう", "アニメクラブ", "ニガーイ", "彼氏ねてる", "Shitamachi", "ASHITA", "warmth",
          "もう少しねばろう", "少しねようかな", "属性交互にたたいて"}) {
        EXPECT_TRUE(all.validate(harmless)) << harmless;
    }
}

TEST(ChatText, KnowsItsWordsAndWidths) {
    using namespace ChatText;
    EXPECT_EQ(normalizeZenHan("ＡＢＣ１２３　￥"), "ABC123 \\");
    // A voiced mark joins the letter before it where such a letter exists, as in ガ and ヴ. After 。
    // or ア it stays on its own.
    EXPECT_EQ(normalizeZenHan("ｶﾞｯｺｳ｡ﾞｱﾞｳﾞ漢字ひらA"), "ガッコウ。゛ア゛ヴ漢字ひらA");
    // Matches don't overlap: "aa" fits at three places in "aaaa" but counts twice.
    EXPECT_EQ(countMatches("aaaa", "aa"), 2);
    EXPECT_EQ(countMatches("aaaa", ""), 0);
    // Characters count and not bytes: 海賊 is 2, so abcd wins with 4.
    EXPECT_EQ(getLongestWordCharacterCount("海賊  \nabcd x"), 4);
    EXPECT_EQ(getLongestWordCharacterCount(" \n "), 0);
}

}  // namespace
