/*
 * Sends the start's requests one at a time, each from the callback of the one before, and then
 * sets up the external services. Outside the tutorial it goes on to a popup for purchases made in
 * the web store, if there are any, and to the waiting scenarios. These are held in a queue and
 * played in turn over the boot background. Each of these ways ends in m_done.
 */
#include "app/boot/SyncChain.h"

#include "app/boot/AttentionCommunicationLayer.h"
#include "app/boot/BootBackground.h"
#include "data/gacha/LimitedGashaMedalDataManager.h"
#include "data/island/MiningIslandDataManager.h"
#include "data/social/MessageDataManager.h"
#include "data/start/LoginStamps.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserDataSync.h"
#include "data/user/WebStorePurchaseManager.h"
#include "db/models/RZAppConfig.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/master/world/MstScenarioModel.h"
#include "engine/Actions.h"
#include "framework/core/Log.h"
#include "framework/platform/ExternalServiceState.h"
#include "scenes/story/AdvLayer.h"
#include "ui/popup/WebStorePurchasedPopupLayer.h"

namespace {

using Done = std::function<void(RZHttpAgent&, ASYNC_RESULT)>;

// One after the other: some change what the next ones tell.
void (*const kRequests[])(RZHttpAgent&, Done) = {
    [](RZHttpAgent& agent, Done done) {
        LoginStamps::getInstance().execute(agent, std::move(done));
    },
    [](RZHttpAgent& agent, Done done) {
        WebStorePurchaseManager::getInstance().checkWebStorePurchaseUnconfirmed(agent,
                                                                                std::move(done));
    },
    [](RZHttpAgent& agent, Done done) {
        if (MessageDataManager::isMessageReceivable()) {
            MessageDataManager::syncMessages(agent, std::move(done));
        } else {
            // With nothing to ask, success is reported by hand; without this call the chain would
            // stop here.
            done(agent, ASYNC_RESULT_SUCCESS);
        }
    },
    [](RZHttpAgent& agent, Done done) {
        MiningIslandDataManager::getInstance().syncUserFacilities(agent, true, std::move(done));
    },
    [](RZHttpAgent& agent, Done done) {
        LimitedGashaMedalDataManager::getInstance().execLimitedGashaMedalExpirationProcess(
            agent, std::move(done));
    },
    UserDataSync::syncUserUnlockLevels,
};

}  // namespace

void SyncChain::start(std::function<void()> done) {
    m_done = std::move(done);
    askNext(0);
}

void SyncChain::askNext(size_t index) {
    // The index runs over the table: with six requests, 0 to 5 are sent, and 6 falls through to
    // what follows the syncs.
    if (index < std::size(kRequests)) {
        // Important news can only be read in the game, so they keep nobody from it.
        const auto request = [index](RZHttpAgent& agent, Done done) {
            // The wrapper changes one result, important news, into success. Every other result is
            // passed on as it came.
            kRequests[index](agent, [done = std::move(done)](RZHttpAgent& same,
                                                             ASYNC_RESULT result) {
                done(same, result == ASYNC_RESULT_IMPORTANT_NEWS ? ASYNC_RESULT_SUCCESS : result);
            });
        };
        // The next request is sent from this callback, which keeps the order of the table.
        ask(request, [this, index] { askNext(index + 1); });
        return;
    }
    const RZAppConfig& config = RZAppConfig::getInstance();
    ExternalServiceState::enableStatesBeforeInitialize();
    ExternalServiceState::setStateWithAppConfig(config.enableFacebook, config.enableMat);
    // Tested before takeUnconfirmed(), so during the tutorial the mark of an unconfirmed purchase
    // isn't taken and scenarios aren't played.
    if (TutorialProgress::isInTutorial()) {
        m_done();
    } else if (WebStorePurchaseManager::getInstance().takeUnconfirmed()) {
        constexpr int kPriority = -602;
        // The scenarios wait for the popup's callback.
        overlay()->addChild(
            WebStorePurchasedPopupLayer::create([this] { playScenarios(); }, kPriority, false), 1);
    } else {
        playScenarios();
    }
}

void SyncChain::playScenarios() {
    const auto ids = UserDataManager::getInstance().getMypageScenarioIds();
    // Replaces whatever an earlier run left in the queue, so a boot that begins again doesn't play
    // leftovers.
    m_scenarios = {ids.begin(), ids.end()};
    if (m_scenarios.empty()) {
        m_done();
    } else {
        // The background is put up once for the whole row of scenarios, and playNext() removes it
        // after the last. Without scenarios it isn't touched.
        showBootBackground(overlay(), [this] { playNext(); });
    }
}

void SyncChain::playNext() {
    constexpr int kDepth = 999;
    if (m_scenarios.empty()) {
        removeBootBackground(overlay());
        m_done();
        return;
    }
    const auto scenario =
        MstScenarioModel::getMypageScenarioData(static_cast<int>(m_scenarios.front()));
    // Taken off before the story is shown, so that the next playNext() finds the following id.
    // With ids 7 and 9, the first call plays 7 and leaves 9; the third finds the queue empty and
    // ends the step.
    m_scenarios.pop_front();
    AdvLayer* const story =
        AdvLayer::create(scenario.scenarioId, scenario.scenarioName,
                         scenario.isTransparentBackground, MstAreaModel::MYPAGE_AREA_ID);
    // The finished story leaves the overlay before the next is created, so they don't pile up.
    story->setFinishCallback([this, story] {
        story->removeFromParent();
        playNext();
    });
    // Far above the overlay's popups, which are added at 1.
    overlay()->addChild(story, kDepth);
}
