#include "framework/archive/LTFileSplitter.h"

#include "framework/archive/Checksums.h"
#include "framework/core/ByteOrder.h"
#include "framework/core/Directory.h"
#include "framework/core/File.h"
#include "framework/core/Path.h"
#include "framework/core/SafeFile.h"
#include "framework/core/TextFormat.h"

namespace lussetBase::util {

namespace {

constexpr size_t kHeaderSize = 24;
constexpr size_t kPartSize = 8;

std::string inCache(const std::string& path, const char* ending) {
    return IO::Path::combinePathName(IO::Directory::getIMP()->getCachePath(),
                                     IO::Path::getFileName(path) + ending);
}

std::string serialPath(const std::string& path) {
    return inCache(path, ".idx.erb");
}

// Appends a whole part; false when it can't be read or is not as long as it should be.
bool appendPart(IO::Stream& part, uint32_t size, SafeFile& out, uint32_t* checksum) {
    uint64_t done = 0;
    const bool isAppended = IO::readPieces(part, [&](std::string_view piece) {
        done += piece.size();
        *checksum = LT_adler32(*checksum, piece.data(), piece.size());
        return done <= size && out.write(piece);
    });
    return isAppended && done == size;
}

}  // namespace

int32_t LTFileSplitter::combine(const std::string& base, const std::string& joined,
                                bool isVerified) {
    const std::string indexPath = base + ".idx";
    if (IO::Directory::getIMP()->getType(indexPath) != FILE_KIND_REGULAR) {
        return SPLIT_NO_INDEX;
    }
    header_t index;
    if (loadIndex(indexPath, &index, true) < 0) {
        return LT_FAILURE;
    }
    // Should we be stopped between the two writes, this says that the joined file isn't current.
    storeSerial(base, ~index.serial);
    const auto open = [](const std::string& name) { return IO::File::open(name, FILE_MODE_READ); };
    const int32_t code = join(index, base, open, joined, isVerified);
    return code < 0 ? code : storeSerial(base, index.serial);
}

int32_t LTFileSplitter::join(const header_t& index, const std::string& base, const PartOpener& open,
                             const std::string& joined, bool isVerified) {
    SafeFile out(joined);
    if (!out.write("")) {
        return SPLIT_CANNOT_WRITE;
    }
    uint32_t checksum = 0;
    for (size_t i = 0; i < index.parts.size(); ++i) {
        const auto part = open(formatText("%s.%02d", base, i));
        if (!part || !appendPart(*part, index.parts[i].size, out, &checksum) ||
            (isVerified && checksum != index.parts[i].checksum)) {
            return SPLIT_BAD_PART;
        }
    }
    if (out.size() != index.totalSize || (isVerified && checksum != index.checksum)) {
        return SPLIT_BAD_TOTAL;
    }
    return out.commit() ? LT_SUCCESS : SPLIT_CANNOT_WRITE;
}

int32_t LTFileSplitter::compareSerial(const std::string& joined) {
    uint64_t serial = 0;
    if (const int32_t code = getStoredSerial(joined, &serial); code < 0) {
        return code;
    }
    for (const std::string& path :
         {IO::Path::getFileName(joined) + ".idx", inCache(joined, ".idx")}) {
        header_t index;
        const int32_t code = loadIndex(path, &index, false);
        if (code != SPLIT_INDEX_UNREADABLE) {
            return code < 0 ? code : index.serial == serial ? LT_SUCCESS : SPLIT_OTHER_SERIAL;
        }
    }
    return LT_SUCCESS;
}

int32_t LTFileSplitter::loadIndex(const std::string& path, header_t* header, bool withParts) {
    const auto file = IO::File::open(path, FILE_MODE_READ);
    if (!file) {
        return SPLIT_INDEX_UNREADABLE;
    }
    char bytes[kHeaderSize];
    if (file->read(bytes, kHeaderSize) != kHeaderSize) {
        return SPLIT_INDEX_CUT;
    }
    header->tag = readBigEndian<uint32_t>(bytes);
    header->serial = readBigEndian<uint64_t>(bytes + 4);
    header->partCount = readBigEndian<uint32_t>(bytes + 12);
    header->totalSize = readBigEndian<uint32_t>(bytes + 16);
    header->checksum = readBigEndian<uint32_t>(bytes + 20);
    header->parts.clear();
    if (!withParts) {
        return LT_SUCCESS;
    }
    if (uint64_t{header->partCount} * kPartSize + kHeaderSize >
        static_cast<uint64_t>(std::max<int64_t>(file->getLength(), 0))) {
        return SPLIT_INDEX_CUT;
    }
    header->parts.resize(header->partCount);
    for (part_t& part : header->parts) {
        if (file->read(bytes, kPartSize) != kPartSize) {
            return SPLIT_INDEX_CUT;
        }
        part.size = readBigEndian<uint32_t>(bytes);
        part.checksum = readBigEndian<uint32_t>(bytes + 4);
    }
    return LT_SUCCESS;
}

int32_t LTFileSplitter::storeSerial(const std::string& path, uint64_t serial) {
    std::string bytes;
    appendBigEndian(bytes, serial);
    return writeFileSafely(serialPath(path), bytes) ? LT_SUCCESS : LT_FAILURE;
}

int32_t LTFileSplitter::getStoredSerial(const std::string& path, uint64_t* serial) {
    *serial = 0;
    const auto file = IO::File::open(serialPath(path), FILE_MODE_READ);
    if (!file) {
        return SPLIT_NO_SERIAL;
    }
    char bytes[sizeof(uint64_t)];
    if (file->read(bytes, sizeof(bytes)) != sizeof(bytes)) {
        return SPLIT_SERIAL_CUT;
    }
    *serial = readBigEndian<uint64_t>(bytes);
    return LT_SUCCESS;
}

}  // namespace lussetBase::util
