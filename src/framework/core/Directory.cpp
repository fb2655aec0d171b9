#include "framework/core/Directory.h"

#include <dirent.h>
#include <sys/stat.h>

#include <cstdio>

#include "framework/core/AndroidContext.h"
#include "framework/core/FileMode.h"
#include "kits/AssetManager.h"

namespace lussetBase::IO {

namespace {

uint32_t kindOf(mode_t mode) {
    switch (mode & S_IFMT) {
    case S_IFREG: return FILE_KIND_REGULAR;
    case S_IFDIR: return FILE_KIND_DIRECTORY;
    case S_IFLNK: return FILE_KIND_LINK;
    case S_IFSOCK: return FILE_KIND_SOCKET;
    case S_IFBLK: return FILE_KIND_BLOCK_DEVICE;
    case S_IFCHR: return FILE_KIND_CHARACTER_DEVICE;
    case S_IFIFO: return FILE_KIND_PIPE;
    default: return FILE_KIND_NONE;
    }
}

bool isAsset(const std::string& path) {
    AAssetManager* const manager = LT_android_get_context()->assetManager;
    AAsset* const asset = AAssetManager_open(manager, path.c_str(), AASSET_MODE_RANDOM);
    if (asset) {
        AAsset_close(asset);
    }
    return asset;
}

}  // namespace

Directory* Directory::getIMP() {
    static auto* const directory = new Directory;  // threads ask it until the process has ended
    return directory;
}

bool Directory::initialize() {
    m_localStorage = LT_android_get_context()->filesDir;
    m_documents = m_localStorage + "/Documents";
    m_cache = m_localStorage + "/Cache";
    for (const std::string* root : {&m_localStorage, &m_documents, &m_cache}) {
        createDirectory(*root);
        if (getType(*root) != FILE_KIND_DIRECTORY) {
            return false;
        }
    }
    return true;
}

bool Directory::exists(const std::string& path) const {
    struct stat status;
    return ::stat(path.c_str(), &status) == 0 || isAsset(path);
}

uint32_t Directory::getType(const std::string& path) const {
    struct stat status;
    if (::stat(path.c_str(), &status) == 0) {
        return kindOf(status.st_mode);
    }
    return isAsset(path) ? FILE_KIND_REGULAR : FILE_KIND_NONE;
}

bool Directory::remove(const std::string& path) const {
    return std::remove(path.c_str()) == 0;
}

bool Directory::createDirectory(const std::string& path) const {
    return ::mkdir(path.c_str(), 0775) == 0;
}

std::vector<DirectoryItem> Directory::list(const std::string& path) const {
    std::vector<DirectoryItem> items;
    const std::unique_ptr<DIR, int (*)(DIR*)> folder(::opendir(path.c_str()), ::closedir);
    if (!folder) {
        return items;
    }
    const std::string base = path.ends_with('/') ? path : path + '/';
    while (const dirent* const entry = ::readdir(folder.get())) {
        const std::string name = entry->d_name;
        if (name == "." || name == "..") {
            continue;
        }
        // Not every file system tells what an entry is.
        struct stat status;
        status.st_mode = DTTOIF(entry->d_type);
        if (entry->d_type != DT_UNKNOWN || ::lstat((base + name).c_str(), &status) == 0) {
            items.push_back({name, base + name, kindOf(status.st_mode)});
        }
    }
    return items;
}

}  // namespace lussetBase::IO
