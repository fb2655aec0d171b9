#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

// The one UTF-8 reader: strict, and bytes that are no text are passed over.
class Utf8Stepper {
public:
    explicit Utf8Stepper(std::string_view text) : m_text(text) {}

    // Goes to the next character; false at the end of the text.
    bool next();

    char32_t character() const { return m_character; }
    // The current character's bytes.
    std::string_view bytes() const { return m_text.substr(m_start, m_end - m_start); }
    // Where the current character begins and ends in the text.
    size_t start() const { return m_start; }
    size_t end() const { return m_end; }

private:
    std::string_view m_text;
    size_t m_start = 0;
    size_t m_end = 0;
    char32_t m_character = 0;
};

size_t utf8Length(std::string_view text);
// The first characters, at most so many.
std::string utf8Prefix(std::string_view text, size_t characters);
// The longest beginning that fits into so many bytes and ends at a character's border.
std::string_view utf8Truncate(std::string_view text, size_t bytes);
// The text without the bytes that are no UTF-8.
std::string utf8Clean(std::string_view text);
void utf8Append(std::string& text, char32_t character);

// Texts travel to and from Java in this form.
std::u16string utf8ToUtf16(std::string_view text);
std::string utf16ToUtf8(std::u16string_view text);
