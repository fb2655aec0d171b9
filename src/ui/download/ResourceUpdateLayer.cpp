/*
 * Downloads what a screen needs, showing more the longer it takes, and can then read it in before
 * the screen goes on. ResourceUpdateLayer gives a plan to a WatchedDownload child and follows its
 * events; unless hidden, it blocks touches first and shows a popup only after a delay.
 * loadResources() puts a second step behind it: the resources are registered, and a ReadingCover
 * holds touches back until they are complete.
 */
#include "ui/download/ResourceUpdateLayer.h"

#include <limits>

#include "text/quest.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/WatchedDownload.h"
#include "ui/popup/RZLoadingPopup.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace {

constexpr int kTouchPriority = TouchPriority::POPUP;
constexpr float kPopupDelay = 0.5f;

// These two types are fetched as a whole. For the others an empty list of ids means that there is
// nothing to fetch.
bool hasContentIds(RESOURCE_TYPE type) {
    return type != RESOURCE_DATABASE && type != RESOURCE_COLLECTION_BASE;
}

// Keeps touches from a screen whose parts are still being read.
class ReadingCover : public RZTouchStopLayer {
public:
    bool init(HeldResources& resources, const FastDelegate0& done) {
        if (!RZTouchStopLayer::init()) {
            return false;
        }
        m_resources = &resources;
        // m_resources is a bare pointer, so this handle is what tells whether it may still be
        // used.
        m_owner = resources.weakHandle();
        m_done = done;
        setTouchPriority(kTouchPriority);
        scheduleUpdate();
        return true;
    }
    using RZTouchStopLayer::init;

    void begin() { m_resources->load({this, &ReadingCover::end}); }

    // The resources may also be let go of before they are there, and nobody is told then.
    void update(float) override {
        // Must be asked before m_resources is touched. In this case the cover goes without calling
        // m_done.
        if (m_owner.expired()) {
            removeFromParent();
        } else if (m_resources->isComplete()) {
            end();
        }
    }

    void keyBackClicked() override { BackKeyExecuteStatus::instance()->setIsDone(true); }

private:
    void end() {
        // Both the load's callback and update() can lead here; whichever comes second finds no
        // parent and does nothing, so m_done is called once.
        if (getParent()) {
            // Removal could otherwise destroy the cover while its own m_done is still to be
            // called.
            const engine::Ref<ReadingCover> kept = this;
            removeFromParent();
            m_done();
        }
    }

    HeldResources* m_resources = nullptr;
    std::weak_ptr<const void> m_owner;
    FastDelegate0 m_done;
};

}  // namespace

ResourceUpdateLayer* ResourceUpdateLayer::create(RESOURCE_TYPE type,
                                                 const std::vector<int64_t>& contentIds,
                                                 std::function<void()> done,
                                                 const Options& options) {
    return engine::make<ResourceUpdateLayer>(type, contentIds, std::move(done), options);
}

bool ResourceUpdateLayer::init(RESOURCE_TYPE type, const std::vector<int64_t>& contentIds,
                               std::function<void()> done, const Options& options) {
    if (!Layer::init()) {
        return false;
    }
    m_done = std::move(done);
    // Nothing to download, but the end is scheduled instead of called, since the layer has no
    // parent yet and the caller is still inside create(). m_download stays unset on this path.
    if (contentIds.empty() && hasContentIds(type)) {
        scheduleOnce(&ResourceUpdateLayer::finishLater, 0);
        return true;
    }
    WatchedDownload::Plan plan{.selection = {.type = type},
                               .isWithResourceList = type == RESOURCE_DATABASE,
                               .isValidated = options.isValidated,
                               .isMultiThread = options.isMultiThread};
    // Quests are selected by character ids and map prefixes, other types with ids by exactly those
    // ids. The types fetched as a whole add nothing to the selection but their type.
    if (type == RESOURCE_QUEST) {
        plan.selection.questCharacterIds = {contentIds.begin(), contentIds.end()};
        plan.selection.questMapPrefixes = options.questMapPrefixes;
    } else if (hasContentIds(type)) {
        plan.selection.contentIdCheckMode = CONTENT_ID_CHECK_RESTRICT;
        plan.selection.contentIds = {contentIds.begin(), contentIds.end()};
    }
    m_download =
        WatchedDownload::create(std::move(plan), {.started =
                                                      [this](int64_t size) {
                                                          m_size = size;
                                                          m_isDownloading = true;
                                                          showPopup();
                                                      },
                                                  .progressed =
                                                      [this](int percentage, int) {
                                                          // Kept even while no popup is up, so that one
                                                          // created late or after an interruption starts at
                                                          // the current value.
                                                          m_percentage = percentage;
                                                          if (m_popup) {
                                                              m_popup->setProgressPercentage(
                                                                  static_cast<float>(percentage));
                                                          }
                                                      },
                                                  .interrupted = [this] { hidePopup(); },
                                                  .resumed = [this] { showPopup(); },
                                                  .finished = [this] { finish(); }});
    m_download->setSilentRetries(options.isHidden ? WatchedDownload::ALWAYS_SILENT : 0);
    addChild(m_download, 1);
    if (!options.isHidden) {
        // Has to come after m_download is set, or showDownloadLayer() would return without doing
        // anything.
        showDownloadLayer();
    }
    return true;
}

void ResourceUpdateLayer::showDownloadLayer() {
    if (m_blocker || !m_download) {
        return;
    }
    // Ends the silence of a download that began hidden, for when this is called later to bring it
    // into view.
    m_download->setSilentRetries(0);
    // A short download only keeps touches away.
    m_blocker = RZTouchStopLayer::createBlackTouchStopLayer(kTouchPriority);
    // The blocker stays invisible until showPopup() turns its background on, so a download that
    // ends within half a second doesn't darken the screen.
    m_blocker->setLayerBgDisp(false);
    addChild(m_blocker);
    scheduleOnce(&ResourceUpdateLayer::delayIsOver, kPopupDelay);
}

void ResourceUpdateLayer::keyBackClicked() {
    // A hidden download has no blocker and leaves the back key to the screen below.
    if (m_blocker) {
        BackKeyExecuteStatus::instance()->setIsDone(true);
    }
}

void ResourceUpdateLayer::delayIsOver(float) {
    m_isDelayOver = true;
    showPopup();
}

void ResourceUpdateLayer::showPopup() {
    // Called from several sides, and the last condition to come true opens the popup. If the
    // download starts after 0.2 seconds, the call at 0.5 shows it; if it starts after 0.8, the
    // call from the started event does. The delay is only scheduled along with the blocker, so
    // m_blocker is set from here on.
    if (!m_isDelayOver || !m_isDownloading || m_popup) {
        return;
    }
    m_popup = RZLoadingPopup::createForQuestDownload(
        rzresource::quest::DOWNLOAD_TIPS_TITLE,
        rzresource::quest::DOWNLOAD_TIPS_CHARACTER_DESCRIPTION, m_size);
    m_popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    m_popup->setProgressPercentage(static_cast<float>(m_percentage));
    m_blocker->setLayerBgDisp(true);
    m_blocker->addChild(m_popup, 1);
    UIAnimation::showPopup(m_popup);
}

void ResourceUpdateLayer::hidePopup() {
    // The blocker and its background stay, so touches remain blocked during an interruption.
    // Clearing m_popup lets showPopup() build a new one on resuming.
    if (m_popup) {
        m_popup->removeFromParent();
        m_popup = nullptr;
    }
}

void ResourceUpdateLayer::finish() {
    // Keeps the layer alive past its removal, as m_done is still read below.
    const engine::Ref<ResourceUpdateLayer> kept = this;
    removeFromParent();
    if (m_done) {
        // Taken out of the member before the call, so a second finish() finds nothing to call.
        std::exchange(m_done, {})();
    }
}

void loadResources(engine::Node* screen, HeldResources& resources, RESOURCE_TYPE type,
                   const std::vector<int64_t>& contentIds, const FastDelegate0& done) {
    constexpr int kOverAll = std::numeric_limits<int>::max();
    // Runs when the download is over. The ids and the delegate are copied, but screen and
    // resources are only referred to and must still exist by then.
    const auto read = [screen, &resources, type, contentIds, done] {
        if (!hasContentIds(type)) {
            resources.add(type);
        }
        for (const int64_t id : contentIds) {
            resources.add(type, id);
        }
        // If all is there already, the screen goes on without a cover.
        if (resources.isComplete()) {
            done();
            return;
        }
        auto* const cover = engine::make<ReadingCover>(resources, done);
        screen->addChild(cover, kOverAll);
        // Only after addChild(): end() ignores a cover without a parent, so a load that reports at
        // once would go unnoticed.
        cover->begin();
    };
    // The highest possible order puts the layer above siblings with a lower one, as with the cover
    // later.
    screen->addChild(ResourceUpdateLayer::create(type, contentIds, read), kOverAll);
}
