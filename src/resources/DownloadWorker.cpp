/*
 * Runs a resource update as a scheduled worker. begin() sets up a run and keeps a weak pointer to
 * it; update() drives it frame by frame, and updated() receives its messages. When the run is
 * gone, the next frame begins another, or ends the worker if it was stopped. A failure is noted
 * with its time, and update() answers it after a pause.
 */
#include "resources/DownloadWorker.h"

#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/platform/WNToast.h"
#include "resources/ResourceController.h"
#include "text/initialize.h"

using lussetApp::ui::WNToast;

namespace {

constexpr int64_t kRetryPause = 2'000;
constexpr int kPercentPerMessage = 5;

// Without what other screens fetch when they need it.
ResourceSelection selection() {
    return {.ignoreTypes = {RESOURCE_APP_INFO, RESOURCE_CHARACTER_SD, RESOURCE_CHARACTER_PICTURES,
                            RESOURCE_QUEST_MAP, RESOURCE_CHARACTER_SKILL, RESOURCE_COLLECTION_GET,
                            RESOURCE_COLLECTION_BASE, RESOURCE_CHARACTER_IMMERSIVE_ILLUST}};
}

}  // namespace

void DownloadWorker::begin() {
    ResourceController& resources = ResourceController::getInstance();
    if (resources.setUpdateResourceParams(selection(), {this, &DownloadWorker::updated}) &&
        resources.startUpdateResource(false)) {
        // If either step above is refused, m_run stays expired and the next update() tries again.
        m_run = resources.getRun();
    }
}

void DownloadWorker::stop() {
    m_isStopped = true;
    // Without a run of its own nothing is paused, as the update now going on may be a screen's;
    // the next update() then finishes the worker.
    if (!m_run.expired()) {
        ResourceController::getInstance().pauseUpdate({});
    }
}

void DownloadWorker::finish() {
    m_isDone = true;
    m_listener.callbackStop();
    m_listener.callbackReslistDone();
}

void DownloadWorker::update(Scheduler*, float) {
    ResourceController& resources = ResourceController::getInstance();
    if (m_run.expired()) {
        // A screen that needed files of its own has cut it off.
        m_isRetryPending = false;
        m_isStopped ? finish() : begin();
        return;
    }
    if (!resources.updateResource()) {
        finish();
        return;
    }
    // A failure noted at 10'000 is tried again from 12'001 on.
    if (m_isRetryPending && Clock::monotonicMilliseconds() > m_failedAt + kRetryPause) {
        // Cleared before the reply, so that a failure told during it would stay noted.
        m_isRetryPending = false;
        resources.replyRetryConfirm(m_failed);
    }
}

void DownloadWorker::updated(UpdateCallbackMessage* message) {
    ResourceController& resources = ResourceController::getInstance();
    // Told with each message, as the first file may never come.
    m_listener.callbackReslistDone();
    switch (message->status) {
    case UpdateCallbackMessage::PROGRESS: showProgress(); break;
    case UpdateCallbackMessage::FINISHED:
        WNToast::showMessage(rzresource::initialize::DOWNLOAD_TOAST_COMPLETE.get());
        break;
    case UpdateCallbackMessage::RETRY:
        // There is room for one failure: a further one replaces the entry and starts the pause
        // anew.
        m_isRetryPending = true;
        m_failed = message->entry;
        m_failedAt = Clock::monotonicMilliseconds();
        if (resources.needResourceUnavailableNotification(m_failed)) {
            resources.requestResourceUnavailableNotification(m_failed);
        }
        break;
    default: break;
    }
}

void DownloadWorker::showProgress() {
    int updated = 0;
    int total = 0;
    ResourceController::getInstance().getUpdateProgress(&updated, &total);
    m_listener.callbackUpdateProgress(updated, total);
    const int percent = total > 0 ? updated * 100 / total : 0;
    // The new value is kept even when no toast follows, so repeated messages at 5 percent show one
    // toast. A leap from 4 to 6 shows none.
    if (std::exchange(m_lastPercent, percent) != percent && percent % kPercentPerMessage == 0) {
        WNToast::showMessage(
            formatText(rzresource::initialize::DOWNLOAD_TOAST_PROGRESS.get(), percent).c_str());
    }
}
