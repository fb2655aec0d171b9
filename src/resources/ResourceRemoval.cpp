/*
 * Finds and deletes downloaded files, either all of them or those that a player who saves space
 * doesn't need. Both ways gather paths in a queue and take them off its front, so a screen can
 * spread the deletion over many frames; one static overload does it all at once instead. The full
 * removal goes by what lies in the folders, the other by the entries of ResList::current.
 * initRemoveAll() has to come before removeResource(), and the overload with a delegate before
 * clearResources().
 */
#include "resources/ResourceRemoval.h"

#include <algorithm>
#include <set>

#include "framework/core/Directory.h"
#include "framework/core/FileMode.h"
#include "framework/core/KorvelCommon.h"
#include "resources/ContainerStore.h"
#include "resources/ResList.h"
#include "resources/ResourceType.h"

using lussetBase::IO::Directory;

namespace {

std::string containerFolder() {
    return ContainerStore::folder(KorvelCommon::m_res_cache_dir);
}

std::string listFile() {
    return ContainerStore::folder(KorvelCommon::m_res_list_file);
}

// The containers on the device that nothing asks for.
std::deque<std::string> findNeedless(const NeededResources& needed) {
    const std::set<int64_t> characters(needed.characterIds.begin(), needed.characterIds.end());
    const auto isNeeded = [&](const ResEntry& entry) {
        // SD and skill containers go by character id and quest maps by the start of their name; an
        // entry of another type, such as a banner, counts as needed. Without a single prefix no
        // quest map is needed.
        if (hasTypeName(RESOURCE_CHARACTER_SD, entry.type) ||
            hasTypeName(RESOURCE_CHARACTER_SKILL, entry.type)) {
            return characters.contains(entry.contentId);
        }
        return !hasTypeName(RESOURCE_QUEST_MAP, entry.type) ||
               std::ranges::any_of(needed.questMapPrefixes, [&](const std::string& prefix) {
                   return entry.name.starts_with(prefix);
               });
    };
    std::deque<std::string> needless;
    for (const ResEntry& entry : ResList::current->entries()) {
        // First-time entries stay whatever the player needs. The look at the storage keeps entries
        // that aren't on the device out of the queue, and so out of the total that the progress is
        // measured by.
        if (!entry.isFirstTime() && !isNeeded(entry) &&
            Directory::getIMP()->getType(entry.localPath()) == FILE_KIND_REGULAR) {
            needless.push_back(entry.localPath());
        }
    }
    return needless;
}

}  // namespace

bool ResourceRemoval::isDownloaded() {
    return Directory::getIMP()->exists(listFile()) || !ContainerStore::isEmpty(containerFolder());
}

bool ResourceRemoval::isMasterDownloaded() {
    // RESOURCE_DATABASE stands for a single name, which is also its folder.
    return !ContainerStore::isEmpty(containerFolder() + type2TypeName(RESOURCE_DATABASE)[0]);
}

void ResourceRemoval::initRemoveAll() {
    m_removeList.clear();
    for (const std::string& folder :
         {containerFolder(), ContainerStore::folder(KorvelCommon::m_scenario_cache_dir)}) {
        std::ranges::move(ContainerStore::list(folder), std::back_inserter(m_removeList));
    }
    // The list goes last: if the removal is broken off before that, isDownloaded() still answers
    // true.
    if (Directory::getIMP()->exists(listFile())) {
        m_removeList.push_back(listFile());
    }
}

bool ResourceRemoval::removeResource() {
    if (m_removeList.empty()) {
        return false;
    }
    ContainerStore::remove(m_removeList.front());
    m_removeList.pop_front();
    return true;
}

void ResourceRemoval::clearNeedlessResourceBySmallCapacityMode(const NeededResources& needed) {
    std::ranges::for_each(findNeedless(needed), ContainerStore::remove);
}

void ResourceRemoval::clearNeedlessResourceBySmallCapacityMode(const NeededResources& needed,
                                                               const ClearDelegate& delegate) {
    m_clearDelegate = delegate;
    m_clearList = findNeedless(needed);
    // The total stays as it is while the list shrinks, which gives getClearProgress() its count:
    // of 10 found with 7 left, 3 are cleared.
    m_clearTotal = static_cast<int>(m_clearList.size());
}

// The delegate hears of progress once a call, after the first deletion, and of the end when the
// list is empty. With 5 files and a count of 2, three calls delete 2, 2 and 1; the last one tells
// both and returns false. If nothing was found, the first call tells only the end.
bool ResourceRemoval::clearResources(int count) {
    bool isCleared = false;
    for (; count > 0 && !m_clearList.empty(); --count) {
        ContainerStore::remove(m_clearList.front());
        m_clearList.pop_front();
        if (!std::exchange(isCleared, true)) {
            tellClearDelegate(false);
        }
    }
    if (m_clearList.empty()) {
        tellClearDelegate(true);
        return false;
    }
    return isCleared;
}

void ResourceRemoval::getClearProgress(int* cleared, int* total) const {
    *total = m_clearTotal;
    *cleared = m_clearTotal - static_cast<int>(m_clearList.size());
}

void ResourceRemoval::tellClearDelegate(bool isFinished) const {
    ClearResourcesCallbackMessage message{isFinished};
    m_clearDelegate(&message);
}
