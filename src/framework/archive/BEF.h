#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct tagLT_MD159_CTX_T;

enum BEF_RESULT : uint32_t {
    BEF_RESULT_OK = 0,
    BEF_RESULT_FAILED = 0x80000000,
    BEF_ERROR_DECODE_FAILED = 0xA0000000,
    BEF_ERROR_INVALID_DATA_LENGTH = 0xA0000004,
    BEF_ERROR_PAYLOAD_TOO_LONG = 0xA0000008,
    BEF_ERROR_PAYLOAD_TOO_SHORT = 0xA0000010,
    BEF_ERROR_CHECKSUM_INCORRECT = 0xA0000020,
    BEF_ERROR_VERSION_INVALID = 0xA0000040,
    BEF_ERROR_MARKER_MISSING = 0xA0000080,
    BEF_ERROR_ENCODE_FAILED = 0xC0000000,
};

// An envelope that looks like a gzip file. Its payload is enciphered with the context's 64-bit
// block cipher. On failure the output stays as it was.
BEF_RESULT BEF_int_encode(const tagLT_MD159_CTX_T& context, std::string_view payload,
                          std::string* envelope);
BEF_RESULT BEF_int_decode(const tagLT_MD159_CTX_T& context, std::string_view envelope,
                          std::string* payload);
const char* BEF_result_to_string(BEF_RESULT result);
