/*
 * Asks the storage about files by name, and reads one whole into a string.
 */
#include "ui/util/UtilityForFile.h"

#include "framework/core/LTStorage.h"

using lussetBase::LTStorage;

namespace UtilityForFile {

bool isExistFile(const std::string& name) {
    // A negative answer from the storage means that there is no such file.
    return !name.empty() && LTStorage::exists(name, lussetBase::STORAGE_TEST) >= 0;
}

std::string getFileContents(const std::string& name) {
    std::string contents;
    LTStorage::readToBuffer(name, lussetBase::STORAGE_READ, contents);
    return contents;
}

}  // namespace UtilityForFile
