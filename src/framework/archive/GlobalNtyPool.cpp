/*
 * Finds files by name in the attached archives and gives them out as streams or as copies on disk.
 * Static functions take the shared pool through instance() and work on it. Archives are attached
 * at once or queued for attachAll(); findEntry() searches them in order and remembers what it
 * found and what it missed. Whenever the set of archives changes, the remembered names, the copies
 * and what LTStorage keeps must go too, or old contents would still be given out.
 */
#include "framework/archive/GlobalNtyPool.h"

#include <algorithm>
#include <set>

#include "framework/archive/LTFileDecoder.h"
#include "framework/archive/NtyManager.h"
#include "framework/archive/NtyPoolCommon.h"
#include "framework/core/Artillery.h"
#include "framework/core/BinaryStream.h"
#include "framework/core/File.h"
#include "framework/core/LTStorage.h"
#include "framework/core/Path.h"

namespace lussetBase::util {

using namespace GNP;

namespace {

constexpr std::string_view kArchivePrefix = "NTY://";

// Guards the shared pointer alone; the pool's lists have m_mutex. initalize() takes this one first
// and m_mutex second, so nobody may call instance() while holding m_mutex.
std::mutex g_poolMutex;

// Never destroyed: threads look for files until the process has ended.
std::shared_ptr<GlobalNtyPool>& sharedPool() {
    static auto& pool = *new std::shared_ptr<GlobalNtyPool>;
    return pool;
}

// What the storage asks; it outlives the pool.
struct StorageLookup final : ArchiveLookup {
    // These go through the static functions, which ask for the pool anew each time. A call after
    // terminate() so gets an error and not a dead pool.
    int32_t createLocalCache(const std::string& name, std::string& path) override {
        return GlobalNtyPool::createLocalCache(name, &path);
    }
    int32_t openEntry(const std::string& name, std::unique_ptr<IO::Stream>& stream) override {
        return GlobalNtyPool::getStream(name, &stream);
    }
    bool contains(const std::string& name) override { return GlobalNtyPool::isContainsName(name); }
} g_storageLookup;

}  // namespace

std::shared_ptr<GlobalNtyPool> GlobalNtyPool::instance() {
    std::lock_guard lock(g_poolMutex);
    // The copy keeps the pool alive for the caller's whole call, even if terminate() runs
    // meanwhile.
    return sharedPool();
}

int32_t GlobalNtyPool::initalize(const LussetKey* key) {
    std::lock_guard lock(g_poolMutex);
    std::shared_ptr<GlobalNtyPool>& shared = sharedPool();
    // A second call keeps the pool and its archives and can only change the key; without a key the
    // former one stays.
    if (!shared) {
        auto pool = std::make_shared<GlobalNtyPool>();
        // The pool is shared only after this has worked, so after a failure the next call starts
        // afresh.
        if (!pool->m_copies.initialize()) {
            return GNP_NO_ENTRY;
        }
        shared = std::move(pool);
        LTStorage::setArchiveLookup(&g_storageLookup);
    }
    if (key) {
        std::lock_guard poolLock(shared->m_mutex);
        // A new object instead of a change to the old one: whoever got the former key from keyOf()
        // can go on using it.
        shared->m_key = std::make_shared<const LussetKey>(*key);
    }
    return LT_SUCCESS;
}

void GlobalNtyPool::terminate() {
    LTStorage::setArchiveLookup(nullptr);
    // Declared before the lock and so destroyed after it: if this is the last owner, the pool is
    // taken down without g_poolMutex held.
    std::shared_ptr<GlobalNtyPool> last;
    std::lock_guard lock(g_poolMutex);
    last.swap(sharedPool());
}

// ---- attaching ----

int32_t GlobalNtyPool::attach(const std::string& path, const LussetKey* key,
                              ATTACH_NTY_METHOD method) {
    const auto pool = instance();
    if (!pool) {
        return GNP_NO_POOL;
    }
    if (method == ATTACH_NOW) {
        return pool->attachVolume(path, key);
    }
    // The key is copied, as the caller's may be gone when the queue is worked off. The empty patch
    // marks the item as an archive. Errors of a queued item reach only the listener of
    // attachAll().
    pool->enqueue({path, "", 0, key ? std::make_unique<const LussetKey>(*key) : nullptr});
    return LT_SUCCESS;
}

int32_t GlobalNtyPool::attachVolume(const std::string& path, const LussetKey* key) {
    std::string physicalPath;
    int32_t code = NtyPoolCommon::lookupPhysicalVolume(path, physicalPath);
    if (code < 0) {
        return GNP_NO_FILE;
    }
    // The archive is opened before m_mutex is taken, so searches needn't wait for it. If it fails,
    // an archive of the same name stays attached.
    auto volume = NtyManager::attach(physicalPath, key, &code);
    if (!volume) {
        return code;
    }
    std::shared_ptr<NtyManager> former;
    {
        std::lock_guard lock(m_mutex);
        // An archive of the same name is replaced, and the new one goes to the end of the search
        // order.
        const auto place = std::ranges::find(m_volumes, volume->name(), &NtyManager::name);
        if (place != m_volumes.end()) {
            former = std::move(*place);
            m_volumes.erase(place);
        }
        m_volumes.push_back(volume);
        // Names missed so far may be in the new archive. Names found in other archives stay valid,
        // since those come earlier in the order.
        m_missing.clear();
    }
    // Done after the block, because forgetTitles() takes m_mutex itself. Copies that the new
    // archive can still use are kept.
    if (former) {
        forgetTitles(former.get());
        removeCopies(*former, volume.get());
        LTStorage::forgetAll();
    }
    return code;
}

int32_t GlobalNtyPool::addPatchNTY(const std::string& volume, const std::string& patch, uint64_t id,
                                   ATTACH_NTY_METHOD method) {
    const auto pool = instance();
    if (!pool) {
        return GNP_NO_POOL;
    }
    if (method == ATTACH_NOW) {
        return pool->addPatch(volume, patch, id);
    }
    pool->enqueue({volume, patch, id, nullptr});
    return LT_SUCCESS;
}

int32_t GlobalNtyPool::addPatch(const std::string& name, const std::string& patch, uint64_t id) {
    const auto volume = findVolume(name);
    if (!volume) {
        return GNP_NO_VOLUME;
    }
    std::string path;
    int32_t code = NtyPoolCommon::lookupPhysicalVolume(patch, path);
    if (code == LT_SUCCESS) {
        code = volume->addPatch(path, id);
    }
    // The patch may change where a title is found or what it contains, so nothing remembered about
    // this archive can stay.
    if (code == LT_SUCCESS) {
        forgetTitles(volume.get());
        removeCopies(*volume);
        LTStorage::forgetAll();
    }
    return code;
}

void GlobalNtyPool::enqueue(Queued item) {
    std::lock_guard lock(m_mutex);
    m_queue.push_back(std::move(item));
}

size_t GlobalNtyPool::getAttachQueueCount() {
    const auto pool = instance();
    if (!pool) {
        return 0;
    }
    std::lock_guard lock(pool->m_mutex);
    return pool->m_queue.size();
}

int32_t GlobalNtyPool::attachAll(GNPAsyncOperationEventListener* listener) {
    const auto pool = instance();
    // The task holds its own share of the pool, so terminate() can't destroy it midway. The
    // listener is a bare pointer and must live until GNP_EVENT_ENDED.
    return pool ? Threading::Artillery::runImmediate([=] { pool->processQueue(listener); })
                : GNP_NO_POOL;
}

void GlobalNtyPool::processQueue(GNPAsyncOperationEventListener* listener) {
    auto tell = [&](GNP_ASYNC_OPERATION_EVENT event, const GNPAsyncResult* result) {
        if (listener) {
            listener->globalNtyPoolAsyncEvent(event, result);
        }
    };
    tell(GNP_EVENT_BEGUN, nullptr);
    while (true) {
        // One item is taken at a time and the lock given back before the work, since attaching
        // takes it again. Items queued meanwhile, even by the listener, are still done in this
        // run.
        Queued item;
        {
            std::lock_guard lock(m_mutex);
            if (m_queue.empty()) {
                break;
            }
            item = std::move(m_queue.front());
            m_queue.pop_front();
        }
        const bool isPatch = !item.patch.empty();
        const GNPAsyncResult result{isPatch ? addPatch(item.volume, item.patch, item.patchId)
                                            : attachVolume(item.volume, item.key.get()),
                                    isPatch ? item.patch : item.volume};
        // A failed item is reported and the next one follows; nothing is put back into the queue.
        tell(result.code < 0 ? GNP_EVENT_FAILED : GNP_EVENT_ATTACHED, &result);
    }
    tell(GNP_EVENT_ENDED, nullptr);
}

// ---- detaching ----

int32_t GlobalNtyPool::detach(const std::string& name, DETACH_NTY_METHOD method) {
    const auto pool = instance();
    if (!pool) {
        return GNP_NO_POOL;
    }
    return method == DETACH_AND_DELETE ? remove(name) : pool->detachVolume(name);
}

int32_t GlobalNtyPool::detachVolume(const std::string& name) {
    const auto volume = findVolume(name);
    if (!volume) {
        return GNP_NO_VOLUME;
    }
    {
        std::lock_guard lock(m_mutex);
        // The local pointer keeps the archive alive for the cleaning up below, and entries that
        // other threads hold keep it even longer.
        std::erase(m_volumes, volume);
    }
    forgetTitles(volume.get());
    removeCopies(*volume);
    LTStorage::forgetAll();
    return LT_SUCCESS;
}

int32_t GlobalNtyPool::remove(const std::string& path) {
    const auto pool = instance();
    if (!pool) {
        return GNP_NO_POOL;
    }
    // An archive that isn't attached can be deleted too; then the given path is used as it is.
    const auto volume = pool->findVolume(path);
    if (volume) {
        pool->detachVolume(volume->name());
    }
    return NtyPoolCommon::destroyPhysicalVolume(volume ? volume->path() : path);
}

bool GlobalNtyPool::isAttached(const std::string& name) {
    const auto pool = instance();
    return pool && pool->findVolume(name);
}

int32_t GlobalNtyPool::getLastPatchId(const std::string& name, uint64_t* id) {
    *id = 0;
    const auto pool = instance();
    const auto volume = pool ? pool->findVolume(name) : nullptr;
    if (!volume) {
        // Tells a missing archive from a missing pool; the id is 0 in both cases.
        return pool ? GNP_NO_VOLUME : GNP_NO_POOL;
    }
    *id = volume->lastPatchId();
    return LT_SUCCESS;
}

// ---- finding ----

std::shared_ptr<NtyManager> GlobalNtyPool::findVolume(const std::string& name) {
    std::lock_guard lock(m_mutex);
    // A leading slash means a path on disk, anything else the archive's name.
    const auto found = std::ranges::find(
        m_volumes, name, name.starts_with('/') ? &NtyManager::path : &NtyManager::name);
    return found == m_volumes.end() ? nullptr : *found;
}

int32_t GlobalNtyPool::findEntry(const std::string& name, Entry* entry) {
    std::lock_guard lock(m_mutex);
    // Both memories are asked before the archives. The entry must come in fresh: a reader left in
    // it would pass for a find in the first archive. After a failure its contents mean nothing.
    if (const auto found = m_found.find(name); found != m_found.end()) {
        *entry = found->second;
        return LT_SUCCESS;
    }
    if (m_missing.contains(name)) {
        return GNP_NO_ENTRY;
    }
    std::string volumeName;
    entry->title = name;
    if (name.starts_with(kArchivePrefix)) {
        const size_t end = name.find('/', kArchivePrefix.size());
        if (end == name.npos || end == kArchivePrefix.size()) {
            return GNP_NO_ENTRY;
        }
        volumeName = name.substr(kArchivePrefix.size(), end - kArchivePrefix.size());
        entry->title = name.substr(end + 1);
    }
    auto look = [&](const std::string& archive) {
        for (const auto& volume : m_volumes) {
            // Without an archive name all are searched in the order they were attached, and the
            // first that has the title wins.
            if (archive.empty() || volume->name() == archive) {
                entry->reader = volume->find(entry->title, &entry->index);
                entry->volume = volume;
            }
            if (entry->reader) {
                m_found.emplace(name, *entry);
                return true;
            }
        }
        return false;
    };
    // An archive may be named without its ending.
    const bool isFound = look(volumeName) || (!volumeName.empty() && look(volumeName + ".nty"));
    if (!isFound) {
        // Holds until the next attachment or forgetTitles().
        m_missing.insert(name);
    }
    return isFound ? LT_SUCCESS : GNP_NO_ENTRY;
}

void GlobalNtyPool::forgetTitles(const NtyManager* volume) {
    std::lock_guard lock(m_mutex);
    // A missed name belongs to no archive, so all of them go, while found ones go only if they
    // lead to this archive.
    m_missing.clear();
    std::erase_if(m_found, [&](const auto& found) { return found.second.volume.get() == volume; });
}

std::shared_ptr<const GlobalNtyPool::LussetKey> GlobalNtyPool::keyOf(const Entry& entry) {
    if (const LussetKey* own = entry.volume->key()) {
        // Points at the archive's own key but shares ownership of the archive, so the key can't
        // vanish while it is in use.
        return {entry.volume, own};
    }
    std::lock_guard lock(m_mutex);
    // The pool's common key, or null if none was ever given.
    return m_key;
}

bool GlobalNtyPool::isContainsName(const std::string& name) {
    const auto pool = instance();
    Entry entry;
    return pool && pool->findEntry(name, &entry) == LT_SUCCESS;
}

int32_t GlobalNtyPool::lookupReadablePath(const std::string& name, std::string* path) {
    const auto pool = instance();
    Entry entry;
    const int32_t code = pool ? pool->findEntry(name, &entry) : GNP_NO_POOL;
    *path = code < 0 ? "" : std::string(kArchivePrefix) + entry.volume->name() + '/' + entry.title;
    return code;
}

int32_t GlobalNtyPool::getStream(const std::string& name, std::unique_ptr<IO::Stream>* stream) {
    stream->reset();
    const auto pool = instance();
    Entry entry;
    if (const int32_t code = pool ? pool->findEntry(name, &entry) : GNP_NO_POOL; code < 0) {
        return code;
    }
    // A copy on disk is preferred. If it can't be opened, the entry is taken from the archive as
    // if there were no copy.
    const std::string copy = pool->m_copies.find(*entry.reader, entry.index);
    if (!copy.empty() && (*stream = IO::File::open(copy, FILE_MODE_READ))) {
        return LT_SUCCESS;
    }
    // Read whole, since only then its checksum tells whether it is sound: the archive's file may be
    // damaged, or be replaced this moment.
    auto contents = std::make_unique<IO::BinaryStream>();
    // The pointer from keyOf() lives until the whole expression ends, so the key outlasts the
    // call.
    if (LTFileDecoder::extractToStream(pool->keyOf(entry).get(), *entry.reader, *contents,
                                       entry.index) < 0) {
        return LT_FAILURE;
    }
    // Writing left the position at the end; without this the caller would read nothing.
    contents->seek(0, IO::SEEK_FROM_START);
    *stream = std::move(contents);
    return LT_SUCCESS;
}

// ---- copies on disk ----

int32_t GlobalNtyPool::createLocalCache(const std::string& name, std::string* path) {
    path->clear();
    const auto pool = instance();
    Entry entry;
    if (const int32_t code = pool ? pool->findEntry(name, &entry) : GNP_NO_POOL; code < 0) {
        return code;
    }
    return pool->m_copies.create(*entry.reader, entry.index, pool->keyOf(entry).get(), path);
}

int32_t GlobalNtyPool::createLocalCacheFromList(const std::vector<std::string>& names) {
    const auto pool = instance();
    int32_t code = pool ? LT_SUCCESS : GNP_NO_POOL;
    // Each archive is opened once for all of its entries.
    std::set<std::shared_ptr<const Data::NtyReader>> archives;
    // Without a pool the code is an error already, so the loop never touches the null pointer. The
    // first failure ends the list, but copies made before it stay.
    for (size_t i = 0; i < names.size() && code == LT_SUCCESS; ++i) {
        Entry entry;
        code = pool->findEntry(names[i], &entry);
        // The insertion succeeds only the first time an archive turns up, so later names of the
        // same archive don't open it again.
        if (code == LT_SUCCESS && archives.insert(entry.reader).second) {
            entry.reader->openSharedDescriptor();
        }
        std::string path;
        code = code < 0 ? code : createLocalCache(names[i], &path);
    }
    // Reached after a failure as well, so no archive keeps its shared descriptor.
    for (const auto& archive : archives) {
        archive->closeSharedDescriptor();
    }
    return code;
}

void GlobalNtyPool::removeCopies(const NtyManager& volume, const NtyManager* successor) {
    // Without a successor this is an empty list, and all copies go.
    const auto kept = successor ? successor->readers() : decltype(successor->readers())();
    for (const auto& reader : volume.readers()) {
        // A copy stays only if the successor has a reader with the same path and the same
        // identity. An empty identity proves nothing, so its copies are removed.
        if (std::none_of(kept.begin(), kept.end(), [&](const auto& other) {
                return other->path() == reader->path() && !reader->identity().empty() &&
                       other->identity() == reader->identity();
            })) {
            m_copies.remove(*reader);
        }
    }
}

int32_t GlobalNtyPool::purgeLocalCache(const std::string& name, uint32_t flags) {
    const auto pool = instance();
    const auto volume = pool ? pool->findVolume(name) : nullptr;
    if (!volume) {
        return pool ? GNP_NO_VOLUME : GNP_NO_POOL;
    }
    // The two flags are independent and may be combined.
    if (flags & PURGE_TITLES) {
        pool->forgetTitles(volume.get());
    }
    if (flags & PURGE_COPIES) {
        pool->removeCopies(*volume);
    }
    LTStorage::forgetAll();
    return LT_SUCCESS;
}

int32_t GlobalNtyPool::purgeLocalCacheAll(GNPAsyncOperationEventListener*, uint32_t flags) {
    const auto pool = instance();
    if (!pool) {
        return GNP_NO_POOL;
    }
    if (flags & PURGE_TITLES) {
        // Held for the clearing only, so searches don't wait while the copies are deleted.
        std::lock_guard lock(pool->m_mutex);
        pool->m_found.clear();
    }
    if (flags & PURGE_COPIES) {
        pool->m_copies.removeAll();
    }
    LTStorage::forgetAll();
    return LT_SUCCESS;
}

}  // namespace lussetBase::util
