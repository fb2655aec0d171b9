#pragma once

#include <map>
#include <string>

namespace lussetBase {

// The font files behind the names by which labels ask for a font. Main thread only.
class LTFontLoader {
public:
    static LTFontLoader* getImp();

    // The first file of a name stays. LT_FAILURE when there is no such file, neither at the path
    // nor below the cache root, whole or in parts.
    int32_t load(const std::string& path, const std::string& name);
    // Empty when none was loaded.
    std::string getTypeface(const std::string& name) const;

private:
    std::map<std::string, std::string> m_files;
};

}  // namespace lussetBase
