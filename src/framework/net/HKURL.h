#pragma once

#include <cstdint>
#include <string>

namespace lussetBase::Net {

// An address taken apart, read the same way as the transfer reads it.
class HKURL {
public:
    // LT_FAILURE leaves everything empty.
    int32_t parse(const std::string& text);

    std::string scheme;  // lower case
    std::string host;
    std::string path;         // with the query
    int32_t port = -1;        // the named one, else the scheme's
    int32_t defaultPort = 0;  // 0 for an unknown scheme
};

}  // namespace lussetBase::Net
