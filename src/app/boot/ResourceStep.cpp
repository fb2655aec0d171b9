/*
 * Checks which resources the device lacks, asks the player, downloads them with a progress layer
 * and attaches them. The check is driven by a polling node on the overlay, which has to be ended
 * before another poll begins because m_poll holds a single one. A second way in serves the
 * tutorial: it checks for the full set, starts a separate downloader and goes on once the player
 * has been told. Both ways share m_done and the poll, so they are not meant to run side by side.
 */
#include "app/boot/ResourceStep.h"

#include "app/boot/AttentionCommunicationLayer.h"
#include "data/start/ResourceNeeds.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/user/PlayerOptions.h"
#include "engine/Actions.h"
#include "framework/core/TextFormat.h"
#include "framework/core/WeakPointer.h"
#include "resources/InTutorialResourceDownloader.h"
#include "resources/ResourceController.h"
#include "text/common.h"
#include "text/initialize.h"
#include "ui/animation/After.h"
#include "ui/download/FreeSpace.h"
#include "ui/download/ResourceDownloadingLayer.h"
#include "ui/download/WatchedDownload.h"
#include "ui/popup/Popup.h"
#include "ui/util/NumberText.h"

namespace {

constexpr int kFirstDraw = 1;

// Used for the check as well as the download, so both speak of the same set: the tutorial's part
// during the tutorial, everything afterwards.
ResourceSelection wantedResources() {
    if (TutorialProgress::isInTutorial()) {
        return {.subType = SUB_TYPE_TUTORIAL, .contentIdCheckMode = CONTENT_ID_CHECK_INCLUDE};
    }
    return GameResources::all();
}

// The gifts for a complete download that the player hasn't got yet.
int rewardCount() {
    const DownloadBonus& bonus = ResourceController::getInstance().getDownloadBonus();
    return bonus.isEnabled ? bonus.rewardCount : 0;
}

// The text for the free space is appended to the size, so each notice that names a size shows
// both.
std::string sizeText(int64_t bytes) {
    return UtilityForKorvel::convertFileSizeStringWithUnit(bytes) + FreeSpace::text();
}

}  // namespace

void ResourceStep::start(bool isRepair, std::function<void()> done) {
    m_isRepair = isRepair;
    m_done = std::move(done);
    check({this, &ResourceStep::checked}, wantedResources());
}

void ResourceStep::check(const ResourceUpdate::CheckDelegate& checked,
                         const ResourceSelection& selection) {
    ResourceController& resources = ResourceController::getInstance();
    // A start that has failed at its end may have left the tutorial's download behind.
    resources.abandonUpdate();
    // The check advances through the poll below, so without it the callback that ends the poll
    // would not be reached.
    resources.startUpdateCheck(checked, m_isRepair, selection);
    poll([] { ResourceController::getInstance().continueUpdateCheck(); });
}

// Repeats the step for as long as the node stays on the overlay. The node is kept in m_poll so
// that endPoll() can stop it.
void ResourceStep::poll(std::function<void()> step) {
    m_poll = engine::Node::create();
    m_poll->runAction(
        engine::RepeatForever::create(engine::Call::create(whileAlive(this, std::move(step)))));
    overlay()->addChild(m_poll);
}

void ResourceStep::endPoll() {
    // Needs a running poll, since m_poll is used without a test.
    m_poll->removeFromParent();
    m_poll = nullptr;
}

void ResourceStep::checked(ResourceUpdate::UpdateCheckCallbackMessage* message) {
    endPoll();
    // Clearing comes before the size is shown and the download begins, which makes room on a
    // device that doesn't keep everything.
    if (!PlayerOptions::keepsAllData()) {
        ResourceController::clearNeedlessResourceBySmallCapacityMode(findNeededResources());
    }
    if (message->needUpdate) {
        confirm(message->totalSize);
    } else if (rewardCount() > 0) {
        // Nothing is left to fetch, but gifts are still due. The progress layer is put up at 100
        // percent so that downloaded() has one on which to show them.
        showProgress();
        m_progress->setProgressPercentage(100);
        downloaded();
    } else {
        attach();
    }
}

void ResourceStep::confirm(int64_t size) {
    using namespace rzresource::initialize;
    // The notice offers a single button, and the download begins when it is pressed.
    overlay()->showNotice(
        {.title = DOWNLOAD_CONFIRM,
         .rows = {PopupRow::boxed(formatText(UPDATED_RESOURCE_FOUND.get(), sizeText(size)))},
         .buttons = {Popup::ok([this] { download(); })}});
}

void ResourceStep::download() {
    // Progress appears when the download reports its start. If it finishes without having done so,
    // m_progress is still null and the resources are attached directly, with no completion shown.
    WatchedDownload* const download = WatchedDownload::create(
        {.selection = wantedResources(), .isValidated = m_isRepair, .isMultiThread = true},
        {.started = [this](int64_t) { showProgress(); },
         .progressed =
             [this](int percentage, int fileCount) {
                 m_progress->setProgressPercentage(static_cast<float>(percentage));
                 if (fileCount > 0) {
                     m_progress->firstFileArrived();
                 }
             },
         .interrupted = [this] { m_progress->setVisible(false); },
         .resumed = [this] { m_progress->setVisible(true); },
         .finished = [this] { m_progress ? downloaded() : attach(); }});
    // One level above the progress layer, which is added at 1.
    overlay()->addChild(download, 2);
}

void ResourceStep::showProgress() {
    // A second call keeps the existing layer, so a repeated start doesn't stack another one on
    // top.
    if (!m_progress) {
        overlay()->hideLoadingAnim();
        // The tutorial's progress is tested first: at 0 or 1 the initial look is used even if a
        // bonus is enabled. From 2 on, the bonus decides between the other two.
        m_progress = ResourceDownloadingLayer::create(
            TutorialProgress::get() <= kFirstDraw ? ResourceDownloadingLayer::LOOK_INITIAL
            : ResourceController::getInstance().getDownloadBonus().isEnabled
                ? ResourceDownloadingLayer::LOOK_WITH_BONUS
                : ResourceDownloadingLayer::LOOK_NORMAL,
            rewardCount());
        overlay()->addChild(m_progress, 1);
    }
}

void ResourceStep::downloaded() {
    // Needs the progress layer. It stays until the completion has been shown; then the pointer is
    // cleared and the loading animation, hidden by showProgress(), returns for the attaching.
    m_progress->showDownloadComplete(rewardCount(), [this] {
        m_progress->removeFromParent();
        m_progress = nullptr;
        overlay()->showLoadingAnim();
        attach();
    });
}

void ResourceStep::attach() {
    m_resources.attach([this] { m_done(); });
}

// ---- beside the tutorial ------------------------------------------------------------------------

void ResourceStep::startTutorialDownload(std::function<void()> done) {
    m_done = std::move(done);
    // Set before the check: from now on checked() skips the clearing, which might otherwise remove
    // what is being fetched here.
    PlayerOptions::keepsAllData.set(true);
    check({this, &ResourceStep::tutorialChecked}, GameResources::all());
}

void ResourceStep::tutorialChecked(ResourceUpdate::UpdateCheckCallbackMessage* message) {
    endPoll();
    if (!message->needUpdate) {
        // m_done is emptied before the call, so a callback that sets a new one doesn't lose it
        // afterwards.
        std::exchange(m_done, {})();
        return;
    }
    InTutorialResourceDownloader& downloader = InTutorialResourceDownloader::getInstance();
    // A downloader already under way is left to run rather than started twice.
    if (!downloader.isStart()) {
        downloader.start();
    }
    // The announcement waits until the downloader has attached its resource list. The size is
    // copied because the message belongs to the check.
    poll([this, size = message->totalSize] {
        if (InTutorialResourceDownloader::getInstance().isResListAttachDone()) {
            endPoll();
            announceTutorialDownload(size);
        }
    });
}

void ResourceStep::announceTutorialDownload(int64_t size) {
    // Who doesn't answer has read it by then.
    constexpr float kShowTime = 15;
    const auto endWait = [this](RZPopupWindow& popup) {
        // The timer hangs on the popup. After 15 seconds it closes the notice and goes on just as
        // the button would.
        after(&popup, kShowTime, [this] {
            overlay()->closeNotice();
            std::exchange(m_done, {})();
        });
    };
    overlay()->showNotice(
        {.rows = {lines(
             {formatText(rzresource::initialize::INITUTORIAL_DOWNLOAD_ALERT.get(), sizeText(size)),
              endWait})},
         .buttons = {Popup::ok([this] { std::exchange(m_done, {})(); })}});
}
