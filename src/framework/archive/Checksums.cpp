/*
 * Computes running checksums over memory, and over streams and files by passing the sum from piece
 * to piece.
 */
#include "framework/archive/Checksums.h"

#include <zlib.h>

#include <array>

#include "framework/core/File.h"

namespace {

// Built at compile time. Each entry is what eight shifts make of one byte, with 0x8408 as the
// reversed polynomial; entry 1 is 0x1189.
constexpr std::array<uint16_t, 256> kCrc16Table = [] {
    std::array<uint16_t, 256> table{};
    for (unsigned i = 0; i < table.size(); ++i) {
        unsigned value = i;
        for (int bit = 0; bit < 8; ++bit) {
            value = value >> 1 ^ (value & 1 ? 0x8408 : 0);
        }
        table[i] = static_cast<uint16_t>(value);
    }
    return table;
}();

}  // namespace

uint32_t LT_crc32(uint32_t crc, const void* data, size_t length) {
    // zlib answers 0 for a null pointer, so an empty piece without data would otherwise lose the
    // sum so far.
    return length == 0
               ? crc
               : static_cast<uint32_t>(::crc32_z(crc, static_cast<const Bytef*>(data), length));
}

uint32_t LT_crc16(uint32_t crc, const void* data, size_t length) {
    auto* bytes = static_cast<const uint8_t*>(data);
    for (size_t i = 0; i < length; ++i) {
        crc = kCrc16Table[(crc ^ bytes[i]) & 0xFF] ^ crc >> 8;
    }
    return crc;
}

uint32_t LT_adler32(uint32_t start, const void* data, size_t length) {
    // Null gives 0, where zlib itself would answer 1, its usual start.
    return data ? static_cast<uint32_t>(::adler32_z(start, static_cast<const Bytef*>(data), length))
                : 0;
}

std::optional<uint32_t> LT_crc_from_stream(lussetBase::IO::Stream& stream, LT_CHECKSUM function) {
    uint32_t sum = 0;
    const bool isWhole = lussetBase::IO::readPieces(stream, [&](std::string_view piece) {
        sum = function(sum, piece.data(), piece.size());
        return true;
    });
    // The sum of a part is dropped.
    return isWhole ? std::optional(sum) : std::nullopt;
}

std::optional<uint32_t> LT_crc_from_file(const std::string& path, LT_CHECKSUM function) {
    const auto file = lussetBase::IO::File::open(path, FILE_MODE_READ);
    return file ? LT_crc_from_stream(*file, function) : std::nullopt;
}
