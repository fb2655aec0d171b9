/*
 * Gathers the containers that a screen needs and makes them readable. The add methods turn types,
 * ids and names into paths and keep a share of the HeldContainer for each; apart from addFile()
 * they attach nothing. load() attaches what is missing in the background, loadNow() on the calling
 * thread. Giving up the shares, by clear() or destruction, lets a container be detached once no
 * one else holds it.
 */
#include "resources/HeldResources.h"

#include <algorithm>

#include "framework/core/FileName.h"
#include "framework/core/KorvelCommon.h"
#include "framework/platform/BackgroundWork.h"
#include "resources/ContainerStore.h"
#include "resources/HeldContainer.h"
#include "resources/ResList.h"

namespace {

using Paths = std::vector<std::string>;

// Also what came with an earlier list.
Paths containersOf(RESOURCE_TYPE type) {
    if (const char* file = packagedFileOf(type)) {
        return {file};
    }
    const std::string folder = ContainerStore::folder(KorvelCommon::m_res_cache_dir);
    // A type without type names stands for the whole folder.
    if (type2TypeName(type).empty()) {
        return ContainerStore::list(folder);
    }
    Paths paths;
    for (const std::string& name : type2TypeName(type)) {
        std::ranges::move(ContainerStore::list(folder + name), std::back_inserter(paths));
    }
    return paths;
}

template <class Test>
Paths selectContainers(const Test& test) {
    Paths paths;
    // Goes by the current list and not by the disk, so a listed container that hasn't been
    // downloaded is held too, and the load fails to attach it.
    for (const ResEntry& entry : ResList::current->entries()) {
        if (test(entry)) {
            paths.push_back(entry.localPath());
        }
    }
    return paths;
}

}  // namespace

HeldResources::~HeldResources() = default;

// ---- adding ----

bool HeldResources::add(RESOURCE_TYPE type) {
    return hold(containersOf(type));
}

bool HeldResources::add(RESOURCE_TYPE type, int64_t contentId) {
    return contentId >= 0 && hold(selectContainers([&](const ResEntry& entry) {
               return entry.contentId == contentId && hasTypeName(type, entry.type);
           }));
}

bool HeldResources::addQuestMap(const std::string& prefix) {
    // Each name starts with the empty prefix, so without this test all quest maps would be added.
    return !prefix.empty() && hold(selectContainers([&](const ResEntry& entry) {
        return hasTypeName(RESOURCE_QUEST_MAP, entry.type) && entry.name.starts_with(prefix);
    }));
}

bool HeldResources::addMovie(const std::string& name) {
    if (!isSafeFileName(name)) {
        return false;
    }
    hold(HeldContainer::holdJoined(name));
    // Says only that the name is acceptable; whether the parts can be joined shows when it is
    // loaded.
    return true;
}

bool HeldResources::addMotionIllust(int64_t characterId) {
    // The movie is joined from these containers, so without them it isn't added. Character 1001
    // has the movie "1001_illust_movie.DAT".
    return add(RESOURCE_CHARACTER_MOVIE, characterId) &&
           addMovie(std::to_string(characterId) + "_illust_movie.DAT");
}

bool HeldResources::addImmersiveIllust(int64_t characterId) {
    return add(RESOURCE_CHARACTER_IMMERSIVE_MOVIE, characterId) &&
           addMovie(std::to_string(characterId) + "_immersive_illust_movie.DAT");
}

bool HeldResources::addFile(const std::string& path) {
    auto container = HeldContainer::hold(path);
    // One that another holder has attached already is used as it is.
    if (!container->isAttached() && !container->attach()) {
        ContainerStore::remove(path);
        return false;
    }
    hold(std::move(container));
    return true;
}

bool HeldResources::hold(const Paths& paths) {
    for (const std::string& path : paths) {
        hold(HeldContainer::hold(path));
    }
    // True when there were paths, even if all of them were held before.
    return !paths.empty();
}

void HeldResources::hold(std::shared_ptr<const HeldContainer> container) {
    // Comparing pointers is enough, as there is one living HeldContainer for a path.
    if (std::ranges::find(m_containers, container) == m_containers.end()) {
        m_containers.push_back(std::move(container));
    }
}

// ---- loading ----

HeldResources::Containers HeldResources::missing() const {
    Containers missing;
    std::ranges::remove_copy_if(m_containers, std::back_inserter(missing),
                                [](const auto& container) { return container->isAttached(); });
    return missing;
}

void HeldResources::load(const FastDelegate0& done) {
    // Two loads may both attach a container, which does no harm. Those that nobody wants any more
    // when they arrive go again with this list, on the main thread.
    auto loading = std::make_shared<Containers>(missing());
    if (loading->empty()) {
        done();
        return;
    }
    runInBackground(
        [loading] {
            // Counting visits each container, where a search for the first failure would leave
            // those behind it unattached. The count itself isn't used.
            return std::ranges::count_if(*loading, [](const auto& container) {
                return container->isAttached() || container->attach();
            });
        },
        [this, handle = weakHandle(), generation = m_generation, loading, done](auto) {
            loading->clear();
            // The handle comes first, as m_generation can't be read once this object is gone. A
            // load begun at generation 0 is silent after clear() has made it 1.
            if (!handle.expired() && generation == m_generation) {
                done();
            }
        });
}

bool HeldResources::loadNow() {
    const Containers containers = missing();
    // Counts for the same reason as load(): one failure doesn't keep the others from being
    // attached. With nothing missing, 0 equals 0 and the answer is true.
    return std::ranges::count_if(containers, [](const auto& container) {
               return container->attach();
           }) == std::ssize(containers);
}

void HeldResources::clear() {
    ++m_generation;
    m_containers.clear();
}
