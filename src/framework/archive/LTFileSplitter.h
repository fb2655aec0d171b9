#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/ResultCode.h"

namespace lussetBase::IO {
class Stream;
}

namespace lussetBase::util {

constexpr int32_t SPLIT_NO_INDEX = static_cast<int32_t>(0x80000001);
constexpr int32_t SPLIT_INDEX_UNREADABLE = static_cast<int32_t>(0x80000002);
constexpr int32_t SPLIT_INDEX_CUT = static_cast<int32_t>(0x80000003);
constexpr int32_t SPLIT_BAD_PART = static_cast<int32_t>(0x80000004);
constexpr int32_t SPLIT_CANNOT_WRITE = static_cast<int32_t>(0x80000005);
constexpr int32_t SPLIT_BAD_TOTAL = static_cast<int32_t>(0x80000006);
constexpr int32_t SPLIT_NO_SERIAL = static_cast<int32_t>(0x80000007);
constexpr int32_t SPLIT_SERIAL_CUT = static_cast<int32_t>(0x80000008);
constexpr int32_t SPLIT_OTHER_SERIAL = static_cast<int32_t>(0x80000009);

// Large files come in numbered parts ("x.00", "x.01") with an index ("x.idx"). These join them and
// remember from which version of the index a joined file came.
class LTFileSplitter {
public:
    struct part_t {
        uint32_t checksum = 0;  // Adler-32 from 0 of everything up to the part's end
        uint32_t size = 0;
    };
    struct header_t {
        uint32_t tag = 0;
        uint64_t serial = 0;
        uint32_t partCount = 0;
        uint32_t checksum = 0;
        uint32_t totalSize = 0;
        std::vector<part_t> parts;
    };
    using PartOpener = std::function<std::unique_ptr<IO::Stream>(const std::string& name)>;

    // Joins the parts that lie beside the base. The joined file is there whole or stays as it was.
    static int32_t combine(const std::string& base, const std::string& joined, bool isVerified);
    // The same for parts that are found in another way, without keeping the serial.
    static int32_t join(const header_t& index, const std::string& base, const PartOpener& open,
                        const std::string& joined, bool isVerified);

    // LT_SUCCESS when the joined file came from the index that is there now, or when there is none.
    static int32_t compareSerial(const std::string& joined);

    static int32_t loadIndex(const std::string& path, header_t* header, bool withParts);
    // Serials lie in the cache folder under the path's file name.
    static int32_t storeSerial(const std::string& path, uint64_t serial);
    static int32_t getStoredSerial(const std::string& path, uint64_t* serial);
};

}  // namespace lussetBase::util
