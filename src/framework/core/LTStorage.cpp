/*
 * Answers a file's name with its path, its existence, a stream or its whole contents. A read
 * passes from readToBuffer() through getReadStream() and lookupFilePath() to findPath(), which
 * does the searching. The calls share one State, whose mutex is held only around its fields and
 * not during a search or a call into the archives.
 */
#include "framework/core/LTStorage.h"

#include <map>
#include <mutex>

#include "framework/core/Directory.h"
#include "framework/core/File.h"
#include "framework/core/Path.h"

namespace lussetBase {

namespace {

constexpr std::string_view kArchivePrefix = "NTY://";

struct State {
    std::mutex mutex;
    std::map<std::string, std::string> paths;
    ArchiveLookup* archives = nullptr;
    // Goes up with each forget() and forgetAll(), so that a search that ran without the lock can
    // tell whether its result may be out of date.
    uint64_t forgotten = 0;
};

// Never destroyed: other threads may still read files while the process ends.
State& state() {
    static auto& state = *new State();
    return state;
}

// The lock covers the reading of the pointer alone. Calls through it run unlocked, so an archive
// may itself call the storage without a deadlock.
ArchiveLookup* archiveLookup() {
    std::lock_guard lock(state().mutex);
    return state().archives;
}

// May leave a path behind even when it answers false, so callers must go by the answer.
bool findPath(const std::string& name, uint32_t flags, std::string& path) {
    const IO::Directory& directory = *IO::Directory::getIMP();
    if (name.starts_with('/')) {
        path = name;
        if ((flags & STORAGE_ACCEPT_ABSOLUTE) || directory.exists(name)) {
            return true;
        }
        // An absolute path that is gone is tried again by its last component: "/old/a.png" becomes
        // "a.png". That holds no slash, so the recursion ends after one step.
        const std::string fileName = IO::Path::getFileName(name);
        return !fileName.empty() && findPath(fileName, flags, path);
    }
    if (flags & STORAGE_POOL) {
        ArchiveLookup* const pool = archiveLookup();
        if (pool && pool->createLocalCache(name, path) >= 0) {
            return true;
        }
    }
    const std::pair<uint32_t, std::string> places[] = {
        {STORAGE_ASSET, name},
        {STORAGE_CACHE, directory.getCachePath() + '/' + name},
        {STORAGE_DOCUMENTS, directory.getDocumentsPath() + '/' + name},
    };
    // The order of the array decides when several folders hold the name: a packaged asset hides a
    // cached file.
    for (const auto& [flag, place] : places) {
        if ((flags & flag) && directory.exists(place)) {
            path = place;
            return true;
        }
    }
    return false;
}

}  // namespace

void LTStorage::setArchiveLookup(ArchiveLookup* lookup) {
    std::lock_guard lock(state().mutex);
    state().archives = lookup;
}

int32_t LTStorage::lookupFilePath(const std::string& name, uint32_t flags, std::string& path) {
    uint64_t forgotten;
    {
        std::lock_guard lock(state().mutex);
        // Paths are known by name alone, so the flags matter only for a name that is not yet
        // remembered. Whether the file still exists is not checked here; getReadStream() finds out
        // when it opens it.
        if (const auto known = state().paths.find(name); known != state().paths.end()) {
            path = known->second;
            return LT_SUCCESS;
        }
        forgotten = state().forgotten;
    }
    std::string found;
    const bool isFound = !name.empty() && findPath(name, flags, found);
    path = isFound ? std::move(found) : std::string();
    if (isFound && (flags & STORAGE_REMEMBER)) {
        std::lock_guard lock(state().mutex);
        // A file that was deleted while we looked must not be remembered.
        if (state().forgotten == forgotten) {
            state().paths.emplace(name, path);
        }
    }
    return isFound ? LT_SUCCESS : LT_FAILURE;
}

// Asks the archives through contains() and then takes STORAGE_POOL out of the flags, because
// lookupFilePath() would otherwise extract the entry just to answer the question.
int32_t LTStorage::exists(const std::string& name, uint32_t flags) {
    ArchiveLookup* const pool = flags & STORAGE_POOL ? archiveLookup() : nullptr;
    const std::string entry = name.starts_with('/') ? IO::Path::getFileName(name) : name;
    if (pool && pool->contains(entry)) {
        return LT_SUCCESS;
    }
    std::string path;
    return lookupFilePath(name, flags & ~uint32_t{STORAGE_POOL}, path);
}

int32_t LTStorage::getReadStream(const std::string& name, uint32_t flags,
                                 std::unique_ptr<IO::Stream>& stream) {
    stream.reset();
    // An entry is read where it lies: copies of all would fill the phone.
    const bool isEntry = name.starts_with(kArchivePrefix);
    ArchiveLookup* const pool = isEntry || (flags & STORAGE_POOL) ? archiveLookup() : nullptr;
    if (pool && pool->openEntry(name, stream) >= 0) {
        return LT_SUCCESS;
    }
    if (isEntry) {
        return LT_FAILURE;
    }
    // Two passes at most: a path that does not open is forgotten and searched for afresh, and a
    // second failure leaves the stream null.
    for (const bool isRetry : {false, true}) {
        std::string path;
        if (lookupFilePath(name, flags, path) < 0) {
            return LT_FAILURE;
        }
        stream = IO::File::open(path, FILE_MODE_READ);
        if (stream || isRetry) {
            break;
        }
        forget(name);  // the phone may have cleared the folder of a copy that was remembered
    }
    return stream ? LT_SUCCESS : LT_FAILURE;
}

int32_t LTStorage::readToBuffer(const std::string& name, uint32_t flags, std::string& contents) {
    contents.clear();
    std::unique_ptr<IO::Stream> stream;
    if (getReadStream(name, flags, stream) < 0) {
        return LT_FAILURE;
    }
    auto read = IO::readWhole(*stream);
    if (!read) {
        return LT_FAILURE;
    }
    contents = std::move(*read);
    return LT_SUCCESS;
}

void LTStorage::forget(const std::string& name) {
    std::lock_guard lock(state().mutex);
    // Counted even when the name is not in the map, since another thread may be searching for it
    // right now.
    ++state().forgotten;
    state().paths.erase(name);
}

void LTStorage::forgetAll() {
    std::lock_guard lock(state().mutex);
    ++state().forgotten;
    state().paths.clear();
}

}  // namespace lussetBase
