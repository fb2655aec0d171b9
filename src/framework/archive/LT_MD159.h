#pragma once

#include <cstdint>
#include <memory>

struct LT_MD159_SCHEDULE;
struct LT_MD40_KEYSTREAM;
struct LT_MD144_KEYS;

// The three ciphers of the framework under one key. Duplicates share what keying made; only the
// place in the stream cipher's keystream is their own, so threads work on a duplicate each.
struct tagLT_MD159_CTX_T {
    std::shared_ptr<const LT_MD159_SCHEDULE> block;
    std::shared_ptr<const LT_MD40_KEYSTREAM> stream;
    std::shared_ptr<const LT_MD144_KEYS> small;
    uint32_t streamPosition = 0;
};

// What LT_MD159_new keys beside the 128-bit block cipher.
constexpr uint32_t LT_MD159_STREAM = 0x40000000;
constexpr uint32_t LT_MD159_SMALL_BLOCK = 0x20000000;
constexpr uint32_t LT_MD159_ALL = 0xE0000000;

constexpr int32_t LT_MD159_BAD_KEY_LENGTH = static_cast<int32_t>(0x80000004);

// Keys are 4, 8, 16, 24 or 32 bytes long; for any other length nothing is made.
int32_t LT_MD159_new(tagLT_MD159_CTX_T** out, const void* key, uint32_t keyLength, uint32_t flags);
int32_t LT_MD159_create_context(tagLT_MD159_CTX_T** out, const void* key, uint32_t keyLength,
                                uint32_t rounds, uint32_t flags);
// A copy that starts at the beginning of the keystream.
tagLT_MD159_CTX_T* LT_MD159_duplicate_context(const tagLT_MD159_CTX_T* source,
                                              tagLT_MD159_CTX_T** out);
void LT_MD159_delete(tagLT_MD159_CTX_T** context);

// The 128-bit block cipher: one block of 16 bytes. Input and output may be the same.
void LT_MD159_encrypt(const tagLT_MD159_CTX_T* context, const void* in, void* out);
void LT_MD159_decrypt(const tagLT_MD159_CTX_T* context, const void* in, void* out);

// Every block by itself; answers the number of blocks, or -1 for a length that is no multiple
// of 16.
int LT_MD159_encrypt_ex(const tagLT_MD159_CTX_T* context, const void* in, void* out, int length);
int LT_MD159_decrypt_ex(const tagLT_MD159_CTX_T* context, const void* in, void* out, int length);
