#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

// Decides whether a player may post a text: not with characters that the server can't store, such
// as emoji, and not with a forbidden word, however wide its letters are.
class TabooWordValidator {
public:
    explicit TabooWordValidator(std::span<const std::string_view> words);

    bool validate(std::string_view text) const;
    static bool containsEmoji(std::string_view text);

private:
    std::vector<std::string> m_words;
};
