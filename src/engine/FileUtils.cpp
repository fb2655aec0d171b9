/*
 * Finds and reads files by name through LTStorage, and gives the local storage folder as the place
 * to write.
 */
#include "engine/FileUtils.h"

#include "framework/core/Directory.h"
#include "framework/core/LTStorage.h"

namespace engine {

std::string FileUtils::getFullPath(const std::string& name) {
    std::string path;
    lussetBase::LTStorage::lookupFilePath(name, lussetBase::STORAGE_READ, path);
    return path;
}

bool FileUtils::read(const std::string& name, std::string& contents) {
    // Only a negative result is a failure, so 0 counts as read.
    return lussetBase::LTStorage::readToBuffer(name, lussetBase::STORAGE_READ, contents) >= 0;
}

std::string FileUtils::getWritablePath() {
    return lussetBase::IO::Directory::getIMP()->getLocalStoragePath() + "/";
}

}  // namespace engine
