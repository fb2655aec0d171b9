#include "framework/archive/LTF.h"

#include <cstring>

#include "framework/core/LTDateTime.h"

namespace {

constexpr size_t kFieldsSize = 60;

}  // namespace

LTF_HEADER LTF_init_header() {
    LTF_HEADER header{0x7F, 'E', 'L', 'F', 1, 1, 1, 8, 8};
    header[16] = 2;
    header[18] = 0x16;
    header[20] = 1;
    header[28] = 64;
    header[40] = 64;
    return header;
}

size_t LTF_create_binary(const LTF_HEADER& header, void* out, size_t size) {
    if (size < header.size()) {
        return 0;
    }
    std::memcpy(out, header.data(), kFieldsSize);
    return kFieldsSize;
}

uint32_t LTF_create_timestamp(const lussetBase::util::LTDateTime& time) {
    const auto year = static_cast<uint32_t>(time.year());
    const uint32_t days = 365 * year + year / 4 - year / 100 + year / 400 +
                          static_cast<uint32_t>(time.day()) +
                          306 * static_cast<uint32_t>(time.month()) / 10 - 428;
    const uint32_t seconds = days * 86400 + 3600 * static_cast<uint32_t>(time.hour()) +
                             60 * static_cast<uint32_t>(time.minute()) +
                             static_cast<uint32_t>(time.second()) + 1049437696;
    return __builtin_bswap32(seconds);
}
