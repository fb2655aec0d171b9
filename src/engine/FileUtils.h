#pragma once

#include <string>

namespace engine {

// Files by their plain names: in attached archives, then among the packaged assets, then in the
// cache. What is there may change at any time.
class FileUtils {
public:
    // Empty when there is no such file.
    static std::string getFullPath(const std::string& name);
    // False, with nothing in the contents, when it can't be read.
    static bool read(const std::string& name, std::string& contents);
    static std::string getWritablePath();
};

}  // namespace engine
