#pragma once

#include "resources/DownloadWorker.h"

// Fetches most resources while a new player goes through the tutorial. A screen that needs the
// resource update for itself stops it first and waits until isWorkerStop().
class InTutorialResourceDownloader : public DownloadWorkerListener {
public:
    static InTutorialResourceDownloader& getInstance();

    void start();
    void workerStop();

    bool isStart() const { return m_worker != nullptr; }
    bool isWorkerStop() const { return m_worker == nullptr; }
    // The list is known, and with it what is to come.
    bool isResListAttachDone() const { return m_isResListAttachDone; }

    // Files, as of the last progress.
    int updatedCount = 0;
    int totalCount = 0;
    // Progress over this download and a later one, which has brought "moreFiles" so far. Where
    // nothing came in the tutorial, it is the later one's own.
    float getPercentage(int moreFiles, int ownPercentage) const;

private:
    void callbackStop() override { m_worker = nullptr; }
    void callbackReslistDone() override { m_isResListAttachDone = true; }
    void callbackUpdateProgress(int updated, int total) override;

    DownloadWorker* m_worker = nullptr;  // the scheduler's
    bool m_isResListAttachDone = false;
};
