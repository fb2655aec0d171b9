#pragma once

#include <cstdint>
#include <string>

#include "framework/core/SafeFile.h"

namespace lussetBase::IO {
class Stream;
}

namespace lussetBase::Data {
class NtyReader;
namespace LT159 {
class LussetKey;
}
}  // namespace lussetBase::Data

namespace lussetBase::util {

// Takes whole entries out of an archive, deciphered and inflated.
class LTFileDecoder {
public:
    // Success only with every byte written and the checksum right; after a failure the output may
    // have a part of them.
    static int32_t extractToStream(const Data::LT159::LussetKey* key, const Data::NtyReader& reader,
                                   IO::Stream& out, uint32_t index);
    // The file is there whole or stays as it was.
    static int32_t extractToFile(const Data::LT159::LussetKey* key, const Data::NtyReader& reader,
                                 const std::string& path, uint32_t index,
                                 SafeFile::Kind kind = SafeFile::Kind::Kept);
    // Replaces the buffer's contents; it stays as it is after a failure.
    static int32_t extractToMemory(const Data::LT159::LussetKey* key, const std::string& path,
                                   std::string& buffer, uint32_t index);
};

}  // namespace lussetBase::util
