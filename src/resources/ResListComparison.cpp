/*
 * Compares the containers on the device with the server's list and sorts the differences into two
 * piles, files to fetch and files to delete. The constructor does the whole comparison. After that
 * the object only answers questions and deletes the second pile bit by bit. A damaged file lands
 * in both piles under the same path, so the deletion has to be finished before its replacement is
 * stored there.
 */
#include "resources/ResListComparison.h"

#include <sys/stat.h>

#include <numeric>

#include "framework/archive/Checksums.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Path.h"
#include "resources/ContainerCRCCache.h"
#include "resources/ContainerStore.h"

namespace {

constexpr int64_t kMicrosecondsPerFrame = 4'000;

// -1 when there is no such file.
int64_t sizeOf(const std::string& path) {
    struct stat status;
    return ::stat(path.c_str(), &status) == 0 && S_ISREG(status.st_mode) ? status.st_size : -1;
}

bool isSound(const ResEntry& entry, const std::string& path, int64_t size, bool isValidated) {
    // The list need not tell size and checksum.
    const bool isSizeRight = entry.size == 0 || size == entry.size;
    // Without a checksum there is nothing to compare, and the file is accepted. With one, a file
    // of the right size is only looked into on request.
    if (entry.crc32 == 0 || (isSizeRight && !isValidated)) {
        return true;
    }
    // One of another size may be cut off or outdated, whatever was known about it before.
    const std::optional<uint32_t> crc =
        isSizeRight ? ContainerCRCCache::getInstance().getCRC(path) : LT_crc_from_file(path);
    // A file that can't be read this time may be whole.
    return crc ? entry.crc32 == *crc : isSizeRight;
}

std::vector<std::string> foldersOf(RESOURCE_TYPE type) {
    std::vector<std::string> folders = type2TypeName(type);
    for (std::string& folder : folders) {
        folder.insert(0, ContainerStore::folder(KorvelCommon::m_res_cache_dir));
    }
    // A type without folders of its own stands for the whole resource folder.
    return folders.empty() ? std::vector{ContainerStore::folder(KorvelCommon::m_res_cache_dir)}
                           : folders;
}

}  // namespace

ResListComparison::ResListComparison(std::shared_ptr<const ResList> list,
                                     const ResourceSelection& selection, bool isValidated,
                                     bool isCleaned)
    : m_list(std::move(list)) {
    for (const ResEntry& entry : m_list->entries()) {
        if (!selection.selects(entry)) {
            continue;
        }
        const std::string path = entry.localPath();
        const int64_t size = sizeOf(path);
        if (size >= 0 && isSound(entry, path, size, isValidated)) {
            continue;
        }
        if (size >= 0) {
            m_old.push_back(path);
        }
        // Set before the selection is asked, so that an entry it leaves out still makes the result
        // incomplete.
        m_isComplete = false;
        if (!selection.leavesOut(entry)) {
            // The pointer leads into the list, which m_list keeps alive as long as this object.
            m_missing.push_back(&entry);
        }
    }
    if (!isCleaned) {
        return;
    }
    for (const std::string& folder : foldersOf(selection.type)) {
        for (const std::string& path : ContainerStore::list(folder)) {
            // Damaged files have listed names and are skipped here, so they aren't entered a
            // second time.
            if (!m_list->includeResList(lussetBase::IO::Path::getFileName(path))) {
                m_old.push_back(path);
            }
        }
    }
}

int64_t ResListComparison::missingSize() const {
    // The 64-bit start value makes the sum 64-bit too. With a plain 0 it would be an int and
    // overflow above 2 GB.
    return std::accumulate(m_missing.begin(), m_missing.end(), int64_t{0},
                           [](int64_t sum, const ResEntry* entry) { return sum + entry->size; });
}

bool ResListComparison::removeOldResources() {
    const int64_t end = Clock::runningMicroseconds() + kMicrosecondsPerFrame;
    // The time is checked before each file, so a call can run over by one deletion. At 1.5 ms per
    // file it deletes three, at 0, 1.5 and 3 ms, and stops at 4.5 ms.
    while (!m_old.empty() && Clock::runningMicroseconds() <= end) {
        ContainerStore::remove(m_old.back());
        m_old.pop_back();
    }
    return !m_old.empty();
}
