#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

struct tagLT_MD159_CTX_T;

// The subkeys and substitution boxes of the 64-bit block cipher under one key.
struct LT_MD144_KEYS {
    LT_MD144_KEYS(const uint8_t* key, size_t keyLength);

    void encrypt(uint32_t& left, uint32_t& right) const;
    void decrypt(uint32_t& left, uint32_t& right) const;

private:
    uint32_t mix(uint32_t half) const;

    std::array<uint32_t, 18> m_subkeys;
    std::array<uint32_t, 4 * 256> m_boxes;
};

// One block of 8 bytes; for the _ex functions every block by itself. These answer the number of
// blocks, or -1 for a length that is no multiple of 8 or a context without this cipher.
void LT_MD144_encrypt(const tagLT_MD159_CTX_T* context, const void* in, void* out);
void LT_MD144_decrypt(const tagLT_MD159_CTX_T* context, const void* in, void* out);
int LT_MD144_encrypt_ex(const tagLT_MD159_CTX_T* context, const void* in, void* out, int length);
int LT_MD144_decrypt_ex(const tagLT_MD159_CTX_T* context, const void* in, void* out, int length);
