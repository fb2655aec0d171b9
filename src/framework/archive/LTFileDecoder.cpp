#include "framework/archive/LTFileDecoder.h"

#include "framework/archive/Checksums.h"
#include "framework/archive/Compression.h"
#include "framework/archive/LT159ReadStream.h"
#include "framework/core/BinaryStream.h"

namespace lussetBase::util {

namespace {

class FileOutput final : public IO::Stream {
public:
    FileOutput(const std::string& path, SafeFile::Kind kind) : m_file(path, kind) {}

    int64_t write(const void* source, size_t size) override {
        return m_file.write(source, size) ? static_cast<int64_t>(size) : -1;
    }
    bool commit() { return m_file.commit(); }

private:
    SafeFile m_file;
};

}  // namespace

int32_t LTFileDecoder::extractToStream(const Data::LT159::LussetKey* key,
                                       const Data::NtyReader& reader, IO::Stream& out,
                                       uint32_t index) {
    Data::LT159::LT159ReadStream contents;
    if (contents.bindNty(reader, index, key) < 0) {
        return LT_FAILURE;
    }
    const Data::NtyReader::SegmentInfo& segment = reader.segments()[index];
    if (segment.isCompressed()) {
        return Data::Compression::inflateStream(contents, out, segment.plainChecksum());
    }
    uint32_t checksum = 0;
    const bool isWhole = IO::readPieces(contents, [&](std::string_view piece) {
        checksum = LT_adler32(checksum, piece.data(), piece.size());
        return out.write(piece.data(), piece.size()) == static_cast<int64_t>(piece.size());
    });
    const bool isSound = segment.plainChecksum() == 0 || segment.plainChecksum() == checksum;
    return isWhole && isSound ? LT_SUCCESS : LT_FAILURE;
}

int32_t LTFileDecoder::extractToFile(const Data::LT159::LussetKey* key,
                                     const Data::NtyReader& reader, const std::string& path,
                                     uint32_t index, SafeFile::Kind kind) {
    FileOutput file(path, kind);
    return extractToStream(key, reader, file, index) == LT_SUCCESS && file.commit() ? LT_SUCCESS
                                                                                    : LT_FAILURE;
}

int32_t LTFileDecoder::extractToMemory(const Data::LT159::LussetKey* key, const std::string& path,
                                       std::string& buffer, uint32_t index) {
    Data::NtyReader reader;
    IO::BinaryStream contents;
    if (!reader.open(path) || extractToStream(key, reader, contents, index) < 0) {
        return LT_FAILURE;
    }
    buffer = contents.takeContents();
    return LT_SUCCESS;
}

}  // namespace lussetBase::util
