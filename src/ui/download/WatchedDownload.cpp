/*
 * Runs resource updates through the one ResourceController, which the nodes share by way of
 * s_downloads. An unfinished node joins that list in onEnter(); the last one there calls start()
 * from a frame and then drives the controller from update(), whose messages come back to
 * receive(). Failures gather in m_failed until retry() replies to them, after a delay or after the
 * player's answer. end() takes the node off the list and may be called more than once.
 */
#include "ui/download/WatchedDownload.h"

#include <algorithm>

#include "resources/ResourceController.h"
#include "sound/SoundManager.h"
#include "text/initialize.h"
#include "ui/download/FreeSpace.h"
#include "ui/popup/NoticePopup.h"
#include "ui/popup/PopupOverlay.h"
#include "ui/scene/FindScreen.h"

namespace {

constexpr float kSilentRetryDelay = 1;

}  // namespace

WatchedDownload* WatchedDownload::create(Plan plan, Events events) {
    return engine::make<WatchedDownload>(std::move(plan), std::move(events));
}

bool WatchedDownload::init(Plan plan, Events events) {
    m_plan = std::move(plan);
    m_events = std::move(events);
    scheduleUpdate();
    return Node::init();
}

WatchedDownload::~WatchedDownload() {
    end();
}

void WatchedDownload::onEnter() {
    Node::onEnter();
    if (!m_isFinished) {
        s_downloads.push_back(this);
    }
}

void WatchedDownload::onExit() {
    end();
    Node::onExit();
}

void WatchedDownload::end() {
    // The list holds bare pointers, so a node has to be out of it before it dies.
    std::erase(s_downloads, this);
    m_keepAwake.reset();
    // A node that only waits must not abandon the update, which then belongs to another.
    if (std::exchange(m_isRunning, false)) {
        ResourceController::getInstance().abandonUpdate();
    }
}

void WatchedDownload::start() {
    // The controller is about to drop their update. With the flag down, each of them calls start()
    // once it is last in the list again, and what failed in the old update needs no reply.
    for (WatchedDownload* other : s_downloads) {
        other->m_isRunning = false;
        other->m_failed.clear();
    }
    ResourceController& resources = ResourceController::getInstance();
    resources.abandonUpdate();
    resources.setUpdateResourceParams(m_plan.selection, {this, &WatchedDownload::receive});
    resources.startUpdateResource(m_plan.isWithResourceList);
    resources.setValidate(m_plan.isValidated);
    resources.setMultiThreadDownload(m_plan.isMultiThread);
    m_isRunning = true;
    m_keepAwake.emplace();
}

void WatchedDownload::update(float) {
    // m_isRefused holds the update back while the question after FAILED is open; otherwise the
    // next frame would start it anew.
    if (s_downloads.empty() || s_downloads.back() != this || m_isRefused) {
        return;
    }
    if (!m_isRunning) {
        start();
    }
    ResourceController::getInstance().updateResource();
}

void WatchedDownload::receive(UpdateCallbackMessage* message) {
    ResourceController& resources = ResourceController::getInstance();
    switch (message->status) {
    case UpdateCallbackMessage::STARTED:
        if (m_events.started) {
            m_events.started(resources.getTotalDownloadSize());
        }
        break;
    case UpdateCallbackMessage::PROGRESS: {
        // Progress ends the row of failures, both for the silent retries and for the player's.
        m_failures = 0;
        m_triedAgain.clear();
        int finished = 0;
        int total = 0;
        resources.getUpdateProgress(&finished, &total);
        if (total > 0 && m_events.progressed) {
            m_events.progressed(finished * 100 / total, finished);
        }
        break;
    }
    case UpdateCallbackMessage::FINISHED: {
        // Lowered before end(), which would otherwise abandon an update that is complete.
        m_isRunning = false;
        m_isFinished = true;
        end();
        // The callback may take this node out of its parent; the reference keeps it alive until
        // then.
        const engine::Ref<WatchedDownload> kept = this;
        if (m_events.finished) {
            m_events.finished();
        }
        break;
    }
    case UpdateCallbackMessage::RETRY:
        if (resources.needResourceUnavailableNotification(message->entry)) {
            resources.requestResourceUnavailableNotification(message->entry);
        }
        fail(message->entry);
        break;
    case UpdateCallbackMessage::FAILED:
        // The whole update begins anew, but never behind the player's back.
        m_isRunning = false;
        m_isRefused = true;
        m_failed.push_back(nullptr);
        askPlayer();
        break;
    }
}

void WatchedDownload::fail(const ResEntry* entry) {
    m_failed.push_back(entry);
    // With two silent retries the first and second failure in a row wait a second each, and the
    // third asks; with none the first one asks.
    if (m_failures++ < m_silentRetries) {
        scheduleOnce(&WatchedDownload::retryLater, kSilentRetryDelay);
    } else {
        askPlayer();
    }
}

void WatchedDownload::askPlayer() {
    using namespace rzresource::initialize;
    if (m_question) {
        return;
    }
    if (m_events.interrupted) {
        m_events.interrupted();
    }
    constexpr int kPriority = -602;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(kPriority);
    popup->addButton(RETRY, {this, &WatchedDownload::answered});
    popup->addHeight(RZPopupWindow::MARGIN);
    // The line isn't to blame when nothing can be stored.
    FreeSpace::isLow() ? popup->addColorLabel(FreeSpace::text())
                       : popup->addLabel(RETRY_UNDER_GOOD_NETWORK_CONDITION);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    PopupOverlay* const overlay =
        PopupOverlay::create(popup, kPriority + 1, [this] { answered(); });
    addChild(overlay);
    overlay->showPopup(nullptr);
    m_question = overlay;
}

void WatchedDownload::answered() {
    if (!m_question) {
        return;
    }
    SoundManager::playTapSE();
    m_question->removeFromParent();
    m_question = nullptr;
    const auto isNew = [this](const ResEntry* entry) { return m_triedAgain.insert(entry).second; };
    RZSceneBase* const screen = findScreen(this);
    // isNew also records the entry as tried. One that was answered for and fails again without
    // progress isn't new, so the title follows; without a screen it is just tried again.
    if (!std::ranges::all_of(m_failed, isNew) && screen) {
        screen->goToTitle();
        return;
    }
    if (m_events.resumed) {
        m_events.resumed();
    }
    retry();
}

void WatchedDownload::retryLater(float) {
    // The answer to the question will be for all that has failed.
    if (!m_question) {
        retry();
    }
}

void WatchedDownload::retry() {
    m_isRefused = false;
    // Emptied before the replies, so that a failure reported during one of them would go into a
    // fresh list, not the one being walked.
    for (const ResEntry* entry : std::exchange(m_failed, {})) {
        ResourceController::getInstance().replyRetryConfirm(entry);
    }
}
