#include "app/boot/PostLoginPopups.h"

#include "app/boot/AttentionCommunicationLayer.h"
#include "app/boot/BootBackground.h"
#include "app/boot/ErrandRewardsLayer.h"
#include "data/errand/UserErrandDataManager.h"
#include "data/start/LoginStamps.h"
#include "framework/core/Log.h"
#include "ui/popup/LoginStampLayer.h"

void PostLoginPopups::start(std::function<void()> done) {
    m_done = std::move(done);
    if (LoginStamps::getInstance().getCards().empty()) {
        showResults();
        return;
    }
    showBootBackground(overlay(), [this] {
        overlay()->addChild(LoginStampLayer::create(LoginStamps::getInstance().getCards(),
                                                    [this] { showResults(); }),
                            1);
    });
}

void PostLoginPopups::showResults() {
    notBuilt("results of the arena and of events at the start");
    if (UserErrandDataManager::getInstance().getBonuses().empty()) {
        end();
        return;
    }
    showBootBackground(overlay(), [this] {
        overlay()->addChild(ErrandRewardsLayer::create(m_scene, [this] { end(); }), 1);
    });
}

void PostLoginPopups::end() {
    removeBootBackground(overlay());
    m_done();
}
