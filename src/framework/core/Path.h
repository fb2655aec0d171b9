#pragma once

#include <string>
#include <string_view>

namespace lussetBase::IO {

// Texts of paths. An empty answer means that there is none.
class Path {
public:
    // The last component; none for a path that ends with "/".
    static std::string getFileName(std::string_view path);
    // What stands before the last component; a path without one is returned whole.
    static std::string getPathName(std::string_view path);
    static std::string combinePathName(std::string_view first, std::string_view second);
    // The address under which a web view finds a file or a packaged asset.
    static std::string lookupPathNameForGN(std::string_view path);
};

}  // namespace lussetBase::IO
