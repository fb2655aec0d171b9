/*
 * Packs entries into an archive file with NtyWriter and reads them back through NtyReader,
 * LTFileDecoder and LT159ReadStream. A writer collects entries with add and puts the file in place
 * with commit; a reader must have opened it before entries are looked up, extracted or streamed.
 * Other tests go below that level: they take the written bytes, follow the big-endian tables in
 * them and change single places, to pin down the layout and to see that damage is noticed. The
 * tests share the key and path of the fixture.
 */
#include <gtest/gtest.h>

#include "framework/archive/Checksums.h"
#include "framework/archive/LT159ReadStream.h"
#include "framework/archive/LTFileDecoder.h"
#include "framework/archive/NtyWriter.h"
#include "framework/core/BinaryStream.h"
#include "framework/core/ByteOrder.h"
#include "tests/kit/DeviceFolder.h"

using namespace lussetBase;
using Data::NtyReader;
using Data::NtyWriter;
using Data::LT159::LussetKey;
using util::LTFileDecoder;

namespace {

// Neither the same at every place nor free of repetition.
std::string contentsOf(size_t size) {
    std::string text;
    for (unsigned i = 0; text.size() < size; ++i) {
        // The text begins "0 pirate 7919,15838," and goes on with a word after every fifth number.
        text += std::to_string(i * 7919u) + (i % 5 ? "," : " pirate ");
    }
    text.resize(size);
    return text;
}

struct Packing {
    bool isDeflated;
    NTY_CIPHER cipher;
};
// Where the directory at this place has its entry for the tag.
size_t entryAt(const std::string& file, size_t table, uint16_t tag) {
    // A table starts with a two-byte count, followed by entries of 12 bytes that begin with their
    // tag. The search has no end of its own, so the tag must be in the table.
    size_t at = table + 2;
    while (readBigEndian<uint16_t>(&file[at]) != tag) {
        at += 12;
    }
    return at;
}

size_t nextTable(const std::string& file, size_t table) {
    // The link to the next table follows the last entry: with 10 entries it is at table + 2 + 120.
    return readBigEndian<uint32_t>(&file[table + 2 + 12u * readBigEndian<uint16_t>(&file[table])]);
}

// The tests rely on this order: entry 0 is neither deflated nor enciphered, 1 to 3 are only
// enciphered, and 4 to 7 are deflated as well.
constexpr Packing kPackings[] = {
    {false, NTY_CIPHER_NONE},  {false, NTY_CIPHER_MD159}, {false, NTY_CIPHER_MD40},
    {false, NTY_CIPHER_MD144}, {true, NTY_CIPHER_NONE},   {true, NTY_CIPHER_MD159},
    {true, NTY_CIPHER_MD40},   {true, NTY_CIPHER_MD144},
};

class Archive : public testing::Test {
protected:
    // An archive with one entry for each packing, called "img/<number>".
    void writeMixed(const std::string& contents) {
        NtyWriter writer(m_path);
        for (size_t i = 0; i < std::size(kPackings); ++i) {
            // A failed ASSERT leaves only this helper, not the test that called it, so the test
            // goes on with whatever file is there.
            ASSERT_TRUE(writer.add("img/" + std::to_string(i), contents, kPackings[i].isDeflated,
                                   kPackings[i].cipher, &m_key));
        }
        ASSERT_TRUE(writer.commit());
    }

    std::string extract(const NtyReader& reader, uint32_t index) {
        IO::BinaryStream out;
        // A failure gets a text of its own, because an empty result is right for an entry of size
        // 0.
        return LTFileDecoder::extractToStream(&m_key, reader, out, index) < 0 ? "failed"
                                                                              : out.contents();
    }

    const LussetKey m_key{"korvel!!"};
    DeviceFolder m_folder;
    // Members are initialised in the order of their declaration, so the folder has to stand before
    // the path that is made from it.
    const std::string m_path = m_folder.path("a.nty");
};

}  // namespace

TEST_F(Archive, GivesBackWhatWasPackedHoweverItWas) {
    // Stored data is filled up to a multiple of 16, so 15, 16 and 17 lie on both sides of that
    // step, and 0 needs no data at all.
    for (size_t size : {0, 1, 15, 16, 17, 255, 256, 8192, 100'003}) {
        const std::string contents = contentsOf(size);
        writeMixed(contents);
        NtyReader reader;
        ASSERT_TRUE(reader.open(m_path)) << size;
        ASSERT_EQ(reader.segments().size(), std::size(kPackings));
        EXPECT_EQ(NtyReader::checkNtyFileHeader(m_path), LT_SUCCESS);
        for (uint32_t i = 0; i < std::size(kPackings); ++i) {
            const NtyReader::SegmentInfo& segment = reader.segments()[i];
            EXPECT_EQ(segment.name, "img/" + std::to_string(i));
            EXPECT_EQ(segment.ordinal, i);
            EXPECT_TRUE(segment.isValid());
            EXPECT_EQ(segment.plainChecksum(), LT_adler32(0, contents.data(), contents.size()));
            EXPECT_EQ(extract(reader, i), contents) << size << " " << i;
        }
        std::string buffer = "old";
        EXPECT_EQ(LTFileDecoder::extractToMemory(&m_key, m_path, buffer, 5), LT_SUCCESS);
        EXPECT_EQ(buffer, contents);
        // There is no entry 99; the failure must leave the buffer as it was, while the success
        // before it replaced "old".
        EXPECT_LT(LTFileDecoder::extractToMemory(&m_key, m_path, buffer, 99), 0);
        EXPECT_EQ(buffer, contents);
    }
}

TEST_F(Archive, StreamsReadAndSeekAnywhere) {
    const std::string contents = contentsOf(30'000);
    writeMixed(contents);
    NtyReader reader;
    ASSERT_TRUE(reader.open(m_path));
    for (uint32_t index = 0; index < 4; ++index) {
        Data::LT159::LT159ReadStream stream;
        ASSERT_EQ(stream.bindNty(reader, index, &m_key), LT_SUCCESS);
        EXPECT_EQ(stream.getLength(), 30'000);
        std::string read(30'000, '\0');
        for (int64_t place : {0, 1, 31, 32, 33, 254, 255, 256, 510, 8191, 8192, 20'001, 29'999}) {
            for (size_t size : {1, 7, 40, 9000, 30'000}) {
                EXPECT_EQ(stream.seek(place, IO::SEEK_FROM_START), place);
                const int64_t count = stream.read(read.data(), size);
                // substr stops at the end of the contents, so this checks the count too: from
                // place 29,999 a read of 40 must give a single byte.
                EXPECT_EQ(read.substr(0, static_cast<size_t>(count)),
                          contents.substr(static_cast<size_t>(place), size));
            }
        }
        EXPECT_EQ(stream.seek(10, IO::SEEK_FROM_END), 29'990);
        // A refused seek must not move the stream. It is still at 29,990, so the next step of 10
        // arrives exactly at the end, where a read gives 0.
        EXPECT_EQ(stream.seek(-1, IO::SEEK_FROM_START), -1);
        EXPECT_EQ(stream.seek(10, IO::SEEK_FROM_POSITION), 30'000);
        EXPECT_EQ(stream.read(read.data(), 5), 0);
    }
    Data::LT159::LT159ReadStream stream;
    EXPECT_EQ(stream.bindNty(reader, 99, &m_key), Data::LT159::LT159_NO_ENTRY);
    // Without a key an enciphered entry is answered like one that does not exist, while entry 0
    // can be bound without one.
    EXPECT_EQ(stream.bindNty(reader, 1, nullptr), Data::LT159::LT159_NO_ENTRY);
    EXPECT_EQ(stream.bindNty(reader, 0, nullptr), LT_SUCCESS);
}

TEST_F(Archive, EntryStreamsShareOneFileWhenItIsOpen) {
    writeMixed(contentsOf(100));
    NtyReader reader;
    ASSERT_TRUE(reader.open(m_path));
    std::unique_ptr<IO::Stream> stream;
    EXPECT_EQ(reader.getStream(&stream, 1, Data::NTY_STREAM_SHARED), Data::NTY_NO_FILE);
    EXPECT_EQ(reader.getStream(&stream, 99, Data::NTY_STREAM_PRIVATE), Data::NTY_NO_ENTRY);

    ASSERT_EQ(reader.openSharedDescriptor(), LT_SUCCESS);
    ASSERT_EQ(reader.getStream(&stream, 1, Data::NTY_STREAM_SHARED), LT_SUCCESS);
    // The stream was taken before the shared descriptor is closed, and must go on working without
    // it.
    reader.closeSharedDescriptor();
    EXPECT_EQ(stream->getLength(), 100);
    char stored[200];
    // The length tells the 100 bytes of the entry, but reading gives the stored bytes with their
    // filling: 112, the next multiple of 16.
    EXPECT_EQ(stream->read(stored, sizeof(stored)), 112);
    ASSERT_EQ(
        reader.getStream(&stream, 1, Data::NTY_STREAM_AUTOMATIC | Data::NTY_STREAM_WITH_PADDING),
        LT_SUCCESS);
    EXPECT_EQ(stream->getLength(), 112);
}

TEST_F(Archive, NamesAreWhole) {
    NtyWriter writer(m_path);
    for (const char* name : {"a", "abc", "abcd", "x.ssd", "x.ssd.png"}) {
        // Each entry contains its own name, so extracting it shows whether the search found the
        // right one.
        writer.add(name, name);
    }
    // These writers are never committed, and the one above can still commit to the same path
    // afterwards.
    EXPECT_FALSE(NtyWriter(m_path).add("", "x"));
    EXPECT_FALSE(NtyWriter(m_path).add(std::string(512, 'n'), "x"));
    ASSERT_TRUE(writer.commit());
    NtyReader reader;
    ASSERT_TRUE(reader.open(m_path));
    uint32_t index = 0;
    for (const char* name : {"a", "abc", "abcd", "x.ssd", "x.ssd.png"}) {
        ASSERT_EQ(reader.findSegmentByTitle(name, &index), LT_SUCCESS);
        EXPECT_EQ(extract(reader, index), name);
    }
    for (const char* name : {"ab", "abcde", ""}) {
        EXPECT_LT(reader.findSegmentByTitle(name, &index), 0);
        EXPECT_EQ(index, UINT32_MAX);
    }
}

TEST_F(Archive, IsLaidOutAsAPhotograph) {
    NtyWriter writer(m_path);
    writer.add("first.png", std::string(100, 'x'));
    writer.add("second.png", std::string(16, 'y'));
    ASSERT_TRUE(writer.commit());
    const std::string file = readFile(m_path);
    // The length is given because the text contains a zero byte, at which a plain literal would
    // end. These four bytes begin a big-endian TIFF file.
    EXPECT_EQ(file.substr(0, 4), std::string("MM\0*", 4));
    EXPECT_EQ(file.size() % 16, 0u);

    auto field = [&](size_t table, uint16_t tag) {
        // The value of an entry is in its last four bytes, after the tag, the type and the count.
        return readBigEndian<uint32_t>(&file[entryAt(file, table, tag) + 8]);
    };
    const auto first = readBigEndian<uint32_t>(&file[4]);
    // The first table follows 16 bytes of header and the 100 bytes of data, filled up to 112.
    EXPECT_EQ(first, 16u + 112u);
    EXPECT_EQ(field(first, 256), 25u);
    EXPECT_EQ(field(first, 257), 1u);
    EXPECT_EQ(file.substr(field(first, NTY_TAG_SUB_TABLE) - 4, 4), "FIXE");
    EXPECT_EQ(file.substr(field(first, 533), 4), "TEXT");
    // Tag 533 gives the place of the first block and 534 its length, so their sum is where the
    // next block starts.
    EXPECT_EQ(file.substr(field(first, 533) + field(first, 534), 4), "WNRA");

    const size_t second = nextTable(file, first);
    // 16 bytes need no filling, so the data ends exactly where its table begins.
    EXPECT_EQ(field(second, NTY_TAG_DATA_OFFSET) + 16, second);
    EXPECT_EQ(field(second, 256), 1u);
    EXPECT_EQ(field(second, 257), 2u);
}

TEST_F(Archive, BurstIndexStandsForTheTables) {
    writeMixed(contentsOf(300));
    NtyReader reader;
    ASSERT_TRUE(reader.open(m_path));
    const std::string index = reader.createNettyBurstIndex();
    ASSERT_FALSE(index.empty());
    ASSERT_TRUE(reader.open(m_path, index));
    EXPECT_TRUE(reader.isFromBurstIndex());
    EXPECT_EQ(extract(reader, 5), contentsOf(300));
    EXPECT_EQ(reader.createNettyBurstIndex(), index);

    // Damaged at its identity, length, checksum and records, or cut: the tables are read instead.
    for (size_t place : {4, 40, 44, 60, 300}) {
        // A fresh copy for each place keeps the damage to a single bit. Opening must succeed all
        // the same, as the archive itself is whole.
        std::string damaged = index;
        damaged[place] ^= 1;
        ASSERT_TRUE(reader.open(m_path, damaged));
        EXPECT_FALSE(reader.isFromBurstIndex()) << place;
        EXPECT_EQ(reader.segments().size(), std::size(kPackings));
        ASSERT_TRUE(reader.open(m_path, std::string_view(index).substr(0, place)));
        EXPECT_FALSE(reader.isFromBurstIndex()) << place;
    }
}

// The index is compared with the archive before more than its first entry is known.
TEST_F(Archive, OnlyTheFirstEntryTellsTheIdentity) {
    writeMixed("x");
    std::string file = readFile(m_path);
    const size_t first = readBigEndian<uint32_t>(&file[4]);
    const size_t identity = entryAt(file, first, NTY_TAG_IDENTITY);
    const size_t date = entryAt(file, nextTable(file, first), 306);
    // The second table gets a copy of the whole identity entry in place of its entry 306. All
    // entries are 12 bytes long, so nothing else in the file moves.
    file.replace(date, 12, file, identity, 12);
    // This raises the high byte of the tag by one, so the first table has no identity any more and
    // only the second does. The reader must not accept it from there.
    ++file[identity];
    IO::BinaryStream stream(file);
    NtyReader reader;
    ASSERT_TRUE(reader.openStream(stream));
    EXPECT_EQ(reader.identity(), "");
    EXPECT_EQ(reader.createNettyBurstIndex(), "");
}

TEST_F(Archive, DamagedFilesAreRefused) {
    writeMixed(contentsOf(50));
    const std::string whole = readFile(m_path);
    NtyReader reader;
    for (size_t size = 0; size < whole.size() - 16; size += 7) {
        IO::BinaryStream cut(whole.substr(0, size));
        EXPECT_FALSE(reader.openStream(cut)) << size;
        // Entries read before the cut was noticed must not be left behind.
        EXPECT_TRUE(reader.segments().empty());
    }
    const auto first = readBigEndian<uint32_t>(&whole[4]);
    const size_t link = first + 2 + 12u * readBigEndian<uint16_t>(&whole[first]);
    std::string endless = whole;
    // Bytes 4 to 7 hold the place of the first table, so this table now names itself as the next.
    // The reader has to refuse the file instead of going round for ever.
    endless.replace(link, 4, whole.substr(4, 4));
    IO::BinaryStream stream(endless);
    EXPECT_FALSE(reader.openStream(stream));

    ASSERT_TRUE(writeFileSafely(m_path, "II* a file of another kind"));
    EXPECT_EQ(NtyReader::checkNtyFileHeader(m_path), Data::NTY_BAD_BYTE_ORDER);
    ASSERT_TRUE(writeFileSafely(m_path, std::string("MM\0+ a file of another kind", 20)));
    EXPECT_EQ(NtyReader::checkNtyFileHeader(m_path), Data::NTY_BAD_MAGIC);
    ASSERT_TRUE(writeFileSafely(m_path, "MM\0*"));
    // A file that ends within its first few bytes is answered as one that cannot be opened, not as
    // one with a bad start.
    EXPECT_EQ(NtyReader::checkNtyFileHeader(m_path), Data::NTY_CANNOT_OPEN);
}
