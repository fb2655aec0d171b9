/*
 * Brings typed text into one form and measures it. normalizeZenHan steps through the characters
 * and holds back each half-width kana until the next one shows whether a sound mark joins it. The
 * two counting functions work on the text as given, so a caller who wants widths to be equal has
 * to normalize first.
 */
#include "data/social/ChatText.h"

#include <algorithm>

#include "framework/core/Utf8.h"

namespace ChatText {
namespace {

// In the order of their half-width forms, from U+FF61 on.
constexpr std::u32string_view kFullWidthKana =
    U"。「」、・ヲァィゥェォャュョッーアイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホ"
    U"マミムメモヤユヨラリルレロワン゛゜";
constexpr char32_t kFirstHalfWidthKana = 0xFF61;
constexpr char32_t kVoiced = 0xFF9E;
constexpr char32_t kHalfVoiced = 0xFF9F;

char32_t toOneWidth(char32_t character) {
    // Full-width signs lie in the order of ASCII: U+FF21 is 0x20 after U+FF01, and 0x20 + 0x21
    // gives "A".
    if (character >= 0xFF01 && character <= 0xFF5E) {
        return character - 0xFF01 + U'!';
    }
    if (character >= kFirstHalfWidthKana && character <= kHalfVoiced) {
        // U+FF71 gives index 16, which is ア. The table must keep its order and an entry for each
        // code up to U+FF9F.
        return kFullWidthKana[character - kFirstHalfWidthKana];
    }
    switch (character) {
    case 0x3000: return U' ';
    case 0x2018: return U'`';
    case 0x2019: return U'\'';
    case 0x201D: return U'"';
    case 0xFFE3: return U'~';
    case 0xFFE5: return U'\\';
    default: return character;
    }
}

// The syllable with its mark, or 0 when it takes none. Those with marks follow the plain one.
char32_t withMark(char32_t kana, char32_t mark) {
    // Expects full-width kana. Unicode puts ハ, バ, パ in a row, hence 1 or 2 more; カ is followed by
    // ガ, while ヴ lies apart from ウ.
    const bool isOfHa = std::u32string_view(U"ハヒフヘホ").find(kana) != std::u32string_view::npos;
    if (mark == kHalfVoiced) {
        return isOfHa ? kana + 2 : 0;
    }
    const bool takesVoice = std::u32string_view(U"カキクケコサシスセソタチツテト").find(kana) !=
                            std::u32string_view::npos;
    return isOfHa || takesVoice ? kana + 1 : kana == U'ウ' ? U'ヴ' : 0;
}

}  // namespace

std::string normalizeZenHan(std::string_view text) {
    std::string result;
    char32_t pending = 0;  // a half-width syllable whose mark may follow
    const auto finish = [&] {
        if (pending) {
            utf8Append(result, std::exchange(pending, 0));
        }
    };
    for (Utf8Stepper stepper(text); stepper.next();) {
        const char32_t character = stepper.character();
        const bool isMark = character == kVoiced || character == kHalfVoiced;
        // ｶﾞ becomes the single ガ. In ｱﾞ the mark doesn't fit, so ア and then a full-width ゛ are
        // written.
        if (const char32_t marked = isMark && pending ? withMark(pending, character) : 0) {
            pending = marked;
            finish();
            continue;
        }
        // What is held back has to go out before the current character, or the two would change
        // places.
        finish();
        if (character >= kFirstHalfWidthKana && character < kVoiced) {
            pending = toOneWidth(character);
        } else {
            utf8Append(result, toOneWidth(character));
        }
    }
    finish();
    return result;
}

size_t countMatches(std::string_view text, std::string_view searched) {
    size_t count = 0;
    // Matches don't overlap: "aaa" holds "aa" once. An empty search text gives 0; without that
    // test the place would never advance.
    for (size_t place = 0;
         !searched.empty() && (place = text.find(searched, place)) != std::string_view::npos;
         place += searched.size()) {
        ++count;
    }
    return count;
}

size_t getLongestWordCharacterCount(std::string_view text) {
    size_t longest = 0;
    while (!text.empty()) {
        // Without a separator the end is the text's size, so the last word counts too. "ab cde"
        // gives 2, then 3.
        const size_t end = std::min(text.find_first_of(" \n"), text.size());
        longest = std::max(longest, utf8Length(text.substr(0, end)));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return longest;
}

}  // namespace ChatText
