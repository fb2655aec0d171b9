#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <unordered_set>

namespace lussetBase::Data {
class NtyReader;
namespace LT159 {
class LussetKey;
}
}  // namespace lussetBase::Data

namespace lussetBase::util::GNP {

// Plain copies of archive entries, for callers that need a real file. They lie in the folder
// "GNPCACHE" and can be made again at any time.
class NtyCacheManager {
public:
    // False when the folders can't be made.
    bool initialize();

    // Makes the copy, unless a sound one is there, and answers its path.
    int32_t create(const Data::NtyReader& reader, uint32_t index, const Data::LT159::LussetKey* key,
                   std::string* path);
    // The path of a copy that this run has made or checked, or nothing.
    std::string find(const Data::NtyReader& reader, uint32_t index) const;

    // Removes the copies of all entries of an archive.
    void remove(const Data::NtyReader& reader);
    void removeAll();

private:
    std::string pathOf(const Data::NtyReader& reader, uint32_t index) const;

    std::string m_folder;
    mutable std::mutex m_mutex;
    std::unordered_set<std::string> m_copies;
};

}  // namespace lussetBase::util::GNP
