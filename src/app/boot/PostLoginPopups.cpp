/*
 * Walks through a fixed table of arrivals and shows those that have something waiting, each in a
 * layer over the boot background. A layer's callback leads back into showFrom(), which looks for
 * the next entry, so one layer is up at a time. When the table is used up, the background goes and
 * the boot continues.
 */
#include "app/boot/PostLoginPopups.h"

#include "app/boot/AttentionCommunicationLayer.h"
#include "app/boot/BootBackground.h"
#include "data/arena/ArenaChange.h"
#include "data/errand/UserErrandDataManager.h"
#include "data/start/EventResults.h"
#include "data/start/LoginStamps.h"
#include "data/world/WorldMapCondition.h"
#include "framework/core/TextFormat.h"
#include "scenes/arena/SeasonResult.h"
#include "sound/SoundManager.h"
#include "ui/popup/LoginStampLayer.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/reward/EventResultLayers.h"
#include "ui/reward/GiftsLayer.h"

namespace {

// One row of the table: isWaiting is asked first, and create runs once the background is shown.
struct Arrival {
    bool (*isWaiting)();
    // A layer that goes by itself and then calls; null if there is nothing to show after all.
    engine::Node* (*create)(RZSceneBase& screen, std::function<void()> done);
    // Each layer tells of one, and there may be more.
    bool isQueue = false;
};

// In the order in which the player sees them.
const Arrival kArrivals[] = {
    {[] { return !LoginStamps::getInstance().getCards().empty(); },
     [](RZSceneBase&, std::function<void()> done) -> engine::Node* {
         return LoginStampLayer::create(LoginStamps::getInstance().takeCards(), std::move(done));
     }},
    {[] { return ArenaChange::get().isEnd() && !ArenaChange::get().wasTold(); },
     [](RZSceneBase&, std::function<void()> done) -> engine::Node* {
         // The season is noted as told before the request goes out, and the boot goes on whatever
         // the result.
         return SeasonResult::create(ArenaChange::get(), [done = std::move(done)] {
             ArenaChange::get().noteTold();
             // If no answer comes, the arena's home confirms it again.
             ArenaChange::confirm(RZCommunicationLayer::agent(),
                                  [done](RZHttpAgent&, ASYNC_RESULT) { done(); });
         });
     }},
    {[] { return !EventResults::getInstance().isEmpty(); },
     [](RZSceneBase& screen, std::function<void()> done) {
         return createEventResult(screen, EventResults::getInstance().takeNext(), std::move(done));
     },
     true},
    {[] { return !UserErrandDataManager::getInstance().getBonuses().empty(); },
     [](RZSceneBase& screen, std::function<void()> done) -> engine::Node* {
         auto& errands = UserErrandDataManager::getInstance();
         // Held in a local of its own because finish() comes before the layer is built.
         const GiftsLayer::Gifts gifts = errands.getBonuses();
         errands.finish();
         return GiftsLayer::create(screen, gifts, std::move(done));
     }},
};

}  // namespace

void PostLoginPopups::start(std::function<void()> done) {
    m_done = std::move(done);
    showFrom(0);
}

void PostLoginPopups::showFrom(size_t index) {
    while (index < std::size(kArrivals) && !kArrivals[index].isWaiting()) {
        ++index;
    }
    // Also reached at once when nothing is waiting, in which case the music is left alone.
    if (index == std::size(kArrivals)) {
        removeBootBackground(overlay());
        m_done();
        return;
    }
    // The flag lets the world map music start with the first arrival and keeps later ones from
    // restarting it.
    if (!std::exchange(m_hasMusic, true)) {
        SoundManager::fadeOutAndPlayBGM(
            formatText("bgm_worldmap_%03d.ogg", WorldMapCondition::getMapId(WorldMap::STORY)));
    }
    showBootBackground(overlay(), [this, index] {
        // A queue entry is asked again at the same index until it is empty; the others move on by
        // one. With two event results, index 2 is shown twice before 3 gets its turn.
        const auto goOn = [this, next = kArrivals[index].isQueue ? index : index + 1] {
            showFrom(next);
        };
        if (engine::Node* layer = kArrivals[index].create(m_scene, goOn)) {
            overlay()->addChild(layer, 1);
        } else {
            // Without a layer nobody would call back, so the step moves on by itself.
            goOn();
        }
    });
}
