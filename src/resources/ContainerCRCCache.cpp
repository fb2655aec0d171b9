/*
 * Remembers the checksum of each container by its path, so that a file is read once and not at
 * every comparison. A thread started by startBuildCache() fills the map through the same getCRC()
 * that other callers use, and m_mutex guards the map between them. Writers correct it with
 * addCRC() and forget().
 */
#include "resources/ContainerCRCCache.h"

#include "framework/archive/Checksums.h"
#include "framework/core/Thread.h"
#include "resources/ContainerStore.h"

class ContainerCRCCache::BuildCRCCacheThread final : public lussetBase::Threading::Thread {
public:
    BuildCRCCacheThread(ContainerCRCCache& cache, std::string folder)
        : m_cache(cache), m_folder(std::move(folder)) {}
    // Waits here because run() still uses m_folder, which is destroyed right after this body.
    ~BuildCRCCacheThread() override { join(); }

private:
    void run() override {
        for (const std::string& path : ContainerStore::list(m_folder)) {
            // Asked between two files, so a container that is being read is finished first.
            if (isStopping()) {
                return;
            }
            m_cache.getCRC(path);
        }
    }

    ContainerCRCCache& m_cache;
    const std::string m_folder;
};

ContainerCRCCache& ContainerCRCCache::getInstance() {
    static auto& cache = *new ContainerCRCCache;  // transfers may outlive the statics
    return cache;
}

// Defined here, where the thread class is complete, as the unique_ptr needs it to delete the
// thread.
ContainerCRCCache::~ContainerCRCCache() = default;

bool ContainerCRCCache::startBuildCache(const std::string& folder) {
    resetCache();
    m_builder = std::make_unique<BuildCRCCacheThread>(*this, folder);
    return m_builder->start();
}

void ContainerCRCCache::stopBuildCache() {
    m_builder.reset();
}

void ContainerCRCCache::resetCache() {
    // Before the lock: the builder takes m_mutex in getCRC(), and waiting for it with the mutex
    // held could block both. Stopped later, it could also add values after the clearing.
    stopBuildCache();
    const std::lock_guard lock(m_mutex);
    m_crcByPath.clear();
}

bool ContainerCRCCache::isCached(const std::string& path) {
    const std::lock_guard lock(m_mutex);
    return m_crcByPath.contains(path);
}

std::optional<uint32_t> ContainerCRCCache::getCRC(const std::string& path) {
    {
        const std::lock_guard lock(m_mutex);
        if (const auto known = m_crcByPath.find(path); known != m_crcByPath.end()) {
            return known->second;
        }
    }
    // Read without the lock, so a large file doesn't hold up other callers. A failure isn't
    // remembered; the next call tries again.
    const std::optional<uint32_t> crc = LT_crc_from_file(path);
    if (!crc) {
        return std::nullopt;
    }
    const std::lock_guard lock(m_mutex);
    // The file may have been written anew while we read it; then its writer knows better.
    return m_crcByPath.emplace(path, *crc).first->second;
}

void ContainerCRCCache::addCRC(const std::string& path, uint32_t crc) {
    const std::lock_guard lock(m_mutex);
    // Overwrites an older value, unlike the emplace() in getCRC().
    m_crcByPath[path] = crc;
}

void ContainerCRCCache::forget(const std::string& path) {
    const std::lock_guard lock(m_mutex);
    m_crcByPath.erase(path);
}
