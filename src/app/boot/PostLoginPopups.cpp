#include "app/boot/PostLoginPopups.h"

#include "app/boot/AttentionCommunicationLayer.h"
#include "app/boot/BootBackground.h"
#include "data/errand/UserErrandDataManager.h"
#include "data/start/LoginStamps.h"
#include "framework/core/Log.h"
#include "ui/popup/LoginStampLayer.h"

void PostLoginPopups::start(std::function<void()> done) {
    m_done = std::move(done);
    notBuilt("results of the arena and of events at the start");
    if (LoginStamps::getInstance().getCards().empty()) {
        end();
        return;
    }
    showBootBackground(overlay(), [this] {
        overlay()->addChild(
            LoginStampLayer::create(LoginStamps::getInstance().getCards(), [this] { end(); }), 1);
    });
}

void PostLoginPopups::end() {
    if (!UserErrandDataManager::getInstance().getBonuses().empty()) {
        notBuilt("rewards for errands at the start");
    }
    removeBootBackground(overlay());
    m_done();
}
