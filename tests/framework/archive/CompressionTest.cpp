/*
 * Runs data through deflateStream and inflateStream and checks that it returns unchanged, or that
 * the call fails when something is missing. The streams defined here imitate bad conditions: input
 * in small pieces, input that ends in an error, and output that takes too little. The checksums
 * are tested as well, because inflateStream can use one to accept data whose end was cut off.
 */
#include "framework/archive/Compression.h"

#include <gtest/gtest.h>

#include "framework/archive/Checksums.h"
#include "framework/core/BinaryStream.h"
#include "framework/core/ResultCode.h"
#include "tests/kit/DeviceFolder.h"

using namespace lussetBase;
using Data::Compression::deflateStream;
using Data::Compression::inflateStream;
using IO::BinaryStream;

namespace {

// Gives its bytes in small pieces, as a network does, and may break off with an error.
class SlowStream final : public IO::Stream {
public:
    SlowStream(std::string contents, bool isBroken)
        : m_contents(std::move(contents)), m_isBroken(isBroken) {}

    // The error takes the place of the end, after all contents were given: 9 bytes arrive as 7, 2
    // and then -1.
    int64_t read(void* destination, size_t size) override {
        const int64_t count = m_contents.read(destination, std::min<size_t>(size, 7));
        return count == 0 && m_isBroken ? -1 : count;
    }

private:
    BinaryStream m_contents;
    bool m_isBroken;
};

class FullStream final : public IO::Stream {
    // One byte short of what was asked, which the caller has to treat as a failure although the
    // number is not negative.
    int64_t write(const void*, size_t size) override { return static_cast<int64_t>(size) - 1; }
};

std::string deflated(const std::string& contents) {
    SlowStream input(contents, false);
    BinaryStream output;
    Data::Compression::tagLT_DEFLATE_RESULT result;
    EXPECT_EQ(deflateStream(input, output, result), LT_SUCCESS);
    EXPECT_EQ(result.read, contents.size());
    EXPECT_EQ(result.written, output.contents().size());
    // Both checksums start from 0, not from the usual Adler-32 start of 1. The values must match
    // those taken over the complete input and output.
    EXPECT_EQ(result.readChecksum, LT_adler32(0, contents.data(), contents.size()));
    EXPECT_EQ(result.writtenChecksum,
              LT_adler32(0, output.contents().data(), output.contents().size()));
    return output.takeContents();
}

}  // namespace

TEST(Compression, GivesBackWhatWentIn) {
    // Covers no data, a single byte, both sides of 1024, and a size that takes many rounds. Equal
    // letters pack tightly, so a 7-byte piece can unpack to far more than its own size.
    for (size_t size : {0, 1, 1023, 1024, 100'000}) {
        const std::string contents(size, 'c');
        SlowStream input(deflated(contents), false);
        BinaryStream output;
        EXPECT_EQ(inflateStream(input, output), LT_SUCCESS);
        EXPECT_EQ(output.contents(), contents);
    }
}

TEST(Compression, FailsForAnythingIncomplete) {
    const std::string contents = "no half files";
    const std::string whole = deflated(contents);
    // Takes rvalue references so that temporaries can be passed where inflateStream wants lvalues.
    // A checksum of 0 means that none is given.
    auto inflate = [](IO::Stream&& input, IO::Stream&& output, uint32_t checksum = 0) {
        return inflateStream(input, output, checksum);
    };
    std::string damaged = whole;
    damaged[5] ^= 0x55;
    EXPECT_EQ(inflate(BinaryStream(damaged), BinaryStream()), LT_FAILURE);
    EXPECT_EQ(inflate(BinaryStream(""), BinaryStream()), LT_FAILURE);
    EXPECT_EQ(inflate(SlowStream(whole.substr(0, 9), true), BinaryStream()), LT_FAILURE);
    EXPECT_EQ(inflate(BinaryStream(whole), FullStream()), LT_FAILURE);
    // Only the checksum can tell that nothing but the end is missing.
    const std::string cut = whole.substr(0, whole.size() - 2);
    const uint32_t checksum = LT_adler32(0, contents.data(), contents.size());
    // The same cut data fails without a checksum, passes with the right one and fails with one
    // that is off by 1.
    EXPECT_EQ(inflate(BinaryStream(cut), BinaryStream()), LT_FAILURE);
    EXPECT_EQ(inflate(BinaryStream(cut), BinaryStream(), checksum), LT_SUCCESS);
    EXPECT_EQ(inflate(BinaryStream(cut), BinaryStream(), checksum + 1), LT_FAILURE);

    // Reads give 7 bytes, 6 bytes and then -1. Taking the error for the end would pack a partial
    // input as if it were whole.
    SlowStream broken(contents, true);
    BinaryStream output;
    Data::Compression::tagLT_DEFLATE_RESULT result;
    EXPECT_EQ(deflateStream(broken, output, result), LT_FAILURE);
}

TEST(Checksums, HaveTheirKnownValues) {
    const std::string digits = "123456789";
    EXPECT_EQ(LT_crc32(0, digits.data(), 9), 0xCBF43926u);
    EXPECT_EQ(LT_crc16(0, digits.data(), 9), 0x2189u);
    // Starting from 0, the low half is 97 + 98 + 99 = 294 (0x126) and the high half is 97 + 195 +
    // 294 = 586 (0x24A).
    EXPECT_EQ(LT_adler32(0, "abc", 3), 0x024A0126u);
    // For empty input the two differ: LT_adler32 drops the start value, LT_crc32 hands it back.
    EXPECT_EQ(LT_adler32(5, nullptr, 0), 0u);
    EXPECT_EQ(LT_crc32(5, "", 0), 5u);

    const std::string large(20'000, 'x');
    BinaryStream stream(large);
    EXPECT_EQ(LT_crc_from_stream(stream), LT_crc32(0, large.data(), large.size()));
    const DeviceFolder folder;
    EXPECT_FALSE(LT_crc_from_file(folder.path("missing")));
    // All 20,000 bytes arrive before the error, yet no checksum may be given for them.
    SlowStream breaksOff(large, true);
    EXPECT_FALSE(LT_crc_from_stream(breaksOff));
}
