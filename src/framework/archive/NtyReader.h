#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "framework/core/ResultCode.h"

namespace lussetBase::IO {
class Stream;
}

namespace lussetBase::Data {

class ArchiveFile;

constexpr int32_t NTY_CANNOT_OPEN = static_cast<int32_t>(0xA0000000);
constexpr int32_t NTY_NO_FILE = static_cast<int32_t>(0xA0000001);
constexpr int32_t NTY_NO_ENTRY = static_cast<int32_t>(0xA0000002);
constexpr int32_t NTY_BAD_BYTE_ORDER = static_cast<int32_t>(0xA0000020);
constexpr int32_t NTY_BAD_MAGIC = static_cast<int32_t>(0xA0000040);

// How an entry's stored bytes are read.
enum NTY_STREAM : uint32_t {
    NTY_STREAM_SHARED = 1,   // through the archive's one open file
    NTY_STREAM_PRIVATE = 2,  // through a file of its own
    NTY_STREAM_AUTOMATIC = 4,
    // The padding counts as a part of the stream's length.
    NTY_STREAM_WITH_PADDING = 0x8000,
};

// Knows what lies in one resource archive and hands out the stored bytes; it neither deciphers nor
// inflates. Opened once by one thread, it may then be read by all.
class NtyReader {
public:
    struct SegmentInfo {
        std::string name;
        uint32_t attributes = 0;
        uint32_t cipherMethod = 0;
        uint32_t ordinal = 0;
        uint32_t dataOffset = 0;
        uint32_t dataLength = 0;
        // Stored bytes at the end that are no content.
        uint32_t paddingLength = 0;
        uint32_t checksum = 0;  // of the stored bytes
        uint32_t spare = 0;     // of the contents
        uint32_t timestamp = 0;
        std::array<uint32_t, 3> extension{};

        bool isValid() const;
        bool isCompressed() const;
        uint32_t contentLength() const { return dataLength - paddingLength; }
        // Adler-32 of what the entry is in the end, deciphered and inflated; 0 when not known.
        uint32_t plainChecksum() const { return isCompressed() ? extension[2] : spare; }
    };

    NtyReader();
    ~NtyReader();

    // The burst index is a copy of an archive's tables in one piece, which spares walking through a
    // large archive. One that doesn't belong to it or is damaged is passed over.
    bool open(const std::string& path, std::string_view burstIndex = {});
    // Knows the entries, but has no file to read them from.
    bool openStream(IO::Stream& stream, std::string_view burstIndex = {});
    // Empty when the archive can have none.
    std::string createNettyBurstIndex() const;
    bool isFromBurstIndex() const { return m_isFromBurstIndex; }

    static int32_t checkNtyFileHeader(const std::string& path);

    const std::vector<SegmentInfo>& segments() const { return m_segments; }
    // The archive's GUID, or nothing.
    const std::string& identity() const { return m_identity; }
    const std::string& path() const { return m_path; }

    int32_t findSegmentByTitle(std::string_view title, uint32_t* index) const;

    int32_t getStream(std::unique_ptr<IO::Stream>* out, uint32_t index, uint32_t flags) const;
    // While it is open, streams need no file of their own. Those under way keep it.
    int32_t openSharedDescriptor() const;
    void closeSharedDescriptor() const;

private:
    class Parser;

    bool loadNettyBurstIndex(std::string_view burstIndex, uint64_t fileLength);

    std::string m_path;
    std::string m_identity;
    std::vector<SegmentInfo> m_segments;
    std::unordered_map<std::string_view, uint32_t> m_byName;
    bool m_isFromBurstIndex = false;
    mutable std::mutex m_fileMutex;
    mutable std::shared_ptr<ArchiveFile> m_sharedFile;
};

}  // namespace lussetBase::Data
