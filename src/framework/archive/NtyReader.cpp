#include "framework/archive/NtyReader.h"

#include <cstring>

#include "framework/archive/Checksums.h"
#include "framework/archive/CipherTables.h"
#include "framework/archive/ClipStream.h"
#include "framework/archive/LT_MD40.h"
#include "framework/archive/LussetKey.h"
#include "framework/archive/NtyFormat.h"
#include "framework/core/ByteOrder.h"
#include "framework/core/File.h"

namespace lussetBase::Data {

namespace {

constexpr size_t kHeaderSize = 14;
constexpr size_t kEntrySize = 12;
constexpr size_t kIdentityKeyLength = 32;

constexpr uint32_t kBurstVersion = 2;
constexpr size_t kBurstHeaderSize = 52;
constexpr uint8_t kBurstRecordMark = 0xCC;

// Reads a file in larger pieces than it is asked for, and never outside of it.
class FileWindow {
public:
    explicit FileWindow(IO::Stream& stream)
        : m_stream(stream), m_length(std::max<int64_t>(stream.getLength(), 0)) {}

    uint64_t length() const { return m_length; }
    bool contains(uint64_t offset, uint64_t size) const {
        return offset <= m_length && size <= m_length - offset;
    }

    // Null when the file has no such bytes; they stay until the next call.
    const char* at(uint64_t offset, uint64_t size) {
        if (!contains(offset, size)) {
            return nullptr;
        }
        if (offset < m_start || offset + size > m_start + m_bytes.size()) {
            m_start = offset;
            m_bytes.resize(std::min(std::max<uint64_t>(size, kWindow), m_length - offset));
            if (m_stream.seek(static_cast<int64_t>(offset), IO::SEEK_FROM_START) < 0 || !fill()) {
                m_bytes.clear();
                return nullptr;
            }
        }
        return m_bytes.data() + (offset - m_start);
    }

private:
    static constexpr uint64_t kWindow = 4096;

    bool fill() {
        for (size_t done = 0; done < m_bytes.size();) {
            const int64_t count = m_stream.read(&m_bytes[done], m_bytes.size() - done);
            if (count <= 0) {
                return false;
            }
            done += static_cast<size_t>(count);
        }
        return true;
    }

    IO::Stream& m_stream;
    uint64_t m_length;
    uint64_t m_start = 0;
    std::string m_bytes;
};

bool isInside(const NtyReader::SegmentInfo& segment, uint64_t fileLength) {
    return uint64_t{segment.dataOffset} + segment.dataLength <= fileLength &&
           segment.paddingLength <= segment.dataLength;
}

std::string cipherWithIdentity(std::string_view identity, std::string_view bytes) {
    const LT159::LussetKey key(identity.substr(0, kIdentityKeyLength));
    std::string result(bytes.size(), '\0');
    LT_MD40_round_bytes(key.context, bytes.data(), result.data(), static_cast<int>(bytes.size()));
    return result;
}

// All numbers of a record, in their order.
template <class Segment, class Visitor>
void visitNumbers(Segment& segment, uint32_t version, Visitor visit) {
    for (auto* number : {&segment.attributes, &segment.cipherMethod, &segment.ordinal,
                         &segment.dataOffset, &segment.dataLength, &segment.paddingLength,
                         &segment.checksum, &segment.spare, &segment.timestamp}) {
        visit(*number);
    }
    if (version >= 2) {
        for (auto& number : segment.extension) {
            visit(number);
        }
    }
}

}  // namespace

// Walks through the tables of an archive. They must follow each other in the file, so that none is
// read twice however they are linked.
class NtyReader::Parser {
public:
    Parser(NtyReader& reader, IO::Stream& stream) : m_reader(reader), m_file(stream) {}

    bool parse(std::string_view burstIndex) {
        const char* header = m_file.at(0, kHeaderSize);
        if (!header) {
            return false;
        }
        uint32_t next = readBigEndian<uint32_t>(header + 4);
        do {
            SegmentInfo segment;
            if (!readTable(next, segment, &next) || !isInside(segment, m_file.length())) {
                return false;
            }
            segment.ordinal = static_cast<uint32_t>(m_reader.m_segments.size());
            m_reader.m_segments.push_back(std::move(segment));
            if (m_reader.m_segments.size() == 1 && next != 0 &&
                m_reader.loadNettyBurstIndex(burstIndex, m_file.length())) {
                return true;
            }
        } while (next != 0);
        return true;
    }

private:
    // The sub-table of a table has none of its own, and no next one.
    bool readTable(uint32_t offset, SegmentInfo& segment, uint32_t* next) {
        if (offset < m_end) {
            return false;
        }
        const char* start = m_file.at(offset, sizeof(uint16_t));
        if (!start) {
            return false;
        }
        const size_t size = kEntrySize * readBigEndian<uint16_t>(start);
        const size_t linkSize = next ? sizeof(uint32_t) : 0;
        const char* bytes = m_file.at(offset + sizeof(uint16_t), size + linkSize);
        if (!bytes) {
            return false;
        }
        const std::string table(bytes, size + linkSize);
        m_end = offset + sizeof(uint16_t) + table.size();

        uint32_t subTable = 0;
        for (size_t at = 0; at < size; at += kEntrySize) {
            const char* entry = &table[at];
            if (next && readBigEndian<uint16_t>(entry) == NTY_TAG_SUB_TABLE) {
                subTable = readBigEndian<uint32_t>(entry + 8);
            } else if (!readEntry(entry, segment)) {
                return false;
            }
        }
        if (next) {
            *next = readBigEndian<uint32_t>(&table[size]);
        }
        return subTable == 0 || readTable(subTable, segment, nullptr);
    }

    bool readEntry(const char* entry, SegmentInfo& segment) {
        const auto tag = readBigEndian<uint16_t>(entry);
        const auto type = readBigEndian<uint16_t>(entry + 2);
        if (type == 0 || type >= std::size(NTY_DATA_SIZE_TABLE)) {
            return true;
        }
        const auto count = readBigEndian<uint32_t>(entry + 4);
        const uint64_t size = uint64_t{NTY_DATA_SIZE_TABLE[type]} * count;
        const bool isInline = size <= 4;
        const auto field = readBigEndian<uint32_t>(entry + 8);
        if (!isInline && !m_file.contains(field, size)) {
            return false;
        }
        const bool isPairOfRationals =
            count == 2 && (type == NTY_TYPE_RATIONAL || type == NTY_TYPE_SRATIONAL);
        const uint32_t number =
            field >> (32 - 8 * std::min<unsigned>(NTY_DATA_SIZE_TABLE[type], 4));

        switch (tag) {
        case NTY_TAG_NAME: {
            const char* bytes = size > NTY_LONGEST_NAME + 1 ? nullptr
                                : isInline                  ? entry + 8
                                                            : m_file.at(field, size);
            if (!bytes) {
                return false;
            }
            segment.name.assign(bytes, size);
            for (char& byte : segment.name) {
                byte = static_cast<char>(NTY_E2A_TABLE[static_cast<uint8_t>(byte)]);
            }
            segment.name.resize(std::strlen(segment.name.c_str()));
            return segment.name.size() <= NTY_LONGEST_NAME;
        }
        case NTY_TAG_IDENTITY: {
            // Only the first entry's counts; a burst index is compared with it before the others
            // are read.
            if (size < NTY_IDENTITY_LENGTH || !m_reader.m_segments.empty()) {
                return true;
            }
            const char* bytes = m_file.at(field, NTY_IDENTITY_LENGTH);
            m_reader.m_identity.assign(bytes ? bytes : "", bytes ? NTY_IDENTITY_LENGTH : 0);
            return bytes;
        }
        case NTY_TAG_CHECKSUMS:
            return !isPairOfRationals ||
                   readNumbers(field, {&segment.checksum, &segment.spare, &segment.timestamp});
        case NTY_TAG_EXTENSION:
            return !isPairOfRationals ||
                   readNumbers(field, {&segment.extension[0], &segment.extension[1],
                                       &segment.extension[2]});
        default:
            if (isInline) {
                setNumber(tag, number, segment);
            }
            return true;
        }
    }

    static void setNumber(uint16_t tag, uint32_t number, SegmentInfo& segment) {
        switch (tag) {
        case NTY_TAG_DATA_OFFSET: segment.dataOffset = number; break;
        case NTY_TAG_DATA_LENGTH: segment.dataLength = number; break;
        case NTY_TAG_PADDING: segment.paddingLength = number; break;
        case NTY_TAG_ATTRIBUTES: segment.attributes = number; break;
        case NTY_TAG_CIPHER: segment.cipherMethod = number; break;
        }
    }

    bool readNumbers(uint32_t offset, std::initializer_list<uint32_t*> numbers) {
        const char* bytes = m_file.at(offset, sizeof(uint32_t) * numbers.size());
        for (uint32_t* number : numbers) {
            if (!bytes) {
                return false;
            }
            *number = readBigEndian<uint32_t>(bytes);
            bytes += sizeof(uint32_t);
        }
        return true;
    }

    NtyReader& m_reader;
    FileWindow m_file;
    // Where the last table ended; the next one can't lie before.
    uint64_t m_end = kHeaderSize;
};

bool NtyReader::SegmentInfo::isValid() const {
    return !name.empty() && attributes != 0 &&
           (cipherMethod != 0 || (attributes & NTY_ATTRIBUTE_PLAIN));
}

bool NtyReader::SegmentInfo::isCompressed() const {
    return attributes & NTY_ATTRIBUTE_COMPRESSED;
}

NtyReader::NtyReader() = default;
NtyReader::~NtyReader() = default;

bool NtyReader::open(const std::string& path, std::string_view burstIndex) {
    const auto file = IO::File::open(path, FILE_MODE_READ);
    if (!file || !openStream(*file, burstIndex)) {
        return false;
    }
    m_path = path;
    return true;
}

bool NtyReader::openStream(IO::Stream& stream, std::string_view burstIndex) {
    closeSharedDescriptor();
    m_path.clear();
    m_identity.clear();
    m_segments.clear();
    m_isFromBurstIndex = false;
    const bool isParsed = Parser(*this, stream).parse(burstIndex);
    if (!isParsed) {
        m_segments.clear();
    }
    m_byName.clear();
    for (const SegmentInfo& segment : m_segments) {
        if (!segment.name.empty()) {
            m_byName.insert_or_assign(segment.name, segment.ordinal);
        }
    }
    return isParsed;
}

bool NtyReader::loadNettyBurstIndex(std::string_view burstIndex, uint64_t fileLength) {
    if (burstIndex.size() < kBurstHeaderSize || m_identity.empty() ||
        burstIndex.substr(4, NTY_IDENTITY_LENGTH) != m_identity) {
        return false;
    }
    const auto version = readLittleEndian<uint32_t>(&burstIndex[0]);
    const auto length = readLittleEndian<uint32_t>(&burstIndex[40]);
    const auto checksum = readLittleEndian<uint32_t>(&burstIndex[44]);
    const auto count = readLittleEndian<uint32_t>(&burstIndex[48]);
    if (length > burstIndex.size() - kBurstHeaderSize) {
        return false;
    }
    const std::string records =
        cipherWithIdentity(m_identity, burstIndex.substr(kBurstHeaderSize, length));
    if (LT_adler32(0, records.data(), records.size()) != checksum) {
        return false;
    }

    const size_t numbersSize = sizeof(uint32_t) * (version >= 2 ? 12 : 9);
    std::vector<SegmentInfo> segments;
    std::string_view rest = records;
    for (uint32_t i = 0; i < count; ++i) {
        if (rest.size() < 5 || static_cast<uint8_t>(rest[0]) != kBurstRecordMark) {
            return false;
        }
        const auto nameSize = readLittleEndian<uint32_t>(&rest[1]);
        rest.remove_prefix(5);
        if (nameSize > NTY_LONGEST_NAME + 1 || rest.size() < nameSize + numbersSize) {
            return false;
        }
        SegmentInfo segment;
        segment.name = rest.substr(0, std::min<size_t>(rest.find('\0'), nameSize));
        const char* number = rest.data() + nameSize;
        visitNumbers(segment, version, [&](uint32_t& value) {
            value = readLittleEndian<uint32_t>(number);
            number += sizeof(uint32_t);
        });
        if (!segment.isValid() || !isInside(segment, fileLength) || segment.ordinal != i) {
            return false;
        }
        segments.push_back(std::move(segment));
        rest.remove_prefix(nameSize + numbersSize);
    }
    m_segments = std::move(segments);
    m_isFromBurstIndex = true;
    return true;
}

std::string NtyReader::createNettyBurstIndex() const {
    if (m_identity.empty()) {
        return {};
    }
    std::string records;
    for (const SegmentInfo& segment : m_segments) {
        if (!segment.isValid()) {
            return {};
        }
        records += static_cast<char>(kBurstRecordMark);
        appendLittleEndian(records, static_cast<uint32_t>(segment.name.size() + 1));
        records.append(segment.name.c_str(), segment.name.size() + 1);
        visitNumbers(segment, kBurstVersion,
                     [&](uint32_t value) { appendLittleEndian(records, value); });
    }
    std::string index;
    appendLittleEndian(index, kBurstVersion);
    index += m_identity;
    appendLittleEndian(index, static_cast<uint32_t>(records.size()));
    appendLittleEndian(index, LT_adler32(0, records.data(), records.size()));
    appendLittleEndian(index, static_cast<uint32_t>(m_segments.size()));
    return index + cipherWithIdentity(m_identity, records);
}

int32_t NtyReader::checkNtyFileHeader(const std::string& path) {
    const auto file = IO::File::open(path, FILE_MODE_READ);
    char header[kHeaderSize];
    if (!file || file->read(header, sizeof(header)) != sizeof(header)) {
        return NTY_CANNOT_OPEN;
    }
    if (readBigEndian<uint16_t>(header) != NTY_BYTE_ORDER) {
        return NTY_BAD_BYTE_ORDER;
    }
    return readBigEndian<uint16_t>(header + 2) == NTY_MAGIC ? LT_SUCCESS : NTY_BAD_MAGIC;
}

int32_t NtyReader::findSegmentByTitle(std::string_view title, uint32_t* index) const {
    const auto found = m_byName.find(title);
    *index = found == m_byName.end() ? UINT32_MAX : found->second;
    return found == m_byName.end() ? LT_FAILURE : LT_SUCCESS;
}

int32_t NtyReader::getStream(std::unique_ptr<IO::Stream>* out, uint32_t index,
                             uint32_t flags) const {
    out->reset();
    if (index >= m_segments.size()) {
        return NTY_NO_ENTRY;
    }
    std::shared_ptr<ArchiveFile> file;
    if (!(flags & NTY_STREAM_PRIVATE)) {
        std::lock_guard lock(m_fileMutex);
        file = m_sharedFile;
    }
    if (!file && !(flags & NTY_STREAM_SHARED)) {
        if (auto own = IO::File::open(m_path, FILE_MODE_READ)) {
            file = std::make_shared<ArchiveFile>(std::move(own));
        }
    }
    if (!file) {
        return NTY_NO_FILE;
    }
    const SegmentInfo& segment = m_segments[index];
    *out =
        std::make_unique<ClipStream>(std::move(file), segment.dataOffset, segment.dataLength,
                                     flags & NTY_STREAM_WITH_PADDING ? 0 : segment.paddingLength);
    return LT_SUCCESS;
}

int32_t NtyReader::openSharedDescriptor() const {
    std::lock_guard lock(m_fileMutex);
    if (!m_sharedFile) {
        auto file = IO::File::open(m_path, FILE_MODE_READ);
        if (!file) {
            return NTY_NO_FILE;
        }
        m_sharedFile = std::make_shared<ArchiveFile>(std::move(file));
    }
    return LT_SUCCESS;
}

void NtyReader::closeSharedDescriptor() const {
    std::lock_guard lock(m_fileMutex);
    m_sharedFile.reset();
}

}  // namespace lussetBase::Data
