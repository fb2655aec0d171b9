/*
 * Keeps the one check or update that is under way and tells its outcome to the screen that asked.
 * Settings gather in m_options until startUpdateResource() moves them into a run. Both polling
 * functions clear their member before they tell the end, since the delegate may start the next
 * check or update from inside its call; their result then speaks of the new one.
 */
#include "resources/ResourceUpdate.h"

#include "framework/core/KorvelCommon.h"
#include "framework/core/UrlEncode.h"
#include "net/http/RZHttpConnector.h"
#include "resources/ContainerCRCCache.h"
#include "resources/ResList.h"
#include "resources/UpdateCheck.h"

ResourceUpdate::ResourceUpdate() = default;
ResourceUpdate::~ResourceUpdate() = default;

// ---- the check ----

bool ResourceUpdate::startUpdateCheck(const CheckDelegate& delegate, bool isValidated,
                                      ResourceSelection selection) {
    if (m_run) {
        return false;
    }
    ContainerCRCCache::getInstance().stopBuildCache();
    m_checkDelegate = delegate;
    // A check under way is dropped here, and its delegate has just been overwritten, so it is
    // never told.
    m_check = std::make_shared<UpdateCheck>(std::move(selection), isValidated);
    return true;
}

bool ResourceUpdate::continueUpdateCheck() {
    // The copy keeps the check alive after m_check is cleared below, while the message is still
    // filled from the result.
    const auto check = m_check;
    const ResListComparison* const result = check ? check->poll() : nullptr;
    if (!result) {
        return check != nullptr;
    }
    m_check = nullptr;
    UpdateCheckCallbackMessage message{!result->missing().empty(), result->missingSize()};
    // The member is emptied before the call, so a delegate that starts another check doesn't lose
    // the one it sets.
    std::exchange(m_checkDelegate, {})(&message);
    return m_check != nullptr;
}

// ---- the update ----

bool ResourceUpdate::setUpdateResourceParams(ResourceSelection selection,
                                             const UpdateDelegate& delegate) {
    if (m_run || m_check) {
        return false;
    }
    // Only these two options change, so setValidate() and setMultiThreadDownload() may come before
    // or after.
    m_options.selection = std::move(selection);
    m_options.delegate = delegate;
    return true;
}

bool ResourceUpdate::startUpdateResource(bool isWithResourceList) {
    if (m_run || m_check) {
        return false;
    }
    ContainerCRCCache::getInstance().stopBuildCache();
    m_options.isWithResourceList = isWithResourceList;
    // Leaves default options behind, so no setting carries over to the next update.
    m_run = std::make_shared<UpdateRun>(std::exchange(m_options, {}), m_bonus);
    return true;
}

void ResourceUpdate::setValidate(bool isValidated) {
    (m_run ? m_run->options : m_options).isValidated = isValidated;
}

void ResourceUpdate::setMultiThreadDownload(bool isMultiThread) {
    (m_run ? m_run->options : m_options).isMultiThread = isMultiThread;
}

bool ResourceUpdate::updateResource() {
    // A message may let its screen give the update up, or start the next one.
    const auto run = m_run;
    if (!run) {
        return false;
    }
    // If a message during poll() abandoned or replaced this run, its end must not be told. After
    // an abandonment the next call finds no run and returns false.
    if (run->poll() || run != m_run) {
        return true;
    }
    m_run = nullptr;
    run->tellEnd();
    return m_run != nullptr;
}

void ResourceUpdate::replyRetryConfirm(const ResEntry* entry) {
    if (m_run) {
        m_run->retry(entry);
    }
}

void ResourceUpdate::pauseUpdate(const FastDelegate0& delegate) {
    if (m_run) {
        m_run->pause(delegate);
    }
}

void ResourceUpdate::abandonUpdate() {
    m_check = nullptr;
    m_checkDelegate.clear();
    // When this is called from a message, the copy in updateResource() keeps the run alive until
    // its poll() has returned.
    m_run = nullptr;
    m_options = {};
}

void ResourceUpdate::getUpdateProgress(int* finished, int* total) const {
    *finished = *total = 0;
    if (m_run) {
        m_run->getProgress(finished, total);
    }
}

int64_t ResourceUpdate::getTotalDownloadSize() const {
    return m_run ? m_run->totalSize() : 0;
}

bool ResourceUpdate::needResourceUnavailableNotification(const ResEntry* entry) const {
    return !m_isUnavailableNotified && m_run && m_run->isDamaged(entry);
}

void ResourceUpdate::requestResourceUnavailableNotification(const ResEntry* entry) {
    if (m_run && m_run->isDamaged(entry)) {
        // One flag serves all entries: after the first report, no other damaged file asks for a
        // notification, in later updates either.
        m_isUnavailableNotified = true;
        RZHttpConnector::create(
            KorvelCommon::m_host_app +
            "/resources/unavailable?resource_filename=" + urlEncode(entry->name))
            ->connect();
    }
}
