/*
 * Converts between UTF-8, code points and UTF-16. decode() judges one character,
 * Utf8Stepper::next() walks a text with it, and the functions that count, cut, clean or widen are
 * loops over that stepper, so they all skip the same malformed bytes. utf8Truncate() alone looks
 * at raw bytes and expects well-formed text. Encoding goes through utf8Append(), which does not
 * check its character.
 */
#include "framework/core/Utf8.h"

namespace {

// Length of the well-formed character at the text's start, 0 when there is none.
size_t decode(std::string_view text, char32_t& character) {
    const auto lead = static_cast<uint8_t>(text[0]);
    if (lead < 0x80) {
        character = lead;
        return 1;
    }
    const size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    // Bytes from 0x80 to 0xBF only continue a character, 0xC0 and 0xC1 could only begin overlong
    // forms, and those above 0xF4 lead past 0x10FFFF.
    if (lead < 0xC2 || lead > 0xF4 || text.size() < length) {
        return 0;
    }
    // Keeps the lead's payload bits: for a length of 3 the mask is 0x0F, so 0xE3 leaves 3.
    character = lead & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) {
        const auto byte = static_cast<uint8_t>(text[i]);
        if ((byte & 0xC0) != 0x80) {
            return 0;
        }
        character = character << 6 | (byte & 0x3F);
    }
    // Indexed by length, this refuses characters written with more bytes than they need: 0xE0 0x80
    // 0x80 decodes to 0, below 0x800.
    static constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = character >= 0xD800 && character < 0xE000;
    return character >= kSmallest[length] && character <= 0x10FFFF && !isSurrogate ? length : 0;
}

}  // namespace

bool Utf8Stepper::next() {
    m_start = m_end;
    while (m_start < m_text.size()) {
        if (const size_t length = decode(m_text.substr(m_start), m_character)) {
            m_end = m_start + length;
            return true;
        }
        // After a failure only one byte is skipped, so a good character right behind a broken one
        // is still found.
        ++m_start;
    }
    // Makes bytes() empty at the end, and further calls keep returning false.
    m_end = m_start;
    return false;
}

size_t utf8Length(std::string_view text) {
    size_t length = 0;
    for (Utf8Stepper stepper(text); stepper.next();) {
        ++length;
    }
    return length;
}

std::string utf8Prefix(std::string_view text, size_t characters) {
    std::string prefix;
    for (Utf8Stepper stepper(text); characters > 0 && stepper.next(); --characters) {
        prefix += stepper.bytes();
    }
    return prefix;
}

std::string_view utf8Truncate(std::string_view text, size_t bytes) {
    if (text.size() <= bytes) {
        return text;
    }
    // The byte at the cut must begin a character; while it continues one, the cut moves back. A
    // three-byte character cut at 2 leaves nothing.
    while (bytes > 0 && (static_cast<uint8_t>(text[bytes]) & 0xC0) == 0x80) {
        --bytes;
    }
    return text.substr(0, bytes);
}

std::string utf8Clean(std::string_view text) {
    std::string clean;
    clean.reserve(text.size());
    for (Utf8Stepper stepper(text); stepper.next();) {
        clean += stepper.bytes();
    }
    return clean;
}

void utf8Append(std::string& text, char32_t character) {
    if (character < 0x80) {
        text += static_cast<char>(character);
        return;
    }
    // The number of bytes after the lead, each of which carries six bits.
    const int more = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    static constexpr int kLeads[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(kLeads[more] | character >> (6 * more));
    for (int i = more - 1; i >= 0; --i) {
        text += static_cast<char>(0x80 | (character >> (6 * i) & 0x3F));
    }
}

std::u16string utf8ToUtf16(std::string_view text) {
    std::u16string wide;
    // Enough for any text, as no character needs more units than it has bytes.
    wide.reserve(text.size());
    for (Utf8Stepper stepper(text); stepper.next();) {
        const char32_t c = stepper.character();
        if (c < 0x10000) {
            wide += static_cast<char16_t>(c);
        } else {
            // For 0x1F600 the rest is 0xF600: its upper bits give 0xD83D and its lower ten 0xDE00.
            wide += static_cast<char16_t>(0xD800 + ((c - 0x10000) >> 10));
            wide += static_cast<char16_t>(0xDC00 + ((c - 0x10000) & 0x3FF));
        }
    }
    return wide;
}

std::string utf16ToUtf8(std::u16string_view text) {
    std::string narrow;
    narrow.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        char32_t c = text[i];
        const bool isHigh = c >= 0xD800 && c < 0xDC00;
        if (isHigh && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000) {
            c = 0x10000 + ((c - 0xD800) << 10) + (text[++i] - 0xDC00);
        } else if (c >= 0xD800 && c < 0xE000) {
            // Half a surrogate pair has no UTF-8 form and is dropped.
            continue;
        }
        utf8Append(narrow, c);
    }
    return narrow;
}
