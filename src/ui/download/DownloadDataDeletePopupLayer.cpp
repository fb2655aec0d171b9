/*
 * Deletes downloads one step per frame while a popup shows the progress. init counts the steps,
 * update takes one each time, and at zero it stops itself, clears the cache directories and calls
 * back.
 */
#include "ui/download/DownloadDataDeletePopupLayer.h"

#include <algorithm>

#include "net/stores/LocalDatabases.h"
#include "resources/TinyResourceController.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/RZLoadingPopup.h"
#include "ui/util/ScreenGeometry.h"

namespace {

// The share of the databases in what the player sees.
constexpr int kMasterSteps = 110;

}  // namespace

DownloadDataDeletePopupLayer* DownloadDataDeletePopupLayer::create(DELETE_DATA_TYPE type,
                                                                   std::function<void()> done) {
    return engine::make<DownloadDataDeletePopupLayer>(type, std::move(done));
}

bool DownloadDataDeletePopupLayer::init(DELETE_DATA_TYPE type, std::function<void()> done) {
    if (!Layer::init()) {
        return false;
    }
    m_done = std::move(done);
    m_removal.initRemoveAll();
    // Counting the databases as already deleted keeps update from touching them.
    m_isMasterDeleted = type == DELETE_RESOURCES;
    // With 40 files the total is 40, or 150 with the databases.
    m_total = m_removal.getRemoveResourceCount() + (m_isMasterDeleted ? 0 : kMasterSteps);
    m_remaining = m_total;
    m_popup = RZLoadingPopup::createForClearResource();
    m_popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(m_popup);
    UIAnimation::showPopup(m_popup);
    scheduleUpdate();
    return true;
}

void DownloadDataDeletePopupLayer::update(float) {
    // The databases go once, in the first frame without a file to remove; the other steps only
    // move the bar.
    if (!m_removal.removeResource() && !std::exchange(m_isMasterDeleted, true)) {
        LocalDatabases::deleteMasterDatabase();
    }
    m_remaining = std::max(m_remaining - 1, 0);
    if (m_total > 0) {
        m_popup->setProgressPercentage(100 - 100 * m_remaining / m_total);
    }
    if (m_remaining == 0) {
        unscheduleUpdate();
        TinyResourceController::deleteAllCacheDirectory();
        // Taken out of the member first, so it runs only once.
        if (const auto done = std::exchange(m_done, {})) {
            done();
        }
    }
}
