#include "resources/InTutorialResourceDownloader.h"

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

void InTutorialResourceDownloader::callbackUpdateProgress(int updated, int total) {
    updatedCount = updated;
    totalCount = total;
}
