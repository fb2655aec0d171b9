/*
 * Tests the BEF envelope, which wraps a payload in a 10-byte plain header, an enciphered 16-byte
 * header and enciphered, padded contents, and also the small LTF record. Envelopes are made with
 * BEF_int_encode and opened with BEF_int_decode under the same key. To reach each error, single
 * bytes are changed beneath the cipher.
 */
#include <gtest/gtest.h>

#include "framework/archive/BEF.h"
#include "framework/archive/LTF.h"
#include "framework/archive/LT_MD144.h"
#include "framework/archive/LussetKey.h"
#include "framework/core/LTDateTime.h"

using lussetBase::Data::LT159::LussetKey;

TEST(Envelope, GivesItsPayloadBack) {
    const LussetKey key("0123456789abcdef");
    for (size_t size : {0, 1, 5, 16, 17, 1000}) {
        const std::string payload(size, 'p');
        std::string envelope;
        std::string opened;
        ASSERT_EQ(BEF_int_encode(*key.context, payload, &envelope), BEF_RESULT_OK);
        // 26 bytes of headers, then the payload rounded up to 16: 0 bytes give 26, 16 give 42 and
        // 17 give 58. The first three bytes are those of a gzip file.
        EXPECT_EQ(envelope.size(), 26 + (size + 15) / 16 * 16);
        EXPECT_EQ(envelope.substr(0, 3), "\x1f\x8b\x08");
        EXPECT_EQ(BEF_int_decode(*key.context, envelope, &opened), BEF_RESULT_OK);
        EXPECT_EQ(opened, payload);
    }
}

TEST(Envelope, TellsWhatIsWrong) {
    const LussetKey key("0123456789abcdef");
    std::string envelope;
    BEF_int_encode(*key.context, std::string(40, 'p'), &envelope);

    // Changes a byte of what was enciphered: the two headers are 10 and 16 bytes long.
    auto decodeWith = [&](size_t place, char value) {
        std::string plain = envelope.substr(10);
        const int length = static_cast<int>(plain.size());
        LT_MD144_decrypt_ex(key.context, plain.data(), plain.data(), length);
        plain[place] = value;
        LT_MD144_encrypt_ex(key.context, plain.data(), plain.data(), length);
        std::string payload = "old";
        const BEF_RESULT result =
            BEF_int_decode(*key.context, envelope.substr(0, 10) + plain, &payload);
        EXPECT_EQ(payload, "old");
        return result;
    };
    EXPECT_EQ(decodeWith(0, 2), BEF_ERROR_VERSION_INVALID);
    EXPECT_EQ(decodeWith(3, 0), BEF_ERROR_MARKER_MISSING);
    EXPECT_EQ(decodeWith(7, 0), BEF_ERROR_MARKER_MISSING);
    // Byte 12 holds the payload's length, 40, padded to 48. 49 needs more than is there, and 32
    // would leave a block over. 41 also pads to 48, so the checksum has to catch it. Byte 20 lies
    // in the payload itself.
    EXPECT_EQ(decodeWith(12, 49), BEF_ERROR_PAYLOAD_TOO_LONG);
    EXPECT_EQ(decodeWith(12, 32), BEF_ERROR_PAYLOAD_TOO_SHORT);
    EXPECT_EQ(decodeWith(12, 41), BEF_ERROR_CHECKSUM_INCORRECT);
    EXPECT_EQ(decodeWith(20, 'x'), BEF_ERROR_CHECKSUM_INCORRECT);

    std::string payload;
    // One byte less than both headers, then 1 and 15 bytes beyond them, which are not whole
    // blocks.
    for (size_t size : {0u, 25u, 27u, 41u}) {
        EXPECT_EQ(BEF_int_decode(*key.context, envelope.substr(0, size), &payload),
                  BEF_ERROR_INVALID_DATA_LENGTH);
    }
    EXPECT_STREQ(BEF_result_to_string(BEF_ERROR_PAYLOAD_TOO_LONG), "BEF_ERROR_INVALID_HEADER");
}

TEST(Envelope, HeaderRecordLooksLikeAProgram) {
    const LTF_HEADER header = LTF_init_header();
    char out[64];
    EXPECT_EQ(LTF_create_binary(header, out, 63), 0u);
    EXPECT_EQ(LTF_create_binary(header, out, 64), 60u);
    // The literal is split because E is a hex digit and would be read as part of the escape.
    EXPECT_EQ(std::string_view(out, 4),
              "\x7f"
              "ELF");

    const lussetBase::util::LTDateTime time(2024, 4, 30, 12, 34, 56);
    // The stamp comes with its bytes reversed: 0x1C287570 is returned as 0x7075281C.
    EXPECT_EQ(LTF_create_timestamp(time), __builtin_bswap32(472413552u));
}
