#include "framework/ui/particles/ParticleFile.h"

#include <zlib.h>

#include <charconv>
#include <cmath>

#include "framework/core/Base64.h"

namespace {

constexpr size_t kMaxData = 64 << 20;

std::string_view trimmed(std::string_view text) {
    constexpr std::string_view kBlanks = " \t\r\n";
    const size_t start = text.find_first_not_of(kBlanks);
    return start == text.npos ? std::string_view()
                              : text.substr(start, text.find_last_not_of(kBlanks) + 1 - start);
}

// Zlib and gzip data; empty when they are damaged.
std::string inflated(const std::string& packed) {
    z_stream stream{};
    constexpr int kFindHeader = 32;
    if (inflateInit2(&stream, MAX_WBITS + kFindHeader) != Z_OK) {
        return {};
    }
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());
    std::string data;
    int result = Z_OK;
    while (result == Z_OK && data.size() < kMaxData) {
        char piece[16384];
        stream.next_out = reinterpret_cast<Bytef*>(piece);
        stream.avail_out = sizeof(piece);
        result = inflate(&stream, Z_NO_FLUSH);
        data.append(piece, sizeof(piece) - stream.avail_out);
    }
    inflateEnd(&stream);
    return result == Z_STREAM_END ? data : std::string();
}

}  // namespace

ParticleFile::ParticleFile(std::string_view text) {
    constexpr std::string_view kKey = "<key>";
    size_t place = 0;
    while ((place = text.find(kKey, place)) != text.npos) {
        place += kKey.size();
        const size_t keyEnd = text.find('<', place);
        const size_t keyClosed = text.find('>', keyEnd);
        const size_t opened = text.find('<', keyClosed);
        const size_t value = text.find('>', opened);
        if (value == text.npos) {
            return;
        }
        const std::string key(trimmed(text.substr(place, keyEnd - place)));
        // A flag is its own tag.
        const bool isTrue = text.substr(opened, 5) == "<true";
        const std::string_view content = text.substr(value + 1, text.find('<', value) - value - 1);
        m_values.emplace(key, isTrue ? "1" : trimmed(content));
        place = value;
    }
}

float ParticleFile::number(const std::string& key) const {
    const std::string value = text(key);
    float number = 0;
    std::from_chars(value.data(), value.data() + value.size(), number);
    return std::isfinite(number) ? number : 0;
}

std::string ParticleFile::text(const std::string& key) const {
    const auto found = m_values.find(key);
    return found == m_values.end() ? std::string() : found->second;
}

std::string ParticleFile::data(const std::string& key) const {
    std::string packed = text(key);
    std::erase_if(packed, [](unsigned char c) { return std::isspace(c); });
    return packed.empty() ? packed : inflated(decodeBase64(packed));
}
