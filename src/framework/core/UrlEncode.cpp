/*
 * Encodes byte by byte, so a character of several bytes becomes several groups; "-", "_" and "."
 * are encoded too.
 */
#include "framework/core/UrlEncode.h"

std::string urlEncode(std::string_view text) {
    static constexpr std::string_view kPlain =
        "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz~!*()'";
    static constexpr char kDigits[] = "0123456789abcdef";
    std::string encoded;
    for (const char character : text) {
        if (kPlain.find(character) != std::string_view::npos) {
            encoded += character;
        } else {
            // As a signed char, a byte from 0x80 up would give a negative index; 0xE3 gives "%e3".
            const auto byte = static_cast<unsigned char>(character);
            encoded += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
        }
    }
    return encoded;
}
