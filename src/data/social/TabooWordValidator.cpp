/*
 * Checks a text for emoji and forbidden words. The words are folded once on construction and each
 * text in the same way, so different widths of a letter match.
 */
#include "data/social/TabooWordValidator.h"

#include <algorithm>

#include "data/social/ChatText.h"
#include "framework/core/Utf8.h"

TabooWordValidator::TabooWordValidator(std::span<const std::string_view> words) {
    for (const std::string_view word : words) {
        m_words.push_back(ChatText::normalizeZenHan(word));
    }
}

bool TabooWordValidator::validate(std::string_view text) const {
    const std::string folded = ChatText::normalizeZenHan(text);
    // Emoji are sought in the text as typed, not in the folded one.
    return !containsEmoji(text) &&
           std::none_of(m_words.begin(), m_words.end(),
                        [&](const std::string& word) { return folded.find(word) != folded.npos; });
}

bool TabooWordValidator::containsEmoji(std::string_view text) {
    // Higher characters take four bytes in UTF-8: U+1F600 is refused, U+3042 passes.
    constexpr char32_t kLastOfThreeBytes = 0xFFFF;
    for (Utf8Stepper stepper(text); stepper.next();) {
        if (stepper.character() > kLastOfThreeBytes) {
            return true;
        }
    }
    return false;
}
