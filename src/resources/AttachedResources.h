#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/core/FastDelegate.h"
#include "resources/ResList.h"
#include "resources/ResourceType.h"

// Makes the files in downloaded containers readable while a screen needs them. A screen adds what
// it needs when it opens, builds its content when loadResource() has finished, and clears the same
// when it closes. Main thread only.
class AttachedResources : public WeakTarget {
public:
    // The result names the container; it is null when loading begins and ends.
    struct LoadCallbackMessage {
        lussetBase::util::GNP::GNP_ASYNC_OPERATION_EVENT event;
        const lussetBase::util::GNP::GNPAsyncResult* result;

        bool isFinished() const { return event == lussetBase::util::GNP::GNP_EVENT_ENDED; }
    };
    using LoadDelegate = FastDelegate1<LoadCallbackMessage*>;
    static constexpr int64_t EVERY_CONTENT = -1;

    // Containers are attached at once or by the next loadResource(). False when there is none, or
    // one can't be attached; that shows at once or in a load message.
    bool addResource(RESOURCE_TYPE type, bool isAtOnce);
    bool addResourceFile(RESOURCE_TYPE type, const std::string& name, bool isAtOnce);
    // RESOURCE_CHARACTERS are counted: each add needs its clear.
    bool addResourceContent(RESOURCE_TYPE type, int64_t contentId, bool isAtOnce);
    // Leaves out what is attached already.
    bool addResourceContentIfNeeded(RESOURCE_TYPE type, int64_t contentId, bool isAtOnce);
    bool isNeedAttachContent(RESOURCE_TYPE type, int64_t contentId) const;
    static bool isAttachedResource(const std::string& containerName);

    // Attaches in the background what was added. The delegate hears of each container and at last
    // that loading has finished, in any case, and at once when nothing was added.
    bool loadResource(const LoadDelegate& delegate);

    // Detaches the containers and drops their textures. The files go too unless they are kept.
    void clearResource(RESOURCE_TYPE type, bool isFileKept);
    void clearResourceFile(RESOURCE_TYPE type, const std::string& name, bool isFileKept);
    void clearResourceContent(RESOURCE_TYPE type, int64_t contentId, bool isFileKept);
    // Detaches all characters, however often they were added.
    void clearResourceCharacter();

    // Takes a font out of a container and gives it a name.
    static bool loadFont(const std::string& container, const std::string& fontFile,
                         const std::string& fontName);

protected:
    using Paths = std::vector<std::string>;

    // Those of the list that the test accepts.
    static Paths selectContainers(const std::function<bool(const ResEntry&)>& test);
    bool attach(const Paths& paths, bool isAtOnce);
    void clear(const Paths& paths, bool isFileKept);

private:
    struct LoadStep {
        Paths paths;
        LoadDelegate delegate;
    };

    Paths contentContainers(RESOURCE_TYPE type, int64_t contentId) const;
    bool addContent(RESOURCE_TYPE type, int64_t contentId, bool isAtOnce, bool isOnlyMissing);
    void startLoadStep();
    void loadStepEvent(LoadCallbackMessage* message);

    Paths m_added;                     // for the next load step
    std::deque<LoadStep> m_steps;      // the first one runs
    std::map<int64_t, int> m_holders;  // of each character
};
