#include "framework/archive/NtyWriter.h"

#include <vector>

#include "framework/archive/Checksums.h"
#include "framework/archive/CipherTables.h"
#include "framework/archive/Compression.h"
#include "framework/archive/LTF.h"
#include "framework/archive/LT_MD144.h"
#include "framework/archive/LT_MD40.h"
#include "framework/archive/LussetKey.h"
#include "framework/core/BinaryStream.h"
#include "framework/core/ByteOrder.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/LT_UUID.h"
#include "framework/core/ResultCode.h"
#include "framework/core/TextFormat.h"

namespace lussetBase::Data {

namespace {

constexpr size_t kAlignment = 16;
constexpr size_t kWrittenHeaderSize = 16;

constexpr uint64_t aligned(uint64_t size) {
    return (size + kAlignment - 1) / kAlignment * kAlignment;
}

void pad(std::string& bytes, uint64_t size) {
    bytes.resize(size, '\0');
}

std::string numbers(std::initializer_list<uint32_t> values) {
    std::string bytes;
    for (uint32_t value : values) {
        appendBigEndian(bytes, value);
    }
    return bytes;
}

std::string shorts(std::initializer_list<uint16_t> values) {
    std::string bytes;
    for (uint16_t value : values) {
        appendBigEndian(bytes, value);
    }
    return bytes;
}

std::string terminated(std::string text) {
    text += '\0';
    return text;
}

// A directory of tagged values; those above four bytes go to a block behind the directories.
class Table {
public:
    void add(uint16_t tag, NTY_TYPE type, std::string value) {
        m_entries.push_back({tag, type, std::move(value)});
    }
    void addLong(uint16_t tag, uint32_t value) { add(tag, NTY_TYPE_LONG, numbers({value})); }
    void addShort(uint16_t tag, uint16_t value) { add(tag, NTY_TYPE_SHORT, shorts({value})); }

    // Room for the entries and one more, as the format has it.
    size_t reservedSize() const { return 12 * (m_entries.size() + 1); }
    size_t valuesSize() const {
        size_t size = 0;
        for (const Entry& entry : m_entries) {
            size += entry.value.size() > 4 ? entry.value.size() : 0;
        }
        return size;
    }

    std::string serialise(std::string& values, uint32_t valuesOffset) const {
        std::string bytes = shorts({static_cast<uint16_t>(m_entries.size())});
        for (const Entry& entry : m_entries) {
            bytes += shorts({entry.tag, entry.type});
            appendBigEndian(
                bytes, static_cast<uint32_t>(entry.value.size() / NTY_DATA_SIZE_TABLE[entry.type]));
            if (entry.value.size() > 4) {
                appendBigEndian(bytes, static_cast<uint32_t>(valuesOffset + values.size()));
                values += entry.value;
            } else {
                bytes += entry.value;
                bytes.append(4 - entry.value.size(), '\0');
            }
        }
        return bytes;
    }

private:
    struct Entry {
        uint16_t tag;
        NTY_TYPE type;
        std::string value;
    };
    std::vector<Entry> m_entries;
};

// The size of an image that could have so many bytes.
std::pair<uint32_t, uint32_t> imageSize(uint32_t dataLength) {
    uint32_t width = dataLength;
    uint32_t height = 0;
    for (bool isDone = width == 0; !isDone;) {
        isDone = (width & 0xC) || width < 4;
        width >>= 2;
        ++height;
    }
    return {width, height};
}

std::string substitutedName(std::string_view name) {
    // A value of four bytes or less would lie in the directory itself, where names aren't sought.
    std::string bytes(std::max<size_t>(name.size() + 1, 5), '\0');
    name.copy(bytes.data(), name.size());
    for (char& byte : bytes) {
        byte = static_cast<char>(NTY_A2E_TABLE[static_cast<uint8_t>(byte)]);
    }
    return bytes;
}

size_t blockSize(NTY_CIPHER cipher) {
    return cipher == NTY_CIPHER_MD159 ? 16 : cipher == NTY_CIPHER_MD144 ? 8 : 1;
}

void encipher(std::string& bytes, NTY_CIPHER cipher, const LT159::LussetKey& key) {
    const auto length = static_cast<int>(bytes.size());
    switch (cipher) {
    case NTY_CIPHER_MD159:
        LT_MD159_encrypt_ex(key.context, bytes.data(), bytes.data(), length);
        break;
    case NTY_CIPHER_MD144:
        LT_MD144_encrypt_ex(key.context, bytes.data(), bytes.data(), length);
        break;
    case NTY_CIPHER_MD40: {
        const LT159::LussetKey own(key);
        LT_MD40_round_bytes(own.context, bytes.data(), bytes.data(), length);
        break;
    }
    case NTY_CIPHER_NONE: break;
    }
}

}  // namespace

struct NtyWriter::Entry {
    std::string_view name;
    std::string stored;
    uint32_t attributes = NTY_ATTRIBUTE_ALWAYS;
    NTY_CIPHER cipher = NTY_CIPHER_NONE;
    uint16_t padding = 0;
    uint32_t plainChecksum = 0;

    // What the directory of an image and its sub-table say. Most of it only makes the file look
    // like a photograph.
    Table describe(uint32_t offset, const util::LTDateTime& now, bool isFirst) const;
    Table describeExposure(const util::LTDateTime& now, bool isFirst) const;
};

Table NtyWriter::Entry::describe(uint32_t offset, const util::LTDateTime& now, bool isFirst) const {
    const auto length = static_cast<uint32_t>(stored.size());
    const auto [width, height] = imageSize(length);
    const uint32_t checksum = LT_adler32(0, stored.data(), length);
    Table table;
    table.addLong(256, width);
    table.addLong(257, height);
    table.add(258, NTY_TYPE_SHORT, shorts({8, 8, 8, 8}));
    table.addShort(259, 1);
    table.addShort(262, 2);
    table.addLong(NTY_TAG_DATA_OFFSET, offset);
    table.addLong(278, 1);
    table.addLong(NTY_TAG_DATA_LENGTH, length);
    table.add(282, NTY_TYPE_RATIONAL, numbers({72, 1}));
    table.add(283, NTY_TYPE_RATIONAL, numbers({72, 1}));
    table.add(NTY_TAG_CHECKSUMS, NTY_TYPE_RATIONAL,
              numbers({checksum, plainChecksum, __builtin_bswap32(LTF_create_timestamp(now)), 0}));
    table.addShort(296, 2);
    table.addShort(277, 4);
    table.addLong(NTY_TAG_ATTRIBUTES, attributes);
    table.addLong(NTY_TAG_CIPHER, cipher);
    table.add(306, NTY_TYPE_ASCII,
              terminated(formatText("%04d:%02d:%02d %02d:%02d:%02d", now.year(), now.month(),
                                    now.day(), now.hour(), now.minute(), now.second())));
    if (isFirst) {
        table.add(NTY_TAG_IDENTITY, NTY_TYPE_ASCII, terminated(LT_UUID::create().toGuidString()));
    }
    table.add(NTY_TAG_NAME, NTY_TYPE_ASCII, substitutedName(name));
    table.addShort(NTY_TAG_PADDING, padding);
    return table;
}

Table NtyWriter::Entry::describeExposure(const util::LTDateTime& now, bool isFirst) const {
    const auto hour = static_cast<uint32_t>(now.hour());
    const auto minute = static_cast<uint32_t>(now.minute());
    Table table;
    table.add(36864, NTY_TYPE_UNDEFINED, "0221");
    table.add(40960, NTY_TYPE_UNDEFINED, "0100");
    if (isFirst) {
        table.add(33437, NTY_TYPE_RATIONAL, numbers({95, 100}));
        table.add(37386, NTY_TYPE_RATIONAL, numbers({300, 1}));
        table.add(37377, NTY_TYPE_SRATIONAL, numbers({hour + 1, minute + 1}));
        table.add(37378, NTY_TYPE_RATIONAL, numbers({28, 10}));
    }
    table.add(NTY_TAG_EXTENSION, NTY_TYPE_RATIONAL, numbers({0, 0, plainChecksum, 0}));
    return table;
}

bool NtyWriter::add(std::string_view name, std::string_view contents, bool isDeflated,
                    NTY_CIPHER cipher, const LT159::LussetKey* key) {
    const bool isEnciphered = cipher != NTY_CIPHER_NONE;
    if (name.empty() || name.size() > NTY_LONGEST_NAME || name.find('\0') != name.npos ||
        (isEnciphered && (!key || !key->context)) || contents.size() > INT32_MAX - kAlignment) {
        return false;
    }
    Entry entry{.name = name, .stored = std::string(contents), .cipher = cipher};
    entry.plainChecksum = LT_adler32(0, contents.data(), contents.size());
    if (isDeflated) {
        IO::BinaryStream input(entry.stored);
        IO::BinaryStream output;
        Compression::tagLT_DEFLATE_RESULT result;
        if (Compression::deflateStream(input, output, result) == LT_SUCCESS &&
            result.written < result.read) {
            entry.stored = output.takeContents();
            entry.attributes |= NTY_ATTRIBUTE_COMPRESSED;
        }
    }
    if (isEnciphered) {
        const size_t block = blockSize(cipher);
        const size_t length = entry.stored.size();
        entry.padding = static_cast<uint16_t>((block - length % block) % block);
        entry.stored.resize(length + entry.padding, '\0');
        encipher(entry.stored, cipher, *key);
    } else {
        entry.attributes |= NTY_ATTRIBUTE_PLAIN;
    }
    m_isFailed = m_isFailed || !writeSegment(entry);
    return !m_isFailed;
}

bool NtyWriter::writeSegment(Entry& entry) {
    const bool isFirst = m_tables.empty();
    const auto dataLength = static_cast<uint32_t>(entry.stored.size());
    const uint64_t dataOffset = isFirst ? kWrittenHeaderSize : m_file.size() + m_tables.size();
    const uint64_t tableOffset = dataOffset + aligned(dataLength);
    if (tableOffset > UINT32_MAX - 65536) {
        return false;
    }
    if (isFirst) {
        std::string header = shorts({NTY_BYTE_ORDER, NTY_MAGIC});
        header += numbers({static_cast<uint32_t>(tableOffset)}) + shorts({1});
        pad(header, kWrittenHeaderSize);
        m_file.write(header);
    } else {
        writeTables(static_cast<uint32_t>(tableOffset));
    }

    const util::LTDateTime now;
    Table main = entry.describe(static_cast<uint32_t>(dataOffset), now, isFirst);
    const Table exif = entry.describeExposure(now, isFirst);

    // Three more entries tell where the sub-table and the values lie.
    const size_t mainSize = (main.reservedSize() + 3 * 12 + 19) / kAlignment * kAlignment;
    const size_t exifSize = (exif.reservedSize() + 15) / kAlignment * kAlignment;
    const auto exifOffset = static_cast<uint32_t>(tableOffset + mainSize);
    const auto valuesOffset = static_cast<uint32_t>(exifOffset + exifSize);
    std::string values = "TEXT";
    main.addLong(533, valuesOffset);
    main.addLong(534, static_cast<uint32_t>(values.size() + main.valuesSize() + exif.valuesSize()));
    main.addLong(NTY_TAG_SUB_TABLE, exifOffset + 4);

    m_tables = main.serialise(values, valuesOffset);
    m_linkPosition = m_tables.size();
    pad(m_tables, mainSize);
    m_tables += "FIXE" + exif.serialise(values, valuesOffset);
    pad(m_tables, mainSize + exifSize);
    m_tables += values + "WNRA";
    pad(m_tables, aligned(m_tables.size()));

    pad(entry.stored, aligned(dataLength));
    return m_file.write(entry.stored);
}

bool NtyWriter::writeTables(uint32_t next) {
    m_tables.replace(m_linkPosition, sizeof(next), numbers({next}));
    return m_file.write(m_tables);
}

bool NtyWriter::commit() {
    return !m_isFailed && !m_tables.empty() && writeTables(0) && m_file.commit();
}

}  // namespace lussetBase::Data
