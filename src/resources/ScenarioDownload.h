#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "framework/core/FastDelegate.h"
#include "net/http/RZHttpAgent.h"
#include "resources/HeldResources.h"

struct DownloadScenarioResourcesCallbackMessage {
    bool success;
};
using ScenarioDelegate = FastDelegate1<DownloadScenarioResourcesCallbackMessage*>;

// Fetches one scenario: its text, what the text names, and what the animations among that use. All
// of it is readable as long as the object lives. When it goes, nobody is told.
class ScenarioDownload : public std::enable_shared_from_this<ScenarioDownload> {
public:
    // By the names of their containers.
    using Sizes = std::map<std::string, int64_t>;

    ScenarioDownload(std::string name, int64_t areaId, const ScenarioDelegate& delegate,
                     std::shared_ptr<const Sizes> sizes);

    void start();

    void getProgress(int* counted, int* total) const;
    int64_t downloadSize() const { return m_downloadSize; }

private:
    using Receive = void (ScenarioDownload::*)(const std::string& name, const RZHttpResponse&);

    void send(int tag, Receive receive, const std::string& name = {});
    void receiveFolder(const std::string&, const RZHttpResponse& response);
    void prepareCacheFolder(int version);
    void receiveText(const std::string& name, const RZHttpResponse& response);
    void fetch(const std::string& name, Receive receive);
    void fetchNext();
    void receiveFile(const std::string& name, const RZHttpResponse& response);
    bool store(const std::string& name, const RZHttpResponse& response);
    // Makes a file that is already on the device readable.
    bool isThere(const std::string& file);
    void require(const std::string& name);
    void requireImagesOf(const std::string& file);
    void joinSplitFiles();
    void splitFilesJoined() { end(m_held.isComplete()); }
    void end(bool isSuccess);
    // Ends the download; for faults after which nobody has chosen the retry.
    RZHttpAgent::PopupCallback whenGivenUp();

    const std::string m_name;
    const int64_t m_areaId;
    ScenarioDelegate m_delegate;
    const std::shared_ptr<const Sizes> m_sizes;

    std::string m_address;
    std::string m_folder;
    std::set<std::string> m_files;  // that the text names
    std::set<std::string> m_known;  // with the images of animations
    std::set<std::string> m_pending;
    HeldResources m_held;
    int64_t m_downloadSize = 0;
};
