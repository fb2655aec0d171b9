#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace lussetBase::IO {

// One entry of a folder.
struct DirectoryItem {
    std::string name;
    std::string fullPath;
    uint32_t kind = 0;  // a FILE_KIND_ bit
};

// The application's storage roots and what is done to folders and paths as a whole. Roots have no
// "/" at their end.
class Directory {
public:
    static Directory* getIMP();

    // Makes the roots below the application's files folder; false when one can't be made.
    bool initialize();

    const std::string& getLocalStoragePath() const { return m_localStorage; }
    // Kept across runs: databases, stores, logs.
    const std::string& getDocumentsPath() const { return m_documents; }
    // Downloaded resources.
    const std::string& getCachePath() const { return m_cache; }

    // Packaged assets exist too, as regular files.
    bool exists(const std::string& path) const;
    uint32_t getType(const std::string& path) const;

    // A file, a link or an empty folder.
    bool remove(const std::string& path) const;
    // False when it is there already.
    bool createDirectory(const std::string& path) const;
    // What lies in the folder, without "." and ".."; nothing when it can't be read.
    std::vector<DirectoryItem> list(const std::string& path) const;

private:
    std::string m_localStorage;
    std::string m_documents;
    std::string m_cache;
};

}  // namespace lussetBase::IO
