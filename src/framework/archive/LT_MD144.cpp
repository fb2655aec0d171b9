#include "framework/archive/LT_MD144.h"

#include <utility>

#include "framework/archive/CipherTables.h"
#include "framework/archive/LT_MD159.h"

namespace {

constexpr int kSmallBlockSize = 8;
constexpr size_t kRounds = 16;

uint32_t loadBigEndian(const uint8_t* bytes) {
    return static_cast<uint32_t>(bytes[0]) << 24 | static_cast<uint32_t>(bytes[1]) << 16 |
           static_cast<uint32_t>(bytes[2]) << 8 | bytes[3];
}

void storeBigEndian(uint32_t word, uint8_t* bytes) {
    for (int i = 0; i < 4; ++i) {
        bytes[i] = static_cast<uint8_t>(word >> (24 - 8 * i));
    }
}

template <bool Forward>
int cipherSmallBlocks(const tagLT_MD159_CTX_T* context, const void* in, void* out, int length) {
    if (!context->small || length < 0 || length % kSmallBlockSize != 0) {
        return -1;
    }
    auto* from = static_cast<const uint8_t*>(in);
    auto* to = static_cast<uint8_t*>(out);
    for (int done = 0; done < length; done += kSmallBlockSize) {
        uint32_t left = loadBigEndian(from + done);
        uint32_t right = loadBigEndian(from + done + 4);
        if constexpr (Forward) {
            context->small->encrypt(left, right);
        } else {
            context->small->decrypt(left, right);
        }
        storeBigEndian(left, to + done);
        storeBigEndian(right, to + done + 4);
    }
    return length / kSmallBlockSize;
}

}  // namespace

LT_MD144_KEYS::LT_MD144_KEYS(const uint8_t* key, size_t keyLength)
    : m_subkeys(MD144_SUBKEYS), m_boxes(MD144_BOXES) {
    size_t next = 0;
    for (uint32_t& subkey : m_subkeys) {
        for (int shift = 24; shift >= 0; shift -= 8) {
            subkey ^= static_cast<uint32_t>(key[next]) << shift;
            next = (next + 1) % keyLength;
        }
    }
    uint32_t left = 0;
    uint32_t right = 0;
    auto replace = [&](auto& words) {
        for (size_t i = 0; i < words.size(); i += 2) {
            encrypt(left, right);
            words[i] = left;
            words[i + 1] = right;
        }
    };
    replace(m_subkeys);
    replace(m_boxes);
}

uint32_t LT_MD144_KEYS::mix(uint32_t half) const {
    return ((m_boxes[half >> 24] + m_boxes[256 + (half >> 16 & 255)]) ^
            m_boxes[512 + (half >> 8 & 255)]) +
           m_boxes[768 + (half & 255)];
}

void LT_MD144_KEYS::encrypt(uint32_t& left, uint32_t& right) const {
    for (size_t round = 0; round < kRounds; ++round) {
        left ^= m_subkeys[round];
        right ^= mix(left);
        std::swap(left, right);
    }
    std::swap(left, right);
    right ^= m_subkeys[kRounds];
    left ^= m_subkeys[kRounds + 1];
}

void LT_MD144_KEYS::decrypt(uint32_t& left, uint32_t& right) const {
    for (size_t round = kRounds + 1; round > 1; --round) {
        left ^= m_subkeys[round];
        right ^= mix(left);
        std::swap(left, right);
    }
    std::swap(left, right);
    right ^= m_subkeys[1];
    left ^= m_subkeys[0];
}

void LT_MD144_encrypt(const tagLT_MD159_CTX_T* context, const void* in, void* out) {
    cipherSmallBlocks<true>(context, in, out, kSmallBlockSize);
}

void LT_MD144_decrypt(const tagLT_MD159_CTX_T* context, const void* in, void* out) {
    cipherSmallBlocks<false>(context, in, out, kSmallBlockSize);
}

int LT_MD144_encrypt_ex(const tagLT_MD159_CTX_T* context, const void* in, void* out, int length) {
    return cipherSmallBlocks<true>(context, in, out, length);
}

int LT_MD144_decrypt_ex(const tagLT_MD159_CTX_T* context, const void* in, void* out, int length) {
    return cipherSmallBlocks<false>(context, in, out, length);
}
