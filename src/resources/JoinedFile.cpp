/*
 * Builds one large file in the cache folder from parts that the storage can find by name. The
 * index decides whether there is anything to do: for "voice", join() looks up "voice.idx" and
 * writes "voice.combine". The old result goes first, so a join that fails later leaves no earlier
 * file to fall back on.
 */
#include "resources/JoinedFile.h"

#include "framework/archive/LTFileSplitter.h"
#include "framework/core/Directory.h"
#include "framework/core/FileMode.h"
#include "framework/core/LTStorage.h"

using lussetBase::LTStorage;
using lussetBase::IO::Directory;
using lussetBase::util::LTFileSplitter;

namespace {

constexpr const char* kJoinedEnding = ".combine";
constexpr const char* kIndexEnding = ".idx";
constexpr const char* kSerialEnding = ".idx.erb";

std::string inCache(const std::string& name, const char* ending) {
    return Directory::getIMP()->getCachePath() + '/' + name + ending;
}

}  // namespace

std::string JoinedFile::pathOf(const std::string& name) {
    return inCache(name, kJoinedEnding);
}

bool JoinedFile::join(const std::string& name) {
    std::string path;
    // Not finding an index is a success, since whatever was joined before is left as it is.
    if (LTStorage::lookupFilePath(name + kIndexEnding, lussetBase::STORAGE_READ, path) < 0) {
        return true;
    }
    if (Directory::getIMP()->getType(path) != FILE_KIND_REGULAR) {
        return false;
    }
    remove(name);
    const auto open = [](const std::string& part) {
        std::unique_ptr<lussetBase::IO::Stream> stream;
        LTStorage::getReadStream(part, lussetBase::STORAGE_READ, stream);
        return stream;
    };
    LTFileSplitter::header_t index;
    // Each step runs only when the one before it succeeded, so the serial is stored only after a
    // complete join.
    return LTFileSplitter::loadIndex(path, &index, true) >= 0 &&
           LTFileSplitter::join(index, name, open, pathOf(name), false) >= 0 &&
           LTFileSplitter::storeSerial(pathOf(name), index.serial) >= 0;
}

void JoinedFile::remove(const std::string& name) {
    // The storage is told to forget the same names, as it looks files up by name and not by cache
    // path.
    for (const char* ending : {kJoinedEnding, kSerialEnding}) {
        Directory::getIMP()->remove(inCache(name, ending));
        LTStorage::forget(name + ending);
    }
}
