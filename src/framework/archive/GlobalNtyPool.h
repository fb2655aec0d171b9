#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "framework/archive/LussetKey.h"
#include "framework/archive/NtyCacheManager.h"

namespace lussetBase::IO {
class Stream;
}

namespace lussetBase::Data {
class NtyReader;
}

namespace lussetBase::util {

namespace GNP {

class NtyManager;

enum GNP_ASYNC_OPERATION_EVENT {
    GNP_EVENT_BEGUN = 1,
    GNP_EVENT_ENDED = 2,
    GNP_EVENT_ATTACHED = 3,
    GNP_EVENT_FAILED = 4,
};

struct GNPAsyncResult {
    int32_t code;
    std::string path;
};

// Hears how a run of queued attaches goes, on the run's own thread. Begin and end have no result.
class GNPAsyncOperationEventListener {
public:
    virtual ~GNPAsyncOperationEventListener() = default;
    virtual void globalNtyPoolAsyncEvent(GNP_ASYNC_OPERATION_EVENT event,
                                         const GNPAsyncResult* result) = 0;
};

enum ATTACH_NTY_METHOD { ATTACH_NOW = 1, ATTACH_QUEUED = 2 };
enum DETACH_NTY_METHOD { DETACH_ONLY = 0, DETACH_AND_DELETE = 0x80 };
enum GNP_PURGE : uint32_t { PURGE_COPIES = 1, PURGE_TITLES = 2 };

}  // namespace GNP

// All attached resource archives. Files that were packed into one are found through the storage
// (LTStorage), by their bare name or as "NTY://archive/entry"; of equal names the archive that was
// attached first has the answer. Every call may come from any thread; without a pool all but
// initalize() answer GNP_NO_POOL, false or 0.
class GlobalNtyPool {
public:
    using LussetKey = Data::LT159::LussetKey;

    // Makes the pool, or gives it another key. The key serves archives that are attached without
    // one.
    static int32_t initalize(const LussetKey* key);
    static void terminate();

    // An attached archive of the same file name is replaced, so that its entries can be found all
    // the time. Queued archives wait for attachAll().
    static int32_t attach(const std::string& path, const LussetKey* key,
                          GNP::ATTACH_NTY_METHOD method);
    // Attaches what is queued on a thread of its own. The listener hears a begin and an end in any
    // case and must live until the end.
    static int32_t attachAll(GNP::GNPAsyncOperationEventListener* listener);
    static size_t getAttachQueueCount();

    // By the archive's file name, or by its path where another of that name may have taken its
    // place. Its copies on disk go with it.
    static int32_t detach(const std::string& name, GNP::DETACH_NTY_METHOD method);
    // Deletes an archive by path or name, attached or not.
    static int32_t remove(const std::string& path);
    static bool isAttached(const std::string& name);

    // A patch's entries stand in for the archive's own.
    static int32_t addPatchNTY(const std::string& volume, const std::string& patch, uint64_t id,
                               GNP::ATTACH_NTY_METHOD method);
    static int32_t getLastPatchId(const std::string& volume, uint64_t* id);

    static bool isContainsName(const std::string& name);
    // Names the entry as "NTY://archive/entry".
    static int32_t lookupReadablePath(const std::string& name, std::string* path);
    static int32_t getStream(const std::string& name, std::unique_ptr<IO::Stream>* stream);

    // Plain copies on disk, made when they are missing.
    static int32_t createLocalCache(const std::string& name, std::string* path);
    static int32_t createLocalCacheFromList(const std::vector<std::string>& names);
    static int32_t purgeLocalCache(const std::string& volume, uint32_t flags);
    static int32_t purgeLocalCacheAll(GNP::GNPAsyncOperationEventListener* listener,
                                      uint32_t flags);

private:
    struct Entry {
        std::shared_ptr<const GNP::NtyManager> volume;
        std::shared_ptr<const Data::NtyReader> reader;
        uint32_t index = 0;
        std::string title;
    };
    struct Queued {
        std::string volume;
        std::string patch;  // empty for an archive
        uint64_t patchId = 0;
        std::unique_ptr<const LussetKey> key;
    };

    static std::shared_ptr<GlobalNtyPool> instance();

    int32_t attachVolume(const std::string& path, const LussetKey* key);
    int32_t addPatch(const std::string& volume, const std::string& patch, uint64_t id);
    int32_t detachVolume(const std::string& name);
    void processQueue(GNP::GNPAsyncOperationEventListener* listener);
    void enqueue(Queued item);

    std::shared_ptr<GNP::NtyManager> findVolume(const std::string& name);
    int32_t findEntry(const std::string& name, Entry* entry);
    void forgetTitles(const GNP::NtyManager* volume);
    // Removes the volume's copies, but for those that its successor goes on using.
    void removeCopies(const GNP::NtyManager& volume, const GNP::NtyManager* successor = nullptr);
    // The archive's own key, or the pool's.
    std::shared_ptr<const LussetKey> keyOf(const Entry& entry);

    GNP::NtyCacheManager m_copies;
    std::mutex m_mutex;
    std::shared_ptr<const LussetKey> m_key;
    std::vector<std::shared_ptr<GNP::NtyManager>> m_volumes;  // in the order of attaching
    // Where names led before, so that finding them again takes no longer with more archives.
    std::unordered_map<std::string, Entry> m_found;
    // The same for files that lie elsewhere, each of which is looked for here first.
    std::unordered_set<std::string> m_missing;
    std::deque<Queued> m_queue;
};

}  // namespace lussetBase::util
