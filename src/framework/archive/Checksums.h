#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>

namespace lussetBase::IO {
class Stream;
}

using LT_CHECKSUM = uint32_t (*)(uint32_t start, const void* data, size_t length);

// Each goes on from what it answered before. The system starts all three from 0.
uint32_t LT_crc32(uint32_t crc, const void* data, size_t length);
uint32_t LT_crc16(uint32_t crc, const void* data, size_t length);
uint32_t LT_adler32(uint32_t start, const void* data, size_t length);

// Over the whole stream or file; nothing when it can't be read to its end.
std::optional<uint32_t> LT_crc_from_stream(lussetBase::IO::Stream& stream,
                                           LT_CHECKSUM function = LT_crc32);
std::optional<uint32_t> LT_crc_from_file(const std::string& path, LT_CHECKSUM function = LT_crc32);
