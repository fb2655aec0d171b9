#pragma once

#include <string>
#include <vector>

#include "framework/core/FastDelegate.h"
#include "net/http/ServerCall.h"
#include "resources/HeldResources.h"

// The pictures of one feature that come with its own records, not with the resource list. A screen
// names the addresses it needs, lets the missing ones be fetched and activates them; they are
// released with the object. Main thread only.
class TinyResourceController : public WeakTarget {
public:
    TinyResourceController() = default;
    ~TinyResourceController();
    TinyResourceController(const TinyResourceController&) = delete;
    TinyResourceController& operator=(const TinyResourceController&) = delete;

    // The feature's folder, by its setting.
    void attachCacheDirectry(const std::string& setting);
    void detachCacheDirectory();

    void requireResource(const std::string& url);
    bool needUpdateResources() const;
    // Fetches what is missing and deletes what nobody requires; false when there is nothing to
    // fetch. Failed requests ask the player.
    bool updateResources(RZHttpAgent& agent, const AsyncCallback& done);
    // The same as parts of a batch that the caller starts.
    void updateResourcesForMulti(RZHttpAgent& agent, int batchTag, const AsyncCallback& done);

    // Makes what is there readable. A damaged container is deleted, to be fetched the next time,
    // and the answer is false.
    bool activateResources();
    void deactivateResources();

    // Whether there are pictures of any feature.
    static bool isDownloaded();
    static void deleteAllCacheDirectory();

private:
    enum class State { Stored, Missing, Required, Attached };
    struct Entry {
        std::string url;
        std::string fileName;
        State state;
    };

    std::string pathOf(const Entry& entry) const { return m_folder + entry.fileName; }
    void fetch(RZHttpAgent& agent, int batchTag, const Entry& entry);
    void receive(RZHttpAgent& agent, const std::string& fileName, const RZHttpResponse& response);
    void finish(RZHttpAgent& agent, ASYNC_RESULT result);

    std::string m_folder;  // empty when none is attached
    std::vector<Entry> m_entries;
    HeldResources m_pictures;
    AsyncCallback m_done;
    int m_batchTag = 0;  // while requests of the controller's own are under way
    RZHttpAgent::Bracket m_bracket;
};
