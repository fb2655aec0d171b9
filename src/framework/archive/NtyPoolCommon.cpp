#include "framework/archive/NtyPoolCommon.h"

#include <mutex>

#include "framework/archive/LTFileSplitter.h"
#include "framework/archive/NtyReader.h"
#include "framework/core/Directory.h"
#include "framework/core/FileMode.h"
#include "framework/core/LTStorage.h"
#include "framework/core/Path.h"

namespace lussetBase::util::GNP {

namespace {

constexpr uint32_t kPlaces = STORAGE_ASSET | STORAGE_CACHE;

bool isPackaged(const std::string& path) {
    return path.find('/') == path.npos;
}

int32_t joinVolume(const std::string& name, std::string& path) {
    std::string index;
    if (LTStorage::lookupFilePath(name + ".idx", kPlaces, index) < 0) {
        return GNP_NO_FILE;
    }
    const std::string base = index.substr(0, index.size() - 4);
    path = IO::Path::combinePathName(IO::Directory::getIMP()->getCachePath(), name);
    if (LTFileSplitter::combine(base, path, true) == LT_SUCCESS) {
        return LT_SUCCESS;
    }
    // The index may have been downloaded for parts that are packaged.
    return LTFileSplitter::combine(IO::Path::getFileName(base), path, true);
}

}  // namespace

int32_t NtyPoolCommon::lookupPhysicalVolume(const std::string& name, std::string& path) {
    // Two threads must not join the same parts at once.
    static std::mutex mutex;
    std::lock_guard lock(mutex);

    path = name;
    if (name.empty()) {
        return GNP_NO_FILE;
    }
    if (IO::Directory::getIMP()->getType(name) == FILE_KIND_REGULAR) {
        return LT_SUCCESS;
    }
    if (name.starts_with('/')) {
        return GNP_NO_FILE;
    }
    if (LTStorage::lookupFilePath(name, kPlaces, path) == LT_SUCCESS) {
        const int32_t code = LTFileSplitter::compareSerial(path);
        if (code == LT_SUCCESS || code == SPLIT_NO_SERIAL) {
            return LT_SUCCESS;
        }
    }
    return joinVolume(name, path);
}

std::string NtyPoolCommon::sideFile(const std::string& volumePath, const char* ending) {
    const std::string folder = isPackaged(volumePath) ? IO::Directory::getIMP()->getCachePath()
                                                      : IO::Path::getPathName(volumePath);
    return IO::Path::combinePathName(folder, IO::Path::getFileName(volumePath) + ending);
}

int32_t NtyPoolCommon::destroyPhysicalVolume(const std::string& name) {
    const IO::Directory& directory = *IO::Directory::getIMP();
    std::string path = name;
    if (name.empty() || (directory.getType(name) != FILE_KIND_REGULAR &&
                         LTStorage::lookupFilePath(name, kPlaces, path) < 0)) {
        return LT_FAILURE;
    }
    for (const char* ending :
         {BURST_INDEX_ENDING, ".vb", ".idx.erb", IDENTITY_STAMP_ENDING, PATCH_INDEX_ENDING}) {
        directory.remove(sideFile(path, ending));
    }
    const std::string patches = sideFile(path, PATCH_FOLDER_ENDING);
    for (const IO::DirectoryItem& item : directory.list(patches)) {
        if (item.kind == FILE_KIND_REGULAR) {
            directory.remove(item.fullPath);
        }
    }
    directory.remove(patches);
    if (!isPackaged(path) && Data::NtyReader::checkNtyFileHeader(path) == LT_SUCCESS) {
        directory.remove(path);
    }
    LTStorage::forget(IO::Path::getFileName(path));
    LTStorage::forget(name);
    return LT_SUCCESS;
}

}  // namespace lussetBase::util::GNP
