#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "resources/ScenarioDownload.h"

// The files of story scenarios, which are fetched just before they play. Main thread only.
class ScenarioResources {
public:
    // A new scenario takes the place of one that is still being fetched; nobody hears of that one.
    void startDownloadScenarioResources(const std::string& scenarioName, int64_t areaId,
                                        const ScenarioDelegate& delegate);
    void getScenarioUpdateProgress(int* counted, int* total) const;
    int64_t getScenarioResourcesDownloadSize() const;

    // The sizes of all scenario files, which come with the other resources.
    bool readScenarioResourceSizeList();

    void clearScenarioAllResouces();
    // What need not be kept after it has played.
    void clearScenarioMiscResouces();

private:
    std::shared_ptr<const ScenarioDownload::Sizes> m_sizes =
        std::make_shared<const ScenarioDownload::Sizes>();
    std::shared_ptr<ScenarioDownload> m_download;
};
