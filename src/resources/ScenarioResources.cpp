/*
 * Holds at most one scenario download, running or finished, and the table of file sizes handed to
 * it. A start gives the new ScenarioDownload the table as it stands at that moment; questions
 * about progress and size are passed on to it and answered with zeros while there is none. Both
 * clearing calls let go of the download before they remove a folder.
 */
#include "resources/ScenarioResources.h"

#include "framework/core/KorvelCommon.h"
#include "framework/core/LTStorage.h"
#include "framework/json/ServerObject.h"
#include "resources/ContainerStore.h"

void ScenarioResources::startDownloadScenarioResources(const std::string& scenarioName,
                                                       int64_t areaId,
                                                       const ScenarioDelegate& delegate) {
    // A plain assignment would build the new download first and have both alive for a while.
    m_download.reset();
    m_download = std::make_shared<ScenarioDownload>(scenarioName, areaId, delegate, m_sizes);
    m_download->start();
}

void ScenarioResources::getScenarioUpdateProgress(int* counted, int* total) const {
    *counted = *total = 0;
    if (m_download) {
        m_download->getProgress(counted, total);
    }
}

int64_t ScenarioResources::getScenarioResourcesDownloadSize() const {
    return m_download ? m_download->downloadSize() : 0;
}

bool ScenarioResources::readScenarioResourceSizeList() {
    std::string json;
    if (lussetBase::LTStorage::readToBuffer(KorvelCommon::m_scenario_resource_size_list_json,
                                            lussetBase::STORAGE_READ, json) < 0) {
        return false;
    }
    const JsonTree tree(json);
    auto sizes = std::make_shared<ScenarioDownload::Sizes>();
    for (const yajl_val item : ServerObject(tree).items("scenarios")) {
        const ServerObject file(item);
        // A file listed twice keeps its first size.
        sizes->emplace(file.text("file"), file.integer("size"));
    }
    // The map is replaced, not changed, so a running download keeps the table it began with.
    m_sizes = std::move(sizes);
    return true;
}

void ScenarioResources::clearScenarioAllResouces() {
    m_download.reset();
    ContainerStore::removeFolder(ContainerStore::folder(KorvelCommon::m_scenario_cache_dir));
}

void ScenarioResources::clearScenarioMiscResouces() {
    m_download.reset();
    ContainerStore::removeFolder(ContainerStore::folder(KorvelCommon::m_scenario_cache_dir) + "0/");
}
