/*
 * Opens an archive made of the input, extracts each of its segments and looks each up by name. The
 * same archive is then opened with a burst index of its own making, which must be accepted, and
 * with one wrapped around records from the input. The wrapping gives those records a matching size
 * and checksum, so that changes to them reach the code behind these checks.
 */
#include <cstdint>
#include <string>

#include "framework/archive/Checksums.h"
#include "framework/archive/LTFileDecoder.h"
#include "framework/archive/LT_MD40.h"
#include "framework/archive/LussetKey.h"
#include "framework/archive/NtyReader.h"
#include "framework/core/BinaryStream.h"
#include "framework/core/ByteOrder.h"
#include "framework/core/SafeFile.h"

using namespace lussetBase;

namespace {

// A burst index as it would be stored for the archive, with any records.
std::string wrapRecords(const std::string& identity, std::string records, uint32_t count) {
    std::string index;
    appendLittleEndian(index, 2u);
    index += identity;
    appendLittleEndian(index, static_cast<uint32_t>(records.size()));
    // Taken before the call below, which changes the records in place: the checksum is that of the
    // plain bytes.
    appendLittleEndian(index, LT_adler32(0, records.data(), records.size()));
    appendLittleEndian(index, count);
    const Data::LT159::LussetKey key(std::string_view(identity).substr(0, 32));
    LT_MD40_round_bytes(key.context, records.data(), records.data(),
                        static_cast<int>(records.size()));
    return index + records;
}

void readAll(const Data::NtyReader& reader) {
    static const Data::LT159::LussetKey key("korvel!!");
    for (const Data::NtyReader::SegmentInfo& segment : reader.segments()) {
        IO::BinaryStream contents;
        util::LTFileDecoder::extractToStream(&key, reader, contents, segment.ordinal);
        uint32_t index = 0;
        reader.findSegmentByTitle(segment.name, &index);
    }
}

}  // namespace

// The input: the length of the records, their count, an archive, and records for its burst index.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    // The process number keeps fuzzers that run side by side from sharing one file.
    static const std::string path = "/dev/shm/fuzz-archive-" + std::to_string(::getpid());
    if (size < 3) {
        return 0;
    }
    const std::string_view input(reinterpret_cast<const char*>(data), size);
    // Clipped so that the archive's length can't go below zero: with 103 bytes of input, a stated
    // 44 + 256 * 1 = 300 becomes 100 and the archive is empty.
    const size_t recordsSize = std::min<size_t>(data[0] + 256 * data[1], size - 3);
    writeFileSafely(path, input.substr(3, size - 3 - recordsSize), SafeFile::Kind::Remade);
    Data::NtyReader reader;
    if (!reader.open(path)) {
        return 0;
    }
    readAll(reader);
    // What an archive says of itself, it must accept.
    const std::string own = reader.createNettyBurstIndex();
    Data::NtyReader again;
    if (!own.empty() && reader.segments().size() > 1 &&
        (!again.open(path, own) || !again.isFromBurstIndex())) {
        std::abort();
    }
    if (!reader.identity().empty()) {
        again.open(path, wrapRecords(reader.identity(),
                                     std::string(input.substr(size - recordsSize)), data[2]));
        readAll(again);
    }
    return 0;
}
