#pragma once

#include <array>
#include <cstdint>

struct tagLT_MD159_CTX_T;

// The byte stream cipher. Its generator goes back to the keyed permutation after every 255 bytes,
// so those 255 bytes are all there is of its keystream and are made once, when it is keyed.
struct LT_MD40_KEYSTREAM {
    static constexpr uint32_t kPeriod = 255;

    std::array<uint8_t, kPeriod> bytes;
    std::array<uint8_t, 256> matrix;
};

// A key length of -1 uses the first byte throughout; false for any other below 1.
bool LT_MD40_init(LT_MD40_KEYSTREAM* state, const uint8_t* key, int keyLength);

// Enciphers or deciphers, which is the same, from where the last call stopped; answers 0, or -1 for
// a context without this cipher. Input and output may be the same.
int LT_MD40_round_bytes(tagLT_MD159_CTX_T* context, const void* in, void* out, int length);
// From the start of the keystream; answers the length.
int LT_MD40_round_bytes_ex(tagLT_MD159_CTX_T* context, const void* in, void* out, int length);
void LT_MD40_reset(tagLT_MD159_CTX_T* context);
// The permutation as keying left it.
const uint8_t* LT_MD40_get_matrix(const tagLT_MD159_CTX_T* context);
