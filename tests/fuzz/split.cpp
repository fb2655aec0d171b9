/*
 * Loads a split index from the input and joins the parts it names, first without and then with
 * verification. Every part opens as the same three bytes, so sizes and checksums in the index
 * seldom match what is read.
 */
#include <cstdint>
#include <string>

#include "framework/archive/LTFileSplitter.h"
#include "framework/core/BinaryStream.h"
#include "framework/core/SafeFile.h"

using namespace lussetBase;

// Joins parts that all hold the same bytes by an index made of the input.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const std::string path = "/dev/shm/fuzz-split-" + std::to_string(::getpid());
    writeFileSafely(path, {reinterpret_cast<const char*>(data), size}, SafeFile::Kind::Remade);
    util::LTFileSplitter::header_t index;
    if (util::LTFileSplitter::loadIndex(path, &index, true) < 0) {
        return 0;
    }
    // A loaded index has one entry for each part it counts, and no more parts than the input has
    // bytes.
    if (index.parts.size() != index.partCount || index.partCount > size) {
        std::abort();
    }
    const auto open = [](const std::string&) {
        return std::make_unique<IO::BinaryStream>(std::string("abc"));
    };
    for (bool isVerified : {false, true}) {
        util::LTFileSplitter::join(index, path, open, path + ".joined", isVerified);
    }
    return 0;
}
