/*
 * Starts a DownloadWorker and keeps the counts it reports, from which the percentage is worked
 * out.
 */
#include "resources/InTutorialResourceDownloader.h"

#include <algorithm>

InTutorialResourceDownloader& InTutorialResourceDownloader::getInstance() {
    static InTutorialResourceDownloader downloader;
    return downloader;
}

void InTutorialResourceDownloader::start() {
    auto worker = std::make_unique<DownloadWorker>(*this);
    // Taken before the move, which hands the worker to the scheduler and leaves the local pointer
    // empty.
    m_worker = worker.get();
    lussetApp::util::WNScheduler::start(std::move(worker));
}

void InTutorialResourceDownloader::workerStop() {
    if (m_worker) {
        m_worker->stop();
    }
}

float InTutorialResourceDownloader::getPercentage(int moreFiles, int ownPercentage) const {
    constexpr float kAll = 100;
    const auto files = static_cast<float>(updatedCount + moreFiles);
    // With 10 files updated, 5 more and 60 in total this gives 25. Without a total the caller's
    // own percentage is returned, uncapped.
    return totalCount > 0 ? std::min(files * kAll / static_cast<float>(totalCount), kAll)
                          : static_cast<float>(ownPercentage);
}

void InTutorialResourceDownloader::callbackUpdateProgress(int updated, int total) {
    updatedCount = updated;
    totalCount = total;
}
