#include "resources/InTutorialResourceDownloader.h"

#include <algorithm>

InTutorialResourceDownloader& InTutorialResourceDownloader::getInstance() {
    static InTutorialResourceDownloader downloader;
    return downloader;
}

void InTutorialResourceDownloader::start() {
    auto worker = std::make_unique<DownloadWorker>(*this);
    m_worker = worker.get();
    lussetApp::util::WNScheduler::start(std::move(worker));
}

void InTutorialResourceDownloader::workerStop() {
    if (m_worker) {
        m_worker->stop();
    }
}

int InTutorialResourceDownloader::getPercentage(int moreFiles, int ownPercentage) const {
    constexpr int kAll = 100;
    return totalCount > 0 ? std::min((updatedCount + moreFiles) * kAll / totalCount, kAll)
                          : ownPercentage;
}

void InTutorialResourceDownloader::callbackUpdateProgress(int updated, int total) {
    updatedCount = updated;
    totalCount = total;
}
