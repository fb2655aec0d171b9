/*
 * Gives all who need a container the same object for its path, through a registry of weak
 * pointers. Holding doesn't attach; that is a step of its own, and the destructor undoes it when
 * the last share goes. The registry has no lock, which is why holding and releasing keep to one
 * thread, while attach() doesn't touch it.
 */
#include "resources/HeldContainer.h"

#include <map>
#include <mutex>

#include "framework/archive/GlobalNtyPool.h"
#include "resources/ContainerStore.h"
#include "resources/JoinedFile.h"

namespace {

using Known = std::map<std::string, std::weak_ptr<const HeldContainer>>;

// Outlives whoever still holds one when the process ends.
Known& known() {
    static Known& known = *new Known;
    return known;
}

}  // namespace

std::shared_ptr<const HeldContainer> HeldContainer::hold(const std::string& path) {
    return hold(path, "");
}

std::shared_ptr<const HeldContainer> HeldContainer::holdJoined(const std::string& name) {
    return hold(JoinedFile::pathOf(name), name);
}

std::shared_ptr<const HeldContainer> HeldContainer::hold(const std::string& path,
                                                         const std::string& joinedName) {
    std::weak_ptr<const HeldContainer>& place = known()[path];
    std::shared_ptr<const HeldContainer> container = place.lock();
    if (!container) {
        // The constructor is private, so std::make_shared couldn't call it.
        container.reset(new HeldContainer(path, joinedName));
        place = container;
    }
    return container;
}

bool HeldContainer::isHeld(const std::string& path) {
    // An entry stands for a living object, as the destructor erases it.
    return known().contains(path);
}

HeldContainer::HeldContainer(std::string path, std::string joinedName)
    : m_path(std::move(path)), m_joinedName(std::move(joinedName)) {}

HeldContainer::~HeldContainer() {
    known().erase(m_path);
    ContainerStore::detach(m_path);
    if (!m_joinedName.empty()) {
        JoinedFile::remove(m_joinedName);
    }
}

bool HeldContainer::isAttached() const {
    return lussetBase::util::GlobalNtyPool::isAttached(m_path);
}

bool HeldContainer::attach() const {
    if (m_joinedName.empty()) {
        return ContainerStore::attach(m_path);
    }
    // Two threads may load the same one at once.
    static std::mutex joining;
    const std::lock_guard lock(joining);
    // Asked again under the lock: the second thread finds the container attached and doesn't join
    // the file anew while it is in use.
    return isAttached() || (JoinedFile::join(m_joinedName) && ContainerStore::attach(m_path));
}
