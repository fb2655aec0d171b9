/*
 * Packs a payload into an enciphered envelope and unpacks it again. Encoding writes a 10-byte
 * gzip-like header in the clear, then a 16-byte inner header with version, markers, checksum and
 * length, then the payload, filled up to whole blocks of 16. All but the outer header is
 * enciphered in place. Decoding goes the same way back and checks each field before it hands
 * anything out.
 */
#include "framework/archive/BEF.h"

#include <cstdlib>

#include "framework/archive/Checksums.h"
#include "framework/archive/CipherTables.h"
#include "framework/archive/LT_MD144.h"
#include "framework/archive/LT_MD159.h"
#include "framework/core/ByteOrder.h"

namespace {

constexpr size_t kOuterHeader = 10;
constexpr size_t kInnerHeader = 16;
constexpr size_t kHeaders = kOuterHeader + kInnerHeader;
constexpr size_t kAlignment = 16;
constexpr uint16_t kVersion = 1;

// Rounds up to whole blocks: 0 stays 0, 1 and 16 give 16, 17 gives 32.
constexpr size_t aligned(size_t size) {
    return (size + kAlignment - 1) / kAlignment * kAlignment;
}

}  // namespace

BEF_RESULT BEF_int_encode(const tagLT_MD159_CTX_T& context, std::string_view payload,
                          std::string* envelope) {
    // The limit leaves room for headers and padding, so the whole size fits the int that the
    // cipher takes.
    if (!context.small || payload.size() > INT32_MAX - kHeaders - kAlignment) {
        return BEF_ERROR_ENCODE_FAILED;
    }
    std::string result = "\x1f\x8b\x08";
    // Added by itself, since a zero within the literal would end it.
    result += '\0';
    appendLittleEndian(result, BEF_MODIFICATION_TIME);
    result += '\x04';
    result += static_cast<char>(arc4random_uniform(128) * 2);

    appendLittleEndian(result, kVersion);
    appendLittleEndian(result, BEF_MARKER_FLAGS);
    appendLittleEndian(result, BEF_MARKER_WORD);
    // Checksum and length are those of the bare payload, so the padding can be told apart and
    // dropped.
    appendLittleEndian(result, LT_adler32(0, payload.data(), payload.size()));
    appendLittleEndian(result, static_cast<uint32_t>(payload.size()));
    result += payload;
    const size_t size = result.size();
    // A payload of 20 bytes gives 26 + 32 = 58, of which the last 12 are random filling.
    result.resize(kHeaders + aligned(payload.size()));
    arc4random_buf(&result[size], result.size() - size);

    char* const inner = &result[kOuterHeader];
    LT_MD144_encrypt_ex(&context, inner, inner, static_cast<int>(result.size() - kOuterHeader));
    *envelope = std::move(result);
    return BEF_RESULT_OK;
}

BEF_RESULT BEF_int_decode(const tagLT_MD159_CTX_T& context, std::string_view envelope,
                          std::string* payload) {
    // The first test must come first: a shorter envelope would make the subtraction wrap around.
    if (envelope.size() < kHeaders || (envelope.size() - kHeaders) % kAlignment != 0 ||
        envelope.size() > INT32_MAX) {
        return BEF_ERROR_INVALID_DATA_LENGTH;
    }
    // The outer header is skipped without a look at its contents.
    std::string plain(envelope.substr(kOuterHeader));
    if (LT_MD144_decrypt_ex(&context, plain.data(), plain.data(), static_cast<int>(plain.size())) <
        0) {
        return BEF_ERROR_DECODE_FAILED;
    }
    if (readLittleEndian<uint16_t>(&plain[0]) != kVersion) {
        return BEF_ERROR_VERSION_INVALID;
    }
    if (!(readLittleEndian<uint16_t>(&plain[2]) & BEF_MARKER_FLAGS) ||
        !(readLittleEndian<uint32_t>(&plain[4]) & BEF_MARKER_WORD)) {
        return BEF_ERROR_MARKER_MISSING;
    }
    const auto checksum = readLittleEndian<uint32_t>(&plain[8]);
    const auto length = readLittleEndian<uint32_t>(&plain[12]);
    plain.erase(0, kInnerHeader);
    // Tested before the length is rounded up, so aligned() gets no more than what is there.
    if (length > plain.size()) {
        return BEF_ERROR_PAYLOAD_TOO_LONG;
    }
    // The padding must be less than a block: a length of 20 goes with 32 bytes, not with 48.
    if (aligned(length) != plain.size()) {
        return BEF_ERROR_PAYLOAD_TOO_SHORT;
    }
    plain.resize(length);
    if (LT_adler32(0, plain.data(), length) != checksum) {
        return BEF_ERROR_CHECKSUM_INCORRECT;
    }
    *payload = std::move(plain);
    return BEF_RESULT_OK;
}

const char* BEF_result_to_string(BEF_RESULT result) {
    switch (result) {
    case BEF_RESULT_OK: return "BEF_RESULT_OK";
    case BEF_RESULT_FAILED: return "BEF_RESULT_FAILED";
    case BEF_ERROR_DECODE_FAILED: return "BEF_ERROR_DECODE_FAILED";
    case BEF_ERROR_INVALID_DATA_LENGTH: return "BEF_ERROR_INVALID_DATA_LENGTH";
    case BEF_ERROR_CHECKSUM_INCORRECT: return "BEF_ERROR_CHECKSUM_INCORRECT";
    case BEF_ERROR_VERSION_INVALID: return "BEF_ERROR_VERSION_INVALID";
    case BEF_ERROR_ENCODE_FAILED: return "BEF_ERROR_ENCODE_FAILED";
    // Codes without a case, such as BEF_ERROR_MARKER_MISSING, share this text.
    default: return "BEF_ERROR_INVALID_HEADER";
    }
}
