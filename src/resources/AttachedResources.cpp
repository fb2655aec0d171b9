/*
 * Turns a resource type, file name or content id into container paths and attaches, loads or
 * detaches them. What isn't attached at once collects in m_added until loadResource() makes it a
 * step at the end of m_steps, of which the front one runs. The pool's events pass through a
 * LoadListener to the main thread, where loadStepEvent() moves the queue on and calls the step's
 * delegate. Clearing strikes paths from m_added and from the steps, so that a container which
 * arrives after its screen has closed is detached again.
 */
#include "resources/AttachedResources.h"

#include <algorithm>
#include <optional>

#include "framework/core/Directory.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/LTFontLoader.h"
#include "framework/core/LTStorage.h"
#include "framework/core/Path.h"
#include "framework/platform/MainThread.h"
#include "resources/ContainerStore.h"

using lussetBase::LTStorage;
using lussetBase::IO::Path;
using lussetBase::util::GlobalNtyPool;
using namespace lussetBase::util::GNP;

namespace {

// Brings what happens on the pool's thread to the main thread.
class LoadListener final : public GNPAsyncOperationEventListener {
public:
    explicit LoadListener(AttachedResources::LoadDelegate delegate)
        : m_delegate(std::move(delegate)) {}

    void globalNtyPoolAsyncEvent(GNP_ASYNC_OPERATION_EVENT event,
                                 const GNPAsyncResult* result) override {
        // The posted call owns copies of the delegate and the result, because it may run when this
        // listener is already deleted and the pool's call has returned.
        postToMainThread(
            [delegate = m_delegate, event, copy = result ? std::optional(*result) : std::nullopt] {
                // Points into the copy, so a delegate may use the message and its result only
                // during the call.
                AttachedResources::LoadCallbackMessage message{event, copy ? &*copy : nullptr};
                delegate(&message);
            });
        if (event == GNP_EVENT_ENDED) {
            delete this;
        }
    }

private:
    const AttachedResources::LoadDelegate m_delegate;
};

// Three cases: a packaged type is one file, a type without type names stands for the whole
// resource folder, and the others gather the containers in the folder of each of their names.
std::vector<std::string> containersOf(RESOURCE_TYPE type) {
    if (const char* file = packagedFileOf(type)) {
        return {file};
    }
    const std::string folder = ContainerStore::folder(KorvelCommon::m_res_cache_dir);
    if (type2TypeName(type).empty()) {
        return ContainerStore::list(folder);
    }
    std::vector<std::string> paths;
    for (const std::string& name : type2TypeName(type)) {
        std::ranges::move(ContainerStore::list(folder + name), std::back_inserter(paths));
    }
    return paths;
}

// One path for each folder of the type, whether the file exists or not. A type without names gives
// none, which attach() answers with false.
std::vector<std::string> pathsOf(RESOURCE_TYPE type, const std::string& file) {
    std::vector<std::string> paths;
    for (const std::string& name : type2TypeName(type)) {
        paths.push_back(ContainerStore::folder(KorvelCommon::m_res_cache_dir) + name + '/' + file);
    }
    return paths;
}

// The pool is asked by file name alone, so the folder in the path makes no difference here.
bool isDetached(const std::string& path) {
    return !GlobalNtyPool::isAttached(Path::getFileName(path));
}

}  // namespace

// ---- adding ----

bool AttachedResources::addResource(RESOURCE_TYPE type, bool isAtOnce) {
    return attach(containersOf(type), isAtOnce);
}

bool AttachedResources::addResourceFile(RESOURCE_TYPE type, const std::string& name,
                                        bool isAtOnce) {
    return attach(pathsOf(type, name), isAtOnce);
}

bool AttachedResources::addResourceContent(RESOURCE_TYPE type, int64_t contentId, bool isAtOnce) {
    return addContent(type, contentId, isAtOnce, false);
}

bool AttachedResources::addResourceContentIfNeeded(RESOURCE_TYPE type, int64_t contentId,
                                                   bool isAtOnce) {
    return addContent(type, contentId, isAtOnce, true);
}

// Characters are counted before anything is attached, and the count stays when attaching fails:
// the matching clearResourceContent() is due either way. Ids below 1 are no characters; they
// succeed without being counted, and clearing them later finds no count and does nothing.
bool AttachedResources::addContent(RESOURCE_TYPE type, int64_t contentId, bool isAtOnce,
                                   bool isOnlyMissing) {
    bool isHeld = false;
    if (type == RESOURCE_CHARACTERS) {
        if (contentId < 1) {
            return true;
        }
        // The first add raises the count from 0 to 1 and isn't held yet; the second makes it 2 and
        // is.
        isHeld = ++m_holders[contentId] > 1;
    }
    Paths paths = contentContainers(type, contentId);
    // What another screen holds may still be missing: its files may have come since.
    if (isHeld || isOnlyMissing) {
        std::erase_if(paths, std::not_fn(isDetached));
    }
    // A character that is held and lacks nothing is a success, although attach() would answer
    // false for an empty list. With addResourceContentIfNeeded() on another type, an empty list
    // does give false.
    return (isHeld && paths.empty()) || attach(paths, isAtOnce);
}

bool AttachedResources::isNeedAttachContent(RESOURCE_TYPE type, int64_t contentId) const {
    return std::ranges::any_of(contentContainers(type, contentId), isDetached);
}

bool AttachedResources::isAttachedResource(const std::string& containerName) {
    return GlobalNtyPool::isAttached(containerName);
}

// Chosen from the current resource list, not from the folder, so the paths may include files that
// aren't on the device yet.
AttachedResources::Paths AttachedResources::contentContainers(RESOURCE_TYPE type,
                                                              int64_t contentId) const {
    return selectContainers([&](const ResEntry& entry) {
        return (contentId == EVERY_CONTENT || entry.contentId == contentId) &&
               hasTypeName(type, entry.type);
    });
}

AttachedResources::Paths AttachedResources::selectContainers(
    const std::function<bool(const ResEntry&)>& test) {
    Paths paths;
    for (const ResEntry& entry : ResList::current->entries()) {
        if (test(entry)) {
            paths.push_back(entry.localPath());
        }
    }
    return paths;
}

// For a later load, true means only that something was noted. At once, it stops at the first
// container that can't be attached and leaves those after it alone.
bool AttachedResources::attach(const Paths& paths, bool isAtOnce) {
    if (!isAtOnce) {
        m_added.insert(m_added.end(), paths.begin(), paths.end());
        return !paths.empty();
    }
    if (!m_steps.empty()) {
        // One that was cleared while it was being loaded is wanted again.
        Paths& loading = m_steps.front().paths;
        // loadStepEvent() detaches what it doesn't find among the front step's paths, so a
        // container attached here has to be listed there again.
        loading.insert(loading.end(), paths.begin(), paths.end());
    }
    return !paths.empty() && std::ranges::all_of(paths, ContainerStore::attach);
}

// ---- loading ----

bool AttachedResources::loadResource(const LoadDelegate& delegate) {
    // The delegate is called before this returns, even while an earlier step is still loading.
    if (m_added.empty()) {
        LoadCallbackMessage message{GNP_EVENT_ENDED, nullptr};
        delegate(&message);
        return false;
    }
    std::set<std::string> known;
    // Keeps the first of equal paths and their order: A, B, A becomes A, B.
    std::erase_if(m_added, [&](const std::string& path) { return !known.insert(path).second; });
    m_steps.push_back({std::exchange(m_added, {}), delegate});
    // With more than one step another is running, and loadStepEvent() starts this one when its
    // turn comes.
    if (m_steps.size() == 1) {
        startLoadStep();
    }
    return true;
}

// Queues the paths of the front step and then has the pool work through them. m_steps must not be
// empty.
void AttachedResources::startLoadStep() {
    for (const std::string& path : m_steps.front().paths) {
        GlobalNtyPool::attach(path, nullptr, ATTACH_QUEUED);
    }
    auto listener =
        std::make_unique<LoadListener>(LoadDelegate(this, &AttachedResources::loadStepEvent));
    if (GlobalNtyPool::attachAll(listener.get()) >= 0) {
        listener.release();  // it goes with its last event
    } else {
        // No event will come from the pool, so the end is reported here. Otherwise the step would
        // stay in front and block those behind it. The delegate may thus be called before
        // loadResource() returns.
        LoadCallbackMessage message{GNP_EVENT_ENDED, nullptr};
        loadStepEvent(&message);
    }
}

void AttachedResources::loadStepEvent(LoadCallbackMessage* message) {
    const LoadStep& step = m_steps.front();
    // Copied, since pop_front() below destroys the step that holds it.
    const LoadDelegate delegate = step.delegate;
    if (message->event == GNP_EVENT_ATTACHED &&
        std::ranges::find(step.paths, message->result->path) == step.paths.end()) {
        // Its screen has closed meanwhile.
        ContainerStore::detach(message->result->path);
    }
    if (message->isFinished()) {
        m_steps.pop_front();
        if (!m_steps.empty()) {
            startLoadStep();
        }
    }
    // Comes last, when the finished step is gone from the queue, because the delegate may add,
    // clear or load again.
    delegate(message);
}

// ---- clearing ----

void AttachedResources::clearResource(RESOURCE_TYPE type, bool isFileKept) {
    clear(containersOf(type), isFileKept);
}

void AttachedResources::clearResourceFile(RESOURCE_TYPE type, const std::string& name,
                                          bool isFileKept) {
    clear(pathsOf(type, name), isFileKept);
}

void AttachedResources::clearResourceContent(RESOURCE_TYPE type, int64_t contentId,
                                             bool isFileKept) {
    if (type == RESOURCE_CHARACTERS) {
        const auto holders = m_holders.find(contentId);
        // Added twice, a character goes from 2 to 1 here and stays attached; the next call brings
        // it to 0 and clears it. One without a count is left alone.
        if (holders == m_holders.end() || --holders->second > 0) {
            return;
        }
        m_holders.erase(holders);
    }
    clear(contentContainers(type, contentId), isFileKept);
}

void AttachedResources::clearResourceCharacter() {
    // The counts are taken away first, so clears that screens still send for these characters find
    // none and do nothing.
    for (const auto& [character, holders] : std::exchange(m_holders, {})) {
        clear(contentContainers(RESOURCE_CHARACTERS, character), true);
    }
}

// A step that loses all its paths keeps its place in the queue, and its delegate still hears of
// the end.
void AttachedResources::clear(const Paths& paths, bool isFileKept) {
    for (const std::string& path : paths) {
        std::erase(m_added, path);
        for (LoadStep& step : m_steps) {
            std::erase(step.paths, path);
        }
        isFileKept ? ContainerStore::detach(path) : ContainerStore::remove(path);
    }
}

// ---- fonts ----

bool AttachedResources::loadFont(const std::string& container, const std::string& fontFile,
                                 const std::string& fontName) {
    std::string path;
    // The order matters: the font file is looked up once its container is attached, and the path
    // found is what the font loader gets. The first failure ends the chain. The container stays
    // attached afterwards.
    return ContainerStore::attach(container) &&
           LTStorage::lookupFilePath(fontFile, lussetBase::STORAGE_READ, path) >= 0 &&
           lussetBase::LTFontLoader::getImp()->load(path, fontName) >= 0;
}
