/*
 * Checks the block ciphers LT_MD159 and LT_MD144, the stream cipher LT_MD40 and two byte tables.
 * The ciphers get their key through the context that a LussetKey holds. Results for keys of 16, 24
 * and 32 bytes are compared with OpenSSL, those for shorter keys with fixed hex text. The block
 * functions take the context as const, whereas LT_MD40 moves a position in it, so the stream tests
 * depend on the order of calls and on LT_MD40_reset.
 */
#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <zlib.h>

#include <numeric>

#include "framework/archive/CipherTables.h"
#include "framework/archive/LT_MD144.h"
#include "framework/archive/LT_MD40.h"
#include "framework/archive/LussetKey.h"

using lussetBase::Data::LT159::LussetKey;

namespace {

// The char wraps, so the pattern starts over after 256 bytes.
std::string countingBytes(size_t size) {
    std::string bytes(size, '\0');
    std::iota(bytes.begin(), bytes.end(), '\0');
    return bytes;
}

// The loop variable is unsigned because a negative char would be widened: 0x80 would print as
// ffffff80 and be cut to "ff".
std::string hex(std::string_view bytes) {
    std::string text;
    for (unsigned char byte : bytes) {
        char digits[3];
        std::snprintf(digits, sizeof(digits), "%02x", byte);
        text += digits;
    }
    return text;
}

using BlockFunction = int (*)(const tagLT_MD159_CTX_T*, const void*, void*, int);

// Drops the function's result, so a refused length shows only as wrong output. The input must be
// whole blocks.
std::string run(BlockFunction function, const LussetKey& key, std::string_view in) {
    std::string out(in.size(), '\0');
    function(key.context, in.data(), out.data(), static_cast<int>(in.size()));
    return out;
}

std::string opensslEncrypt(const EVP_CIPHER* cipher, std::string_view key, std::string_view in) {
    std::string out(in.size() + 16, '\0');
    EVP_CIPHER_CTX* context = EVP_CIPHER_CTX_new();
    auto bytes = [](std::string_view text) {
        return reinterpret_cast<const unsigned char*>(text.data());
    };
    int length = 0;
    EVP_EncryptInit_ex(context, cipher, nullptr, bytes(key), nullptr);
    // Without padding, whole blocks come out of EncryptUpdate in full, and no final call is
    // needed.
    EVP_CIPHER_CTX_set_padding(context, 0);
    EVP_EncryptUpdate(context, reinterpret_cast<unsigned char*>(out.data()), &length, bytes(in),
                      static_cast<int>(in.size()));
    EVP_CIPHER_CTX_free(context);
    out.resize(static_cast<size_t>(length));
    return out;
}

}  // namespace

TEST(Cipher, BlockCipherIsTheStandardOneForLongKeys) {
    const std::string plain = countingBytes(64);
    const std::pair<size_t, const EVP_CIPHER*> cases[] = {
        {16, EVP_aes_128_ecb()}, {24, EVP_aes_192_ecb()}, {32, EVP_aes_256_ecb()}};
    for (const auto& [length, cipher] : cases) {
        // OpenSSL gets all 32 characters but reads only as many as the cipher's key length, the
        // same prefix that LussetKey is given.
        const std::string text = "0123456789abcdefGHIJKLMNOPQRSTUV";
        const LussetKey key(text.substr(0, length));
        const std::string enciphered = run(LT_MD159_encrypt_ex, key, plain);
        EXPECT_EQ(hex(enciphered), hex(opensslEncrypt(cipher, text, plain))) << length;
        EXPECT_EQ(run(LT_MD159_decrypt_ex, key, enciphered), plain) << length;
    }
}

// Files and the server depend on these; they never change.
TEST(Cipher, StoredFormsStayAsTheyAre) {
    const std::string block = countingBytes(16);
    EXPECT_EQ(hex(run(LT_MD159_encrypt_ex, LussetKey("korv"), block)),
              "61773deeaa126929fba5a03b185a7345");
    EXPECT_EQ(hex(run(LT_MD159_encrypt_ex, LussetKey("korvel!!"), block)),
              "f6fb54c068a6df0e04978d831b44dc35");
    EXPECT_EQ(hex(run(LT_MD144_encrypt_ex, LussetKey("\xff\xff\xff\xff\xff\xff\xff\xff"),
                      "\xff\xff\xff\xff\xff\xff\xff\xff")),
              "51866fd5b85ecb8a");

    LussetKey key("korvel!!");
    // Two neighbouring windows are compared, bytes 0 to 254 with 255 to 509: the stream repeats
    // after 255 bytes, not 256.
    const std::string zeros(600, '\0');
    std::string stream(zeros.size(), '\0');
    EXPECT_EQ(LT_MD40_round_bytes_ex(key.context, zeros.data(), stream.data(), 600), 600);
    EXPECT_EQ(hex(stream.substr(0, 8)), "e4a28d8f050864ee");
    EXPECT_EQ(stream.substr(0, 255), stream.substr(255, 255));

    auto sum = [](const ByteTable& table) { return crc32(0, table.data(), 256); };
    EXPECT_EQ(sum(NTY_E2A_TABLE), 0x336ce3c7u);
    EXPECT_EQ(sum(HM40_INITIAL_VECTOR_P), 0x5996348bu);
}

TEST(Cipher, LengthsThatDoNotFitAreRefused) {
    for (uint32_t length : {0u, 1u, 12u, 20u, 33u}) {
        tagLT_MD159_CTX_T* context = nullptr;
        // Longer than the longest length tried, so that even 33 stays inside the buffer.
        const std::string key(40, 'k');
        EXPECT_EQ(LT_MD159_new(&context, key.data(), length, LT_MD159_ALL),
                  LT_MD159_BAD_KEY_LENGTH);
        EXPECT_EQ(context, nullptr);
    }
    const LussetKey key("0123456789abcdef");
    std::string bytes(40, 'x');
    // 33 fits neither block size, and the buffer must come back untouched. 32 bytes then count as
    // 2 blocks of 16 or 4 blocks of 8.
    EXPECT_EQ(LT_MD159_encrypt_ex(key.context, bytes.data(), bytes.data(), 33), -1);
    EXPECT_EQ(LT_MD144_decrypt_ex(key.context, bytes.data(), bytes.data(), 33), -1);
    EXPECT_EQ(bytes, std::string(40, 'x'));
    EXPECT_EQ(LT_MD159_encrypt_ex(key.context, bytes.data(), bytes.data(), 32), 2);
    EXPECT_EQ(LT_MD144_encrypt_ex(key.context, bytes.data(), bytes.data(), 32), 4);
}

TEST(Cipher, StreamGoesOnWhereItStoppedAndCopiesStartAnew) {
    LussetKey key("0123456789abcdef");
    const std::string plain = countingBytes(700);
    std::string whole(plain.size(), '\0');
    LT_MD40_round_bytes_ex(key.context, plain.data(), whole.data(), 700);

    // The first run left the position at 700; without the reset the pieces would continue from
    // there.
    LT_MD40_reset(key.context);
    std::string pieces(plain.size(), '\0');
    for (int done = 0; done < 700; done += 100) {
        EXPECT_EQ(LT_MD40_round_bytes(key.context, &plain[done], &pieces[done], 100), 0);
    }
    EXPECT_EQ(pieces, whole);

    // The key has moved on by 700 bytes again. Deciphering works only if the copy begins at the
    // start of the stream.
    LussetKey copy(key);
    LT_MD40_round_bytes(copy.context, whole.data(), whole.data(), 700);
    EXPECT_EQ(whole, plain);
}
